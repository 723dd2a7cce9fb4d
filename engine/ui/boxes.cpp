/*
 * Draws controls in their own coordinates, from {} to size(), through the canvas each is given. A
 * view box also asks for its texture while it shows, and calls for a new drawing only when it gets
 * another one.
 */
#include "engine/ui/boxes.h"

void Panel::draw(const Canvas& canvas) const { canvas.box({{}, size()}, style); }

Vec2 PictureBox::content_size() const { return *min_size == Vec2() ? picture->size() : Vec2(); }

void PictureBox::draw(const Canvas& canvas) const {
    canvas.picture({{}, size()}, picture, {.fit = fit, .sharp = sharp, .mirrored = mirrored, .turn = turn});
}

void Separator::draw(const Canvas& canvas) const {
    // Across the longer way: in a room of 200 by 10 a thickness of 2 gives a line of 200 by 2 that
    // begins at {0, 4}.
    const Vec2 line = size().x > size().y ? Vec2(size().x, thickness) : Vec2(thickness, size().y);
    canvas.rectangle({(size() - line) / 2.0f, line}, color);
}

bool Painting::pointer_input(const PointerEvent& event) {
    pointed.emit(event);
    return pointed.is_heard() && event.kind != PointerEvent::wheel;
}

void ViewBox::update(double) {
    if (!texture || !visible_in_tree()) return;
    if (auto now = texture(size()); now != _shown) {
        _shown = std::move(now);
        looks_changed(*this);
    }
}

void ViewBox::draw(const Canvas& canvas) const {
    if (_shown) canvas.picture({{}, size()}, Picture(_shown));
}
