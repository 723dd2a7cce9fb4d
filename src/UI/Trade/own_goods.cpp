/*
 * Lets the player offer things from his bag in his own shop and press what is already there. A
 * press on an empty place, a drop or take_from_bag() leads to ask_price(), which asks for a price
 * and then emits the offer; the cell itself changes when show() is called with the ware. Whether
 * something fits is worked out from the page on display. follow() must come before the rest, which
 * reads the items and the shop through the pointers it sets.
 */
#include "src/UI/Trade/own_goods.h"

#include <algorithm>

#include "src/Chat/testi_gioco.h"
#include "src/Player/player_shop.h"
#include "src/Rules/own_shop_prices.h"
#include "src/Services/item_room.h"
#include "src/Services/items.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"

using namespace Kalvo2Ui;

namespace {

constexpr int COLS = 5;
constexpr float SIDE = 44;
constexpr Color SOLD = {0.4f, 0.4f, 0.4f}, CANT_BE_SOLD = {0.8f, 0.35f, 0.35f};

// ---- Its price ----

constexpr int PREZZO_MAX_CIFRE = 13;

// Text that can't be read as a number, such as an empty field, counts as 0, which the OK button
// doesn't accept.
i64 price_in(const std::string& digits) { return read_number<i64>(digits).value_or(0); }
std::string told_price(i64 price) { return testo("MONEY_INPUT_DIALOG_SELLPRICE") + " " + vazo(price); }

// Asks for a price and tells it written out below the field while he types. given is called on OK,
// with a price above 0; cancelling calls nothing.
void ask_for_price(Node& asker, i64 suggested, const std::function<void(i64 price)>& given) {
    suggested = std::min(suggested, OwnShopPrices::HIGHEST_PRICE);
    auto told = label{.text = told_price(suggested), .color = GOLD, .align = Align::centre}();
    // The bare pointer is taken before told is moved into the column. Moving hands over the
    // ownership but leaves the label where it is, so the pointer still holds.
    const auto tell = [shown = told.get()](const std::string& digits) { shown->text = told_price(price_in(digits)); };
    line_edit field = {
        .name = "Valore",
        .text = suggested > 0 ? std::to_string(suggested) : "",
        .most_characters = PREZZO_MAX_CIFRE,
        .only_digits = true,
        .changed = {told.get(), tell},
    };
    auto controls = column{.gap = 8}(std::move(field), std::move(told));
    const Question::Answer ok = {
        .caption = interfaccia("OK"),
        .then = [given](const std::string& written) { given(price_in(written)); },
        .possible = [](const std::string& written) { return price_in(written) > 0; },
    };
    const std::string text = testo("OFFLINESHOP_INPUT_PRICE_DIALOG_TITLE");
    ask_with(asker, text, std::move(controls), {ok, {.caption = interfaccia("CANCEL")}}).name = "Prezzo";
}

}  // namespace

OwnGoods::OwnGoods() {
    add(column{.gap = 8}(
        _pages = tabs{.titles = {"I", "II"}, .changed = {this, &OwnGoods::show_page}},
        _cells =
            item_grid{
                .place = centred,
                .columns = COLS,
                .rows = MARKET_PAGE / COLS,
                .side = SIDE,
                .pressed = {this, &OwnGoods::press},
                .received = {this, &OwnGoods::receive},
            }
    ));
}

// Keeps pointers to both, so they have to outlive this control or at least its use.
void OwnGoods::follow(PlayerItems& items, PlayerShop& shop) {
    _items = &items;
    _shop = &shop;
    shop.changed.connect(this, &OwnGoods::show_closed_places);
    show_closed_places();
}

// ---- What one sees ----

void OwnGoods::show(int place, const MarketItemRecord& ware) {
    ItemRecord shown = ware.item;
    shown.note = vazo(ware.price);
    _cells->show(place, ware.empty() ? nullptr : &shown);
    // A closed place is left out, or the X from show_closed_places() would be overwritten.
    if ((*_shop)->slot_aperto(place)) _cells->mark(place, {.tint = ware.sold ? SOLD : Color()});
}

// Runs whenever the shop changes, and looks at the second page alone. A place opened since then
// loses its X if it is empty; one with a ware gets its tint from show().
void OwnGoods::show_closed_places() {
    for (int place = MARKET_PAGE; place < MARKET_PLACES; ++place)
        if (!(*_shop)->slot_aperto(place)) _cells->mark(place, {.tint = SOLD, .text = "X"});
        else if (!_cells->at(place)) _cells->mark(place);
}

// Also sets the tab, for calls that don't come from a press on it.
void OwnGoods::show_page(int page) {
    _pages->chosen = page;
    _cells->first = page * MARKET_PAGE;
}

// ---- What the player does ----

void OwnGoods::press(int place) {
    // Closed is tested before filled: such a place leads to the question about opening it,
    // whatever its cell holds.
    if (!(*_shop)->slot_aperto(place)) {
        const auto open = [this, place] { closed_place_wanted.emit(place); };
        ask(*this, testo("DO_YOU_WANT_OPEN_SLOT"), open).name = "Domanda";
    } else if (_cells->at(place)) {
        ware_pressed.emit(place);
    } else {
        const auto chosen = [this, place](int cell) { ask_price(place, cell); };
        // fits measures from the pressed place downwards, so a tall item is refused where a ware
        // or a closed place lies in its way.
        const auto fits = [this, place](const ItemRecord& item) { return has_room(place, item); };
        const auto tint = [](const ItemRecord& item) { return item.vendibile() ? Color() : CANT_BE_SOLD; };
        const std::string title = translated("INVENTORY_TITLE");
        choose_item(*this, title, *_items, ItemPlace::bag, chosen, fits, tint).name = "SceltaOggetto";
    }
}

// Dragged here. Stacks are sold as a whole.
void OwnGoods::receive(int place, const CarriedItem& item) {
    const ItemRecord* stack = _items->at(item.from);
    if (item.from.place != ItemPlace::bag || !stack || !has_room(place, *stack)) return;
    // Dragging 5 out of a stack of 20 is answered with a message, because an offer names just the
    // cell and has no count.
    if (item.count < stack->count) return message.emit(translated("MOB_INV_WHOLE_STACKS"));
    ask_price(place, item.from.number);
}

// True means that a place was found. ask_price() can still turn the item down with a message, and
// he can still cancel.
bool OwnGoods::take_from_bag(int cell) {
    const ItemRecord* item = _items->at({ItemPlace::bag, cell});
    if (!visible_in_tree() || !item) return false;
    const std::optional<int> free = room().place_for(item_height(item->vnum));
    // The room counts within the page, so the page's first place is added: free place 3 of the
    // second page is MARKET_PAGE + 3.
    if (free) ask_price(_cells->first + *free, cell);
    return free.has_value();
}

// On the page that shows.
ItemRoom OwnGoods::room() const {
    ItemRoom room(COLS, MARKET_PAGE / COLS);
    for (int i = 0; i < MARKET_PAGE; ++i) {
        const ItemRecord* ware = _cells->at(_cells->first + i);
        // A ware takes as many cells as its item is high; a closed place takes one, so that
        // nothing can reach into it.
        if (ware || !(*_shop)->slot_aperto(_cells->first + i)) room.put(i, ware ? item_height(ware->vnum) : 1);
    }
    return room;
}

bool OwnGoods::has_room(int place, const ItemRecord& item) const {
    // Right only for a place on the page that shows, as the room knows no other.
    return room().fits(place - _cells->first, item_height(item.vnum));
}

void OwnGoods::ask_price(int place, int cell) {
    const ItemCell from = {ItemPlace::bag, cell};
    const ItemRecord* item = _items->at(from);
    if (!item) return;
    if (!item->vendibile()) return message.emit(testo("OFFLINESHOP_CANNOT_SELL_ITEM"));
    // The item is copied into the answer, since the pointer may not hold until he replies. Then
    // the same cell is looked up again, and the offer is dropped if something else or nothing lies
    // there.
    const auto offer = [this, place, from, asked = *item](i64 price) {
        const ItemRecord* still = _items->at(from);
        if (!still || *still != asked) return;  // he meant something else
        // Remembered together with the count, which prezzo_suggerito() is also given the next
        // time.
        _shop->ricorda_prezzo(asked.vnum, price, asked.count);
        offered.emit(place, from.number, price);
    };
    ask_for_price(*this, _shop->prezzo_suggerito(item->vnum, item->count), offer);
}
