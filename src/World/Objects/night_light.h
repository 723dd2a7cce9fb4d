// A lamp that burns only while it is night, as fires and lanterns need it.
//
//     fire.add(std::make_unique<NightLight>(lamp{.color = {1, 0.65f, 0.25f}, .energy = 2.5f, .range = 5}));
#pragma once

#include "engine/scene/light.h"
#include "src/World/Sky/day_night_cycle.h"

class NightLight : public Lamp, public EveryFrame {
public:
    explicit NightLight(const lamp& by_night) : Lamp(by_night), _by_night(by_night.energy) { energy = 0; }

private:
    void update(double) override {
        const float night = DayNightCycle::night_now();
        energy = _by_night * night * night;  // by day one sees that it burns before it lights anything
    }

    const float _by_night;
};
