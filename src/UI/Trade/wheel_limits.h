// What the player has spent at the fortune wheel, how much he may, and a word about it.
#pragma once

#include <array>

#include "engine/ui/controls.h"

struct WheelSpending {
    i64 spent = 0, limit = 0;
};
using WheelSpendings = std::array<WheelSpending, 3>;  // of a day, a week and a month

class WheelLimits : public Panel {
public:
    WheelLimits();
    void show(const WheelSpendings& spendings);

private:
    std::array<Ref<Label>, 12> _lines;
};
