/*
 * Takes a name and password through the authentication server and on to the game server, and sorts
 * out what happens when either refuses or falls silent. A request starts two tasks, one that sends
 * the credentials at the right phase and one that gives up after a time, and then opens the
 * connection. Failures are offered first to a running warp or to the automatic re-entry, and reach
 * the login screen if neither takes them. The credentials stay in `gc`, because the game server is
 * sent them again.
 */
#include "src/Client/Entry/login_flow.h"

#include "src/Client/Entry/automatic_reentry.h"
#include "src/Client/Entry/character_flow.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/audio_manager.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/login_ui.h"

namespace {

void play(const std::string& sound, const std::string& motivo) {
    if (auto* audio = service<AudioManager>()) audio->suona_2d(sound, motivo);
}

}  // namespace

// ---- Asking to be let in ----

void LoginFlow::_auto_login() {
    log_line("Connecting to server for auto-login...");
    if (auto* audio = service<AudioManager>()) audio->apri_login();
    // Takes the same path as a request from the screen, so the credentials are stored and the time
    // limit runs here too.
    _on_login_requested(gc.cmd_username, gc.cmd_password);
}

void LoginFlow::_on_login_requested(const std::string& username, const std::string& password) {
    log_line("Login requested: %s", username);
    gc._last_username = username;
    gc._last_password = password;
    gc.game_manager.set_state(GameManager::CONNECTING);
    // Left running, the earlier pair would send the credentials a second time, and the old time
    // limit would cut off the new attempt.
    _sending.stop();
    _waiting.stop();
    // Both tasks are started before the connection, so that the sender is already listening when
    // the phases begin to change.
    _sending = send_credentials();
    _waiting = lose_patience();
    gc.network_manager.connect_to_server();
}

Task LoginFlow::send_credentials() {
    // Starts from a phase that isn't the awaited one, so at least one change is waited for.
    int phase = PHASE_CLOSE;
    while (phase != PHASE_AUTH) phase = co_await gc.network_manager.phase_changed;
    play("sound/ui/loginok.wav", "login_ok");
    gc.network_manager.send_login(gc._last_username, gc._last_password);
}

// A server that accepts the connection and then stays silent would keep the player waiting for good.
Task LoginFlow::lose_patience() {
    co_await seconds(PATIENCE_S);
    const bool got_in = gc.char_select_ui || gc.is_in_game;
    // With a login screen, its own state decides: no longer connecting means that the attempt is
    // over. Without one, a selection screen or a running game shows that the player got in.
    // Otherwise the attempt is given up.
    if (gc.login_ui ? !gc.login_ui->is_connecting : got_in) co_return;
    gc.network_manager.disconnect_from_server();
    _on_connection_failed("No answer");
}

void LoginFlow::send_key_login() {
    log_line("Game server: login by key");
    gc.network_manager.send_login(gc._last_username, gc._last_password);
}

// ---- The answers ----

void LoginFlow::_on_connected() {
    log_line("Connected to server!");
    if (gc.login_ui) gc.login_ui->on_connected();
}

void LoginFlow::_on_connection_failed(const std::string& reason) {
    log_line("Connection failed: %s", reason);
    _sending.stop();
    _waiting.stop();
    // Asked before anything is shown: if the re-entry takes the failure on itself, the player gets
    // no message.
    if (gc.reentry.connection_failed(reason)) return;
    if (gc.login_ui) tell_loss(reason);
    else gc.reentry._on_disconnected(reason);  // on the way to another core, or without a screen so far
}

// The session's own words are for the log; the player reads something in his language, if there is a text.
void LoginFlow::tell_loss(const std::string& reason) {
    // `translated` hands back the key itself when there is no text for it. The comparison below
    // then falls back to the raw reason, so the player doesn't read a bare key.
    const std::string key = reason == "Connection closed" ? "LOGIN_LINE_CLOSED" : "LOGIN_SERVER_AWAY";
    const std::string text = translated(key);
    gc.login_ui->on_connection_failed(text == key ? reason : text);
}

void LoginFlow::_on_login_success(const CharacterList& characters) {
    NetworkManager& session = gc.network_manager;
    if (gc.login_ui) gc.login_ui->on_login_success();
    log_line("Login success! Characters: %d", characters.size());
    // Stored before the branches, so the slots are up to date during a warp as well and
    // `list_came` finds them.
    gc.game_manager.set_character_slots(characters);

    if (session._is_warping) return log_line("[WARP] Login success during warp - skipping UI");
    if (session.get_current_phase() == PHASE_SELECT) return gc.characters.list_came();
    // Outside the selection phase, success leads on to the game server if the session has learned
    // its address; otherwise nothing more happens here.
    if (!session.has_game_server_info()) return;
    log_line("Game server: %s:%d", session.get_game_server_address(), session.get_game_server_port());
    log_line("Connecting to game server...");
    session.connect_to_game_server();
}

void LoginFlow::_on_login_failed(const std::string& reason) {
    _sending.stop();
    _waiting.stop();
    // A warp goes first, as its failure has a handler of its own, then the re-entry, and the
    // player is told last.
    if (gc.network_manager._is_warping) return gc.network_manager._warp_fallito("login rifiutato: " + reason);
    if (gc.reentry.login_refused(reason)) return;
    play("sound/ui/loginfail.wav", "login_fallito");
    if (!gc.login_ui) {  // a name from the command line, or refused by another core
        // The world is left before the login screen is built, and building it sets `gc.login_ui`,
        // which the lines after it rely on.
        gc.leave_game();
        gc.screens._show_login_screen();
        gc.login_ui->ask_password_of(gc._last_username);
    }
    gc.login_ui->on_login_failed(reason);
}
