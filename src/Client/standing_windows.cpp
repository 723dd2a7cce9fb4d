#include "src/Client/standing_windows.h"

#include "src/Client/game_client.h"
#include "src/Client/game_requests.h"
#include "src/Client/quickslots.h"
#include "src/Client/screen_flow.h"
#include "src/Client/targeting.h"
#include "src/Network/network_manager.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/system_menu.h"

// ---- Those that stay ----

namespace {

constexpr struct {
    std::string_view name;
    bool open;  // it may stay so
} SURVIVORS[] = {{"GuildUI", false}, {"PartyUI", true}, {"MessengerUI", false}};

constexpr std::string_view SCORES = "GuildWarScoreBoard";  // one for each war

}  // namespace

std::vector<Node*> StandingWindows::that_stay() {
    std::vector<Node*> kept;
    for (const auto& [name, open] : SURVIVORS)
        if (auto* window = gc.ui_container.child<Control>(name)) {
            if (!open) window->visible = false;
            kept.push_back(window);
        }
    at_frame_end([this, windows = std::vector<Ref<Node>>(kept.begin(), kept.end())] { _riporta_sopra(windows); });
    for (Node* window : gc.ui_container.children())
        if (window->name.starts_with(SCORES)) kept.push_back(window);
    return kept;
}

void StandingWindows::_riporta_sopra(const std::vector<Ref<Node>>& windows) {
    for (Node* window : windows)
        if (window && window->parent() == &gc.ui_container) window->move_to_end();
}

// ---- Those that are made anew, later ones above ----

void StandingWindows::open() {
    static constexpr void (StandingWindows::*WINDOWS[])() = {
        &StandingWindows::add_display,
        &StandingWindows::add_bag,
        &StandingWindows::add_system_menu,
    };
    for (const auto add_it : WINDOWS) {
        (this->*add_it)();
        NetworkManager::pompa_caricamento();
    }
}

void StandingWindows::add_display() {
    GameHUD& hud = gc.ui_container.add<GameHUD>(gc);
    gc.game_hud = hud;
    gc.quickslots.show_all();
    hud.chat_message_sent.connect(&gc.requests, &GameRequests::_on_chat_sent);
    hud.quickslot_used.connect(&gc.quickslots, &Quickslots::_on_quickslot_used);
    hud.menu_opened.connect(&gc.requests, &GameRequests::_on_menu_opened);
    hud.target_deselected.connect(&gc.targets, &Targeting::_on_target_deselected);
    hud.quest_toggle_requested.connect(&gc.requests, &GameRequests::_on_quest_toggle);
}

void StandingWindows::add_bag() {
    InventoryUI& bag = gc.ui_container.add<InventoryUI>(gc.items);
    gc.inventory_ui = bag;
    bag.set_gold(gc.points[POINT_GOLD]);
    gc.points.gold_changed.connect(&bag, &InventoryUI::set_gold);
    bag.item_used.connect(&gc.requests, &GameRequests::_on_item_used);
    bag.item_moved.connect(&gc.requests, &GameRequests::_on_item_moved);
    bag.item_dropped.connect(&gc.requests, &GameRequests::_on_item_dropped);
    bag.item_lasciato_fuori.connect(&gc.requests, &GameRequests::_on_item_lasciato_fuori);
}

void StandingWindows::add_system_menu() {
    SystemMenu& menu = gc.ui_container.add<SystemMenu>();
    gc.system_menu = menu;
    menu.change_character_pressed.connect(&gc.screens, &ScreenFlow::_on_cambia_personaggio);
    menu.logout_pressed.connect(&gc.screens, &ScreenFlow::_on_logout);
    menu.quit_pressed.connect(&gc.screens, &ScreenFlow::_on_quit_game);
}
