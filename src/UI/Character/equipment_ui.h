// What the character wears, in a window of its own.
//
//     window(gc, gc.equipment_ui).toggle_window();
#pragma once

#include "src/UI/Kit/draggable_window.h"

class GameClient;
class PlayerItems;

class EquipmentUI : public DraggableWindow {
public:
    EquipmentUI();
    void wire(GameClient& gc);
    void follow(PlayerItems& items);

private:
    Ref<Control> _board;
};
