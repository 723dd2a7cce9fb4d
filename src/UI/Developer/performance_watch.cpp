/*
 * Adds up frame time and, about once a second, compares the frame rate, draw calls, memory in use
 * and node count with fixed limits. Each check has its own Trouble, which reports only after the
 * limit has been passed at every look for a set number of seconds, so a short spike does nothing.
 * Slow frames lead to lower_preset and full memory to a cleared texture cache, while the other two
 * are merely logged.
 */
#include "src/UI/Developer/performance_watch.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "src/Services/texture_streamer.h"
#include "src/World/render_config.h"

namespace {

constexpr double FPS_CRITICAL_THRESHOLD = 20;
constexpr int DRAW_CALL_THRESHOLD = 2000;
constexpr double MEM_WARNING_MB = 4096;
constexpr int NODE_COUNT_THRESHOLD = 5000;

}  // namespace

PerformanceWatch::PerformanceWatch(RenderConfig& render_config) : Node("PerformanceWatch"), _render(render_config) {}

// The next time begins anew, whether it has lasted long enough or ended before.
bool PerformanceWatch::Trouble::lasts(bool there, double passed) {
    // A single look without trouble sets the time back to 0. With enough = 3 and looks one second
    // apart, the third bad look in a row returns true and counting restarts, so trouble that stays
    // is reported again at the sixth.
    since = there ? since + passed : 0;
    if (since < enough) return false;
    since = 0;
    return true;
}

void PerformanceWatch::update(double delta) {
    if ((_since_look += delta) < 1) return;
    // The real time since the last look, which is more than 1 after a long frame; Trouble
    // therefore counts seconds, not looks.
    const double passed = std::exchange(_since_look, 0);
    // The limit follows a low highest rate: at 60 it stays 20, at 15 it becomes 13.5, so a game
    // that reaches its highest rate does not count as slow.
    const double slowest = std::min(FPS_CRITICAL_THRESHOLD, 0.9 * _render.highest_rate());
    const bool slow = _render.rate_tells() && platform.frames_per_second < slowest;
    if (_slow.lasts(slow, passed)) lower_preset();

    const int calls = scene_figures.draw_calls;
    constexpr auto CALLS = "[PerfBudget] Draw calls %d > %d per 3s - considera downgrade preset";
    if (_many_draw_calls.lasts(calls > DRAW_CALL_THRESHOLD, passed)) log_warning(CALLS, calls, DRAW_CALL_THRESHOLD);

    const double megabytes = double(platform.memory().in_use) / (1 << 20);
    constexpr auto MEMORY = "[MemPressure] RSS %.0f MB > %.0f MB - trigger texture cache clear";
    if (_much_memory.lasts(megabytes > MEM_WARNING_MB, passed)) {
        log_warning(MEMORY, megabytes, MEM_WARNING_MB);
        if (auto* textures = service<TextureStreamer>()) textures->clear_cache();
    }

    const int nodes = Node::count();
    constexpr auto NODES = "[NodeWatch] Tree nodes %d > %d threshold";
    if (_many_nodes.lasts(nodes > NODE_COUNT_THRESHOLD, passed)) log_warning(NODES, nodes, NODE_COUNT_THRESHOLD);
}

void PerformanceWatch::lower_preset() {
    const QualityPreset present = _render.get_current_preset();
    if (present == QualityPreset::LOW) return;
    // Relies on the presets being numbered from LOW upwards without gaps; the return above keeps
    // the cast from going below LOW.
    const QualityPreset lower = QualityPreset(int(present) - 1);
    _render.apply_until_the_end(lower);
    constexpr auto SLOW = "[Watchdog] FPS < %.0f per %.0fs, downgrade a %s";
    log_warning(SLOW, FPS_CRITICAL_THRESHOLD, _slow.enough, name_of(lower));
    log_line("[Watchdog] Auto-downgrade: %s", name_of(lower));
}
