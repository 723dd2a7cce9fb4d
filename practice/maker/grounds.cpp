#include "practice/maker/grounds.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/data/image_files.h"
#include "engine/text/fill.h"
#include "practice/maker/grid.h"
#include "practice/maker/noise.h"

namespace {

constexpr int SIDE = 512;
constexpr int PERIOD = 8;  // a picture is so many units wide

// All patterns go from 0, deep and dark, to 1.
float grains(Vec2 at, u32 seed) {
    return 0.5f + 0.4f * layered_noise(at, seed, PERIOD) + 0.25f * noise(at * 16.0f, seed + 9, PERIOD * 16);
}

float blades(Vec2 at, u32 seed) {
    const float bend = noise(at * 2.0f, seed, PERIOD * 2);
    const Vec2 stretched = {at.x * 16 + bend * 3, at.y * 4};
    const float tufts = noise(stretched, seed + 1, PERIOD * 4);  // 4 divides 16: it still fits to itself
    return 0.5f + 0.35f * tufts + 0.25f * layered_noise(at * 2.0f, seed + 2, PERIOD * 2);
}

// Stones with seams between them.
float stones(Vec2 at, u32 seed) {
    at = at * 1.5f + 0.35f * Vec2(noise(at * 2.0f, seed, PERIOD * 2), noise(at * 2.0f, seed + 1, PERIOD * 2));
    const int across = PERIOD * 3 / 2;
    float nearest = 9, second = 9;
    const Vec2 cell = glm::floor(at);
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x) {
            const Vec2 corner = cell + Vec2(x, y);
            const Vec2 within = 0.5f + 0.45f * Vec2(
                                                   noise(corner + 0.37f, seed + 2, across),
                                                   noise(corner + 0.37f, seed + 3, across)
                                               );
            const float distance = glm::distance(at, corner + within);
            if (distance < nearest) second = std::exchange(nearest, distance);
            else second = std::min(second, distance);
        }
    const float worn = 0.12f * layered_noise(at * 2.0f, seed + 4, across * 2);
    return 0.15f + 0.7f * smooth_step(0.02f, 0.22f, second - nearest) + worn;
}

float crags(Vec2 at, u32 seed) {
    const float ridges = 1 - 2 * std::abs(layered_noise(at * 0.5f, seed, PERIOD / 2));
    return 0.45f + 0.35f * ridges + 0.3f * layered_noise(at * 2.0f, seed + 9, PERIOD * 2);
}

using Pattern = float (*)(Vec2 at, u32 seed);
const std::map<std::string, Pattern> PATTERNS = {
    {"grains", grains},
    {"blades", blades},
    {"stones", stones},
    {"crags", crags},
};

std::vector<float> drawn(const std::string& name, u32 seed) {
    const auto pattern = PATTERNS.find(name);
    if (pattern == PATTERNS.end()) throw Mistake("there is no pattern \"" + name + "\" for grounds");
    return grid({SIDE, SIDE}, [&](Vec2 pixel) {
        return glm::clamp(pattern->second(pixel * float(PERIOD) / float(SIDE), seed), 0.0f, 1.0f);
    });
}

Image colored(const std::vector<float>& heights, Vec3 dark, Vec3 light) {
    Image image(SIDE, SIDE, Pixels::rgb8);
    for (size_t i = 0; i < heights.size(); ++i) {
        const Vec3 color = glm::mix(dark, light, heights[i]);
        image.set_color(int(i) % SIDE, int(i) / SIDE, {color.r, color.g, color.b});
    }
    return image;
}

// The direction in which the surface looks, as a colour.
Image normals(const std::vector<float>& heights, float relief) {
    const auto height = [&](int x, int y) { return heights[size_t((y + SIDE) % SIDE * SIDE + (x + SIDE) % SIDE)]; };
    Image image(SIDE, SIDE, Pixels::rgb8);
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            const float right = height(x - 1, y) - height(x + 1, y);
            const float down = height(x, y - 1) - height(x, y + 1);
            const Vec3 normal = glm::normalize(Vec3(right * relief * 4, down * relief * 4, 1)) * 0.5f + 0.5f;
            image.set_color(x, y, {normal.x, normal.y, normal.z});
        }
    return image;
}

}  // namespace

void Grounds::put_pictures(const ContentFolder& content) const {
    u32 seed = 100;
    for (const auto& [name, ground] : _grounds.entries()) {
        const std::vector<float> heights = drawn(ground.get("pattern", ""), seed += 20);
        const Bytes picture = encode_png(colored(heights, ground.get("dark", Vec3()), ground.get("light", Vec3(1))));
        content.put(fill_text("Assets/Terrain/_tex/%s.png", name), picture);
        content.put(
            fill_text("Assets/Terrain/_tex/%s_n.png", name),
            encode_png(normals(heights, ground.get("relief", 1.0f)))
        );
        if (const std::string also = ground.get("also", ""); !also.empty()) content.put(also, picture);
    }
}

Json Grounds::layer(const std::string& ground) const {
    const Json found = _grounds[ground];
    if (found.is_null()) throw Mistake("there is no ground \"" + ground + "\"");
    return {{"tex", ground}, {"nm", ground + "_n"}, {"speculare", found.get("shine", 0.2)}, {"file", ground + ".png"}};
}

Vec3 Grounds::color(const std::string& ground) const {
    return glm::mix(_grounds[ground].get("dark", Vec3()), _grounds[ground].get("light", Vec3(1)), 0.55f);
}
