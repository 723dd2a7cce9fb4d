#include "engine/net/tcp.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <optional>
#include <system_error>
#include <utility>

#include "engine/core/tree.h"
#include "engine/net/curl.h"

// A socket, from the first try to connect until the last byte is sent.
struct TcpConnection::Link {
    Link(const std::string& host, int port)
        : group(curl_multi_init()), call(new_curl_call("http://" + host + ":" + std::to_string(port), problem)) {
        curl_easy_setopt(call.get(), CURLOPT_CONNECT_ONLY, 1L);  // finds the name in a thread, tries every address
        curl_multi_add_handle(group.get(), call.get());
    }
    explicit Link(int admitted) : socket(admitted) {}
    ~Link() {
        if (call) curl_multi_remove_handle(group.get(), call.get());  // closes the socket
        else ::close(socket);
    }

    void send_rest();
    void receive();
    void end(int error_number) {
        if (!ended) ended = error_number;
    }

    char problem[CURL_ERROR_SIZE] = "";
    CurlGroup group;  // these two only where the connection began on this side
    CurlCall call;
    curl_socket_t socket = CURL_SOCKET_BAD;
    Bytes unsent;
    Bytes received;
    std::optional<int> ended;  // no more will come; 0: the peer has hung up, otherwise the system's error number
};

void TcpConnection::Link::send_rest() {
    size_t sent = 0;
    while (sent < unsent.size()) {
        const ssize_t size = send(socket, unsent.data() + sent, unsent.size() - sent, MSG_NOSIGNAL);
        if (size > 0) sent += size;
        else if (errno == EAGAIN) break;
        else if (errno != EINTR) end(errno), sent = unsent.size();
    }
    unsent.erase(unsent.begin(), unsent.begin() + sent);
}

void TcpConnection::Link::receive() {
    constexpr size_t MOST_WAITING = 1 << 18;  // a peer that sends without end can't hold up a frame
    u8 part[1 << 16];
    while (!ended && received.size() < MOST_WAITING) {
        const ssize_t size = recv(socket, part, sizeof part, 0);
        if (size > 0) received.insert(received.end(), part, part + size);
        else if (size == 0) end(0);
        else if (errno == EAGAIN) return;
        else if (errno != EINTR) end(errno);
    }
}

TcpConnection::TcpConnection(int socket) : _link(std::make_shared<Link>(socket)) { _status = connected; }

bool TcpConnection::connect(const std::string& host, int port) {
    close();
    if (host.empty() || port < 1 || port > 65535) {
        _problem = "no such address: " + host + ":" + std::to_string(port);
        return false;
    }
    _link = std::make_shared<Link>(host, port);
    _status = connecting;
    return true;
}

void TcpConnection::poll() {
    if (_status == connecting) see_whether_connected();
    if (_status != connected) return;
    _link->send_rest();
    _link->receive();
    if (!_link->ended || !_link->received.empty()) return;
    if (const int error_number = *_link->ended) finish(error, std::generic_category().message(error_number));
    else finish(idle, "");
}

void TcpConnection::see_whether_connected() {
    int count = 0;
    curl_multi_perform(_link->group.get(), &count);
    const CURLMsg* news = curl_multi_info_read(_link->group.get(), &count);
    if (!news) return;
    if (news->data.result != CURLE_OK) return finish(error, curl_problem(news->data.result, _link->problem));
    curl_easy_getinfo(_link->call.get(), CURLINFO_ACTIVESOCKET, &_link->socket);
    _status = connected;
}

void TcpConnection::finish(Status status, std::string problem) {
    _status = status;
    _problem = std::move(problem);
    _link.reset();
}

Bytes TcpConnection::read() { return _link ? std::exchange(_link->received, {}) : Bytes(); }

void TcpConnection::write(BytesView bytes) {
    if (!_link) return;
    _link->unsent.insert(_link->unsent.end(), bytes.begin(), bytes.end());
    if (_status == connected) _link->send_rest();
}

size_t TcpConnection::unsent() const { return _link ? _link->unsent.size() : 0; }

void TcpConnection::close() {
    constexpr double LONGEST_GOODBYE = 10;  // seconds
    if (_status == connected) hang_up(_link, now() + LONGEST_GOODBYE);
    finish(idle, "");
}

// Closing the socket while something is unread would throw away what the peer has not read yet. So tell it that
// nothing more comes, and wait until it hangs up too.
void TcpConnection::hang_up(std::shared_ptr<Link> link, double latest) {
    link->send_rest();
    if (link->unsent.empty()) shutdown(link->socket, SHUT_WR);
    link->receive();
    link->received.clear();
    if (!link->ended && now() < latest) tree().post([=] { hang_up(link, latest); });
}

// ---- The door ----

TcpDoor::TcpDoor(const std::string& address, int port) : _socket(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0)) {
    sockaddr_in place = {};
    socklen_t size = sizeof place;
    auto* generic = reinterpret_cast<sockaddr*>(&place);
    place.sin_family = AF_INET;
    place.sin_port = htons(static_cast<u16>(port));
    if (inet_pton(AF_INET, address.c_str(), &place.sin_addr) != 1) {
        _problem = "no such address: " + address;
        return;
    }
    const int yes = 1;  // also while the connections of the last run are still ending
    setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (bind(_socket, generic, size) == 0 && listen(_socket, SOMAXCONN) == 0 &&
        getsockname(_socket, generic, &size) == 0)
        _port = ntohs(place.sin_port);
    else _problem = std::generic_category().message(errno);
}

TcpDoor::~TcpDoor() { ::close(_socket); }

std::unique_ptr<TcpConnection> TcpDoor::admit() {
    const int guest = accept4(_socket, nullptr, nullptr, SOCK_NONBLOCK);
    if (guest < 0) return nullptr;
    const int yes = 1;  // small packets don't wait for an answer to the ones before
    setsockopt(guest, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    return std::make_unique<TcpConnection>(guest);
}
