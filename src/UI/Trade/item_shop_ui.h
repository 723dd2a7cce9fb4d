// The item mall: what is sold for its coins, by category and as found by name, what the account has bought, and the
// fortune wheel.
//
//     ItemShopUI& mall = window(gc, gc.item_shop_ui);
//     mall.svuota(time);
//     mall.aggiungi(category, subcategory, article);
//     mall.pagina_principale();
//
// Nothing is bought but what the player has read in the question: when the price has changed until he answers, he is
// asked again.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "src/Rules/item_shop_articles.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/pager.h"
#include "src/UI/Kit/stays_on_other_maps.h"
#include "src/UI/Trade/purchase_log.h"

class FortuneWheel;
class GameClient;
class Grid;
class ItemShopAnteprima;
class ItemShopCard;

// The server waits for the end of a spin that a gate has interrupted.
class ItemShopUI : public DraggableWindow, public StaysOnOtherMaps {
public:
    ItemShopUI();
    void wire(GameClient& gc);

    // ---- What the server tells ----
    void apri();
    void mostra_caricamento(bool shown);
    void imposta_monete(i64 balance);
    void svuota(int update_time) { dati.svuota(update_time); }
    void aggiungi(int category, int subcategory, const ItemShopArticle& article) {
        dati.aggiungi(category, subcategory, article);
    }
    void pagina_principale();
    void aggiorna_articolo(u32 id, const std::function<void(ItemShopArticle& article)>& change);
    void imposta_registro(std::vector<ItemShopLogRow> rows);
    void registro_aggiungi(const ItemShopLogRow& row);
    void apri_registro();

    // ---- What the player does ----
    enum Vista { VETRINA, POPOLARI, OFFERTE, CATEGORIA, RICERCA };
    void mostra_vista(Vista view);  // one of the first three
    void scegli_categoria(int category, int subcategory = -1, bool toggle = true);
    void cerca(const std::string& text);
    void filtra_solo_mio(bool only_mine);
    void apri_ruota();
    void torna_al_negozio();
    void chiedi_acquisto(const ItemShopArticle& article, int count);
    void prova_articolo(const std::shared_ptr<const ItemShopArticle>& article);
    void hide_window() override;

    Signal<void(u32 id_articolo, int quantita)> acquisto_confermato;
    Signal<void(const std::string& testo)> comando_chat;    // for the server
    Signal<void(const std::string& testo)> messaggio_chat;  // for the player's chat
    Signal<> chiusa;

    // ---- What it knows ----
    ItemShopCatalogue dati;
    i64 monete = 0;
    std::vector<ItemShopLogRow> registro;
    bool richiesta_fatta = false;   // for the catalogue
    bool registro_chiesto = false;  // and for the purchases
    std::function<int(int vnum)> conta_in_inventario = [](int) { return 0; };
    std::function<int()> mia_razza = [] { return 0; };
    ItemShopArticles articoli_visibili() const;  // of this page
    std::vector<ItemShopCard*> cards() const;

    Ref<ItemShopAnteprima> anteprima;
    Ref<FortuneWheel> ruota;
    Ref<PurchaseLog> vista_registro;

private:
    std::unique_ptr<Control> top_row();
    std::unique_ptr<Control> shop();
    std::unique_ptr<Control> categories();
    void show_shop();
    void show_instead_of_shop(Control& view);
    void show_list(ItemShopArticles articles, const std::string& title);
    void show_category_buttons();
    void show_page(int page);
    void show_purchases();

    Vista _view = VETRINA;
    int _category = -1, _subcategory = -1;  // -1: none
    bool _only_mine = false;
    std::string _searched;
    ItemShopArticles _shown;
    std::string _list_title;
    bool _has_new_purchases = false;  // that the list shows at the frame's end

    Ref<Kalvo2Ui::Board> _board;
    Ref<Control> _top_bar, _shop, _loading;
    Ref<Label> _coins, _header;
    Ref<LineEdit> _search;
    std::map<int, Ref<Button>> _category_buttons;
    Ref<Control> _subcategories;
    Ref<Pager> _pages;
    Ref<Scroll> _scroll;
    Ref<Grid> _cards;
    Ref<Button> _mine;
};
