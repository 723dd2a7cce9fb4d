/*
 * Chooses one material to stand in for all others, and the surroundings to go with it: black,
 * unless brightness is asked for, which keeps the real ones and only takes out their colour.
 */
#include "engine/render/inspection.h"

#include "engine/scene/material.h"

const Material* look_of_all(Shown shown) {
    static const auto white = make_material(standard_material{.two_sided = true, .lit = false});
    // With an alpha of 0.1, each surface adds a tenth of this colour and none hides another, so
    // more layers shine brighter.
    static const auto glimmer = make_material(standard_material{
        .alpha = Alpha::added,
        .two_sided = true,
        .reads_depth = false,
        .color = {1, 0.5f, 0.2f, 0.1f},
        .lit = false});
    static const auto directions = make_material(shader_material{.two_sided = true, .shader = "scene_normals"});
    switch (shown) {
        case Shown::edges: return white.get();
        case Shown::layers: return glimmer.get();
        case Shown::normals: return directions.get();
        default: return nullptr;
    }
}

environment inspected(Shown shown, const environment& around) {
    if (shown != Shown::brightness) return {.background = {0, 0, 0}};
    environment grey = around;
    grey.finish.saturation = 0;
    return grey;
}
