#include "src/Client/game_requests.h"

#include "src/Chat/testi_gioco.h"
#include "src/Client/game_client.h"
#include "src/Client/targeting.h"
#include "src/Network/network_manager.h"
#include "src/World/world_manager.h"

// ---- Chat ----

void GameRequests::_on_chat_sent(const std::string& message) {
    if (!message.empty()) _send_chat_packet(message);
}
void GameRequests::_send_chat_packet(const std::string& message) { gc.network_manager.send_chat(message); }

// ---- Items ----

void GameRequests::_on_item_used(int slot) {
    log_line("[Inv] Uso item in slot %d", slot);
    gc.network_manager.send_item_use(slot);
}

void GameRequests::_on_item_moved(int from_slot, int to_slot) {
    log_line("[Inv] Sposto item da slot %d a slot %d", from_slot, to_slot);
    gc.network_manager.send_item_move(from_slot, to_slot);
}

void GameRequests::_on_item_dropped(int slot) {
    log_line("[Inv] Drop item da slot %d", slot);
    gc.network_manager.send_item_drop(slot, 0);
}

void GameRequests::_on_item_lasciato_fuori(int cella, Vec2 punto) {
    if (!gc.world_manager) return;
    const u32 vid = gc.world_manager->entita_sotto(punto).value_or(0);
    const Entity* actor = gc.other(vid);
    if (!actor) return;
    if (cella >= ItemCell::BAG_CELLS) return gc.targets._chat_info(testo("EXCHANGE_FAILURE_EQUIP_ITEM"));
    if (actor->entity_type == EntityType::NPC) {
        log_line("[Inv] oggetto della cella %d dato all'NPC %d (CG_ITEM_GIVE)", cella, vid);
        const ItemRecord* item = gc.items.at({ItemPlace::bag, cella});
        gc.network_manager.send_item_give(vid, cella, u32(std::max(item ? item->count : 1, 1)));
    } else if (actor->entity_type == EntityType::PLAYER) {
        gc.network_manager.send_exchange(0, vid);
        gc.network_manager.send_exchange(1, 0, 0, wire_place({ItemPlace::bag}).window, cella);
    }
}

void GameRequests::_on_belt_item_used(int belt_slot) {
    log_line("[Belt] Uso item in belt slot %d", belt_slot);
    gc.network_manager.send_item_use(belt_slot, wire_place({ItemPlace::belt}).window);
}

void GameRequests::_on_equipment_unequipped(int wear_slot) {
    const int cell = wire_place({ItemPlace::worn, wear_slot}).cell;
    log_line("[Equip] Rimuovo equipaggiamento wear_slot=%d (cell=%d)", wear_slot, cell);
    gc.network_manager.send_item_use(cell);  // takes it off
}
