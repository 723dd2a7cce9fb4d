/*
 * Decides which screen the player sees, from the first one after the start to quitting, chiefly by
 * following the phases of the network session. `_on_phase_changed` keeps the previous phase,
 * because the same phase means different things after a login, a death or a warp. While
 * `_is_warping` is set, the selection is passed without a screen, and reaching the game phase
 * clears the flag. Screens are exchanged by clearing the old windows first and then building the
 * new one. Deliberate exits disarm the automatic re-entry before they leave.
 */
#include "src/Client/Entry/screen_flow.h"

#include <utility>

#include "engine/application.h"
#include "engine/core/find.h"
#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "src/Client/Entry/automatic_reentry.h"
#include "src/Client/Entry/character_flow.h"
#include "src/Client/Entry/login_flow.h"
#include "src/Client/Entry/world_assembly.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/game_client.h"
#include "src/Client/standing_windows.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Services/audio_manager.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Display/restart_dialog_ui.h"
#include "src/UI/Display/system_menu.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/login_ui.h"
#include "src/UI/Intro/pacchetti_ui.h"
#include "src/UI/Reports/segnala_problema_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/Updates/pacchetti.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

// ---- The start ----

Task ScreenFlow::first_screen() {
    const bool named = !gc.cmd_username.empty();  // by whoever starts the game from a script
    if (auto* packages = service<Pacchetti>()) {
        // Connected before anything is awaited, so the first drawn frame confirms the start even
        // if the update screen stays open for long.
        tree().frame_drawn.connect_once({packages, &Pacchetti::segna_avvio_riuscito});
        if (packages->attivo()) {
            const Ref<PacchettiUI> updates = gc.ui_container.add<PacchettiUI>(*packages, named);
            co_await updates->completato;
            // Tables and pictures of the old content are in use everywhere.
            if (updates->contenuto_nuovo) co_return Pacchetti::riavvia("i dati nuovi");
            updates->free();
        }
    }
    // Logging in unattended takes both a name and a password; with a name alone the login screen
    // opens.
    if (!named || gc.cmd_password.empty()) co_return _show_login_screen();
    log_line("Auto-login mode: %s", gc.cmd_username);
    gc.login._auto_login();
}

// ---- By the session's phases ----

void ScreenFlow::_on_phase_changed(int phase) {
    log_line("Phase changed to: %d", phase);
    // The stored phase is replaced before the handlers run, so they get the earlier one as an
    // argument.
    const int before = std::exchange(gc._fase_prec, phase);
    if (gc.network_manager._is_warping && !gc.loading_overlay->esc_aperta()) gc.loading_overlay->show_passaggio();
    switch (phase) {
        case PHASE_LOGIN:
            // Without a key there is nothing to send yet; with one, the credentials go out again,
            // this time to the game server.
            if (gc.network_manager.get_login_key() > 0) gc.login.send_key_login();
            break;
        // Takes the phases from loading to dead as one range, so their numbers have to stay in
        // that order.
        case PHASE_SELECT: select_phase(before >= PHASE_LOADING && before <= PHASE_DEAD); break;
        case PHASE_LOADING:
            gc.attacks.azzera_stato_pg();
            gc.loading_overlay->passo_immediato(10, "LOADING_INIT");
            break;
        case PHASE_GAME: game_phase(before == PHASE_DEAD); break;
    }
}

void ScreenFlow::select_phase(bool from_game) {
    NetworkManager& session = gc.network_manager;
    if (session._is_warping) {
        // In a warp the selection is just a stop on the way: the last slot is sent again and no
        // screen is built.
        log_line("[WARP] Auto-selecting character slot %d", gc._last_char_slot);
        return session.send_character_select(gc._last_char_slot);
    }
    gc.reentry.selection_reached();
    // Either sign is enough. Coming from the game means that a world has to be torn down first,
    // which the plain selection screen doesn't do.
    if (gc.is_in_game || from_game) _torna_alla_selezione();
    else gc.characters._show_character_select();
}

void ScreenFlow::game_phase(bool was_dead) {
    NetworkManager& session = gc.network_manager;
    // Armed with the current slot whenever the game is reached, so a connection lost later can
    // lead back to the same character.
    gc.reentry.arma_rientro(gc._last_char_slot);
    // Rising in the same place keeps the world and just announces it. A warp after a death goes
    // past this line, because the world has to be built anew.
    if (was_dead && gc.is_in_game && !session._is_warping) return revived.emit();
    // Cleared here at the end of the warp; until then the login and the selection go by without
    // their screens.
    if (std::exchange(session._is_warping, false))
        log_line("[WARP] Game phase reached - warp complete, pos=(%d,%d)", session._warp_x, session._warp_y);
    _show_game_screen();
}

// ---- Screens ----

void ScreenFlow::_clear_ui(const std::vector<Node*>& tieni) {
    // With the default empty list the container is cleared completely; entering the game spares
    // the standing windows.
    for (Node* window : gc.ui_container.children())
        if (!find_in(tieni, window)) window->free();
    if (gc.mobile_controls) gc.mobile_controls->free();
    gc.items.in_hand.reset();  // he would put down unseen what he has picked up in one of them
}

void ScreenFlow::_show_login_screen() {
    // Has to precede the new screen, which would otherwise be cleared away with the old ones.
    _clear_ui();
    if (auto* audio = service<AudioManager>()) audio->apri_login();
    gc.login_ui = gc.ui_container.add<LoginUI>(gc.network_manager);
    gc.login_ui->login_requested.connect(&gc.login, &LoginFlow::_on_login_requested);
    gc.login_ui->reload_requested.connect(this, reload_game);
}

// Stays within the announcement of the phase: an actor that the server reports before this is done would be lost.
void ScreenFlow::_show_game_screen() {
    _clear_ui(gc.standing_windows.that_stay());
    if (!gc.loading_overlay->esc_aperta()) gc.loading_overlay->show_passaggio();
    gc.is_in_game = true;
    gc._attesa_primo_character = true;
    gc.loading_overlay->passo_immediato(30, "LOADING_MAP");
    gc.worlds._create_game_world();
    gc.loading_overlay->passo_immediato(56, "LOADING_RACES");
    NetworkManager::pompa_caricamento();
    // Needs the avatar, so it follows the building of the world.
    name_avatar();
    gc.standing_windows.open();
    if (!platform.mobile) _schedule_screenshot(5);
}

void ScreenFlow::name_avatar() {
    Player* avatar = gc.world_manager->player_node;
    if (!avatar) return;
    const CharacterSlotRecord* chosen = gc.game_manager.character_in(gc._last_char_slot);
    // Falls back step by step: the name in the chosen slot, then the player's known name, then a
    // plain "Player".
    const std::string name = chosen && !chosen->name.empty() ? chosen->name : gc.game_manager.player_name;
    avatar->set_player_data({.name = name.empty() ? "Player" : name});
    log_line("[GameClient] Nome player impostato: '%s'", avatar->player_name);
}

// The last one stays, for whoever looks into a player's trouble.
void ScreenFlow::_schedule_screenshot(double ritardo) {
    after(ritardo, [this] {
        // Shared, because the packing goes on in the background after this callback has returned
        // and its local pointer is gone.
        const auto picture = std::make_shared<const Image>(picture_of_window());
        if (picture->empty()) return;
        _photographer.start([picture](std::stop_token) {  // packing it would hold up the game
            const Bytes file = encode_png(*picture);
            if (!user_data.write_unsynced("screen_live.png", as_text(file))) return;
            const std::string path = user_data.absolute("screen_live.png");
            log_line("[Screenshot] Salvato: %s (%dx%d)", path, picture->width, picture->height);
        });
    });
}

// On a layer of its own, where it outlives the windows of a map.
void ScreenFlow::mostra_riavvio(const std::vector<int>& tempi) {
    std::string shown;
    // Puts the separator before each value but the first: 10 and 60 become "10, 60".
    for (const int seconds : tempi) shown += (shown.empty() ? "" : ", ") + std::to_string(seconds);
    log_line("[Riavvio] PG morto, finestra di riavvio (tempi %s)", shown);
    constexpr int ABOVE_TOUCH_CONTROLS = 60;
    // Built at the first death and reused afterwards, so `risen` is connected once and one rising
    // isn't announced twice.
    if (!gc._riavvio_ui) {
        Layer& layer = gc.add<Layer>(ABOVE_TOUCH_CONTROLS, "RiavvioLayer");
        gc._riavvio_ui = layer.add<RestartDialogUI>(gc.network_manager);
        gc._riavvio_ui->risen.connect(this, [this] { revived.emit(); });
    }
    gc._riavvio_ui->apri(tempi);
}

// ---- Leaving ----

void SystemMenu::wire(GameClient& gc) {
    // The shop button is bound to a fixed window name, while `window_wanted` below passes on the
    // name it carries.
    itemshop_pressed.connect(&gc, &GameClient::mobile_toggle_window, "itemshop");
    change_character_pressed.connect(&gc.screens, &ScreenFlow::_on_cambia_personaggio);
    window_wanted.connect(&gc, &GameClient::mobile_toggle_window);
    segnala_pressed.connect(this, [this] { SegnalaProblemaUI::apri(this); });
    logout_pressed.connect(&gc.screens, &ScreenFlow::_on_logout);
    quit_pressed.connect(&gc.screens, &ScreenFlow::_on_quit_game);
}

namespace {

const WindowId MENU = {"menu", Key::none, &Windows::system_menu};

}  // namespace

void ScreenFlow::_on_back_to_login() {
    // Before the line is cut: an armed re-entry could take the player's own leaving for a lost
    // connection and bring him back.
    gc.reentry.disarma_rientro("uscita dalla selezione");
    go_to_login();
}

void ScreenFlow::_on_logout() {
    log_line("[System] Logout richiesto");
    gc.reentry.disarma_rientro("LogOutGame");
    go_to_login();
}

// The session ends before the world is taken down, and the login screen comes last, since building
// it clears the remaining windows.
void ScreenFlow::go_to_login() {
    gc.network_manager.disconnect_from_server();
    gc.leave_game();
    _show_login_screen();
}

void ScreenFlow::_on_cambia_personaggio() {
    log_line("[System] Cambia personaggio: /phase_select");
    // Still armed, the re-entry could let `select_by_itself` pick the very character he wants to
    // leave.
    gc.reentry.disarma_rientro("ExitGame");
    gc.network_manager.send_chat("/phase_select");  // answered by the selection's phase
}

void ScreenFlow::_torna_alla_selezione() {
    log_line("[INTRO] ritorno alla selezione dal gioco");
    gc.leave_game();
    // Besides covering the selection, an overlay still on show would make `select_by_itself`
    // believe that a character has been picked.
    gc.loading_overlay->visible = false;
    // A selection screen that still exists is woken up; otherwise a new one is built, which also
    // asks for a kingdom if need be.
    if (gc.char_select_ui) gc.char_select_ui->riattiva();
    else gc.characters._show_character_select();
}

void ScreenFlow::_on_quit_game() {
    log_line("[System] Quit richiesto");
    gc.reentry.disarma_rientro("ExitApplication");
    gc.network_manager.disconnect_from_server();
    platform.quit();
}
