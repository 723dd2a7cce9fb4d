// Finds an item in the shops of all players, and buys it there from wherever the player stands.
//
//     window(gc, gc.shop_search_ui).cerca("sword");
//
// He types a part of a name, and chooses one of those that are suggested; the server then sends the offers page by
// page. He buys exactly those that he was asked about, whatever the list shows meanwhile.
#pragma once

#include <functional>

#include "src/Player/market_records.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"

class GameClient;

class ShopSearchUI : public DraggableWindow, public EveryFrame {
public:
    static constexpr int PAGE_SIZE = 40;

    ShopSearchUI();
    void wire(GameClient& gc);

    // One that was found. Bought means asked for: what became of it, the chat tells.
    struct Hit : MarketItemRecord {
        bool comprato = false;
    };
    std::vector<Hit> risultati;
    int pagina = 0, totale = 0;  // the page that shows, from 0, and how many hits there are on all
    int ultimo_vnum = 0;         // that was searched
    bool in_attesa = false;      // for an answer
    int ricevuti = 0;            // answers so far

    void cerca(const std::string& text);  // shows the window; a number is one of an item
    void cerca_testo(const std::string& text);
    void ricevi_risultati(int page, int all, const std::vector<MarketItemRecord>& hits);
    void scegli(int row);
    void chiedi_acquisto();
    void acquisto_rifiutato();

    Signal<void(int vnum, int page)> ricerca;
    Signal<void(const MarketItemRecord& ware)> acquisto;
    Signal<void(const std::string& text)> avviso;
    std::function<i64()> denaro = [] { return i64(0); };

private:
    void update(double delta) override;
    void suggest(const std::string& typed);
    void search(int vnum, int page);
    void turn(int way);
    void press(int row);
    void compra(const std::vector<MarketItemRecord>& wares);
    void show_hits();
    void show_status();
    std::string row_text(const Hit& hit) const;

    std::vector<int> _chosen;  // rows, in the order in which he chose them
    double _asked_at = -100;   // to buy something
    double _searched_at = 0;

    Ref<LineEdit> _field;
    Ref<Panel> _suggested;
    Ref<ItemList> _suggestions, _rows;
    Ref<Label> _status;
    Ref<Button> _back, _on;
};
