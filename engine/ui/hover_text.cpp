/*
 * Waits until the pointer has rested on a control with a tooltip, then draws that text beside it.
 * `update()` looks each frame for what is to be explained, counts the time and settles `_text`;
 * `draw()` only shows what it finds there. An empty `_text` means that nothing is shown.
 */
#include "engine/ui/hover_text.h"

#include <glm/common.hpp>

#include "engine/core/tree.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"

namespace {

constexpr int ABOVE_ALL = 128;
constexpr double DELAY = 0.5;
constexpr float WIDEST = 320;

// A window may have come or gone since the pointer was last moved.
Control* explained_at(Vec2 pointer) {
    // Nothing is explained during a press or a drag.
    if (screen.held || screen.dragged || !screen.hovered) return nullptr;
    Control* control = screen.hit(pointer);
    while (control && control->tooltip.empty()) control = control->around();
    return control;
}

}  // namespace

Vec2 place_beside(Vec2 pointer, Vec2 size) {
    constexpr float DISTANCE = 14, EDGE = 4;
    const Vec2 room = screen.size - size - EDGE;
    Vec2 corner = pointer + DISTANCE;
    // Changes to the other side if there is no room: on a screen 800 wide, a box of 100 at pointer
    // 750 starts at 636 instead of 764.
    if (corner.x > room.x) corner.x = pointer.x - size.x - DISTANCE;
    if (corner.y > room.y) corner.y = pointer.y - size.y - DISTANCE;
    // A box larger than the screen keeps its upper left corner in view.
    return glm::clamp(corner, Vec2(EDGE), glm::max(Vec2(EDGE), room));
}

HoverText::HoverText() : Layer(ABOVE_ALL, "HoverText") {}

void HoverText::update(double delta) {
    const Vec2 pointer = tree().input.pointer_position();
    Control* explained = explained_at(pointer);
    // Before the text shows, each movement starts the wait again. Once it shows, the pointer may
    // wander within the same control, and `_pointer` stays, so the box doesn't follow.
    const bool rests = explained == _explained && (!_text.empty() || pointer == _pointer);
    _rested = rests ? _rested + delta : 0;
    if (!rests) _explained = explained, _pointer = pointer;
    const std::string text = explained && _rested >= DELAY ? explained->tooltip : "";
    // The text is read anew each frame, but drawn again only if it differs.
    if (std::exchange(_text, text) != text) looks_changed(*this);
}

void HoverText::draw(const Canvas& canvas) const {
    if (_text.empty()) return;
    Text text({{.text = _text}}, {.size = theme.font_size});
    text.fit({.width = WIDEST, .wrap = true});
    const Sides& padding = theme.hover_text.padding;
    const Vec2 size = text.size() + padding.both(), corner = place_beside(_pointer, size);
    canvas.box({corner, size}, theme.hover_text);
    canvas.text(corner + padding.corner(), text, {.color = theme.text});
}
