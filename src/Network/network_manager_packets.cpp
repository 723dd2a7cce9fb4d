// What arrives: bytes become packets, and the session answers some of them itself.
#include <algorithm>
#include <utility>

#include "engine/core/tree.h"
#include "engine/net/packet.h"
#include "engine/net/packet_writer.h"
#include "engine/platform/platform.h"
#include "src/Network/network_manager.h"

namespace {

constexpr int BUDGET_RICEZIONE_US = 8000;  // of a frame, while the game runs ...
constexpr int RITARDO_MAX_MS = 1000;       // ... but nothing waits longer than this
constexpr int LOADING_PUMP_MS = 200;

// These overtake whatever is queued, even while another packet is being handled. An opcode belongs
// here only if its handling depends on nothing that arrived before it.
constexpr auto PACCHETTI_URGENTI = {u8(GC_PING), u8(GC_CLIENT_CHECK)};

// Their bytes may be keys, so no log shows them.
bool holds_secret(u8 opcode) {
    // Add every opcode whose packet carries a key; _process_packet asks this before it writes the
    // bytes to the detailed log.
    constexpr u8 SECRET[] = {
        GC_LOGIN_SUCCESS,
        GC_LOGIN_SUCCESS_NEWSLOT,
        GC_LOGIN_KEY,
        GC_AUTH_SUCCESS,
        GC_HYBRIDCRYPT_KEYS,
        GC_HYBRIDCRYPT_SDB,
        GC_AUTH_SUCCESS_OPENID,
        GC_CLIENT_CHECK,
    };
    return std::ranges::count(SECRET, opcode) > 0;
}

// Opcode and three fields of four bytes make 13. The delta is signed, as the clocks may differ
// either way.
struct Handshake : Packet<13> {
    u32 value = at(1);
    u32 server_time = at(5);
    i32 delta = at(9);
};

struct Warp : Packet<15> {
    u32 x = at(1);
    u32 y = at(5);
    std::string address = dotted_address(bytes(9, 4));
    u16 port = at(13);
};

}  // namespace

// ---- From bytes to packets ----

bool NetworkManager::take_in() {
    const Bytes arrived = _socket->read();
    if (arrived.empty()) return false;
    // Taken before receive() adds the new bytes, so that the difference below is what this read
    // brought.
    const size_t waiting = _channel.waiting();
    _channel.receive(arrived);
    if (!log_dettagliato) return true;
    _log("Received %d raw bytes", arrived.size());
    const char* key = _channel.uses_client_keys() ? "derived key" : "default";
    if (_channel.encrypted()) _log("Decrypted (%s) %d bytes", key, _channel.waiting() - waiting);
    return true;
}

void NetworkManager::_read_data() {
    // _packet is a member that the next packet overwrites, so a second run inside a handler would
    // change the bytes under it. pompa_rete reads the same flag to learn that a handler is
    // running.
    if (_in_lettura) return;
    _in_lettura = true;
    // take_in() comes first, so new bytes are fetched in any case; packets left from an earlier
    // frame are handled even when nothing new has come.
    if (take_in() || _resto_dal_ms) _process_received_data();
    _in_lettura = false;
}

void NetworkManager::_process_received_data() {
    const i64 began = platform.microseconds();
    // Decided once for the whole run: when the oldest delay has reached 1000 ms, this run ignores
    // the budget and empties the queue.
    const bool waited_enough = _resto_dal_ms && platform.milliseconds() - *_resto_dal_ms >= RITARDO_MAX_MS;
    int packets = 0;
    bool out_of_time = false;
    while (!out_of_time && _channel.next_packet(_packet)) {
        guarded([this] { _process_packet(_packet); });
        ++packets;
        // Measured after each packet, so even a slow frame gets at least one done.
        const bool late = platform.microseconds() - began > BUDGET_RICEZIONE_US;
        // Only the game phase is cut short; login and loading are handled to the end. The phase is
        // read after the packet, so a change made by it counts at once.
        out_of_time = late && !waited_enough && in_phase(PHASE_GAME) && _channel.waiting() > 0;
    }
    if (log_dettagliato && packets > 5) _log("Processed %d packets from buffer", packets);
    // The queue was worked off, so a later delay starts its own 1000 ms.
    if (!out_of_time) return _resto_dal_ms.reset();
    // Keeps the moment of the first delay. Renewed in each frame, it would never grow old enough
    // to lift the budget.
    if (!_resto_dal_ms) _resto_dal_ms = platform.milliseconds();
    _elabora_urgenti();
}

void NetworkManager::_elabora_urgenti() {
    // Uses its own buffer, because _packet may still belong to the handler that called pompa_rete.
    for (Bytes packet; _channel.next_urgent(packet, PACCHETTI_URGENTI);) {
        _log("Pacchetto urgente 0x%02X elaborato prima della coda rimandata", packet[0]);
        _process_packet(packet);
    }
}

// From within the handling of a packet, only what is urgent may overtake it.
void NetworkManager::pompa_rete() {
    if (_connection_state < CONNECTED || !_hopping.done()) return;  // a new connection is announced before it is read
    _socket->poll();
    if (_socket->status() != Connection::connected) return;
    // No packet is being handled, so an ordinary read with its budget will do.
    if (!_in_lettura) return _read_data();
    // Before the game, nothing may overtake the packet in hand, so a nested call leaves the
    // handshake and login in their order.
    if (!in_phase(PHASE_GAME)) return;
    // The result doesn't matter: an urgent packet may have been waiting since an earlier read.
    take_in();
    _elabora_urgenti();
}

void NetworkManager::pompa_caricamento() {
    // Starts one interval in the past, so that even a first call at 0 ms gets through: 0 - (-200)
    // is not below 200.
    static i64 last_ms = -LOADING_PUMP_MS;
    const i64 now = platform.milliseconds();
    if (now - last_ms < LOADING_PUMP_MS) return;
    last_ms = now;
    if (_istanza) _istanza->pompa_rete();
}

// ---- What the session does with them ----

void NetworkManager::_process_packet(BytesView packet) {
    const u8 opcode = packet[0];
    if (log_dettagliato) {
        const std::string shown = holds_secret(opcode) ? "" : ": " + _bytes_to_hex(packet);
        _log("Processing packet: %s (0x%02X), size=%d%s", opcode_name(opcode), opcode, packet.size(), shown);
    }
    // A case that returns keeps the packet to the session, unless its handler emits it; one that
    // breaks lets it go on to packet_received as well.
    switch (opcode) {
        case GC_PHASE: return _handle_phase_packet(packet);
        case GC_HANDSHAKE: return _handle_handshake_packet(packet);
        case GC_TIME_SYNC: return _log("HANDSHAKE_OK received (handshake converged)");
        case GC_PING: return send_pong();
        case GC_LOGIN_SUCCESS:
        case GC_LOGIN_SUCCESS_NEWSLOT: return _handle_login_success(packet);
        case GC_LOGIN_FAILURE: return _handle_login_failure(packet);
        case GC_AUTH_SUCCESS: return _handle_auth_success(packet);
        case GC_EMPIRE: last_empire = u8(PacketField{packet, 1}); return _log("EMPIRE packet: empire=%d", last_empire);
        case GC_CLIENT_CHECK: return;
        case GC_KEY_AGREEMENT: return _log("KEY_AGREEMENT received (encryption disabled on this server)");
        case GC_KEY_AGREEMENT_COMPLETED: return _log("KEY_AGREEMENT_COMPLETED received");
        case GC_WARP: return _handle_warp(packet);
        case GC_MAIN_CHARACTER: return _handle_main_character(packet);

        case GC_CHAR_ADDITIONAL_INFO: _log("CHAR_ADDITIONAL_INFO: vid=%d", u32(PacketField{packet, 1})); break;
        case GC_MAIN_CHARACTER3_BGM:
        case GC_MAIN_CHARACTER4_BGM_VOL:
            // Unlike GC_MAIN_CHARACTER, these set only the id and the living state, not name or
            // position.
            _main_vid = PacketField{packet, 1};
            player_dead = false;
            break;
        case GC_DEAD:
            // While the own id is still 0 no death counts as the player's. Either way the packet
            // goes on to the listeners.
            if (_main_vid == 0 || u32(PacketField{packet, 1}) != _main_vid) break;
            player_dead = true;
            stand_still();
            _log("PG %d morto: CG_MOVE bloccati fino al restart", _main_vid);
            break;
    }
    packet_received.emit(opcode, packet);
}

void NetworkManager::_handle_warp(BytesView packet) {
    if (packet.size() < Warp::LEAST_LENGTH) return _log("Warp packet too small");
    const Warp warp = {{packet}};
    _log("=== WARP: pos=(%d,%d), server=%s:%d ===", warp.x, warp.y, warp.address, warp.port);
    packet_received.emit(GC_WARP, packet);  // the world gets ready first
    warp_to(warp.address, warp.port, int(warp.x), int(warp.y));
}

// ---- Phases ----

void NetworkManager::_handle_phase_packet(BytesView packet) {
    if (packet.size() < 2) return _log("Phase packet too small");
    const int phase = packet[1];
    // Must precede the switch: the sends in the LOADING case check _current_phase to decide
    // whether a packet may go out.
    _current_phase = phase;
    _log("=== PHASE CHANGED: %s (%d) ===", phase_name(phase), phase);
    switch (phase) {
        case PHASE_HANDSHAKE: _log("Waiting for handshake packet..."); break;
        case PHASE_LOGIN:
        case PHASE_AUTH:
            _channel.start_encryption();
            _set_state(LOGIN_READY);
            _log(
                phase == PHASE_LOGIN ? "LOGIN phase - TEA encryption activated"
                                     : "AUTH phase - TEA encryption activated for auth server"
            );
            break;
        case PHASE_SELECT:
            _set_state(CHARACTER_SELECT);
            _log("SELECT phase - character selection available");
            break;
        case PHASE_LOADING:
            _log("LOADING phase - sending CLIENT_VERSION + ENTER_GAME");
            // Both packets are on session.cpp's list of what may be sent before the game phase, so
            // they aren't dropped here.
            send_client_version();
            send_enter_game();
            break;
        case PHASE_GAME:
            if (std::exchange(player_dead, false))
                _log("PG %d di nuovo in piedi (fase DEAD -> GAME): movimento riabilitato", _main_vid);
            // The authentication ends in LOGGED_IN too, so only the phase tells that the game is
            // running.
            _set_state(LOGGED_IN);
            _log("GAME phase - entering game world");
            break;
        case PHASE_DEAD:
            player_dead = true;
            stand_still();
            break;
    }
    // Emitted last, so that listeners find encryption, state and player_dead already changed. A
    // phase without a case is announced too.
    phase_changed.emit(phase);
}

// ---- The server's clock ----

void NetworkManager::_handle_handshake_packet(BytesView packet) {
    if (packet.size() < Handshake::LEAST_LENGTH) return _log("Handshake packet too small: %d bytes", packet.size());
    const Handshake shake = {{packet}};
    // Added to the client's own running time, this gives the server's. With server time 5000,
    // delta 20 and 1000 ms since the start it is 4020; 64 bits also hold a negative result.
    _time_offset = i64(shake.server_time) + shake.delta - (platform.milliseconds() - _client_start_time);
    _log(
        std::exchange(_time_offset_set, true) ? "Time sync: offset updated to %d" : "Time sync: offset set to %d",
        _time_offset
    );
    _log("HANDSHAKE: value=0x%08X, time=%d, delta=%d", shake.value, shake.server_time, shake.delta);

    const bool repeated = std::exchange(_last_delta, shake.delta) == shake.delta;
    // Deltas of 7, 7, 7 count 0, 1, 2; another value or a zero starts again at 0. The count only
    // decides whether the last log line appears.
    _stable_delta_count = repeated && shake.delta != 0 ? _stable_delta_count + 1 : 0;

    // Unsigned arithmetic wraps, so negative deltas work too: 5000 with 20 gives 5040, with -3 it
    // gives 4994.
    const u32 client_time = shake.server_time + 2 * u32(shake.delta);
    _log(
        "Handshake response: client_time=%d (S=%d + 2*D=%d), delta=0",
        client_time,
        shake.server_time,
        2 * i64(shake.delta)
    );
    // True from the login phase on, once encryption has started, and not only in the game. Before
    // that the answer must go out raw, as a handshake; the fields are the same in both.
    const bool in_game = _channel.encrypted() && _can_send_game_packet();
    const Bytes answer = packet_of(in_game ? CG_TIME_SYNC : CG_HANDSHAKE, shake.value, client_time, u32(0));
    if (in_game) {
        send(answer);
        _log("TIME_SYNC response sent (encrypted)");
    } else {
        _send_raw(answer);
        _log("Handshake response sent: %s", _bytes_to_hex(answer));
    }
    if (_stable_delta_count >= 2) _log("Delta stable (%d) - waiting for PHASE(LOGIN)", shake.delta);
}

void NetworkManager::send_pong() {
    _log("PING received, sending PONG");
    const Bytes pong = packet_of(CG_PONG);
    // The same choice as for the handshake: a bare opcode until encryption has started, afterwards
    // through send().
    if (!_channel.encrypted() || !_can_send_game_packet()) return _send_raw(pong);
    send(pong);
    _log("PONG sent (encrypted, with seq)");
}
