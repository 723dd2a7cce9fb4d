// How much room a rider takes: balls that go along with the bones of what he rides. The content lists them by the
// mount's number.
//
//     things.avanza(rider.position, step, &maps, rider.job, delta, rider.sfere_corpo_cavalcatura());
#pragma once

#include <vector>

#include "engine/scene/skeleton.h"
#include "src/World/Ground/collisioni_kalvo.h"

class Actor;

class MountBody {
public:
    std::vector<BodySphere> spheres(const Actor& rider);  // none: on foot, or nothing is listed

private:
    struct Ball {
        float radius;
        Vec3 centre;  // in the mount's model, or in the space of the bone
        int bone = -1;
    };
    void prepare(int vnum, const Node3D* scene);
    Mat4 place_of(const Ball& ball, const Actor& rider) const;

    // What the balls were prepared for.
    int _vnum = 0;
    Ref<const Node3D> _scene;

    Ref<Skeleton> _skeleton;
    std::vector<Ball> _balls;
};
