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

    Mat4 transform() const override {
        return scheletro && osso >= 0 ? scala_offset * scheletro->bone_transform(osso) : Node3D::transform();
    }

    Ref<Skeleton> scheletro;
    int osso;
    Mat4 scala_offset;
};
