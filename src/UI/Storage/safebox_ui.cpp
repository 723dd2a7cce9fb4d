/*
 * Shows the storage one page at a time and turns clicks into requests, which leave through
 * signals. The pager only tells which page is wanted; _show_page then moves the grid's first cell.
 * With one_click_moves on, a click sends a thing between storage and bag, and otherwise it picks
 * the thing up.
 */
#include "src/UI/Storage/safebox_ui.h"

#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/UI/Storage/storage_passwords.h"

using namespace Kalvo2Ui;

namespace {

constexpr Color USUAL = {1, 0.85f, 0.3f}, WRONG = {1, 0.3f, 0.3f};

}  // namespace

SafeboxUI::SafeboxUI() : DraggableWindow({.name = "SafeboxUI", .place = centred, .visible = false}) {
    // Strokes, not numerals: the fourth page is "IIII".
    const auto letters = [](int page) { return std::string(size_t(page) + 1, 'I'); };
    _board = add(board{
        .title = interfaccia("SAFE_TITLE"),
        .title_color = USUAL,
        .close = {this, &SafeboxUI::_on_close},
    }(column{.gap = 8}(
        _cells =
            item_grid{.columns = ItemCell::COLUMNS, .rows = ItemCell::ROWS, .pressed = {this, &SafeboxUI::_on_cell}},
        _pages = pager{.title = letters, .changed = {this, &SafeboxUI::_show_page}},
        button{
            .place = centred,
            .text = interfaccia("SAFE_CHANGE_PASSWORD"),
            .pressed = {this, &SafeboxUI::_on_change_password},
        }
    )));
}

void SafeboxUI::open_safebox(int pages) {
    _pages->pages = pages;
    _pages->page = 0;
    _show_page(0);
    show_window();
}

// Page 2 begins at cell 2 * PAGE; the grid itself goes on following the same place.
void SafeboxUI::_show_page(int page) { _cells->first = page * ItemCell::PAGE; }

Task SafeboxUI::on_wrong_password() {
    _board->title_color = WRONG;
    co_await seconds(2);
    _board->title_color = USUAL;
}

// The signal comes from here alone, so a plain hide_window doesn't ask for the storage to be
// closed.
void SafeboxUI::_on_close() {
    hide_window();
    safebox_close_requested.emit();
}

// ---- What the player does ----

void SafeboxUI::_on_cell(int cell) {
    const ItemRecord* item = _cells->at(cell);
    // at() gives null for an empty cell, which must be caught before item->vnum is read below.
    if (!item || !one_click_moves()) return _cells->pick_up(cell);
    const bool stays = item_trade(item->vnum).type == "ITEM_DS";  // belongs into a window of its own
    if (!stays) _items->send_wanted.emit({ItemPlace::storage, cell}, ItemPlace::bag);
}

bool SafeboxUI::use_from_bag(int cell) {
    if (!one_click_moves()) return false;
    // True tells the caller that the click is used up; the false above leaves it to him.
    _items->send_wanted.emit({ItemPlace::bag, cell}, ItemPlace::storage);
    return true;
}

void SafeboxUI::_on_change_password() {
    if (!_change) {
        // Made at the first press and kept, so the signal is connected once. It goes to the parent
        // and is thus a neighbour of this window, not a part of it.
        _change = parent()->add<CambioPassword>();
        _change->chosen.connect(this, [this](const std::string& old_code, const std::string& new_code) {
            safebox_change_password_requested.emit(old_code, new_code);
        });
    }
    _change->show_window();
}
