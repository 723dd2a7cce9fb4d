/*
 * Converts colours to linear amounts of light and back, channel by channel, with the sRGB curve
 * for what is seen and a plain power for lights.
 */
#include "engine/render/light_amounts.h"

#include <cmath>
#include <glm/exponential.hpp>

namespace {

// A stored 0.5 becomes about 0.214.
float decoded(float seen) { return seen <= 0.04045f ? seen / 12.92f : std::pow((seen + 0.055f) / 1.055f, 2.4f); }
float encoded(float light) {
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}

}  // namespace

Vec3 light_seen_as(Color color) { return {decoded(color.r), decoded(color.g), decoded(color.b)}; }
Vec3 light_sent_as(Color color) { return glm::pow(Vec3(color.r, color.g, color.b), Vec3(2.2f)); }
Color seen_color(Vec4 light) { return {encoded(light.r), encoded(light.g), encoded(light.b), light.a}; }
