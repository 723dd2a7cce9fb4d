/*
 * Samples the ground under the four corners of a turned foot, fits a slope to them and lowers the
 * thing until no corner hovers.
 */
#include "practice/maker/footing.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace practice {

Footing footing_on(const TerrainData& ground, const Foot& foot, Vec2 at, float turn) {
    constexpr float STEEPEST = 1;  // nothing would lie there
    const float c = std::cos(glm::radians(turn)), s = std::sin(glm::radians(turn));
    const auto turned = [&](Vec2 own) { return Vec2(own.x * c + own.y * s, own.y * c - own.x * s); };
    struct Corner {
        Vec2 aside;
        float height;
    };
    std::vector<Corner> corners;
    Vec2 climbs = {};  // metres on each metre
    for (const Vec2& side : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
        const Vec2 aside = turned(foot.low + side * (foot.high - foot.low));
        corners.push_back({aside, ground.height_at(at + aside)});
        // Adds up to the mean slope: with 2 metres of width and an eastern side 1 metre higher,
        // the two eastern corners give 0.25 each, so 0.5. The foot needs an extent both ways, as
        // it is divided by.
        climbs += turned((side - 0.5f) / (foot.high - foot.low)) * corners.back().height;
    }
    climbs *= foot.leans ? std::min(1.0f, STEEPEST / std::max(glm::length(climbs), 0.001f)) : 0.0f;
    const float middle = ground.height_at(at);
    float hovers = 0;
    // Upright at 10, with a corner's ground at 9.4 and a depth of 0.2, it hovers by 0.4 and sinks
    // to 9.6. Starting from 0 keeps it from ever being raised.
    for (const Corner& corner : corners)
        hovers = std::max(hovers, middle + glm::dot(climbs, corner.aside) - corner.height - foot.depth);
    const Vec3 up = glm::normalize(Vec3(-climbs.x, 1, -climbs.y));
    return {middle - hovers, glm::round(glm::degrees(Vec2(std::atan2(up.x, up.y), std::asin(up.z))))};
}

}  // namespace practice
