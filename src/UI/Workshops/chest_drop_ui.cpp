/*
 * Shows what a chest can drop, packed into pages of a 5 by 8 grid, and lets the player open
 * several of a stack at once. apri fills the window and decides whether the slider and its button
 * show, and lay_out_drops places the entries. open then emits the cell, the vnum and the slider's
 * number, and hides the window. The stack outlives a later call of apri that brings none, so its
 * vnum is kept beside it for comparison.
 */
#include "src/UI/Workshops/chest_drop_ui.h"

#include <algorithm>

#include "src/Chat/testi_gioco.h"
#include "src/Services/item_room.h"
#include "src/Services/items.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/pager.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

// Cells are numbered through all pages, so page 2 begins at cell 80.
constexpr int PAGE = ChestDropUI::COLONNE * ChestDropUI::RIGHE;

}  // namespace

ChestDropUI::ChestDropUI() : DraggableWindow({.name = "ChestDropUI", .place = centred, .visible = false}) {
    const auto turn = [this](int page) { _cells->first = page * PAGE; };
    add(board{.title = interfaccia("CHEST_DROP_TITLE"), .close = {this, &ChestDropUI::hide_window}}(column{.gap = 8}(
        row{.gap = 8}(_chest = item_grid{.side = 32}, _name = label{.share = 1, .color = GOLD, .ellipsis = true}),
        _cells = item_grid{.columns = COLONNE, .rows = RIGHE, .side = 32},
        _pages = pager{.changed = {this, turn}},
        _opening = column{.gap = 6}(
            row{.gap = 8}(
                _quantity = slider{.share = 1, .least = 1, .changed = {this, &ChestDropUI::show_count}},
                _count = label{.min_size = {54, 0}, .align = Align::right}
            ),
            button{.min_size = {0, 28}, .text = interfaccia("CHEST_DROP_OPEN"), .pressed = {this, &ChestDropUI::open}}
        )
    )));
}

void ChestDropUI::apri(int vnum, std::vector<ChestDropEntry> drops, std::optional<ChestStack> stack) {
    const ItemRecord chest = {.vnum = vnum};
    _chest->show(0, &chest);
    _name->text = item_name(vnum);
    lay_out_drops(std::move(drops));

    if (stack) {
        // Set before show_count, which reads the total from it.
        _stack = stack;
        _stack_vnum = vnum;
        _quantity->most = float(stack->count);
        _quantity->value = 1;
        show_count(1);
    }
    // After a stack of five was given for 78006, the row shows again for 78006 even without a new
    // stack, but not for another chest.
    _opening->visible = _stack && _stack_vnum == vnum && _stack->count > 1;
    if (!visible) centre_on_screen(*this, 1.3f);
    show_window();
}

void ChestDropUI::lay_out_drops(std::vector<ChestDropEntry> drops) {
    // Clears by the old page count, so this must come before _pages->pages gets the new one.
    for (int cell = 0; cell < *_pages->pages * PAGE; ++cell) _cells->show(cell, nullptr);
    // A drop taller than 8 rows would find no place even on an empty page, and the second
    // place_for is dereferenced unchecked.
    const auto height = [](const ChestDropEntry& drop) { return std::clamp(item_height(int(drop.vnum)), 1, RIGHE); };
    // Low items come first, and those of equal height keep the order in which they arrived.
    std::ranges::stable_sort(drops, {}, height);
    ItemRoom room(COLONNE, RIGHE);
    int page = 0;
    for (const ChestDropEntry& drop : drops) {
        std::optional<int> cell = room.place_for(height(drop));
        if (!cell) {
            // Gaps on earlier pages aren't tried again. Five drops of height 8 fill page 0, so a
            // sixth goes to page 1, whose cells begin at 40.
            ++page;
            room = ItemRoom(COLONNE, RIGHE);
            cell = room.place_for(height(drop));
        }
        room.put(*cell, height(drop));
        const ItemRecord item = {.vnum = int(drop.vnum), .count = int(drop.count)};
        _cells->show(page * PAGE + *cell, &item);
    }
    _pages->pages = page + 1;
    _pages->page = 0;
    _cells->first = 0;
}

void ChestDropUI::show_count(float count) { _count->text = fill_text("%d/%d", int(count), _stack ? _stack->count : 0); }

void ChestDropUI::open() {
    // Needs a stack: apri shows the button only when there is one of this chest with more than one
    // in it.
    apri_scrigni.emit(_stack->cell, _stack_vnum, int(*_quantity->value));
    hide_window();
}
