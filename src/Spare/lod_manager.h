// Shows less of things the further away the player is, and in the end nothing. Nothing calls it: actors do this
// themselves, see entity_detail.cpp.
//
//     detail.register_node(camp_fire);
//     detail.update_player_position(place);
#pragma once

#include <array>
#include <vector>

#include "engine/scene/node3d.h"

class LODManager : public Node, public EveryFrame {
public:
    static constexpr std::array LOD_DISTANCES = {20.0f, 40.0f, 80.0f};  // metres, to where each level ends
    static constexpr double LOD_UPDATE_INTERVAL = 0.5;

    LODManager() : Node("LODManager") {}

    void update_player_position(Vec3 pos) { _player_pos = pos; }
    void register_node(Node3D& node);
    void unregister_node(const Node3D& node);

    struct Stats {
        int lod0 = 0, lod1 = 0, lod2 = 0, hidden = 0;  // things that are still there
        int total = 0;                                 // that were registered
    };
    Stats get_stats() const;

private:
    void update(double delta) override;
    int level_of(const Node3D& node) const;

    std::vector<Ref<Node3D>> _managed_nodes;
    Vec3 _player_pos = {};
    double _timer = 0;
};
