/*
 * Carries one socket through login, game server and warps, and reconnects after a loss. The update
 * method polls it each frame and acts on its status, while the tasks _connecting, _hopping and
 * _reconnecting wait their time and then open connections through start_connection. An end without
 * retry goes through end_session, which stops these tasks and clears everything; an unexpected
 * loss goes through _on_disconnected, which keeps the address and the count of attempts. State is
 * reset before a failure is signalled, so that listeners find the manager ready for a new start.
 */
#include "src/Network/network_manager.h"

#include <algorithm>
#include <utility>

#include "engine/net/tcp.h"
#include "engine/platform/platform.h"
#include "src/Network/build_settings.h"

namespace {

constexpr int MAX_RECONNECT_ATTEMPTS = 3;
constexpr double RECONNECT_BASE_DELAY = 2;  // seconds, doubled after each attempt
constexpr int WARP_LIMITE_CONNESSIONE_MS = 3000;
constexpr double PAUSE_BEFORE_GAME_SERVER = 0.1;
constexpr double PAUSE_BEFORE_WARP = 0.2;

// The ports of each group of servers: to log in, and to play unless a character or a warp names another.
struct Cluster {
    std::string_view name;
    int auth_port;
    int game_port;
};
constexpr Cluster TEST_CLUSTERS[] = {{"test", 30001, 30011}, {"alpha", 33001, 23002}};

// Null for a name outside the table, such as "prod"; callers then keep the address and ports from
// build_settings.
const Cluster* test_cluster(std::string_view name) {
    const auto* found = std::ranges::find(TEST_CLUSTERS, name, &Cluster::name);
    return found == std::end(TEST_CLUSTERS) ? nullptr : found;
}

}  // namespace

NetworkManager::NetworkManager() : MovementPackets("NetworkManager") {
    server_address = build_settings.server_produzione;
    server_port = build_settings.auth_port;
    log_dettagliato = platform.has_argument("--net-verbose");
    _socket = std::make_unique<TcpConnection>();
    _channel.log = [this](const std::string& line) { _log.write(line); };
}

void NetworkManager::entered() {
    _istanza = this;
    _client_start_time = platform.milliseconds();
    // Has to come before the first message, or the file would miss it.
    _log.open();
    _log("NetworkManager initialized");
    _log("Server: %s:%d", server_address, server_port);
    _log("Sequence table: %d entries loaded", build_settings.sequence_table.size());
    // Both early returns leave out the whitelist request, and connect_when_registered then
    // connects without waiting for one.
    if (platform.has_argument("--no-whitelist")) return _log("[whitelist] disattivata da --no-whitelist");
    if (build_settings.whitelist.host.empty()) return;
    _whitelist = add<WhitelistRequest>(_log);
    _whitelist->start(_get_hwid(), platform.has_argument("--whitelist-dryrun"));
}

void NetworkManager::leaving() {
    // Disconnecting still writes to the log, so the file is closed after it.
    disconnect_from_server();
    _log.close();
}

std::string NetworkManager::cluster() const {
    for (const Cluster& known : TEST_CLUSTERS)
        if (!platform.mobile && platform.has_argument("--cluster=" + std::string(known.name)))
            return std::string(known.name);
    return "prod";
}

int NetworkManager::_porta_gioco_predefinita() const {
    const Cluster* chosen = test_cluster(cluster());
    return chosen ? chosen->game_port : build_settings.game_port;
}

// ---- Every frame ----

void NetworkManager::update(double) {
    if (_connection_state == DISCONNECTED) return;
    if (in_phase(PHASE_GAME)) _update_move_state();
    // During the pause the closed socket would look idle, and the switch below would take that for
    // a lost connection.
    if (!_hopping.done()) return;  // the old connection is closed, the new one not begun

    _socket->poll();
    const bool hung_up = _socket->status() == Connection::idle || _socket->status() == Connection::error;
    if (hung_up && _resto_dal_ms) return _read_data();   // its last words may tell that we are not to come back
    if (hung_up && _auth_refused) return end_session();  // the player knows the reason
    const std::string& host = _game_server_address;
    const int port = _game_server_port;
    switch (_socket->status()) {
        case Connection::connecting:
            // Only a warp has this deadline; another connection stays in this case until the
            // socket itself reports a change.
            if (_is_warping && _warp_scadenza_ms && platform.milliseconds() > *_warp_scadenza_ms)
                _warp_fallito(
                    fill_text("nessuna risposta da %s:%d entro %d s", host, port, WARP_LIMITE_CONNESSIONE_MS / 1000)
                );
            break;
        case Connection::connected:
            // Runs once per connection, because it moves the state on from CONNECTING. Data that
            // is already there is read in the same frame.
            if (_connection_state == CONNECTING) _on_connected();
            _read_data();
            break;
        case Connection::error:
            _log("Connection error");
            if (_is_warping) _warp_fallito(fill_text("errore di connessione con %s:%d", host, port));
            else _on_disconnected("Connection error");
            break;
        case Connection::idle:
            if (_is_warping) _warp_fallito(fill_text("connessione chiusa da %s:%d", host, port));
            else _on_disconnected("Connection closed");
    }
}

void NetworkManager::_on_connected() {
    // The deadline covers only the connecting. _is_warping stays set, so a line lost right after
    // this still counts as a failed warp and not as a reason to reconnect.
    _warp_scadenza_ms.reset();
    _log("Connected to server!");
    _set_state(CONNECTED);
    // A count above zero means that an automatic attempt got through. Resetting it gives the next
    // loss its full three attempts again.
    if (_reconnect_attempts > 0) {
        _log("Riconnessione riuscita al tentativo %d", _reconnect_attempts);
        reconnect_success.emit();
        reset_reconnect_state();
    }
    connected.emit();
}

// ---- The authentication server ----

void NetworkManager::connect_to_server(const std::string& address, int port) {
    // A login by the player wins over the automatic one, whether that is still waiting out its
    // delay or already connecting. Without this, the check below would turn the player away.
    if (!_reconnecting.done() || (_reconnect_attempts > 0 && _connection_state == CONNECTING)) {
        _log("Login esplicito: annullo la riconnessione automatica in corso");
        end_session();
    }
    if (_auth_refused) end_session();  // the server only keeps the line open
    if (_connection_state != DISCONNECTED || !_connecting.done()) return _log("Already connected or connecting");

    if (!address.empty()) server_address = address;
    if (port > 0) server_port = port;
    // A test cluster chosen at start overrides even the address and port passed in.
    if (const Cluster* chosen = test_cluster(cluster())) {
        server_address = build_settings.server_test;
        server_port = chosen->auth_port;
    }
    _connecting = connect_when_registered();
}

Task NetworkManager::connect_when_registered() {
    if (_whitelist) co_await _whitelist->be_registered(_get_hwid());
    _connecting = Task();  // whoever hears of a failure may try again at once
    // The registration may have taken several frames, in which another connection can have begun.
    if (_connection_state != DISCONNECTED) co_return;
    _log("Connecting to %s:%d...", server_address, server_port);
    if (start_connection(server_address, server_port)) co_return;
    const std::string reason = "Failed to start connection: " + _socket->problem();
    _log.write(reason);
    connection_failed.emit(reason);
}

// True means only that connecting has begun; update sees how it ends. On failure the state is back
// at DISCONNECTED and nothing but the state change is announced, so the caller picks the signal or
// the next attempt.
bool NetworkManager::start_connection(const std::string& address, int port) {
    _set_state(CONNECTING);
    _socket->close();
    if (_socket->connect(address, port)) return true;
    _set_state(DISCONNECTED);
    return false;
}

// ---- From one server to the next ----

void NetworkManager::connect_to_game_server() {
    if (!has_game_server_info()) {
        _log("No game server info available from auth");
        // The fallback is the login server's host with the game port of the cluster, 30011 for
        // "test".
        _game_server_address = server_address;
        _game_server_port = _porta_gioco_predefinita();
    }
    _log("=== CONNECTING TO GAME SERVER ===");
    _log("Address: %s:%d", _game_server_address, _game_server_port);
    _character_name.clear();
    _hopping.stop();
    _hopping = hop(PAUSE_BEFORE_GAME_SERVER);
}

void NetworkManager::warp_to(const std::string& ip, int port, int x, int y) {
    // Set before the hop, since it decides how a failure ends: with warp_failed and a closed
    // session instead of a reconnection.
    _is_warping = true;
    _warp_x = x;
    _warp_y = y;
    _game_server_address = ip;
    _game_server_port = port;
    _log("=== WARP_TO: %s:%d pos=(%d,%d) ===", ip, port, x, y);
    // A warp requested during the pause of an earlier hop replaces it, so only the newest target
    // is connected to.
    _hopping.stop();
    _hopping = hop(PAUSE_BEFORE_WARP);
}

Task NetworkManager::hop(double pause) {
    _socket->close();
    // Clears the old channel before the new server is contacted. The connection state isn't
    // touched, so during the pause the session doesn't count as disconnected.
    _reset_channel_state();
    co_await seconds(pause);

    // Counted from after the pause: a warp asked for at 10000 ms starts connecting at about 10200
    // and fails after 13200.
    if (_is_warping) _warp_scadenza_ms = platform.milliseconds() + WARP_LIMITE_CONNESSIONE_MS;
    if (start_connection(_game_server_address, _game_server_port)) co_return;
    if (_is_warping) {
        const std::string& problem = _socket->problem();
        _warp_fallito(
            fill_text("connessione a %s:%d non avviata (%s)", _game_server_address, _game_server_port, problem)
        );
    } else {
        _log("Failed to connect to game server: %s", _socket->problem());
        connection_failed.emit("Failed to connect to game server");
    }
}

void NetworkManager::_warp_fallito(const std::string& motivo) {
    // end_session clears the flag, so one warp reports its failure only once.
    if (!_is_warping) return;
    _log("WARP FALLITO: %s", motivo);
    end_session();
    warp_failed.emit(motivo);
}

// ---- The end of a session ----

void NetworkManager::disconnect_from_server() {
    // A login or reconnection that is still waiting leaves the state at DISCONNECTED. Without
    // asking the tasks too, it would connect after the player had already left.
    const bool about_to_connect = !_connecting.done() || !_reconnecting.done();
    if (_connection_state == DISCONNECTED && !about_to_connect && !_is_warping) return;
    _log("Disconnecting...");
    end_session();
}

void NetworkManager::end_session() {
    // The tasks stop before the socket closes, so none of them can open it again afterwards.
    _connecting.stop();
    _hopping.stop();
    reset_reconnect_state();
    _is_warping = false;
    _warp_scadenza_ms.reset();
    _socket->close();
    _reset_connection_state();
}

// Leaves the saved address and the count of attempts alone, because _on_disconnected calls this
// between two attempts and still needs them.
void NetworkManager::_reset_connection_state() {
    _set_state(DISCONNECTED);
    _reset_channel_state();
    _auth_refused = false;
    _login_key = 0;
    _game_server_address.clear();
    _game_server_port = 0;
    _character_name.clear();
    _characters.clear();
    _selezione_diretta.reset();  // the next login may be somebody else's
}

// Also used between two servers, so it clears only what belongs to one connection. The login key,
// the characters and the next server's address have to survive a hop.
void NetworkManager::_reset_channel_state() {
    _channel.reset();
    _current_phase = PHASE_CLOSE;
    _resto_dal_ms.reset();
    _last_delta = 0;
    _stable_delta_count = 0;
    _time_offset = 0;
    _time_offset_set = false;
    _client_start_time = platform.milliseconds();
    _main_vid = 0;
    player_dead = false;
    captcha_pending = false;
    stand_still();
}

// ---- After a loss ----

void NetworkManager::_on_disconnected(const std::string& reason) {
    _log("Disconnected: %s", reason);
    // Saved at the first loss only and kept through the attempts that follow. It is the address of
    // the login, so after losing a game server the client goes back there.
    if (_saved_address.empty()) {
        _saved_address = server_address;
        _saved_port = server_port;
    }
    _socket->close();
    _reset_connection_state();
    disconnected.emit(reason);
    // An attempt that starts but then fails to connect returns here with its count intact, so the
    // delays go on growing. If a hop is under way by now, it takes the place of the reconnection.
    if (_hopping.done() && _reconnect_attempts < MAX_RECONNECT_ATTEMPTS) _reconnecting = _start_reconnect();
}

Task NetworkManager::_start_reconnect() {
    // The count goes up after its old value is used: the three attempts wait 2, 4 and 8 seconds
    // and are logged as 1, 2 and 3.
    const double delay = RECONNECT_BASE_DELAY * (1 << _reconnect_attempts++);
    _log("Riconnessione tentativo %d/%d tra %.0f secondi...", _reconnect_attempts, MAX_RECONNECT_ATTEMPTS, delay);
    reconnect_attempt.emit(_reconnect_attempts);
    co_await seconds(delay);
    _attempt_reconnect();
}

void NetworkManager::_attempt_reconnect() {
    const std::string address = _saved_address.empty() ? server_address : _saved_address;
    const int port = _saved_port > 0 ? _saved_port : server_port;
    _log("Tentativo riconnessione a %s:%d (attempt %d)", address, port, _reconnect_attempts);
    // Success is announced by _on_connected, once the server has answered; until then the count
    // has to stay.
    if (start_connection(address, port)) return;

    _log("Riconnessione fallita: %s", _socket->problem());
    if (_reconnect_attempts < MAX_RECONNECT_ATTEMPTS) {
        _reconnecting = _start_reconnect();
        return;
    }
    _log("Tutti i tentativi di riconnessione esauriti");
    _reconnect_attempts = 0;
    reconnect_failed.emit();
}

// Forgetting the address matters as much as the count: _on_disconnected saves a new one only while
// this is empty.
void NetworkManager::reset_reconnect_state() {
    _reconnecting.stop();
    _reconnect_attempts = 0;
    _saved_address.clear();
    _saved_port = 0;
}
