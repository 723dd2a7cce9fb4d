#include "src/Network/session.h"

#include <algorithm>
#include <array>

namespace {

// Of these the log tells only opcode and size: their text may be a password.
bool holds_secret(BytesView packet) {
    constexpr size_t CHAT_TEXT = 4;
    constexpr std::string_view COMMANDS[] = {"/safebox_password", "/mall_password", "/safebox_change_password"};
    if (packet[0] == CG_CHARACTER_DELETE) return true;
    if (packet[0] != CG_CHAT || packet.size() < CHAT_TEXT) return false;
    const std::string_view text = as_text(packet.subspan(CHAT_TEXT));
    return std::ranges::any_of(COMMANDS, [text](std::string_view command) { return text.starts_with(command); });
}

// Until the game begins on a map, the server only hears what leads there. Whatever else the player does meanwhile was
// meant for the world that he has left.
bool comes_too_early(int phase, BytesView packet) {
    constexpr u8 HEARD[] = {
        CG_CHARACTER_CREATE,
        CG_CHARACTER_DELETE,
        CG_CHARACTER_SELECT,
        CG_ENTERGAME,
        CG_EMPIRE,
        CG_TIME_SYNC,
        CG_CLIENT_VERSION,
        CG_PONG,
        CG_HANDSHAKE,
    };
    return phase <= PHASE_LOADING && !packet.empty() && std::ranges::count(HEARD, packet[0]) == 0;
}

bool is_dropped(const Session& session, BytesView packet) {
    return !session._can_send_game_packet() || comes_too_early(session.get_current_phase(), packet);
}

}  // namespace

std::string _get_state_name(int state) {
    constexpr std::array NAMES = {
        "DISCONNECTED",
        "CONNECTING",
        "CONNECTED",
        "HANDSHAKING",
        "LOGIN_READY",
        "LOGGED_IN",
        "CHARACTER_SELECT",
    };
    return state >= 0 && state < std::ssize(NAMES) ? NAMES[state] : "UNKNOWN";
}

void Session::_set_state(ConnectionState state) {
    _connection_state = state;
    _log("Connection state: %s", _get_state_name(state));
}

bool Session::_can_send_game_packet() const {
    const bool connected = _socket && _socket->status() == Connection::connected;
    return _connection_state >= CONNECTED && connected && _current_phase >= PHASE_LOGIN;
}

Bytes Session::with_sequence_byte(Bytes packet) {
    packet.push_back(_channel.next_sequence_byte());
    return packet;
}

// A packet that will be dropped must not use up a byte: the server counts them too.
Bytes Session::_append_sequence(Bytes packet) {
    return is_dropped(*this, packet) ? packet : with_sequence_byte(std::move(packet));
}

void Session::_send_encrypted(const Bytes& packet) {
    if (is_dropped(*this, packet)) {
        const int header = packet.empty() ? -1 : packet[0];
        const std::string state = _get_state_name(_connection_state);
        _log("_send_encrypted: canale non pronto (stato %s, fase %d), scarto header %d", state, _current_phase, header);
        return;
    }
    if (packet.empty()) return;
    packet_sent.emit(packet[0], packet);
    const Bytes sealed = _channel.seal(packet);
    if (log_dettagliato) tell_of_sending(packet, sealed);
    _send_raw(sealed);
}

// Whoever knows the default key could read the enciphered bytes too.
void Session::tell_of_sending(BytesView packet, BytesView sealed) {
    const auto shown = [secret = holds_secret(packet), opcode = packet[0]](BytesView bytes) {
        return secret ? fill_text("opcode %d", opcode) : _bytes_to_hex(bytes);
    };
    _log("_send_encrypted: input %d bytes: %s", packet.size(), shown(packet));
    _log("  TEA active: %s, use_client_keys: %s", _channel.encrypted(), _channel.uses_client_keys());
    if (!_channel.encrypted()) return _log("  Sending unencrypted");
    _log(_channel.uses_client_keys() ? "  Using client keys" : "  Using default TEA key");
    _log("  Encrypted %d bytes: %s", sealed.size(), shown(sealed));
}

void Session::_send_raw(BytesView bytes) {
    if (_connection_state < CONNECTED) return _log("Cannot send: not connected");
    _socket->write(bytes);
}
