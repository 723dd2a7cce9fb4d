/*
 * Draws the player's own shop from its stored state and turns his buttons into signals; the state
 * itself isn't changed here. show_shop() copies goods, sign, money, time and sales into the
 * controls, while update() renews only the time left. The goods and the sales log share one spot,
 * and whether the log is visible also decides what the first button does. Taking back a ware,
 * adding time, clearing the log and ending the shop each go through a question, and the signal
 * follows on his yes.
 */
#include "src/UI/Trade/own_shop_ui.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Player/player_shop.h"
#include "src/Rules/own_shop_prices.h"
#include "src/Services/items.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Trade/shop_look.h"
#include "src/UI/Trade/shop_title.h"

using namespace Kalvo2Ui;

namespace {

// One sign in front is allowed: "12" and "+12" are numbers, while "", "-" and "12a" are not.
bool is_whole_number(std::string_view text) {
    if (text.starts_with('+') || text.starts_with('-')) text.remove_prefix(1);
    return !text.empty() && std::ranges::all_of(text, [](char letter) { return letter >= '0' && letter <= '9'; });
}

std::string told(const MarketSaleLogEntry& sale) {
    // The buyer's name loses its codes because show_sales() reads the finished lines as chat
    // codes, and a colour in a name would otherwise show in the log.
    const std::string item = item_name(int(sale.vnum)), price = grouped(sale.prezzo), buyer = without_codes(sale.nome);
    if (sale.count == 1) return formatta("OFFLINESHOP_LOG_TEXT", sale.data, item, price, buyer);
    return formatta("OFFLINESHOP_LOG_TEXT_COUNT", sale.data, sale.count, item, price, buyer);
}

}  // namespace

OwnShopUI::OwnShopUI() : DraggableWindow({.name = "PannelloNegozio", .place = centred, .visible = false}) {
    const Vec2 small = {86, 0};
    auto made_goods = std::make_unique<OwnGoods>();
    // Measured while the goods are still at hand, before they are moved into the tree. The space
    // around both views gets this size, so the panel doesn't shrink when the log replaces the
    // goods.
    const Vec2 goods_size = made_goods->wanted_size();  // the log takes their place
    const auto switch_view = [this] { apri_registro(); };
    // Decided at the press: with the log open the button clears it, otherwise it ends the shop.
    // show_log() keeps the caption in step.
    const auto first = [this] { _log->visible ? cancella_registro() : chiudi_negozio(); };
    add(board{
        .title = interfaccia("OFFLINE_SHOP_TITLE"),
        .close = {this, &OwnShopUI::chiudi_pannello},
    }(row{.gap = 14}(
        space{.min_size = goods_size}(
            goods = std::move(made_goods),
            _log = scroll{.name = "LogsWindow", .visible = false}(_sales = rich_text{.font_size = 13})
        ),
        column{.gap = 10}(
            row{.gap = 8}(
                _title = line_edit{.name = "NameLine", .share = 1, .most_characters = TITOLO_MAX},
                button{
                    .name = "refresh_title",
                    .min_size = small,
                    .tooltip = interfaccia("OFFLINESHOP_CHANGE_TITLE"),
                    .text = "OK",
                    .pressed = {this, &OwnShopUI::cambia_titolo},
                }
            ),
            _look = std::make_unique<ShopLookChoice>(),
            button{
                .name = "refresh_render",
                .place = {.parent_point = {0.5f, 0}, .own_point = {0.5f, 0}},
                .min_size = small,
                .tooltip = interfaccia("OFFLINESHOP_CHANGE_LOOK"),
                .text = "OK",
                .pressed = {this, &OwnShopUI::cambia_decorazione},
            },
            separator{},
            _seen = label{.font_size = 13, .color = GRIGIO_TESTO},
            row{.gap = 8}(
                _time = label{.share = 1},
                button{
                    .name = "time_btn",
                    .min_size = small,
                    .tooltip = interfaccia("OFFLINESHOP_STAY_LONGER"),
                    .text = "+24h",
                    .pressed = {this, &OwnShopUI::aggiungi_tempo},
                }
            ),
            row{.gap = 8}(
                _money = label{.share = 1, .font_size = 16, .color = GOLD},
                button{
                    .name = "refresh_vazo",
                    .min_size = small,
                    .tooltip = interfaccia("OFFLINESHOP_TAKE_MONEY"),
                    .text = "Vazo",
                    .pressed = {this, &OwnShopUI::ritira_soldi},
                }
            ),
            space{.share = 1},
            row{.gap = 8}(
                _first = button{.name = "FirstButton", .share = 1, .pressed = {this, first}},
                _second = button{.name = "SecondButton", .share = 1, .pressed = {this, switch_view}}
            )
        )
    )));
    _second->text = testo("OFFLINESHOP_LOGS");
    goods->ware_pressed.connect(this, &OwnShopUI::chiedi_ritiro);
    goods->message.connect(this, [this](const std::string& text) { message.emit(text); });
}

// ---- What one sees ----

void OwnShopUI::apri_pannello() {
    show_log(false);
    // Has to come before show_shop(), which does nothing while the window is hidden.
    show_window();
    show_shop();
    centre_on_screen(*this, 1.3f);
}

void OwnShopUI::show_shop() {
    // News may arrive while the panel is closed; it is skipped here, and apri_pannello() draws
    // everything anew.
    if (!visible) return;
    const ShopState& shop = **_shop;
    for (int place = 0; place < MARKET_PLACES; ++place) goods->show(place, shop.oggetti[size_t(place)]);
    // The sign goes into the placeholder and not into the text, so that news of the shop doesn't
    // wipe out what he is typing.
    _title->placeholder = shop.testo_cartello();
    _look->show(shop.testo_cartello(), shop.stile(), shop.modello());
    _seen->text = formatta("OFFLINESHOP_SEEN", shop.spettatori, shop.viste);
    _money->text = vazo(shop.soldi);
    show_time();
    show_sales();
}

void OwnShopUI::show_log(bool instead_of_goods) {
    _log->visible = instead_of_goods;
    goods->visible = !instead_of_goods;
    _first->text = testo(instead_of_goods ? "OFFLINESHOP_REMOVE_LOGS" : "OFFLINESHOP_CLOSE");
}

void OwnShopUI::show_sales() {
    std::string lines;
    // The line break goes in front of each sale but the first, so none is left over at the end.
    for (const MarketSaleLogEntry& sale : (*_shop)->registro) lines += (lines.empty() ? "" : "\n") + told(sale);
    _sales->runs = from_chat_codes(lines);
}

void OwnShopUI::show_time() {
    _time_shown = now();
    // The end is compared with the server's clock, while _time_shown uses the local one, which
    // merely paces the redrawing.
    _time->text = secondi_in_testo((*_shop)->scadenza - _ora_server());
}

void OwnShopUI::update(double) {
    constexpr double AGAIN = 0.5;
    // Twice a second is enough for a text whose smallest unit is the second.
    if (visible && now() - _time_shown >= AGAIN) show_time();
}

// Tells days, hours and minutes, and seconds only below one minute; a time already past gives 0
// seconds.
std::string OwnShopUI::secondi_in_testo(i64 seconds) {
    constexpr i64 MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    if (seconds < MINUTE) return std::to_string(std::max<i64>(0, seconds)) + testo("SECOND");
    std::string text;
    const auto tell = [&text](i64 count, const char* unit) {
        // Units that come to 0 are left out. 86700 seconds are 1 day, 0 hours and 5 minutes, told
        // as the day and the 5 minutes.
        if (count > 0) text += (text.empty() ? "" : " ") + std::to_string(count) + testo(unit);
    };
    tell(seconds / DAY, "DAY");
    // The rest of the day is taken before dividing: 90061 % DAY is 3661, which makes 1 hour. The
    // second left over at the end isn't told.
    tell(seconds % DAY / HOUR, "HOUR");
    tell(seconds % HOUR / MINUTE, "MINUTE");
    return text;
}

// ---- What he asks for ----

void OwnShopUI::chiudi_pannello() {
    hide_window();
    panel_left.emit();
}

void OwnShopUI::chiedi_ritiro(int place) {
    const MarketItemRecord& ware = (*_shop)->oggetti[size_t(place)];
    if (ware.empty()) return;
    const std::string question = formatta("DO_YOU_WANT_GET_BACK_ITEM", item_name(ware.item));
    ask(*this, question, [this, place] { ware_withdrawn.emit(place); }).name = "Domanda";
}

void OwnShopUI::cambia_titolo() {
    // Cut first, so that the tests below see exactly what would be sent. The limit is in bytes,
    // and accented letters take more than one.
    const std::string title = cut_to_bytes(*_title->text, LONGEST_SHOP_SIGN);
    // A blank title, a bare number and the sign he already has are dropped without a word; a
    // forbidden text gets a message. Trimming serves the test alone: spaces around a title are
    // sent along.
    if (trimmed(title).empty() || is_whole_number(title) || title == (*_shop)->testo_cartello()) return;
    if (testo_vietato(title)) return message.emit(testo("CHAT_INSULT_STRING"));
    title_chosen.emit(title);
    // The empty field lets the placeholder with the current sign show again.
    _title->text = "";
}

void OwnShopUI::cambia_decorazione() {
    const int style = _look->stile(), model = _look->modello();
    // The stored title carries the style in front of the text: style 3 with "Pozioni" is
    // "3Pozioni". The comparison below therefore needs the same form.
    const std::string sign = std::to_string(style) + (*_shop)->testo_cartello();
    // Nothing is sent only if both style and model are unchanged. The model counts from 0 here,
    // but from FIRST_MODEL in the shop's type.
    if (sign == (*_shop)->titolo_negozio && ShopState::FIRST_MODEL + model == int((*_shop)->tipo)) return;
    look_chosen.emit(cut_to_bytes(sign, LONGEST_SHOP_SIGN), model, style);
}

void OwnShopUI::aggiungi_tempo() {
    // The price of another day stands in the question, so he knows it before the signal goes out.
    const std::string question = formatta("OFFLINESHOP_ADD_TIME_DIALOG", grouped(OwnShopPrices::ANOTHER_DAY));
    ask(*this, question, [this] { time_wanted.emit(); }).name = "Domanda";
}

void OwnShopUI::ritira_soldi() {
    constexpr double ATTESA_RITIRO = 5;  // the server takes its time
    // With no money there is nothing to ask for, and presses within 5 seconds of the last request
    // are ignored.
    if ((*_shop)->soldi <= 0 || now() - _money_asked < ATTESA_RITIRO) return;
    // Noted before the signal, so that the wait already holds while the listeners run.
    _money_asked = now();
    money_wanted.emit();
}

void OwnShopUI::apri_registro() { show_log(!_log->visible); }

// Only asks for the clearing. The lines on screen stay until show_sales() runs again with the
// shop's new log.
void OwnShopUI::cancella_registro() {
    ask(*this, testo("OFFLINESHOP_REMOVE_LOGS"), [this] { log_cleared.emit(); }).name = "Domanda";
}

// The panel stays open after a yes; closing it is left to whoever handles the signal.
void OwnShopUI::chiudi_negozio() {
    ask(*this, testo("OFFLINESHOP_CLOSE_DIALOG"), [this] { shop_ended.emit(); }).name = "Domanda";
}
