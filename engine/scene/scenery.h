// Thousands of things that stay where they are, such as houses and trees. Where they stand is found out when some come
// or go, and not for each picture.
//
//     Scenery& area = add(scenery{.name = "Area"});
//     area.add(std::move(tree));
//
// They may be hidden, and get another look. What moves by clips, burns or shines is as it would be anywhere else.
#pragma once

#include <vector>

#include "engine/scene/mesh_node.h"

struct scenery {
    VISUAL3D_OPTIONS(Scenery)
};

class Scenery : public LiveVisual3D<scenery>, public EveryFrame {
public:
    explicit Scenery(scenery options = {}) : LiveVisual3D(std::move(options)) { layers = ~0u; }  // each has its own

private:
    void children_changed() override;
    void update(double delta) override;
    void add_to(DrawList& list) const override;

    struct Ball {
        Vec3 middle;
        float radius;
    };
    struct Thing {
        Ref<MeshNode> mesh;
        Ball around;
    };
    struct Group {  // of things that stand close together: mostly none or all of them are seen
        Ball around;
        size_t end;  // it goes from the end of the one before to this one
    };
    void group_things();

    std::vector<Thing> _things;
    std::vector<Group> _groups;
    bool _changed = false;
};
