/*
 * Scatters grass and bushes at random over a square, as instances of two meshes that the
 * constructor adds to this node. Their number follows from the area, and a new call replaces what
 * stood there before. The caller's functions tell the ground's height and which spots must stay
 * free.
 */
#include "src/Spare/vegetation_system.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/core/turn.h"
#include "engine/platform/chance.h"

namespace {

constexpr float GRASS_DENSITY = 2;  // on 100 square metres
constexpr int MOST_BLADES = 8000, MOST_BUSHES = 400;

instanced_mesh blades() {
    const auto green = make_material(standard_material{
        .alpha = Alpha::cut_out,
        .two_sided = true,
        .color = {0.3f, 0.55f, 0.15f, 0.9f},
        .cut_at = 0.3f});
    return {.name = "GrassMultiMesh", .mesh = make_mesh({quad_surface({0.15f, 0.4f})}), .material = green};
}

instanced_mesh bushes() {
    const auto green = make_material(standard_material{.color = {0.2f, 0.45f, 0.1f, 0.95f}, .roughness = 0.9f});
    return {.name = "BushMultiMesh", .mesh = make_mesh({sphere_surface(0.3f, 8)}), .material = green};
}

}  // namespace

// The base class is built before the members, so add() can already be used to bind the two
// references.
VegetationSystem::VegetationSystem()
    : Node3D(node3d{.name = "VegetationSystem"}), _grass(add(blades())), _bushes(add(bushes())) {}

void VegetationSystem::generate_for_area(
    Vec3 centre, float side, const std::function<float(float x, float z)>& height,
    const std::function<bool(float x, float z)>& blocked
) {
    // A side of 100 gives 10000 * 2 / 100 = 200 blades, and from them 10 bushes. The limit of 8000
    // is reached at a side of about 632; below 20 blades there are no bushes.
    const int grass = std::clamp(int(side * side * GRASS_DENSITY / 100), 0, MOST_BLADES);
    const auto fill = [&](InstancedMesh& plants, int count, float lift, auto shape) {
        plants.instances.clear();
        for (int i = 0; i < count; ++i) {
            const float x = centre.x + random_between(-side / 2, side / 2),
                        z = centre.z + random_between(-side / 2, side / 2);
            // A blocked spot is given up, not drawn again, so fewer plants than counted may stand.
            if (blocked && blocked(x, z)) continue;
            const Vec3 root = {x, (height ? height(x, z) : 0) + lift, z};
            // The shape works first and the shift last, so a plant turns and grows about its own
            // origin and its place isn't scaled.
            plants.instances.push_back({.place = glm::translate(Mat4(1), root) * shape()});
        }
    };
    fill(_grass, grass, 0.15f, [] {
        const Mat4 turned = glm::mat4_cast(turn_y(random_between(0, WHOLE_TURN)));
        return glm::scale(turned, Vec3(random_between(0.7f, 1.3f)));
    });
    fill(_bushes, std::min(grass / 20, MOST_BUSHES), 0.2f, [] {
        const float size = random_between(0.5f, 1.5f);
        // Bushes are a little flat: a size of 1.5 makes them 1.2 high in scale.
        return glm::scale(Mat4(1), Vec3(size, 0.8f * size, size));
    });
}

void VegetationSystem::clear() {
    _grass.instances.clear();
    _bushes.instances.clear();
}
