// What everything in the conversation with the server stands on: one connection, the phase that the server has
// announced, and the ways in which packets go out.
#pragma once

#include <memory>

#include "engine/core/node.h"
#include "engine/core/signal.h"
#include "engine/net/connection.h"
#include "src/Network/channel.h"
#include "src/Network/network_log.h"
#include "src/Network/opcodes.h"

enum ConnectionState {  // in this order: from CONNECTED on, packets may go out
    DISCONNECTED,
    CONNECTING,
    CONNECTED,
    HANDSHAKING,
    LOGIN_READY,
    LOGGED_IN,
    CHARACTER_SELECT,
};

class Session : public Node {
public:
    using Node::Node;

    Signal<void(int opcode, BytesView data)> packet_sent;  // before it is enciphered; login packets tell nothing

    bool log_dettagliato = false;  // --net-verbose
    int get_current_phase() const { return _current_phase; }

    // For packets that others build: `_send_encrypted(_append_sequence(packet))`.
    Bytes _append_sequence(Bytes packet);
    void _send_encrypted(const Bytes& packet);
    void send_raw(const Bytes& packet) { _send_encrypted(packet); }
    bool _can_send_game_packet() const;

    std::unique_ptr<Connection> _socket;  // tests and harnesses put another one in its place

protected:
    Bytes with_sequence_byte(Bytes packet);
    void send(const Bytes& packet) { _send_encrypted(_append_sequence(packet)); }
    void _send_raw(BytesView bytes);  // as they are
    void _set_state(ConnectionState state);
    bool in_phase(int phase) const { return _current_phase == phase; }

    Channel _channel;
    NetworkLog _log;
    ConnectionState _connection_state = DISCONNECTED;
    int _current_phase = PHASE_CLOSE;

private:
    void tell_of_sending(BytesView packet, BytesView sealed);  // with --net-verbose
};

std::string _get_state_name(int state);
