/*
 * Turns the server's item packets into changes of gc.items, the record of what lies in each cell.
 * Window and cell numbers go through cell_at first, and a pair that it doesn't know changes
 * nothing outside the belt. A set replaces or empties a cell whole, an update rewrites parts of a
 * record, and a use is only logged.
 */
#include "src/Packets/item_packets.h"

#include "src/Client/game_client.h"
#include "src/Services/logger.h"

namespace {

// The belt has the companion's window, and is told of by updates only.
void update_belt(GameClient& gc, const ItemUpdate& p) {
    constexpr int BELT_CELLS = 16;
    // The shared window means that one update can touch two places: cell 3 is handled here as belt
    // cell 3, and the caller then goes on to whatever cell_at makes of the same numbers.
    if (p.window != wire_place({ItemPlace::belt}).window || p.cell >= BELT_CELLS) return;
    const ItemCell cell = {ItemPlace::belt, p.cell};
    if (p.count == 0) return gc.items.remove(cell);
    gc.items.change(cell, [&](ItemRecord& item) {
        item.count = int(p.count);
        if (!p.name.empty()) item.name = p.name;
    });
}

}  // namespace

std::vector<u32> sockets_in(BytesView field) {
    std::vector<u32> found;
    // 32 bytes give 8 sockets, zeros included, so each keeps its position; a tail shorter than 4
    // bytes is dropped.
    for (size_t i = 0; i + sizeof(u32) <= field.size(); i += sizeof(u32)) found.push_back(PacketField{field, i});
    return found;
}

std::vector<ItemBonus> bonuses_in(BytesView field) {
    constexpr size_t SIZE = 3;
    std::vector<ItemBonus> found;
    // Each bonus is a type byte and a signed 16-bit value right behind it, so 45 bytes give 15.
    for (size_t i = 0; i + SIZE <= field.size(); i += SIZE)
        found.push_back({.type = field[i], .value = i16(PacketField{field, i + 1})});
    return found;
}

void _handle_item_set(GameClient& gc, const ItemSet& p) {
    constexpr auto SET = "Item set: win=%d cell=%d vnum=%d count=%d name='%s'";
    Logger::item(SET, p.window, p.cell, p.vnum, p.count, p.name);
    const std::optional<ItemCell> cell = cell_at(p.window, p.cell);
    if (!cell) return;
    if (p.vnum == 0) return gc.items.remove(*cell);
    gc.items.put(
        *cell,
        {
            .vnum = int(p.vnum),
            .count = int(p.count),
            .flags = p.flags,
            .name = p.name,
            .sockets = sockets_in(p.sockets),
            .attrs = bonuses_in(p.bonuses),
        }
    );
}

void _handle_item_update(GameClient& gc, const ItemUpdate& p) {
    Logger::item("Item update: win=%d cell=%d count=%d", p.window, p.cell, p.count);
    update_belt(gc, p);
    const std::optional<ItemCell> cell = cell_at(p.window, p.cell);
    // An update carries no vnum, so it can't fill an empty cell.
    if (!cell || cell->place == ItemPlace::worn || !gc.items.at(*cell)) return;
    gc.items.change(*cell, [&](ItemRecord& item) {
        item.count = int(p.count);
        item.sockets = sockets_in(p.sockets);
        // For the companion's things only count and sockets are taken; bonuses and name stay as
        // the last set left them.
        if (cell->place == ItemPlace::companion) return;
        item.attrs = bonuses_in(p.bonuses);
        if (!p.name.empty()) item.name = p.name;
    });
}

void _handle_item_del(GameClient& gc, const ItemDel& p) {
    Logger::item("Item deleted: win=%d pos=%d", p.window, p.cell);
    const std::optional<ItemCell> cell = cell_at(p.window, p.cell);
    if (cell && cell->place != ItemPlace::companion) gc.items.remove(*cell);
}

void _handle_item_use(GameClient&, const ItemUse& p) { Logger::item("Item used: cell=%d", p.cell); }
