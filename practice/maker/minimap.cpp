#include "practice/maker/minimap.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "practice/maker/grid.h"
#include "practice/maker/noise.h"

namespace practice {

namespace {

constexpr float PIXEL = 1;  // metres
constexpr Vec3 SHALLOWS = {0.42f, 0.60f, 0.62f};
constexpr Vec3 DEPTHS = {0.16f, 0.32f, 0.42f};

Vec3 ground(const Land& land, const std::vector<Vec3>& colors, Vec2 at) {
    if (land.depth(at) > 0) return glm::mix(SHALLOWS, DEPTHS, smooth_step(0, 4, land.depth(at)));
    const float near = land.height(at + 2.0f) - land.height(at - 2.0f);
    const float far = land.height(at + 9.0f) - land.height(at - 9.0f);
    return colors[land.cover(at)] * (1.05f + 0.4f * std::tanh(0.1f * near + 0.08f * far));
}

// How much of the thing covers that place, and whether the sun lights it there, from -1 to 1.
struct Part {
    float covered = 0;
    float lit = 0;
};
Part part_of(const Things::Placed& thing, Vec2 at) {
    const float turn = glm::radians(thing.turn);
    const Vec2 from = at - thing.at;
    if (thing.kind->reach > 0) {  // round
        const float away = glm::length(from) / thing.kind->reach;
        return {smooth_step(1.2f, 0.7f, away), (-from.x - from.y) / thing.kind->reach};
    }
    const Vec2 in = {
        from.x * std::cos(turn) - from.y * std::sin(turn),
        from.x * std::sin(turn) + from.y * std::cos(turn)};
    const Vec2 half = Vec2(thing.kind->size) / 2.0f;
    const bool inside = std::abs(in.x) < half.x && std::abs(in.y) < half.y;
    const Vec2 slope = Vec2(std::sin(turn), std::cos(turn)) * (in.y > 0 ? 1.0f : -1.0f);  // of the roof
    return {inside ? 1.0f : 0.0f, (-slope.x - slope.y) * 0.7f};
}

}  // namespace

Image draw_minimap(const Land& land, const std::vector<Vec3>& cover_colors, const std::vector<Things::Placed>& things) {
    const glm::ivec2 size = land.size / PIXEL;
    std::vector<Vec3> pixels = grid(size, [&](Vec2 pixel) {
        return ground(land, cover_colors, (pixel + 0.5f) * PIXEL);
    });
    const auto pixel = [&](int x, int y) -> Vec3& { return pixels[size_t(y) * size_t(size.x) + size_t(x)]; };

    for (const Things::Placed& thing : things) {
        if (thing.kind->color == Vec3()) continue;
        const float reach = std::max(thing.kind->reach, glm::length(Vec2(thing.kind->size)) / 2) + PIXEL;
        const glm::ivec2 first = glm::max(glm::ivec2((thing.at - reach) / PIXEL), 0);
        const glm::ivec2 last = glm::min(glm::ivec2((thing.at + reach) / PIXEL), size - 1);
        for (int y = first.y; y <= last.y; ++y)
            for (int x = first.x; x <= last.x; ++x) {
                const Part part = part_of(thing, (Vec2(x, y) + 0.5f) * PIXEL);
                pixel(x, y) = glm::mix(pixel(x, y), thing.kind->color * (1 + 0.35f * part.lit), part.covered);
            }
    }
    Image image(size.x, size.y, Pixels::rgb8);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) {
            const Vec3 color = glm::clamp(pixel(x, y), 0.0f, 1.0f);
            image.set_color(x, y, {color.r, color.g, color.b});
        }
    return image;
}

}  // namespace practice
