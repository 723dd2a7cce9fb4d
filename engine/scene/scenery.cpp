#include "engine/scene/scenery.h"

#include <utility>

#include "engine/render/draw_list.h"
#include "engine/scene/animation.h"

void Scenery::children_changed() {
    for (const Thing& thing : _things)
        if (thing.mesh) thing.mesh->join_list();
    _things.clear();
    _changed = true;
}

void Scenery::update(double) {
    if (!std::exchange(_changed, false)) return;
    for (const Node* object : children()) {
        if (object->descendant<AnimationPlayer>()) continue;
        for (MeshNode* mesh : meshes_of(*object)) {
            if (mesh->skin || !mesh->mesh || mesh->mesh->box.empty()) continue;
            const Box box = mesh->mesh->box.moved(mesh->world_transform());
            _things.push_back({mesh, box.centre(), box.radius() + mesh->cull_margin});
            mesh->leave_list();
        }
    }
}

void Scenery::add_to(DrawList& list) const {
    for (const Thing& thing : _things)
        if (list.sight.frustum.sees(thing.middle, thing.radius) && thing.mesh) list.ask(*thing.mesh);
}
