/*
 * Collects corners in one long list, and beside it the runs that say which settings hold up to
 * which corner. Both ways in, `add()` and `take_over()`, go through `run_with()`, which lengthens
 * the last run if the settings fit.
 */
#include "engine/ui/drawing.h"

#include <algorithm>

namespace {

bool go_together(const DrawSettings& a, const DrawSettings& b) {
    const bool same_texture = !a.texture || !b.texture || a.texture == b.texture;
    return a.filling == b.filling && same_texture && a.shader == b.shader && a.clip == b.clip;
}

}  // namespace

Drawing::Run& Drawing::run_with(const DrawSettings& settings) {
    if (runs.empty() || !go_together(runs.back().settings, settings)) runs.push_back({settings, size()});
    Run& run = runs.back();
    // A run without a texture adopts the first that comes; from then on, another texture starts a
    // new run.
    if (!run.settings.texture) run.settings.texture = settings.texture;
    return run;
}

Corner* Drawing::add(const DrawSettings& settings, u32 count) {
    run_with(settings).end += count;
    corners.resize(corners.size() + count);
    // Valid only until `corners` grows again.
    return &corners[corners.size() - count];
}

void Drawing::take_over(const Drawing& other, u32 first, u32 end) {
    // Finds the run that holds `first`: with ends 8 and 20, corner 8 belongs to the second.
    auto run = std::ranges::upper_bound(other.runs, first, {}, &Run::end);
    for (; first < end; ++run) {
        const u32 until = std::min(end, run->end);
        run_with(run->settings).end += until - first;
        corners.insert(corners.end(), other.corners.begin() + first, other.corners.begin() + until);
        first = until;
    }
}
