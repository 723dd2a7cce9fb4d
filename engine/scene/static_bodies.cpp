/*
 * Keeps static bodies in a sparse grid of cells seen from above, beside a list of those that
 * concern every cell. A body starts in that list with add; settle fixes its place and moves it
 * into the cells it touches if it is small enough, and remove takes it out of both. A search
 * therefore has to look at everywhere as well as in_cell.
 */
#include "engine/scene/static_bodies.h"

#include <algorithm>
#include <cmath>

#include "engine/core/find.h"

namespace {

// Without the cast to u32 a negative row would fill the upper half with ones and wipe out the
// column.
u64 key_of(int column, int row) { return u64(u32(column)) << 32 | u32(row); }

}  // namespace

// Rounds down, not towards zero: -1 lies in cell -1, not in cell 0.
int StaticBodies::cell_of(float place) { return static_cast<int>(std::floor(place / CELL)); }

StaticBodies& static_bodies() {
    static StaticBodies all;
    return all;
}

bool StaticBodies::can_find(Vec3 point) {
    constexpr float FARTHEST = 1e6f;
    // Comparisons with NaN are false, so it is refused too.
    return std::abs(point.x) < FARTHEST && std::abs(point.y) < FARTHEST && std::abs(point.z) < FARTHEST;
}

const std::vector<StaticBody*>& StaticBodies::in_cell(int column, int row) const {
    static const std::vector<StaticBody*> NONE;
    const auto* inside = find_in(_cells, key_of(column, row));
    return inside ? *inside : NONE;
}

const std::vector<StaticBody*>& StaticBodies::everywhere() const {
    // Until a body is settled it may still move, so its place is worked out anew at each call.
    for (StaticBody* body : _everywhere)
        if (!body->_settled) body->find_place();
    return _everywhere;
}

void StaticBodies::add(StaticBody& body) { _everywhere.push_back(&body); }

void StaticBodies::settle(StaticBody& body) {
    const auto known = std::ranges::find(_everywhere, &body);
    // A body removed since add is left alone, and one that entered twice is settled once.
    if (body._settled || known == _everywhere.end()) return;
    body.find_place();
    body._settled = true;

    const Vec3 middle = body._middle;
    const float reach = reach_of(body.shape);
    // Negated so that a NaN reach stays in the list as well.
    if (is_ground(body.shape) || !(reach < 4 * CELL) || !can_find(middle)) return;
    _everywhere.erase(known);
    body._cells = {
        cell_of(middle.x - reach),
        cell_of(middle.x + reach),
        cell_of(middle.z - reach),
        cell_of(middle.z + reach),
    };
    change_cells(body, [&](std::vector<StaticBody*>& cell) { cell.push_back(&body); });
}

void StaticBodies::remove(StaticBody& body) {
    std::erase(_everywhere, &body);
    // For a body without cells the range runs from 0 to -1, so nothing is visited.
    change_cells(body, [&](std::vector<StaticBody*>& cell) { std::erase(cell, &body); });
    body._cells = {};
    body._settled = false;
}

template <class Change> void StaticBodies::change_cells(const StaticBody& body, Change change) {
    const StaticBody::Cells& range = body._cells;
    for (int column = range.first_column; column <= range.last_column; ++column)
        for (int row = range.first_row; row <= range.last_row; ++row) {
            const auto cell = _cells.try_emplace(key_of(column, row)).first;
            change(cell->second);
            if (cell->second.empty()) _cells.erase(cell);
        }
}
