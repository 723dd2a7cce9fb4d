/*
 * Turns a picture of heights into pictures of its slopes and its shine, and makes a flat, half
 * transparent sheet of water with an offset for its drift. Both pictures go through painted(),
 * which asks a small function for the colour of each pixel and lets it read the neighbours through
 * Heights. Heights come from the red channel, and nothing is kept between calls.
 */
#include "src/Spare/terrain_enhancer.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace {

// Beyond the edge the ground goes on as it is there.
class Heights {
public:
    explicit Heights(const Image& image) : _image(image) {}
    float at(int x, int y) const {
        return _image.color(std::clamp(x, 0, _image.width - 1), std::clamp(y, 0, _image.height - 1)).r;
    }

private:
    // A reference, so the picture must outlive its reader; painted() uses it just for its own
    // loop.
    const Image& _image;
};

template <class Look> Image painted(const Image& heights, Look look) {
    Image made(heights.width, heights.height);
    const Heights ground(heights);
    for (int y = 0; y < made.height; ++y)
        for (int x = 0; x < made.width; ++x) made.set_color(x, y, look(ground, x, y));
    return made;
}

}  // namespace

Image TerrainEnhancer::generate_normal_map(const Image& heights, float strength) {
    return painted(heights, [strength](const Heights& ground, int x, int y) {
        // Left minus right: ground that rises towards x + 1 leans the normal to the negative side.
        // On an edge one of the two neighbours is the pixel itself.
        const float across = ground.at(x - 1, y) - ground.at(x + 1, y),
                    down = ground.at(x, y - 1) - ground.at(x, y + 1);
        // The 1 keeps the vector from having no length. Level ground gives (0, 0, 1), which is
        // moved from -1..1 into 0..1 and stored as (0.5, 0.5, 1).
        const Vec3 normal = glm::normalize(Vec3(across * strength, down * strength, 1)) * 0.5f + 0.5f;
        return Color(normal.x, normal.y, normal.z);
    });
}

Image TerrainEnhancer::generate_specular_map(const Image& heights, float base) {
    return painted(heights, [base](const Heights& ground, int x, int y) {
        const float own = ground.at(x, y);
        float rough = 0;
        for (const glm::ivec2& side : {glm::ivec2(-1, 0), {1, 0}, {0, -1}, {0, 1}})
            rough += std::abs(own - ground.at(x + side.x, y + side.y));
        // With a base of 0.3, level ground gets 0.7, differences that add up to 0.1 give 0.3, and
        // from 0.175 on nothing shines.
        const float shine = std::clamp(base + (1 - 10 * rough) * 0.4f, 0.0f, 1.0f);
        return Color(shine, shine, shine);
    });
}

std::unique_ptr<MeshNode> TerrainEnhancer::create_water_plane(float side, int parts) {
    const standard_material water = {
        .alpha = Alpha::blended,
        .two_sided = true,
        .color = {0.15f, 0.35f, 0.55f, 0.65f},
        .roughness = 0.15f,
        .metallic = 0.3f,
    };
    return mesh_node{
        .name = "WaterPlane",
        .mesh = make_mesh({plane_surface(Vec2(side), parts)}),
        .material = make_material(water),
    }();
}

Vec2 TerrainEnhancer::water_drift(double seconds) {
    constexpr double WATER_WAVE_SPEED = 0.8;
    const double time = WATER_WAVE_SPEED * seconds;
    // At second 0 this is (0, 0.03). The two swing at different speeds, so the path isn't a plain
    // ellipse.
    return {std::sin(time) * 0.05, std::cos(time * 0.7) * 0.03};
}
