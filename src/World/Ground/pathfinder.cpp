/*
 * Searches a grid of cells in the manner of A*, with eight neighbours to a cell. Candidates wait
 * in a list, and the one with the lowest estimate is taken next. Each cell remembers its cheapest
 * cost so far and the place one came from; way_to follows these links back from the goal and
 * reverses them.
 */
#include "src/World/Ground/pathfinder.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <optional>

namespace Pathfinder {

namespace {

using Cell = std::pair<int, int>;
Cell cell_of(Vec3 place) { return {int(place.x / CELL_SIZE), int(place.z / CELL_SIZE)}; }

// Both axes count in full: 3 cells aside and 4 ahead give 7.
float way_along_axes(Vec3 a, Vec3 b) { return std::abs(a.x - b.x) + std::abs(a.z - b.z); }

struct Known {  // of a cell
    float cost = std::numeric_limits<float>::max();
    std::optional<Vec3> from = {};  // where one comes from; nothing: the start
    bool done = false;
};
using KnownCells = std::map<Cell, Known>;

struct Candidate {
    Vec3 place;
    float estimate;  // of the whole way through it
};

std::vector<Vec3> way_to(Vec3 place, const KnownCells& known) {
    std::vector<Vec3> way = {place};
    while (const auto from = known.at(cell_of(way.back())).from) way.push_back(*from);
    std::ranges::reverse(way);
    return way;
}

}  // namespace

std::vector<Vec3> find_path(Vec3 start, Vec3 end, const IsBlocked& is_blocked) {
    constexpr float STRAIGHT = 1, DIAGONAL = 1.414f;
    KnownCells known = {{cell_of(start), {.cost = 0}}};
    std::vector<Candidate> candidates = {{start, way_along_axes(start, end)}};
    for (int looked_at = 0; looked_at < MAX_SEARCH && !candidates.empty(); ++looked_at) {
        const auto best = std::ranges::min_element(candidates, {}, &Candidate::estimate);
        const Vec3 place = best->place;
        candidates.erase(best);
        if (cell_of(place) == cell_of(end)) return way_to(place, known);
        // This reference outlives the insertions below, as a std::map doesn't move its elements.
        Known& here = known[cell_of(place)];
        here.done = true;

        for (int dx = -1; dx <= 1; ++dx)
            for (int dz = -1; dz <= 1; ++dz) {
                if (dx == 0 && dz == 0) continue;
                const Vec3 next = place + Vec3(dx, 0, dz) * CELL_SIZE;
                // A cell met for the first time is created here with the highest possible cost, so
                // the first way to it counts as cheaper.
                Known& there = known[cell_of(next)];
                if (there.done || (is_blocked && is_blocked(next.x, next.z))) continue;
                const float cost = here.cost + (dx != 0 && dz != 0 ? DIAGONAL : STRAIGHT);
                if (cost >= there.cost) continue;
                there.cost = cost;
                there.from = place;
                const float estimate = cost + way_along_axes(next, end);
                // A cell that is already waiting gets its new estimate in place, so it isn't
                // listed twice.
                const auto same_cell = [&](const Candidate& one) { return cell_of(one.place) == cell_of(next); };
                const auto listed = std::ranges::find_if(candidates, same_cell);
                if (listed == candidates.end()) candidates.push_back({next, estimate});
                else listed->estimate = estimate;
            }
    }
    return {start, end};
}

}  // namespace Pathfinder
