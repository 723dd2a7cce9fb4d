// From the typed name to the world.
#include <cstring>

#include "engine/core/secrets.h"
#include "engine/data/cryptography.h"
#include "engine/net/packet.h"
#include "engine/net/packet_writer.h"
#include "engine/text/trim.h"
#include "src/Chat/locale_client.h"
#include "src/Network/build_settings.h"
#include "src/Network/device_id.h"
#include "src/Network/network_manager.h"

namespace {

constexpr size_t SLOTS = 5;
// The first record follows the opcode, so slot 2 lies at 1 + 2 * 72 = 145 and the last one ends
// just before GUILDS, at 361.
constexpr size_t SLOT_SIZE = 72;
constexpr size_t GUILDS = 1 + SLOTS * SLOT_SIZE;  // behind the characters
constexpr size_t HANDLE = 446;

// Offsets count from the opcode at 0: a key of four bytes and a result of one fill the six. The
// handler compares the length first, because the fields are read as soon as the struct is built.
struct AuthSuccess : Packet<6> {
    u32 login_key = at(1);
    u8 result = at(5);
};

// The name fills bytes 7 to 31, right up to x; the last six of the 46 bytes are not read.
struct MainCharacter : Packet<46> {
    u32 vid = at(1);
    u16 race = at(5);
    std::string name = text(7, 25);
    u32 x = at(32);
    u32 y = at(36);
};

// A text of up to so many bytes, and the zero that ends it.
template <size_t most> std::array<u8, most + 1> ended(std::string_view text) {
    // Cutting first leaves room for the zero: ended<30> gives 31 bytes, of which a longer name
    // fills 30.
    return fixed_text<most + 1>(text.substr(0, most));
}

}  // namespace

std::string NetworkManager::_get_hwid() {
    // An empty result isn't kept, so the next call asks for the id again.
    if (_cached_hwid.empty()) {
        _cached_hwid = device_id();
        _log("HWID generated: %s", _cached_hwid);
    }
    return _cached_hwid;
}

// ---- The login packet ----

void NetworkManager::send_login(const std::string& username, const std::string& password) {
    if (!in_phase(PHASE_LOGIN) && !in_phase(PHASE_AUTH))
        return _log("Cannot login: not in LOGIN/AUTH phase (current: %d)", _current_phase);
    // This comes before the lines that log the login.
    keep_secret(password);
    _log("=== SENDING LOGIN ===");
    _log("Username: %s", username);
    _log("Current phase: %d", _current_phase);
    _log("Login key: %s", _login_key ? "yes" : "no");
    const Bytes packet = login_packet(username, password);
    _log("Login packet size: %d bytes", packet.size());
    // Always with the default key, also when the client's own are in force from the next packet on.
    const Bytes sealed = TeaEncryption::encrypt(packet, build_settings.default_key);
    if (log_dettagliato) _log("Encrypted packet size: %d bytes", sealed.size());
    // The bytes are sealed already; _send_encrypted would put them through the channel's seal a
    // second time.
    _send_raw(sealed);
    _log("Login packet sent!");
}

// The phase and the login key choose one of three forms. In the AUTH phase, LOGIN3 carries the
// password and newly drawn client keys. In the LOGIN phase, LOGIN2 carries the key from the
// authentication and those same client keys; without a key, LOGIN falls back to the password. Each
// call takes a sequence byte and may change the keys, so build a packet only when it is going to
// be sent.
Bytes NetworkManager::login_packet(const std::string& username, const std::string& password) {
    const auto user = ended<30>(username);
    if (in_phase(PHASE_AUTH)) {
        _log("Building LOGIN3 packet (opcode 111) for AUTH server");
        // These keys must stay as they are until the game server's login, since LOGIN2 sends them
        // again from _client_keys.
        std::memcpy(_client_keys.data(), random_bytes(sizeof _client_keys).data(), sizeof _client_keys);
        constexpr auto NO_CLIENT_CHECK = zeros<65>;
        const auto device = ended<128>(_get_hwid());
        const Bytes packet = packet_of(CG_LOGIN3, user, ended<16>(password), _client_keys, NO_CLIENT_CHECK, device);
        return with_sequence_byte(packet);
    }
    if (_login_key != 0) {
        _log("Building LOGIN2 packet (opcode 109) for game server - login by key");
        const Bytes packet = with_sequence_byte(packet_of(CG_LOGIN2, user, _login_key, _client_keys));
        // From here on the channel uses the client keys, though this packet hasn't left yet. That
        // works because send_login enciphers it with the default key and bypasses the channel.
        _channel.use_client_keys(_client_keys);
        return packet;
    }
    _log("Building LOGIN packet (opcode 1) for game server");
    // Neither LOGIN nor LOGIN2 is among the packets that session.cpp lets through before the game.
    // In this phase _append_sequence would leave out the byte and _send_encrypted would drop the
    // packet, hence with_sequence_byte here and _send_raw in send_login.
    return with_sequence_byte(packet_of(CG_LOGIN, user, ended<16>(password)));
}

// ---- The servers' answers ----

void NetworkManager::_handle_auth_success(BytesView packet) {
    _log("=== AUTH SUCCESS RECEIVED ===");
    if (packet.size() < AuthSuccess::LEAST_LENGTH)
        return _log("Auth success packet too small: %d bytes", packet.size());
    const AuthSuccess answer = {{packet}};
    _login_key = answer.login_key;
    // The key can turn up in a text in any of these forms: 48879 is also "beef" and "BEEF".
    for (const char* form : {"%d", "%x", "%X"}) keep_secret(fill_text(form, _login_key));
    _log("Auth result: %d (1=success)", answer.result);
    _auth_refused = answer.result != 1;
    if (_auth_refused) {
        _log("Authentication failed with result: %d", answer.result);
        login_failed.emit(fill_text("AUTH_RESULT_%d", answer.result));
        return;
    }
    _log("Authentication successful! Ready to connect to game server.");
    // The game server is first sought on the authentication server's host. This and the state are
    // set before the signal, so that a listener already finds has_game_server_info() answered.
    // send_character_select may change address and port later.
    _game_server_address = server_address;
    _game_server_port = _porta_gioco_predefinita();
    _set_state(LOGGED_IN);
    login_success.emit({});
}

void NetworkManager::_handle_login_failure(BytesView packet) {
    std::string status = trimmed(field_text(packet.subspan(1)));
    if (status.empty()) status = "UNKNOWN";
    _log("=== LOGIN FAILED: %s ===", status);
    // Closing and resetting come before the signal, so a listener that starts a new attempt
    // doesn't have it undone by the reset.
    _socket->close();
    _reset_connection_state();
    login_failed.emit(status);
}

void NetworkManager::_handle_login_success(BytesView packet) {
    _log("=== LOGIN SUCCESS (TPacketGCLoginSuccess) ===");
    _log("Packet size: %d bytes", packet.size());
    _characters.clear();
    for (size_t slot = 0; slot < SLOTS; ++slot) {
        const size_t at = 1 + slot * SLOT_SIZE;
        // A short packet ends the list early, so _characters can hold fewer than five entries.
        if (at + SLOT_SIZE > packet.size()) {
            _log("Not enough data for slot %d", slot);
            break;
        }
        const auto record = analizza_simple_player(packet.subspan(at, SLOT_SIZE), int(slot));
        const bool taken = record && record->id != 0;
        // An empty slot, with id 0 or an unreadable record, is kept as null so that each index in
        // the list remains the slot's number.
        _characters.push_back(taken ? std::make_shared<CharacterSlotRecord>(*record) : nullptr);
        if (!taken) _log("Character slot %d: [empty]", slot);
        else
            _log(
                "Character slot %d: %s (ID: %d, Job: %d, Lv.%d)",
                slot,
                record->name,
                record->id,
                record->job,
                record->level
            );
    }
    _log("Guild data starts at offset %d", GUILDS);
    // The four bytes at 446 need a packet of at least 450.
    if (packet.size() >= HANDLE + 4) _log("Handle: 0x%08X", u32(PacketField{packet, HANDLE}));

    // Set when send_character_select had to change cores. It is cleared before the call, because
    // that call may set it again, and a later list must not select by itself. The player has
    // already chosen, so login_success isn't emitted.
    if (_selezione_diretta) return send_character_select(*std::exchange(_selezione_diretta, {}));
    login_success.emit(_characters);
}

// ---- Into the world ----

void NetworkManager::send_empire(int empire) {
    send(packet_of(CG_EMPIRE, u8(empire)));
    _log("CG_EMPIRE empire=%d", empire);
}

void NetworkManager::send_character_select(int slot) {
    if (!in_phase(PHASE_SELECT))
        return _log("Cannot select character: not in SELECT phase (current: %d)", _current_phase);
    _log("=== SELECTING CHARACTER SLOT %d ===", slot);

    const auto is_wanted = [slot](const auto& character) { return character && character->slot == slot; };
    const auto found = std::ranges::find_if(_characters, is_wanted);
    // Null for an empty or unlisted slot; the selection then goes to the present core as it is.
    const CharacterSlotRecord* character = found == _characters.end() ? nullptr : found->get();
    // Only the ports are compared. With the connection on port 13000 and the character on 13001,
    // the client reconnects and selects there once the new list arrives. During a warp the core
    // has already been chosen, so nothing is compared.
    if (!_is_warping && character && character->port > 0 && character->port != _game_server_port) {
        constexpr auto TEXT = "PG sul core %s:%d (ora %s:%d): riconnessione diretta";
        _log(TEXT, character->addr, character->port, _game_server_address, _game_server_port);
        if (character->addr != "0.0.0.0") _game_server_address = character->addr;
        _game_server_port = character->port;
        _selezione_diretta = slot;
        return connect_to_game_server();
    }
    // _append_sequence and _send_encrypted apply the same test, so the byte is used up exactly
    // when the packet goes out.
    const Bytes packet = _append_sequence(packet_of(CG_CHARACTER_SELECT, u8(slot)));
    if (log_dettagliato) {
        _log("Character select packet (WITH SEQ): %s", _bytes_to_hex(packet));
        _log("  Sequence index now: %d", _channel.sequence_index());
    }
    _send_encrypted(packet);
}

void NetworkManager::send_client_version() {
    const auto& [program, stamp] = build_settings.client_version;
    _log("=== SENDING CLIENT_VERSION ===");
    // Two fields of 33 bytes, the opcode and the sequence byte make 68 bytes.
    const Bytes packet = _append_sequence(packet_of(CG_CLIENT_VERSION, fixed_text<33>(program), fixed_text<33>(stamp)));
    _log("Client version packet: size=%d bytes, timestamp=%s", packet.size(), stamp);
    _send_encrypted(packet);
}

// The server is to write in the player's language too.
void NetworkManager::send_enter_game() {
    _log("=== SENDING ENTER_GAME ===");
    const Bytes packet = _append_sequence(packet_of(CG_ENTERGAME, u8(LocaleClient::codice_server())));
    _log("Enter game packet: size=%d bytes, hex=%s", packet.size(), _bytes_to_hex(packet));
    _send_encrypted(packet);
}

void NetworkManager::_handle_main_character(BytesView packet) {
    _log("=== MAIN CHARACTER RECEIVED - ENTERING GAME ===");
    if (packet.size() < MainCharacter::LEAST_LENGTH)
        return _log("Main character packet too small: %d bytes", packet.size());
    const MainCharacter character = {{packet}};
    _character_name = character.name.empty() ? "Unknown" : character.name;
    _log(
        "VID: %d, Name: %s, Race: %d, Pos: (%d, %d)",
        character.vid,
        _character_name,
        character.race,
        character.x,
        character.y
    );
    // GC_DEAD is compared with this id later, to tell the player's own death from others'.
    _main_vid = character.vid;
    player_dead = false;
    stand_still();
    update_keepalive_position(int(character.x), int(character.y), _mv_rot);
    // _process_packet returns after this handler, so the packet must be passed on here. It comes
    // last, so that listeners find the name, id and position already set.
    packet_received.emit(packet[0], packet);
}
