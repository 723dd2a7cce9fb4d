/*
 * Runs a short connection from the handshake to its owner's requests. open starts the clock, and
 * update checks the time in each frame, polls the socket and gives whole packets to handle. That
 * one answers the handshake and pings itself, starts the encryption at the login phase and leaves
 * other packets to the owner.
 */
#include "src/Guilds/mark_session.h"

#include <utility>

#include "engine/net/packet_writer.h"
#include "engine/net/tcp.h"
#include "engine/platform/platform.h"
#include "src/Network/network_manager.h"

PacketSize usual_mark_packet_size(BytesView rest) {
    switch (rest[0]) {
        case GC_PHASE: return {PacketSize::known, 2};
        case GC_HANDSHAKE:
        case GC_TIME_SYNC: return {PacketSize::known, 13};
        default: return {PacketSize::known, 1};
    }
}

MarkSession::MarkSession(std::string its_name, const NetworkManager& game_session, const Manner& manner)
    : Node(std::move(its_name)),
      _socket(std::make_unique<TcpConnection>()),
      _game_session(game_session),
      _manner(manner),
      _channel(manner.sizes) {}

// ---- Its beginning and end ----

std::optional<MarkSession::Server> MarkSession::server() const {
    const int port = _game_session.get_game_server_port();
    const std::string core = port > 0 ? _game_session.get_game_server_address() : "";
    const std::string& address = core.empty() ? _game_session.server_address : core;
    if (address.empty() || port <= 0) return {};
    return Server{address, port};
}

bool MarkSession::open(const Server& server) {
    // Were the channel still enciphered from an earlier session, handle would ignore the login
    // phase and begin would never run.
    _channel.reset();
    if (!_socket->connect(server.address, server.port)) return false;
    _begun_ms = platform.milliseconds();
    return true;
}

void MarkSession::close() {
    _begun_ms.reset();
    _socket->close();
    _channel.reset();
}

// ---- Every frame ----

void MarkSession::update(double) {
    if (!is_open()) return;
    // Counted from open, so the time spent connecting is part of it.
    if (platform.milliseconds() - *_begun_ms > i64(_manner.longest * 1000)) return too_late();
    _socket->poll();
    if (_socket->status() == Connection::connecting) return;
    if (_socket->status() != Connection::connected) return lost();
    _channel.receive(_socket->read());
    // A handler may close the session, so is_open() is asked again before each packet.
    for (Bytes packet; is_open() && _channel.next_packet(packet);) handle(packet);
}

void MarkSession::handle(BytesView packet) {
    switch (packet[0]) {
        case GC_HANDSHAKE: return _socket->write(packet_of(CG_MARK_LOGIN, zeros<8>));  // never enciphered
        case GC_PING: return send(packet_of(CG_PONG, _channel.next_sequence_byte()));
        case GC_TIME_SYNC: return;
        case GC_PHASE:
            // Only the first login phase counts; begin must not run twice in a session.
            if (packet[1] != PHASE_LOGIN || _channel.encrypted()) return;
            // Has to come before begin, whose request goes through send and is sealed by the
            // channel.
            _channel.start_encryption();
            return begin();
        default: return receive(packet);
    }
}

void MarkSession::send(const Bytes& packet) {
    if (is_open()) _socket->write(_channel.seal(packet));
}
