// The one conversation with the game's servers: first with the authentication server, then with the core on which the
// character plays, and with another one after each warp.
//
//   DISCONNECTED -> CONNECTING -> CONNECTED -> LOGIN_READY -> LOGGED_IN        (authentication)
//                -> CONNECTING -> ... -> CHARACTER_SELECT -> LOGGED_IN         (game)
//
// It answers the server's handshakes and pings itself; everything else goes on as `packet_received`. What the player
// can send stands in client_packets.h and movement_packets.h.
#pragma once

#include <optional>

#include "engine/core/wait.h"
#include "src/Network/character_slot.h"
#include "src/Network/movement_packets.h"
#include "src/Network/whitelist_request.h"

class NetworkManager : public MovementPackets, public EveryFrame {
public:
    NetworkManager();

    // ---- Connections ----
    void connect_to_server(const std::string& address = "", int port = 0);
    void connect_to_game_server();
    void disconnect_from_server();  // at once, and without a signal
    void warp_to(const std::string& ip, int port, int x, int y);
    void _warp_fallito(const std::string& motivo);
    void _on_disconnected(const std::string& reason);
    void reset_reconnect_state();

    Signal<> connected;
    Signal<void(const std::string& reason)> disconnected;  // lost, not ended by us
    Signal<void(const std::string& reason)> connection_failed;
    Signal<void(const std::string& motivo)> warp_failed;
    Signal<void(int attempt)> reconnect_attempt;
    Signal<> reconnect_success;
    Signal<> reconnect_failed;

    // ---- Login ----
    void send_login(const std::string& username, const std::string& password);
    void send_empire(int empire);
    void send_character_select(int slot);
    Signal<void(const CharacterList& characters)> login_success;  // empty after the authentication
    Signal<void(const std::string& reason)> login_failed;

    // ---- What the server says ----
    Signal<void(int phase)> phase_changed;
    Signal<void(int opcode, BytesView data)> packet_received;  // the packet is valid while the handler runs
    void send_pong();

    // Long work on the main thread calls one of these now and then, so that the server isn't kept waiting.
    void pompa_rete();
    static void pompa_caricamento();  // at most every 200 ms, however often it is called

    std::string cluster() const;  // "prod", "test" or "alpha"
    bool has_game_server_info() const { return !_game_server_address.empty() && _game_server_port > 0; }
    std::string get_game_server_address() const { return _game_server_address; }
    int get_game_server_port() const { return _game_server_port; }
    u32 get_login_key() const { return _login_key; }
    void spoil_login_key() { _login_key = ~_login_key; }  // for trials: no game server will know the player
    std::string _get_hwid();

    std::string server_address;
    int server_port = 0;
    std::string _game_server_address;
    int _game_server_port = 0;
    bool _is_warping = false;  // the controller clears it once the other core's game has begun
    int _warp_x = 0, _warp_y = 0;
    std::string _character_name;
    int last_empire = -1;  // of the account; -1 until the server has told

    void update(double delta) override;

private:
    void entered() override;
    void leaving() override;

    // network_manager.cpp: connections
    Task connect_when_registered();
    Task hop(double pause);
    Task _start_reconnect();
    void _attempt_reconnect();
    bool start_connection(const std::string& address, int port);
    void _on_connected();
    void _reset_channel_state();
    void _reset_connection_state();
    void end_session();
    int _porta_gioco_predefinita() const;

    // network_manager_packets.cpp: what arrives
    void _read_data();
    bool take_in();
    void _process_received_data();
    void _elabora_urgenti();
    void _process_packet(BytesView packet);
    void _handle_phase_packet(BytesView packet);
    void _handle_handshake_packet(BytesView packet);
    void _handle_warp(BytesView packet);

    // network_manager_login.cpp
    Bytes login_packet(const std::string& username, const std::string& password);
    void _handle_auth_success(BytesView packet);
    void _handle_login_failure(BytesView packet);
    void _handle_login_success(BytesView packet);
    void _handle_main_character(BytesView packet);
    void send_client_version();
    void send_enter_game();

    static inline Ref<NetworkManager> _istanza;

    // Connections that are about to be made. They stop when the session ends.
    Task _connecting;    // waits until the device is registered
    Task _hopping;       // between two servers; meanwhile a closed socket is no loss
    Task _reconnecting;  // waits for the next attempt
    int _reconnect_attempts = 0;
    std::string _saved_address;
    int _saved_port = 0;
    std::optional<i64> _warp_scadenza_ms;
    bool _auth_refused = false;  // the server has said no, and keeps the line open

    // Receiving
    Bytes _packet;  // the one that is being handled
    bool _in_lettura = false;
    std::optional<i64> _resto_dal_ms;  // since then, packets had to wait for the next frame

    // Handshake
    i32 _last_delta = 0;
    int _stable_delta_count = 0;
    bool _time_offset_set = false;

    // Login
    u32 _login_key = 0;  // what the authentication gives for the game server; 0: none yet
    TeaEncryption::Key _client_keys = {};
    CharacterList _characters;
    std::optional<int> _selezione_diretta;  // to be selected once the character's own core is reached
    std::string _cached_hwid;
    Ref<WhitelistRequest> _whitelist;
};
