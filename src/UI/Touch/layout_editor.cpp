/*
 * Turns a finger's drag into new offsets for a group of controls and draws a named frame around
 * each group. A press picks the group, each motion changes its offset in MobileLayout and has the
 * controls placed anew, and the release keeps where the groups really are. The offsets live in
 * MobileLayout, not here, and are saved when the editor leaves. After each pointer event the two
 * buttons look for a free place again, for which the group in hand doesn't count.
 */
#include "src/UI/Touch/layout_editor.h"

#include <algorithm>

#include "engine/ui/canvas.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/UI/Touch/mobile_layout.h"

using MobileLayout::GRUPPI;

namespace {

constexpr Vec2 BUTTON = {210, 58};
constexpr float BETWEEN_BUTTONS = 28, FRAME = 6;

// draw goes through this list, so a group that is missing here gets neither frame nor name.
constexpr struct {
    std::string_view group;
    const char* name;
} NOMI_GRUPPI[] = {
    {"joystick", "MOB_UI_GRP_JOYSTICK"},
    {"azioni", "MOB_UI_GRP_ACTIONS"},
    {"menu", "MOB_UI_GRP_MENU"},
    {"chat", "MOB_UI_GRP_CHAT"},
};

// Grows on all four sides, hence twice the amount in the size: by 6, a side of 50 that begins at
// 10 becomes one of 62 that begins at 4.
Rect grown(Rect rect, float by) { return {rect.position - by, rect.size + 2 * by}; }

void write(const Canvas& canvas, Vec2 middle_of_baseline, const std::string& words, float font_size) {
    const Text text({{.text = words}}, {.size = font_size});
    // Takes 0.78 of the text's height to lie above the baseline: a text 20 high begins 15.6 above
    // it.
    const Vec2 place = middle_of_baseline - Vec2(text.natural_size().x / 2, text.natural_size().y * 0.78f);
    canvas.text(place, text, {.color = ClassicStyle::TEXT, .outline = 3});
}

}  // namespace

LayoutEditor::LayoutEditor(MobileControls& controls) : Control(control{.name = "LayoutEditor"}), _controls(controls) {
    const auto choice = [](const std::string& text) {
        return button{.text = text, .font_size = 20, .style = ClassicStyle::button_style(), .focusable = false};
    };
    add(_reset = choice(translated("MOB_UI_RESET")));
    add(_done = choice(translated("MOB_UI_DONE")));
    _reset->pressed.connect(&controls, &MobileControls::ripristina_interfaccia);
    _done->pressed.connect(&controls, &MobileControls::chiudi_modifica_interfaccia);
}

// When the player is done, or comes to another map meanwhile.
void LayoutEditor::leaving() { MobileLayout::salva(); }

// ---- What the player does ----

bool LayoutEditor::raw_key(const KeyEvent& event) {
    // Taken only while the editor is shown; otherwise the key goes on to others.
    if (!event.pressed || !event.is("ui_cancel") || !is_shown(this)) return false;
    _controls.chiudi_modifica_interfaccia();
    return true;
}

bool LayoutEditor::pointer_input(const PointerEvent& event) {
    if (event.kind == PointerEvent::press) _dragged = group_at(event.position);
    if (event.kind == PointerEvent::motion && !_dragged.empty()) drag(event.movement);
    // Let go of before place_buttons, so that the group counts as an obstacle again and the
    // buttons make way for it where it was dropped.
    if (event.kind == PointerEvent::release) keep_places(), _dragged = {};
    place_buttons();
    return true;
}

std::string_view LayoutEditor::group_at(Vec2 point) const {
    constexpr float THUMBS_MISS = 8;
    // Where groups overlap, the first one in this order gets the finger: the stick before the
    // menu, the chat last.
    for (const std::string_view group : {"joystick", "menu", "azioni", "chat"}) {
        const auto place = _controls.group(group);
        if (place && grown(*place, THUMBS_MISS).contains(point)) return group;
    }
    return {};
}

void LayoutEditor::drag(Vec2 way) {
    keep_places();  // so that a group leaves the edge as soon as the finger turns
    // Say the finger wanted -50 and the edge stopped the group at -30. keep_places has made it
    // -30, so 10 back gives -20 at once instead of a hidden -40.
    MobileLayout::imposta_scostamento(_dragged, MobileLayout::scostamento(_dragged) + way);
    _controls.places_changed();
}

void LayoutEditor::keep_places() {
    for (const std::string_view group : GRUPPI)
        if (const Vec2 moved = _controls.moved(group); moved != MobileLayout::scostamento(group))
            MobileLayout::imposta_scostamento(group, moved);
}

// ---- Where the buttons are ----

// As near to the middle as they are in nobody's way.
std::array<Rect, 2> LayoutEditor::button_places() const {
    constexpr float HINT = 34;
    // On a screen 1000 wide the left button begins at 276 and the right one at 514, with the gap
    // in the middle.
    const float left = screen.size.x / 2 - BETWEEN_BUTTONS / 2 - BUTTON.x;
    float top = 0;
    // Tried in this order. If all are taken, the last one, near the top, is used all the same.
    for (const float part : {0.36f, 0.52f, 0.2f, 0.68f, 0.06f}) {
        top = screen.size.y * part;
        // Takes in the line of text above the buttons, which draw puts there.
        const Rect band = {{left, top - HINT}, {2 * BUTTON.x + BETWEEN_BUTTONS, BUTTON.y + HINT}};
        const bool taken = std::ranges::any_of(GRUPPI, [&](std::string_view group) {
            const auto place = _controls.group(group);
            // The group in hand is left out, or the buttons would jump about while it is dragged
            // over them.
            return group != _dragged && place && grown(*place, FRAME).meets(band);
        });
        if (!taken) break;
    }
    return {Rect{{left, top}, BUTTON}, Rect{{left + BUTTON.x + BETWEEN_BUTTONS, top}, BUTTON}};
}

void LayoutEditor::place_buttons() {
    const auto [reset, done] = button_places();
    _reset->lay_out(reset.position, reset.size);
    _done->lay_out(done.position, done.size);
    // The frames and the hint are drawn by the editor itself and have to follow.
    looks_changed(*this);
}

// ---- How it looks ----

void LayoutEditor::draw(const Canvas& canvas) const {
    constexpr Color RED = {0.95f, 0.25f, 0.2f}, PALE_YELLOW = {1, 0.95f, 0.6f};
    constexpr float ABOVE = 6, LEAST_ABOVE = 18, BELOW_TOP = 20, HINT_ABOVE = 22;
    for (const auto& [group, name] : NOMI_GRUPPI) {
        const auto place = _controls.group(group);
        if (!place) continue;
        const bool overlaps = std::ranges::any_of(GRUPPI, [&, own = group](std::string_view other) {
            const auto others = _controls.group(other);
            // Compares the groups' own places, not the wider frames, so frames may touch without
            // turning red.
            return other != own && others && place->meets(*others);
        });
        const bool dragged = group == _dragged;
        // Red comes before yellow, so the player sees an overlap while he is still dragging.
        const Color color = overlaps ? RED : dragged ? PALE_YELLOW : ClassicStyle::GOLD;
        const Rect frame = grown(*place, FRAME);
        canvas.box(
            frame,
            {.fill = ClassicStyle::faint(color, 0.16f), .border = color, .border_width = dragged ? 3.0f : 2.0f}
        );
        float baseline = frame.position.y - ABOVE;
        // No room above: a frame at 20 would have its name at 14, so it goes inside, at 40. A
        // frame at 30 keeps it above, at 24.
        if (baseline < LEAST_ABOVE) baseline = frame.position.y + BELOW_TOP;
        write(canvas, {frame.position.x + frame.size.x / 2, baseline}, translated(name), 16);
    }
    // 22 above the buttons, within the 34 that button_places keeps free.
    const Vec2 hint = {screen.size.x / 2, button_places()[0].position.y - HINT_ABOVE};
    write(canvas, hint, translated("MOB_UI_EDIT_HINT"), 20);
}
