// Looks once a second whether the game still runs well. Where the world's frames stay slow, the next lower preset takes
// over until the game ends; everything else it can only tell, or make room for.
//
//     gc.add<PerformanceWatch>(render);
#pragma once

#include "engine/core/node.h"

class RenderConfig;

class PerformanceWatch : public Node, public EveryFrame {
public:
    explicit PerformanceWatch(RenderConfig& render_config);

private:
    void update(double delta) override;
    void lower_preset();

    // Something that matters only if it lasts.
    struct Trouble {
        double enough;     // seconds
        double since = 0;  // how long it has been there
        bool lasts(bool there, double passed);
    };

    RenderConfig& _render;
    double _since_look = 0;
    Trouble _slow = {3}, _many_draw_calls = {3}, _much_memory = {5}, _many_nodes = {300};
};
