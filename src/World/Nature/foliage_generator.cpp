/*
 * Scatters a fixed number of grass tufts over a whole map, once, when it is constructed. The map's
 * name decides through density_of how many are wanted, and generate throws random places at the
 * ground's splatmap until it has that many or runs out of tries. Green in the splatmap is the
 * chance that a place keeps its tuft. The random numbers are seeded from the map's corner, so the
 * same ground and density give the same tufts again.
 */
#include "src/World/Nature/foliage_generator.h"

#include <functional>
#include <glm/common.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>
#include <random>

#include "engine/core/log.h"
#include "engine/core/turn.h"
#include "engine/text/lower_case.h"
#include "src/Services/asset_materials.h"
#include "src/World/Nature/tuft.h"

namespace {

constexpr struct {
    std::string_view part;  // of the map's name
    int density;
} DENSITIES[] = {
    {"dungeon", 0},
    {"cave", 0},
    {"tower", 0},
    {"desert", 200},
    {"sand", 200},
    {"snow", 300},
    {"ice", 300},
    {"trent", 2500},
    {"forest", 2500},
    {"", 1500},
};

constexpr int GREEN = 1;  // the channel of the picture that tells how much grass there is

// The square is centred on its origin, and generate puts that origin on the ground. At whatever
// scale, the lower half of the mesh therefore lies below the surface.
std::shared_ptr<const Mesh> tuft() {
    constexpr float WIDTH = 0.8f, HEIGHT = 1.8f * WIDTH;
    Surface surface;
    for (const Vec2& corner : {Vec2(0, 1), Vec2(1, 1), Vec2(0, 0), Vec2(0, 0), Vec2(1, 1), Vec2(1, 0)}) {
        surface.positions.push_back({WIDTH * (corner.x - 0.5f), HEIGHT * (0.5f - corner.y), 0});
        surface.normals.push_back(UP);
        surface.uv.push_back(corner);
    }
    return make_mesh({std::move(surface)});
}

}  // namespace

FoliageGenerator::FoliageGenerator(std::shared_ptr<const TerrainData> ground)
    : InstancedMesh({.name = "FoliageGenerator", .casts_shadow = false, .mesh = tuft()}), _ground(std::move(ground)) {
    const auto grass = make_material(shader_material{
        .alpha = Alpha::cut_out,
        .two_sided = true,
        .shader = "erba_kalvo",
        .switches = {"EVERYWHERE"},
    });
    grass->parameters["erba"] = AssetIO::load_texture("Assets/Terrain/_erba/erba.png");
    grass->parameters["raggio"] = 80.0f;  // metres from the eye
    material = grass;
    generate(density_of(_ground->map_name));
}

// The first row found anywhere in the name wins, so the order of the table matters: "desert_cave"
// gets 0, not 200. The empty last row fits each name, so find_if can't return the end, and it has
// to stay last.
int FoliageGenerator::density_of(const std::string& map) {
    const std::string name = lower_case(map);
    return std::ranges::find_if(DENSITIES, [&](const auto& row) { return name.find(row.part) != name.npos; })->density;
}

void FoliageGenerator::generate(int density) {
    constexpr int TRIES = 10;  // for each tuft
    constexpr float LEAST = 0.3f;
    instances.clear();
    const Image splat = _ground->splatmap_img.as(Pixels::rgba8);
    if (splat.empty()) return log_warning("[FoliageGenerator] splatmap_texture non impostata");

    const Vec2 base = {_ground->base_x, _ground->base_z}, size = {_ground->width, _ground->depth};
    // The sequence of draws is part of the result. One draw more, or two in another order, moves
    // all the tufts that follow.
    std::minstd_rand chance(u32(std::hash<std::string>()(fill_text("%d%d", int(base.x), int(base.y)))));
    const auto draw = [&](float from, float to) { return std::uniform_real_distribution(from, to)(chance); };
    int tried = 0;
    // A density of 1500 allows 15000 tries, so a map with little green ends up with fewer tufts
    // instead of looping forever.
    for (; std::ssize(instances) < density && tried < TRIES * density; ++tried) {
        const Vec2 part = {draw(0, 1), draw(0, 1)};
        // A draw may round up to 1, which would point one pixel past the edge; the minimum holds
        // it on the last one.
        const glm::ivec2 pixel = glm::min(
            part * Vec2(splat.width, splat.height),
            Vec2(splat.width, splat.height) - 1.0f
        );
        const size_t at = 4 * (size_t(pixel.y) * size_t(splat.width) + size_t(pixel.x)) + GREEN;
        const float grass = float(splat.bytes[at]) / 255;
        // A green of 153 is 0.6 and keeps six places in ten. 76 lies just below 0.3 and keeps
        // none, so faint traces stay bare.
        if (grass < LEAST || draw(0, 1) > grass) continue;
        const Vec2 place = base + part * size;
        const Vec3 root = {place.x, _ground->height_at(place), place.y};
        const Mat4 turned = glm::mat4_cast(turn_y(draw(0, WHOLE_TURN)));
        const Tuft plant = meadow_tuft(place, draw(0, 1), drift_of_flowers(place, 1));
        instances.push_back({
            .place = glm::scale(glm::translate(Mat4(1), root) * turned, Vec3(draw(0.4f, 1.2f))),
            .color = plant.look(),
            .custom = {float(plant.picture), 0, 0, 0},
        });
    }
    constexpr auto PLACED = "[FoliageGenerator] Piazzate %d patches erba (target %d, tentativi %d)";
    log_line(PLACED, instances.size(), density, tried);
}
