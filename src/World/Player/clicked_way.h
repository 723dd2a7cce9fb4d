// Leads the player's character to where he has clicked on the ground, around the corners of houses too; and in the same
// way to whom he wants to fight. At a wall that no way leads around, he stops.
//
//     world.child<ClickedWay>()->lead_to(enemy.position);
#pragma once

#include "engine/core/node.h"
#include "src/World/Player/way_there.h"

class WorldManager;

class ClickedWay : public Node, public EveryFrame {
public:
    explicit ClickedWay(WorldManager& its_world);

    void lead_to(Vec3 place);
    Vec3 goal() const;  // of his way, however often he turns

private:
    void update(double delta) override;
    void stop_at_wall(double delta);

    WorldManager& _world;
    std::optional<Vec3> _place;  // nothing: he goes nowhere, or somebody else leads him
    Vec3 _next = {};             // where he turns, or the place itself
    WayThere _way;
    float _nearest = 0;  // that he has come to _next
    double _held = 0;    // since then
};
