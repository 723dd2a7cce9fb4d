#include "src/UI/Character/belt_ui.h"

#include "src/UI/Kit/kalvo2_ui.h"

// The server tells how many there are and what they are called, but not their numbers: so they have no pictures.
BeltUI::BeltUI() : DraggableWindow({.name = "BeltUI", .place = top_left({400, 300}), .visible = false}) {
    add(Kalvo2Ui::board{.close = {this, &BeltUI::hide_window}}(
        _cells = item_grid{.name = "BeltGrid", .columns = 4, .rows = 4, .side = 36, .without_picture = "●"}
    ));
}
