/*
 * Draws a map's water or lava and moves it. crea retires an earlier water, reads a level for each
 * cell and queues the sectors, without building any. update then builds up to two sectors a frame
 * until the queue is empty, changes the picture, and lets the surface sink and rise by moving the
 * whole node. Levels are stored in the same unit as the ground's heights, so a depth is the
 * difference of the two in metres.
 */
#include "src/World/Nature/acqua_kalvo.h"

#include <algorithm>
#include <cmath>

#include "engine/core/log.h"
#include "engine/data/byte_reader.h"
#include "engine/data/packing.h"
#include "engine/platform/platform.h"
#include "engine/render/card.h"
#include "src/Services/asset_io.h"
#include "src/Services/metre.h"
#include "src/World/Ground/regole_mappe.h"

namespace {

constexpr int FOTOGRAMMI = 30;
constexpr i64 MS_FOTOGRAMMA = 70;
constexpr float DEEPEST = 2;  // metres that the surface's colours can tell, up and down
constexpr u16 NIENTE = 65535;
constexpr int SETTORE = 128;  // cells each way
constexpr int SETTORI_PER_FRAME = 2;

std::vector<std::shared_ptr<MaterialTexture>> load_frames(const std::string& kind) {
    std::vector<std::string> paths;
    for (int frame = 1; frame <= FOTOGRAMMI; ++frame)
        paths.push_back(fill_text("Assets/Textures/Acqua/%s/%02d.png", kind, frame));
    std::vector<std::shared_ptr<MaterialTexture>> frames;
    for (Image& image : AssetIO::load_images(paths)) {
        const bool there = !image.empty();
        // A missing picture keeps its place as null, since update picks a frame by its number and
        // counts on 30 of them.
        frames.push_back(
            there ? std::make_shared<MaterialTexture>(std::move(image), TextureLook{.repeats = true}) : nullptr
        );
        if (there && card_there()) frames.back()->on_card();  // rather than while the water flows
    }
    return frames;
}

}  // namespace

bool AcquaKalvo::acqua_vera(const TerrainData* ground) { return ground && ground->formato == 2; }

std::optional<AcquaKalvo::Grid> AcquaKalvo::read_grid(const TerrainData& ground) {
    const std::string folder = ground.terrain_folder;
    const Json description = AssetIO::read_json(folder + "/acqua.json");
    if (!description.is_object()) return {};
    const Bytes packed = AssetIO::read_bytes(folder + "/acqua.bin");
    if (packed.empty()) {
        log_warning("[AcquaKalvo] %s/acqua.bin mancante (Tools/converti_acqua_kalvo)", folder);
        return {};
    }
    const Json cells = description["celle"];
    Grid grid = {.cells = {cells[size_t(0)].as(0), cells[size_t(1)].as(0)}};
    // Two negative sides would multiply to a positive size, so possible tests each by itself. The
    // unpacked bytes must match the size exactly, as build reads the levels without a check of its
    // own.
    const i64 size = i64(grid.cells.x) * grid.cells.y * i64(sizeof(u16));
    // No file makes us unpack more than covers the ground.
    const bool possible = grid.cells.x >= 0 && grid.cells.y >= 0 && size <= i64(ground.heightmap_img.bytes.size());
    const auto bytes = possible ? unpacked(packed, size_t(size)) : std::nullopt;
    if (!bytes || i64(bytes->size()) != size) {
        log_warning("[AcquaKalvo] %s/acqua.bin non valido", folder);
        return {};
    }
    grid.levels = ByteReader(*bytes).list<u16>(bytes->size() / sizeof(u16));
    return grid;
}

AcquaKalvo* AcquaKalvo::crea(
    std::shared_ptr<const TerrainData> ground, float base_x, float base_z, Node& world, const std::string& client_map
) {
    // The earlier water stays until the frame ends, so it gives up its name at once: the next call
    // must find the new one. It goes even if the new map has no water.
    if (Node* earlier = world.child("AcquaKalvo")) {
        earlier->free_at_frame_end();
        earlier->name = "AcquaKalvo_vecchia";
    }
    if (!acqua_vera(ground.get()) || ground->heightmap_img.empty()) return nullptr;
    std::optional<Grid> grid = read_grid(*ground);
    if (!grid) return nullptr;

    std::unique_ptr<AcquaKalvo> water(new AcquaKalvo(ground, std::move(*grid)));
    water->position = {base_x, 0, base_z};
    const std::string map = client_map.empty() ? ground->meta.get("mappa", "") : client_map;
    const std::string kind = RegoleMappe::acqua_di_lava(map) ? "lava" : "water";
    water->_frames = load_frames(kind);
    water->_material->parameters["lava"] = kind == "lava" ? 1.0f : 0.0f;
    log_line(
        "[AcquaKalvo] %s: %d celle d'acqua (%s), %d settori",
        map,
        AssetIO::read_json(ground->terrain_folder + "/acqua.json").get("con_acqua", 0),
        kind,
        water->_sectors.size()
    );
    return &world.add(std::move(water));
}

// _unit is read through the member _ground, since the parameter has been moved from by then. That
// needs _ground to be declared before _unit in the class.
AcquaKalvo::AcquaKalvo(std::shared_ptr<const TerrainData> ground, Grid grid)
    : Node3D(node3d{.name = "AcquaKalvo"}),
      _ground(std::move(ground)),
      _grid(std::move(grid)),
      _unit(_ground->meta.get("height_scale", 0.5f) / METRE),
      _material(make_material(shader_material{.alpha = Alpha::blended, .two_sided = true, .shader = "acqua_kalvo"})) {
    for (int z = 0; z < _grid.cells.y / SETTORE; ++z)
        for (int x = 0; x < _grid.cells.x / SETTORE; ++x) _sectors.emplace_back(x, z);
}

// ---- Surface ----

float AcquaKalvo::depth(u16 level, int column, int row) const {
    const Image& heights = _ground->heightmap_img;
    // A cell's far corner is point x + 1, which can lie one past the last point; it then takes the
    // height at the edge.
    column = std::min(column, heights.width - 1), row = std::min(row, heights.height - 1);
    return level * _unit - heights.numbers()[size_t(row) * size_t(heights.width) + size_t(column)];
}

void AcquaKalvo::build(glm::ivec2 sector) {
    const float cell = _ground->cell();
    Surface surface;
    for (int z = sector.y * SETTORE; z < (sector.y + 1) * SETTORE; ++z)
        for (int x = sector.x * SETTORE; x < (sector.x + 1) * SETTORE; ++x) {
            const u16 level = _grid.levels[size_t(z) * size_t(_grid.cells.x) + size_t(x)];
            if (level == NIENTE) continue;
            const glm::ivec2 corners[] = {{x, z}, {x, z + 1}, {x + 1, z}, {x + 1, z + 1}};
            float depths[4], deepest = 0;
            for (int i = 0; i < 4; ++i)
                deepest = std::max(deepest, depths[i] = depth(level, corners[i].x, corners[i].y));
            // deepest begins at 0, so a cell stays if at least one corner is under water. This
            // keeps the cells that the shore runs through.
            if (deepest <= 0) continue;  // it lies in the ground
            const u32 first = static_cast<u32>(surface.positions.size());
            for (int i = 0; i < 4; ++i) {
                surface.positions.push_back({float(corners[i].x) * cell, level * _unit, float(corners[i].y) * cell});
                // Alpha carries the depth, with 0.5 at the shore: 1 metre of water gives 0.75, 2
                // metres or more give 1, and ground 1 metre above the water gives 0.25.
                surface.colors.push_back({1, 1, 1, std::clamp(0.5f + 0.5f * depths[i] / DEEPEST, 0.0f, 1.0f)});
            }
            surface.indices.insert(
                surface.indices.end(),
                {first, first + 1, first + 3, first, first + 3, first + 2}  // cut as the ground below it is
            );
            ++celle_disegnate;
        }
    if (surface.positions.empty()) return;
    add(mesh_node{
        .name = fill_text("Settore_%d_%d", sector.x, sector.y),
        .casts_shadow = false,
        .cull_margin = 0.5f,
        .mesh = make_mesh({std::move(surface)}),
        .material = _material,
    });
}

// ---- Every frame ----

void AcquaKalvo::update(double) {
    // Spreads the work: a grid of 512 by 512 cells has 16 sectors and is complete after 8 frames.
    for (int i = 0; i < SETTORI_PER_FRAME && !_sectors.empty(); ++i) {
        build(_sectors.front());
        _sectors.pop_front();
        if (_sectors.empty()) log_line("[AcquaKalvo] pronta: %d celle disegnate", celle_disegnate);
    }
    const i64 time = platform.milliseconds();
    // The pictures repeat every 30 * 70 = 2100 milliseconds: at 2150 the count is 30, which is
    // picture 0 again. Where one is missing, the picture set before it stays.
    if (const auto& frame = _frames[size_t(time / MS_FOTOGRAMMA % FOTOGRAMMI)]) _material->parameters["tex"] = frame;
    position.y = _bob.at(time) / METRE;
    // build stored the depths for the surface at rest, so the shader is told how far it has sunk,
    // as a share of DEEPEST: 0.3 metres down gives 0.15.
    _material->parameters["sunk"] = -position.y / DEEPEST;
}

float AcquaKalvo::Bob::at(i64 time) {
    const auto between = [&] { return _from + (_to - _from) * float(time - _begin) / float(_length); };
    // When a leg is over, its end becomes the next one's beginning, so the height doesn't jump.
    // From a low point the way leads back to 0, and from 0 to a new random depth. On a leg from 0
    // to -20 that lasts 4000 milliseconds, the result after 1000 is -5.
    if (time - _begin > _length) {
        _from = std::exchange(_to, _to != 0 ? 0.0f : float(platform.random_whole(-30, 0)));
        _begin = time;
        _length = platform.random_whole(1000, 6000);
    }
    return between();
}
