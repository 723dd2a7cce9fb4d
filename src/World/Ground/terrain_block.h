// A square of a map's ground. It gets its triangles when it is first seen, and gives them back when it hasn't been for
// a while: so a large map costs what is in view.
#pragma once

#include "engine/scene/mesh.h"
#include "engine/scene/visual3d.h"
#include "src/World/Ground/terrain_data.h"

struct terrain_block {
    VISUAL3D_OPTIONS(TerrainBlock)
    std::shared_ptr<const TerrainData> ground = {};
    glm::ivec2 first = {};  // point of the ground, at its lower x and z
    std::shared_ptr<Material> material = {};
};

class TerrainBlock : public LiveVisual3D<terrain_block> {
public:
    static constexpr int CELLS = 32;  // each way, or what is left at the ground's far edges

    explicit TerrainBlock(terrain_block options);
    std::shared_ptr<const Mesh> make_mesh() const;  // counted from the ground's first point

private:
    void add_to(DrawList& list) const override;

    glm::ivec2 _last;
    Box _box;
    mutable std::shared_ptr<const Mesh> _mesh;
    mutable double _seen_at = 0;
};
