// What lies in the player's cells: bag, worn things, special storages, his companion's things, and the belt.
#include "src/Client/window_ids.h"
#include "src/Packets/item_fields.h"
#include "src/Packets/subjects.h"
#include "src/Services/logger.h"
#include "src/UI/Character/belt_ui.h"
#include "src/UI/Character/equipment_ui.h"

namespace {

void _handle_item_set(GameClient& gc, const ItemSet& p) {
    constexpr auto SET = "Item set: win=%d cell=%d vnum=%d count=%d name='%s'";
    Logger::item(SET, p.window, p.cell, p.vnum, p.count, p.name);
    const std::optional<ItemCell> cell = cell_at(p.window, p.cell);
    if (!cell) return;
    if (p.vnum == 0) gc.items.remove(*cell);
    else gc.items.put(*cell, p.item());
}

// The belt has the companion's window, and is told of by updates only.
void update_belt(GameClient& gc, const ItemUpdate& p) {
    constexpr int BELT_CELLS = 16;
    if (p.window != wire_place({ItemPlace::belt}).window || p.cell >= BELT_CELLS) return;
    const ItemCell cell = {ItemPlace::belt, p.cell};
    if (p.count == 0) return gc.items.remove(cell);
    gc.items.change(cell, [&](ItemRecord& item) {
        item.count = pieces_in_stack(p.count);
        if (!p.name.empty()) item.name = p.name;
    });
}

void _handle_item_update(GameClient& gc, const ItemUpdate& p) {
    Logger::item("Item update: win=%d cell=%d count=%d", p.window, p.cell, p.count);
    update_belt(gc, p);
    const std::optional<ItemCell> cell = cell_at(p.window, p.cell);
    if (!cell || cell->place == ItemPlace::worn || !gc.items.at(*cell)) return;
    gc.items.change(*cell, [&](ItemRecord& item) {
        item.count = pieces_in_stack(p.count);
        item.sockets = p.sockets;
        if (cell->place == ItemPlace::companion) return;
        item.attrs = p.bonuses;
        if (!p.name.empty()) item.name = p.name;
    });
}

struct ItemDel : Packet<4> {
    u8 window = at(1);
    u16 cell = at(2);
};
void _handle_item_del(GameClient& gc, const ItemDel& p) {
    Logger::item("Item deleted: win=%d pos=%d", p.window, p.cell);
    const std::optional<ItemCell> cell = cell_at(p.window, p.cell);
    if (cell && cell->place != ItemPlace::companion) gc.items.remove(*cell);
}

struct ItemUse : Packet<3> {
    u16 cell = at(1);
};
void _handle_item_use(GameClient&, const ItemUse& p) { Logger::item("Item used: cell=%d", p.cell); }

}  // namespace

void EquipmentUI::wire(GameClient& gc) { follow(gc.items); }

void BeltUI::wire(GameClient& gc) {
    const auto use = [&gc, this](int cell) {
        if (_cells->at(cell)) gc.items.use_wanted.emit({ItemPlace::belt, cell});
    };
    _cells->pressed.connect(this, use);
    _cells->pressed_otherwise.connect(this, [use](int cell, int) { use(cell); });

    // They are shown one by one, for a grid that follows the table would let him move them: the server takes a move
    // from here or to here for one of the companion's.
    const auto show = [&gc, this](ItemCell cell) {
        if (cell.place == ItemPlace::belt) _cells->show(cell.number, gc.items.at(cell));
    };
    gc.items.changed.connect(this, show);
    for (const ItemCell cell : gc.items.filled(ItemPlace::belt)) show(cell);
}

namespace {

const WindowId EQUIPMENT = {"equipment", Key::e, &Windows::equipment_ui};
const WindowId BELT = {"belt", Key::b, &Windows::belt_ui};

}  // namespace

const PacketSubject ITEMS = {
    {GC_ITEM_DEL, _handle_item_del},
    {GC_ITEM_SET, _handle_item_set},
    {GC_ITEM_USE, _handle_item_use},
    {GC_ITEM_UPDATE, _handle_item_update},
};
