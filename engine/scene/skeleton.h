// Skeletons: bones that move meshes, and carry other nodes.
//
//     const int hand = skeleton.bone("Bip01 R Hand");
//     skeleton.add(bone_attachment{.bone = "equip_right_hand"}(sword->instance()));
#pragma once

#include <algorithm>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/scene/node3d.h"

struct BonePose {  // in the space of the bone above
    Vec3 position = {};
    Quat rotation = {};
    Vec3 scale = Vec3(1);
    friend bool operator==(const BonePose&, const BonePose&) = default;
};

struct Bone {
    std::string name;
    int parent = -1;  // comes before its children
    BonePose rest = {};
};

// The bones of a model; all skeletons that were made of it share them.
class Bones {
public:
    explicit Bones(std::vector<Bone> bones);  // a bone before its parent throws std::invalid_argument

    const std::vector<Bone> list;
    const std::vector<Mat4> rests;          // of each bone, in the skeleton's space
    int find(std::string_view name) const;  // the first of that name, or -1
    // The first bone that `fits`, or -1.
    template <class Fits> int find_if(Fits fits) const {
        const auto found = std::ranges::find_if(list, fits);
        return found == list.end() ? -1 : int(found - list.begin());
    }

private:
    std::unordered_map<std::string_view, int> _places;
};

// Fastens a mesh to bones. The vertices name places in this list; any skeleton that has the bones will do.
struct Skin {
    struct Bind {
        std::string bone;
        Mat4 pose = Mat4(1);  // from the mesh's space to that of the bone
    };
    std::vector<Bind> binds;
};

struct skeleton {
    NODE3D_OPTIONS(Skeleton)
    std::shared_ptr<const Bones> bones = std::make_shared<Bones>(std::vector<Bone>());
};

class Skeleton : public Live3D<skeleton> {
public:
    explicit Skeleton(skeleton options = {});

    int bone(std::string_view bone_name) const { return bones->find(bone_name); }
    int bone_count() const { return static_cast<int>(_poses.size()); }

    const BonePose& pose(int bone) const { return _poses[bone]; }
    void set_pose(int bone, const BonePose& pose);
    const Mat4& bone_transform(int bone) const { return bone_transforms()[bone]; }  // in the skeleton's space, now
    const std::vector<Mat4>& bone_transforms() const;

    // Changes many bones at once: `change` gets all poses.
    template <class Change> void change_poses(Change change) {
        change(std::span(_poses));
        _moved = true;
    }

    // What the bones do to a mesh with this skin, for the graphics card.
    struct Bound {
        std::shared_ptr<const Skin> skin;
        std::vector<int> bones = {};  // of each bind; -1: the skeleton lacks it
        Mat4 rest = Mat4(1);          // from the mesh's space to the skeleton's, at rest
        u64 picture = 0;              // for which `first_row` holds
        int first_row = 0;
    };
    Bound& bound(const std::shared_ptr<const Skin>& skin) const;

private:
    std::vector<BonePose> _poses;
    mutable std::vector<Mat4> _transforms;
    mutable bool _moved = true;
    mutable std::vector<Bound> _bound;
};

// Follows a bone of the skeleton that it is a child of; its own place counts from there.
struct bone_attachment {
    NODE3D_OPTIONS(BoneAttachment)
    const std::string bone = {};
};
class BoneAttachment : public Live3D<bone_attachment> {
public:
    using Live3D::Live3D;

private:
    void parent_changed() override;
    std::optional<Mat4> carried_transform() const override;

    const Skeleton* _skeleton = nullptr;  // its parent, and the bone there
    int _followed = -1;
};
