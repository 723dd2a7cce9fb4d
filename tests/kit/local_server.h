// A server on this machine that behaves as badly as a test wants it to. Each connection has a thread of its own.
//
//     LocalServer server([](Peer& peer) {
//         peer.read_head();
//         peer.write("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this");
//     });  // hangs up when the function returns
#pragma once

#include <openssl/bio.h>

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

struct BioDeleter {
    void operator()(BIO* bio) const { BIO_free_all(bio); }
};
using Bio = std::unique_ptr<BIO, BioDeleter>;

class Peer {
public:
    explicit Peer(Bio stream) : _stream(std::move(stream)) {}

    std::string read();                 // what comes next; empty once the client has hung up
    std::string read_head();            // up to an empty line, and what came with it
    bool write(std::string_view text);  // false: the client is gone
    void wait_for_hang_up() {
        while (!read().empty()) continue;
    }
    void hang_up();
    void break_off();  // the client hears of an error

private:
    int socket() const { return static_cast<int>(BIO_get_fd(_stream.get(), nullptr)); }

    Bio _stream;
};

class LocalServer {
public:
    enum Certificate { none, good, of_another_authority };  // a good one is for "game.test"

    explicit LocalServer(std::function<void(Peer& peer)> serve, Certificate certificate = none);
    ~LocalServer();

    int port = 0;
    std::atomic<int> connections = 0;

private:
    void accept();

    const std::function<void(Peer& peer)> _serve;
    const Certificate _certificate;
    Bio _door;
    std::vector<std::unique_ptr<Peer>> _peers;
    std::vector<std::jthread> _threads;
    std::jthread _porter;
};

std::string test_authority();  // as PEM text
