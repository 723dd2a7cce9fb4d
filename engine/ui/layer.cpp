// How a layer gets onto the screen.
//
// Its picture is one long list of quads. Each control knows which stretch of it is its own, with all that lies
// inside. When something changes, a new list is made: what still looks the same is copied in one piece, so only the
// changed control and those around it draw themselves again. When nothing changes, the card shows what it has.
#include <algorithm>
#include <ranges>

#include "engine/core/log.h"
#include "engine/render/sheets.h"
#include "engine/text/glyph_pages.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/drawing_buffer.h"

// A drawing of a control: the list in which it stands, and where it begins there.
struct Earlier {
    const Drawing* list = nullptr;
    u32 first = 0;
    u64 number = 0;  // 0: there is none
};

struct Layer::Picture {
    Drawing drawing;
    Drawing next;
    DrawingBuffer on_card;
};

Canvas Control::seen_on(const Canvas& parents) const {
    const Canvas canvas = parents.placed(in_parent()).tinted(tint);
    if (clipping == Clipping::rect) return canvas.clipped({{}, _size});
    if (clipping == Clipping::circle) return canvas.clipped_to_circle(_size / 2.0f, std::min(_size.x, _size.y) / 2);
    return canvas;
}

void Control::show(const Canvas& parents, const Earlier& earlier, const Earlier& present) {
    static u64 drawings = 1;  // a layer stands in number 1
    const Canvas canvas = seen_on(parents);
    Drawing& drawing = canvas.drawing();
    const u32 first = drawing.size();
    const bool was_there = earlier.number && earlier.number == _drawn_in;
    const u32 earlier_first = earlier.first + _first;
    if (was_there && !_to_draw && canvas.view() == _view) {
        drawing.take_over(*earlier.list, earlier_first, earlier_first + _corners);
    } else {
        const Earlier own_earlier = {earlier.list, earlier_first, was_there ? _drawn : 0};
        const Earlier own = {&drawing, first, _drawn = ++drawings};
        const std::vector<Control*> shown = shown_children();
        const auto show_children = [&](bool behind) {
            for (Control* child : shown)
                if (child->behind_parent == behind) child->show(canvas, own_earlier, own);
        };
        show_children(true);
        guarded([&] { draw(canvas.tinted(own_tint)); });
        show_children(false);
    }
    _to_draw = false;
    _drawn_in = present.number;
    _first = first - present.first;
    _corners = drawing.size() - first;
    _view = canvas.view();
}

void Layer::draw_on_screen(bool anew) {
    const float scale = screen.pixels_per_unit;
    const Vec2 pixels = screen.size * scale;
    if (!_picture) _picture = std::make_shared<Picture>();
    if (anew || _to_draw) {
        constexpr u64 OF_LAYER = 1;
        Drawing& next = _picture->next;
        next.clear();
        next.pixels_per_unit = scale;
        const Canvas canvas(next, {.at = {{scale, 0}, {}}, .clip = {.rect = {{}, pixels}}});
        _to_draw = true;
        show(canvas, {&_picture->drawing, 0, anew ? 0 : OF_LAYER}, {&next, 0, OF_LAYER});
        std::swap(_picture->drawing, next);
        _picture->on_card.write(_picture->drawing);
        send_new_letters();
    }
    _picture->on_card.show(_picture->drawing, pixels);
}

bool Screen::letters_and_pictures_are_new() {
    glyph_pages.begin_frame();
    const bool scaled = std::exchange(_shown_scale, pixels_per_unit) != pixels_per_unit;
    const bool lettered = std::exchange(_letters, glyph_pages.edition) != glyph_pages.edition;
    return pictures_came() || scaled || lettered;
}

// A control may look different under the pointer, with the keys, or while it is held.
void Screen::draw_states_again() {
    const std::array<Ref<Control>, 3> states = {hovered, focus, held};
    const auto same = [](Control* a, Control* b) { return a == b; };
    if (std::ranges::equal(states, _shown_states, same)) return;
    for (const auto& several : {states, std::exchange(_shown_states, states)})
        for (Control* control : several)
            if (control) looks_changed(*control);
}

void Screen::draw() {
    const bool anew = letters_and_pictures_are_new();
    draw_states_again();
    for (Layer* layer : std::views::reverse(from_top()))
        if (layer->visible_in_tree()) layer->draw_on_screen(anew);
}
