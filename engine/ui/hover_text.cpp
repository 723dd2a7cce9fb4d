#include "engine/ui/hover_text.h"

#include <glm/common.hpp>

#include "engine/core/tree.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"

namespace {

constexpr int ABOVE_ALL = 128;
constexpr double DELAY = 0.5;
constexpr float WIDEST = 320;

std::string text_under_pointer() {
    if (screen.held || screen.dragged) return "";
    for (const Control* control = screen.hovered; control; control = control->around())
        if (!control->tooltip.empty()) return control->tooltip;
    return "";
}

}  // namespace

Vec2 place_beside(Vec2 pointer, Vec2 size) {
    constexpr float DISTANCE = 14, EDGE = 4;
    const Vec2 room = screen.size - size - EDGE;
    Vec2 corner = pointer + DISTANCE;
    if (corner.x > room.x) corner.x = pointer.x - size.x - DISTANCE;
    if (corner.y > room.y) corner.y = pointer.y - size.y - DISTANCE;
    return glm::clamp(corner, Vec2(EDGE), glm::max(Vec2(EDGE), room));
}

HoverText::HoverText() : Layer(ABOVE_ALL, "HoverText") {}

void HoverText::update(double delta) {
    const Vec2 pointer = tree().input.pointer_position();
    const std::string text = text_under_pointer();
    const bool rests = text == _text && (_shown || pointer == _pointer);
    _rested = rests ? _rested + delta : 0;
    if (!rests) _text = text, _pointer = pointer;
    const bool shows = !_text.empty() && _rested >= DELAY;
    if (std::exchange(_shown, shows) != shows) looks_changed(*this);
}

void HoverText::draw(const Canvas& canvas) const {
    if (!_shown) return;
    Text text({{.text = _text}}, {.size = theme.font_size});
    text.fit({.width = WIDEST, .wrap = true});
    const Sides& padding = theme.hover_text.padding;
    const Vec2 size = text.size() + padding.both(), corner = place_beside(_pointer, size);
    canvas.box({corner, size}, theme.hover_text);
    canvas.text(corner + padding.corner(), text, {.color = theme.text});
}
