// Windows between which and the bag things are carried.
//
//     window(gc, gc.safebox_ui).open_safebox(2);
//     open_bag_beside(gc, *gc.safebox_ui);
#pragma once

class DraggableWindow;
class GameClient;
class UsesBagItems;

// Opens the bag too, for as long as the window is open. Neither covers the other: on a small screen the window makes way,
// and with fingers both are as large as fit together.
void open_bag_beside(GameClient& gc, DraggableWindow& window);
void show_bag_marks(GameClient& gc, UsesBagItems& window);  // in the bag, whenever it marks something there
