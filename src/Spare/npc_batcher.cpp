/*
 * Gathers placements by vnum into instanced meshes, one child node for each vnum. At intervals it
 * shows or hides all groups together, measured from the batcher's own position and not from each
 * copy.
 */
#include "src/Spare/npc_batcher.h"

#include <glm/geometric.hpp>

#include "engine/text/fill.h"

bool NPCBatcher::add_npc_instance(int vnum, std::shared_ptr<const Mesh> mesh, const Mat4& transform) {
    Ref<InstancedMesh>& group = _groups[vnum];
    // The mesh counts only on the first call for a vnum; later calls reuse the group's.
    if (!group) group = add(instanced_mesh{.name = fill_text("MMI_VNUM_%d", vnum), .mesh = std::move(mesh)});
    if (group->instances.size() >= MAX_INSTANCES_PER_GROUP) return false;
    group->instances.push_back({.place = transform});
    return true;
}

int NPCBatcher::get_total_instances() const {
    size_t total = 0;
    for (const auto& [_, group] : _groups) total += group->instances.size();
    return int(total);
}

void NPCBatcher::clear_all() {
    for (const auto& [_, group] : _groups) group->free_at_frame_end();
    // Emptied at once, though the nodes last until the frame ends, so a new add starts a fresh
    // group.
    _groups.clear();
}

void NPCBatcher::update(double delta) {
    _lod_timer -= delta;
    if (_lod_timer > 0) return;
    _lod_timer = lod_check_interval;
    const bool near = glm::distance(world_position(), _player_pos) <= lod_visible_distance;
    for (const auto& [_, group] : _groups) group->visible = near;
}
