// What the character walks into on the tour of the warp scenario: a wall of its own, a building, a blocked cell, or
// whatever lies so many metres away along x and z ("10,-5"). One reads there what stopped him, and what finding that
// out took.
#include <cmath>
#include <glm/geometric.hpp>
#include <limits>

#include "engine/core/turn.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/ray_cast.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/warp.h"
#include "src/Network/network_manager.h"
#include "src/Services/metre.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Objects/object_frame.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

// The wall is found again by this name in touch and tell_touch; that it exists is what turns on
// their extra lines.
constexpr auto WALL = "MuroProva";
constexpr Vec3 TO_WALL = {5, 0, 0};

// A little further than the thing, so that he would have to walk through it.
Vec3 beyond(Vec3 way) {
    // Height is dropped first, as he walks on the ground. (3, 0, 4) is 5 long and becomes (5.4, 0,
    // 7.2), which is 9 long.
    constexpr float FURTHER = 4;
    return levelled(way) + FURTHER * unit(levelled(way));
}

std::string name_of(const Node* node) { return node ? node->name : "-"; }

// The latest of his contacts, or null when he touches nothing; name_of makes a "-" of that.
const StaticBody* last_touched(const Player& player) {
    return player.contacts().empty() ? nullptr : player.contacts().back().body;
}

}  // namespace

// ---- Where to ----

std::optional<Vec3> LiveTestWarp::way_to(const std::string& thing) {
    // The three words are tried first, then a pair such as "10,-5", which gives (10, 0, -5). A
    // lone "7" would be read as both x and z, which is why the number of parts is checked too.
    // Anything else gives no way, and the tour hunts instead.
    if (thing == "muro") return way_to_new_wall();
    if (thing == "edificio") return way_to_building();
    if (thing == "blocco") return way_to_blocked_cell();
    const auto numbers = split(thing, ',');
    const auto x = read_number<float>(numbers.front()), z = read_number<float>(numbers.back());
    if (numbers.size() == 2 && x && z) return Vec3(*x, 0, *z);
    log("TOCCO '%s' non capito", thing);
    return {};
}

// The wall stands 5 m from him along x, and he is sent 15 m that way, so 10 m past its middle.
// What is seen and what stops him are made from the same SIZE and must stay alike.
Vec3 LiveTestWarp::way_to_new_wall() {
    constexpr Vec3 SIZE = {1, 12, 14};
    gc.world_manager->add(static_body{
        .name = WALL,
        .position = own().position + TO_WALL,
        .shape = SolidBox{SIZE},
    }(mesh_node{.mesh = make_mesh({box_surface(SIZE)})}));
    return 3.0f * TO_WALL;
}

std::optional<Vec3> LiveTestWarp::way_to_building() const {
    constexpr float NEAREST = 300, FURTHEST = 6000;  // centimetres, as the buildings count
    const auto* objects = gc.world_manager->child<BuildingLoader>();
    const Vec2 here = Vec2(a_kalvo(own().position));
    const CollisioniKalvo::Placed* found = nullptr;
    // Both the limit and the best so far: it starts at 60 m and shrinks with each building found,
    // so the nearest one remains.
    float away = FURTHEST;
    for (const auto* one : objects ? objects->collisioni.oggetti() : std::vector<const CollisioniKalvo::Placed*>()) {
        const float distance = glm::distance(here, Vec2(one->origin));
        const Vec3 place = to_world(one->origin);
        if (one->kind == "T" || distance <= NEAREST || distance >= away) continue;
        // Where the ground itself is blocked, the cell might stop him before the building's own
        // shapes do, and the test would tell nothing about them.
        if (!gc.map_manager.is_blocked(place.x, place.z)) found = one, away = distance;
    }
    if (!found) return log("TOCCO nessun edificio con collisione entro 60 m"), std::nullopt;
    const Vec3 middle = to_world(found->origin);
    std::string shapes;
    for (const PlacedShape& shape : found->shapes) shapes += fill_text(shapes.empty() ? "%d" : ", %d", type_of(shape));
    constexpr auto TOLD = "TOCCO edificio vnum %d a %.1f m, centro %s, forme [%s]";
    // The distance is turned from centimetres into metres for the log; the way back to the caller
    // is in metres as well, through to_world.
    log(TOLD, found->vnum, away / METRE, text_of(from_above(middle)), shapes);
    return beyond(middle - own().position);
}

Vec3 LiveTestWarp::way_to_blocked_cell() const {
    constexpr int FURTHEST = 39, DIRECTIONS = 32;
    const Vec3 here = own().position;
    for (int radius = 2; radius <= FURTHEST; ++radius)
        for (int i = 0; i < DIRECTIONS; ++i) {
            const float angle = WHOLE_TURN * float(i) / DIRECTIONS;
            const Vec3 way = float(radius) * Vec3(std::cos(angle), 0, std::sin(angle)), cell = here + way;
            if (!gc.map_manager.is_blocked(cell.x, cell.z)) continue;
            log("TOCCO cella bloccata a %s", text_of(cell));
            return beyond(way);
        }
    // Nothing blocked around: the log says infinity, and unlike with a building he still gets a
    // way, 20 m along x.
    log("TOCCO cella bloccata a %s", text_of(Vec3(std::numeric_limits<float>::infinity())));
    return {20, 0, 0};
}

// ---- On the way ----

Task LiveTestWarp::touch(Vec3 way, int stage) {
    // He is told to walk and then watched for 6 s, with a report every half second and, near the
    // wall of our own, a line for every frame of the first 2 s, in which he should run into it.
    constexpr double LASTS = 6, EVERY = 0.5, AT_THE_WALL = 2;
    Vec3 before = own().position;
    walk(way);
    log("TOCCO tappa %d da %s verso %s", stage, text_of(from_above(before)), text_of(from_above(before + way)));
    const double began = clock();
    for (double next = began + EVERY; clock() < began + LASTS;) {
        co_await next_frame();
        const double since = clock() - began;
        if (since < AT_THE_WALL && gc.world_manager->child(WALL)) {
            const std::string touched = name_of(last_touched(own()));
            log("TOCCO fotogramma x=%.3f vel=%s urto=%s", own().position.x, text_of(own().velocity), touched);
        }
        if (clock() < next) continue;
        // Counted on from the planned time, not from now, so that late frames don't add up and
        // push the reports apart.
        next += EVERY;
        // The step is what he covered since the last report: close to 0 while he still wants to
        // walk means that something holds him.
        tell_touch(since, glm::distance(from_above(before), from_above(own().position)));
        before = own().position;
    }
    co_await photograph(fill_text("tocco_%d", stage));
    // His goal lies behind the thing, so he would go on pushing against it. The picture above is
    // taken before this, while he still does.
    gc.world_manager->click_moving = false;
    co_await pause(1);
}

void LiveTestWarp::tell_touch(double since, float step) const {
    const WorldManager& world = *gc.world_manager;
    const Player& player = own();
    const Vec3 here = player.position;
    const auto* wall = world.child<StaticBody>(WALL);
    if (wall) {
        // The ray starts above his feet and ends 5 m past the wall's middle, so as to go right
        // through it. He himself is left out, or it could hit him at the start. Any name but the
        // wall's tells what stands in between.
        const Vec3 eye = here + UP, way = wall->position + TO_WALL + UP - eye;
        const auto hit = cast_ray(
            {.origin = eye, .direction = unit(way)},
            {.length = glm::length(way), .exceptions = {gc.player()}}
        );
        log("TOCCO raggio verso il muro: %s; strati muro %d, maschera PG %d, forma capsula %.2f x %.2f disabilitata - "
            "scala %s test_move %s",
            name_of(hit ? hit->body : nullptr),
            wall->layers,
            player.mask,
            player.radius,
            player.height,
            text_of(player.scale),
            player.would_touch({3, 0, 0}));
    }
    if (const StaticBody* touched = last_touched(player)) {
        // The parent is named too, since the body's own name may not tell which thing it belongs
        // to.
        const std::string above = name_of(touched->parent());
        log("TOCCO urto fisico con %s (%s) normale %s", touched->name, above, text_of(player.contacts().back().normal));
    }
    log("TOCCO +%.1fs passo %.2f m %s in_movimento_rete=%s urti=%d muro=%s collisione=%s costo=%d us (max %d, medio "
        "%.1f su %d passi) cella_bloccata=%s",
        since,
        step,
        state(),
        gc.network_manager.is_moving(),
        player.contacts().size(),
        wall ? text_of(wall->position) : "-",
        world.ultimo_esito_collisione,
        world.costo_collisioni_us,
        world.costo_collisioni_max_us,
        double(world.costo_collisioni_tot_us) / double(std::max<i64>(1, world.passi_collisioni)),
        world.passi_collisioni,
        gc.map_manager.is_blocked(here.x, here.z));
}
