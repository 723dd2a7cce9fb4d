/*
 * Keeps a disc of grass tufts around the player, all of them instances of one mesh. The
 * constructor turns the ground's layers into a table from tile values to rows of the picture and
 * hands the shader its parameters. In each frame update throws random places into the disc; row_at
 * looks up the tile there, and grow_at thins, tilts and sinks what it plants. The centre,
 * _samples_left and _room_left are reset together when the player has gone too far, and carry
 * unfinished work over to the next frame.
 */
#include "src/World/Nature/erba_kalvo.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <numbers>

#include "engine/platform/platform.h"
#include "engine/scene/view3d.h"
#include "engine/text/lower_case.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_materials.h"
#include "src/World/Nature/tuft.h"

namespace {

const std::string PICTURE = "Assets/Terrain/_erba/erba.png";
constexpr size_t CAMPIONI_PER_FRAME = 2500;
constexpr size_t SAMPLES_PER_TUFT = 6;  // most places that are tried for each
constexpr size_t MOST_LAYERS = 32;      // that the shader knows
constexpr float SUNK = 0.9f;            // metres of the picture that nobody sees

// Just the part after the last slash counts, so a folder named after grass makes no layer grassy.
// Without a slash find_last_of gives npos, and npos + 1 is 0, which keeps the whole name. The
// cobblestone is ruled out by name because it contains "grass" as well.
bool names_grass(const std::string& layer_file) {
    std::string name = lower_case(layer_file);
    name = name.substr(name.find_last_of("/\\") + 1);
    const auto has = [&](std::string_view part) { return name.find(part) != name.npos; };
    return !has("grassy_cobblestone") && (has("grass") || has("iarba") || has("leafy"));
}

// Two upright squares that cross.
std::shared_ptr<const Mesh> tuft() {
    constexpr float HALF = 0.8f, HEIGHT = 1.6f;
    Surface surface;
    for (const Vec3& along : {Vec3(HALF, 0, 0), Vec3(0, 0, HALF)})
        for (const Vec2& corner : {Vec2(0, 1), Vec2(1, 1), Vec2(0, 0), Vec2(0, 0), Vec2(1, 1), Vec2(1, 0)}) {
            // The foot lies at 0 and the tip at 1.6, so a tuft sunk by the usual 0.9 shows 0.7
            // metres.
            surface.positions.push_back(along * (corner.x * 2 - 1) + UP * HEIGHT * (1 - corner.y));
            surface.normals.push_back(UP);
            surface.uv.push_back(corner);
        }
    return make_mesh({std::move(surface)});
}

}  // namespace

std::unique_ptr<ErbaKalvo> ErbaKalvo::crea(std::shared_ptr<const TerrainData> ground, float base_x, float base_z) {
    if (!AssetIO::exists(PICTURE)) return nullptr;
    return std::unique_ptr<ErbaKalvo>(new ErbaKalvo(std::move(ground), {base_x, base_z}));
}

ErbaKalvo::ErbaKalvo(std::shared_ptr<const TerrainData> ground, Vec2 base)
    : InstancedMesh({.name = "ErbaKalvo", .casts_shadow = false, .mesh = tuft(), .undergrowth = true}),
      _ground(std::move(ground)),
      _base(base),
      _rows(1),
      _look(make_material(shader_material{.alpha = Alpha::cut_out, .two_sided = true, .shader = "erba_kalvo"})) {
    const bool modest = platform.mobile || platform.has_argument("--touch-ui") || main_view.plain;
    _radius = modest ? 35 : 80;
    _most = modest ? 2500 : 10000;
    std::vector<Vec4> tufts(MOST_LAYERS, Vec4(1, 1, 1, 0));  // their colour, and the row of the picture
    // _rows begins with one empty place: tile value 0 grows nothing, and the first layer answers
    // to value 1. Layers from value 32 on still get a row, but no colour, since the shader's table
    // is full by then.
    for (const Json& layer : _ground->meta["layer"].items()) {
        const int row = layer.get("ciuffi", 0);
        if (_rows.size() < tufts.size()) tufts[_rows.size()] = Vec4(layer.get("colore_erba", Vec3(1)), row);
        _rows.push_back(names_grass(layer.get("file", "")) ? std::optional(row) : std::nullopt);
        _meadow = _meadow && row == 0;
    }

    // Blades of a meadow melt into each other. Ferns and heather stand apart, with shade between them.
    _look->thin = _meadow;
    _spread = _meadow && !modest ? 0.62f : 0.5f;

    _look->parameters["erba"] = AssetIO::load_texture(PICTURE);
    _look->parameters["raggio"] = _radius;
    _look->parameters["sunk"] = SUNK;
    _look->parameters["base"] = _base;
    _look->parameters["tile_map"] = std::make_shared<MaterialTexture>(_ground->tile_img, TextureLook{.smooth = false});
    _look->parameters["ciuffi"] = tufts;
    material = _look;
}

// The tile picture holds one byte for each tile, and a tile is one unit of the world wide. Places
// outside it and values without a layer count as bare ground, so callers may ask about any
// neighbour.
std::optional<int> ErbaKalvo::row_at(Vec2 place) const {
    const Image& tiles = _ground->tile_img;
    const glm::ivec2 tile = place - _base;
    if (tile.x < 0 || tile.y < 0 || tile.x >= tiles.width || tile.y >= tiles.height) return std::nullopt;
    const u8 value = tiles.bytes[size_t(tile.y) * size_t(tiles.width) + size_t(tile.x)];
    return value < _rows.size() ? _rows[value] : std::nullopt;
}

bool ErbaKalvo::_e_erba(Vec2 place) const { return row_at(place).has_value(); }

void ErbaKalvo::update(double) {
    const std::optional<Vec2> player = player_place();
    if (!player) return;
    // With a radius of 80 the grass starts anew 40 metres from the old centre. 10000 tufts then
    // allow 60000 tries, which at 2500 a frame are used up after 24 frames at the latest.
    if (!_centre || glm::distance(*player, *_centre) > _radius / 2) {
        _centre = player;
        _look->parameters["centro"] = *player;
        instances.clear();
        _samples_left = _most * SAMPLES_PER_TUFT;
        _room_left = _most;
    }
    for (size_t tried = 0; tried < CAMPIONI_PER_FRAME && _samples_left > 0 && _room_left > 0; ++tried) {
        --_samples_left;
        const auto angle = float(platform.random() * 2 * std::numbers::pi);
        // For a random 0.25 the exponent 0.5 gives 40 of 80 metres, and a quarter of the disc's
        // area does lie within that. With 0.62 it gives about 34, so the middle becomes denser.
        const float distance = _radius * std::pow(float(platform.random()), _spread);
        const Vec2 place = *_centre + Vec2(std::cos(angle), std::sin(angle)) * distance;
        if (const std::optional<int> row = row_at(place)) grow_at(place, *row);
    }
}

void ErbaKalvo::grow_at(Vec2 place, int row) {
    constexpr float LOWER = 0.5f;  // metres that they lie deeper at the border of a meadow, where few stand
    constexpr Vec2 AROUND[] = {{1.5f, 0}, {-1.5f, 0}, {0, 1.5f}, {0, -1.5f}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
    const auto grassy = std::ranges::count_if(AROUND, [&](Vec2 aside) { return _e_erba(place + aside); });
    const int needed = _meadow ? 5 : 3;  // where a meadow ends, its ground is ragged by itself
    // In a meadow all 8 neighbours must be grassy to be sure of a tuft; with 6 it grows in about a
    // third of the cases, and with 4 it can't. Elsewhere 6 are already enough.
    if (float(grassy) < float(needed) + 3 * platform.random()) return;
    --_room_left;

    // Heights are compared across 2 metres, which is why the normal has 2 as its y. Ground that
    // rises by 1 metre towards +x gives (-1, 2, 0), or about (-0.45, 0.89, 0) at length 1.
    const float right = _ground->height_at(place + Vec2(1, 0)) - _ground->height_at(place - Vec2(1, 0));
    const float down = _ground->height_at(place + Vec2(0, 1)) - _ground->height_at(place - Vec2(0, 1));
    const Vec3 facing = glm::normalize(Vec3(-right, 2, -down));
    const Vec2 at = place - _base;
    const auto own = float(platform.random());
    const float flowers = _meadow ? drift_of_flowers(at, facing.y) : 0;
    const bool beside_path = grassy < std::ssize(AROUND) - 1;  // which flowers leave free
    const Tuft plant = row > 0 ? wild_tuft(at, own) : meadow_tuft(at, own, flowers, !beside_path);
    if (row == 0 && is_open_lawn(plant)) return;
    const bool unusual = platform.random() < 0.05;
    // One tuft in twenty sinks by 0.95 to 1.2 times the usual depth, which breaks up the even
    // height. With 6 grassy neighbours the border adds 0.5 * (1 - 6/8), so that a usual tuft lies
    // 1.025 metres deep.
    const float depth = SUNK * (unusual ? 0.95f + 0.25f * float(platform.random()) : 1.0f) +
                        LOWER * (1 - float(grassy) / float(std::size(AROUND)));
    // Lit as the slope it stands on: the shader gets the way that one faces, and how deep it lies.
    Instance grown = {.color = plant.look(), .custom = {float(plant.picture), facing.x, facing.z, depth}};
    grown.place[3] = Vec4(place.x, _ground->height_at(place) - depth, place.y, 1);
    instances.push_back(grown);
}
