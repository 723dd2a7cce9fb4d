/*
 * Lets the player put together an attempt to add a bonus to an item: the item itself, a number of
 * materials, and if he likes a number of supports. The choice is kept as cells of the bag with the
 * vnum that was seen there, and nothing is taken out of the bag here. Each change ends in
 * _calcola, which writes the counts and the chance. click_attr_add compares the choice with the
 * bag once more and then emits add_wanted. follow has to come first, because the other steps read
 * the bag through _items.
 */
#include "src/UI/Workshops/attr67_ui.h"

#include <algorithm>
#include <glm/common.hpp>
#include <utility>

#include "src/Chat/testi_gioco.h"
#include "src/Rules/further_bonuses.h"
#include "src/Services/items.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"

using namespace FurtherBonuses;
using namespace Kalvo2Ui;

namespace {

constexpr float SIDE = 32;
bool helps(const ItemRecord& item) { return percent_of_support(item.vnum) > 0; }

std::string help_text() {
    return testo("ATTR_6TH_7TH_DESC1") + "\n" + testo("ATTR_6TH_7TH_DESC2") + "\n" + testo("ATTR_6TH_7TH_DESC3");
}

}  // namespace

// Only filled places count as bonuses, and there must be exactly five or six of them, so that the
// sixth or the seventh is the next. Pendants are of the type ITEM_ARMOR and would pass the list,
// which is why they are ruled out by their subtype.
bool Attr67UI::_adatto(const ItemRecord& item) {
    constexpr const char* TYPES[] = {"ITEM_WEAPON", "ITEM_ARMOR", "ITEM_COSTUME", "ITEM_NEW_RINGS"};
    const ItemProtoEntry kind = item_kind(item.vnum);
    const auto bonuses = std::ranges::count_if(item.attrs, [](const ItemBonus& bonus) { return bonus.type != 0; });
    const bool is_pendant = kind.type == "ITEM_ARMOR" && kind.subtype == "ARMOR_PENDANT";
    return std::ranges::count(TYPES, kind.type) > 0 && !is_pendant && (bonuses == 5 || bonuses == 6);
}

// ---- What it is made of ----

Attr67UI::Attr67UI() : DraggableWindow({.name = "Attr67UI", .place = centred, .visible = false}) {
    auto& whole = add(board{.title = interfaccia("ATTR_67_ADD_TITLE"), .close = {this, &Attr67UI::hide_window}});
    whole.add(column{.gap = 8}(
        row{.gap = 8}(item_part(), material_part()),
        _total = label{.color = GOLD, .align = Align::centre},
        row{.gap = 8}(
            button{
                .min_size = {30, 30},
                .tooltip = help_text(),
                .text = "?",
                .pressed = {this, [this] { tell(*this, help_text()); }},
            },
            button{
                .min_size = {0, 30},
                .share = 1,
                .text = interfaccia("ATTR_67_ADD"),
                .pressed = {this, &Attr67UI::click_attr_add},
            }
        )
    ));
}

void Attr67UI::receive(int, const CarriedItem& item) {
    // The cell that it was dropped on doesn't matter: use_from_bag decides by the item whether it
    // is the one to improve or a support.
    if (item.from.place == ItemPlace::bag) use_from_bag(item.from.number);
}

std::unique_ptr<Control> Attr67UI::item_part() {
    return panel{.pointer = Pointer::ignore}(column{.min_size = {130, 0}, .gap = 10}(
        label{.text = interfaccia("ATTR_67_REGIST_SLOT_TITLE"), .color = GOLD, .align = Align::centre, .wrap = true},
        _item_cell =
            item_grid{
                .place = pinned({0.5f, 0}),
                .places = std::vector<Rect>{{{}, {SIDE, 3 * SIDE}}},  // tall items show whole
                .pressed = {this, &Attr67UI::press_item},
                .received = {this, &Attr67UI::receive},
            }
    ));
}

std::unique_ptr<Control> Attr67UI::material_part() {
    const auto title = [](const char* key) {
        return label{.text = interfaccia(key), .color = GOLD, .align = Align::centre, .wrap = true};
    };
    // counted sets _support_cell, so both calls have to come before the handlers are connected
    // below. The material cell gets no such handlers, as its content follows from the item.
    auto materials = counted(_material_cell, _material_count, &Attr67UI::click_material);
    auto supports = counted(_support_cell, _support_count, &Attr67UI::click_support);
    _support_cell->pressed.connect(this, &Attr67UI::press_support);
    _support_cell->received.connect(this, &Attr67UI::receive);
    return panel{.share = 1, .pointer = Pointer::ignore}(column{.min_size = {190, 0}, .gap = 8}(
        title("ATTR_67_MATERIAL_SLOT_TITLE"),
        std::move(materials),
        title("ATTR_67_SUPPORT_SLOT_TITLE"),
        std::move(supports)
    ));
}

std::unique_ptr<Control> Attr67UI::counted(Ref<ItemGrid>& cell, Ref<Label>& count, void (Attr67UI::*change)(bool)) {
    const auto step = [&](const char* sign, bool up) {
        // The direction is bound to the button, so one method serves both plus and minus.
        return button{.min_size = {28, 28}, .text = sign, .pressed = {this, change, up}};
    };
    return row{.place = centred, .gap = 8}(
        cell = item_grid{.side = SIDE + 4, .pressed = {this, [](int) {}}},
        step("-", false),
        count = label{.min_size = {26, 0}, .text = "0", .align = Align::centre},
        step("+", true)
    );
}

void Attr67UI::follow(PlayerItems& items) {
    _items = &items;
    // What was chosen may leave its cell, or become something else.
    items.changed.connect(this, [this](ItemCell cell) {
        // The support is read from the bag anew in _calcola, so the chance drops if it has gone.
        // The choice itself stays as it is until click_attr_add checks it.
        if (visible && cell.place == ItemPlace::bag) _calcola();
    });
    clear();
}

// ---- While it is open ----

void Attr67UI::open() {
    // A second call while the window is open keeps what was chosen, and the place from which the
    // distance is measured.
    if (visible) return;
    _opened_at = place_of_player();
    clear();
    place = centred;
    show_window();
}

void Attr67UI::hide_window() {
    // Without this test a second call would emit closed again.
    if (!visible) return;
    DraggableWindow::hide_window();
    clear();
    closed.emit();
}

void Attr67UI::update(double) {
    constexpr float RANGE_MAX = 5;  // on either axis
    const std::optional<Vec2> at = visible ? place_of_player() : std::nullopt;
    // If either place is unknown there is nothing to compare, and the window stays open.
    if (!at || !_opened_at) return;
    const Vec2 way = glm::abs(*at - *_opened_at);
    // The larger of the two distances decides: 4 on both axes is still near enough, and so is
    // exactly 5, while 5.1 on one axis closes the window.
    if (std::max(way.x, way.y) > RANGE_MAX) hide_window();
}

// ---- What the player chooses ----

void Attr67UI::press_item(int) {
    // A press on a filled cell takes the item out, and the support with it; a press on an empty
    // one asks for an item.
    if (_item.cell >= 0) return clear();
    const std::string title = interfaccia("ATTR_67_REGIST_SLOT_TITLE");
    choose_item(
        *this,
        title,
        *_items,
        ItemPlace::bag,
        [this](int cell) { _metti_oggetto(cell); },
        _adatto
    );
}

void Attr67UI::_metti_oggetto(int cella) {
    const ItemRecord* item = _items->at({ItemPlace::bag, cella});
    if (!item) return;
    _item = {cella, item->vnum};
    // The material follows from the level of the item and isn't looked for in the bag. If its vnum
    // is 0, the cell stays empty.
    const ItemRecord material = {.vnum = get_material_vnum(TestiGioco::livello_oggetto(item->vnum))};
    // A new item starts again with one material, while a support chosen earlier stays.
    _materials = 1;
    _item_cell->show(0, item);
    _material_cell->show(0, material.vnum ? &material : nullptr);
    _calcola();
    constexpr auto TOLD = "[SistemiExtra] bonus 6-7: oggetto cella %d vnum %d, materiale %d";
    log_line(TOLD, cella, item->vnum, material.vnum);
}

void Attr67UI::press_support(int) {
    if (_support.cell >= 0) clear_support();
    else if (_item.cell >= 0)
        choose_item(
            *this,
            interfaccia("ATTR_67_SUPPORT_SLOT_TITLE"),
            *_items,
            ItemPlace::bag,
            [this](int cell) { take_support(cell); },
            helps
        );
    // clear_support doesn't reckon anew, so the chance would go on counting the support that was
    // just removed.
    _calcola();
}

void Attr67UI::take_support(int cell) {
    const ItemRecord* item = _items->at({ItemPlace::bag, cell});
    // The item is tested here too, so that a support never stands without one; clear keeps to this
    // by dropping both.
    if (!item || _item.cell < 0) return;
    _support = {cell, item->vnum};
    _supports = 1;
    // The record that is shown carries just the vnum, not the stack from the bag; how many are to
    // be used stands in the label beside it.
    const ItemRecord one = {.vnum = item->vnum};
    _support_cell->show(0, &one);
    _calcola();
}

bool Attr67UI::use_from_bag(int cell) {
    const ItemRecord* item = _items->at({ItemPlace::bag, cell});
    if (!item) return false;
    // An item that can be improved comes first, and replaces the one chosen before. A support is
    // taken only once there is an item; whatever else it is, false says that the click wasn't
    // used.
    if (_adatto(*item)) _metti_oggetto(cell);
    else if (_item.cell >= 0 && helps(*item)) take_support(cell);
    else return false;
    return true;
}

void Attr67UI::clear_support() {
    _support = {};
    _supports = 0;
    _support_cell->show(0, nullptr);
}

void Attr67UI::clear() {
    _item = {};
    _materials = 0;
    _item_cell->show(0, nullptr);
    _material_cell->show(0, nullptr);
    clear_support();
    _calcola();
}

void Attr67UI::click_material(bool su) {
    if (_item.cell < 0) return;
    // The count stays at 1 or more for as long as there is an item; only clear brings it back to
    // 0.
    _materials = std::clamp(_materials + (su ? 1 : -1), 1, MATERIAL_MAX_COUNT);
    _calcola();
}

void Attr67UI::click_support(bool su) {
    if (_support.cell < 0) return;
    _supports = std::clamp(_supports + (su ? 1 : -1), 1, SUPPORT_MAX_COUNT);
    _calcola();
}

void Attr67UI::_calcola() {
    // The percentage comes from what lies in the cell now, not from the vnum that was remembered.
    // Two supports that help by 10 each would add 20 to the share of the materials.
    const int help = _support.cell >= 0 ? percent_of_support(_items->vnum_at({ItemPlace::bag, _support.cell})) : 0;
    const double percent = _materials * PERCENT_OF_MATERIAL + _supports * help;
    _material_count->text = std::to_string(_materials);
    _support_count->text = std::to_string(_supports);
    _total->text = formatta("ATTR_6TH_7TH_TOTAL_SUCCESS_PERCENT", percent);
}

std::string Attr67UI::descrivi() const {
    const ItemRecord* material = _material_cell->at(0);
    return fill_text("materiale %d x%d, %s", material ? material->vnum : 0, _materials, *_total->text);
}

// The server takes whatever lies in those cells, so it has to be what he sees here.
void Attr67UI::click_attr_add() {
    const auto still_there = [this](const Chosen& chosen) {
        // An empty choice passes, since a support isn't required. Otherwise the cell must still
        // hold the same vnum; the size of the stack isn't compared.
        return chosen.cell < 0 || _items->vnum_at({ItemPlace::bag, chosen.cell}) == chosen.vnum;
    };
    if (_item.cell < 0) return;
    if (!still_there(_item)) return clear();
    // Nothing is sent in this case: the player sees the lower chance first and has to press again.
    if (!still_there(_support)) {
        clear_support();
        return _calcola();  // he may want it all the same, or not
    }
    // Without a support its count is 0 and its cell negative. The cell of the support goes before
    // that of the item.
    add_wanted.emit(_materials, _supports, _support.cell, _item.cell);
}
