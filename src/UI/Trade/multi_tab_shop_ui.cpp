/*
 * Shows a shop as one grid of slots that its tabs share: the names are kept by tab, and a change
 * of tab or mode writes those of the current tab into the same buttons. The flag set by the two
 * mode buttons decides what a press on a slot means. Nothing is bought or sold here; a press goes
 * out as a signal, and whoever listens does the rest.
 */
#include "src/UI/Trade/multi_tab_shop_ui.h"

#include <algorithm>

#include "engine/text/utf8.h"

MultiTabShopUI::MultiTabShopUI()
    : DraggableWindow({.name = "MultiTabShopUI", .pointer = Pointer::ignore, .visible = false}) {
    constexpr int GRID_COLS = 5;
    const auto slot = [this](int number) {
        return _slots[number] = button{
                   .min_size = {46, 46},
                   .font_size = 12,
                   .style = theme.slot,
                   .pressed = {this, &MultiTabShopUI::_on_slot_pressed, number},
               };
    };
    const auto mode = [this](const std::string& text, bool buys) {
        return button{
            .share = 1,
            .text = text,
            .style = theme.tab,
            .pressed = {this, &MultiTabShopUI::_choose_mode, buys},
        };
    };
    const auto close = [this] { close_shop(); };
    _board = &add(Kalvo2Ui::board{.place = centred, .title = "Negozio", .close = {this, close}});
    _board->add(column{.gap = 8}(
        _tab_bar = row{},
        row{}(_buy_mode = mode("Compra", true), _sell_mode = mode("Vendi", false), _coins = drop_down{.share = 1}),
        scroll{.min_size = {254, 290}}(grid{.columns = GRID_COLS}(each(SLOTS_PER_TAB, slot))),
        _info = label{.font_size = 12, .ellipsis = true}
    ));
    set_coin_types({"Vazo"});
    // Comes after the controls are built, since it writes to the mode buttons, the hint and the
    // slots.
    _choose_mode(true);
}

void MultiTabShopUI::set_tabs(const std::vector<std::string>& names) {
    for (Node* tab : _tab_bar->children()) tab->free();
    // Names beyond MAX_TABS get no tab.
    const int count = std::min(MAX_TABS, int(names.size()));
    for (int tab = 0; tab < count; ++tab)
        _tab_bar->add(button{
            .text = names[tab],
            .font_size = 12,
            .style = theme.tab,
            .pressed = {this, &MultiTabShopUI::_choose_tab, tab},
        });
    if (count > 0) _choose_tab(0);
}

void MultiTabShopUI::set_tab_items(int tab, const std::vector<std::string>& names) {
    _tab_items[tab] = names;
    if (tab == _current_tab) _refresh_grid();
}

void MultiTabShopUI::set_coin_types(const std::vector<std::string>& coins) {
    std::vector<MenuEntry> entries;
    // The id is read before the entry is added, so the coins are numbered 0, 1, 2 in their order.
    for (const std::string& coin : coins) entries.push_back({.text = coin, .id = int(entries.size())});
    _coins->entries = entries;
    _coins->chosen = 0;
}

void MultiTabShopUI::open_shop(const std::string& title) {
    _board->title = title;
    _choose_mode(true);
    _choose_tab(0);
    show_window();
}

void MultiTabShopUI::_choose_tab(int tab) {
    _current_tab = tab;
    int number = 0;
    // Exactly one tab stays down: for tab 2 the buttons compare 0, 1 and 2 with it, and the third
    // matches.
    for (Button* button : _tab_bar->children<Button>()) button->down = number++ == tab;
    _refresh_grid();
}

void MultiTabShopUI::_choose_mode(bool buys) {
    _is_buy_mode = buys;
    _buy_mode->down = buys;
    _sell_mode->down = !buys;
    _info->text = buys ? "Seleziona un oggetto." : "Trascina un oggetto qui per venderlo.";
    _refresh_grid();
}

void MultiTabShopUI::_refresh_grid() {
    constexpr int LETTERS = 4;
    const std::vector<std::string>& names = _tab_items[_current_tab];
    for (size_t slot = 0; slot < _slots.size(); ++slot) {
        const bool filled = slot < names.size();
        // Cut by code points and not by bytes, so that an accented letter isn't split: "Pozione"
        // becomes "Pozi". The tooltip keeps the whole name.
        _slots[slot]->text = filled ? to_utf8(to_code_points(names[slot]).substr(0, LETTERS)) : "";
        _slots[slot]->tooltip = filled ? names[slot] : "Vuoto";
    }
}

// The slot counts within the current tab, which goes along when buying but not when selling.
void MultiTabShopUI::_on_slot_pressed(int slot) {
    if (_is_buy_mode) shop_buy.emit(_current_tab, slot, _coins->text());
    else shop_sell.emit(slot);
}
