/*
 * Receives reports over HTTPS, keeps head and parsed body of each, and replies with the next
 * prepared answer. The server's threads and the test share the answers and the reports under one
 * lock. A connection can bring several reports; an empty answer ends it.
 */
#include "tests/kit/report_server.h"

#include "engine/net/http.h"
#include "engine/text/fill.h"
#include "engine/text/split.h"

ReportServer::ReportServer(std::vector<std::string> its_answers)
    : _answers(std::move(its_answers)), _server([this](Peer& peer) { serve(peer); }, LocalServer::good) {
    own_http_authority = test_authority();
}

void ReportServer::answer(std::vector<std::string> from_now_on) {
    const std::lock_guard lock(_lock);
    _answers = std::move(from_now_on);
}

std::vector<ReceivedReport> ReportServer::received() {
    const std::lock_guard lock(_lock);
    return std::exchange(_received, {});
}

// The caller holds the lock, and the list must not be empty. With "503" and "200 {}" the first
// call gets 503 and all later ones 200.
std::string ReportServer::next_answer() {
    const std::string next = _answers.front();
    if (_answers.size() > 1) _answers.erase(_answers.begin());
    return next;
}

void ReportServer::serve(Peer& peer) {
    for (std::string call; !(call = peer.read_head()).empty();) {
        const std::string length = "Content-Length: ";
        // The head's end and the body's length tell how much to wait for: 120 and 30 mean 150
        // bytes, some of which read_head() may have brought already.
        const size_t head = call.find("\r\n\r\n") + 4,
                     size = std::stoull(call.substr(call.find(length) + length.size()));
        while (call.size() < head + size) call += peer.read();
        std::unique_lock lock(_lock);
        _received.push_back({call.substr(0, head), parse_json(call.substr(head)).value});
        const std::string answer = next_answer();
        // Released before writing or waiting, or a silent answer would block received() and the
        // other connections.
        lock.unlock();
        if (answer.empty()) return;
        if (answer == "silence") return peer.wait_for_hang_up();
        const auto [status, body] = halves(answer);
        peer.write(fill_text("HTTP/1.1 %s So\r\nContent-Length: %d\r\n\r\n%s", status, body.size(), body));
    }
}
