/*
 * Draws a round piece of the land with the player in the middle and dots for the actors around
 * him. update turns the arrow, writes the coordinates and gathers place, zoom and dots in a Seen;
 * the land is painted again only if that differs from the last one. draw_land works from this
 * _seen and the map picture that GameClient holds. Distances are kept in pixels of the pictures
 * and multiplied by SCALE just for the screen.
 */
#include "src/UI/Touch/minimappa_kalvo2.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "engine/text/fill.h"
#include "src/Client/game_client.h"
#include "src/Services/metre.h"
#include "src/World/world_manager.h"

namespace {

// In the order in which touches go through them; _zoom is an index into this.
constexpr float ZOOM_MINIMAPPA[] = {1, 2, 0.5f};

// ---- In pixels of its pictures ----
constexpr const char* PICTURES = "Assets/Textures/UI/minimap.png";
constexpr Rect RING = {{}, {136, 137}}, ARROW = {{240, 152}, {10, 11}};
constexpr Rect VIEW = {{4, 5}, {128, 128}};
constexpr float RADIUS = 63, FARTHEST = 60;    // of the land, and of a dot
constexpr Rect AREA_MAP = {{6, 6}, {27, 27}};  // where a touch opens it

// Both corners are measured from the same origin, so the end is position plus size: VIEW runs from
// {4, 5} to {132, 133}, times SCALE.
constexpr Place on_ring(Rect rect) {
    return {
        .offset = rect.position * MinimappaKalvo2::SCALE,
        .end_offset = (rect.position + rect.size) * MinimappaKalvo2::SCALE};
}

Color color_of(EntityType type) {
    if (type == EntityType::PLAYER) return {0.35f, 0.7f, 1};
    if (type == EntityType::NPC) return {1, 0.85f, 0.2f};
    // Whatever is neither player nor NPC is red; items never get this far, as dots_around leaves
    // them out.
    return {1, 0.25f, 0.2f};
}

// A folded sheet.
void draw_sheet(const Canvas& canvas, Vec2 size) {
    const Vec2 middle = size / 2.0f, fold = size * Vec2(0.17f, 0.22f);
    canvas.disc(middle, size.x / 2, {0.72f, 0.56f, 0.27f});
    canvas.disc(middle, size.x / 2 - 1.5f, {0.1f, 0.08f, 0.06f});
    for (int i = 0; i < 3; ++i) {
        // Three strips side by side. The slant changes its sign from one to the next, so that
        // edges meet: the first ends 2 lower on its right, and the second begins 2 lower on its
        // left.
        const float left = middle.x + (float(i) - 1.5f) * fold.x, slant = i % 2 == 0 ? 2.0f : -2.0f;
        const Vec2 sheet[] = {
            {left, middle.y - fold.y - slant},
            {left + fold.x, middle.y - fold.y + slant},
            {left + fold.x, middle.y + fold.y + slant},
            {left, middle.y + fold.y - slant},
        };
        canvas.polygon(sheet, i % 2 == 0 ? Color(0.95f, 0.85f, 0.6f) : Color(0.78f, 0.66f, 0.42f));
    }
}

}  // namespace

MinimappaKalvo2::MinimappaKalvo2(GameClient& game_client)
    : Control(control{.name = "MinimappaKalvo2", .min_size = SIZE}), gc(game_client) {
    add(_land = painting{.place = on_ring(VIEW), .paint = {this, &MinimappaKalvo2::draw_land}});
    add(picture_box{.place = on_ring(RING), .picture = Picture(PICTURES, RING)});
    add(_arrow = picture_box{
            .place = on_ring({VIEW.position + (VIEW.size - ARROW.size) / 2.0f, ARROW.size}),
            .picture = Picture(PICTURES, ARROW),
        });
    // Turns about its own middle, which lies in the middle of the view.
    _arrow->pivot = Vec2(0.5f);
    add(painting{.place = on_ring(AREA_MAP), .paint = {this, draw_sheet}});
    add(_coordinates = label{
            .place = stretched({0, 1}, {1, 1}, {0, -22, 0, 4}),
            .font_size = 11,
            .bold = true,
            .align = Align::centre,
            .outline = 1.5f,
        });
}

void MinimappaKalvo2::update(double) {
    if (!gc.world_manager || !gc.world_manager->player_node) return;
    const Vec3 stands = gc.world_manager->get_player_position();
    // The ground is x and z; from here on z is called y.
    const Vec2 place = {stands.x, stands.z};
    turn_arrow(place);
    _coordinates->text = fill_text("%d, %d", int(place.x), int(place.y));

    // Arrow and coordinates work without a map picture. The land doesn't, and width and height are
    // divisors below.
    if (!gc._minimap_tex_rect || gc._minimap_map_w <= 0 || gc._minimap_map_h <= 0) return;
    const Vec2 corner = {float(gc._minimap_base_x), float(gc._minimap_base_y)};
    const float picture = gc._minimap_tex_rect->picture->size().x;
    // A picture 512 wide for a map of 51200 gives 0.01 pixels for each of the map's units; METRE
    // brings that to metres, and the zoom stretches it as draw_land stretches the picture.
    const float pixels_per_metre = METRE * picture / gc._minimap_map_w * ZOOM_MINIMAPPA[_zoom];
    Seen seen = {
        .player = (place * METRE - corner) / Vec2(gc._minimap_map_w, gc._minimap_map_h),
        .zoom = _zoom,
        .dots = dots_around(place, pixels_per_metre),
    };
    // Nothing has moved and the zoom is the same, so the painting can stay.
    if (seen == _seen) return;
    _seen = std::move(seen);
    looks_changed(*_land);
}

// Only after a few steps, so that it doesn't tremble.
void MinimappaKalvo2::turn_arrow(Vec2 place) {
    constexpr float STEPS = 0.25f;
    // The first call only notes the place, as there is no way yet to take a direction from.
    if (!_turned_at) _turned_at = place;
    const Vec2 way = place - *_turned_at;
    if (glm::length(way) <= STEPS) return;
    // Measured from the top, clockwise: a way of {0, -1} gives 0, and {1, 0} gives a quarter turn.
    _arrow->angle = std::atan2(way.x, -way.y);
    _turned_at = place;
}

std::vector<MinimappaKalvo2::Dot> MinimappaKalvo2::dots_around(Vec2 place, float pixels_per_metre) const {
    std::vector<Dot> dots;
    for (const Entity* actor : gc.world_manager->entities()) {
        const Vec2 from_middle = (Vec2(actor->position.x, actor->position.z) - place) * pixels_per_metre;
        // A dot's dark rim is 2.2 wide, so at 60 it ends at 62.2, still within the land's 63.
        if (actor->entity_type != EntityType::ITEM && glm::length(from_middle) <= FARTHEST)
            dots.push_back({from_middle, color_of(actor->entity_type)});
    }
    return dots;
}

void MinimappaKalvo2::draw_land(const Canvas& canvas, Vec2 size) const {
    constexpr float OUTER = 2.2f * SCALE, INNER = 1.6f * SCALE;
    const Vec2 middle = size / 2.0f;
    // Shows wherever the land's picture doesn't reach, as at the edge of the map.
    canvas.disc(middle, RADIUS * SCALE, {0.05f, 0.08f, 0.03f, 0.96f});
    if (!gc._minimap_tex_rect) return;
    const Picture& land = gc._minimap_tex_rect->picture;
    const Vec2 all = land.size() * ZOOM_MINIMAPPA[_seen.zoom] * SCALE;
    // Puts the player's point of the picture in the middle: at {0.25, 0.5} of a picture 1000 wide
    // and high, its corner lies 250 to the left and 500 above.
    canvas.clipped_to_circle(middle, RADIUS * SCALE).picture({middle - _seen.player * all, all}, land);
    // All the rims come first, so that none covers the colour of a neighbouring dot.
    for (const Dot& dot : _seen.dots) canvas.disc(middle + dot.place * SCALE, OUTER, {0, 0, 0, 0.8f});
    for (const Dot& dot : _seen.dots) canvas.disc(middle + dot.place * SCALE, INNER, dot.color);
}

bool MinimappaKalvo2::pointer_input(const PointerEvent& event) {
    if (event.kind != PointerEvent::press || event.button != 1) return false;
    // Divided by SCALE to compare in the picture's pixels. Elsewhere a touch goes on to the next
    // zoom, from 1 to 2 to a half and round again; update sees the new index and has the land
    // painted.
    if (AREA_MAP.contains(event.position / SCALE)) gc.mobile_toggle_window("map");
    else _zoom = (_zoom + 1) % std::size(ZOOM_MINIMAPPA);
    return true;
}
