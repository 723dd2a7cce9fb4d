// The way to a dungeon: now and then a compass lights up at the player's feet, until he is near.
#include <cmath>
#include <glm/geometric.hpp>

#include "engine/core/wait.h"
#include "src/Client/game_client.h"
#include "src/Packets/subjects.h"
#include "src/Services/logger.h"
#include "src/World/Effects/effetti_attore.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

const std::string COMPASS = "d:/orvu work/effect/etc/compass/appear_middle.mse";

// Goes with the map.
class Compass : public Node {
public:
    Compass(WorldManager& world, Vec2 to) : Node("Compass"), _world(world), _to(to) {}

private:
    void entered() override { show_way(); }

    // Worked out anew at each call, because the player walks on while the goal stays.
    Vec2 way() const { return _to - from_above(_world.player_node->position); }

    // Runs once a second: it points at seconds 0, 21, 42 and so on, but tests the distance every
    // time, so the compass goes soon after arrival. Being 60 and 50 metres off adds up to 110 and
    // goes on; 60 and 30 make 90 and end it.
    Task show_way() {
        constexpr int EVERY = 21;    // seconds
        constexpr float NEAR = 100;  // metres, along both axes together
        for (int second = 0; _world.player_node; ++second) {
            if (second % EVERY == 0) point();
            co_await seconds(1);
            // The player is looked for again because he may have gone during the wait, and way()
            // reads his position.
            if (!_world.player_node || std::abs(way().x) + std::abs(way().y) < NEAR) break;
        }
        free();
    }

    void point() {
        // A vector of no length has no direction, and normalizing it would divide by zero.
        if (way() == Vec2()) return;
        const Vec2 direction = glm::normalize(way());
        // North is towards negative y. The clamp keeps a rounding error just past 1 from making
        // acos give NaN.
        const float beside_north = glm::degrees(std::acos(glm::clamp(-direction.y, -1.0f, 1.0f)));
        // acos gives 0 to 180 and cannot tell west from east, so a goal to the west is counted the
        // other way round. Due west: 90 becomes 270, and the effect is turned by 540 - 270 = 270
        // degrees. Due north: 0, turned by 180.
        const float angle = direction.x < 0 ? 360 - beside_north : beside_north;
        EffettiAttore::nel_mondo(_world, COMPASS, _world.player_node->position, std::fmod(540 - angle, 360.0f));
    }

    WorldManager& _world;
    const Vec2 _to;
};

struct Anything : Packet<4> {
    u8 kind = at(3);
};
void tell_kind(GameClient&, const Anything& p) { Logger::net("DUNGEON sub=%d (non gestito)", p.kind); }
void begin_time_attack(GameClient&, const Anything&) { Logger::net("DUNGEON time attack start"); }

struct Destination : Packet<12> {
    u32 x = at(4);
    u32 y = at(8);
};
void show_destination(GameClient& gc, const Destination& p) {
    Logger::net("DUNGEON destination x=%d y=%d", p.x, p.y);
    if (!gc.world_manager) return;
    // A new destination takes the place of the old one, so that two compasses do not point
    // different ways.
    if (auto* earlier = gc.world_manager->child<Compass>()) earlier->free();
    gc.world_manager->add<Compass>(*gc.world_manager, place_as_told(p.x, p.y));
}

const PacketTable<GameClient> DUNGEON = {
    {.kind_at = 3, .otherwise = tell_kind},
    {{0, begin_time_attack}, {1, show_destination}},
};

const PacketSubject COMPASSES = {{GC_DUNGEON, DUNGEON}};

}  // namespace
