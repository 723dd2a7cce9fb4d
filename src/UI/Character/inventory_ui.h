// The player's bag: 360 cells on eight pages.
//
//     gc.inventory_ui = gc.ui_container.add<InventoryUI>(gc.items);
//     gc.inventory_ui->set_gold(gc.points[POINT_GOLD]);
//
// It shows what is in the player's table of items, and follows its changes. What the player wants to do with an item is
// told by the signals; a click picks one up, and the next puts it where it falls.
// While it is open, neither the world nor the display around it gets clicks.
#pragma once

#include <array>
#include <optional>

#include "engine/ui/controls.h"
#include "src/Client/player_items.h"
#include "src/UI/Kit/draggable_window.h"

class IconeGriglia;

class InventoryUI : public DraggableWindow, public EveryFrame {
public:
    static constexpr int INVENTORY_COLS = 5, INVENTORY_ROWS = 9, INVENTORY_PAGES = 8;
    static constexpr int SLOTS_PER_PAGE = INVENTORY_COLS * INVENTORY_ROWS;

    explicit InventoryUI(PlayerItems& items);

    Signal<void(int slot)> item_used;       // or put on
    Signal<void(int slot)> item_inspected;  // offered while somebody hears it
    Signal<void(int from_slot, int to_slot)> item_moved;
    Signal<void(int slot)> item_dropped;
    Signal<void(int slot, Vec2 point)> item_lasciato_fuori;  // let go outside the bag, at that point of the screen

    void set_page(int page);  // from 0 on
    int current_page = 0;
    void set_gold(i64 amount);
    void toggle_visibility() { toggle_window(); }

private:
    std::unique_ptr<Button> page_button(int page);
    bool pointer_input(const PointerEvent&) override { return true; }  // it covers the screen, so it can't be dragged
    void show_cell(int slot);
    void item_changed(int slot);

    // ---- Cells of the page are counted from 0 to 44 ----
    int cell_at(int visual_index) const;  // the bag's, whose item lies there
    const ItemRecord* item_in(int slot) const { return _items.at({ItemPlace::bag, slot}); }
    void _on_cell_clicked(int visual_index);
    void _on_cell_pointed(int visual_index, const PointerEvent& event);
    void pick(std::optional<int> slot);
    void open_menu(int slot);
    void _on_menu(int action);
    void update(double) override;
    void leaving() override;
    void describe(int slot) const;  // beside the pointer; -1: nothing

    PlayerItems& _items;
    Ref<IconeGriglia> _icons;
    Ref<PopupMenu> _menu;
    int _menu_slot = 0;
    std::optional<int> _picked;  // of any page
    int _described = -1;         // the cell that the tooltip tells of; -1: none
    Ref<Label> _gold_label;
    std::array<Ref<Button>, INVENTORY_PAGES> _page_buttons;
};
