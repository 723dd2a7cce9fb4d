/*
 * Runs the item mall's window: the shop with its lists and preview, the log of purchases and the
 * wheel, one at a time. Featured, popular and offered articles, categories and searches each yield
 * a list that show_list filters and sorts into _shown, from which show_page builds the cards of
 * one page. Cards lead to the preview or to chiedi_acquisto, which asks the player and emits a
 * confirmed purchase for others to carry out. Showing a list also brings the shop back, and the
 * other views start from that same state before they hide it.
 */
#include "src/UI/Trade/item_shop_ui.h"

#include <algorithm>

#include "engine/text/utf8.h"
#include "src/Chat/chat_codes.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Trade/fortune_wheel.h"
#include "src/UI/Trade/item_shop_card.h"
#include "src/UI/Trade/item_shop_costumes.h"
#include "src/UI/Trade/item_shop_preview.h"
#include "src/UI/Trade/item_shop_texts.h"

using namespace Kalvo2Ui;

namespace {

// Divisible by both numbers of columns, so a full page has no ragged last row: 8 rows of 3, or 12
// of 2.
constexpr int PAGINA = 24;
int columns() { return is_touch_ui() ? 2 : 3; }  // fingers need everything larger, so less has room
float width() { return for_fingers(1282, 1110); }

struct CategoryRow {
    int number;
    int subcategories;  // that have a button
};
// The numbers have gaps (no 4, no 6), so a row is found by its number and not by its position.
constexpr CategoryRow CATEGORIE[] = {{0, 0}, {1, 0}, {2, 5}, {3, 3}, {5, 0}, {7, 3}, {8, 8}};

std::string name_of(int category) { return testo(fill_text("CATEGORY_%d_NAME", category)); }
std::string name_of(int category, int subcategory) {
    return testo(fill_text("CATEGORY_%d_SUB_%d_NAME", category, subcategory));
}

// The part must already be in small letters; only the item's name is converted here.
bool has_name_with(int vnum, const std::string& part) {
    return in_small_letters(item_name(vnum)).find(part) != std::string::npos;
}

}  // namespace

// ---- What it is made of ----

ItemShopUI::ItemShopUI() : DraggableWindow({.name = "ItemShopUI", .place = centred, .visible = false}) {
    const auto close = [this] { hide_window(); };
    add(_board = board{.title = semplice("ITEMSHOP_TITLE"), .close = {this, close}});
    _board->add(column{.min_size = {width(), 0}, .gap = 8}(
        top_row(),
        space{.min_size = {0, 530}}(
            shop(),
            vista_registro = std::make_unique<PurchaseLog>(),
            ruota = std::make_unique<FortuneWheel>(),
            _loading = label{.place = centred, .text = "...", .font_size = 30, .color = GOLD}
        )
    ));
    vista_registro->visible = false;

    // The preview sells single pieces; a larger count comes only from the cards.
    const auto buy_one = [this](const ItemShopArticle& article) { chiedi_acquisto(article, 1); };
    anteprima->compra.connect(this, buy_one);
    // Asks the window's own mia_razza at each call, so whatever is assigned to that later counts
    // here too.
    anteprima->mia_razza = [this] { return mia_razza(); };
    ruota->conta_in_inventario = [this](int vnum) { return conta_in_inventario(vnum); };
    ruota->comando.connect(this, [this](const std::string& command) { comando_chat.emit(command); });
    ruota->messaggio.connect(this, [this](const std::string& message) { messaggio_chat.emit(message); });
    ruota->chiudi_ruota.connect(this, &ItemShopUI::torna_al_negozio);
    // These write to the coin label, the pager and the card grid, so the whole tree must stand
    // before them. _shown is still empty, which gives a single page without cards.
    imposta_monete(0);
    show_page(0);
}

std::unique_ptr<Control> ItemShopUI::top_row() {
    const auto view = [](const char* name, std::string_view key, Callback<> show) {
        button made = {.name = fill_text("Vista_%s", name), .min_size = {118, 34}, .text = semplice(key)};
        made.pressed.connect(std::move(show));
        return made;
    };
    return row{.gap = 12}(
        space{.min_size = {0, 34}, .share = 1}(
            _top_bar = row{.gap = 6}(
                view("vetrina", "ITEMSHOP_FEATURED", {this, &ItemShopUI::mostra_vista, VETRINA}),
                view("popolari", "ITEMSHOP_HOTITEMS", {this, &ItemShopUI::mostra_vista, POPOLARI}),
                view("offerte", "ITEMSHOP_OFFERS", {this, &ItemShopUI::mostra_vista, OFFERTE}),
                view("ruota", "ITEMSHOP_WHEEL", {this, &ItemShopUI::apri_ruota}),
                view("acquisti", "ITEMSHOP_PURCHASES", {this, &ItemShopUI::apri_registro}),
                _search =
                    line_edit{
                        .share = 1,
                        .placeholder = semplice("ITEMSHOP_ITEMSEARCH_DEFAULT_TEXT"),
                        .most_characters = 40,
                        .clear_button = true,
                        .changed = {this, &ItemShopUI::cerca},
                    }
            )
        ),
        _coins = label{.min_size = {170, 0}, .font_size = 13, .color = GOLD, .align = Align::right}
    );
}

std::unique_ptr<Control> ItemShopUI::shop() {
    return _shop = row{.gap = 10}(
               categories(),
               column{.min_size = {for_fingers(824, 652), 0}, .share = 1, .gap = 6}(
                   _subcategories = row{.min_size = {0, 28}, .gap = 4},
                   row{}(
                       _header = label{.min_size = {0, 28}, .share = 1, .color = GOLD, .ellipsis = true},
                       _pages =
                           pager{
                               .title = [](int) { return std::string(); },
                               .changed = {this, &ItemShopUI::show_page},
                           }
                   ),
                   _scroll = scroll{.share = 1}(_cards = grid{.columns = columns(), .gap = 8})
               ),
               anteprima = std::make_unique<ItemShopAnteprima>(dati)
           );
}

std::unique_ptr<Control> ItemShopUI::categories() {
    const auto category = [this](int index) {
        const int number = CATEGORIE[index].number;
        return _category_buttons[number] = button{
                   .min_size = {0, 36},
                   .text = name_of(number),
                   .pressed = {this, &ItemShopUI::scegli_categoria, number, -1, true},
               };
    };
    return column{.min_size = {176, 0}, .gap = 6}(
        each(int(std::size(CATEGORIE)), category),
        space{.share = 1},
        _mine =
            button{
                .text = semplice("ITEMSHOP_ONLY_MINE"),
                .font_size = 13,
                .align = Align::left,
                .style = theme.check_box,
                .toggled = {this, &ItemShopUI::filtra_solo_mio},
            }
    );
}

// ---- Opening and closing ----

void ItemShopUI::apri() {
    _board->title = semplice("ITEMSHOP_TITLE");
    centre_on_screen(*this, 1.3f);
    show_window();
}

void ItemShopUI::hide_window() {
    // The wheel is closed before the window goes, whichever way the window is hidden; chiusa comes
    // last, when both are done.
    ruota->chiudi();
    DraggableWindow::hide_window();
    chiusa.emit();
}

void ItemShopUI::mostra_caricamento(bool shown) { _loading->visible = shown; }

void ItemShopUI::pagina_principale() {
    apri();
    mostra_caricamento(false);
    mostra_vista(VETRINA);
}

void ItemShopUI::imposta_monete(i64 balance) {
    monete = balance;
    // monete keeps the balance as it came, while cifra writes a negative one as 0.
    _coins->text = cifra(balance) + "\n" + semplice("ITEMSHOP_DRAGONCOINT");
}

// ---- One view at a time ----

void ItemShopUI::show_shop() {
    mostra_caricamento(false);
    // Hiding the wheel isn't enough: it has to be told that it closes, and only if it was open.
    if (ruota->visible) ruota->chiudi();
    ruota->visible = vista_registro->visible = false;
    _shop->visible = _top_bar->visible = true;
    _board->title = semplice("ITEMSHOP_TITLE");
}

void ItemShopUI::show_instead_of_shop(Control& view) {
    // Going through the shop first undoes the view before: from the wheel to the log, the wheel is
    // closed and the top bar returns, and then only the shop has to be hidden.
    show_shop();
    _shop->visible = false;
    view.visible = true;
}

void ItemShopUI::apri_ruota() {
    show_instead_of_shop(*ruota);
    // The bar and the title follow the switch of views, because show_shop resets both.
    _top_bar->visible = false;
    _board->title = semplice("ITEMSHOP_WHEEL_TITLE");
    ruota->apri();
}

void ItemShopUI::torna_al_negozio() {
    show_shop();
    // Builds the cards of the page where the player was; the list itself has not been touched
    // meanwhile.
    show_page(_pages->page);
}

// ---- What the account has bought ----

void ItemShopUI::apri_registro() {
    show_instead_of_shop(*vista_registro);
    // The first opening sends the command and waits under the loading sign. Later ones show the
    // rows already kept, without asking again.
    if (std::exchange(registro_chiesto, true)) return show_purchases();
    mostra_caricamento(true);
    comando_chat.emit("/ishop log");
}

void ItemShopUI::show_purchases() {
    mostra_caricamento(false);
    vista_registro->show(registro);
}

void ItemShopUI::imposta_registro(std::vector<ItemShopLogRow> rows) {
    registro = std::move(rows);
    // Set before apri_registro, which would otherwise send the command again for rows that have
    // just arrived.
    registro_chiesto = true;
    apri();
    apri_registro();
}

// A server may tell hundreds of them, one by one.
void ItemShopUI::registro_aggiungi(const ItemShopLogRow& row) {
    registro.push_back(row);
    // The first row in a frame books one redraw and the rest only join the list: 300 rows in a
    // frame are drawn once. The flag is cleared when the redraw runs, so a row in a later frame
    // books the next.
    if (std::exchange(_has_new_purchases, true)) return;
    at_frame_end([this] {
        _has_new_purchases = false;
        if (vista_registro->visible) show_purchases();
    });
}

// ---- Articles ----

void ItemShopUI::mostra_vista(Vista view) {
    _view = view;
    // -1 matches no category, so show_category_buttons highlights none and offers no
    // subcategories.
    _category = _subcategory = -1;
    if (view == POPOLARI) return show_list(dati.popolari(), semplice("ITEMSHOP_HOTITEMS"));
    if (view == OFFERTE) return show_list(dati.offerte(), semplice("ITEMSHOP_OFFERS"));
    show_list(dati.vetrina(), semplice("ITEMSHOP_FEATURED"));
}

void ItemShopUI::scegli_categoria(int category, int subcategory, bool toggle) {
    const bool is_down = category == _category && subcategory == _subcategory;
    // A second click on the open subcategory returns to its whole category: 2 with 3 open becomes
    // 2 with -1. With -1 already, nothing changes.
    if (toggle && is_down) subcategory = -1;
    _view = CATEGORIA;
    _category = category, _subcategory = subcategory;
    const std::string title = name_of(category);
    const std::string subtitle = subcategory < 0 ? "" : " - " + name_of(category, subcategory);
    show_list(dati.all_of(category, subcategory), title + subtitle);
}

void ItemShopUI::cerca(const std::string& wanted) {
    _searched = wanted;
    // The search field calls this itself while one types, so its text is written only when the
    // words came from elsewhere.
    if (_search->text != wanted) _search->text = wanted;
    // Clearing the field leads back to the featured articles rather than to a list of everything.
    if (wanted.empty()) return mostra_vista(VETRINA);
    _view = RICERCA;
    _category = _subcategory = -1;
    // A list of its own, so the erasing below takes nothing out of the catalogue.
    ItemShopArticles found = dati.all();
    const std::string part = in_small_letters(wanted);
    std::erase_if(found, [&part](const auto& article) { return !has_name_with(int(article->vnum), part); });
    show_list(std::move(found), "\"" + wanted + "\"");
}

void ItemShopUI::filtra_solo_mio(bool only_mine) {
    _only_mine = only_mine;
    _mine->down = only_mine;
    if (!_searched.empty()) return cerca(_searched);
    // False, because this repeats the current choice: with toggle, an open subcategory would count
    // as clicked again and be dropped.
    if (_view == CATEGORIA) return scegli_categoria(_category, _subcategory, false);
    mostra_vista(_view);
}

void ItemShopUI::show_list(ItemShopArticles articles, const std::string& title) {
    show_shop();
    show_category_buttons();
    // Filtered before the pages are counted, so the count in the header and the pager match what
    // can be seen. The race is fetched once for the whole list.
    if (_only_mine)
        std::erase_if(articles, [race = mia_razza()](const auto& article) {
            return !ItemShopCostumes::fits(int(article->vnum), race);
        });
    _shown = in_shown_order(std::move(articles));
    _list_title = title;
    // Back to the first page, since the new list may be shorter than the page that was open.
    show_page(0);
}

void ItemShopUI::show_category_buttons() {
    constexpr Color CHOSEN = {1.35f, 1.15f, 0.6f};
    for (const auto& [number, shown] : _category_buttons) shown->tint = number == _category ? CHOSEN : Color();
    // The old buttons belong to another category or show another choice, so they are made anew for
    // each list.
    for (Node* old : _subcategories->children()) old->free();
    const auto* row = std::ranges::find(CATEGORIE, _category, &CategoryRow::number);
    // No row is found for -1, as in a search or the featured list; then no button is made.
    const int count = row == std::end(CATEGORIE) ? 0 : row->subcategories;
    _subcategories->add(each(count, [this](int number) {
        return button{
            .min_size = {0, for_fingers(0, 34)},
            .text = name_of(_category, number),
            .font_size = for_fingers(12, 13),
            .style = theme.tab,
            .down = number == _subcategory,
            .toggled = {this, [this, number](bool) { scegli_categoria(_category, number); }},
        };
    }));
}

void ItemShopUI::show_page(int page) {
    // Rounds up: 24 articles make one page, 25 make two. An empty list still has one page, so the
    // pager never gets 0.
    const int count = int(_shown.size()), pages = std::max(1, (count + PAGINA - 1) / PAGINA);
    _pages->pages = pages;
    // Must be set before the cards are made, because articoli_visibili reads the page from the
    // pager.
    _pages->page = page;
    _pages->visible = pages > 1;
    const std::string number = pages > 1 ? fill_text("  %d/%d", page + 1, pages) : "";
    _header->text = fill_text("%s  -  %d %s", _list_title, count, testo("ITEMSHOP_ITEMS_WORD")) + number;

    for (Node* old : _cards->children()) old->free();
    for (const auto& article : articoli_visibili()) {
        ItemShopCard& card = _cards->add<ItemShopCard>(article);
        // The lambdas hold the article by shared pointer, so it lives on for a click even if
        // _shown is replaced.
        card.tried.connect(this, [this, article] { prova_articolo(article); });
        card.wanted.connect(this, [this, article](int quantity) { chiedi_acquisto(*article, quantity); });
    }
    _scroll->scroll_to(0);
}

ItemShopArticles ItemShopUI::articoli_visibili() const {
    // Both ends are cut to the list: page 2 of 50 articles starts at 48 and holds 2. A page beyond
    // the end gives an empty list instead of an iterator out of range.
    const auto first = _shown.begin() + std::min<ptrdiff_t>(_pages->page * PAGINA, std::ssize(_shown));
    return {first, first + std::min<ptrdiff_t>(PAGINA, _shown.end() - first)};
}

std::vector<ItemShopCard*> ItemShopUI::cards() const { return _cards->children<ItemShopCard>(); }

void ItemShopUI::prova_articolo(const std::shared_ptr<const ItemShopArticle>& article) {
    anteprima->seleziona(article);
}

void ItemShopUI::aggiorna_articolo(u32 id, const std::function<void(ItemShopArticle& article)>& change) {
    dati.change(id, change);
    // Only the open page has cards; those of other pages are made when their page is shown. The
    // order and the filter of the list stay as they were.
    for (ItemShopCard* card : cards())
        if (card->article->id == id) card->refresh();
    anteprima->aggiorna();
}

// ---- Buying ----

void ItemShopUI::chiedi_acquisto(const ItemShopArticle& article, int count) {
    if (article.expired()) return;
    // The sum for the whole count. It is kept for the answer, to be compared with the price at
    // that moment.
    const i64 price = article.price_of(count);
    const std::string name = item_name(int(article.vnum));
    const std::string what = count > 1 ? formatta("ITEMSHOP_BUY_TEXT_COUNT", name, count)
                                       : formatta("ITEMSHOP_BUY_TEXT", name);
    // A function, so that the tokens are counted only for an article that is paid with them.
    const auto owned = [this] { return conta_in_inventario(ItemShopArticle::GETTONE_COSTUME); };
    const std::string cost = article.for_tokens()
                                 ? in_color(
                                       GOLD,
                                       in_tokens(price) + "\n" + formatta("ITEMSHOP_TOKEN_OWNED", cifra(owned()))
                                   )
                                 : formatta("ITEMSHOP_PRICE_NEW", price);

    // Whoever clicks twice has read only the first question.
    constexpr double LONGER_THAN_A_DOUBLE_CLICK = 0.6;
    // The question may stay open for long, so it keeps a copy of the article as read and looks up
    // the current one by its id when answered. If that is gone, nothing is bought. If the vnum,
    // the currency or the sum differs, say 300 read and 330 now, the purchase isn't confirmed and
    // the question is put again with the new terms.
    ask(*this, what + "\n" + cost, [this, asked = article, price, count] {
        const auto present = dati.with_id(asked.id);
        if (!present) return;
        const bool as_read = present->vnum == asked.vnum && present->currency == asked.currency;
        if (as_read && present->price_of(count) == price) return acquisto_confermato.emit(asked.id, count);
        after(LONGER_THAN_A_DOUBLE_CLICK, [this, present, count] { chiedi_acquisto(*present, count); });
    });
}
