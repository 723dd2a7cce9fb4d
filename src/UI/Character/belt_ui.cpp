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
    _cells->follow(gc.items, ItemPlace::belt);
}
