// Here the player lays out a shop of his own, before it stands in the world: its title and look, and what he sells
// there for how much.
//
//     window(gc, gc.shop_builder_ui).apri_costruttore(".....");
//
// Until he has it built, everything stays in his bag. What changes there meanwhile is no longer for sale: nobody sells
// something else than he has laid out.
#pragma once

#include <functional>
#include <map>

#include "src/Player/player_items.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/uses_bag_items.h"
#include "src/UI/Trade/own_goods.h"

class GameClient;
class ShopLookChoice;

struct MarketStockEntry {
    int cella = 0;  // of his bag
    i64 prezzo = 0;
    ItemRecord item = {};  // as he has laid it out
};

struct NewShop {
    std::string title;
    int model = 0, style = 0;
    std::map<int, MarketStockEntry> stock;  // by place
};

class ShopBuilderUI : public DraggableWindow, public UsesBagItems {
public:
    ShopBuilderUI();
    void wire(GameClient& gc);

    void apri_costruttore(const std::string& title);  // always an empty one
    void aggiungi_al_costruttore(int place, int cell, i64 price);
    void togli_dal_costruttore(int place);
    bool crea_negozio();        // false: there is something wrong with it, or no server
    void chiudi_costruttore();  // the player gives it up; hide_window() only hides it
    void hide_window() override;

    std::map<int, MarketStockEntry> stock;
    i64 totale() const;

    std::function<bool(const NewShop& shop)> build = [](const NewShop&) { return false; };
    Signal<> given_up;
    Signal<void(const std::string& text)> message;  // to him
    Ref<OwnGoods> goods;

private:
    bool use_from_bag(int cell) override { return is_laid_out(cell) || goods->take_from_bag(cell); }
    bool is_laid_out(int cell) const;
    void ask_to_create();
    void show_stock();
    void show_whether_ready();
    void forget_changed();

    const PlayerItems* _items = nullptr;
    Ref<LineEdit> _title;
    Ref<ShopLookChoice> _look;
    Ref<Label> _total;
    Ref<Button> _create;
};
