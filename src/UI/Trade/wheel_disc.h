// The disc of the fortune wheel: what can be won lies around it, and a needle points at one of them.
#pragma once

#include <vector>

#include "engine/ui/boxes.h"
#include "src/Rules/wheel_prize.h"

class Disco : public Control {
public:
    Disco() : Control(space{.name = "Disco"}) {}
    void show(const std::vector<WheelPrize>& prizes);  // the first ten, clockwise from the top
    void point_at(int angle);

private:
    void draw(const Canvas& canvas) const override;
    void draw_sector(const Canvas& canvas, int sector) const;

    struct Sector {
        WheelPrize prize;
        Picture icon;
        Text count;
    };
    std::vector<Sector> _sectors;
    int _angle = 0;
};
