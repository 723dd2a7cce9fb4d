// Windows between which and the bag things are carried.
//
//     window(gc, gc.safebox_ui).open_safebox(2);
//     open_bag_beside(gc, *gc.safebox_ui);
#pragma once

class DraggableWindow;
class GameClient;

// Opens the bag too, for as long as the window is open. On a screen for fingers both are as large as fit together.
void open_bag_beside(GameClient& gc, DraggableWindow& window);
