/*
 * Shows the storage through one grid of 45 cells: turning the page only changes which cell is the
 * first. When he closes the window, it hides first and then emits safebox_close_requested.
 */
#include "src/UI/Trade/safebox_ui.h"

#include <algorithm>

#include "src/Chat/testi_gioco.h"

using namespace Kalvo2Ui;

namespace {

constexpr int COLS = 5, ROWS = 9, MOST_PAGES = 4;
constexpr Color USUAL = {1, 0.85f, 0.3f}, WRONG = {1, 0.3f, 0.3f};

}  // namespace

SafeboxUI::SafeboxUI() : DraggableWindow({.name = "SafeboxUI", .place = centred, .visible = false}) {
    const auto letters = [](int page) { return std::string(size_t(page) + 1, 'I'); };
    _board = add(board{
        .title = interfaccia("SAFE_TITLE"),
        .title_color = USUAL,
        .close = {this, &SafeboxUI::_on_close},
    }(column{.gap = 8}(
        _cells = item_grid{.columns = COLS, .rows = ROWS},
        _pages = pager{.title = letters, .changed = {this, &SafeboxUI::_show_page}}
    )));
}

void SafeboxUI::open_safebox(int rows) {
    // 18 rows make two pages. The division rounds down, so 20 rows make two as well; the limits
    // keep it at one page for fewer than nine rows and at four for more than 36.
    _pages->pages = std::clamp(rows / ROWS, 1, MOST_PAGES);
    _pages->page = 0;
    _show_page(0);
    show_window();
}

// The third page, number 2, begins at cell 2 * 5 * 9 = 90.
void SafeboxUI::_show_page(int page) { _cells->first = page * COLS * ROWS; }

Task SafeboxUI::on_wrong_password() {
    _board->title_color = WRONG;
    co_await seconds(2);
    _board->title_color = USUAL;
}

void SafeboxUI::_on_close() {
    hide_window();
    safebox_close_requested.emit();
}
