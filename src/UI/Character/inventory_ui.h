// The player's bag: 360 cells on eight pages.
//
//     gc.inventory_ui = gc.ui_container.add<InventoryUI>(gc.items);
//     gc.inventory_ui->set_gold(gc.points[POINT_GOLD]);
//
// It shows what is in the player's table of items, and that tells what he moves. What else he wants to do with an item
// is told by the signals. While it is open, the world gets no clicks; the display and the other windows do.
//
// On a screen for fingers it also shows what he wears (inventory_touch.cpp).
#pragma once

#include <array>

#include "engine/core/wait.h"
#include "engine/ui/controls.h"
#include "src/Player/player_items.h"
#include "src/UI/Kit/draggable_window.h"

class ItemGrid;

class InventoryUI : public DraggableWindow {
public:
    explicit InventoryUI(PlayerItems& items);

    Signal<void(int slot)> item_inspected;  // offered while somebody hears it
    Signal<void(int slot)> item_dropped;
    Signal<> magazzino_speciale_premuto;
    Signal<> negozio_premuto;  // the shop of his own

    Task open_beside(Ref<Control> window);  // it closes with that one, unless another has a use for it then

    void set_page(int page);  // from 0 on
    int current_page = 0;
    void set_gold(i64 amount);
    Ref<ItemGrid> cells;                                             // of all pages; other windows mark them
    float width() const { return child<Panel>()->wanted_size().x; }  // of what one sees of it, at the right edge

private:
    std::unique_ptr<Panel> panel_for_mouse();
    std::unique_ptr<Panel> panel_for_fingers();
    std::unique_ptr<Button> page_button(int page, button look);
    button storage_button();
    button shop_button();
    bool pointer_input(const PointerEvent&) override { return true; }  // it covers the screen, so it can't be dragged
    bool takes(Vec2 own_point) const override;
    void arrange() override;
    void _on_cell_pressed(int slot);
    void _on_cell_pressed_otherwise(int slot, int button);
    void open_menu(int slot);
    void _on_menu(int action);

    PlayerItems& _items;
    Ref<PopupMenu> _menu;
    int _menu_slot = 0;
    Ref<Label> _gold_label;
    std::array<Ref<Button>, ItemCell::BAG_PAGES> _page_buttons;
};
