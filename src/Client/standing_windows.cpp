/*
 * Carries windows over a change of map and builds those that each map gets anew. that_stay() picks
 * the children of the ui container that are StaysOnOtherMaps, and the caller spares them when it
 * clears the rest. After that open() adds the display, the bag and, on touch screens, the
 * controls, and connects their signals to chat, quickslots, targeting and item requests. The new
 * windows go into the fields of the game client, so the old ones must be cleared before.
 */
#include "src/Client/standing_windows.h"

#include "src/Client/Play/item_requests.h"
#include "src/Client/Play/quickslots.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/chat_manager.h"
#include "src/Client/game_client.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Kit/stays_on_other_maps.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/UI/Settings/settings_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/World/world_manager.h"

// ---- Those that stay ----

std::vector<Node*> StandingWindows::that_stay() {
    if (gc.npc_dialog_ui) gc.npc_dialog_ui->put_aside();  // or it would bring back later what is hidden here
    std::vector<Node*> kept;
    for (Control* window : gc.ui_container.children<Control>()) {
        const auto* stays = dynamic_cast<StaysOnOtherMaps*>(window);
        if (!stays) continue;
        // Hidden isn't dropped: the window goes into the list either way and only has to be opened
        // again.
        if (!stays->stays_open()) window->visible = false;
        kept.push_back(window);
        if (stays->above_display()) window->at_frame_end([window] { window->move_to_end(); });  // once that is there
    }
    return kept;
}

// ---- Those that are made anew, later ones above ----

void StandingWindows::open() {
    add_display();
    NetworkManager::pompa_caricamento();
    add_bag();
    if (is_touch_ui()) add_touch_controls();
    window(gc, gc.settings_ui);  // brings what the player has set into force
    NetworkManager::pompa_caricamento();
}

void StandingWindows::add_display() {
    GameHUD& hud = gc.ui_container.add<GameHUD>(gc);
    gc.game_hud = hud;
    // The display has just been made and knows nothing of the slots, so they are all shown anew.
    gc.quickslots.show_all();
    hud.chat_message_sent.connect(&gc.chat, &ChatManager::send_message);
    hud.quickslot_used.connect(&gc.quickslots, &Quickslots::_on_quickslot_used);
    hud.quickslot_assigned.connect(&gc.quickslots, &Quickslots::_on_quickslot_assigned);
    hud.quickslots->moved.connect(&gc.quickslots, &Quickslots::_on_quickslot_moved);
    hud.quickslots->emptied.connect(&gc.quickslots, &Quickslots::_on_quickslot_emptied);
    // The bound word is the id that mobile_toggle_window() looks up among all WindowId. One that
    // isn't registered only leaves a line in the log.
    hud.menu_opened.connect(&gc, &GameClient::mobile_toggle_window, "menu");
    hud.target_deselected.connect(&gc.targets, &Targeting::_on_target_deselected);
    hud.quest_toggle_requested.connect(&gc, &GameClient::mobile_toggle_window, "quests");
}

void StandingWindows::add_bag() {
    InventoryUI& bag = gc.ui_container.add<InventoryUI>(gc.items);
    gc.inventory_ui = bag;
    // The signal brings only later changes, so the gold that the character already has is set
    // first.
    bag.set_gold(gc.points[POINT_GOLD]);
    gc.points.gold_changed.connect(&bag, &InventoryUI::set_gold);
    bag.magazzino_speciale_premuto.connect(&gc, &GameClient::mobile_toggle_window, "special_storage");
    bag.negozio_premuto.connect(&gc, &GameClient::mobile_toggle_window, "own_shop");
    bag.item_inspected.connect(&gc.item_requests, &ItemRequests::_on_item_inspected);
    bag.item_dropped.connect(&gc.item_requests, &ItemRequests::_on_item_dropped);
}

void StandingWindows::add_touch_controls() {
    gc.mobile_controls = gc.add<MobileControls>(gc);
    gc.world_manager->touch_mode = true;
    // The first call, in add_display(), came before these controls were there, so they need one of
    // their own.
    gc.quickslots.show_all();
}

namespace {

// The short form with a field goes through window(), which makes what is missing. This one does
// nothing while there is no bag, because add_bag() is what fills and connects it.
const WindowId BAG = {"inventory", Key::i, [](GameClient& gc) {
                          if (gc.inventory_ui) gc.inventory_ui->toggle_window();
                      }};

}  // namespace
