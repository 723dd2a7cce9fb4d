/*
 * Adds the usual air, lights, time of day and weather to a world, and can later set the air and
 * the two lights back to the same values. Both ways take them from the same small functions, so a
 * number changed there holds for the start and for the return. The nodes are found again by type
 * and name.
 */
#include "src/World/Sky/open_air.h"

#include <glm/trigonometric.hpp>

#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "src/World/Sky/day_night_cycle.h"
#include "src/World/Sky/meteo_kalvo.h"
#include "src/World/Sky/post_process_compositor.h"
#include "src/World/Sky/weather_system.h"

namespace {

// Degrees: first around x, then y.
Quat turned(float x, float y) { return turn_y(glm::radians(y)) * turn_x(glm::radians(x)); }

environment usual_air() {
    environment air = {.name = "WorldEnvironment"};
    air.sky = GradientSky{.clouds = 1};
    air.ambient_energy = 0.5f;
    air.ambient_from_sky = 1;
    air.fog =
        {.on = true, .color = {0.7f, 0.78f, 0.88f}, .density = 0.0003f, .aerial_perspective = 0.4f, .sky_affect = 0.5f};
    air.finish = {.tones = Finish::Tones::filmic, .white = 6};
    air.finish.glow = {.on = true, .threshold = 1.5f};  // of lamps, fires and the sun, and not of white walls
    return air;
}

directional_light sun() {
    return {
        .name = "Sole",
        .rotation = turned(-45, 30),
        .color = {1, 0.96f, 0.9f},
        .energy = 1.5f,
        .shadow =
            {
                .on = true,
                .cascades = 2,  // as in a map with its own air: four would cost half of a frame more
                .distance = 60,
                .splits = {0.27f, 1, 1},
                .blended = true,
                .fade_from = 0.85f,
                .bias = 0.035f,
                .normal_bias = 1.3f,
                .opacity = 0.9f,
            },
    };
}

directional_light fill_light() {
    return {.name = "FillLight", .rotation = turned(-20, -120), .color = {0.75f, 0.8f, 0.9f}, .energy = 0.3f};
}

// Writes the description over that part of the node which it describes, then sets rotation and
// visibility one by one. The node itself stays, so references to it remain good; a world without
// it is passed over.
template <class Options> void renew(Node& world, const Options& usual) {
    auto* known = world.child<typename Options::Described>(usual.name);
    if (!known) return;
    static_cast<Options&>(*known) = usual;
    known->rotation = usual.rotation;
    known->visible = usual.visible;
}

}  // namespace

// PostProcessCompositor looks for its Environment and DayNightCycle just once, when it enters.
// Both must be children by then, though the cycle is added after it.
void put_open_air(Node& world) {
    world.add(usual_air());
    world.add<PostProcessCompositor>();
    world.add(sun());
    world.add(fill_light());
    world.add<DayNightCycle>();
    world.add<WeatherSystem>();
    world.add<MeteoKalvo>();
}

// The usual air has to come first, because the biome writes its grading and haze on top of it and
// would otherwise be overwritten. The map's own air must have ended before this call, or
// apply_bioma returns without doing anything.
void return_to_open_air(Node& world, const std::string& map) {
    renew(world, usual_air());
    renew(world, sun());
    renew(world, fill_light());
    if (auto* biomes = world.child<PostProcessCompositor>()) biomes->apply_bioma_of(map);
    if (auto* cycle = world.child<DayNightCycle>()) cycle->light_again();
}
