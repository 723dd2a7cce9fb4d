// The belt: what is in it is used with one click.
//
//     window(gc, gc.belt_ui).toggle_window();
#pragma once

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/item_grid.h"

class GameClient;

class BeltUI : public DraggableWindow {
public:
    BeltUI();
    void wire(GameClient& gc);

private:
    Ref<ItemGrid> _cells;
};
