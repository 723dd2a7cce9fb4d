/*
 * Shows small balls that go in a straight line between two points fixed at the start. spawn_fly
 * takes a hidden ball from the pool, or makes an extra one if all are flying, and fly() sets its
 * look and its time from a row of the table. From then on update() moves it until it arrives,
 * hides and stops updating. Being hidden is also what marks a ball as free, so visibility must not
 * be changed for other reasons.
 */
#include "src/World/Effects/flying_object_manager.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

#include "engine/core/tree.h"

namespace {

struct FlyLook {
    Color color;
    Color emission;
    float energy;
    float size;   // metres
    float speed;  // a second
    bool shrinks = true;
};

// Rows are found by their position, so they must stand in the order of FlyType. A new type needs
// its row at the same place, and a larger array.
const std::array<FlyLook, 20> FLY_CONFIG = {{
    {{1, 1, 1}, {1, 1, 1}, 1, 0.05f, 15, false},                        // NONE
    {{1, 0.5f, 0.1f}, {1, 0.8f, 0}, 4, 0.12f, 8},                       // FIREWORK
    {{1, 0.3f, 0}, {1, 0.5f, 0}, 5, 0.1f, 12},                          // FIREWORK_ROCKET
    {{0.6f, 0.4f, 1}, {0.8f, 0.5f, 1}, 3, 0.08f, 18},                   // MAGIC_ATTACK
    {{1, 0.9f, 0.7f}, {1, 0.9f, 0.5f}, 2, 0.06f, 22, false},            // ATTACK
    {{1, 0.5f, 0.2f}, {1, 0.4f, 0.1f}, 2.5f, 0.07f, 20, false},         // COUNTER_ATTACK
    {{0.3f, 1, 0.4f}, {0.2f, 1, 0.3f}, 3, 0.06f, 12},                   // HP_SMALL
    {{0.1f, 1, 0.2f}, {0, 1, 0.1f}, 5, 0.1f, 10},                       // HP_BIG
    {{0.3f, 0.5f, 1}, {0.2f, 0.4f, 1}, 3, 0.06f, 12},                   // SP_SMALL
    {{0.1f, 0.3f, 1}, {0, 0.2f, 1}, 5, 0.1f, 10},                       // SP_BIG
    {{1, 1, 0.3f}, {1, 1, 0.2f}, 3, 0.06f, 10},                         // EXP_SMALL
    {{1, 0.85f, 0.1f}, {1, 0.9f, 0}, 5, 0.12f, 8},                      // EXP_BIG
    {{0.9f, 0.3f, 1}, {1, 0.3f, 1}, 4, 0.09f, 16},                      // MAGIC_SPELL
    {{1, 0.95f, 0.6f}, {1, 1, 0.4f}, 3, 0.08f, 18},                     // ENERGY
    {{0.7f, 0.9f, 1}, {0.6f, 0.85f, 1}, 6, 0.04f, 30},                  // CHAIN_LIGHTNING
    {{0.5f, 0.7f, 1}, {0.4f, 0.65f, 1}, 4, 0.07f, 25},                  // MAGIC_BOLT
    {{0.75f, 0.6f, 0.3f}, {0.9f, 0.7f, 0.4f}, 1.5f, 0.04f, 28, false},  // ARROW
    {{1, 0.6f, 0.2f}, {1, 0.7f, 0.1f}, 3.5f, 0.08f, 20},                // SHAMAN_ATTACK
    {{0.8f, 1, 0.5f}, {0.7f, 1, 0.4f}, 4, 0.1f, 16},                    // ENERGY_BALL
    {{1, 0.8f, 0.3f}, {1, 0.9f, 0.2f}, 3, 0.08f, 18},                   // SKILL_EFFECT
}};

// A negative type turns into a huge size_t, so the one comparison catches both ends. What lies
// outside looks like ATTACK.
const FlyLook& look_of(FlyType type) {
    const auto row = size_t(type);
    return FLY_CONFIG[row < FLY_CONFIG.size() ? row : size_t(FlyType::ATTACK)];
}

// Made at the first call and shared from then on. The size of a ball comes from its node's scale,
// so one mesh does for all.
std::shared_ptr<const Mesh> ball() {
    static const auto mesh = make_mesh({sphere_surface(1)});
    return mesh;
}

}  // namespace

// Hidden until it flies, and again as soon as it is there.
class FlyingObject : public MeshNode, public EveryFrame {
public:
    // Each ball has a material of its own, because fly() recolours it in place. A shared one would
    // change the balls that are already on their way.
    explicit FlyingObject(bool one_way)
        : MeshNode(mesh_node{
              .visible = false,
              .casts_shadow = false,
              .mesh = ball(),
              .material = make_material(standard_material{.lit = false}),
          }),
          _one_way(one_way) {
        updating = false;
    }

    void fly(Vec3 from, Vec3 to, const FlyLook& look) {
        constexpr float SHOWN_LARGER = 20, SHORTEST = 0.05f, UPRIGHT = 0.99f;
        // The cast holds because the constructor put a StandardMaterial here. Whoever replaces the
        // material must keep to that type.
        auto& own = static_cast<StandardMaterial&>(*material);
        own.color = look.color;
        own.emission = look.emission;
        own.emission_energy = look.energy;
        _from = position = from;
        _to = to;
        _size = look.size * SHOWN_LARGER;
        _shrinks = look.shrinks;
        // An ARROW, at 28 metres a second, takes 0.5 seconds for 14 metres. The lower limit keeps
        // update() from dividing by zero when both places are the same.
        _seconds = std::max(SHORTEST, glm::distance(from, to) / look.speed);
        _passed = 0;
        scale = Vec3(_size);
        // Without a distance there is no direction, and the ball keeps the rotation that it had. A
        // way that is almost vertical takes x as its upward axis, since UP would be nearly
        // parallel to it.
        if (const Vec3 way = unit(to - from); way != Vec3(0))
            rotation = facing(way, std::abs(way.y) > UPRIGHT ? Vec3(1, 0, 0) : UP);
        visible = updating = true;
    }

private:
    void update(double delta) override {
        constexpr float SHRINKS_FOR = 0.8f;  // of its way, to half its size
        // Held at _seconds, so that the last step lands on the target instead of beyond it, and
        // the test for arrival below is met.
        _passed = std::min(_passed + float(delta), _seconds);
        position = glm::mix(_from, _to, _passed / _seconds);
        // At 40% of the way it has 0.75 of its size, and from 80% on it stays at half.
        if (_shrinks) scale = Vec3(_size * (1 - 0.5f * std::min(_passed / (SHRINKS_FOR * _seconds), 1.0f)));
        if (_passed < _seconds) return;
        visible = updating = false;
        // Only at the end of the frame, because the ball is still inside its own update().
        if (_one_way) free_at_frame_end();
    }

    const bool _one_way;
    Vec3 _from = {}, _to = {};
    float _size = 1, _seconds = 1, _passed = 0;
    bool _shrinks = false;
};

FlyingObjectManager::FlyingObjectManager() : Node("FlyingObjectManager") {
    auto& pool = add(node3d{.name = "FlyPool"});
    // These aren't one-way: they hide on arrival but stay, to be flown again.
    for (Ref<FlyingObject>& object : _pool) object = pool.add<FlyingObject>(false);
}

// With all 40 on their way, an extra ball goes below the tree's root and frees itself on arrival.
// The caller must let the ball fly at once: until then it is still hidden, and the next call could
// return the same one.
FlyingObject& FlyingObjectManager::free_object() {
    const auto free = std::ranges::find_if(_pool, [](FlyingObject* object) { return !object->visible; });
    return free != _pool.end() ? **free : tree().root().add<FlyingObject>(true);
}

void FlyingObjectManager::spawn_fly(Vec3 from, Vec3 to, FlyType type) { free_object().fly(from, to, look_of(type)); }

// Both places are read once, at the start, so a target that walks on isn't followed. If either
// node is null, nothing flies.
void FlyingObjectManager::spawn_fly_entity(const Node3D* shooter, const Node3D* target, FlyType type) {
    constexpr float HAND = 1.2f, CHEST = 1;
    if (!shooter || !target) return;
    spawn_fly(shooter->world_position() + UP * HAND, target->world_position() + UP * CHEST, type);
}

FlyType FlyingObjectManager::server_type_to_fly_type(int number) {
    // 0 to 18 become the type of that number. Anything else, 19 included, ends as SKILL_EFFECT.
    return number >= 0 && number < int(FlyType::SKILL_EFFECT) ? FlyType(number) : FlyType::SKILL_EFFECT;
}
