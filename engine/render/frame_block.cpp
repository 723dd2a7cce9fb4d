#include "engine/render/frame_block.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>
#include <glm/trigonometric.hpp>

#include "engine/core/tree.h"
#include "engine/render/light_amounts.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"

namespace {

template <class Light> std::vector<const Light*> shining(const View3D* view) {
    std::vector<const Light*> lights;
    for (const Light* light : Listed<Light>::all())
        if (light->in_tree() && light->shown_in() == view && light->visible_in_tree()) lights.push_back(light);
    return lights;
}

void put_lamps(FrameBlock& block, const View3D* view) {
    struct Shining {
        const Lamp* lamp;
        float distance;
    };
    std::vector<Shining> lamps;
    for (const Lamp* lamp : shining<Lamp>(view)) {
        const Vec3 way = lamp->world_position() - Vec3(block.eye);
        const bool lights_what_is_seen = glm::dot(way, Vec3(block.ahead)) > -lamp->range;
        if (lamp->energy > 0 && lamp->range > 0 && lights_what_is_seen)
            lamps.push_back({lamp, glm::length(way) - lamp->range});
    }
    const size_t count = std::min(lamps.size(), FrameBlock::LAMPS);
    std::ranges::partial_sort(lamps, lamps.begin() + long(count), {}, &Shining::distance);
    for (size_t i = 0; i < count; ++i) {
        const Lamp& lamp = *lamps[i].lamp;
        const Mat4 place = lamp.world_transform();
        const bool to_all_sides = lamp.angle >= 180;
        const float edge = to_all_sides ? -2 : std::cos(glm::radians(lamp.angle));
        const float soft_part = to_all_sides ? 1 : std::max(0.3f * (1 - edge), 1e-4f);
        block.lamp_place[i] = Vec4(Vec3(place[3]), 1 / (lamp.range * lamp.range));
        block.lamp_light[i] = Vec4(light_sent_as(lamp.color) * lamp.energy, 1 / soft_part);
        block.lamp_axis[i] = Vec4(-glm::normalize(Vec3(place[2])), edge);
    }
    block.lamps.x = float(count);
}

// How much a horizon glows as in the evening and the morning.
float glowing(Vec3 horizon) { return std::clamp(3 * (horizon.r - horizon.b), 0.0f, 1.0f); }

// The mean light of a gradient sky on a surface that faces it: most of it comes from far above the horizon, and all
// that stands around mixes its colours. While the horizon glows, shade is blue and violet.
Vec3 mean_light(Color inner, Color at_horizon) {
    const Vec3 horizon = light_seen_as(at_horizon);
    const Vec3 light = glm::mix(light_seen_as(inner), horizon, 0.07f);
    const Vec3 grey = Vec3(glm::dot(light, Vec3(0.3f, 0.59f, 0.11f)));
    const Vec3 usual = glm::mix(light, grey, 0.45f), violet = grey * Vec3(1.05f, 0.8f, 1.9f);
    return glm::mix(usual, glm::max(usual, violet), glowing(horizon));
}

float storm_in(const environment& around) {
    const auto* sky = std::get_if<GradientSky>(&around.sky);
    return sky ? sky->storm() : 0;
}

// Haze lies low, and mountains rise out of it into a clear sky. The denser it is, the higher it stands, and the nearer
// it begins: what is close to the eye has its own colours on a clear day, and a far shore keeps half of them. Under a
// storm it lies between the trees. At night there is little that shines on it.
struct Haze {
    float begins;  // metres from the eye
    float thins;   // with every metre upwards
    float seen;    // how much of it
};
Haze haze_of(float density, Vec3 color, float storm) {
    const float lit = glm::smoothstep(0.03f, 0.07f, glm::dot(color, Vec3(0.3f, 0.59f, 0.11f)));
    const float clear = std::clamp(50 * density, 0.4f, 1.0f) * std::lerp(0.18f, 1.0f, lit);
    const Haze usual = {
        .begins = std::min(3.6e-5f / (density * density * density), 80.0f),
        .thins = 0.0004f / density,
        .seen = std::max(clear, glm::smoothstep(0.02f, 0.025f, density)),
    };
    return {
        .begins = std::lerp(usual.begins, 12.0f, storm),
        .thins = std::lerp(usual.thins, 0.035f, storm),
        .seen = std::lerp(usual.seen, 2.2f, storm),
    };
}

// What a storm leaves of a colour of the air.
Vec3 darkened(Vec3 light, float storm) {
    const Vec3 grey = Vec3(0.3f, 0.34f, 0.4f) * glm::dot(light, Vec3(0.3f, 0.59f, 0.11f));
    return glm::mix(light, grey, storm);
}

void put_sky(FrameBlock& block, const GradientSky& sky, float energy) {
    const Color colors[] = {sky.top, sky.horizon, sky.ground_horizon, sky.ground_bottom};
    const Vec3 night = light_seen_as(sky.moonlit);
    const float shares[] = {1, 2.2f, 1, 0};  // the air is thick above the horizon
    for (size_t i = 0; i < std::size(colors); ++i)
        block.sky[i] = Vec4(darkened(light_seen_as(colors[i]) * energy, sky.storm()) + night * shares[i], 0);
    block.sky[0].w = sky.storm();
    block.sky_glow.x = 1 / std::max(0.01f, glm::radians(sky.glow_angle));
    block.sky_glow.y = 1 / std::max(0.01f, sky.glow_curve);
    block.sky_glow.z = sky.clouds;
    block.sky_glow.w = sky.cloud_shade();
}

void put_fog(FrameBlock& block, const Fog& fog) {
    block.fog = Vec4(light_seen_as(fog.color), fog.on ? 1 : 0);
    block.fog_range = {fog.begin, 1 / std::max(0.001f, fog.end - fog.begin), fog.density, fog.sun_scatter};
    block.fog_ground = {fog.height, fog.height_density, fog.sky_affect, 0};
}

// What moves by itself, such as grass and water, rests with everything else.
double moving_time() {
    static double time = 0;
    if (!tree().paused) time = now();
    return time;
}

}  // namespace

FrameBlock frame_block(const Camera& camera) {
    const Mat4 lens = camera.projection(), to_world = glm::inverse(camera.from_world());
    FrameBlock block = {
        .to_picture = lens * camera.from_world(),
        .eye = Vec4(Vec3(to_world[3]), moving_time()),
        .ahead = -to_world[2],
        .across = to_world[0] / lens[0][0],
        .upwards = to_world[1] / lens[1][1],
    };
    const float flat_depth = camera.flat_height == 0 ? 0 : -2 / lens[2][2];
    block.way_from_depth = {lens[2][2] - 1, lens[3][2], flat_depth, 0};
    return block;
}

void FrameBlock::upload() const {
    static const u32 buffer = [] {
        u32 made = 0;
        glGenBuffers(1, &made);
        return made;
    }();
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer);
    glBufferData(GL_UNIFORM_BUFFER, sizeof *this, this, GL_STREAM_DRAW);
}

const DirectionalLight* put_lights(FrameBlock& block, const View3D* view) {
    put_lamps(block, view);
    std::vector<const DirectionalLight*> suns = shining<DirectionalLight>(view);
    // Of those that throw shadows the first is the one that lights the ground most: the sun, until it has set.
    const auto on_ground = [](const DirectionalLight* sun) {
        return sun->shadow.on ? sun->energy * std::max(0.0f, glm::normalize(Vec3(sun->world_transform()[2])).y) : 0;
    };
    std::ranges::sort(suns, [&](const DirectionalLight* a, const DirectionalLight* b) {
        return on_ground(a) != on_ground(b) ? on_ground(a) > on_ground(b) : a->before(*b);
    });
    const float golden = 1 + 1.5f * glowing(block.sky[1]);  // what a low sun shines upon
    const float through_clouds = 1 - 0.85f * glm::smoothstep(1.0f, 4.0f, block.sky_glow.z);
    for (size_t i = 0; i < std::min(suns.size(), FrameBlock::SUNS); ++i) {
        block.to_light[i] = Vec4(glm::normalize(Vec3(suns[i]->world_transform()[2])), 0);
        const float energy = suns[i]->energy * through_clouds * (i == 0 ? golden : 1);
        block.light[i] = Vec4(light_sent_as(suns[i]->color) * energy, energy);
    }
    return !suns.empty() && on_ground(suns[0]) > 0 ? suns[0] : nullptr;
}

AmbientLight ambient_light(const environment& around) {
    // Bluish from above and earthy from below; the mean over all directions is the colour that was given.
    constexpr Vec3 FROM_ABOVE = {1.28f, 1.34f, 1.44f};
    const Vec3 ambient = light_sent_as(around.ambient);
    Vec3 above = ambient * FROM_ABOVE, below = ambient * (2.0f - FROM_ABOVE);
    if (const auto* sky = std::get_if<GradientSky>(&around.sky)) {
        const float energy = around.sky_energy, share = around.ambient_from_sky;
        above = glm::mix(above, mean_light(sky->top, sky->horizon) * energy, share);
        below = glm::mix(below, mean_light(sky->ground_bottom, sky->ground_horizon) * energy, share);
    }
    const float energy = around.ambient_energy * std::lerp(1.0f, 0.62f, storm_in(around));
    return {above * energy, below * energy};
}

void put_surroundings(FrameBlock& block, const environment& around) {
    const float storm = storm_in(around);
    put_fog(block, around.fog);
    if (const auto* sky = std::get_if<GradientSky>(&around.sky)) {
        put_sky(block, *sky, around.sky_energy);
        if (!around.shows_sky) block.sky_glow.w = 0;
        const Vec3 lit = Vec3(block.fog) * std::lerp(1.0f, 0.45f, storm);
        const Vec3 fog = glm::mix(lit, Vec3(block.sky[1]), around.fog.aerial_perspective);
        block.fog = Vec4(fog, block.fog.w);
    }
    if (around.fog.density > 0) {
        const Haze haze = haze_of(around.fog.density, light_seen_as(around.fog.color), storm);
        block.fog_range.x = haze.begins;
        block.fog_range.y = haze.thins;
        block.fog_ground.w = haze.seen;
    }
    block.fog_above = block.fog;
    if (around.fog.above) block.fog_above = Vec4(light_seen_as(*around.fog.above) * std::lerp(1.0f, 0.25f, storm), 0);
    const auto [above, below] = ambient_light(around);
    block.ambient_above = Vec4(above, 0);
    block.ambient_below = Vec4(below, 0);
}
