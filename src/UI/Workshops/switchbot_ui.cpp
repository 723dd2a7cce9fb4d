/*
 * Builds the window and keeps it in step with the player's items and the Switchbot that follow()
 * hands over; both pointers are null before that, so nothing that reads a cell may run earlier.
 * _slot and _alternative say whose wishes the bonus rows show, and aggiorna() draws all of it from
 * the current data. Wishes are written straight into the Switchbot's cells, while moving, taking
 * out, starting and stopping just go out as signals. What comes of those shows when items.changed
 * or switchbot.changed leads back to the drawing methods.
 */
#include "src/UI/Workshops/switchbot_ui.h"

#include <algorithm>

#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"

using namespace Kalvo2Ui;

namespace {

constexpr Color COLOR_INACTIVE = {1, 0, 0, 0.2f};
constexpr Color COLOR_ACTIVE = {1, 0.6f, 0.1f, 0.2f};
constexpr Color COLOR_FINISHED = {0, 1, 0, 0.2f};

// WIDTH is what the tabs fill: five of 72 and four gaps of 5 make 380. A change to TAB or GAP has
// to change it too.
constexpr float WIDTH = 380, TAB = 72, GAP = 5, SIDE = 32, ROW_HEIGHT = 26;
constexpr Vec2 CELL = {SIDE, 3 * SIDE};  // tall items show whole

// Only some items have these, and those get no other set of bonuses for them.
std::array<ItemBonus, 2> addon_types() {
    // The second number is the value that choose_bonus() offers. type_value() does not hold a
    // typed number to it.
    return {{
        {TestiGioco::apply("APPLY_SKILL_DAMAGE_BONUS"), 20},
        {TestiGioco::apply("APPLY_NORMAL_HIT_DAMAGE_BONUS"), 50},
    }};
}
// Type 0 marks an empty wish, so it is ruled out before the names are looked up.
bool is_addon(int type) { return type != 0 && std::ranges::count(addon_types(), type, &ItemBonus::type) > 0; }

}  // namespace

SwitchbotUI::SwitchbotUI() : DraggableWindow({.name = "SwitchbotUI", .place = centred, .visible = false}) {
    // Two groups, so that choosing a cell leaves the choice of the alternative alone. The select
    // methods set just the new button down and leave the others to its group.
    const auto slots = std::make_shared<ButtonGroup>(), ways = std::make_shared<ButtonGroup>();
    const auto tab = [&](int slot) {
        return _tabs[size_t(slot)] = button{
                   .min_size = {TAB, 24},
                   .text = std::to_string(slot + 1),
                   .style = theme.tab,
                   .group = slots,
                   .pressed = {this, &SwitchbotUI::select_slot, slot},
               };
    };
    // The panel lies behind a cell and lets the pointer through, so clicks reach the item grid.
    const auto state = [this](int slot, Rect place) {
        return _states[size_t(slot)] = panel{
                   .place = top_left(place.position),
                   .min_size = place.size,
                   .pointer = Pointer::ignore,
               };
    };
    // Each cell stands in the middle of its tab's width: slot 2 begins at 2 * 77 + 20 = 174.
    std::vector<Rect> cells;
    for (int slot = 0; slot < SLOT_COUNT; ++slot)
        cells.push_back({{float(slot) * (TAB + GAP) + (TAB - SIDE) / 2, 0}, CELL});
    // As wide as the tab, and 3 more than the cell above and below: from -3, 96 + 6 = 102 high.
    const auto tab_state = [&](int slot) { return state(slot, {{float(slot) * (TAB + GAP), -3}, {TAB, CELL.y + 6}}); };
    const auto way = [&](int number) {
        return _alternatives[size_t(number)] = button{
                   .min_size = {34, 24},
                   .text = std::to_string(number + 1),
                   .style = theme.tab,
                   .group = ways,
                   .pressed = {this, &SwitchbotUI::select_alternative, number},
               };
    };
    // Nothing can be put into the last cell.
    const auto refuse = [](int, const CarriedItem&) {};

    // The spaces and the column around rows that can hide have a least height, so the window
    // doesn't shrink with them. The supply grid counts from SLOT_COUNT on: its one cell reports
    // number 5 and goes straight to take_out(), so it is never selected, and put_in() never gets
    // its number.
    add(board{
        .title = testo("SWITCHBOT_TITLE"),
        .close = {this, &SwitchbotUI::hide_window}}(column{.min_size = {WIDTH, 0}, .gap = 8}(
        row{.gap = GAP}(each(SLOT_COUNT, tab)),
        space{.min_size = {0, CELL.y + 3}}(
            each(SLOT_COUNT, tab_state),
            _cells = item_grid{.places = cells, .pressed = {this, &SwitchbotUI::press}}
        ),
        space{.min_size = {0, 24}}(_choice = row{}(small_text("Alternative:"), each(Switchbot::ALTERNATIVES, way))),
        column{
            .min_size = {0, ATTR_SLOT_COUNT * (ROW_HEIGHT + 2)},
            .gap = 2}(each(ATTR_SLOT_COUNT, [this](int number) { return bonus_row(number); })),
        space{.min_size = {0, SIDE + 4}}(
            row{.place = centred, .gap = 10}(
                _start =
                    button{
                        .min_size = {90, 28},
                        .text = testo("SWITCHBOT_START"),
                        .pressed = {this, &SwitchbotUI::set_active, true},
                    },
                _stop =
                    button{
                        .min_size = {90, 28},
                        .text = testo("SWITCHBOT_STOP"),
                        .pressed = {this, &SwitchbotUI::set_active, false},
                    }
            ),
            state(SLOT_COUNT, {{WIDTH - SIDE - 4, 0}, Vec2(SIDE + 4)}),
            _supply =
                item_grid{
                    .place = pinned({1, 0}, {-2, 2}),
                    .places = std::vector<Rect>{{{}, Vec2(SIDE)}},
                    .first = SLOT_COUNT,
                    .pressed = {this, &SwitchbotUI::take_out},
                    .received = {this, refuse},
                }
        )
    )));
}

std::unique_ptr<Control> SwitchbotUI::bonus_row(int number) {
    // The references are kept here while the controls themselves go to the caller, which puts them
    // into the window.
    BonusRow& made = _rows[size_t(number)];
    constexpr Vec2 SMALL = {24, 24};
    auto whole = row{.min_size = {0, ROW_HEIGHT}}(
        panel{.share = 1, .pointer = Pointer::ignore, .style = slot_bar()}(
            made.text = label{.font_size = FONT_SIZE, .ellipsis = true}
        ),
        made.choose =
            button{
                .min_size = SMALL,
                .tooltip = testo("SWITCHBOT_SELECT_ATTR"),
                .text = "?",
                .pressed = {this, &SwitchbotUI::choose_bonus, number},
            },
        made.clear =
            button{
                .min_size = SMALL,
                .tooltip = testo("SWITCHBOT_CLEAR_ATTR"),
                .text = "x",
                .pressed = {this, [this, number] { want(number, {}); }},
            },
        made.value =
            line_edit{
                .min_size = {54, 24},
                .text = "0",
                .most_characters = 4,
                .align = Align::right,
                .changed = {this, &SwitchbotUI::type_value, number},
            }
    );
    // aggiorna() hides the whole row through this. It has to be taken before the return gives the
    // pointer away.
    made.row = *whole;
    return whole;
}

void SwitchbotUI::follow(PlayerItems& items, Switchbot& switchbot) {
    _items = &items;
    _switchbot = &switchbot;
    // Both grids follow the same place; the supply differs by the number it starts from.
    for (const auto& cells : {_cells, _supply}) cells->follow(items, ItemPlace::switchbot);
    // Items in other cells change every moment, also while he writes what he wants for this one.
    items.changed.connect(this, [this](ItemCell cell) {
        // The shown cell is drawn anew in full, another one gets just its colour. Drawing the rows
        // for every change would overwrite the number being typed.
        if (cell.place != ItemPlace::switchbot) return;
        if (cell.number == _slot) aggiorna();
        else if (cell.number < Switchbot::CELLS) show_state(cell.number);
    });
    switchbot.changed.connect(this, &SwitchbotUI::aggiorna);
    // Comes last, since it draws everything and needs both pointers.
    select_slot(0);
}

// Each opening puts the window back into the middle, wherever it was dragged before.
void SwitchbotUI::show_window() {
    place = centred;
    DraggableWindow::show_window();
}

// Empty cells can be selected as well. The first alternative is chosen again every time, and
// select_alternative() then does the drawing.
void SwitchbotUI::select_slot(int slot) {
    _slot = slot;
    _tabs[size_t(slot)]->down = true;
    select_alternative(0);
}

void SwitchbotUI::select_alternative(int alternative) {
    _alternative = alternative;
    _alternatives[size_t(alternative)]->down = true;
    aggiorna();
}

// ---- What shows ----

void SwitchbotUI::aggiorna() {
    for (int slot = 0; slot < Switchbot::CELLS; ++slot) show_state(slot);
    const ItemRecord* shown = item(_slot);
    _choice->visible = shown != nullptr;
    for (size_t row = 0; row < _rows.size(); ++row) {
        // A row shows if the item has a bonus in that place: with three bonuses, the first three
        // rows. Hiding a row doesn't clear the wish in it.
        const ItemBonus has = shown && row < shown->attrs.size() ? shown->attrs[row] : ItemBonus();
        _rows[row].row->visible = has.type != 0 && has.value != 0;
        show_bonus(int(row));
    }
    show_start_and_stop();
}

// The last cell serves all others.
void SwitchbotUI::show_state(int slot) {
    const auto& cells = _switchbot->cells;
    const Switchbot::Cell& cell = cells[size_t(slot)];
    const bool serves = slot == SLOT_COUNT;
    // The last cell's own flag isn't read: it counts as running as soon as one of the five others
    // does.
    const bool
        runs = serves ? std::ranges::count(cells.begin(), cells.begin() + SLOT_COUNT, true, &Switchbot::Cell::runs) > 0
                      : cell.runs;
    // Running comes before finished. The last cell is never shown as inactive: it has the finished
    // colour while nothing runs.
    const Color color = runs ? COLOR_ACTIVE : serves || cell.done ? COLOR_FINISHED : COLOR_INACTIVE;
    _states[size_t(slot)]->visible = item(slot) != nullptr;
    _states[size_t(slot)]->style = BoxStyle{.fill = color, .radius = 3};
}

void SwitchbotUI::show_bonus(int row) {
    const auto& [type, value] = wanted(row);
    const BonusRow& shown = _rows[size_t(row)];
    const bool runs = chosen().runs;
    // Wishes stay as they are while the cell runs, so the buttons are disabled and the number
    // field is hidden.
    shown.choose->disabled = shown.clear->disabled = runs;
    shown.value->visible = !runs;
    shown.value->read_only = type == 0;  // a number alone means nothing
    shown.text->text = type == 0 ? testo("SWITCHBOT_EMPTY_ATTR") : TestiGioco::bonus(type, value);
    shown.value->text = std::to_string(type == 0 ? 0 : value);
}

void SwitchbotUI::show_start_and_stop() {
    constexpr Color FADED = {1, 1, 1, 0.6f};
    // Without an item or a wish both buttons are disabled. Otherwise the one that would change
    // nothing is faded: Start while it runs, Stop while it doesn't. It can still be clicked, and
    // set_active() then does nothing.
    const bool runs = chosen().runs, possible = item(_slot) && chosen().wants_anything();
    _start->disabled = _stop->disabled = !possible;
    _start->tint = possible && runs ? FADED : Color();
    _stop->tint = possible && !runs ? FADED : Color();
}

// ---- What the player does with items ----

void SwitchbotUI::press(int slot) {
    // A filled cell takes two clicks to empty: the first selects it, the second, now that it is
    // selected, takes the item out.
    if (!item(slot)) put_in(slot);
    else if (slot != _slot) select_slot(slot);
    else take_out(slot);
}

void SwitchbotUI::put_in(int slot) {
    choose_item(*this, testo("SWITCHBOT_TITLE"), *_items, ItemPlace::bag, [this, slot](int cell) {
        const ItemCell from = {ItemPlace::bag, cell};
        // Looked up again, because the bag may have changed while the choice was open.
        const ItemRecord* found = _items->at(from);
        if (!found) return;
        log_line("[SistemiExtra] oggetto cella %d -> switchbot %d", cell, slot);
        // This is a request. A count of 0 in the record still moves one piece.
        _items->move_wanted.emit({from, std::max(found->count, 1)}, {ItemPlace::switchbot, slot});
        select_slot(slot);
    });
}

void SwitchbotUI::take_out(int slot) {
    if (!item(slot) || _switchbot->cells[size_t(slot)].runs) return;
    log_line("[SistemiExtra] CG_ITEM_USE switchbot %d", slot);
    // Taking out goes as a use of the item in its cell.
    _items->use_wanted.emit({ItemPlace::switchbot, slot});
}

void SwitchbotUI::set_active(bool attiva) {
    // Asking for the state it already has sends nothing. The flag itself isn't changed here.
    if (attiva == chosen().runs) return;
    (attiva ? start_wanted : stop_wanted).emit(_slot);
}

// ---- What he wants ----

void SwitchbotUI::choose_bonus(int row) {
    const ItemRecord* shown = item(_slot);
    if (!shown) return;
    std::vector<ItemBonus> offers;
    // The two add-on bonuses are offered if the item's first bonus is one of them, and they come
    // first in the list.
    if (!shown->attrs.empty() && is_addon(shown->attrs[0].type))
        std::ranges::copy(addon_types(), std::back_inserter(offers));
    const auto& taken = chosen().wanted[size_t(_alternative)];
    // Types already wanted in this alternative are left out, that of this very row too. The other
    // alternative doesn't count.
    for (const auto& [type, highest] : _switchbot->possible(shown->vnum))
        if (type != 0 && std::ranges::count(taken, type, &ItemBonus::type) == 0) offers.push_back({type, highest});
    std::vector<Choice> choices;
    // The same order as in offers, since the number of the answer is an index into it.
    for (const auto& [type, highest] : offers) choices.push_back({TestiGioco::bonus(type, highest)});
    // The answer comes later. It is dropped if another cell or alternative is selected by then,
    // the cell is empty or it has started.
    const auto is_meant = [this, slot = _slot, alternative = _alternative] {
        return slot == _slot && alternative == _alternative && item(slot) && !chosen().runs;
    };
    choose(*this, testo("SWITCHBOT_SELECT_ATTR"), choices, [this, row, offers, is_meant](int number) {
        if (is_meant()) want(row, offers[size_t(number)]);
    });
}

// Writes into the Switchbot's cell without a check, so callers must see to it that the cell isn't
// running. The buttons are drawn too, because a first wish makes starting possible and clearing
// the last one ends that.
void SwitchbotUI::want(int row, ItemBonus bonus) {
    wanted(row) = bonus;
    show_bonus(row);
    show_start_and_stop();
}

void SwitchbotUI::type_value(int row, const std::string& text) {
    const std::optional<int> typed = read_number<int>(text);
    const auto [type, value] = wanted(row);
    // Text that is no number leaves the wish alone. An equal number ends here, so a value that
    // show_bonus() writes into the field leads to no further round.
    if (!typed || type == 0 || *typed == value) return;
    const int highest = is_addon(type) ? 0 : _switchbot->highest(item(_slot) ? item(_slot)->vnum : 0, type);
    // A highest value of 0 means no limit. With a highest of 15, a typed 20 becomes 15, and want()
    // writes that back into the field.
    want(row, {type, highest > 0 ? std::min(*typed, highest) : *typed});
}
