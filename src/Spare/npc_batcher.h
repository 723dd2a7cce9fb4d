// Draws many copies of one mesh at once, a group for each vnum. Nothing calls it: see gruppi_statici.h for what stands
// still, and the renderer draws together what looks the same.
//
//     crowd.add_npc_instance(20016, guard_mesh, place);
#pragma once

#include <map>

#include "engine/scene/instanced_mesh.h"

class NPCBatcher : public Node3D, public EveryFrame {
public:
    static constexpr size_t MAX_INSTANCES_PER_GROUP = 32;

    NPCBatcher() : Node3D(node3d{.name = "NPCBatcher"}) {}

    float lod_visible_distance = 80;  // metres from the batcher to the player
    double lod_check_interval = 1;

    bool add_npc_instance(int vnum, std::shared_ptr<const Mesh> mesh, const Mat4& transform);  // false: it is full
    int get_total_instances() const;
    int get_group_count() const { return int(_groups.size()); }
    void clear_all();
    void set_player_pos(Vec3 pos) { _player_pos = pos; }

private:
    void update(double delta) override;

    std::map<int, Ref<InstancedMesh>> _groups;
    Vec3 _player_pos = {};
    double _lod_timer = lod_check_interval;
};
