// One client on the line, from the handshake to the end. It checks whatever the client says; each mistake is a readable
// line in the log:
//
//     [practice] Arvid: attacks 77, who isn't here
//
// After a mistake in the stream itself nothing more can be understood, so the service hangs up.
#pragma once

#include <memory>

#include "engine/net/tcp.h"
#include "practice/service/game_map.h"
#include "src/Network/channel.h"
#include "src/Network/session.h"

namespace practice {

class Line : public Node, public EveryFrame {
public:
    // Without a map it leads to the authentication.
    Line(PracticeService& its_service, std::unique_ptr<Connection> connection, GameMap* its_map);

    PracticeService& service;
    GameMap* const map;
    Account* account = nullptr;      // once the client has logged in
    std::unique_ptr<Player> player;  // while a character is selected
    bool for_marks = false;          // it is no player's, but fetches the guilds' marks or brings one

    void send(const Bytes& packet);
    void enter_phase(int phase);
    int phase() const { return _phase; }
    void answer_client_keys(const TeaEncryption::Key& keys) { _channel.answer_client_keys(keys); }
    void show_characters();  // for the player to choose one
    void leave_game();
    void hang_up();

    template <class... Values> void mistake(std::string_view pattern, const Values&... values) {
        log_line("[practice] %s: %s", who(), fill_text(pattern, values...));
    }

    // ---- The client's clock, and whether it still listens ----
    void shake_hands(i32 delta = 0);
    void hand_shaken(u32 value, u32 client_time);
    void pong();

    void update(double delta) override;

private:
    void entered() override;
    void leaving() override;
    void handle(BytesView packet);
    std::string who() const;

    std::unique_ptr<Connection> _connection;
    Channel _channel;
    int _phase = PHASE_HANDSHAKE;
    u32 _handshake = 0;  // what the client has to repeat
    u32 _handshake_sent = 0;
    int _handshakes = 0;
    int _pings = 0;  // without an answer so far
};

}  // namespace practice
