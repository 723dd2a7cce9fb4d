// Takes reports as those who make the game would, and answers as a test wants it to.
//
//     ReportServer server;
//     server.answer({"503", R"(200 {"numero": 42})"});  // one after the other; the last one stays
//     platform.arguments = {"--crash-url=" + server.url()};
#pragma once

#include <mutex>
#include <vector>

#include "engine/files/json.h"
#include "tests/kit/local_server.h"

struct ReceivedReport {
    std::string head;  // of the call
    Json report;
};

class ReportServer {
public:
    explicit ReportServer(std::vector<std::string> its_answers = {"200 {}"});

    std::string url() const { return "https://game.test:" + std::to_string(_server.port) + "/api/crash-report"; }
    void answer(std::vector<std::string> from_now_on);  // "" hangs up, "silence" says nothing
    std::vector<ReceivedReport> received();             // since the last call

private:
    void serve(Peer& peer);
    std::string next_answer();

    std::mutex _lock;
    std::vector<std::string> _answers;
    std::vector<ReceivedReport> _received;
    LocalServer _server;  // the last, so that it ends first
};
