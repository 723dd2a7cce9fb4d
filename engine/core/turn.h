// The measure of all angles, in radians.
#pragma once

#include <numbers>

inline constexpr float WHOLE_TURN = 2 * std::numbers::pi_v<float>;
