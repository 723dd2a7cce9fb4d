#include "practice/maker/minimap.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/exponential.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/core/turn.h"
#include "practice/maker/grid.h"
#include "practice/maker/noise.h"

namespace practice {

namespace {

constexpr float PIXEL = 1;  // metres
constexpr Vec3 SHALLOWS = {0.42f, 0.60f, 0.62f};
constexpr Vec3 DEPTHS = {0.16f, 0.32f, 0.42f};

// How steeply the land climbs to the right, and down the map. A mountain counts for more than its crags.
Vec2 climb(const Land& land, Vec2 at) {
    const auto over = [&](float reach) {
        const Vec2 right = {reach, 0}, down = {0, reach};
        const float climbs_right = land.height(at + right) - land.height(at - right);
        return Vec2(climbs_right, land.height(at + down) - land.height(at - down)) / (2 * reach);
    };
    return 0.3f * over(3) + 0.7f * over(14);
}

// How much a mountain's top stands out from what is around it, from 0 to 1.
float top_of_mountain(const Land& land, Vec2 at) {
    constexpr int PLACES = 8;
    constexpr float AWAY = 35;
    float around = 0;
    for (int i = 0; i < PLACES; ++i) {
        const float angle = WHOLE_TURN * float(i) / PLACES;
        around += land.height(at + AWAY * Vec2(std::cos(angle), std::sin(angle))) / PLACES;
    }
    return smooth_step(-2, 24, land.height(at) - around);
}

// Snow in the sun is nearly white, and never so white that one can't see its shape.
Vec3 on_paper(Vec3 color) {
    constexpr float USUAL = 0.8f, MORE = 0.19f;
    const Vec3 bright = glm::max(color - USUAL, 0.0f);
    return glm::min(color, USUAL) + MORE * (1.0f - glm::exp(-bright / MORE));
}

Vec3 ground(const Land& land, const std::vector<Vec3>& colors, Vec2 at) {
    constexpr Vec3 SHADY = {0.84f, 0.95f, 1.12f};
    if (land.depth(at) > 0) return glm::mix(SHALLOWS, DEPTHS, smooth_step(0, 4, land.depth(at)));
    const Cover cover = land.cover(at);
    Vec3 color = colors[cover];
    if (cover == PEAK) color = glm::mix(colors[ROCK], color, top_of_mountain(land, at));
    const Vec2 climbs = climb(land, at);  // away from the sun, which stands above the upper left corner
    const float facing = (1 + 0.71f * (climbs.x + climbs.y)) / std::sqrt(1 + glm::dot(climbs, climbs));
    const float lit = std::clamp(facing, 0.0f, 1.0f), more = std::max(facing - 1, 0.0f);
    return on_paper(color * glm::mix(SHADY, Vec3(1), lit) * (0.5f + 0.55f * lit * lit + 0.5f * more));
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
