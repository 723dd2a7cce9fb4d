/*
 * Makes chance out of whole numbers by mixing a cell's bits with a seed, and smooth noise out of
 * that chance. Nothing is remembered between calls but a fixed table of directions, so the same
 * arguments give the same value.
 */
#include "practice/maker/noise.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/core/turn.h"

namespace practice {

namespace {

// Each step can be undone, so two different numbers never end up the same.
u32 mixed(u32 bits) {
    bits = (bits ^ (bits >> 16)) * 0x7feb352du;
    bits = (bits ^ (bits >> 15)) * 0x846ca68bu;
    return bits ^ (bits >> 16);
}

// In C++ the rest of a negative number is negative: with a period of 8, -1 gives -1 and becomes 7.
// A period of 0 means no repeating.
int wrapped(int number, int period) {
    if (!period) return number;
    const int rest = number % period;
    return rest < 0 ? rest + period : rest;
}

const std::array<Vec2, 256> DIRECTIONS = [] {
    std::array<Vec2, 256> directions;
    for (size_t i = 0; i < directions.size(); ++i) {
        const float angle = float(i) / float(directions.size()) * WHOLE_TURN;
        directions[i] = {std::cos(angle), std::sin(angle)};
    }
    return directions;
}();
// The mask wraps whole turns: 1.25 gives 320, then 64, the same as 0.25.
Vec2 direction(float turn) { return DIRECTIONS[size_t(int(turn * 256) & 255)]; }

}  // namespace

float chance(glm::ivec2 cell, u32 seed, int period) {
    const u32 row = mixed(u32(wrapped(cell.y, period)) + mixed(seed));
    // 24 bits fit a float exactly, so the result stays below 1.
    return static_cast<float>(mixed(u32(wrapped(cell.x, period)) + row) >> 8) / float(1 << 24);
}

float noise(Vec2 at, u32 seed, int period, float turn) {
    const Vec2 corner = glm::floor(at);
    const Vec2 in = at - corner;
    // Each corner has a slope in a direction of its own.
    const auto from = [&](int right, int down) {
        const glm::ivec2 cell = glm::ivec2(corner) + glm::ivec2(right, down);
        const Vec2 slope = direction(chance(cell, seed, period) + turn);
        return glm::dot(slope, in - Vec2(right, down));
    };
    // This curve is flat at 0 and 1, so no seam shows between cells.
    const Vec2 part = in * in * in * (in * (in * 6.0f - 15.0f) + 10.0f);
    const float top = glm::mix(from(0, 0), from(1, 0), part.x);
    const float bottom = glm::mix(from(0, 1), from(1, 1), part.x);
    return glm::mix(top, bottom, part.y) * 1.5f;
}

float layered_noise(Vec2 at, u32 seed, int period, int layers) {
    float sum = 0;
    float strength = 0.55f;
    for (int i = 0; i < layers; ++i) {
        sum += noise(at, seed + u32(i), period) * strength;
        // The period doubles along with the place, so finer layers repeat over the same stretch.
        at *= 2.0f, period *= 2, strength *= 0.5f;
    }
    return sum;
}

// From 1.2 to 0.7, the value 0.95 gives a part of 0.5, and 0.5 as result. The two ends must
// differ.
float smooth_step(float from, float to, float value) {
    const float part = glm::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return part * part * (3 - 2 * part);
}

}  // namespace practice
