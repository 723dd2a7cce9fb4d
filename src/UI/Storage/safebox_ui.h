// The player's storage: what he keeps there, on up to four pages.
//
//     window(gc, gc.safebox_ui).open_safebox(2);  // pages
//
// While it is open, one click takes a thing from the bag into it, or back.
#pragma once

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/pager.h"
#include "src/UI/Kit/uses_bag_items.h"

class GameClient;

class SafeboxUI : public DraggableWindow, public UsesBagItems {
public:
    SafeboxUI();
    void wire(GameClient& gc);

    void open_safebox(int pages);
    Task on_wrong_password();

    Signal<> safebox_close_requested;
    Signal<void(const std::string& old_code, const std::string& new_code)> safebox_change_password_requested;

private:
    void _on_close();
    void _show_page(int page);
    void _on_cell(int cell);
    void _on_change_password();
    bool use_from_bag(int cell) override;

    PlayerItems* _items = nullptr;
    Ref<Kalvo2Ui::Board> _board;
    Ref<ItemGrid> _cells;
    Ref<Pager> _pages;
    Ref<class CambioPassword> _change;
};
