// What reports of crashes and errors tell of the game.
#include <boost/algorithm/string/join.hpp>

#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Intro/character_create_ui.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/empire_select_ui.h"
#include "src/UI/Intro/login_ui.h"
#include "src/World/Ground/map_manager.h"

// Gives the phase and the names of what is visible, as in "fase 5: loading_overlay, in_gioco",
// since several can be up at once; with nothing to name it is "fase 5: -". A screen counts if it
// exists, hangs in the tree and is visible.
std::string GameClient::schermata() const {
    const std::pair<const char*, const Control*> screens_by_name[] = {
        {"login_ui", login_ui},
        {"char_select_ui", char_select_ui},
        {"char_create_ui", char_create_ui},
        {"empire_ui", empire_ui},
        {"loading_overlay", loading_overlay},
    };
    std::vector<std::string> seen;
    for (const auto& [name, control] : screens_by_name)
        if (control && control->in_tree() && control->visible) seen.emplace_back(name);
    if (is_in_game) seen.emplace_back("in_gioco");
    return fill_text("fase %d: %s", _fase_prec, seen.empty() ? "-" : boost::join(seen, ", "));
}

// Account, character and map are left out while they are unknown. Level and coordinates depend on
// the character's name, as they belong to nobody without it.
Json GameClient::stato_gioco() const {
    Json state = {{"fase", _fase_prec}, {"in_gioco", is_in_game}};
    if (!_last_username.empty()) state.set("account", _last_username);
    state.set("server", fill_text("%s:%d", network_manager.server_address, network_manager.server_port));
    if (!game_manager.player_name.empty()) {
        state.set("pg", game_manager.player_name);
        state.set("livello", points.level());
        state.set("x", i64(game_manager.player_x));
        state.set("y", i64(game_manager.player_y));
    }
    if (!map_manager.current_map.empty()) state.set("mappa", map_manager.current_map);
    return state;
}

std::vector<std::string> GameClient::finestre_aperte() const {
    // The limit holds for both places together, and the controller's own children come first.
    constexpr size_t MOST = 40;
    std::vector<std::string> names;
    // Windows hang in two places: window() puts a Layer right under the controller and others into
    // ui_container. The container is itself a child of the controller, so it is skipped as a name.
    for (const Node* holder : {static_cast<const Node*>(this), static_cast<const Node*>(&ui_container)})
        for (const Control* control : holder->children<Control>())
            if (control != &ui_container && control->visible && names.size() < MOST)
                names.push_back(control->name.empty() ? control->kind() : control->name);
    return names;
}

std::string GameClient::hwid() { return network_manager._get_hwid(); }
