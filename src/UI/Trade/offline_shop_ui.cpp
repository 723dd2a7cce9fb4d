/*
 * Keeps a copy of another player's shop and draws the window from it. change() replaces the copy
 * and redraws; choosing a cell or a page only moves _chosen, which the text and the buy button
 * follow. A purchase goes from the choice to a question and on to compra(), which emits the ware
 * if it can still be bought. While the window is open, update() compares the player's place with
 * the one where he opened it, and walking off counts as leaving.
 */
#include "src/UI/Trade/offline_shop_ui.h"

#include <algorithm>

#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/questions.h"
#include "src/World/Actors/actor_notes.h"

using namespace Kalvo2Ui;

namespace {

constexpr Color SOLD = {0.4f, 0.4f, 0.4f}, SOLD_TEXT = {0.73f, 0.4f, 0.4f};

// The count is told from two up; a single piece gets the shorter wording.
std::string question_about(const MarketItemRecord& ware) {
    const std::string name = item_name(ware.item), price = grouped(ware.price);
    const std::string question = ware.item.count > 1 ? translated("DO_YOU_BUY_ITEM2", name, ware.item.count, price)
                                                     : translated("DO_YOU_BUY_ITEM1", name, price);
    return question + "\n" + translated("OFFLINESHOP_BUY_DIALOG");
}

}  // namespace

OfflineShopUI::OfflineShopUI()
    : DraggableWindow({.name = "OfflineShopUI", .pointer = Pointer::ignore, .visible = false}) {
    // Reads _chosen at the press, so it is the ware chosen then and not the one when the window
    // was built.
    const auto buy = [this] { chiedi_acquisto(_chosen); };
    add(_board = board{.place = centred, .title = " ", .close = {this, &OfflineShopUI::chiudi_negozio}});
    _board->add(column{.gap = 8}(
        _seen = label{.font_size = FONT_SIZE, .color = GRIGIO_TESTO, .align = Align::centre},
        _pages = tabs{.titles = {"I", "II"}, .changed = {this, &OfflineShopUI::show_page}},
        _cells =
            item_grid{
                .place = centred,
                .columns = COLS,
                .rows = MARKET_PAGE / COLS,
                .pressed = {this, &OfflineShopUI::choose},
            },
        _info = rich_text{.min_size = {0, 54}, .font_size = 13, .align = Align::centre},
        _buy = button{.name = "Acquista", .text = translated("SHOPSEARCH_BUY_BTN"), .pressed = {this, buy}}
    ));
}

// ---- What the server tells ----

void OfflineShopUI::open_shop(const OfflineShop& shop) {
    // The copy is replaced first, because show_page() fills the text and the button from it.
    change(shop);
    _pages->chosen = 0;
    show_page(0);
    show_window();
    // When the player's place isn't known here, this stays empty and update() leaves the window
    // open at any distance.
    _opened_at = player_place();
}

void OfflineShopUI::change(const OfflineShop& shop) {
    // Has to run before _shop is overwritten: it compares the old ware at the asked place with the
    // new one. Changes at other places leave the question standing.
    if (_question && shop.oggetti[size_t(_asked)] != _shop.oggetti[size_t(_asked)]) _question->free();
    _shop = shop;
    _board->title = ShopSign::read(shop.titolo).text;
    _seen->text = translated("OFFLINESHOP_SEEN", shop.spettatori, shop.visualizzazioni);
    for (int place = 0; place < MARKET_PLACES; ++place) {
        const MarketItemRecord& ware = shop.oggetti[size_t(place)];
        const bool open = market_place_is_open(place, shop.flag_slot);
        // A copy, so that the price written as its note doesn't get into the shop's own record.
        ItemRecord shown = ware.item;
        shown.note = vazo(ware.price);
        _cells->show(place, open && !ware.empty() ? &shown : nullptr);
        _cells->mark(place, {.tint = ware.sold ? SOLD : Color(), .text = open ? "" : "X"});
    }
    show_info();
}

// ---- What the player does ----

void OfflineShopUI::show_page(int page) {
    // Places count on across both pages: the second begins at MARKET_PAGE, not again at 0.
    _cells->first = page * MARKET_PAGE;
    // Without this the buy button would still act on a ware of the page that has just gone.
    _chosen = -1;
    show_info();
}

void OfflineShopUI::choose(int place) {
    // A press on an empty cell keeps the earlier choice.
    if (!_cells->at(place)) return;
    _chosen = place;
    show_info();
}

void OfflineShopUI::show_info() {
    _info->runs = {};
    // Set before the early return, so that the button is disabled too when nothing is chosen.
    _buy->disabled = !can_be_bought(_chosen) || _shop.is_owner;
    if (_chosen < 0 || !_cells->at(_chosen)) return;
    const MarketItemRecord& ware = _shop.oggetti[size_t(_chosen)];
    const std::string count = ware.item.count > 1 ? fill_text(" x%d", ware.item.count) : "";
    TextRuns runs = {
        {.text = item_name(ware.item), .bold = true, .color = GOLD},
        {.text = count + "\n" + vazo(ware.price)},
    };
    if (ware.sold) {
        runs.push_back({.text = "\n" + translated("SHOP_SOLDOUT"), .color = SOLD_TEXT});
        runs.push_back({.text = " " + ware.buyer});
    }
    _info->runs = runs;
}

// The range is tested first, and the array is read only when it holds; -1 for "nothing chosen" may
// therefore be passed in.
bool OfflineShopUI::can_be_bought(int place) const {
    const bool there = place >= 0 && place < MARKET_PLACES && market_place_is_open(place, _shop.flag_slot);
    return there && _shop.oggetti[size_t(place)].is_for_sale();
}

int OfflineShopUI::primo_acquistabile() const {
    for (int place = 0; place < MARKET_PLACES; ++place)
        if (can_be_bought(place)) return place;
    return -1;
}

void OfflineShopUI::chiedi_acquisto(int place) {
    if (!can_be_bought(place) || _shop.is_owner) return;
    _asked = place;
    _question = ask(*this, question_about(_shop.oggetti[size_t(place)]), [this, place] { compra(place); });
}

// Tests again what chiedi_acquisto() tested, since the shop can change between the question and
// the answer.
void OfflineShopUI::compra(int place) {
    if (can_be_bought(place)) item_bought.emit(place, _shop.oggetti[size_t(place)]);
}

void OfflineShopUI::chiudi_negozio() {
    hide_window();
    shop_left.emit();
}

bool OfflineShopUI::esc_premuto() {
    chiudi_negozio();
    return true;
}

void OfflineShopUI::update(double) {
    constexpr float LIMITE_DISTANZA = 15;  // along one axis; how high he stands doesn't matter
    if (!visible || !_opened_at) return;
    const std::optional<Vec3> place = player_place();
    // A place unknown for the moment doesn't count as having left.
    if (!place) return;
    const Vec3 way = glm::abs(*place - *_opened_at);
    // The larger of the two ways counts: 10 along x and 14 along z gives 14, and the window stays;
    // so does exactly 15, while 16 closes it.
    if (std::max(way.x, way.z) <= LIMITE_DISTANZA) return;
    log_line("[Mercatino] troppo lontano dal negozio: chiudo");
    chiudi_negozio();
}
