// Grass around the player, where the ground's layers are grass.
//
//     if (auto grass = ErbaKalvo::crea(ground, base.x, base.y)) {
//         grass->player_place = [this] { return place_of_player(); };
//         world.add(std::move(grass));
//     }
//
// It grows a little in every frame, and anew around the player once he has left its middle.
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
    static int _slot_per(size_t number);

private:
    explicit ErbaKalvo(std::shared_ptr<const TerrainData> ground, Vec2 base);
    void update(double delta) override;
    void grow_at(Vec2 place);

    std::shared_ptr<const TerrainData> _ground;
    Vec2 _base;
    std::vector<bool> _is_grass;  // by the tiles' values
    std::shared_ptr<ShaderMaterial> _look;
    float _radius;  // metres
    size_t _most;
    float _spread;  // 0.5: evenly; the higher, the more of it grows near the player
    size_t _samples_left = 0;  // places still to be tried
    std::optional<Vec2> _centre;
};
