// Keeps an effect as strong as the sun: it is faint in the rain, and gone at night.
//
//     beam.add<ShaftOfSunlight>();
#pragma once

#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Sky/day_night_cycle.h"

class ShaftOfSunlight : public Node3D, public EveryFrame {
    void update(double) override {
        const float day = 1 - DayNightCycle::night_now();  // a covered sky takes half of it
        if (auto* beam = ancestor<EffettoKalvo>()) beam->strength = day * day * day;
    }
};
