/*
 * Shows a list of entries above the windows, and a button-like control that lets one choose from
 * such a list. Each opening builds the rows anew from `entries`, finds a place for them on the
 * screen and makes the layer visible. A chosen row closes the menu and then emits its id; the
 * drop-down listens to that, keeps the id as `chosen` and emits its own signal.
 */
#include "engine/ui/popups.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/core/find.h"
#include "engine/ui/boxes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/containers.h"
#include "engine/ui/scrolling.h"

namespace {

constexpr int MENU_LAYER = 120;  // above all windows

// Takes every press, so that one beside the menu does nothing but close it.
class Backdrop : public Control {
public:
    explicit Backdrop(PopupMenu& menu) : _menu(menu) {}

private:
    // Returns true for other events too, so moving or turning the wheel beside the menu isn't
    // passed on.
    bool pointer_input(const PointerEvent& event) override {
        if (event.kind == PointerEvent::press) _menu.close();
        return true;
    }
    PopupMenu& _menu;
};

}  // namespace

// ---- Menu ----

PopupMenu::PopupMenu(std::string menu_name) : Layer(MENU_LAYER, std::move(menu_name)) {
    visible = false;
    add<Backdrop>(*this);
}

// `place` is in units of the screen. The list is at least as wide as it, and hangs below it where
// there is room.
void PopupMenu::open_beside(Rect place) {
    if (_list) _list->free();
    BoxStyle style = theme.panel;
    style.padding = 4;
    auto& list = add(panel{.min_size = {place.size.x, 0}, .style = style});
    auto made = column{.gap = row_gap}();
    Column& rows = *made;
    for (const MenuEntry& entry : entries) {
        if (entry.separator) {
            rows.add(margin{.sides = {4, 3}}(separator{}));
            continue;
        }
        rows.add(button{
            .text = entry.text,
            .font_size = font_size,
            .align = Align::left,
            .style = theme.menu_entry,
            .disabled = entry.disabled,
            .pressed = {this, &PopupMenu::choose, entry.id},
        });
    }
    const Vec2 room = screen.size - style.padding.both();
    // Rows higher than the screen go into a scrolling box: at a height of 600 with padding of 4 on
    // both sides, anything above 592. The extra width is for the scroll bar. `rows` stays valid,
    // as only the ownership moves.
    if (rows.wanted_size().y <= room.y) list.add(std::move(made));
    else list.add(scroll{.min_size = {rows.wanted_size().x + theme.scroll_bar.width * 2, room.y}}(std::move(made)));
    const Vec2 size = list.wanted_size();
    Vec2 corner = {place.position.x, place.end().y};
    // Without room below, the list goes above: for a place from 560 to 580 on a screen of 600, a
    // list 200 high begins at 360. The outer `max` comes last, so a list that is too large keeps
    // its upper left corner in view.
    if (corner.y + size.y > screen.size.y) corner.y = place.position.y - size.y;
    list.place = top_left(glm::max(Vec2(), glm::min(corner, screen.size - size)));
    _list = &list;
    visible = true;
}

// Emits last, so a listener that opens the menu again doesn't find it closed afterwards.
void PopupMenu::choose(int id) {
    close();
    pressed.emit(id);
}

bool PopupMenu::raw_key(const KeyEvent& event) {
    if (!event.pressed || !event.is("ui_cancel") || !visible_in_tree()) return false;
    close();
    return true;
}

// It goes with its window, and doesn't come back with it.
void PopupMenu::update(double) {
    if (visible && !visible_in_tree()) close();
}

// ---- Drop-down ----

constexpr float ARROW_ROOM = 16;

DropDown::DropDown(drop_down options) : Live(std::move(options)) { _menu.pressed.connect(this, &DropDown::choose); }

// An id that no entry has shows as empty text.
std::string DropDown::text() const {
    const MenuEntry* found = find_in(*entries, int(chosen), &MenuEntry::id);
    return found ? found->text : "";
}

// Set before the signal, so listeners already read the new choice.
void DropDown::choose(int id) {
    chosen = id;
    changed.emit(id);
}

void DropDown::open() {
    if (disabled) return;
    _menu.entries = entries;
    _menu.font_size = list_font_size;
    // The control's size is in its own units: 100 wide at a scale of 1.5 asks for a list of 150.
    _menu.open_beside({on_screen(), size() * to_screen().scale()});
}

// Wide enough for each of them.
Vec2 DropDown::content_size() const {
    // Begins with a letter, so a control without entries still has the height of a line.
    Vec2 largest = Text({{.text = "A"}}, {.size = font_size}).natural_size();
    for (const MenuEntry& entry : *entries)
        largest = glm::max(largest, Text({{.text = entry.text}}, {.size = font_size}).natural_size());
    return largest + theme.button.normal.box.padding.both() + Vec2(ARROW_ROOM, 0);
}

void DropDown::draw(const Canvas& canvas) const {
    const ButtonStyle& style = theme.button;
    const bool lit = screen.hovered == this;
    // The order decides: disabled comes before open, and open before hovered, since the pointer
    // may still be over it.
    const ButtonStyle::Look& look = disabled        ? style.disabled
                                    : _menu.visible ? style.pressed
                                    : lit           ? style.hover
                                                    : style.normal;
    const Sides& padding = look.box.padding;
    canvas.box({{}, size()}, look.box);
    if (screen.focus == this) canvas.box({{}, size()}, style.focus);
    _shaped.set({{.text = text()}}, {.size = font_size});
    _shaped.fit({.width = size().x - padding.both().x - ARROW_ROOM, .ellipsis = true, .most_lines = 1});
    canvas.text({padding.left, (size().y - _shaped.size().y) / 2}, _shaped, {.color = look.text});

    // The arrow points down, its tip 3 below the middle and its base 3 above.
    const Vec2 tip = {size().x - padding.right - 3, size().y / 2 + 3};
    const Vec2 arrow[] = {tip, tip + Vec2(-5, -6), tip + Vec2(5, -6)};
    canvas.polygon(arrow, look.text);
}

bool DropDown::pointer_input(const PointerEvent& event) {
    const bool opens = event.kind == PointerEvent::press && event.button == 1;
    if (opens) open();
    return opens;
}

bool DropDown::key_input(const KeyEvent& event) {
    const bool opens = event.key == Key::enter || event.key == Key::space;
    if (opens && event.pressed && !event.repeated) open();
    // Releases and repeats are taken as well, though only the first press opens.
    return opens;
}
