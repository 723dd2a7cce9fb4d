// What a chest can give, and how many of the player's are to be opened at once.
//
//     window(gc, gc.chest_ui).apri(78006, gc.drop_scrigni[78006]);              // only to look at
//     window(gc, gc.chest_ui).apri(78006, drops, ChestStack{cell, 5});          // five of them lie there
//
// The server answers later. Its list fills the window, and the stack can be opened when it is of the chest that shows.
#pragma once

#include <optional>
#include <vector>

#include "src/Player/session_tables.h"
#include "src/Services/item_cell.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;
class Control;
class ItemGrid;
class Label;
class Pager;
class Slider;

struct ChestStack {
    ItemCell cell;
    int count = 0;
};

class ChestDropUI : public DraggableWindow {
public:
    static constexpr int COLONNE = 5, RIGHE = 8;

    ChestDropUI();
    void wire(GameClient& gc);

    void apri(int vnum, std::vector<ChestDropEntry> drops, std::optional<ChestStack> stack = {});
    Signal<void(ItemCell cell, int vnum, int count)> apri_scrigni;

private:
    void lay_out_drops(std::vector<ChestDropEntry> drops);
    void show_count(float count);
    void open();

    std::optional<ChestStack> _stack;  // the last one that he examined; others may show meanwhile
    int _stack_vnum = 0;
    Ref<ItemGrid> _chest, _cells;
    Ref<Label> _name, _count;
    Ref<Pager> _pages;
    Ref<Control> _opening;
    Ref<Slider> _quantity;
};
