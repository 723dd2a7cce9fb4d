// The player's bag: 360 cells on eight pages.
//
//     gc.inventory_ui->set_gold(gc.points[POINT_GOLD]);
//     if (const ItemRecord* item = gc.inventory_ui->get_item(12)) ...
//
// While it is open, neither the world nor the display around it gets clicks.
#pragma once

#include <array>
#include <map>

#include "engine/ui/controls.h"
#include "src/Services/item_record.h"
#include "src/UI/draggable_window.h"

class InventoryUI : public DraggableWindow {
public:
    static constexpr int INVENTORY_COLS = 5, INVENTORY_ROWS = 9, INVENTORY_PAGES = 8;
    static constexpr int SLOTS_PER_PAGE = INVENTORY_COLS * INVENTORY_ROWS;
    static constexpr int TOTAL_SLOTS = SLOTS_PER_PAGE *
                                       INVENTORY_PAGES;  // the worn things have the numbers after these

    InventoryUI();

    Signal<void(int slot)> item_used;
    Signal<void(int from_slot, int to_slot)> item_moved;
    Signal<void(int slot)> item_dropped;
    Signal<void(int slot, Vec2 point)> item_lasciato_fuori;  // let go outside the bag, at that point of the screen

    void set_item(int slot, const ItemRecord& item);
    void remove_item(int slot) { _items.erase(slot); }
    const ItemRecord* get_item(int slot) const;  // null: the cell is empty

    void set_page(int page);  // from 0 on
    void set_gold(i64 amount);
    void toggle_visibility() { toggle_window(); }

private:
    std::unique_ptr<Button> page_button(int page);
    bool pointer_input(const PointerEvent&) override { return true; }  // it covers the screen, so it can't be dragged

    std::map<int, ItemRecord> _items;
    Ref<Label> _gold_label;
    std::array<Ref<Button>, INVENTORY_PAGES> _page_buttons;
};
