/*
 * Turns what the player does with an item into messages to the server, after checks that depend on
 * where the item is and where it goes. Using, sending, moving and letting go in the world arrive
 * as signals of gc.items; dropping and inspecting are called directly. A sent item first gets a
 * free cell and then takes the path of a moved one, and moving ends in using when the item is put
 * on or taken off. Nothing here changes the player's items themselves: wire_place() translates
 * places for the server, and messages go out.
 */
#include "src/Client/Play/item_requests.h"

#include <algorithm>

#include "engine/core/find.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/stone_setting.h"
#include "src/Client/chat_manager.h"
#include "src/Client/made_windows.h"
#include "src/Network/network_manager.h"
#include "src/Services/audio_manager.h"
#include "src/Services/item_room.h"
#include "src/Services/items.h"
#include "src/Services/locale.h"
#include "src/Services/tooltip_manager.h"
#include "src/UI/Workshops/chest_drop_ui.h"
#include "src/World/world_manager.h"

ItemRequests::ItemRequests(GameClient& game_client) : Node("ItemRequests"), gc(game_client) {
    gc.items.use_wanted.connect(this, &ItemRequests::_on_item_used);
    gc.items.send_wanted.connect(this, &ItemRequests::_on_item_sent);
    gc.items.move_wanted.connect(this, &ItemRequests::_on_item_moved);
    gc.items.given_to_world.connect(this, &ItemRequests::_on_item_lasciato_fuori);
}

// ---- Using, dropping and examining ----

void ItemRequests::_on_item_used(ItemCell item) {
    // The server counts cells in its own way: for something worn, item.number is the place on the
    // body, while cell is the number that goes out.
    const auto [window, cell] = wire_place(item);
    switch (item.place) {
        case ItemPlace::belt: log_line("[Belt] Uso item in belt slot %d", cell); break;
        case ItemPlace::worn:
            log_line("[Equip] Rimuovo equipaggiamento wear_slot=%d (cell=%d)", item.number, cell);
            break;
        default: log_line("[Inv] Uso item in slot %d", cell);
    }
    gc.network_manager.send_item_use(cell, window);
}

void ItemRequests::_on_item_dropped(int slot) {
    log_line("[Inv] Drop item da slot %d", slot);
    gc.network_manager.send_item_drop(slot, 0);
}

void ItemRequests::_on_item_inspected(int slot) {
    constexpr int QUEST_CHESTS[] = {78006, 98004};
    constexpr int COMMAND = 5;
    const ItemCell cell = {ItemPlace::bag, slot};
    const ItemRecord* item = gc.items.at(cell);
    // The cell may be empty by now, and then nothing shows.
    if (!item) return;
    const int vnum = item->vnum;
    // Two chests are known by their vnum, because the type in their data doesn't have to say that
    // they are chests.
    const bool is_chest = item_trade(vnum).type == "ITEM_GIFTBOX" || std::ranges::count(QUEST_CHESTS, vnum) > 0;
    if (!is_chest) {
        if (auto* tooltips = service<TooltipManager>()) tooltips->show_tapped_item(*item);
        return;
    }
    const auto* known = find_in(gc.drop_scrigni, u32(vnum));
    // The contents are asked for only while gc.drop_scrigni has none for this vnum. The window
    // opens in both cases, at first with an empty list if they aren't known.
    if (!known) gc.network_manager.send_chat(fill_text("/chestdrop %d", vnum), COMMAND);
    // A count of 0 in the record still stands for one chest.
    const ChestStack stack = {cell, std::max(1, item->count)};
    window(gc, gc.chest_ui).apri(vnum, known ? *known : std::vector<ChestDropEntry>(), stack);
}

// ---- Moving ----

namespace {

// Stones name places on the body, too: those of the items that they are set into.
bool can_be_worn(int vnum) { return !is_stone(vnum) && !item_kind(vnum).wear.empty(); }

}  // namespace

// Not every place gives and takes in the same way, and what somebody has on comes off when it is used.
void ItemRequests::_on_item_moved(const CarriedItem& item, ItemCell to) {
    using enum ItemPlace;
    // The place that the item leaves is decided first, and most of those cases end there. What is
    // left over, such as things from the bag or the belt, is then judged by where it goes.
    NetworkManager& session = gc.network_manager;
    const auto [window, cell] = wire_place(item.from);
    const auto [to_window, to_cell] = wire_place(to);
    const ItemRecord* stack = gc.items.at(item.from);
    const int vnum = gc.items.vnum_at(item.from);
    const bool crosses_storage = (item.from.place == storage) != (to.place == storage);
    // With 20 in the stack, moving 5 from the bag into the storage is refused here, before any
    // message. Within the storage a part may be moved, since that message carries the count.
    if (crosses_storage && stack && item.count < stack->count)  // the server would move all of it
        return gc.chat.system_message.emit(translated("MOB_INV_WHOLE_STACKS"));
    switch (item.from.place) {
        case worn:
        // The target isn't looked at: wherever he lets it go, it is used, and so taken off.
        case companion: return _on_item_used(item.from);
        case switchbot:
            // While its cell runs, the item stays where it is and nothing is sent.
            if (!gc.switchbot.cells.at(size_t(item.from.number)).runs) _on_item_used(item.from);
            return;
        case storage:
            if (to.place == storage) return session.send_safebox_item_move(cell, to_cell, u32(item.count));
            // From the storage things go only into the bag; other targets are ignored. No count is
            // sent, so the check above must come before this.
            if (to.place == bag) session.send_safebox_checkout(cell, to_window, to_cell);
            return;
        case mall:
            if (to.place != bag) return;
            if (auto* audio = service<AudioManager>()) audio->suona_oggetto_sposta(vnum);
            return session.send_mall_checkout(cell, to_window, to_cell);
        default: break;
    }
    // Out of their storage stones change places with nothing, so there the player means what lies below.
    const int there = gc.items.vnum_at(to);
    // Either the item below takes stones, or a stone from the stones' storage is let go on
    // something else. On an empty cell or on its own kind it isn't meant to be set, and goes on as
    // an ordinary move.
    const bool meant_for_it = takes_stones(there) || (item.from.place == stones && there != 0 && there != vnum);
    // This must come before the choice by target, or a stone let go on worn armour would end at
    // can_be_worn(), which refuses stones.
    if (is_stone(vnum) && (to.place == bag || to.place == worn) && meant_for_it) return set_stone(gc, item.from, to);
    switch (to.place) {
        case worn:
            // Putting on is using, too. The place on the body that he pointed at isn't sent.
            if (can_be_worn(vnum)) _on_item_used(item.from);
            return;
        case mall: return;
        case storage:
            // Refused here with a message, so that he learns why nothing moves.
            if (item_trade(vnum).not_storable) return gc.chat.system_message.emit(translated("MOB_INV_NOT_STORABLE"));
            return session.send_safebox_checkin(to_cell, window, cell);
        case companion: log_line("[Shamano] oggetto della cella %d -> casella %d dello sciamano", cell, to_cell); break;
        default: log_line("[Inv] Sposto item da slot %d a slot %d", cell, to_cell);
    }
    session.send_item_move(cell, to_cell, u32(item.count), window, to_window);
}

namespace {

// Finds a free cell by filling a grid with the items that are there, each as high as item_height()
// says, and asking for a place of the new one's height. Free single cells are thus not enough for
// a tall item. Any place but the storage is measured like the bag. Without room the result is
// null.
std::optional<ItemCell> room_for(const PlayerItems& items, int vnum, ItemPlace place) {
    const int cells = place == ItemPlace::storage ? items.storage_cells : ItemCell::BAG_CELLS;
    ItemRoom room(ItemCell::COLUMNS, cells / ItemCell::COLUMNS, ItemCell::ROWS);
    for (const ItemCell cell : items.filled(place))
        if (const int there = items.vnum_at(cell)) room.put(cell.number, item_height(there));
    const std::optional<int> free = room.place_for(item_height(vnum));
    return free ? std::optional(ItemCell{place, *free}) : std::nullopt;
}

}  // namespace

void ItemRequests::_on_item_sent(ItemCell from, ItemPlace to) {
    const ItemRecord* item = gc.items.at(from);
    if (!item) return;
    // The whole stack goes, so the rule about parts of stacks can't stop it. All other checks of
    // _on_item_moved() still hold, such as the one for items that can't be stored. It goes to a
    // free cell and isn't added to a stack of its kind.
    if (const auto free = room_for(gc.items, item->vnum, to)) return _on_item_moved({from, item->count}, *free);
    gc.chat.system_message.emit(to == ItemPlace::bag ? testo("SHOP_INVENTORY_FULL") : translated("MOB_INV_NO_ROOM"));
}

void ItemRequests::_on_item_lasciato_fuori(const CarriedItem& item, Vec2 punto) {
    if (!gc.world_manager) return;
    // With nobody below that point the item stays with him, and nothing is said.
    const u32 vid = gc.world_manager->entita_sotto(punto).value_or(0);
    const Entity* actor = gc.world_manager->get_entity(vid);
    if (!actor) return;
    // This comes after the search for somebody, so he reads it only if he let the item go on an
    // actor.
    if (item.from.place == ItemPlace::worn) return gc.chat.system_message.emit(testo("EXCHANGE_FAILURE_EQUIP_ITEM"));
    if (item.from.place != ItemPlace::bag) return;
    const auto [window, cell] = wire_place(item.from);
    if (actor->entity_type == EntityType::NPC) {
        log_line("[Inv] oggetto della cella %d dato all'NPC %d (CG_ITEM_GIVE)", cell, vid);
        gc.network_manager.send_item_give(vid, cell, u32(item.count));
    } else if (actor->entity_type == EntityType::PLAYER) {
        // The order counts: the first message names the other player, and the second puts the
        // item's window and cell into that exchange. The count isn't sent here, unlike with an
        // NPC.
        gc.network_manager.send_exchange(0, vid);
        gc.network_manager.send_exchange(1, 0, 0, window, cell);
    }
}
