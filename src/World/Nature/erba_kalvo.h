// Grass around the player, where the ground's layers are grass.
//
//     if (auto grass = ErbaKalvo::crea(ground, base.x, base.y)) {
//         grass->player_place = [this] { return place_of_player(); };
//         world.add(std::move(grass));
//     }
//
// It grows a little in every frame, and anew around the player once he has left its middle. What grows where, and how
// its picture has to be painted, tells tuft.h.
#pragma once

#include <functional>
#include <optional>

#include "engine/scene/instanced_mesh.h"
#include "src/World/Ground/terrain_data.h"

class ErbaKalvo : public InstancedMesh, public EveryFrame {
public:
    // Null where there is no picture of grass. Its node stands in the middle of the world.
    static std::unique_ptr<ErbaKalvo> crea(std::shared_ptr<const TerrainData> ground, float base_x, float base_z);

    std::function<std::optional<Vec2>()> player_place = [] { return std::nullopt; };  // world x and z

    bool _e_erba(Vec2 place) const;  // whether grass grows there

private:
    explicit ErbaKalvo(std::shared_ptr<const TerrainData> ground, Vec2 base);
    void update(double delta) override;
    std::optional<int> row_at(Vec2 place) const;  // of the picture; nothing: no grass grows there
    void grow_at(Vec2 place, int row);

    std::shared_ptr<const TerrainData> _ground;
    Vec2 _base;
    std::vector<std::optional<int>> _rows;  // by the tiles' values
    bool _meadow = true;                    // all of it is, and no heath or shore
    std::shared_ptr<ShaderMaterial> _look;
    float _radius;  // metres
    size_t _most;
    float _spread;             // 0.5: evenly; the higher, the more of it grows near the player
    size_t _samples_left = 0;  // places still to be tried
    size_t _room_left = 0;     // for so many tufts; where the lawn stays open, they take room as well
    std::optional<Vec2> _centre;
};
