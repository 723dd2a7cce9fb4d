// What surrounds the things of a world: sky, light from everywhere, fog, and what becomes of the picture at the end.
// A world has one.
//
//     add(environment{.background = haze, .ambient = {0.4f, 0.4f, 0.5f}, .fog = {.on = true, .color = haze}});
//
// All of it are plain values that may change at any time:
//     co_await slide(around.fog.density, 0.02, 1, [&](double density) { around.fog.density = density; });
#pragma once

#include <optional>

#include "engine/scene/listed.h"
#include "engine/scene/node3d.h"
#include "engine/scene/sky.h"

struct Fog {
    bool on = false;
    Color color = {0.6f, 0.6f, 0.6f};
    float begin = 50;  // metres from the camera; from `end` on nothing else is seen
    float end = 250;
    float density = 0;                // not 0: thickens by so much a metre instead, without an end
    std::optional<Color> above = {};  // its colour where one looks up into the sky, so that far hills have no edge
    // More of it lies on the ground: below `height` it thickens by so much with every metre further down.
    float height = 0;
    float height_density = 0;
    float aerial_perspective = 0;  // how much of its colour comes from the sky's horizon; only of a GradientSky
    float sky_affect = 0;          // how much of it lies over the sky
    float sun_scatter = 0;         // how much it shines around the sun
};

// Bright things shine over their edges.
struct Glow {
    bool on = false;
    float intensity = 0.8f;
    float threshold = 1;  // of light: what is darker doesn't glow...
    float bloom = 0;      // ...but for this part of it
};

// How amounts of light become a picture.
struct Finish {
    enum class Tones { linear, filmic } tones = Tones::linear;  // filmic: bright things fade to white softly
    float exposure = 1;
    float white = 1;  // of filmic tones: so much light is shown as white
    float brightness = 1;
    float contrast = 1;
    float saturation = 1;
    std::shared_ptr<const MaterialTexture> color_table = {};  // from make_color_table()
    Glow glow = {};
};

// Tells the colour for every colour: N squares of N x N points side by side, red grows to the right, green downwards,
// blue from square to square. Null for an image of another shape.
std::shared_ptr<const MaterialTexture> make_color_table(const Image& strip);

struct environment {
    NODE3D_OPTIONS(Environment)
    Color background = {0.3f, 0.3f, 0.3f};  // where no sky is shown
    Sky sky = {};
    bool shows_sky = true;
    float sky_energy = 1;
    Color ambient = {0, 0, 0};
    float ambient_energy = 1;
    float ambient_from_sky = 0;  // 1: its colour is that of the sky alone; only of a GradientSky
    Fog fog = {};
    Finish finish = {};
};
class Environment : public Live3D<environment>, public Listed<Environment> {
public:
    using Live3D::Live3D;
};

Environment* environment_of(const View3D* view = nullptr);  // of the window's world, or of an off-screen one's
