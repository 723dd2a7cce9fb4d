/*
 * Turns boxes, lines, pictures and letters into quads in pixels, added to one drawing. Most shapes
 * pass through area(), which finds their place in pixels, and fill(), which packs that place and a
 * Look into four corners; polygons and triangles hand their corners to quad() instead. Each canvas
 * carries a view of place, tint and clip. The methods that change it return a copy and leave the
 * canvas they are called on as it was, while the copies go on adding to the same drawing.
 */
#include "engine/ui/canvas.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <numbers>

#include "engine/render/sheets.h"

// A rectangle in pixels, which may be turned.
struct Canvas::Area {
    Vec2 middle;
    Vec2 half_size;
    // Of length one; the scale is already in `half_size`.
    Vec2 right = {1, 0};

    Vec2 point(Vec2 from_middle) const { return Transform2D{right, middle}(from_middle); }
};

// What fills it; see Corner.
struct Canvas::Look {
    Color above, below;
    Color edge = {0, 0, 0, 0};
    float radius = 0;
    // The width of a border, but also the reach of a shadow, half the width of an arc, or how much
    // of a turned picture shows, depending on the filling.
    float edge_width = 0;
    float margin = 0;         // how far it reaches out of its area
    // A negative size shows it mirrored or upside down.
    Rect part = {};           // that it shows of a texture
    // An arc has no picture and carries its opening angle here.
    Rect whole_picture = {};  // of which that is a part
};

namespace {

// 2.5 pixels become 20. Negative values become 0, and from about 4096 pixels on the value stays at
// its largest instead of overflowing.
i16 in_eighths(float pixels) { return static_cast<i16>(std::clamp(pixels * 8, 0.0f, 32767.0f)); }

bool seen(Color color) { return color.a > 0; }

Rect common_part(Rect a, Rect b) {
    const Vec2 from = glm::max(a.position, b.position);
    // Rectangles that don't meet give a size of zero, not a negative one.
    return {from, glm::max(Vec2(), glm::min(a.end(), b.end()) - from)};
}

Rect around(const Vec2 (&points)[4]) {
    const Vec2 from = glm::min(glm::min(points[0], points[1]), glm::min(points[2], points[3]));
    return {from, glm::max(glm::max(points[0], points[1]), glm::max(points[2], points[3])) - from};
}

}  // namespace

// ---- The same canvas, seen differently ----

Canvas Canvas::placed(const Transform2D& place) const {
    Canvas canvas = *this;
    // `place` works within the present coordinates: under a scale of 2, a shift of 10 moves things
    // by 20 pixels.
    canvas._view.at = _view.at * place;
    return canvas;
}

Canvas Canvas::tinted(Color tint) const {
    Canvas canvas = *this;
    // Tints multiply: half transparent within half transparent leaves a quarter.
    canvas._view.tint = _view.tint * tint;
    return canvas;
}

Canvas Canvas::clipped(Rect rect) const {
    Canvas canvas = *this;
    const Vec2 corner = _view.at(rect.position), end = _view.at(rect.end());
    const Vec2 across = _view.at.direction({rect.size.x, 0});
    // The clip itself stands upright, so a turned rectangle clips to the box around its four
    // corners.
    const Rect pixels = around({corner, corner + across, end, end - across});
    const Vec2 from = glm::round(pixels.position);
    // Being the common part with the old clip, a clip within another can shrink it but not reach
    // out of it.
    canvas._view.clip.rect = common_part(_view.clip.rect, {from, glm::round(pixels.end()) - from});
    return canvas;
}

Canvas Canvas::clipped_to_circle(Vec2 middle, float radius) const {
    Canvas canvas = clipped({middle - radius, Vec2(2 * radius)});
    // There is room for one circle: a second one replaces the first, though the rectangle around
    // the first still clips.
    canvas._view.clip.middle = _view.at(middle);
    canvas._view.clip.radius = radius * _view.at.scale();
    return canvas;
}

// ---- Quads ----

// What stands upright ends with a whole pixel; other edges fade out within one.
float Canvas::smooth_margin() const { return _view.at.upright() ? 0 : 1; }

// What stands upright begins and ends with a whole pixel, so that its edges are sharp at every scale.
Canvas::Area Canvas::area(Rect rect) const {
    const Transform2D& at = _view.at;
    if (!at.upright()) {
        const float scale = at.scale();
        // Turned areas keep their exact place, since no rounding could make their edges sharp.
        return {at(rect.position + rect.size / 2.0f), rect.size * scale / 2.0f, at.right / scale};
    }
    // The corners are rounded, not the size, so that neighbours still touch. At a scale of 1.1,
    // boxes from 0 to 7 and from 7 to 14 end at pixels 8 and 15: one is 8 wide, the other 7, with
    // no gap between.
    const Vec2 from = glm::round(at(rect.position));
    Vec2 size = glm::round(at(rect.end())) - from;
    if (rect.size.x > 0) size.x = std::max(1.0f, size.x);  // thin lines stay
    if (rect.size.y > 0) size.y = std::max(1.0f, size.y);
    return {from + size / 2.0f, size / 2.0f};
}

// Null where nothing of it would show.
Corner* Canvas::corners(const Vec2 (&positions)[4], DrawSettings settings) const {
    // Tested with the box around the corners, so a turned quad may be added although the clip
    // hides it.
    if (!around(positions).meets(_view.clip.rect)) return nullptr;
    // Replaces whatever clip the caller's settings had.
    settings.clip = _view.clip;
    Corner* const corners = _drawing->add(settings, 4);
    for (int i = 0; i < 4; ++i) corners[i].position = positions[i];
    return corners;
}

void Canvas::fill(const Area& area, const Look& look, const DrawSettings& settings) const {
    constexpr Vec2 AROUND[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
    // The quad grows by the margin, but the box packed below keeps the true half size, which
    // leaves room outside the edge for fading or a shadow.
    const Vec2 reach = area.half_size + look.margin;
    Vec2 positions[4];
    std::ranges::transform(AROUND, positions, [&](Vec2 way) { return area.point(way * reach); });
    Corner* const quad = corners(positions, settings);
    if (!quad) return;

    Corner same;
    same.edge = look.edge * _view.tint;
    const float box[] = {area.half_size.x, area.half_size.y, look.radius, look.edge_width};
    std::ranges::transform(box, same.box, in_eighths);
    const Vec2 first = look.whole_picture.position, last = look.whole_picture.end();
    const float picture[] = {first.x, first.y, last.x, last.y};
    // Fractions are lost here, which is why an arc multiplies its sine and cosine by ARC_UNIT
    // first.
    std::ranges::transform(picture, same.picture, [](float place) { return static_cast<i16>(place); });

    const PackedColor above = look.above * _view.tint, below = look.below * _view.tint;
    const Vec2 part_middle = look.part.position + look.part.size / 2.0f;
    for (int i = 0; i < 4; ++i) {
        // Read back because the last line of the loop overwrites the whole corner.
        same.position = quad[i].position;
        same.from_middle = AROUND[i] * reach;
        // Goes on past the part in the margin: with a half size of 50, a margin of 1 and a part of
        // 100, the first corner lies at -1, so the part itself isn't stretched.
        same.on_picture = part_middle + same.from_middle / area.half_size * look.part.size / 2.0f;
        // AROUND begins with the two upper corners.
        same.fill = i < 2 ? above : below;
        quad[i] = same;
    }
}

void Canvas::quad(const Vec2 (&positions)[4], const Color (&colors)[4]) const {
    // These positions are in pixels already: callers put them through the view, but leave the tint
    // to this method.
    Corner* const quad = corners(positions, {});
    for (int i = 0; quad && i < 4; ++i) {
        quad[i].fill = colors[i] * _view.tint;
        quad[i].box[0] = quad[i].box[1] = ENDLESS;
    }
}

// ---- Shapes ----

void Canvas::box(Rect rect, const BoxStyle& style) const {
    // With a picture, fill, border and shadow are ignored.
    if (style.picture) return show_patches(rect, style);
    const float scale = _view.at.scale();
    const Area place = area(rect);
    // At most half the shorter side: a box of 40 by 20 with a radius of 50 gets 10.
    const float radius = std::min(style.radius * scale, std::min(place.half_size.x, place.half_size.y));
    // Added before the box that casts it.
    if (seen(style.shadow) && style.shadow_size > 0) {
        const Color color = style.shadow * style.tint;
        const float reach = style.shadow_size * scale;
        const Look look = {.above = color, .below = color, .radius = radius, .edge_width = reach, .margin = reach};
        fill(place, look, {.filling = Filling::shadow});
    }
    const bool bordered = seen(style.border) && style.border_width > 0;
    const Look look = {
        .above = style.fill * style.tint,
        .below = style.fill_below.value_or(style.fill) * style.tint,
        .edge = style.border * style.tint,
        .radius = radius,
        .edge_width = bordered ? std::max(1.0f, std::round(style.border_width * scale)) : 0,
        .margin = smooth_margin(),
    };
    if (bordered || seen(look.above) || seen(look.below)) fill(place, look);
}

void Canvas::gradient(Rect rect, Color above, Color below) const { box(rect, {.fill = above, .fill_below = below}); }

void Canvas::line(Vec2 from, Vec2 to, Color color, float width) const {
    const Vec2 way = to - from;
    // Straight lines skip the turning and get whole pixels in an upright view: from {0, 5} to {10,
    // 5} with a width of 2 is the rectangle at {0, 4} of 10 by 2. Two equal points end here as
    // well, so the length below isn't zero.
    if (way.x == 0 || way.y == 0) {
        const Vec2 across = way.x == 0 ? Vec2(width / 2, 0) : Vec2(0, width / 2);
        return rectangle({glm::min(from, to) - across, glm::abs(way) + across * 2.0f}, color);
    }
    const float length = glm::length(way);
    // The x axis now runs along the line and starts at `from`.
    const Transform2D along = {way / length, from};
    placed(along).rectangle({{0, -width / 2}, {length, width}}, color);
}

void Canvas::disc(Vec2 middle, float radius, Color color) const {
    box({middle - radius, Vec2(2 * radius)}, {.fill = color, .radius = radius});
}

void Canvas::arc(Vec2 middle, float radius, float from, float to, Color color, float width) const {
    const float scale = _view.at.scale();
    // Only the middle and the opening count, so `from` and `to` may be swapped. From 0 to pi the
    // middle is pi / 2 and `right` is {1, 0}: the lower half of a circle. More than a full turn
    // stays a full circle.
    const float half_way = (from + to) / 2, half_angle = std::min(std::abs(to - from) / 2, std::numbers::pi_v<float>);
    const float half_width = std::max(0.5f, width * scale / 2);
    const Vec2 right = _view.at.direction({std::sin(half_way), -std::cos(half_way)}) / scale;  // so the arc hangs below
    // Half the line's width lies outside the radius and needs room too.
    const Area place = {_view.at(middle), Vec2(radius * scale + half_width), right};
    const Look look = {
        .above = color,
        .below = color,
        .radius = radius * scale,
        .edge_width = half_width,
        .margin = 1,
        .whole_picture = {Vec2(std::sin(half_angle), std::cos(half_angle)) * ARC_UNIT, {}},
    };
    fill(place, look, {.filling = Filling::arc});
}

// Its inside, and around it a seam of one pixel that fades out.
void Canvas::polygon(std::span<const Vec2> points, Color color) const {
    const size_t count = points.size();
    if (count < 3) return;
    std::vector<Vec2> inner, outer;
    float turning = 0;
    for (size_t i = 0; i < count; ++i) {
        const Vec2 a = points[i], b = points[(i + 1) % count];
        // Adds up to twice the area, and its sign tells which way round the points go. The outward
        // side of each edge depends on it, so both orders work.
        turning += a.x * b.y - a.y * b.x;
    }
    const auto outwards = [&](size_t from, size_t to) {
        const Vec2 way = _view.at.direction(points[to % count] - points[from % count]);
        const float length = glm::length(way);
        // Two equal points in a row have no direction and add nothing.
        return length > 0 ? Vec2(way.y, -way.x) * ((turning < 0 ? -1 : 1) / length) : Vec2();
    };
    for (size_t i = 0; i < count; ++i) {
        const Vec2 both = outwards(i + count - 1, i) + outwards(i, i + 1);
        // Moves both edges at a corner by half a pixel: for the upper left corner of a square,
        // {-1, -1} / 2 is {-0.5, -0.5}. The lower limit keeps very sharp corners from growing long
        // spikes.
        const Vec2 half_pixel = both / std::max(0.5f, glm::dot(both, both));
        inner.push_back(_view.at(points[i]) - half_pixel);
        outer.push_back(_view.at(points[i]) + half_pixel);
    }
    // The same colour without its alpha, so that the seam doesn't darken on its way out.
    const Color faded = {color.r, color.g, color.b, 0};
    // A fan from the first point, two triangles to a quad, which fits convex shapes. Five points
    // give 0, 1, 2, 3 and then 0, 3, 4, 4, where the doubled point leaves a triangle.
    for (size_t i = 1; i + 1 < count; i += 2)
        quad({inner[0], inner[i], inner[i + 1], inner[std::min(i + 2, count - 1)]}, {color, color, color, color});
    for (size_t i = 0, next = 1; i < count; ++i, next = (i + 1) % count)
        quad({inner[i], inner[next], outer[next], outer[i]}, {color, color, faded, faded});
}

void Canvas::triangles(std::span<const Point> points) const {
    // One or two points left over at the end are ignored.
    for (size_t i = 0; i + 2 < points.size(); i += 3) {
        const Point &a = points[i], &b = points[i + 1], &c = points[i + 2];
        // Used for two corners, which makes a triangle of the quad. Unlike a polygon it gets no
        // seam.
        const Vec2 end = _view.at(c.position);
        quad({_view.at(a.position), _view.at(b.position), end, end}, {a.color, b.color, c.color, c.color});
    }
}

void Canvas::shader(Rect rect, const ShaderUse& use) const {
    // This part lets the place on the picture run from 0 to 1 across the rectangle.
    const Look look = {.above = {}, .below = {}, .part = {{0, 0}, {1, 1}}};
    // The drawing gets its own copy of `use`.
    fill(area(rect), look, {.shader = std::make_shared<ShaderUse>(use)});
}

// ---- Pictures ----

void Canvas::picture(Rect rect, const Picture& picture, const PictureLook& look) const {
    show(rect, picture.place(), look);
}

void Canvas::show(Rect rect, const Picture::Place& picture, const PictureLook& look) const {
    if (!picture.texture || rect.size.x <= 0 || rect.size.y <= 0) return;
    const Vec2 size = picture.rect.size, scale = rect.size / size;
    // Counted from the picture's own corner until its place on the texture is added below.
    Rect part = {{}, size};
    if (look.fit == Fit::tile) {
        // Repeats at the picture's own size: a width of 100 shows a picture of 32 a little more
        // than three times.
        part.size = rect.size;
    } else if (look.fit == Fit::keep) {
        // A picture of 64 by 32 in a square of 100 becomes 100 by 50, and 25 stay free above and
        // below.
        const Vec2 shown = size * std::min(scale.x, scale.y);
        rect = {rect.position + (rect.size - shown) / 2.0f, shown};
    } else if (look.fit == Fit::cover) {
        // The same picture is cut instead: its middle 32 by 32 fill the square.
        part.size = rect.size / std::max(scale.x, scale.y);
        part.position = (size - part.size) / 2.0f;
    }
    // Begins at the far edge and runs backwards. This has to happen before the place on the
    // texture is added, as it measures from the picture's own corner.
    if (picture.upside_down) part = {{part.position.x, size.y - part.position.y}, {part.size.x, -part.size.y}};
    if (look.mirrored) part = {{part.position.x + part.size.x, part.position.y}, {-part.size.x, part.size.y}};
    part.position += picture.rect.position;

    constexpr float MUCH_SMALLER = 1.2f;
    const Area place = area(rect);
    Filling filling = Filling::usual;
    // The first that fits wins: tiles ignore `turn` and `sharp`, and a picture that shows in part
    // ignores `sharp`.
    if (look.fit == Fit::tile) filling = Filling::tiles;
    else if (look.turn < 1) filling = Filling::turn;
    else if (look.sharp) filling = Filling::sharp;
    else if (std::abs(part.size.x) > MUCH_SMALLER * 2 * place.half_size.x) filling = Filling::reduced;
    const Look filled = {
        .above = look.tint,
        .below = look.tint,
        .edge_width = filling == Filling::turn ? std::max(0.0f, look.turn) * FULL_TURN : 0,
        .margin = smooth_margin(),
        .part = part,
        .whole_picture = picture.rect,
    };
    fill(place, filled, {.filling = filling, .texture = picture.texture});
}

// Three bands across and three down; those at the sides keep their size.
void Canvas::show_patches(Rect rect, const BoxStyle& style) const {
    const Picture::Place whole = style.picture.place();
    const Sides& kept = style.kept;
    // Below 1 where the kept sides don't fit: two of 10 in a width of 15 shrink to 7.5 each. The
    // small number avoids a division by zero when nothing is kept.
    const Vec2 room = glm::min(Vec2(1), rect.size / glm::max(Vec2(0.001f), kept.both()));
    const Vec2 near = kept.corner(), far = {kept.right, kept.bottom};
    // Four lines each way bound the three bands. With 10 kept on each side, a picture 32 wide has
    // bands of 10, 12 and 10, which in a box of 100 become 10, 80 and 10.
    const Vec2 from[] = {whole.rect.position, whole.rect.position + near, whole.rect.end() - far, whole.rect.end()};
    const Vec2 to[] = {rect.position, rect.position + near * room, rect.end() - far * room, rect.end()};
    const auto patch = [](const Vec2(&lines)[4], int x, int y) {
        const Vec2 corner = {lines[x].x, lines[y].y};
        return Rect{corner, Vec2(lines[x + 1].x, lines[y + 1].y) - corner};
    };
    for (int y = 0; y < 3; ++y) {
        for (int x = 0; x < 3; ++x) {
            const Rect part = patch(from, x, y);
            // A side that keeps nothing has an empty band, which is left out.
            if ((x == 1 && y == 1 && !style.middle) || part.size.x <= 0 || part.size.y <= 0) continue;
            // The four corners don't repeat, as they keep their size.
            const bool repeats = style.tiled && (x == 1 || y == 1);
            const Fit fit = repeats ? Fit::tile : Fit::stretch;
            show(patch(to, x, y), {whole.texture, part}, {.fit = fit, .tint = style.tint});
        }
    }
}

// ---- Texts ----

namespace {

// Of a long log only the lines that show; a little more, for their outlines.
TextView seen_part(Rect clip, const Transform2D& at, float letter_scale) {
    // A turned text is asked for whole.
    if (!at.upright()) return {};
    constexpr float RIM = 8;
    // text() has already divided `at` by the letter scale; multiplying restores the pixels for
    // each unit of the text. At a scale of 2 with the text at 40, a clip from 100 to 300 asks for
    // 22 to 138.
    const float scale = at.scale() * letter_scale;
    return {(clip.position.y - at.origin.y) / scale - RIM, (clip.end().y - at.origin.y) / scale + RIM};
}

}  // namespace

// Letters are made for the scale at which they are seen. While a control grows or shrinks they are stretched to the
// steps between, or each frame would need letters of its own.
void Canvas::text(Vec2 position, const Text& text, const TextLook& look) const {
    const float whole = _drawing->pixels_per_unit;
    // In tenths of the drawing's own scale: with 2 pixels per unit, a view at 2.46 takes letters
    // made for 2.4 and stretches them by 1.025. Below a fifth no smaller letters are made.
    const float letter_scale = whole * std::max(0.2f, std::round(_view.at.scale() / whole * 10) / 10);
    Transform2D at = _view.at * ::moved(position);
    // Letters come measured in pixels of their own scale, so what is left here is the stretching.
    at.right /= letter_scale;
    // Rounded once for the whole text, so that its letters keep their distances.
    if (at.upright()) at.origin = glm::round(at.origin);
    const float stretched = at.scale();
    for (const TextQuad& letter : quads_of(text, letter_scale, look, seen_part(_view.clip.rect, at, letter_scale))) {
        const Picture::Place page = letters_on_sheet(letter.page);
        const Rect on_sheet = {page.rect.position + letter.on_page.position, letter.on_page.size};
        const Vec2 half_size = letter.place.size / 2.0f;
        // Made without area(), which would round each letter by itself and make the spacing
        // uneven.
        const Area place = {at(letter.place.position + half_size), half_size * stretched, at.right / stretched};
        const Look letter_look = {
            .above = letter.color,
            .below = letter.color,
            .margin = smooth_margin(),
            .part = on_sheet,
            .whole_picture = on_sheet,
        };
        fill(place, letter_look, {.texture = page.texture});
    }
}
