// The special storages: one for each kind of thing, and what was bought in the mall and not fetched yet. One more
// button leads to the ordinary storage.
//
//     window(gc, gc.special_inventory_ui).toggle_window();
//     gc.special_inventory_ui->imposta_categoria(ItemPlace::stones);
#pragma once

#include <map>

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"

class GameClient;

class InventarioSpecialeUI : public DraggableWindow {
public:
    InventarioSpecialeUI();
    void wire(GameClient& gc);

    void show_window() override;
    void hide_window() override;

    void imposta_categoria(ItemPlace place);  // as if the player pressed its button
    void show_mall(int pages);                // the server has opened it
    ItemPlace categoria() const { return _place; }
    void imposta_pagina(int page);  // from 0 on

    Signal<> storage_wanted, mall_wanted, mall_left;

private:
    void show_place(ItemPlace place, int pages = 4);
    void _on_cell(int cell);

    PlayerItems* _items = nullptr;
    ItemPlace _place = ItemPlace::materials;
    Ref<ItemGrid> _cells;
    Ref<Tabs> _pages;
    Ref<Label> _waiting;
    std::map<ItemPlace, Ref<Button>> _buttons;
};
