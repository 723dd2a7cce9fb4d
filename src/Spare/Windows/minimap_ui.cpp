/*
 * Draws a round map that keeps the player in its middle and moves everything else around him. Each
 * marker holds its place in the caller's units and a dot on the disc; put() turns the one into the
 * other from player_position and MINIMAP_SCALE. click() goes the opposite way and reports the
 * place that was pressed. Actors are known by their id, quest targets by their place.
 */
#include "src/Spare/Windows/minimap_ui.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <numbers>

#include "engine/core/find.h"

namespace {

constexpr float PI = std::numbers::pi_v<float>;
constexpr float BORDER_WIDTH = 3, RING = MinimapUI::MINIMAP_RADIUS + BORDER_WIDTH;
constexpr Color GOLD_BORDER_COLOR = {0.72f, 0.55f, 0.2f}, GOLD_BORDER_OUTER = {0.5f, 0.38f, 0.12f};

// The type is an index into COLORS; one outside the table gives grey instead of reading past its
// end.
Color color_of(int entity_type) {
    constexpr Color COLORS[] = {{1, 1, 1}, {1, 0.2f, 0.2f}, {0.2f, 1, 0.2f}, {1, 1, 0.2f}};
    const bool known = entity_type >= 0 && entity_type < int(std::size(COLORS));
    return known ? COLORS[entity_type] : Color(0.5f, 0.5f, 0.5f);
}

// The offset runs from the middle of the map to the middle of the letter.
label letter(const char* text, Vec2 from_middle) {
    return {
        .place = {.parent_point = {0.5f, 0.5f}, .own_point = {0.5f, 0.5f}, .offset = from_middle},
        .text = text,
        .font_size = 10,
        .color = {0.95f, 0.85f, 0.55f},
        .shadow = {1, 1},
    };
}
label caption(Place place, float size) {
    return {.place = place, .font_size = size, .align = Align::centre, .outline = 1};
}

}  // namespace

MinimapUI::MinimapUI(const Place& where)
    : Control(space{
          .name = "MinimapUI",
          .place = where,
          .min_size = {MINIMAP_SIZE, MINIMAP_SIZE},
      }) {
    constexpr float LETTERS = 88, CAPTIONS = 98;
    // Clips its children to a circle. All dots are added to this disc, so none can show beyond the
    // rim.
    add(_disc = control{.place = fill_parent, .clipping = Clipping::circle}(
            panel{
                .pointer = Pointer::ignore,
                .style = BoxStyle{.fill = {0, 0, 0, 0.75f}, .radius = MINIMAP_RADIUS},
            },
            painting{
                .pointer = Pointer::stop,
                .paint = {this, [](const Canvas&, Vec2) {}},
                .pointed = {this, &MinimapUI::click}},
            _player =
                panel{
                    .place = top_left(Vec2(MINIMAP_RADIUS - 3)),
                    .min_size = {6, 6},
                    .pointer = Pointer::ignore,
                    .style = BoxStyle{.fill = {0, 1, 1}},
                }
        ));
    // Lets the square turn about its own middle, so it stays in the middle of the map.
    _player->pivot = Vec2(0.5f);
    // Down is positive, so north is (0, -1). At 88 from the middle the letters stand outside the
    // ring, whose radius is 78.
    for (const auto& [text, way] : {std::pair("N", Vec2(0, -1)), {"S", {0, 1}}, {"E", {1, 0}}, {"W", {-1, 0}}})
        add(letter(text, way * LETTERS));
    _map_name = add(caption({.parent_point = {0.5f, 0.5f}, .own_point = {0.5f, 1}, .offset = {0, -CAPTIONS}}, 10));
    _coordinates = add(caption({.parent_point = {0.5f, 0.5f}, .own_point = {0.5f, 0}, .offset = {0, CAPTIONS}}, 9));
}

void MinimapUI::draw(const Canvas& canvas) const {
    const Vec2 middle = Vec2(MINIMAP_RADIUS);
    const auto ring = [&](float radius, Color color, float width) {
        canvas.arc(middle, radius, 0, 2 * PI, color, width);
    };
    ring(RING, GOLD_BORDER_COLOR, BORDER_WIDTH);
    ring(RING + 1, GOLD_BORDER_OUTER, 2);
    ring(MINIMAP_RADIUS - 1, GOLD_BORDER_OUTER, 1);
    // Four short strokes across the ring at 45, 135, 225 and 315 degrees, halfway between the
    // letters.
    for (float turn = PI / 4; turn < 2 * PI; turn += PI / 2) {
        const Vec2 way = {std::cos(turn), std::sin(turn)};
        canvas.line(middle + way * (RING - 2), middle + way * (RING + 2), GOLD_BORDER_COLOR, 2);
    }
}

// ---- The player ----

void MinimapUI::set_map_name(const std::string& map_name) { _map_name->text = map_name; }
void MinimapUI::set_player_rotation(float rot) { _player->angle = rot; }

void MinimapUI::update_player_position(Vec2 pos) {
    player_position = pos;
    _coordinates->text = fill_text("X: %d  Y: %d", int(pos.x), int(pos.y));
    // The player never moves on the map, so each of his steps shifts every marker, even those
    // whose own place is unchanged.
    for (const auto& [id, entity] : _entities) put(entity);
    for (const Marker& target : _quest_targets) put(target);
}

// ---- Markers ----

MinimapUI::Marker MinimapUI::marker(Vec2 place, float side, Color color, const std::string& tooltip) {
    Panel& dot = _disc->add(panel{
        .min_size = Vec2(side),
        .pointer = Pointer::ignore,
        .tooltip = tooltip,
        .style = BoxStyle{.fill = color},
    });
    const Marker made = {place, dot};
    put(made);
    return made;
}

// Turns the way from the player into pixels. At a scale of 0.12 a marker 100 units to the east
// lies 12 pixels right of the middle, at x = 87.
void MinimapUI::put(const Marker& marker) const {
    const Vec2 way = (marker.place - player_position) * MINIMAP_SCALE;
    // Dots are hidden from 71 pixels on, which is about 592 units at a scale of 0.12. Hidden ones
    // are kept and return when the player comes closer.
    marker.dot->visible = glm::length(way) < MINIMAP_RADIUS - ENTITY_DOT_SIZE;
    marker.dot->place = top_left(glm::clamp(way + MINIMAP_RADIUS, 0.0f, MINIMAP_SIZE - ENTITY_DOT_SIZE));
}

void MinimapUI::add_entity(int entity_id, int entity_type, Vec2 position) {
    // An id that is already known keeps its dot, colour and place; update_entity() is the way to
    // move it.
    if (!_entities.contains(entity_id)) _entities[entity_id] = marker(position, ENTITY_DOT_SIZE, color_of(entity_type));
}

void MinimapUI::update_entity(int entity_id, Vec2 position) {
    const auto known = _entities.find(entity_id);
    if (known == _entities.end()) return;
    known->second.place = position;
    put(known->second);
}

void MinimapUI::remove_entity(int entity_id) {
    // For an unknown id extract() gives an empty handle, and nothing happens.
    if (const auto known = _entities.extract(entity_id)) known.mapped().dot->free();
}

void MinimapUI::clear_entities() {
    // The map is emptied first and the loop runs over what it held, so no entry is left that
    // points to a freed dot.
    for (const auto& [id, entity] : std::exchange(_entities, {})) entity.dot->free();
}

void MinimapUI::add_quest_target(Vec2 pos, const std::string& quest_name) {
    constexpr Color YELLOW = {1, 0.85f, 0.2f};
    // One dot for a place: a second target at the same spot is left out, and the first keeps its
    // tooltip.
    if (!find_in(_quest_targets, pos, &Marker::place)) _quest_targets.push_back(marker(pos, 6, YELLOW, quest_name));
}

void MinimapUI::clear_quest_targets() {
    for (const Marker& target : std::exchange(_quest_targets, {})) target.dot->free();
}

// ---- What the player does ----

void MinimapUI::click(const PointerEvent& event) {
    // The reverse of put(): at a scale of 0.12, a press 12 pixels right of the middle means 100
    // units east of the player. Corners of the square outside the circle do not count.
    const Vec2 way = event.position - MINIMAP_RADIUS;
    if (event.kind != PointerEvent::press || event.button != 1 || glm::length(way) > MINIMAP_RADIUS) return;
    minimap_clicked.emit(player_position + way / MINIMAP_SCALE);
}

bool MinimapUI::world_key(const KeyEvent& event) {
    if (!event.pressed || (event.key != Key::z && event.key != Key::x)) return false;
    const float step = event.key == Key::z ? ZOOM_STEP : -ZOOM_STEP;
    // From 0.12 four presses of X give 0.10, 0.08, 0.06 and then 0.05, the lower bound. That bound
    // lies above zero, as click() divides by the scale.
    MINIMAP_SCALE = std::clamp(MINIMAP_SCALE + step, ZOOM_MIN, ZOOM_MAX);
    log_line("[Minimap] Zoom: %.2f", MINIMAP_SCALE);
    return true;
}
