/*
 * Collects wares from the bag for a new shop and hands them over once he has agreed. What is for
 * sale stands in stock alone: adding, taking back and forgetting a ware change it first and then
 * call show_stock(), which brings the places, the marks in the bag, the total and the OK button in
 * line. OK leads through a question to crea_negozio() and build. Hiding the window empties stock,
 * and _items has to be set before a ware is added.
 */
#include "src/UI/Trade/shop_builder_ui.h"

#include <algorithm>

#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/Rules/own_shop_prices.h"
#include "src/Services/audio_manager.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Trade/shop_look.h"
#include "src/UI/Trade/shop_title.h"

using namespace Kalvo2Ui;

namespace {

constexpr Color LAID_OUT = {0.45f, 0.45f, 0.45f};

void play_drop() {
    if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/drop.wav", "mercatino");
}

}  // namespace

ShopBuilderUI::ShopBuilderUI() : DraggableWindow({.name = "Costruttore", .place = centred, .visible = false}) {
    const auto show_title = [this](const std::string& title) {
        _look->show_title(title);
        show_whether_ready();
    };
    add(board{
        .title = interfaccia("OFFLINE_SHOP_TITLE"),
        .close = {this, &ShopBuilderUI::chiudi_costruttore},
    }(row{.gap = 14}(
        goods = std::make_unique<OwnGoods>(),
        column{.gap = 10}(
            _title = line_edit{.name = "NameLine", .most_characters = TITOLO_MAX, .changed = {this, show_title}},
            _look = std::make_unique<ShopLookChoice>(),
            space{.share = 1},
            _total = label{.font_size = 16, .color = GOLD, .align = Align::centre},
            row{.gap = 8}(
                _create =
                    button{
                        .name = "FirstButton",
                        .share = 1,
                        .text = testo("OK"),
                        .pressed = {this, &ShopBuilderUI::ask_to_create},
                    },
                button{
                    .name = "SecondButton",
                    .share = 1,
                    .text = testo("CANCEL"),
                    .pressed = {this, &ShopBuilderUI::chiudi_costruttore},
                }
            )
        )
    )));
    // The goods panel only reports what he wants. The change is made here in stock, and
    // show_stock() then tells the panel what to show.
    goods->offered.connect(this, &ShopBuilderUI::aggiungi_al_costruttore);
    goods->ware_pressed.connect(this, &ShopBuilderUI::togli_dal_costruttore);
    goods->message.connect(this, [this](const std::string& text) { message.emit(text); });
}

void ShopBuilderUI::apri_costruttore(const std::string& title) {
    stock.clear();
    _title->text = title;
    _look->show(title, 0, 0);
    goods->show_page(0);
    show_stock();
    show_window();
    centre_on_screen(*this, 1.3f);
}

// ---- What he sells ----

i64 ShopBuilderUI::totale() const {
    // The price counts once for each place, however many pieces lie there.
    i64 sum = 0;
    for (const auto& [place, entry] : stock) sum += entry.prezzo;
    return sum;
}

void ShopBuilderUI::show_stock() {
    // Goes through the empty places too: they get a blank record, or a ware taken back would still
    // be seen there.
    for (int place = 0; place < MARKET_PLACES; ++place) {
        const auto entry = stock.find(place);
        const bool filled = entry != stock.end();
        goods->show(
            place,
            filled ? MarketItemRecord{.item = entry->second.item, .price = entry->second.prezzo} : MarketItemRecord()
        );
    }
    BagMarks marks;
    for (const auto& [place, entry] : stock) marks[entry.cella] = {.tint = LAID_OUT};
    mark_in_bag(marks);
    _total->text = vazo(totale());
    show_whether_ready();
}

void ShopBuilderUI::show_whether_ready() { _create->disabled = _title->text->empty() || stock.empty(); }

// use_from_bag() asks this first, so a cell that is already laid out doesn't reach
// goods->take_from_bag() a second time.
bool ShopBuilderUI::is_laid_out(int cell) const {
    return std::ranges::any_of(stock, [cell](const auto& laid_out) { return laid_out.second.cella == cell; });
}

void ShopBuilderUI::aggiungi_al_costruttore(int place, int cell, i64 price) {
    const ItemRecord* item = _items->at({ItemPlace::bag, cell});
    if (!item) return;
    // One cell may lie in one place only. If cell 12 is in place 3 and he now puts it in place 7,
    // place 3 is emptied first; otherwise the same item would be for sale twice.
    std::erase_if(stock, [cell](const auto& laid_out) { return laid_out.second.cella == cell; });  // it only moves
    // Whatever lay in this place before is replaced, and its cell loses its mark in show_stock().
    // The item is kept as a copy, which forget_changed() later compares with the bag.
    stock[place] = {cell, price, *item};
    play_drop();
    log_line("[MioMercatino] creazione: cella inventario %d in posizione %d a %d vazo", cell, place, price);
    show_stock();
}

void ShopBuilderUI::togli_dal_costruttore(int place) {
    // An empty place erases nothing, so there is neither a sound nor a redraw.
    if (!stock.erase(place)) return;
    play_drop();
    show_stock();
}

// Whatever he is being asked then was about the old goods.
void ShopBuilderUI::forget_changed() {
    // A cell counts as changed when it is empty now or holds something that no longer equals the
    // copy in stock.
    const auto changed = [this](const auto& laid_out) {
        const ItemRecord* item = _items->at({ItemPlace::bag, laid_out.second.cella});
        return !item || *item != laid_out.second.item;
    };
    // If all wares are still as they were, an open question stays open.
    if (!std::erase_if(stock, changed)) return;
    if (auto* question = child<Question>()) question->free();
    show_stock();
}

// ---- Building it, or not ----

void ShopBuilderUI::ask_to_create() {
    const std::string question = formatta("DO_YOU_WANT_CREATE_SHOP", grouped(OwnShopPrices::SETTING_UP));
    ask(*this, question, [this] { crea_negozio(); }).name = "Domanda";
}

bool ShopBuilderUI::crea_negozio() {
    const std::string title = _title->text;
    // Tested again although the button is disabled in these cases: the answer to the question
    // comes later, and this method can also be called from outside.
    if (title.empty() || stock.empty()) return false;
    if (testo_vietato(title)) return message.emit(testo("CHAT_INSULT_STRING")), false;
    // The model comes before the style here, the other way round than in ShopLookChoice::show().
    // NewShop gets its own copy of stock, so hide_window() can clear the original afterwards. If
    // build refuses, the window stays open with all that he has laid out.
    if (!build({title, _look->modello(), _look->stile(), stock})) return false;
    hide_window();
    return true;
}

void ShopBuilderUI::hide_window() {
    DraggableWindow::hide_window();
    stock.clear();  // or what changes in his bag later would have the rest marked again
    mark_in_bag({});
}

// Listeners of given_up find stock already empty. A shop that was built closes the window without
// this signal.
void ShopBuilderUI::chiudi_costruttore() {
    hide_window();
    given_up.emit();
}
