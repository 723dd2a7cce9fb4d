// The practice service and clients of it, in one tree: what the clients do, a server answers.
//
//     Client& arvid = log_in("guest", 0);
//     service->player("Arvid").kill();
//     until([&] { return arvid.player_dead; });
#pragma once

#include "practice/service/neighbours/playing_session.h"
#include "practice/service/service.h"
#include "tests/kit/user_data_test.h"

namespace practice {
class Neighbour;
}

// A player's session that keeps what the server said.
struct Client : practice::PlayingSession {
    Client(const std::string& account, const std::string& password, int slot);

    std::vector<Bytes> heard;
    Bytes last(u8 opcode) const;                              // the last packet of that kind, or an empty one
    bool heard_text(u8 opcode, std::string_view text) const;  // in that one
    bool ever_heard(u8 opcode, std::string_view text) const;  // in any of that kind
};

class PracticeTest : public UserDataTest {
protected:
    PracticeTest();
    ~PracticeTest() override;

    practice::PracticeService& start_service();
    Client& log_in(const std::string& account, int slot);
    practice::Neighbour& bring_in(const std::string& name);  // one of those who live in the village
    void until(const std::function<bool()>& reached);        // frames pass; a test fails when it never is so
    std::vector<std::string> mistakes() const;               // what the service complained about

    Ref<practice::PracticeService> service;
};
