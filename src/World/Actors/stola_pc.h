// Carries a sash along with a bone of the body's spine.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/affine.h"
#include "engine/scene/skeleton.h"

struct Stola {  // a note of the sash, for reports
    std::string vnum;
    std::string glb;
    std::vector<float> scala;
};

class StolaPC : public Node3D {
public:
    StolaPC(Skeleton& body, int bone, const Mat4& scale_and_offset)
        : Node3D(node3d{.name = "Stola"}), scheletro(body), osso(bone), scala_offset(scale_and_offset) {}

    Ref<Skeleton> scheletro;
    int osso;
    Mat4 scala_offset;

private:
    std::optional<Mat4> carried_transform() const override {
        if (!scheletro || osso < 0) return {};
        return scala_offset * scheletro->bone_transform(osso);
    }
};
