// The player's shop, as he sees it himself while it stands in the world: what lies there and what has been sold, how it
// looks, how long it stays, and the money that he has yet to fetch.
//
//     window(gc, gc.own_shop_ui).apri_pannello();
//
// It shows gc.own_shop. What he does there is only asked for, and shows once the server has told it.
#pragma once

#include <functional>

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/uses_bag_items.h"
#include "src/UI/Trade/own_goods.h"

class GameClient;
class PlayerShop;
class ShopLookChoice;

class OwnShopUI : public DraggableWindow, public UsesBagItems, public EveryFrame {
public:
    OwnShopUI();
    void wire(GameClient& gc);

    void apri_pannello();
    void chiudi_pannello();  // the player leaves it; hide_window() only hides it

    // ---- What he asks for ----
    void cambia_titolo();
    void cambia_decorazione();
    void aggiungi_tempo();
    void ritira_soldi();
    void apri_registro();  // or the goods again
    void cancella_registro();
    void chiudi_negozio();
    void chiedi_ritiro(int place);

    Signal<void(int place)> ware_withdrawn;
    Signal<void(const std::string& title)> title_chosen;
    Signal<void(const std::string& sign, int model, int style)> look_chosen;
    Signal<> time_wanted, money_wanted, log_cleared, shop_ended, panel_left;
    Signal<void(const std::string& text)> message;  // to him
    Ref<OwnGoods> goods;

    static std::string secondi_in_testo(i64 seconds);  // "2g 3h 5m"

private:
    bool use_from_bag(int cell) override { return goods->take_from_bag(cell); }
    void update(double delta) override;
    void show_shop();
    void show_log(bool instead_of_goods);
    void show_time();
    void show_sales();

    const PlayerShop* _shop = nullptr;
    std::function<i64()> _ora_server;
    double _time_shown = 0;    // then
    double _money_asked = -5;  // and then

    Ref<Scroll> _log;
    Ref<RichText> _sales;
    Ref<LineEdit> _title;
    Ref<ShopLookChoice> _look;
    Ref<Label> _seen, _time, _money;
    Ref<Button> _first, _second;
};
