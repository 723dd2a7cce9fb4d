#include "practice/maker/noise.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace {

u32 mixed(u32 bits) {
    bits = (bits ^ (bits >> 16)) * 0x7feb352du;
    bits = (bits ^ (bits >> 15)) * 0x846ca68bu;
    return bits ^ (bits >> 16);
}

int wrapped(int number, int period) { return period ? (number % period + period) % period : number; }

// How much the slope of that corner gives at `offset` from it.
float slope(int x, int y, Vec2 offset, u32 seed) {
    const float angle = static_cast<float>(mixed(u32(x) + mixed(u32(y) + mixed(seed)))) * (6.2831853f / 4294967296.0f);
    return std::cos(angle) * offset.x + std::sin(angle) * offset.y;
}

}  // namespace

float noise(Vec2 at, u32 seed, int period) {
    const Vec2 corner = glm::floor(at);
    const Vec2 in = at - corner;
    const auto from = [&](int right, int down) {
        const int x = wrapped(int(corner.x) + right, period);
        const int y = wrapped(int(corner.y) + down, period);
        return slope(x, y, in - Vec2(right, down), seed);
    };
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
        at *= 2.0f, period *= 2, strength *= 0.5f;
    }
    return sum;
}

float smooth_step(float from, float to, float value) {
    const float part = glm::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return part * part * (3 - 2 * part);
}
