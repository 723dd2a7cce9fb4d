/*
 * Gives the spheres that stand for the body of a mount, moved along with the model that is shown.
 * spheres has prepare rebuild the list only when the mount or its scene has changed; the places
 * are worked out anew at each call. prepare ties a ball to a bone where the model has a fitting
 * one, and place_of then goes by bone, scene or rider, whichever it finds first.
 */
#include "src/World/Player/mount_body.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <numbers>

#include "engine/platform/platform.h"
#include "engine/scene/affine.h"
#include "engine/scene/mesh_node.h"
#include "engine/text/numbers.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"
#include "src/Services/metre.h"
#include "src/World/Actors/actor.h"
#include "src/World/Objects/object_frame.h"

namespace {

struct MountBodies {
    Json by_vnum;
};
MountBodies read_bodies() { return {AssetIO::read_json("Assets/Data/corpo_cavalcature.json")["cavalcature"]}; }

// "Bip01 Spine", or the first that some tool has called "Bip01 Spine_2".
int find_bone(const Bones& bones, const std::string& name) {
    if (const int found = bones.find(name); found >= 0) return found;
    // What follows the underscore must read as a number, so a name that ends in _L isn't taken.
    const auto numbered = [start = name + "_"](const Bone& bone) {
        return bone.name.starts_with(start) && read_number<int>(std::string_view(bone.name).substr(start.size()));
    };
    return bones.find_if(numbered);
}

}  // namespace

std::vector<BodySphere> MountBody::spheres(const Actor& rider) {
    if (rider.worn.mount <= 0 || platform.has_argument("--collisioni-corpo-pg")) return {};
    const Node3D* scene = rider._mount_node ? &rider._mount_node->scene() : nullptr;
    if (rider.worn.mount != _vnum || scene != _scene) prepare(rider.worn.mount, scene);
    std::vector<BodySphere> spheres;
    for (const Ball& ball : _balls)
        spheres.push_back({a_kalvo(Vec3(place_of(ball, rider) * Vec4(ball.centre, 1))), ball.radius});
    return spheres;
}

Mat4 MountBody::place_of(const Ball& ball, const Actor& rider) const {
    if (_scene && _skeleton && ball.bone >= 0)
        return _skeleton->world_transform() * _skeleton->bone_transform(ball.bone);
    if (_scene) return _scene->world_transform();
    // Without a scene nothing has scaled or turned the centres yet, so it is done here.
    return rider.world_transform() * placement({}, turn_y(std::numbers::pi_v<float>), Vec3(CENTIMETRE));
}

void MountBody::prepare(int vnum, const Node3D* scene) {
    _vnum = vnum;
    _scene = scene;
    _skeleton = nullptr;
    _balls.clear();
    const MeshNode* skinned = nullptr;
    for (const MeshNode* mesh : scene ? scene->descendants<MeshNode>() : std::vector<MeshNode*>())
        if (!skinned && mesh->skin && mesh->skeleton) skinned = mesh;
    if (skinned) _skeleton = skinned->skeleton;

    for (const Json& listed : content_table<MountBodies>(read_bodies).by_vnum[std::to_string(vnum)].items()) {
        const auto number = [&listed](size_t place) { return listed[place].as(0.0f); };
        Ball& ball = _balls.emplace_back(Ball{number(0), to_scene({number(1), number(2), number(3)})});
        const std::string name = listed[4].as("");
        if (name.empty() || !skinned) continue;
        const Bones& bones = *_skeleton->bones;
        const int bone = find_bone(bones, name);
        const auto binds = [&](const Skin::Bind& bind) {
            return bone >= 0 && bind.bone == bones.list[size_t(bone)].name;
        };
        const auto bind = std::ranges::find_if(skinned->skin->binds, binds);
        // Bone and centre change together or not at all: once a bone is set, place_of takes the
        // centre to be in that bone's space.
        if (bind == skinned->skin->binds.end()) continue;
        ball.bone = bone;
        // The bind pose leads from the model's space at rest to that of the bone, so
        // bone_transform later carries the centre along like a skinned vertex.
        ball.centre = Vec3(bind->pose * Vec4(ball.centre, 1));
    }
}
