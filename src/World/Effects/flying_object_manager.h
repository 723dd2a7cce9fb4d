// Small glowing balls that fly from one place to another: arrows, bolts, what heals and what one has learned.
//
//     service<FlyingObjectManager>()->spawn_fly(from, to, FlyType::HP_SMALL);
//
// What the server orders to fly is played by VoloKalvo, from the game's content.
#pragma once

#include <array>

#include "engine/scene/mesh_node.h"

enum class FlyType {
    NONE,
    FIREWORK,
    FIREWORK_ROCKET,
    MAGIC_ATTACK,
    ATTACK,
    COUNTER_ATTACK,
    HP_SMALL,
    HP_BIG,
    SP_SMALL,
    SP_BIG,
    EXP_SMALL,
    EXP_BIG,
    MAGIC_SPELL,
    ENERGY,
    CHAIN_LIGHTNING,
    MAGIC_BOLT,
    ARROW,
    SHAMAN_ATTACK,
    ENERGY_BALL,
    SKILL_EFFECT,
};

class FlyingObject;

class FlyingObjectManager : public Node {
public:
    static constexpr int POOL_SIZE = 40;

    FlyingObjectManager();

    void spawn_fly(Vec3 from, Vec3 to, FlyType type = FlyType::ARROW);
    void spawn_fly_entity(const Node3D* shooter, const Node3D* target, FlyType type = FlyType::ARROW);
    static FlyType server_type_to_fly_type(int number);

private:
    FlyingObject& free_object();

    std::array<Ref<FlyingObject>, POOL_SIZE> _pool;
};
