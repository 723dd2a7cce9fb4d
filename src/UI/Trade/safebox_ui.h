// The player's storage: what he keeps there, on up to four pages.
//
//     window(gc, gc.safebox_ui).open_safebox(18);  // rows; nine are a page
#pragma once

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/pager.h"

class GameClient;

class SafeboxUI : public DraggableWindow {
public:
    SafeboxUI();
    void wire(GameClient& gc);

    void open_safebox(int rows);
    Task on_wrong_password();

    Signal<> safebox_close_requested;

private:
    void _on_close();
    void _show_page(int page);

    Ref<Kalvo2Ui::Board> _board;
    Ref<ItemGrid> _cells;
    Ref<Pager> _pages;
};
