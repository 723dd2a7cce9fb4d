/*
 * Shows a trade between two players and turns what the player does into signals. What the server
 * tells arrives through start_exchange, set_item, remove_item, set_gold, set_accept and
 * end_exchange, which change the two offers and draw them again. The player's own actions change
 * no offer: they only emit a request, and the offer changes once the server's answer comes in.
 * _asked bridges the time between accepting and that answer, and _locked remembers which bag cells
 * the player's offered items come from.
 */
#include "src/UI/Trade/exchange_ui.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/platform/platform.h"
#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/Player/player_points.h"
#include "src/Services/item_room.h"
#include "src/Services/items.h"
#include "src/Services/logger.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr float CELLA = 32;
constexpr float USE_EXCHANGE_LIMIT_RANGE = 10;         // metres, in each direction
constexpr double LOOKS = 1;                            // seconds, at what the other has changed
constexpr Color VERDE_ACCETTATO = {0.9f, 2.4f, 0.9f};  // the cells are dark
constexpr Color OFFERED = {0.45f, 0.45f, 0.45f}, BOUND = {1, 0.45f, 0.45f};

// The race is the index, so the order matters.
constexpr const char* FACES[] = {
    "warrior_m",
    "assassin_w",
    "sura_m",
    "shaman_w",
    "warrior_w",
    "assassin_m",
    "sura_w",
    "shaman_m",
    "wolfman_m",
};
Picture face(int race) {
    // A race outside the list shows the nearest end: -1 the first face, 12 the last.
    const auto known = size_t(std::clamp(race, 0, int(std::size(FACES)) - 1));
    return fill_text("Assets/Textures/UI/icon/face/%s.png", FACES[known]);
}

Picture arrow(const char* whose, bool accepted) {
    constexpr auto FILE = "Assets/Textures/UI/sunaro_patch_4/game/exchange/%s_arrow_0%d.png";
    return fill_text(FILE, whose, accepted ? 3 : 1);
}
const Picture COIN = "Assets/Textures/UI/patch_offline_shop/game/windows/money_icon.png";

ButtonStyle cell_style(bool accepted) {
    ButtonStyle style = item_cell_style();
    // Only the normal and the hover look turn green; the style's other states stay as they were.
    if (accepted) style.normal.box.tint = style.hover.box.tint = VERDE_ACCETTATO;
    return style;
}

std::string time_stamp() {
    const LocalTime time = platform.local_time(platform.unix_time());
    return fill_text("[%02d:%02d:%02d]", time.hour, time.minute, time.second);
}

}  // namespace

template <class... Values> void ExchangeUI::log(std::string_view pattern, const Values&... values) {
    // Keeps the latest message readable from outside, besides writing it to the log.
    ultimo_evento = fill_text(pattern, values...);
    Logger::net("[Scambio] " + ultimo_evento);
}

// ---- What one sees ----

ExchangeUI::ExchangeUI() : DraggableWindow({.name = "ExchangeUI", .place = centred, .visible = false}) {
    const float finger = for_fingers(1, 1.4f);
    const Vec2 money_size = Vec2(0, 26) * finger;
    const std::string money = testo("TOOLTIP_CURRENCY_VAZO");
    // The label is stored in the given Ref while the tree is being built, so one lambda can make a
    // field for any amount.
    const auto field = [money_size](Ref<Label>& amount) {
        return panel{.min_size = money_size, .share = 1, .pointer = Pointer::ignore, .style = slot_bar()}(
            amount = label{.font_size = 13, .color = GOLD, .align = Align::right}
        );
    };
    auto his_money = row{.tooltip = money, .gap = 6}(picture_box{.place = centred, .picture = COIN}, field(_his_money));
    // The player's own money is a button, because a press on it asks for an amount; the other's is
    // only shown.
    auto own_money = row{}(
        _own_money =
            button{
                .min_size = money_size,
                .share = 1,
                .tooltip = money,
                .font_size = 13,
                .align = Align::right,
                .icon = COIN,
                .pressed = {this, &ExchangeUI::apri_vazo},
            }
    );
    // Building the tree also fills the Refs to the arrows, the lines and both halves, which
    // show_offers and add_line write into later.
    _board = add(board{.close = {this, &ExchangeUI::premi_chiudi}}(column{.gap = 8}(
        row{.gap = 12}(
            half(_his, std::move(his_money)),
            column{.place = centred, .gap = 10}(
                _arrow =
                    button{
                        .name = "Owner_Accept_Button",
                        .min_size = Vec2(76, 52) * finger,
                        .tooltip = interfaccia("EXCHANGE_ACCEPT"),
                        .text = interfaccia("EXCHANGE_ACCEPT"),
                        .font_size = FONT_SIZE,
                        .icon_side = IconSide::above,
                        .pressed = {this, &ExchangeUI::premi_accetta},
                    },
                _his_arrow = picture_box{.place = centred}
            ),
            half(_own, std::move(own_money))
        ),
        panel{.style = slot_bar()}(scroll{.min_size = {0, 54}, .follows_end = true}(
            _lines = label{.font_size = FONT_SIZE, .color = GRIGIO_TESTO, .upright = Upright::top, .wrap = true}
        ))
    )));
    _own.cells->received.connect(this, &ExchangeUI::receive);
}

// Fills the faces, names and cells of the given half while building it, and takes over the
// finished row of money.
std::unique_ptr<Column> ExchangeUI::half(Half& shown, std::unique_ptr<Control> money) {
    return column{.gap = 6}(
        row{.gap = 8}(
            shown.face = picture_box{.min_size = {40, 40}},
            column{.share = 1, .gap = 0}(
                shown.name = label{.color = GOLD, .ellipsis = true},
                shown.level = label{.font_size = FONT_SIZE, .color = GRIGIO_TESTO}
            )
        ),
        std::move(money),
        shown.cells = item_grid{.columns = COLUMNS, .rows = ROWS, .side = CELLA}
    );
}

void ExchangeUI::show_offers() {
    const auto show = [](const Offer& offer, const Half& half) {
        // Goes through the empty positions too, or a removed item would stay in its cell.
        for (int position = 0; position < EXCHANGE_ITEM_MAX_NUM; ++position)
            half.cells->show(position, find_in(offer.items, position));
        half.cells->style = cell_style(offer.accetto);
    };
    show(suo, _his);
    show(mio, _own);
    _his_money->text = grouped(suo.vazo);
    _own_money->text = grouped(mio.vazo);
    _his_arrow->picture = arrow("target", suo.accetto);
    // The player's arrow already looks accepted while the question is open or the server's answer
    // is awaited.
    _arrow->icon = arrow("own", mio.accetto || _asked || conferma());
    mark_bag();
}

void ExchangeUI::add_line(std::string line) {
    // The first line replaces the text, which clears away that of an earlier trade. This must
    // happen before the line is stored, since the test asks whether the record is still empty and
    // the line is moved away.
    _lines->text = registro.empty() ? line : *_lines->text + "\n" + line;
    registro.push_back(std::move(line));
}

// What he offers, and what he can't give.
void ExchangeUI::mark_bag() {
    // A hidden window takes its marks off the bag.
    if (!visible) return mark_in_bag({});
    BagMarks marks;
    for (const ItemCell cell : _items->filled(ItemPlace::bag))
        if (!_items->at(cell)->may_be_given()) marks[cell.number] = {.tint = BOUND};
    // Comes after the bound items, so that an offered cell gets the tint of an offer in any case.
    for (const auto& [position, cell] : _locked) marks[cell] = {.tint = OFFERED};
    mark_in_bag(marks);
}

// ---- What the server tells ----

void ExchangeUI::start_exchange(const Trader& partner, int own_race) {
    mio = suo = {};
    _locked.clear();
    registro.clear();
    _asked = false;
    _seen_at = 0;
    // The distance is measured anew, from the first place known in this trade.
    _started.reset();
    // A question left from an earlier trade would otherwise be answered for this one.
    for (const Ref<Question>& question : {_confirmation, _money_question})
        if (question) question->free();
    _partner = partner.name;
    _board->title = formatta("EXCHANGE_TITLE_LEVEL", partner.name, partner.level);
    _his.face->picture = face(partner.race);
    _his.name->text = partner.name;
    _his.level->text = formatta("NEW_EXCHANGE_LEVEL", partner.level);
    _own.name->text = interfaccia("NEW_EXCHANGE_YOU");
    _own.face->picture = face(own_race);
    add_line(formatta("NEW_EXCHANGE_YOU_READY", time_stamp()));
    // Has to come before show_offers, because the bag gets no marks while the window is hidden.
    show_window();
    show_offers();
    centre_on_screen(*this, 1.3f);
    log("aperto con %s (Lv.%d, razza %d; mia %d)", partner.name, partner.level, partner.race, own_race);
}

void ExchangeUI::set_item(Side side, int position, const ItemRecord& item, std::optional<int> bag_cell) {
    // Positions outside the grid are ignored.
    if (position < 0 || position >= EXCHANGE_ITEM_MAX_NUM) return;
    offer(side).items[position] = item;
    // Without the cell the bag couldn't mark the item as offered, nor could a second offer of it
    // be turned away.
    if (side == MINE && bag_cell) _locked[position] = *bag_cell;
    offer_changed(side);
}

void ExchangeUI::remove_item(Side side, int position) {
    offer(side).items.erase(position);
    if (side == MINE) _locked.erase(position);
    offer_changed(side);
}

void ExchangeUI::set_gold(Side side, i64 amount) {
    offer(side).vazo = amount;
    offer_changed(side);
}

// Every change of items or money passes through here. The player's waiting request no longer
// holds, and an open question is closed, since it was about the earlier offers. After a change by
// the other the accept button stays shut for a second, so that nobody agrees to something he
// hasn't seen. The accepted flags are left alone; set_accept changes them.
void ExchangeUI::offer_changed(Side side) {
    _asked = false;
    if (side == HIS) _seen_at = now() + LOOKS;
    if (_confirmation) _confirmation->free();
    show_offers();
}

void ExchangeUI::set_accept(Side side, bool accepted) {
    // The old value tells a withdrawn agreement from a message that merely repeats that there is
    // none.
    const bool had_accepted = std::exchange(offer(side).accetto, accepted);
    // The server has answered, whichever way, so the waiting is over.
    if (side == MINE) _asked = false;
    if (side == MINE && accepted) add_line(formatta("NEW_EXCHANGE_YOU_ACCEPT", time_stamp()));
    if (side == HIS && accepted) add_line(formatta("NEW_EXCHANGE_ACCEPT", time_stamp(), _partner));
    if (side == HIS && had_accepted && !accepted) add_line(formatta("NEW_EXCHANGE_ABORT", time_stamp(), _partner));
    show_offers();
}

void ExchangeUI::end_exchange() {
    // Hiding comes first: mark_bag then finds the window closed and clears the marks.
    hide_window();  // and with it the questions
    _locked.clear();
    mark_bag();
    log("chiuso (END)");
}

// ---- Agreeing and leaving ----

void ExchangeUI::premi_accetta() {
    if (!visible || _arrow->disabled || mio.accetto) return;
    // Asks only if the player would give something and get nothing. With both offers empty, or
    // something from the other, it accepts at once.
    if (!suo.empty() || mio.empty()) return accept();
    log("accetto senza ricevere nulla: chiedo conferma");
    const std::string question = testo("NEW_EXCHANGE_ALERT1") + "\n" + testo("NEW_EXCHANGE_ALERT2");
    // Saying no draws the offers again, so that the arrow loses its accepted look.
    _confirmation = ask(*this, question, {[this] { accept(); }}, {[this] { show_offers(); }});
    show_offers();
}

void ExchangeUI::accept() {
    // Set before drawing, so that the arrow changes at once; mio.accetto waits for set_accept.
    _asked = true;
    show_offers();
    exchange_accept.emit();
    log("CG_EXCHANGE ACCEPT inviato");
}

// Only asks to leave. The window stays open until end_exchange.
void ExchangeUI::premi_chiudi() {
    exchange_cancel.emit();
    log("CG_EXCHANGE CANCEL inviato");
}

Question* ExchangeUI::conferma() const { return _confirmation; }

void ExchangeUI::update(double) {
    if (!visible) return;
    // Worked out in every update, because the second of looking runs out without any event.
    _arrow->disabled = mio.accetto || _asked || now() < _seen_at;
    watch_distance();
}

// Whoever goes on walking asks again, until the server ends it.
void ExchangeUI::watch_distance() {
    const std::optional<Vec2> place = _where();
    if (!place) return;
    // The first known place counts as the start, even if none was known when the window opened.
    if (!_started) _started = place;
    const Vec2 way = glm::abs(*place - *_started);
    // Each axis is judged by itself: 9 metres along both is still near enough, 11 along one is
    // not.
    if (std::max(way.x, way.y) <= USE_EXCHANGE_LIMIT_RANGE) return;
    // Starting again from here sends one request for each further stretch beyond 10 metres, and
    // not one in every update.
    _started = place;
    log("troppo lontano dal punto d'apertura: esco dallo scambio");
    exchange_cancel.emit();
}

// ---- What the player offers ----

Question* ExchangeUI::domanda_vazo() const { return _money_question; }
i64 ExchangeUI::vazo_posseduti() const { return (*_points)[POINT_GOLD]; }

void ExchangeUI::apri_vazo() {
    if (!visible) return;
    // Money that has been offered can't be changed; the player only gets a message.
    if (mio.vazo > 0) return message.emit(testo("EXCHANGE_CANT_EDIT_MONEY"));
    const auto offer_money = [this](i64 amount) {
        // The amount appears in the window only once set_gold brings it back.
        vazo_offerti.emit(amount);
        log("CG_EXCHANGE ELK_ADD inviato: %d vazo", amount);
    };
    const Amount amount = {.first = 1, .most = vazo_posseduti()};
    _money_question = ask_amount(*this, testo("TOOLTIP_CURRENCY_VAZO"), amount, offer_money);
}

// False means that the cell is no matter for this window, because it is closed or the cell is
// empty. True means that it has been dealt with, even if the item was refused, is offered already
// or finds no room.
bool ExchangeUI::aggiungi_da_inventario(int cell) {
    const ItemRecord* item = _items->at({ItemPlace::bag, cell});
    if (!visible || !item) return false;
    const auto is_it = [cell](const auto& locked) { return locked.second == cell; };
    if (std::ranges::any_of(_locked, is_it)) return true;
    if (!item->may_be_given()) {
        message.emit(testo("EXCHANGE_CANNOT_GIVE"));
        log("oggetto %d (cella %d) non scambiabile: ANTIFLAG_GIVE", item->vnum, cell);
        return true;
    }
    // The room is filled anew from the player's present offer, with the height of each item, so
    // that a tall one gets a position where all of it fits.
    ItemRoom room(COLUMNS, ROWS);
    for (const auto& [position, offered] : mio.items) room.put(position, item_height(offered.vnum));
    const int height = item_height(item->vnum);
    const std::optional<int> position = room.place_for(height);
    if (!position) {
        log("nessuna posizione libera per un oggetto alto %d", height);
        return true;
    }
    // Neither the offer nor _locked changes here; set_item does both when the server confirms.
    item_offered.emit(*position, cell);
    constexpr auto OFFERED_IT = "CG_EXCHANGE ITEM_ADD inviato: inventario %d (vnum %d) -> posizione %d";
    log(OFFERED_IT, cell, item->vnum, *position);
    return true;
}

void ExchangeUI::receive(int, const CarriedItem& item) {
    // Things from elsewhere than the bag are ignored. The cell on which the item was dropped
    // doesn't matter either, since the position is chosen by the free room.
    if (item.from.place == ItemPlace::bag) aggiungi_da_inventario(item.from.number);
}
