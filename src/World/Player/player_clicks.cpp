// What the player points at and clicks in the world.
#include <glm/geometric.hpp>

#include "engine/scene/ray_cast.h"
#include "engine/ui/control.h"
#include "src/Services/cursor_manager.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Ground/ground_item.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

bool WorldManager::raw_key(const KeyEvent& event) {
    const bool in_a_window = screen.focus;  // there it leads to the next field or button
    // Holding the key down doesn't run through the targets, since repeated events are left out.
    if (event.key == Key::tab && event.pressed && !event.repeated && !in_a_window) _tab_target();
    return false;
}

bool WorldManager::raw_pointer(const PointerEvent& event) {
    constexpr double HOVER_EVERY = 0.05;
    if (event.kind == PointerEvent::motion) {
        _to_hover -= _last_delta;
        if (_to_hover > 0) return false;
        _to_hover = HOVER_EVERY;
        hover(event.position);
    }
    if (event.kind != PointerEvent::press || event.button != 1 || touch_mode) return false;
    // A press on a control stops here, or he would also walk to the ground behind the button.
    if (const Control* control = screen.hit(event.position)) {
        log_line("[WM] click bloccat da UI: %s", control->name);
        return false;
    }
    if (auto* cursor = service<CursorManager>()) cursor->spawn_click_feedback(event.position);
    click(event.position);
    return false;
}

// Empty if the point is off the screen, there is no camera or the ray hits nothing. An actor is
// itself the body that was hit, while an item is the parent of its body. With neither, the place
// is still given, and click takes it as ground.
std::optional<WorldManager::Pointed> WorldManager::pointed_at(Vec2 screen_pos) const {
    const bool seen = Rect{{}, screen.size}.contains(screen_pos);
    const Camera* eye = seen && _camera ? _camera->get_camera() : nullptr;
    const auto hit = eye ? cast_ray(eye->ray(screen_pos)) : std::nullopt;
    if (!hit) return {};
    return Pointed{
        .actor = dynamic_cast<Entity*>(hit->body),
        .item = dynamic_cast<GroundItem*>(hit->body->parent()),
        .place = hit->point,
    };
}

// Empty for bare ground and for items as well, not just for a miss.
std::optional<u32> WorldManager::entita_sotto(Vec2 screen_pos) const {
    const auto pointed = pointed_at(screen_pos);
    return pointed && pointed->actor ? std::optional(pointed->actor->entity_id) : std::nullopt;
}

void WorldManager::click(Vec2 screen_pos) {
    constexpr float STEP = 0.4f;
    const auto pointed = pointed_at(screen_pos);
    if (!pointed) return;
    // Whoever stands there goes before the ground, so a click on an actor or an item doesn't start
    // a walk from here.
    if (pointed->actor) return entity_clicked.emit(pointed->actor->entity_id);
    if (pointed->item) return ground_item_clicked.emit(pointed->item->vid);
    if (!player_node) return;
    // Has to come before the distance is measured, because it sets click_target, with the height
    // of the ground.
    walk_to(pointed->place);
    const Vec3 way = click_target - player_node->position;
    // Measured without the height. A click 0.3 m away still moves him, but ground_clicked isn't
    // sent for so short a way.
    if (glm::length(from_above(way)) >= STEP) ground_clicked.emit(click_target);
}

void WorldManager::hover(Vec2 screen_pos) {
    if (!_camera) return;
    auto shown = EntityType::PLAYER;  // for whom the cursor is the usual arrow
    if (!screen.hit(screen_pos)) {
        // A miss becomes an empty Pointed, so the name that showed before is cleared and the
        // cursor goes back to the arrow.
        const Pointed pointed = pointed_at(screen_pos).value_or(Pointed());
        auto& pointed_vid = RegoleNomi::sguardo().vid_sotto_mouse;  // whose name then shows
        pointed_vid = pointed.actor ? std::optional(pointed.actor->entity_id) : std::nullopt;
        if (pointed.actor) shown = pointed.actor->entity_type;
        if (pointed.item) shown = EntityType::ITEM;
    }
    if (auto* cursor = service<CursorManager>()) cursor->set_cursor_for_entity_type(int(shown));
}

// The nearest one, but another than the last time if there is another. Slain beasts are no targets, and neither are
// companions: there is nothing that one could do with them.
void WorldManager::_tab_target() {
    constexpr float REACH = 50;
    if (!player_node) return;
    std::vector<Entity*> near = get_entities_in_radius(player_node->position, REACH, true);
    std::erase_if(near, [](const Entity* actor) {
        const bool slain = actor->entity_type == EntityType::MONSTER && !actor->is_alive;
        return slain || actor->notes.get<BuffCompanion>();
    });
    // Stable, so that actors at the same distance keep their order and the choice doesn't jump
    // between them.
    std::ranges::stable_sort(near, {}, [this](const Entity* actor) {
        return glm::distance(actor->position, player_node->position);
    });
    if (near.empty()) return;
    // With A at 5 m, B at 8 m and C at 12 m, all standing still, repeated presses give A, B, A. If
    // A is alone, it is chosen again.
    const bool again = near[0]->entity_id == _last_tab_target && near.size() > 1;
    _last_tab_target = near[again ? 1 : 0]->entity_id;
    entity_clicked.emit(*_last_tab_target);
}

// The limit shrinks to the distance of each monster found, so the last one kept is the nearest.
// The comparison is strict: one at exactly max_dist doesn't count, and of two equally near the
// first stays. Empty without a player or when none is in reach.
std::optional<u32> WorldManager::mostro_piu_vicino(float max_dist) const {
    std::optional<u32> nearest;
    if (!player_node) return nearest;
    for (const Entity* actor : entities()) {
        const float distance = glm::distance(actor->position, player_node->position);
        if (actor->entity_type != EntityType::MONSTER || !actor->is_alive || distance >= max_dist) continue;
        max_dist = distance;
        nearest = actor->entity_id;
    }
    return nearest;
}
