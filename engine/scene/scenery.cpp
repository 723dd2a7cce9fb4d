/*
 * Takes the meshes of its children out of the list they are in and asks for them itself, in groups
 * that one test can skip. A change among the children gives all meshes back and empties both
 * lists; the next update measures and groups them anew. Until then `add_to` only compares stored
 * balls with the view, and these don't follow a mesh that moves.
 */
#include "engine/scene/scenery.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <span>
#include <utility>

#include "engine/render/draw_list.h"
#include "engine/scene/animation.h"

void Scenery::children_changed() {
    for (const Thing& thing : _things)
        if (thing.mesh) thing.mesh->join_list();
    _things.clear();
    _groups.clear();
    _changed = true;
}

void Scenery::update(double) {
    if (!std::exchange(_changed, false)) return;
    for (const Node* object : children()) {
        // What an animation may move keeps its own place in the list, since a ball measured once
        // wouldn't follow it.
        if (object->descendant<AnimationPlayer>()) continue;
        for (MeshNode* mesh : meshes_of(*object)) {
            if (mesh->skin || !mesh->mesh || mesh->mesh->box.empty()) continue;
            const Box box = mesh->mesh->box.moved(mesh->world_transform());
            _things.push_back({mesh, {box.centre(), box.radius() + mesh->cull_margin}});
            mesh->leave_list();
        }
    }
    group_things();
}

void Scenery::group_things() {
    constexpr float WIDTH = 32;  // metres
    const auto square = [](const Thing& thing) {
        const Vec2 square = glm::floor(from_above(thing.around.middle) / WIDTH);
        return std::pair(square.x, square.y);
    };
    // A group is a run within `_things`, so those of one square must be neighbours. A middle at x
    // 40, z -5 falls in square (1, -1).
    std::ranges::stable_sort(_things, {}, square);
    for (size_t first = 0, end; first < _things.size(); first = end) {
        Box box;
        for (end = first; end < _things.size() && square(_things[end]) == square(_things[first]); ++end)
            box.add(_things[end].around.middle);
        float radius = 0;
        for (const Thing& thing : std::span(_things).subspan(first, end - first))
            radius = std::max(radius, glm::distance(box.centre(), thing.around.middle) + thing.around.radius);
        _groups.push_back({{box.centre(), radius}, end});
    }
}

void Scenery::add_to(DrawList& list) const {
    const auto seen = [&](const Ball& ball) { return list.sight.frustum.sees(ball.middle, ball.radius); };
    size_t first = 0;
    for (const auto& [around, end] : _groups) {
        const auto things = std::span(_things).subspan(first, end - first);
        first = end;
        if (!seen(around)) continue;
        for (const Thing& thing : things)
            if (seen(thing.around) && thing.mesh) list.ask(*thing.mesh);
    }
}
