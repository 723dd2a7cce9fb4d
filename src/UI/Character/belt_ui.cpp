#include "src/UI/Character/belt_ui.h"

#include "src/Client/game_client.h"
#include "src/UI/Kit/kalvo2_ui.h"

// The server tells how many there are and what they are called, but not their numbers: so they have no pictures.
BeltUI::BeltUI() : DraggableWindow({.name = "BeltUI", .place = top_left({400, 300}), .visible = false}) {
    add(Kalvo2Ui::board{.close = {this, &BeltUI::hide_window}}(
        _cells = item_grid{.name = "BeltGrid", .columns = 4, .rows = 4, .side = 36, .without_picture = "●"}
    ));
}

void BeltUI::wire(GameClient& gc) {
    const auto use = [&gc, this](int cell) {
        if (_cells->at(cell)) gc.items.use_wanted.emit({ItemPlace::belt, cell});
    };
    _cells->pressed.connect(this, use);
    _cells->pressed_otherwise.connect(this, [use](int cell, int) { use(cell); });

    // They are shown one by one, for a grid that follows the table would let him move them: the server takes a move
    // from here or to here for one of the companion's.
    const auto show = [&gc, this](ItemCell cell) {
        if (cell.place == ItemPlace::belt) _cells->show(cell.number, gc.items.at(cell));
    };
    gc.items.changed.connect(this, show);
    for (const ItemCell cell : gc.items.filled(ItemPlace::belt)) show(cell);
}
