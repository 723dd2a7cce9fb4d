// How keys, stick and clicks move the player's character. It walks at once, and the server is told.
#include <cmath>
#include <glm/geometric.hpp>

#include "engine/platform/platform.h"
#include "engine/ui/control.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

constexpr float SPEED = 8;  // metres a second

}  // namespace

void WorldManager::read_movement() {
    struct Way {
        const char* action;
        Vec2 on_screen;  // to the right, and down
    };
    constexpr Way WAYS[] = {
        {"move_up", {0, -1}},
        {"move_down", {0, 1}},
        {"move_left", {-1, 0}},
        {"move_right", {1, 0}},
    };
    _screen_direction = analog_move;
    const bool walks = !screen.keeps_keys();
    for (const Way& way : WAYS)
        if (walks && tree().input.held(way.action)) _screen_direction += way.on_screen;

    const Vec3 forwards = _camera ? _camera->get_direzione_avanti() : Vec3(0, 0, -1);
    const Vec3 right = _camera ? _camera->get_direzione_destra() : Vec3(1, 0, 0);
    move_direction = unit(right * _screen_direction.x - forwards * _screen_direction.y);
    is_moving = move_direction != Vec3(0);
    if (is_moving) click_moving = false;
}

Walk WorldManager::walk_to(Vec3 place) {
    if (!click_moving) _way = {};
    click_target = on_ground(place.x, place.z);
    click_moving = true;
    _way.lead_to(*this, click_target);
    return {*this, click_target};
}

Vec3 WorldManager::wanted_velocity(Player& player, double delta) {
    constexpr float THERE = 0.3f;
    if (is_moving) {
        if (_camera) _camera->auto_rotazione(_screen_direction, delta);
        return move_direction * SPEED;
    }
    if (!click_moving) return {};
    if (glm::distance(from_above(click_target), from_above(player.position)) <= THERE) {
        click_moving = false;
        player.settle_at({click_target.x, player.position.y, click_target.z}, SPEED);
        return {};
    }
    const auto next = _way.leads_to(click_target) ? _way.next(*this, delta) : click_target;
    click_moving = next.has_value();
    return next ? unit(levelled(*next - player.position)) * SPEED : Vec3(0);
}

// A slow frame is walked in several steps: one long one would end behind a wall, or beyond the clicked place. After an
// endless one he goes on from where he was seen: to the server, making up for it would look like a leap.
void WorldManager::walk(Player& player, double delta) {
    constexpr double LONGEST = 1.0 / 30, ENDLESS = 0.5;
    delta = std::min(delta, ENDLESS);
    const int steps = std::max(1, static_cast<int>(std::ceil(delta / LONGEST - 0.01)));
    for (int i = 0; i < steps; ++i) move_player(player, delta / steps);
}

void WorldManager::move_player(Player& player, double delta) {
    constexpr float HELD = 0.1f;  // who gets less far than this part of his way runs on the spot
    if (player.usando_skill) {
        player.velocity = {};
        return;
    }
    const Vec3 wanted = wanted_velocity(player, delta);
    if (wanted == Vec3(0)) {
        player.velocity = {};
        return;
    }
    player.go_on_from_here();
    const Vec3 before = player.position;
    step(player, possible_velocity(player, wanted, delta), delta);
    const float progress = glm::dot(levelled(player.position - before), unit(wanted));
    if (progress < HELD * glm::length(wanted) * float(delta)) player.velocity = wanted;
    player.position = on_ground(player.position.x, player.position.z);
    player.turn_to(wanted);
    player_moved.emit(player.position.x, player.position.z);
}

CollisioniKalvo& WorldManager::things() {
    auto* objects = child<BuildingLoader>();
    return objects ? objects->collisioni : _no_objects;
}

bool WorldManager::is_free_way(Vec3 from, Vec3 to) {
    constexpr float LONGEST = 0.25f;  // a longer one would jump over walls
    constexpr float FARTHEST = 2000;  // servers may put somebody anywhere, and the game would stand still meanwhile
    const Vec3 way = levelled(to - from);
    if (!(glm::length(way) < FARTHEST)) return false;
    const int steps = std::max(1, static_cast<int>(std::ceil(glm::length(way) / LONGEST)));
    const Vec3 step = way / float(steps);
    for (int i = 0; i < steps; ++i) {
        const Vec3 at = from + step * float(i), next = at + step;
        const CollisionMove move = things().avanza(on_ground(at.x, at.z), step, &_maps, player_node->job(), 1);
        if (move.mov != step || _maps.is_blocked(next.x, next.z)) return false;
    }
    return true;
}

Vec3 WorldManager::possible_velocity(Player& player, Vec3 wanted, double delta) {
    if (delta <= 0) return wanted;
    const i64 began = platform.microseconds();
    CollisioniKalvo& around = things();
    const std::vector<BodySphere> mount = player.sfere_corpo_cavalcatura();
    const auto move = around.avanza(player.position, wanted * float(delta), &_maps, player.job(), delta, mount);
    ultimo_esito_collisione = around.ultimo_esito;

    costo_collisioni_us = platform.microseconds() - began;
    costo_collisioni_max_us = std::max(costo_collisioni_max_us, costo_collisioni_us);
    costo_collisioni_tot_us += costo_collisioni_us;
    ++passi_collisioni;
    return move.mov / float(delta);
}

// Things without a collision of their own may still stand in the way. The ground doesn't: its height is looked up.
void WorldManager::step(Player& player, Vec3 velocity, double delta) {
    player.velocity = velocity;
    if (velocity == Vec3(0)) return;
    const Vec3 before = player.position;
    player.exceptions = {ground_body()};
    player.slide(delta);
    const Vec3 straight = before + velocity * float(delta);
    if (_maps.is_blocked(player.position.x, player.position.z) && !_maps.is_blocked(straight.x, straight.z))
        player.position = {straight.x, player.position.y, straight.z};
}
