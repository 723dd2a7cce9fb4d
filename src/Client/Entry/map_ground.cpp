/*
 * Turns the terrain data of a map into nodes under `world` and records it as the current map.
 * `put` does the work in a fixed order: it replaces missing heights by flat ground, settles the
 * base position, frees the parts of the earlier map, then sets the air and adds the new parts.
 * Format 2 goes to the layered ground with grass and water; other data becomes a height field that
 * serves as collision shape and as visible mesh. Without a `world`, the current map and its air
 * are still set, but no nodes are made.
 */
#include "src/Client/Entry/map_ground.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/scene/mesh_node.h"
#include "src/Services/asset_materials.h"
#include "src/Services/audio_manager.h"
#include "src/World/Ground/terreno_kalvo.h"
#include "src/World/Nature/acqua_kalvo.h"
#include "src/World/Nature/erba_kalvo.h"
#include "src/World/Nature/foliage_generator.h"

namespace {

constexpr Vec2 USUAL_BASE = {9216, 2048};  // of a map that isn't in the index

// Sets sizes and heights but leaves the height image empty, which later keeps `put_older_ground`
// from adding foliage.
void make_flat(TerrainData& ground) {
    ground.width = 1040;
    ground.depth = 1300;
    ground.alt_scale = 5;
    ground.alt_offset = 1;
}

// Older ground as one sees it, walks on it and points at it.
HeightField hills(const TerrainData& ground) {
    constexpr float FINEST = 4, MOST_CELLS = 512;
    // Cells grow with the longer side and stay at least 4 wide. A side of 1300 would give 2.5 and
    // so gets 4; a side of 4096 gets 8, which keeps it at 512 cells.
    const float cell = std::max(FINEST, std::max(ground.width, ground.depth) / MOST_CELLS);
    const glm::ivec2 cells = glm::ceil(Vec2(ground.width, ground.depth) / cell);
    // One more point than cells along each side: 1040 by 1300 with cells of 4 makes 260 by 325
    // cells and 261 by 326 points. Rounding up lets the last points lie slightly past the edge
    // rather than short of it.
    HeightField field = {.columns = cells.x + 1, .rows = cells.y + 1, .cell = cell};
    // Row by row, the order in which `surface_of` computes its index.
    for (int row = 0; row < field.rows; ++row)
        for (int column = 0; column < field.columns; ++column)
            field.heights.push_back(ground.height_at(Vec2(ground.base_x, ground.base_z) + Vec2(column, row) * cell));
    return field;
}

Surface surface_of(const HeightField& field) {
    const glm::ivec2 last = {field.columns - 1, field.rows - 1};
    const auto point = [&](int column, int row) {
        // Clamping lets the slopes below ask for neighbours past the border: there they get the
        // border point itself, so the slope is taken over one cell instead of two.
        const glm::ivec2 at = glm::clamp({column, row}, glm::ivec2(0), last);
        const float height = field.heights[size_t(at.y) * size_t(field.columns) + size_t(at.x)];
        return Vec3(float(at.x) * field.cell, height, float(at.y) * field.cell);
    };
    Surface surface;
    for (int row = 0; row <= last.y; ++row)
        for (int column = 0; column <= last.x; ++column) {
            const Vec3 right = point(column + 1, row) - point(column - 1, row);
            const Vec3 ahead = point(column, row + 1) - point(column, row - 1);
            surface.positions.push_back(point(column, row));
            // The order of the factors makes the normal point up. On level ground with cells of 4,
            // ahead is (0, 0, 8) and right is (8, 0, 0), which gives (0, 64, 0); swapped, it would
            // point down.
            surface.normals.push_back(glm::normalize(glm::cross(ahead, right)));
            // Runs from 0 to 1 over the whole ground, whatever its size.
            surface.uv.push_back(Vec2(column, row) / Vec2(last));
        }
    const u32 width = u32(field.columns);
    // Stops one short of the last row and column, since a cell needs the points after it.
    for (u32 row = 0; row < u32(last.y); ++row)
        for (u32 column = 0; column < u32(last.x); ++column) {
            const u32 a = row * width + column, c = a + width;
            // Two triangles for a cell, both counter-clockwise seen from above. With 261 columns,
            // row 1 and column 2 give a = 263 and c = 524, so the triangles are 263, 524, 525 and
            // 263, 525, 264.
            surface.indices.insert(surface.indices.end(), {a, c, c + 1, a, c + 1, a + 1});
        }
    return surface;
}

std::shared_ptr<Material> older_ground_material(const TerrainData& ground) {
    const auto material = make_material(shader_material{.shader = "terreno"});
    if (ground.splatmap_tex) {
        material->parameters["splatmap"] = ground.splatmap_tex;
        // Switched on together with the texture it needs; without a splatmap the material goes
        // without both.
        material->switches.push_back("SPLAT");
    }
    int number = 0;
    for (const std::string_view name : {"tex0_rock", "tex1_grass", "tex2_sand", "tex3_grassrock"}) {
        const std::string path = fill_text("Assets/Textures/Terrain/terrain_%s.png", name);
        const auto texture = AssetIO::load_texture(path);
        if (texture) material->parameters[fill_text("texture_%d", number)] = texture;
        else log_warning("Impossibile caricare texture: %s", path);
        // Counts on even after a failed load, so the later textures keep their numbers: sand is
        // `texture_2` whether or not the grass was found.
        ++number;
    }
    material->parameters["texture_scala"] = 60.0f;
    return material;
}

}  // namespace

void MapGround::_load_terrain_for_map(const std::string& map, const std::optional<MapIndexEntry>& entry) {
    put(map, _maps.load_terrain_data(map), entry);
}

void MapGround::put(
    const std::string& map, std::shared_ptr<TerrainData> ground, const std::optional<MapIndexEntry>& entry
) {
    // Comes first, because the log line and the height field below read the sizes it fills in.
    if (ground->heightmap_img.empty()) {
        log_warning("[Terreno] Nessun dato terrain per '%s', uso terreno piatto", map);
        make_flat(*ground);
    }
    const Vec2 base = base_of(map, entry);
    // Written into the data before the ground is built: `hills` samples heights from this corner,
    // and the nodes are placed at it.
    ground->base_x = base.x;
    ground->base_z = base.y;
    _maps.current_map = map;
    _maps.current_map_data = ground;
    if (auto* audio = service<AudioManager>()) audio->carica_ambienti(map);
    // The earlier parts are found by name, so a new part needs its name in this list, or it would
    // stay behind on the next map.
    if (world)
        for (const char* part : {"Terreno", "ErbaKalvo", "AcquaKalvo", "FoliageGenerator"})
            if (Node* earlier = world->child(part)) earlier->free();
    log_line(
        "[Terreno] Caricamento mappa '%s': base=(%.1f, %.1f) dim=%.0fx%.0f alt=%.1f-%.1f",
        map,
        base.x,
        base.y,
        ground->width,
        ground->depth,
        ground->alt_offset,
        ground->alt_offset + ground->alt_scale
    );
    if (ground->formato == 2) {
        _air._applica_ambiente_kalvo(ground);
        if (world) put_ground_with_layers(ground);
        log_line("[Terreno] Mappa '%s' caricata OK (formato originale)", map);
    } else {
        // The layered ground's air is left before the map's own is configured, so that the
        // settings made last are these.
        _air._lascia_ambiente();
        _air._configure_map_environment(map);
        if (world) put_older_ground(ground);
        log_line("[Terreno] Mappa '%s' caricata OK", map);
    }
}

// An entry given by the caller wins over the index, and the fixed base is the last resort.
Vec2 MapGround::base_of(const std::string& map, const std::optional<MapIndexEntry>& entry) const {
    if (entry) return _maps.get_map_base_velmo(*entry);
    const MapIndexEntry* known = find_in(_maps._maps, map, &MapIndexEntry::name);
    return known ? _maps.get_map_base_velmo(*known) : USUAL_BASE;
}

void MapGround::put_ground_with_layers(std::shared_ptr<const TerrainData> ground) {
    const float x = ground->base_x, z = ground->base_z;
    world->add(TerrenoKalvo::crea_nodo(ground, x, z));
    // Maps can be without grass, and then nothing is added. The grass gets `player_place` as it is
    // now, so it has to be set before a map is loaded.
    if (auto grass = ErbaKalvo::crea(ground, x, z)) world->add(std::move(grass)).player_place = player_place;
    AcquaKalvo::crea(ground, x, z, *world, _maps.nome_client);
}

void MapGround::put_older_ground(std::shared_ptr<const TerrainData> ground) {
    const HeightField shape = hills(*ground);
    // The points of the field count from 0, so the body is moved to the base; its height stays 0,
    // because the samples already contain the ground's height.
    world->add(static_body{
        .name = "Terreno",
        .position = {ground->base_x, 0, ground->base_z},
        .shape = shape,
    }(mesh_node{
        .name = "TerrenoMesh",
        .mesh = make_mesh({surface_of(shape)}),
        .material = older_ground_material(*ground),
    }));
    // Foliage needs both images, so the flat replacement ground stays bare.
    if (!ground->splatmap_img.empty() && !ground->heightmap_img.empty()) world->add<FoliageGenerator>(ground);
}
