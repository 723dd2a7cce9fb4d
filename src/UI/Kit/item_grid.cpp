/*
 * Keeps items by cell number and shows the page of them that begins at `first`; geometry counts
 * from 0 on that page, so `first` is added or taken off between the two. Items come from a
 * followed table or from show(). A press turns into a click, a drag or a long rest, and is then
 * used up. What is put down or dropped goes through put_down(), which only tells what is wanted;
 * the cells change when the table reports them. What is in hand belongs to the table, so grids
 * that follow the same one share it.
 */
#include "src/UI/Kit/item_grid.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/ui/boxes.h"
#include "engine/ui/canvas.h"
#include "src/Services/audio_manager.h"
#include "src/Services/items.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr int LEFT = 1;
constexpr Color IN_HAND = {1.6f, 1.5f, 0.6f}, AWAY = {1, 1, 1, 0.35f};

}  // namespace

// Takes the first of the two pictures that loads, and the theme's slot when neither does. Hovering
// keeps the picture and brightens it with tints above 1.
ButtonStyle item_cell_style() {
    for (const std::string file : {"public/parameter_slot_05.png", "belt_inventory/slot_normal.png"})
        if (const Picture picture = ClassicStyle::_carica_texture_ui("Assets/Textures/UI/" + file)) {
            const BoxStyle cell = {.picture = picture, .kept = 2};
            BoxStyle lit = cell;
            lit.tint = {1.5f, 1.4f, 1.2f};
            return {.normal = {cell}, .hover = {lit}};
        }
    return theme.slot;
}

bool one_click_moves() { return is_touch_ui() || tree().input.held(Key::ctrl); }

ItemGrid::ItemGrid(item_grid options) : Live(std::move(options)) {}

// ---- What lies in it ----

void ItemGrid::follow(PlayerItems& items, ItemPlace place) {
    const auto show_one = [this](ItemCell cell) {
        if (cell.place == _place) show(cell.number, _table->at(cell));
    };
    // Connected once: show_one reads _place and _table when it is called, so following another
    // place needs no second connection, which would show each change twice.
    if (!_table) items.changed.connect(this, show_one);
    _table = &items;
    _place = place;
    _items.clear();
    looks_changed(*this);
    for (const ItemCell cell : items.filled(place)) show_one(cell);
}

void ItemGrid::show(int cell, const ItemRecord* item) {
    looks_changed(*this);
    if (!item) {
        _items.erase(cell);
        return;
    }
    const std::string count = item->count > 1 ? std::to_string(item->count) : "";
    _items[cell] = {*item, item_icon(item->vnum), Text({{.text = count}}, {.size = 13})};
}

const ItemRecord* ItemGrid::at(int cell) const {
    const auto* found = find_in(_items, cell);
    return found ? &found->item : nullptr;
}

void ItemGrid::mark(int cell, const CellMark& mark) {
    if (mark == CellMark()) _marks.erase(cell);
    else _marks[cell] = mark;
    looks_changed(*this);
}

// ---- Where ----

Rect ItemGrid::area(int shown_as, int height) const {
    if (!places->empty()) return (*places)[size_t(shown_as)];
    const float step = side + gap;
    // The last gap is taken off again: with side 40 and gap 2, an item 3 cells tall is 3 * 42 - 2
    // = 124 high.
    return {Vec2(shown_as % columns, shown_as / columns) * step, {side, float(height) * step - gap}};
}

Vec2 ItemGrid::content_size() const {
    Vec2 reach;
    for (int i = 0; i < cells(); ++i) reach = glm::max(reach, area(i).end());
    return reach;
}

int ItemGrid::height(int shown_as) const {
    const ItemRecord* item = at(first + shown_as);
    if (!item || !places->empty()) return 1;
    // Cut off at the last row: with 9 rows of 5, cell 40 of the page is in row 8, so an item 3
    // tall counts as 1 there.
    return std::min(item_height(item->vnum), rows - shown_as / columns);
}

int ItemGrid::owner(int shown_as) const {
    // Goes up the column until an item reaches down this far. With 5 columns and an item 3 tall in
    // cell 2, cell 12 asks 7 at distance 1, then 2 at distance 2, and 3 > 2 makes 2 the owner.
    for (int above = shown_as - columns, rows_down = 1; above >= 0; above -= columns, ++rows_down)
        if (height(above) > rows_down) return above;
    return shown_as;
}

int ItemGrid::under(Vec2 own_point) const {
    for (int i = 0; i < cells(); ++i) {
        Rect cell = area(i);
        // The gap to the right and below counts as the cell's, so the pointer finds no holes
        // between cells.
        if (places->empty()) cell.size += gap;
        if (cell.contains(own_point)) return first + owner(i);
    }
    return -1;
}

// ---- What the player does ----

bool ItemGrid::pointer_input(const PointerEvent& event) {
    constexpr float MOUSE_TREMBLES = 6, FINGER_TREMBLES = 14;
    if (event.kind == PointerEvent::wheel) return false;
    const int cell = under(event.position);
    if (event.kind == PointerEvent::press) {
        if (event.button != LEFT && at(cell)) pressed_otherwise.emit(cell, event.button);
        if (event.button == LEFT && cell >= 0) _press = {cell, event.position, event.by_touch || is_touch_ui()};
    } else if (event.kind == PointerEvent::motion && _press) {
        const float way = glm::distance(event.position, _press->at);
        const bool leaves = way > (_press->finger ? FINGER_TREMBLES : MOUSE_TREMBLES);
        // The exchange uses up the press, so letting go after a drag is no click. Without a table
        // nothing is dragged and the press stays.
        if (leaves && _table && at(_press->cell)) drag(*std::exchange(_press, std::nullopt));
    } else if (event.kind == PointerEvent::release && event.button == LEFT) {
        const auto press = std::exchange(_press, std::nullopt);
        // The cells a tall item covers give the same number, so the pointer may slip from one to
        // another and still click.
        if (press && press->cell == cell) click(cell);
    }
    return true;
}

void ItemGrid::click(int cell) {
    // Comes before `pressed`, so a listener there isn't told of the click that puts an item down.
    // The hand is empty afterwards even if put_down() finds that the item doesn't fit.
    if (_table && _table->in_hand) return put_down(*std::exchange(_table->in_hand, std::nullopt), cell);
    if (pressed.is_heard()) return pressed.emit(cell);
    if (_table) return pick_up(cell);
    auto* tooltips = service<TooltipManager>();
    const ItemRecord* item = at(cell);
    if (item && tooltips && is_touch_ui()) tooltips->show_tapped_item(*item);
}

void ItemGrid::pick_up(int cell) {
    const ItemRecord* item = at(cell);
    if (!_table || !item) return;
    if (item->count > 1 && tree().input.held(Key::shift)) return pick_up_part(cell);
    if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/pick.wav", "prendi_oggetto");
    _table->in_hand = {{_place, cell}, item->count};
}

void ItemGrid::pick_up_part(int cell) {
    const ItemRecord* item = at(cell);
    if (!_table || !item) return;
    const auto take = [this, cell](i64 count) { _table->in_hand = {{_place, cell}, int(count)}; };
    if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/pick.wav", "prendi_oggetto");
    ask_amount(*this, item_name(*item), {.first = item->count / 2, .most = item->count}, take);
}

void ItemGrid::put_back() {
    if (_ghost) screen.dragged = nullptr;
    // Grids of other places share this hand, so it is emptied only of what came from here.
    if (_table && _table->in_hand && _table->in_hand->from.place == _place) _table->in_hand.reset();
}

void ItemGrid::drag(const Press& press) {
    constexpr float BESIDE_FINGER = 1.2f;  // so much larger, it can be seen
    const ItemRecord& item = *at(press.cell);
    const CarriedItem carried = {{_place, press.cell}, item.count};
    const auto let_go = [this, carried](Vec2 point, const Control* there) {
        if (!there) _table->given_to_world.emit(carried, point);
    };
    const int shown_as = press.cell - first;
    auto ghost = picture_box{
        .min_size = area(shown_as, height(shown_as)).size * to_screen().scale() * (press.finger ? BESIDE_FINGER : 1),
        .tint = {1, 1, 1, 0.85f},
        .picture = item_icon(item.vnum),
        .fit = Fit::keep,
    }();
    _dragged = press.cell;
    _ghost = *ghost;
    _table->in_hand.reset();
    if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/pick.wav", "prendi_oggetto");
    start_drag(carried, std::move(ghost), {this, let_go});
}

bool ItemGrid::drop(const std::any& thing, Vec2 own_point) {
    const auto* item = std::any_cast<CarriedItem>(&thing);
    if (!item || !(_table || received.is_heard())) return false;
    if (const int cell = under(own_point); cell >= 0) put_down(*item, cell);
    return true;
}

// Whether something lies in its way there is for the server to say.
void ItemGrid::put_down(const CarriedItem& item, int cell) {
    if (received.is_heard()) return received.emit(cell, item);
    const int vnum = _table->vnum_at(item.from);
    // Row of the cell plus height of the item: with 9 rows, one 3 tall fits in row 6 (9) but not
    // in row 7 (10). Cells with places of their own have no rows to check.
    const bool fits = !places->empty() || (cell - first) / columns + item_height(vnum) <= rows;
    const ItemCell to = {_place, cell};
    if (vnum > 0 && to != item.from && fits) _table->move_wanted.emit(item, to);
}

void ItemGrid::update(double delta) {
    constexpr double LONG = 0.5;
    const bool was_shown = std::exchange(_shown, visible_in_tree());
    // Only in the frame in which it disappears: a grid that did so as long as it is hidden would
    // empty the hand of what another grid of the same place had put there.
    if (was_shown && !_shown) put_back();  // nobody would see any more what he has in hand
    // The time is added up in the last condition, so it counts only while a finger presses an
    // item. Using up the press keeps the release from clicking as well.
    if (_press && _press->finger && at(_press->cell) && (_press->rested += delta) >= LONG) {
        const int cell = std::exchange(_press, std::nullopt)->cell;
        if (pressed_otherwise.is_heard()) pressed_otherwise.emit(cell, FINGER_RESTS);
        else if (at(cell)->count > 1) pick_up_part(cell);
    }

    const int hovered = screen.hovered == this ? under(to_screen().undone(tree().input.pointer_position())) : -1;
    const int dragged = _ghost ? _dragged : -1;
    const auto in_hand = _table ? _table->in_hand : std::nullopt;
    // The hand can change through another grid of the table, so it is compared each frame with
    // what was last drawn.
    if (std::tie(hovered, dragged, in_hand) != std::tie(_hovered, _dragged, _in_hand)) looks_changed(*this);
    _hovered = hovered, _dragged = dragged, _in_hand = in_hand;
}

// ---- How it looks ----

Color ItemGrid::tint(int cell) const {
    if (cell == _dragged) return AWAY;
    if (_in_hand && _in_hand->from == ItemCell{_place, cell}) return IN_HAND;
    return value_in(_marks, cell).tint;
}

void ItemGrid::draw(const Canvas& canvas) const {
    // All boxes come before the items, or the lower cells would be painted over a tall item's
    // picture. Covered cells take the tint and hover of their owner, so the item lights up as a
    // whole.
    for (int i = 0; i < cells(); ++i) {
        const int cell = first + owner(i);
        canvas.tinted(tint(cell)).box(area(i), (cell == _hovered ? style->hover : style->normal).box);
    }
    const auto middle = [&](Rect place, const std::string& text) {
        const Text shaped({{.text = text}}, {.size = 13});
        canvas.text(place.position + (place.size - shaped.natural_size()) / 2.0f, shaped, {.color = theme.text});
    };
    for (int i = 0; i < cells(); ++i) {
        const int cell = first + i;
        const Rect place = area(i, height(i));
        const auto* item = find_in(_items, cell);
        const CellMark* mark = find_in(_marks, cell);
        if (!item) {
            if (mark && owner(i) == i) middle(place, mark->text);
            continue;
        }
        const auto& [record, icon, count] = *item;
        const Color shown = tint(cell);
        // An item without a picture gets the replacement text only when it is single; a stack
        // already shows its number.
        if (icon) canvas.picture(place, icon, {.fit = Fit::keep, .tint = shown});
        else if (record.count == 1) middle(place, without_picture);
        const Vec2 corner = place.end() - count.natural_size() - Vec2(3, 0);
        canvas.text(corner, count, {.color = {1, 1, 1, shown.a}, .outline = 4, .outline_color = {0, 0, 0, shown.a}});
    }
}
