#include "src/Client/Entry/map_ground.h"

#include <algorithm>
#include <glm/geometric.hpp>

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

void make_flat(TerrainData& ground) {
    ground.width = 1040;
    ground.depth = 1300;
    ground.alt_scale = 5;
    ground.alt_offset = 1;
}

// What one sees of older ground, around its middle.
Surface hills(const TerrainData& ground) {
    const Vec2 size = {ground.width, ground.depth};
    const glm::ivec2 parts = glm::clamp(glm::ivec2(size / 4.0f), 64, 512);
    const Vec2 step = size / Vec2(parts);
    const auto point = [&](Vec2 place) {
        const Vec2 corner = Vec2(ground.base_x, ground.base_z);
        return Vec3(place.x - size.x / 2, ground.height_at(corner + place), place.y - size.y / 2);
    };
    Surface surface;
    for (int z = 0; z <= parts.y; ++z)
        for (int x = 0; x <= parts.x; ++x) {
            const Vec2 place = Vec2(x, z) * step;
            const Vec3 right = point(place + Vec2(step.x, 0)) - point(place - Vec2(step.x, 0));
            const Vec3 ahead = point(place + Vec2(0, step.y)) - point(place - Vec2(0, step.y));
            surface.positions.push_back(point(place));
            surface.normals.push_back(glm::normalize(glm::cross(ahead, right)));
            surface.uv.push_back(place / size);
        }
    const u32 width = u32(parts.x) + 1;
    for (u32 z = 0; z < u32(parts.y); ++z)
        for (u32 x = 0; x < u32(parts.x); ++x) {
            const u32 a = z * width + x, c = a + width;
            surface.indices.insert(surface.indices.end(), {a, c, c + 1, a, c + 1, a + 1});
        }
    return surface;
}

std::shared_ptr<Material> older_ground_material(const TerrainData& ground) {
    const auto material = make_material(shader_material{.shader = "terreno"});
    if (ground.splatmap_tex) {
        material->parameters["splatmap"] = ground.splatmap_tex;
        material->switches.push_back("SPLAT");
    }
    int number = 0;
    for (const std::string_view name : {"tex0_rock", "tex1_grass", "tex2_sand", "tex3_grassrock"}) {
        const std::string path = fill_text("Assets/Textures/Terrain/terrain_%s.png", name);
        const auto texture = AssetIO::load_texture(path);
        if (texture) material->parameters[fill_text("texture_%d", number)] = texture;
        else log_warning("Impossibile caricare texture: %s", path);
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
    if (ground->heightmap_img.empty()) {
        log_warning("[Terreno] Nessun dato terrain per '%s', uso terreno piatto", map);
        make_flat(*ground);
    }
    const Vec2 base = base_of(map, entry);
    ground->base_x = base.x;
    ground->base_z = base.y;
    _maps.current_map = map;
    _maps.current_map_data = ground;
    if (auto* audio = service<AudioManager>()) audio->carica_ambienti(map);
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
        _air._lascia_ambiente();
        _air._configure_map_environment(map);
        if (world) put_older_ground(ground);
        log_line("[Terreno] Mappa '%s' caricata OK", map);
    }
}

Vec2 MapGround::base_of(const std::string& map, const std::optional<MapIndexEntry>& entry) const {
    if (entry) return _maps.get_map_base_velmo(*entry);
    const auto known = std::ranges::find(_maps._maps, map, &MapIndexEntry::name);
    return known == _maps._maps.end() ? USUAL_BASE : _maps.get_map_base_velmo(*known);
}

void MapGround::put_ground_with_layers(std::shared_ptr<const TerrainData> ground) {
    const float x = ground->base_x, z = ground->base_z;
    world->add(TerrenoKalvo::crea_nodo(ground, x, z));
    if (auto grass = ErbaKalvo::crea(ground, x, z)) world->add(std::move(grass)).player_place = player_place;
    AcquaKalvo::crea(ground, x, z, *world, _maps.nome_client);
}

// One sees hills, yet walks and points on a plane at half their height.
void MapGround::put_older_ground(std::shared_ptr<const TerrainData> ground) {
    const Vec3 middle = {ground->base_x + ground->width / 2, 0, ground->base_z + ground->depth / 2};
    world->add(static_body{
        .name = "Terreno",
        .position = middle,
        .shape = FlatGround{ground->alt_offset + ground->alt_scale * 0.5f},
    }(mesh_node{
        .name = "TerrenoMesh",
        .mesh = make_mesh({hills(*ground)}),
        .material = older_ground_material(*ground),
    }));
    if (!ground->splatmap_img.empty() && !ground->heightmap_img.empty()) world->add<FoliageGenerator>(ground);
}
