// A shop whose goods lie on several tabs, and which takes several kinds of coins. What the player wants to sell, he
// drags here out of his bag, or clicks there.
#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/uses_bag_items.h"

class MultiTabShopUI : public DraggableWindow, public UsesBagItems, public DropTarget {
public:
    static constexpr int MAX_TABS = 5;
    static constexpr int SLOTS_PER_TAB = 40;

    MultiTabShopUI();

    void set_tabs(const std::vector<std::string>& names);  // the first five
    void set_tab_items(int tab, const std::vector<std::string>& names);
    void set_coin_types(const std::vector<std::string>& coins);
    void open_shop(const std::string& title = "Negozio");
    void close_shop() { hide_window(); }

    Signal<void(int tab, int slot, std::string coin_type)> shop_buy;
    Signal<void(int inv_slot)> shop_sell;

private:
    enum Mode { BUY, SELL };
    void _choose_mode(int mode);
    void _on_slot_pressed(int slot);
    bool use_from_bag(int cell) override;
    bool drop(const std::any& thing, Vec2 own_point) override;
    void _refresh_grid();

    std::map<int, std::vector<std::string>> _tab_items;
    Ref<Kalvo2Ui::Board> _board;
    Ref<Tabs> _tabs, _modes;
    Ref<DropDown> _coins;
    std::array<Ref<Button>, SLOTS_PER_TAB> _slots;
    Ref<Label> _info;
};
