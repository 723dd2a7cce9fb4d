/*
 * Sorts registered nodes into levels by their distance from the player and hides more with each
 * level: particle emitters first, then lamps, then the node itself. The player's position has to
 * be handed in, and the work is done twice a second, not each frame. References to nodes that are
 * gone are dropped on the way.
 */
#include "src/Spare/lod_manager.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/scene/light.h"
#include "engine/scene/particle_emitter.h"

namespace {

struct TooFar {};  // the note of a part that was hidden here, and may be shown again

// The note tells a part hidden here from one that other code has switched off: the latter has no
// note and stays off when the player comes near.
void show(Node3D& part, bool near) {
    const bool hidden_here = part.notes.get<TooFar>();
    if (near && hidden_here) {
        part.visible = true;
        part.notes.remove<TooFar>();
    } else if (!near && part.visible) {
        part.visible = false;
        part.notes.set(TooFar());
    }
}

}  // namespace

void LODManager::register_node(Node3D& node) {
    const auto is_it = [&](const Ref<Node3D>& known) { return known == &node; };
    if (std::ranges::none_of(_managed_nodes, is_it)) _managed_nodes.push_back(node);
}

void LODManager::unregister_node(const Node3D& node) {
    std::erase_if(_managed_nodes, [&](const Ref<Node3D>& known) { return known == &node; });
}

int LODManager::level_of(const Node3D& node) const {
    const float away = glm::distance(node.world_position(), _player_pos);
    // Finds the first limit greater than the distance, so a limit belongs to the level beyond it:
    // 15 m gives 0, 20 m gives 1, 50 m gives 2, and 80 m gives 3, which is hidden.
    return int(std::ranges::upper_bound(LOD_DISTANCES, away) - LOD_DISTANCES.begin());
}

LODManager::Stats LODManager::get_stats() const {
    std::array<int, LOD_DISTANCES.size() + 1> count = {};
    for (const Node3D* node : _managed_nodes)
        if (node) ++count[size_t(level_of(*node))];
    return {count[0], count[1], count[2], count[3], int(_managed_nodes.size())};
}

void LODManager::update(double delta) {
    _timer += delta;
    if (_timer < LOD_UPDATE_INTERVAL) return;
    _timer = 0;
    // Must precede the loop, which dereferences each node untested.
    std::erase_if(_managed_nodes, [](const Ref<Node3D>& node) { return !node; });
    for (const Ref<Node3D>& node : _managed_nodes) {
        const int level = level_of(*node);
        node->visible = level < int(LOD_DISTANCES.size());
        for (auto* part : node->children<ParticleEmitter>()) show(*part, level < 1);
        for (auto* part : node->children<Lamp>()) show(*part, level < 2);
    }
}
