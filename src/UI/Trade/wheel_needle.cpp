#include "src/UI/Trade/wheel_needle.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "engine/platform/platform.h"

namespace {

// Where each sector begins. The first one reaches over the top, up to the last of these.
constexpr int INIZIO_SETTORE[] = {0, 21, 59, 95, 127, 161, 197, 233, 269, 305, 341};

}  // namespace

int WheelNeedle::sector_at(int angle) {
    const auto* behind = std::ranges::upper_bound(INIZIO_SETTORE, angle);
    return int(std::max<long>(behind - INIZIO_SETTORE - 1, 0)) % SECTORS;
}

int WheelNeedle::angle_in(int sector) {
    sector = std::clamp(sector, 0, SECTORS - 1);
    const auto within = [](int from, int to) { return platform.random_whole(from, to); };
    if (sector > 0) return INIZIO_SETTORE[sector] + within(3, 27);
    return within(0, 1) ? within(345, 359) : within(4, 19);
}

void WheelNeedle::start(int target) {
    _target = target;
    _speed = platform.random_whole(10, 15);
    _time = 0;
}

bool WheelNeedle::advance(double delta) {
    constexpr double STEP = 1.0 / 60;
    for (_time += delta; _time >= STEP && turns(); _time -= STEP)
        if (step()) return true;
    return false;
}

// Each time around it is slower, and at last it creeps up to its target.
bool WheelNeedle::step() {
    constexpr int NEAR = 10;
    _angle += _speed;
    if (_angle >= 360) {
        _speed = std::max(1, _speed - 1);
        _angle = 0;
    }
    if (_speed > 1 || (_angle < _target && _target - _angle >= NEAR)) return false;
    finish();
    return true;
}

void WheelNeedle::jump_to(int target) {
    _angle = _target = target;
    _speed = 0;
}
