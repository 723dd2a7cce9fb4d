// Which screen is up: the session's phases lead from the login to the selection, over the loading screen into the game,
// and the player leads back.
#pragma once

#include <vector>

#include "engine/core/signal.h"
#include "engine/core/wait.h"
#include "engine/core/worker.h"

class GameClient;

class ScreenFlow : public Node {
public:
    explicit ScreenFlow(GameClient& game_client) : Node("ScreenFlow"), gc(game_client) {}

    // The login, or with a name on the command line the way into the game; before that, what is new of the content.
    Task first_screen();
    void _on_phase_changed(int phase);
    Signal<> revived;  // the player's character has died and lives again, in the same world

    void _show_login_screen();
    void _show_game_screen();
    void mostra_riavvio(const std::vector<int>& tempi);    // he has died; when he may rise, see restart_dialog_ui.h
    void _clear_ui(const std::vector<Node*>& tieni = {});  // frees all screens and windows but these

    // ---- Leaving ----
    void _on_back_to_login();
    void _on_logout();
    void _on_cambia_personaggio();
    void _on_quit_game();

private:
    void select_phase(bool from_game);  // or from the way there
    void game_phase(bool was_dead);
    void name_avatar();
    void _schedule_screenshot(double ritardo);
    void _torna_alla_selezione();
    void go_to_login();

    GameClient& gc;
    Worker _photographer;
};
