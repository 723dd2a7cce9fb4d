/*
 * Shows the stored souls by grade, and lets the player pick one to refine and up to six to
 * activate. The picks are held as keys, and requests go out as signals. The answers come back as
 * changes in the followed PlayerItems, where item_changed shows a refined soul and drops picks
 * that have gone. follow must therefore run before the player can choose anything.
 */
#include "src/UI/Workshops/dragon_soul_ui.h"

#include <algorithm>

#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"

using namespace Kalvo2Ui;

namespace {

constexpr float LARGE_SLOT = 60;

std::vector<std::string> grade_names() {
    std::vector<std::string> names;
    for (int grade = 1; grade <= DragonSoulUI::NUM_GRADES; ++grade)
        names.push_back(interfaccia(fill_text("DRAGONSOUL_PAGE_BUTTON_%d", grade)));
    return names;
}

}  // namespace

DragonSoulUI::DragonSoulUI()
    : DraggableWindow({.name = "DragonSoulUI", .place = top_left({250, 100}), .visible = false}) {
    // An int array starts with undefined values here, and 0 would be a real key, the first soul of
    // the first grade.
    _activated.fill(-1);
    add(board{.title = interfaccia("DRAGONSOUL_TITLE"), .close = {this, &DragonSoulUI::hide_window}}(tabs{
        .titles = {
            interfaccia("INVENTORY_TITLE"),
            interfaccia("DO_REFINE"),
            interfaccia("DRAGONSOUL_ACTIVATE")}}(stored(), refinement(), activation())));
    // Leaves the refine button disabled until a soul is chosen. It needs the widgets that add has
    // just built.
    choose_material(-1);
}

std::unique_ptr<Control> DragonSoulUI::stored() {
    // The grid shows 36 cells from first on, so the third tab, number 2, begins at key 72.
    const auto show_grade = [this](int grade) { _cells->first = grade * DS_SLOTS_PER_GRADE; };
    return column{.gap = 8}(
        tabs{.titles = grade_names(), .changed = {this, show_grade}},
        _cells = item_grid{.place = pinned({0.5f, 0}), .columns = 6, .rows = 6, .side = 46}
    );
}

std::unique_ptr<Control> DragonSoulUI::refinement() {
    const auto choose = [this](int) { choose_soul([this](int key) { choose_material(key); }); };
    return column{.gap = 12}(
        label{.text = interfaccia("DRAGONSOUL_REFINE_WINDOW_TITLE"), .color = GOLD, .align = Align::centre},
        row{.place = centred, .gap = 12}(
            _material = item_grid{.side = LARGE_SLOT, .pressed = {this, choose}},
            label{.text = ">>>", .font_size = 18, .color = GOLD},
            _result = item_grid{.side = LARGE_SLOT}
        ),
        _info = label{.min_size = {0, 34}, .align = Align::centre, .wrap = true},
        _refine =
            button{
                .place = centred,
                .min_size = {140, 30},
                .text = interfaccia("DO_REFINE"),
                .pressed = {this, &DragonSoulUI::refine},
            }
    );
}

std::unique_ptr<Control> DragonSoulUI::activation() {
    const auto press = [this](int place) {
        // Pressing a filled place empties it. Only an empty one asks for a soul.
        if (_activated[size_t(place)] >= 0) return activate(place, -1);
        choose_soul([this, place](int key) { activate(place, key); });
    };
    const auto request = [this] {
        // Empty places are dropped, so the receiver learns which souls but not where they stood:
        // {5, -1, 40, -1, -1, -1} is sent as {5, 40}. With none chosen, the list is empty.
        std::vector<int> chosen(_activated.begin(), _activated.end());
        std::erase(chosen, -1);
        ds_activate_requested.emit(chosen);
    };
    return column{.gap = 12}(
        _active =
            item_grid{
                .place = pinned({0.5f, 0}),
                .columns = 3,
                .rows = 2,
                .side = LARGE_SLOT,
                .gap = 8,
                .pressed = {this, press},
            },
        button{
            .place = centred,
            .min_size = {140, 30},
            .text = interfaccia("DRAGONSOUL_ACTIVATE"),
            .pressed = {this, request},
        }
    );
}

// ---- What there is ----

void DragonSoulUI::follow(PlayerItems& items) {
    // Only the address is kept, so the table must live as long as this window uses it.
    _items = &items;
    _cells->follow(items, ItemPlace::dragon_souls);
    items.changed.connect(this, &DragonSoulUI::item_changed);
}

// Gives null before follow has run and for -1, so callers can pass "none" straight through.
const ItemRecord* DragonSoulUI::soul(int key) const {
    return _items && key >= 0 ? _items->at({ItemPlace::dragon_souls, key}) : nullptr;
}

// What comes after a request is its result. What has gone can't be used any more.
void DragonSoulUI::item_changed(ItemCell cell) {
    if (cell.place != ItemPlace::dragon_souls) return;
    const ItemRecord* item = _items->at(cell);
    // The flag is cleared only when a soul is there, so a cell that empties doesn't end the wait.
    // The first soul to arrive or change does, and later ones aren't taken for the result.
    if (item && std::exchange(_waits_for_result, false)) {
        _result->mark(0);
        _result->show(0, item);
    }
    if (item) return;
    // Reached only when the cell is empty, so a material that was changed in place stays selected.
    if (cell.number == _refine_selected) choose_material(-1);
    for (int place = 0; place < MAX_ACTIVATE_SLOTS; ++place)
        if (_activated[size_t(place)] == cell.number) activate(place, -1);
}

// ---- What the player chooses ----

void DragonSoulUI::choose_soul(std::function<void(int key)> chosen) {
    choose_item(*this, interfaccia("DRAGONSOUL_TITLE"), *_items, ItemPlace::dragon_souls, std::move(chosen));
}

void DragonSoulUI::choose_material(int key) {
    const ItemRecord* item = soul(key);
    _refine_selected = item ? key : -1;
    _material->show(0, item);
    _info->text = item ? item_name(*item) : "";
    _refine->disabled = !item;
    // Choosing none ends here on purpose: when the refined soul leaves its cell, the window must
    // go on waiting and keep its result. Only a new choice resets both.
    if (!item) return;
    stop_waiting();
    _result->show(0, nullptr);
    _result->mark(0, {.text = "?"});
}

void DragonSoulUI::activate(int place, int key) {
    // A soul can stand in one place only. If key 40 is in place 1 and is chosen for place 3, place
    // 1 is emptied first. The test for key >= 0 matters: -1 would find an empty place, and the
    // call would repeat itself without end.
    const auto chosen_before = std::ranges::find(_activated, key);
    if (key >= 0 && chosen_before != _activated.end()) activate(int(chosen_before - _activated.begin()), -1);
    _activated[size_t(place)] = key;
    _active->show(place, soul(key));
}

void DragonSoulUI::refine() {
    // Set before the signal, so that an answer arriving during emit already counts as the result.
    _waits_for_result = true;
    ds_refine_requested.emit(_refine_selected);
}
