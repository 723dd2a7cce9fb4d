/*
 * Puts two dark bars, each 8% of the screen's height, on a layer of their own, or takes them away.
 */
#include "src/UI/Display/observer_overlay.h"

#include "engine/ui/boxes.h"

void set_observer_overlay(Node& controller, bool active) {
    constexpr int ABOVE_WINDOWS = 96;
    constexpr float PART_OF_SCREEN = 0.08f;
    const std::string name = "ObserverOverlay";
    // The layer's name tells whether the bars are there, so no flag is kept.
    Layer* shown = controller.child<Layer>(name);
    if (!active && shown) shown->free();
    if (!active || shown) return;
    Layer& bars = controller.add<Layer>(ABOVE_WINDOWS, name);
    for (const float from : {0.0f, 1 - PART_OF_SCREEN})
        bars.add(panel{
            .place = stretched({0, from}, {1, from + PART_OF_SCREEN}),
            .pointer = Pointer::ignore,
            .style = BoxStyle{.fill = {0, 0, 0, 0.85f}},
        });
    log_line("[A208] Observer overlay attivato");
}
