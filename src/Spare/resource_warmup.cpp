/*
 * Reads a fixed set of shader texts, colour tables and character models, and holds a shared
 * pointer to each so that it stays in memory until clear_cache() or the end of the node. The
 * loading is a coroutine started from entered(), which gives way to the next frame between batches
 * to spread the work.
 */
#include "src/Spare/resource_warmup.h"

#include "engine/core/log.h"
#include "engine/files/resources.h"
#include "engine/platform/platform.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_materials.h"
#include "src/Services/scene_cache.h"

namespace {

// Names without folder or ending: "terreno" is read from Shaders/terreno.glsl.
constexpr const char* SHADERS[] = {"terreno", "acqua", "sky_custom", "character_pbr", "grass_wind", "outline"};
constexpr const char* COLOUR_TABLES[] = {"default", "citta", "dungeon", "deserto", "neve", "foresta", "lava", "notte"};
constexpr const char* BODIES[] = {
    "warrior_m", "warrior_f", "assassin_m", "assassin_f", "sura_m", "sura_f", "shaman_m", "shaman_f"};

}  // namespace

Task ResourceWarmup::load() {
    const i64 began = platform.milliseconds();
    // A shared pointer to void still destroys the object as its real type, so one list can hold
    // texts, textures and scenes. Null results are left out and thus count as skipped.
    const auto keep = [this](std::shared_ptr<const void> resource) {
        if (resource) _kept.push_back(std::move(resource));
    };
    for (const char* name : SHADERS) {
        std::string source = resources.read_text(fill_text("Shaders/%s.glsl", name));
        if (!source.empty()) keep(std::make_shared<std::string>(std::move(source)));
    }
    co_await next_frame();
    for (const char* name : COLOUR_TABLES) {
        const std::string path = fill_text("Assets/Textures/LUT/lut_%s.png", name);
        if (AssetIO::exists(path)) keep(AssetIO::load_texture(path));
    }
    co_await next_frame();
    int read = 0;
    for (const char* name : BODIES) {
        const std::string path = fill_text("Assets/Models/Characters/%s_body.glb", name);
        if (AssetIO::exists(path)) keep(std::shared_ptr<Node3D>(AssetIO::load_scene(path)));
        // Missing files count as well, so the eight bodies always make four pauses.
        if (++read % 2 == 0) co_await next_frame();
    }
    // 6 + 8 + 8 = 22. With 20 kept, the log tells 20/22 and skip=2.
    constexpr size_t ALL = std::size(SHADERS) + std::size(COLOUR_TABLES) + std::size(BODIES);
    const i64 took = platform.milliseconds() - began;
    constexpr auto TOLD = "[ResourceWarmup] Caricate %d/%d risorse in %dms (skip=%d)";
    log_line(TOLD, _kept.size(), ALL, took, ALL - _kept.size());
}
