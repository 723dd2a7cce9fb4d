/*
 * Turns the poses of bones, each relative to its parent, into transforms in the skeleton's space,
 * and ties skins and attached nodes to them by bone name. Changed poses only set a flag; the next
 * reader recomputes all transforms in one pass. That pass relies on parents coming before their
 * children, which `Bones` enforces when it is made.
 */
#include "engine/scene/skeleton.h"

#include <algorithm>
#include <glm/matrix.hpp>
#include <stdexcept>

#include "engine/core/find.h"
#include "engine/scene/affine.h"

namespace {

std::vector<Mat4> rests_of(const std::vector<Bone>& bones) {
    std::vector<Mat4> rests;
    for (const Bone& bone : bones) {
        // Also refuses a bone that is its own parent: bone 2 with parent 2 finds only two rests so
        // far.
        if (bone.parent >= static_cast<int>(rests.size()))
            throw std::invalid_argument("a bone comes before its parent");
        const Mat4 own = placement(bone.rest.position, bone.rest.rotation, bone.rest.scale);
        rests.push_back(bone.parent < 0 ? own : affine_product(rests[bone.parent], own));
    }
    return rests;
}

}  // namespace

Bones::Bones(std::vector<Bone> bones) : list(std::move(bones)), rests(rests_of(list)) {
    // The keys view the names inside `list`, which must therefore stay where they are. Of two
    // bones with the same name the first keeps the entry.
    for (size_t i = 0; i < list.size(); ++i) _places.try_emplace(list[i].name, static_cast<int>(i));
}

int Bones::find(std::string_view name) const { return value_in(_places, name, -1); }

Skeleton::Skeleton(skeleton options) : Live3D(std::move(options)), _transforms(bones->rests) {
    for (const Bone& bone : bones->list) _poses.push_back(bone.rest);
}

void Skeleton::set_pose(int bone, const BonePose& pose) {
    // Goes through `change_poses` so that the transforms are marked as out of date. The index
    // isn't checked, so -1 from a failed search must not get here.
    change_poses([&](std::span<BonePose> poses) { poses[bone] = pose; });
}

const std::vector<Mat4>& Skeleton::bone_transforms() const {
    if (!std::exchange(_moved, false)) return _transforms;
    for (size_t i = 0; i < _poses.size(); ++i) {
        const BonePose& pose = _poses[i];
        const int parent = bones->list[i].parent;
        const Mat4 own = placement(pose.position, pose.rotation, pose.scale);
        _transforms[i] = parent < 0 ? own : affine_product(_transforms[parent], own);
    }
    return _transforms;
}

Skeleton::Bound& Skeleton::bound(const std::shared_ptr<const Skin>& skin) const {
    for (Bound& known : _bound)
        if (known.skin == skin) return known;
    // A count of 1 means that only this list still holds the skin. Erasing and adding may move the
    // entries, so a reference from an earlier call doesn't outlast a call with a new skin.
    std::erase_if(_bound, [](const Bound& known) { return known.skin.use_count() == 1; });
    Bound& made = _bound.emplace_back(Bound{.skin = skin});
    for (const Skin::Bind& bind : skin->binds) made.bones.push_back(bones->find(bind.bone));
    // With bones {-1, 4, 7} this is bind 1, so the rest of bone 4 is combined with the pose of
    // bind 1. If the skeleton has none of them, `rest` stays the identity.
    const auto first = std::ranges::find_if(made.bones, [](int bone) { return bone >= 0; });
    if (first != made.bones.end())
        made.rest = affine_product(bones->rests[*first], skin->binds[first - made.bones.begin()].pose);
    return made;
}

void BoneAttachment::parent_changed() {
    Node3D::parent_changed();
    _skeleton = dynamic_cast<const Skeleton*>(parent());
    _followed = _skeleton ? _skeleton->bone(bone) : -1;
}

std::optional<Mat4> BoneAttachment::carried_transform() const {
    if (_followed < 0) return {};
    return affine_product(_skeleton->bone_transform(_followed), own_transform());
}
