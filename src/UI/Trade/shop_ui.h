// A merchant's shop: the player chooses what he wants and buys it, and sells what he has in his bag.
//
//     window(gc, gc.shop_ui).open_shop({{0, {.item = {.vnum = 401}, .price = 20}}});  // by cell
//     gc.shop_ui->update_item(0, {});                                                  // sold out
//
// Nobody buys at a price that he hasn't seen: when the chosen goods change, he has to choose them again.
#pragma once

#include <array>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/uses_bag_items.h"

class GameClient;

struct Goods {
    ItemRecord item = {};  // vnum 0: nothing lies there
    u64 price = 0;
    int buy_vnum = 0;   // a thing that the merchant asks for as well,
    u32 buy_count = 0;  // and how many of it
    friend bool operator==(const Goods&, const Goods&) = default;

    std::string price_text() const;
};

class ShopUI : public DraggableWindow, public UsesBagItems {
public:
    static constexpr int SHOP_SLOTS = 40, COLS = 5;

    ShopUI();
    void wire(GameClient& gc);

    void open_shop(const std::map<int, Goods>& goods);
    void update_item(int cell, const Goods& goods);
    void close_shop() { hide_window(); }
    void hide_window() override;
    bool modalita_vendita() const { return _sell->down; }

    Signal<void(int cell)> item_bought;
    Signal<void(const CarriedItem& item)> item_offered;  // by the player, of his own
    Signal<void(bool on)> vendita_attivata;              // clicks in the bag now sell, or no longer do
    Signal<> shop_closed;

private:
    void choose(int cell);  // -1: none
    void _on_buy();
    bool use_from_bag(int cell) override;
    void receive(int cell, const CarriedItem& item);

    const PlayerItems* _items = nullptr;
    std::array<Goods, SHOP_SLOTS> _shop_items;
    int _selected_slot = -1;
    Ref<ItemGrid> _cells;
    Ref<RichText> _info;
    Ref<Button> _sell;
};
