// The lakes and the lava of a map, as its acqua.bin tells for each cell of the ground.
//
//     AcquaKalvo::crea(ground, base.x, base.y, world, maps.nome_client);
#pragma once

#include <deque>
#include <optional>

#include "engine/scene/mesh_node.h"
#include "src/World/Ground/terrain_data.h"

class AcquaKalvo : public Node3D, public EveryFrame {
public:
    static bool acqua_vera(const TerrainData* ground);  // whether the map has its own; others get a plain plane

    // Puts it into the world, in place of an earlier one. Null: the map has none.
    static AcquaKalvo* crea(
        std::shared_ptr<const TerrainData> ground, float base_x, float base_z, Node& world,
        const std::string& client_map = ""
    );

    int celle_disegnate = 0;

    // In centimetres of the height that the map gives: down to -30, and up again, in a few seconds each.
    class Bob {
    public:
        float at(i64 milliseconds);

    private:
        float _from = 0, _to = 0;
        i64 _begin = 0, _length = 300;
    };

private:
    struct Grid {
        glm::ivec2 cells = {};
        std::vector<u16> levels = {};  // in the units in which the ground's heights are stored
    };
    static std::optional<Grid> read_grid(const TerrainData& ground);

    AcquaKalvo(std::shared_ptr<const TerrainData> ground, Grid grid);
    void update(double delta) override;
    void build(glm::ivec2 sector);
    float depth(u16 level, int column, int row) const;  // in metres, at a point of the ground; below 0 on land

    std::shared_ptr<const TerrainData> _ground;
    Grid _grid;
    float _unit;                      // metres
    std::deque<glm::ivec2> _sectors;  // still to be built
    std::vector<std::shared_ptr<MaterialTexture>> _frames;
    std::shared_ptr<ShaderMaterial> _material;
    Bob _bob;
};
