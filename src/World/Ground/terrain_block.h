// A square of a map's ground. It gets its triangles when it is first seen, and gives them back when it hasn't been for
// a while: so a large map costs what is in view.
#pragma once

#include <vector>

#include "engine/scene/mesh.h"
#include "engine/scene/visual3d.h"
#include "src/World/Ground/terrain_data.h"

// The ground looks different on steep slopes, where covers meet, and from far away. What has none of it leaves out what
// that costs: triangles that are even, which is gentle and of one cover, and blocks that are near or far away.
struct GroundLooks {
    std::shared_ptr<Material> whole = {}, even = {};
    std::shared_ptr<Material> near = {}, near_and_even = {};
    std::shared_ptr<Material> afar = {};
};

struct terrain_block {
    VISUAL3D_OPTIONS(TerrainBlock)
    std::shared_ptr<const TerrainData> ground = {};
    glm::ivec2 first = {};  // point of the ground, at its lower x and z
    std::shared_ptr<const Image> tiles = {};  // of the whole ground, marked as fine_tiles.h tells
    GroundLooks looks = {};
};

class TerrainBlock : public LiveVisual3D<terrain_block> {
public:
    static constexpr int CELLS = 32;  // each way, or what is left at the ground's far edges
    static constexpr float AFAR_BEGINS = 90, AFAR_ENDS = 230;  // metres: between them one look passes into the other
    static constexpr float STEEP = 0.88f;                      // where a normal points up less

    explicit TerrainBlock(terrain_block options);
    // Counted from the ground's first point. It is split into what is even, and the rest; either may be empty.
    std::shared_ptr<const Mesh> make_mesh() const;
    const Box& box() const { return _box; }
    void stay_unseen() const;  // in one more picture

private:
    void add_to(DrawList& list) const override;
    const Material& look_from(Vec3 eye, bool even) const;  // in the block's own space
    bool one_cover(glm::ivec2 cell) const;

    glm::ivec2 _last;
    Box _box;
    mutable std::shared_ptr<const Mesh> _mesh;
    mutable double _seen_at = 0;
};

// Blocks that lie together and have the same parent as this: mostly none of them is seen, and then none is asked.
struct terrain_group {
    VISUAL3D_OPTIONS(TerrainGroup)
};
class TerrainGroup : public Visual3D {
public:
    static constexpr int CELLS = 4 * TerrainBlock::CELLS;  // each way

    explicit TerrainGroup(std::vector<TerrainBlock*> blocks);

private:
    void add_to(DrawList& list) const override;

    const std::vector<TerrainBlock*> _blocks;
    Box _box;
};
