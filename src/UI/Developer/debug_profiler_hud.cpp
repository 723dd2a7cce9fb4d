/*
 * Measures frames, shows the figures and changes the drawing of the world by hotkey. update stores
 * the length of each frame even while the panel is hidden, because both the panel's text and the
 * samples of a capture are drawn from _frame_times. raw_key hands each key to one method; those
 * for drawing write straight into the shared quality and main_view, so they affect the whole game
 * and not just this layer. Screenshots and captures end up as files in the user data, named after
 * the local time.
 */
#include "src/UI/Developer/debug_profiler_hud.h"

#include <algorithm>
#include <numeric>

#include "engine/application.h"
#include "engine/core/log.h"
#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/render/card.h"
#include "engine/render/draw_list.h"
#include "engine/render/quality.h"
#include "engine/scene/environment.h"
#include "engine/scene/view3d.h"
#include "engine/ui/controls.h"
#include "engine/version.h"

namespace {

constexpr int ABOVE_ALL = 100;
// Starting values that the first ordinary frame replaces: after one of 16 ms both the shortest and
// the longest are 16.
constexpr double NO_SHORTEST = 999, NO_LONGEST = 0;
constexpr size_t FRAMES = 60;

// F12 walks through these in order and then starts over. The plain view comes first because _way
// starts at 0, so the first press already shows OVERDRAW. Edges are absent, as F11 switches them.
constexpr std::pair<Shown, const char*> WAYS[] = {
    {Shown::things, "DISABLED"},
    {Shown::layers, "OVERDRAW"},
    {Shown::brightness, "LUMINANCE"},
    {Shown::normals, "NORMAL_BUFFER"},
};

// Written by hand and tied to nothing: whoever changes a key in raw_key must change it here too.
constexpr auto HELP =
    "--- DEBUG HOTKEYS ---\n"
    "[F1]  Toggle questo help\n"
    "[F3]  Toggle Profiler HUD\n"
    "[F5]  Toggle SSAO\n"
    "[F8]  Graphics Settings UI\n"
    "[F9]  Screenshot (screenshots/)\n"
    "[F10] Profile capture 5s\n"
    "[F11] Toggle Wireframe\n"
    "[F12] Cycle Debug Draw modes\n"
    "\n"
    "--- UI TOGGLES ---\n"
    "[Shift+H] Hotkey rebinding\n"
    "[C] Character status\n"
    "[E] Equipment\n"
    "[S] Skill tree\n"
    "[O] Settings\n"
    "[Z/X] Minimap zoom\n"
    "[ESC] System menu\n"
    "\n"
    "--- CHAT COMMANDS ---\n"
    "/fps   - mostra FPS\n"
    "/preset N   - applica preset 0-3\n"
    "/profile - avvia profile 5s\n"
    "\n"
    "--- API REFERENCE ---\n"
    "docs/architecture.md\n"
    "(Entity API, PacketHandler, bioma presets)\n"
    "\n";

// Each part is padded with zeros, so sorting the files by name also sorts them by time.
std::string name_of_file() {
    const LocalTime time = platform.local_time(platform.unix_time());
    constexpr auto NAME = "%04d-%02d-%02d_%02d-%02d-%02d";
    return fill_text(NAME, time.year, time.month, time.day, time.hour, time.minute, time.second);
}

std::unique_ptr<Panel> box(Vec2 corner, std::string text) {
    const BoxStyle dark = {.fill = {0, 0, 0, 0.8f}, .padding = {8, 6}};
    return panel{.place = top_left(corner), .pointer = Pointer::ignore, .visible = false, .style = dark}(
        label{.text = std::move(text), .font_size = 11, .outline = 2, .outline_color = {0, 0, 0}}
    );
}

// The setting alone is not enough: without corner samples in the view there is nothing to switch
// on.
bool has_corners() { return main_view.corner_samples > 0 && quality.corner_shadows; }

double megabytes(i64 bytes) { return double(bytes) / (1 << 20); }

}  // namespace

DebugProfilerHUD::DebugProfilerHUD()
    : Layer(ABOVE_ALL, "DebugProfilerHUD"), _shortest(NO_SHORTEST), _longest(NO_LONGEST) {
    add(_figures = box({10, 120}, "[F3] Profiler HUD"));  // below the bars of health
    add(_help = box({290, 10}, HELP + std::string(ENGINE_VERSION)));
}

// Returns false even for keys it has used, so that other listeners get them as well. Repeats are
// dropped, otherwise holding F3 would make the panel flicker.
bool DebugProfilerHUD::raw_key(const KeyEvent& event) {
    if (!event.pressed || event.repeated || !platform.has_argument("--dev-keys")) return false;
    switch (event.key) {
        case Key::f1: _help->visible = !_help->visible; break;
        case Key::f3: toggle_figures(); break;
        case Key::f5: toggle_corners(); break;
        case Key::f9: take_screenshot(); break;
        case Key::f10: _start_profile_capture(); break;
        case Key::f11: toggle_edges(); break;
        case Key::f12: show_next_way(); break;
        default: break;
    }
    return false;
}

// ---- Figures ----

void DebugProfilerHUD::toggle_figures() {
    _figures->visible = !_figures->visible;
    if (!_figures->visible) return;
    // Frames from before the panel was opened would distort the mean and the extremes.
    _frame_times.clear();
    _shortest = NO_SHORTEST, _longest = NO_LONGEST;
}

void DebugProfilerHUD::update(double delta) {
    const double milliseconds = delta * 1000;
    _frame_times.push_back(milliseconds);
    if (_frame_times.size() > FRAMES) _frame_times.pop_front();
    _shortest = std::min(_shortest, milliseconds), _longest = std::max(_longest, milliseconds);
    // The time is added only while the panel is shown, since the first condition cuts the second
    // short. The text is thus rebuilt about once a second and not at each frame.
    if (!is_shown(_figures) || (_since_refresh += delta) < 1) return;
    _since_refresh = 0;
    _figures->child<Label>()->text = figures();
    // The extremes start over after a refresh once 60 frames are stored. At 30 frames a second the
    // first refresh finds about 30, so they run on until a later one; after that they cover the
    // time since the last refresh, while the mean covers the last 60 frames.
    if (_frame_times.size() == FRAMES) _shortest = NO_SHORTEST, _longest = NO_LONGEST;
}

std::string DebugProfilerHUD::figures() const {
    const double sum = std::accumulate(_frame_times.begin(), _frame_times.end(), 0.0);
    // At least 1, so that an empty list gives a mean of 0 and no division by zero.
    const double mean = sum / double(std::max<size_t>(_frame_times.size(), 1));
    std::string text = "--- DEBUG PROFILER (F3) ---\n";
    text += fill_text("FPS: %.0f  (avg %.2f ms)\n", platform.frames_per_second, mean);
    text += fill_text("Frame min/max: %.2f / %.2f ms\n\n", _shortest, _longest);
    text += fill_text("Draw calls:   %d\n", scene_figures.draw_calls);
    text += fill_text("Primitives:   %d\n", scene_figures.triangles);
    text += fill_text("Objects:      %d\n\n", scene_figures.objects);
    text += fill_text("Texture mem:  %.1f MB\n", megabytes(card_memory.textures));
    text += fill_text("Buffer mem:   %.1f MB\n", megabytes(card_memory.buffers));
    text += fill_text("Video mem:    %.1f MB\n\n", megabytes(card_memory.textures + card_memory.buffers));
    if (environment_of()) text += fill_text("SSAO:%s\n", has_corners() ? "on" : "off");
    return text + "\n[F3] to toggle";
}

// ---- How the world is drawn ----

void DebugProfilerHUD::toggle_corners() {
    if (!environment_of()) return;
    quality.corner_shadows = !quality.corner_shadows;
    // Logs the effect and not the setting: with corner_samples at 0 it says OFF even when the
    // setting has just been turned on.
    log_line("[DebugHUD] SSAO: %s", has_corners() ? "ON" : "OFF");
}

void DebugProfilerHUD::toggle_edges() {
    // Switching edges off leads back to the plain view, whatever F12 had chosen. _way stays as it
    // was, so the next F12 goes on from there.
    const bool on = main_view.shown != Shown::edges;
    main_view.shown = on ? Shown::edges : Shown::things;
    log_line("[DebugHUD] F11 Wireframe: %s", on ? "ON" : "OFF");
}

void DebugProfilerHUD::show_next_way() {
    _way = (_way + 1) % std::size(WAYS);
    const auto& [shown, name] = WAYS[_way];
    main_view.shown = shown;
    log_line("[DebugHUD] F12 Debug draw: %s", name);
}

// ---- Files ----

void DebugProfilerHUD::take_screenshot() {
    const Image picture = picture_of_window();
    if (picture.empty()) return log_line("[DebugHUD] F9: screenshot non disponibile (headless dummy driver)");
    const std::string path = "screenshots/screenshot_" + name_of_file() + ".png";
    // errno is read straight after the failed write, before another call can change it.
    if (user_data.write_unsynced(path, as_text(encode_png(picture))))
        log_line("[DebugHUD] F9 screenshot: %s", user_data.absolute(path));
    else log_line("[DebugHUD] F9 save error: %d", errno);
}

void DebugProfilerHUD::_start_profile_capture() {
    // Only one capture runs at a time; a new one would take the place of the running one in
    // _capture.
    if (!_capture.done()) return log_line("[DebugHUD] F10: profile gia' in corso");
    log_line("[DebugHUD] F10 profile started (5s)");
    _capture = capture();
}

Json DebugProfilerHUD::sample(double since_start) const {
    return {
        {"t", since_start},
        {"fps", platform.frames_per_second},
        {"frame_ms", _frame_times.empty() ? 0.0 : _frame_times.back()},
        {"draw_calls", scene_figures.draw_calls},
        {"primitives", scene_figures.triangles},
    };
}

// Takes one sample at once and then one after each wait of 0.1 s, which makes about 51 at most,
// and fewer when frames are long. The time is checked before the wait, so the last sample can lie
// slightly past 5 s. The file is named when the capture ends, not when it starts.
Task DebugProfilerHUD::capture() {
    constexpr double DURATION = 5, BETWEEN = 0.1;
    const double start = now();
    std::vector<Json> samples = {sample(0)};
    while (now() - start < DURATION) {
        co_await seconds(BETWEEN);
        samples.push_back(sample(now() - start));
    }
    const std::string path = "profiles/profile_" + name_of_file() + ".json";
    const Json profile = {{"duration_s", DURATION}, {"samples", samples}};
    if (user_data.write_unsynced(path, profile.to_text({.indent = 2, .sorted = true})))
        log_line("[DebugHUD] F10 profile saved: %s (%d samples)", user_data.absolute(path), samples.size());
}
