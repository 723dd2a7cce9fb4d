/*
 * Turns what the player does with his items into requests to the server. The constructor listens
 * to two signals of gc.items: a move to another cell, and an item let go over the world. The
 * remaining handlers are called directly. Nothing here changes the item table; it changes when the
 * server's news gets there, so a refused request leaves the table as it was.
 */
#include "src/Client/item_requests.h"

#include "src/Chat/testi_gioco.h"
#include "src/Client/game_client.h"
#include "src/Client/targeting.h"
#include "src/Network/network_manager.h"
#include "src/Services/items.h"
#include "src/World/world_manager.h"

ItemRequests::ItemRequests(GameClient& game_client) : Node("ItemRequests"), gc(game_client) {
    gc.items.move_wanted.connect(this, &ItemRequests::_on_item_moved);
    gc.items.given_to_world.connect(this, &ItemRequests::_on_item_lasciato_fuori);
}

// ---- Using and dropping ----

void ItemRequests::_on_item_used(int slot) {
    log_line("[Inv] Uso item in slot %d", slot);
    gc.network_manager.send_item_use(slot);
}

void ItemRequests::_on_item_dropped(int slot) {
    log_line("[Inv] Drop item da slot %d", slot);
    gc.network_manager.send_item_drop(slot, 0);
}

// A belt slot counts from the belt's own start, so the request needs the belt's window beside the
// number.
void ItemRequests::_on_belt_item_used(int belt_slot) {
    log_line("[Belt] Uso item in belt slot %d", belt_slot);
    gc.network_manager.send_item_use(belt_slot, wire_place({ItemPlace::belt}).window);
}

// The wear slot is translated to the cell number that the server knows, and the request is the
// same as for using an item.
void ItemRequests::_on_equipment_unequipped(int wear_slot) {
    const int cell = wire_place({ItemPlace::worn, wear_slot}).cell;
    log_line("[Equip] Rimuovo equipaggiamento wear_slot=%d (cell=%d)", wear_slot, cell);
    gc.network_manager.send_item_use(cell);  // takes it off
}

// ---- Moving ----

// Not every place gives and takes in the same way, and what somebody has on comes off when it is used.
void ItemRequests::_on_item_moved(const CarriedItem& item, ItemCell to) {
    using enum ItemPlace;
    NetworkManager& session = gc.network_manager;
    const auto [window, cell] = wire_place(item.from);
    const auto [to_window, to_cell] = wire_place(to);
    // The place an item comes from decides first. Things worn, or held by the companion or the
    // switchbot, are sent as used wherever they were dropped; storage and mall give to few places
    // and ignore the others. What comes from elsewhere, such as the bag, gets to the second
    // switch, which asks where it goes.
    switch (item.from.place) {
        case worn: return _on_equipment_unequipped(item.from.number);
        case companion:
        case switchbot: return session.send_item_use(cell, window);
        case storage:
            if (to.place == storage) return session.send_safebox_item_move(cell, to_cell, u32(item.count));
            if (to.place == bag) session.send_safebox_checkout(cell, to_window, to_cell);
            return;
        case mall:
            if (to.place == bag) session.send_mall_checkout(cell, to_window, to_cell);
            return;
        default: break;
    }
    switch (to.place) {
        // Putting something on is using it: the wear slot that the player aimed at isn't sent.
        case worn: return session.send_item_use(cell, window);
        case mall: return;
        case storage:
            // An item marked as not storable is dropped from the request here, without a message.
            if (!item_trade(gc.items.vnum_at(item.from)).not_storable)
                session.send_safebox_checkin(to_cell, window, cell);
            return;
        case companion: log_line("[Shamano] oggetto della cella %d -> casella %d dello sciamano", cell, to_cell); break;
        default: log_line("[Inv] Sposto item da slot %d a slot %d", cell, to_cell);
    }
    // Reached by the companion and by the places under default, whose cases above merely log.
    session.send_item_move(cell, to_cell, u32(item.count), window, to_window);
}

void ItemRequests::_on_item_lasciato_fuori(const CarriedItem& item, Vec2 punto) {
    if (!gc.world_manager) return;
    const u32 vid = gc.world_manager->entita_sotto(punto).value_or(0);
    const Entity* actor = gc.world_manager->get_entity(vid);
    if (!actor) return;
    // The player is told why a worn item can't be handed over; items from places other than the
    // bag are ignored silently.
    if (item.from.place == ItemPlace::worn) return gc.targets._chat_info(testo("EXCHANGE_FAILURE_EQUIP_ITEM"));
    if (item.from.place != ItemPlace::bag) return;
    const auto [window, cell] = wire_place(item.from);
    if (actor->entity_type == EntityType::NPC) {
        log_line("[Inv] oggetto della cella %d dato all'NPC %d (CG_ITEM_GIVE)", cell, vid);
        gc.network_manager.send_item_give(vid, cell, u32(item.count));
    } else if (actor->entity_type == EntityType::PLAYER) {
        // Two requests in this order: the first names the other player, the second puts the item
        // into the exchange.
        gc.network_manager.send_exchange(0, vid);
        gc.network_manager.send_exchange(1, 0, 0, window, cell);
    }
}
