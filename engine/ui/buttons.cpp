/*
 * Turns pointer and key input into presses, and measures, lays out and draws the mark, icon and
 * text of a button. Both kinds of input end in press(), which changes `down` and then tells the
 * listeners; down_was_set() keeps the `down` that a group shares in step with it. Measuring and
 * drawing both rest on shaped() and parts_size(), so a button asks for the room that its parts
 * then fill. Tabs make a row of such buttons from their titles, take their other children for
 * pages, and let arrange() show the one whose place equals `chosen`.
 */
#include "engine/ui/buttons.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/data/image.h"
#include "engine/ui/canvas.h"
#include "engine/ui/containers.h"

namespace {

constexpr float GAP = 6;  // between mark, icon and text

Rect in_middle_of_height(Vec2 corner, Vec2 size, float height) {
    return {{corner.x, corner.y + (height - size.y) / 2}, size};
}

}  // namespace

// ---- What it does ----

Button::Button(button options) : Live(std::move(options)) {
    // A button made already down enters itself in the group, so that the next one to go down can
    // let it go.
    if (group && down) group->down = this;
}

void down_was_set(Control& control) {
    auto& button = static_cast<Button&>(control);
    looks_changed(button);
    if (!button.group) return;
    // A reference into the group itself: the new button has to stand there before the old one is
    // let go. Letting that one go comes back into this function, which would empty the group if it
    // still found the old button in it.
    Ref<Button>& one = button.group->down;
    if (!button.down) {
        if (one == &button) one = nullptr;
    } else if (const Ref<Button> before = std::exchange(one, &button)) {
        before->down = false;
    }
}

void Button::press() {
    if (disabled) return;
    if (toggles()) {
        // Remembered first, because changing `down` also changes the group.
        const Ref<Button> before = group ? group->down : nullptr;
        // The button that is down in a group stays so, unless the group may be empty. `toggled` is
        // then silent, but `pressed` is still emitted.
        const bool stays = before == this && !group->may_be_empty;
        if (!stays) {
            down = !down;
            // By now both buttons have their new state, so a listener sees one of them down. The
            // old one is heard first, then the new one.
            if (before && before != this) before->toggled.emit(false);
            toggled.emit(down);
        }
    }
    pressed.emit();
}

bool Button::pointer_input(const PointerEvent& event) {
    constexpr float PULL = 8;  // a press may tremble so much
    pointed.emit(event);
    if (event.kind == PointerEvent::wheel) return false;
    if (event.kind == PointerEvent::motion) {
        // Measured from where the press began: from {10, 10} to {16, 18} is 10, more than PULL,
        // and so a pull; to {14, 13} is 5 and still part of a press.
        if (screen.held != this || !_pressed_at || disabled || glm::distance(*_pressed_at, event.position) <= PULL)
            return false;
        // Forgetting the press keeps the release from pressing the button after a drag. If nobody
        // hears `pulled`, the press goes on, and a release inside still counts.
        if (pulled.is_heard()) _pressed_at.reset(), pulled.emit();
        return true;
    }
    if (event.button != 1) return pointed.is_heard();
    if (event.kind == PointerEvent::press) _pressed_at = event.position;
    else if (std::exchange(_pressed_at, std::nullopt) && contains(event.position)) press();
    return true;
}

bool Button::key_input(const KeyEvent& event) {
    const bool presses = event.key == Key::enter || event.key == Key::keypad_enter || event.key == Key::space;
    // Repeats and releases of these keys are taken too, but press nothing, so a key held down
    // presses once.
    if (presses && event.pressed && !event.repeated) press();
    return presses;
}

bool Button::takes(Vec2 own_point) const {
    // Asked before the image is read, so that the pixel is looked for within it.
    if (!contains(own_point) || !shape) return contains(own_point);
    constexpr float VISIBLE = 0.1f;
    // On a button of 100 by 50 with a shape of 200 by 100, the point {25, 10} asks for the pixel
    // {50, 20}.
    const Vec2 pixel = own_point / size() * Vec2(shape->width, shape->height);
    return shape->color(int(pixel.x), int(pixel.y)).a > VISIBLE;
}

// ---- How it looks ----

const ButtonStyle::Look& Button::look() const {
    const bool under_pointer = screen.hovered == this;
    // The order decides: disabled goes before everything, and a press under the pointer before
    // `down`. A held button which the pointer has left looks as it did before, and while something
    // is held no other button shows its hover look.
    if (disabled) return style->disabled;
    if (under_pointer && screen.held == this) return style->pressed;
    if (down) return under_pointer && style->hover_pressed ? *style->hover_pressed : style->pressed;
    return under_pointer && !screen.held ? style->hover : style->normal;
}

const Text& Button::shaped() const {
    // Set anew from the options at each call. draw() uses _shaped directly, and can do so because
    // parts() has come through here first.
    _shaped.set({{.text = text}}, {.family = font, .size = font_size, .bold = bold});
    return _shaped;
}

Vec2 Button::mark_size() const {
    const MarkStyle& mark = style->mark;
    if (mark.kind == MarkStyle::none) return {};
    if (mark.picture_on) return mark.picture_on.size();
    constexpr float KNOB_WAY = 1.8f;
    // A knob needs room to slide: a size of 20 gives 36 by 20.
    return {mark.kind == MarkStyle::knob ? std::round(mark.size * KNOB_WAY) : mark.size, mark.size};
}

Vec2 Button::shown_icon_size() const { return *icon ? icon_size == Vec2() ? icon->size() : *icon_size : Vec2(); }

Vec2 Button::parts_size(Vec2 text_size) const {
    // Text of 50 by 16, an icon of 20 by 20 beside it and a mark of 18 by 18 make 50 + 26 + 24 =
    // 100 by 20. Empty parts add no gap either.
    Vec2 total = text->empty() ? Vec2() : text_size;
    const auto beside = [&total](Vec2 part) {
        if (part == Vec2()) return;
        total = {total.x + part.x + (total.x > 0 ? GAP : 0), std::max(total.y, part.y)};
    };
    const Vec2 picture = shown_icon_size();
    if (icon_side == IconSide::above) total = {std::max(total.x, picture.x), total.y + picture.y};
    else beside(picture);
    beside(mark_size());
    return total;
}

// Room for its text and icon, and for what others have put into it. Never smaller than the picture it is made of; one
// in nine pieces has no size of its own.
Vec2 Button::content_size() const {
    const BoxStyle& box = style->normal.box;
    const Vec2 text_size = shaped().natural_size();
    // Such a text asks for its height, but for no width.
    const bool takes_what_it_gets = ellipsis || clipping != Clipping::none;
    const Vec2 parts = parts_size({takes_what_it_gets ? 0 : text_size.x, text_size.y});
    // A picture with kept sides still sets the least size while there is no text, icon or mark.
    const bool as_picture = box.picture && (parts == Vec2() || box.kept == Sides());
    const Vec2 needed = glm::max(parts + box.padding.both(), Control::content_size());
    return as_picture ? glm::max(needed, box.picture.size()) : needed;
}

Button::Parts Button::parts(Rect inside) const {
    const Vec2 text_size = shaped().natural_size(), total = parts_size(text_size);
    // Zero when the parts are wider than the room; they then begin at the left, whatever `align`
    // says.
    const float free = std::max(0.0f, inside.size.x - total.x);
    const bool from_left = align == Align::left || (align == Align::centre && mark_size() != Vec2());  // ticks line up
    const float before = from_left ? 0 : align == Align::centre ? free / 2 : free;
    Vec2 corner = inside.position + Vec2(before, 0);
    float width = inside.size.x - before;
    Parts found;
    // Puts a part at the left of what remains and takes its width and a gap from it, so the order
    // of these calls is the order on the button.
    const auto place = [&](Rect& part, Vec2 size) {
        if (size == Vec2()) return;
        part = in_middle_of_height(corner, size, inside.size.y);
        corner.x += size.x + GAP, width -= size.x + GAP;
    };
    place(found.mark, mark_size());
    const Vec2 picture = glm::min(shown_icon_size(), inside.size);
    if (icon_side == IconSide::above) {
        // Icon and text are centred as one block, without a gap, and `align` doesn't move them.
        const float top = (inside.size.y - total.y) / 2;
        found.icon = {{inside.position.x + (inside.size.x - picture.x) / 2, inside.position.y + top}, picture};
        const float shown_width = std::min(text_size.x, inside.size.x);
        found.text = {{inside.position.x + (inside.size.x - shown_width) / 2, found.icon.end().y}, text_size};
        return found;
    }
    if (icon_side == IconSide::left) place(found.icon, picture);
    // Set aside before the text is placed, so that the text gives way and not the icon. In a width
    // of 100, a text of 120 with an icon of 20 gets 74, and the icon stands from 80 to 100.
    const float picture_room = icon_side == IconSide::right && picture.x > 0 ? picture.x + GAP : 0;
    place(found.text, {std::max(0.0f, std::min(text_size.x, width - picture_room)), text_size.y});
    if (icon_side == IconSide::right) place(found.icon, picture);
    return found;
}

void Button::draw(const Canvas& canvas) const {
    const ButtonStyle::Look& now = look();
    const Rect all = {{}, size()};
    const Sides& padding = now.box.padding;
    canvas.box(all, now.box);
    if (screen.focus == this) canvas.box(all, style->focus);
    const Parts places = parts({padding.corner(), size() - padding.both()});
    if (style->mark.kind != MarkStyle::none) draw_mark(canvas, places.mark);
    // Fades along with the text, for instance in a disabled look with pale text.
    if (*icon) canvas.picture(places.icon, icon, {.fit = Fit::keep, .tint = {1, 1, 1, now.text.a}});
    if (text->empty()) return;
    constexpr float ROUNDING = 0.01f;
    // A hair wider than measured, or rounding could shorten a text that just fits.
    _shaped.fit({.width = places.text.size.x + ROUNDING, .ellipsis = true, .align = align});
    canvas.text(places.text.position, _shaped, {.color = now.text, .outline = outline});
}

void Button::draw_mark(const Canvas& canvas, Rect place) const {
    const MarkStyle& mark = style->mark;
    const Canvas shown = disabled ? canvas.tinted({1, 1, 1, 0.4f}) : canvas;
    if (mark.picture_on) {
        // Both pictures get the place measured for `picture_on`. Without a `picture_off` nothing
        // is drawn while the button is up.
        const Picture& picture = down ? mark.picture_on : mark.picture_off;
        if (picture) shown.picture(place, picture);
        return;
    }
    BoxStyle box = down ? mark.on : mark.off;
    if (screen.hovered == this && !disabled) box.tint = {1.3f, 1.3f, 1.3f, 1};
    shown.box(place, box);
    // The tick is drawn on a grid 18 high, whatever the size of the mark.
    const float unit = place.size.y / 18;
    if (mark.kind == MarkStyle::knob) {
        const float radius = place.size.y / 2;
        // In a place of 36 by 20 the knob's middle is at 26 when down and at 10 when up.
        const float middle = down ? place.size.x - radius : radius;
        shown.disc(place.position + Vec2(middle, radius), radius - 3 * unit, down ? mark.color : theme.line);
    } else if (down) {
        const auto at = [&](float x, float y) { return place.position + Vec2(x, y) * unit; };
        // Two pieces that share the edge below {8.2, 10.4}: the whole tick has a dent there, and
        // Canvas::polygon fills a fan from the first point, which suits convex shapes.
        const Vec2 shorter[] = {at(3.6f, 9.4f), at(5.4f, 7.6f), at(8.2f, 10.4f), at(8.2f, 14)};
        const Vec2 longer[] = {at(8.2f, 10.4f), at(13.2f, 4.4f), at(15, 6), at(8.2f, 14)};
        shown.polygon(shorter, mark.color);
        shown.polygon(longer, mark.color);
    }
}

// ---- Tabs ----

Tabs::Tabs(tabs options) : Live(std::move(options)) {
    // The bar has to be there first, as titles_were_set() fills it.
    _bar = &add(row{.gap = 2});
    titles_were_set(*this);
}

void titles_were_set(Control& control) {
    auto& changed = static_cast<Tabs&>(control);
    for (Node* title : changed._bar->children()) title->free();
    int tab = 0;
    // Each button carries its place in the list, so equal titles still choose different tabs.
    // Which one is down is left to arrange().
    for (const std::string& title : *changed.titles)
        changed._bar->add(button{.text = title, .style = changed.style, .pressed = {&changed, &Tabs::choose, tab++}});
}

void Tabs::choose(int tab) {
    // Pressing the chosen title again tells nobody. Setting `chosen` from outside doesn't come
    // through here, so it emits no `changed` either.
    if (chosen == tab) return;
    chosen = tab;
    changed.emit(tab);
}

std::vector<Control*> Tabs::pages() const {
    std::vector<Control*> found = children<Control>();
    std::erase(found, _bar);
    return found;
}

// As large as the largest page needs, so that the window around it stays as it is.
Vec2 Tabs::content_size() const {
    // Hidden pages count too. A bar of 200 by 30 over pages of 300 by 100 and 150 by 240, with a
    // gap of 8, wants 300 by 278.
    const Vec2 bar = _bar->wanted_size();
    Vec2 largest;
    for (const Control* page : pages()) largest = glm::max(largest, page->wanted_size());
    return {std::max(bar.x, largest.x), bar.y + (largest == Vec2() ? 0 : gap + largest.y)};
}

void Tabs::arrange() {
    // Without pages the titles get the whole height.
    const float top = pages().empty() ? size().y : _bar->wanted_size().y;
    _bar->lay_out({}, {size().x, top});
    int title = 0, number = 0;
    // Titles and pages are matched by their order among the children. If `chosen` is beyond the
    // last one, no title is down and no page shows.
    for (Button* button : _bar->children<Button>()) button->down = title++ == chosen;
    for (Control* page : pages()) {
        page->visible = number++ == chosen;
        page->lay_out_in({{0, top + gap}, {size().x, std::max(0.0f, size().y - top - gap)}});
    }
}
