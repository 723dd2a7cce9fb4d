/*
 * Each frame, turns the rider's model by as much as the mount's saddle has turned from its rest,
 * then shifts it so that its root bone meets the saddle. Both are compared in the actor's space.
 * The bones are looked up again only when the actor's rider or mount model changes, and a rider
 * that is let go gets its first rotation back.
 */
#include "src/World/Actors/sella_pc.h"

#include <boost/algorithm/string/predicate.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

#include "src/World/Actors/actor.h"

namespace {

constexpr int ROOT = 0;  // of the rider's bones: it comes before its children

// Builds three perpendicular unit axes from the first two columns, so scale in the transform
// doesn't spoil the quaternion. Those columns must be neither zero nor parallel.
Quat turn_of(const Mat4& transform) {
    const Vec3 x = glm::normalize(Vec3(transform[0]));
    const Vec3 z = glm::normalize(glm::cross(x, Vec3(transform[1])));
    return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

}  // namespace

bool is_saddle(const Bone& bone) { return boost::icontains(bone.name, "saddle"); }

SellaPC::SellaPC(Actor& portatore) : Node("SellaPC"), _portatore(portatore) {}

void SellaPC::aggancia(Actor& portatore) {
    // The old follower puts the rider back first; otherwise the new one would record a tilted
    // rotation as the rider's own.
    stacca(portatore);
    portatore.add<SellaPC>(portatore);
}

void SellaPC::stacca(Actor& portatore) {
    if (auto* follower = portatore.child<SellaPC>()) {
        follower->put_back();
        follower->free();
    }
}

void SellaPC::put_back() {
    if (!_rider) return;
    _rider->rotation = _rider_turn;
    // The height becomes 0 and not the recorded one, which may already be that of the saddle.
    _rider->position = {_rider_place.x, 0, _rider_place.z};
}

Mat4 SellaPC::from_actor(const Skeleton& skeleton, const Mat4& bone) const {
    return glm::inverse(_portatore.world_transform()) * skeleton.world_transform() * bone;
}

bool SellaPC::find_bones() {
    Node3D *const rider = _portatore.modello_3d, *const mount = _portatore._mount_node;
    if (!rider || !mount) return false;
    if (rider != _rider) {
        put_back();
        _rider = rider;
        _rider_turn = rider->rotation;
        _rider_place = rider->position;
        _rider_bones = rider->descendant<Skeleton>();
    }
    if (mount != _mount) {
        _mount = mount;
        _mount_bones = mount->descendant<Skeleton>();
        _saddle = _mount_bones ? _mount_bones->bones->find_if(is_saddle) : -1;
        if (_saddle >= 0)
            _saddle_rest = turn_of(from_actor(*_mount_bones, _mount_bones->bones->rests[size_t(_saddle)]));
    }
    return _rider_bones && _rider_bones->bone_count() > ROOT && _mount_bones && _saddle >= 0;
}

void SellaPC::allinea() {
    if (!find_bones()) return;
    const Mat4 saddle = from_actor(*_mount_bones, _mount_bones->bone_transform(_saddle));
    // Starts from the recorded rotation, so tilts don't add up from frame to frame. With the
    // saddle at rest the first two factors cancel and the rider keeps his own turn.
    _rider->rotation = turn_of(saddle) * glm::inverse(_saddle_rest) * _rider_turn;
    // Measured after the rotation is set, because turning the model moves its root bone as well.
    const Mat4 root = from_actor(*_rider_bones, _rider_bones->bone_transform(ROOT));
    _rider->position += Vec3(saddle[3]) - Vec3(root[3]);
}

Vec2 SellaPC::quote() {
    if (!find_bones()) return {-1, -1};
    return {
        from_actor(*_rider_bones, _rider_bones->bone_transform(ROOT))[3].y,
        from_actor(*_mount_bones, _mount_bones->bone_transform(_saddle))[3].y,
    };
}
