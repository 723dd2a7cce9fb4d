/*
 * Shows a shop whose goods lie on several tabs, with one grid of slots that is filled anew for the
 * chosen tab. The mode decides what a gesture means: pressing a slot buys, while an item from the
 * bag is sold. Neither moves goods or money here; shop_buy and shop_sell pass the wish on to the
 * caller.
 */
#include "src/Spare/Windows/multi_tab_shop_ui.h"

#include <algorithm>

#include "engine/text/utf8.h"
#include "src/Player/player_items.h"

MultiTabShopUI::MultiTabShopUI()
    : DraggableWindow({.name = "MultiTabShopUI", .pointer = Pointer::ignore, .visible = false}) {
    constexpr int GRID_COLS = 5;
    const auto slot = [this](int number) {
        // Keeps each button in _slots, so that _refresh_grid() can change its text later. The
        // number bound to the press is the slot's place on the tab.
        return _slots[number] = button{
                   .min_size = {46, 46},
                   .font_size = 12,
                   .style = theme.slot,
                   .pressed = {this, &MultiTabShopUI::_on_slot_pressed, number},
               };
    };
    const auto choose_tab = [this](int) { _refresh_grid(); };
    const auto close = [this] { close_shop(); };
    _board = &add(Kalvo2Ui::board{.place = centred, .title = "Negozio", .close = {this, close}});
    _board->add(column{.gap = 8}(
        _tabs = tabs{.changed = {this, choose_tab}},
        row{}(
            _modes = tabs{.titles = {"Compra", "Vendi"}, .changed = {this, &MultiTabShopUI::_choose_mode}},
            _coins = drop_down{.share = 1}
        ),
        scroll{.min_size = {254, 290}}(grid{.columns = GRID_COLS}(each(SLOTS_PER_TAB, slot))),
        _info = label{.font_size = 12, .ellipsis = true}
    ));
    // Both calls write to controls made above, so they must follow the tree.
    set_coin_types({"Vazo"});
    _choose_mode(BUY);
}

void MultiTabShopUI::set_tabs(const std::vector<std::string>& names) {
    // Names beyond MAX_TABS are dropped.
    _tabs->titles = std::vector(names.begin(), names.begin() + std::min<ptrdiff_t>(MAX_TABS, std::ssize(names)));
    if (!names.empty()) _tabs->chosen = 0;
    _refresh_grid();
}

void MultiTabShopUI::set_tab_items(int tab, const std::vector<std::string>& names) {
    _tab_items[tab] = names;
    // Goods for another tab are only stored; they appear once that tab is chosen.
    if (tab == _tabs->chosen) _refresh_grid();
}

void MultiTabShopUI::set_coin_types(const std::vector<std::string>& coins) {
    std::vector<MenuEntry> entries;
    // The id is the number of entries so far, so coins are numbered from 0 in the order given.
    for (const std::string& coin : coins) entries.push_back({.text = coin, .id = int(entries.size())});
    _coins->entries = entries;
    _coins->chosen = 0;
}

void MultiTabShopUI::open_shop(const std::string& title) {
    _board->title = title;
    _tabs->chosen = 0;
    _modes->chosen = BUY;
    // Sets the hint to match the mode and fills the grid for the first tab, whatever was open
    // before.
    _choose_mode(BUY);
    show_window();
}

void MultiTabShopUI::_choose_mode(int mode) {
    _info->text = mode == BUY ? "Seleziona un oggetto." : "Trascina un oggetto qui per venderlo.";
    _refresh_grid();
}

void MultiTabShopUI::_refresh_grid() {
    constexpr int LETTERS = 4;
    const std::vector<std::string>& names = _tab_items[_tabs->chosen];
    // Goes over all slots and not just the names, so that goods of the tab shown before are
    // cleared. Four letters fit on a button; the tooltip has the full name.
    for (size_t slot = 0; slot < _slots.size(); ++slot) {
        const bool filled = slot < names.size();
        _slots[slot]->text = filled ? cut_to_length(names[slot], LETTERS) : "";
        _slots[slot]->tooltip = filled ? names[slot] : "Vuoto";
    }
}

void MultiTabShopUI::_on_slot_pressed(int slot) {
    // The coin goes out by its name as shown, not by its number in the list.
    if (_modes->chosen == BUY) shop_buy.emit(_tabs->chosen, slot, _coins->text());
}

// True means that the cell was offered for sale. While buying it is refused and no signal goes
// out.
bool MultiTabShopUI::use_from_bag(int cell) {
    if (_modes->chosen != SELL) return false;
    shop_sell.emit(cell);
    return true;
}

bool MultiTabShopUI::drop(const std::any& thing, Vec2) {
    // Given a pointer, any_cast returns null for a thing of another type instead of throwing, so
    // foreign things are simply refused. Items from places other than the bag are refused too.
    const auto* item = std::any_cast<CarriedItem>(&thing);
    return item && item->from.place == ItemPlace::bag && use_from_bag(item->from.number);
}
