// Follows a line through the cells of a grid, the nearest first.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/core/geometry.h"

// Calls `visit(column, row, enter, leave)` with the part of the line that lies in the cell, until it answers false.
template <class Visit> void walk_cells(Vec2 origin, Vec2 direction, float length, float cell, Visit visit) {
    struct Axis {
        int place, step;
        float next, between;  // along the line, to where it leaves the cell
    };
    const auto begin = [&](float from, float slope) -> Axis {
        constexpr float NEVER = std::numeric_limits<float>::infinity();
        const int place = static_cast<int>(std::floor(from / cell));
        if (slope == 0) return {place, 0, NEVER, NEVER};
        const float border = cell * static_cast<float>(slope > 0 ? place + 1 : place);
        return {place, slope > 0 ? 1 : -1, (border - from) / slope, cell / std::abs(slope)};
    };
    Axis x = begin(origin.x, direction.x), z = begin(origin.y, direction.y);
    for (float enter = 0; enter <= length;) {
        Axis& first = x.next < z.next ? x : z;
        if (!visit(x.place, z.place, enter, std::min(first.next, length))) return;
        enter = first.next;
        first.place += first.step;
        first.next += first.between;
    }
}
