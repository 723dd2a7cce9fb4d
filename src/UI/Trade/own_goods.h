// The places of the player's own shop, on two pages. On an empty one he puts something from his bag and says its price;
// those that are still closed he can have opened.
//
//     _goods->follow(gc.items, gc.own_shop);
//     _goods->show(3, ware);  // an empty one: nothing lies there
#pragma once

#include "engine/ui/controls.h"
#include "src/Player/market_records.h"
#include "src/Services/item_room.h"

class ItemGrid;
class PlayerItems;
class PlayerShop;
struct CarriedItem;

class OwnGoods : public Control {
public:
    OwnGoods();
    void follow(PlayerItems& items, PlayerShop& shop);

    void show(int place, const MarketItemRecord& ware);
    void show_page(int page);
    int page() const { return _pages->chosen; }
    void press(int place);  // as if the player did
    bool take_from_bag(int cell);  // to the first free place of that page; false: there is none

    // What a place gets: all that lies in a cell of his bag, and what he wants for it.
    Signal<void(int place, int cell, i64 price)> offered;
    Signal<void(int place)> ware_pressed;
    Signal<void(int place)> closed_place_wanted;
    Signal<void(const std::string& text)> message;  // to him

private:
    void show_closed_places();
    void receive(int place, const CarriedItem& item);
    ItemRoom room() const;
    bool has_room(int place, const ItemRecord& item) const;
    void ask_price(int place, int cell);

    PlayerItems* _items = nullptr;
    PlayerShop* _shop = nullptr;
    Ref<Tabs> _pages;
    Ref<ItemGrid> _cells;
};
