/*
 * Turns a preset into view settings, applies the player's wishes for screen and comfort, and keeps
 * them in the settings file. When the node enters the tree it reads that file, or picks a preset
 * from the adapter's name, and passes the values through the same setters that the player's
 * changes use. Each frame it may then check the frame rate and move the resolution of the main
 * view by a small step. Profiles gather the same values and bring them back through those setters.
 * Notes on the root of the tree hold what static methods must know without an instance.
 */
#include "src/World/render_config.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/files/settings.h"
#include "engine/platform/platform.h"
#include "engine/platform/window.h"
#include "engine/render/card.h"
#include "engine/scene/view3d.h"
#include "engine/text/lower_case.h"

namespace {

constexpr auto FILE_NAME = "graphics.cfg";
constexpr auto GRAPHICS = "graphics", ACCESSIBILITY = "accessibility";

// ---- Presets ----

struct Look {
    float resolution;
    int samples;
    bool smooth_edges;
    float sharpness;
    int corner_samples;
    float coarse;
    int shadow_pixels;
    float shadow_reach;
    float undergrowth = 1;
    bool simple = false;  // no glow, and cheaper materials: a tenth and a fifth of what the picture costs
};
// Indexed by the number of the preset, here and in PLAIN_LOOKS, so the rows must stay in the order
// LOW, MEDIUM, HIGH, ULTRA.
constexpr Look LOOKS[] = {
    {0.75f, 1, false, 0, 0, 1.5f, 1024, 30, 0.25f, true},
    {1, 2, false, 0, 6, 1.25f, 1024, 60, 0.3f},
    {1, 4, true, 0.4f, 12, 1, 2048, 100, 0.5f},
    {1, 4, true, 0.5f, 24, 0.5f, 4096, 150, 0.85f},
};
// Without a graphics card.
constexpr Look PLAIN_LOOKS[] = {
    {0.5f, 1, false, 0, 0, 1.5f, 512, 25},
    {0.65f, 1, false, 0.3f, 0, 1.25f, 1024, 40},
    {0.85f, 1, true, 0.4f, 6, 1, 1024, 60},
    {1, 1, true, 0.5f, 12, 0.5f, 2048, 90},
};

// The first word found in the name wins, so exact models stand before their series: an "rtx 3080"
// is ULTRA, while an "rtx 3070" falls through to "rtx 30" and is HIGH. Words must be in lower
// case, as the name is when they are compared.
constexpr std::pair<std::string_view, QualityPreset> FAST_ADAPTERS[] = {
    {"rtx 40", QualityPreset::ULTRA},
    {"rtx 3080", QualityPreset::ULTRA},
    {"rtx 3090", QualityPreset::ULTRA},
    {"rx 7800", QualityPreset::ULTRA},
    {"rx 7900", QualityPreset::ULTRA},
    {"rx 6900", QualityPreset::ULTRA},
    {"rtx 20", QualityPreset::HIGH},
    {"rtx 30", QualityPreset::HIGH},
    {"gtx 1080", QualityPreset::HIGH},
    {"gtx 1660", QualityPreset::HIGH},
    {"gtx 1070", QualityPreset::HIGH},
    {"rx 6600", QualityPreset::HIGH},
    {"rx 6700", QualityPreset::HIGH},
    {"rx 5700", QualityPreset::HIGH},
};

// ---- What is kept ----

void keep(std::string_view section, std::string_view key, const Json& value) {
    // Opened anew for each value, so that saving one key carries along the others already in the
    // file.
    Settings file(FILE_NAME);
    file.set(section, key, value);
    file.save_unsynced();  // the frame that changes a preset is no longer than others
}

QualityPreset first_choice() {
    log_line("[A164] GPU detected: %s", platform.graphics_adapter);
    const QualityPreset preset = RenderConfig::preset_for(platform.graphics_adapter);
    log_line("[A164] First run, auto-detected preset: %s", name_of(preset));
    return preset;
}

QualityPreset kept_preset(const Settings& file) {
    // A missing or damaged file counts as a first run. A readable one with no preset, or one
    // outside 0 to 3, gives MEDIUM instead of a new detection.
    const bool readable = user_data.exists(FILE_NAME) && file.trouble() != Settings::Trouble::was_damaged;
    if (!readable) return first_choice();
    const int kept = file.get(GRAPHICS, "preset", int(QualityPreset::MEDIUM));
    const QualityPreset preset = kept >= 0 && kept <= 3 ? QualityPreset(kept) : QualityPreset::MEDIUM;
    log_line("[RenderConfig] Loaded preset from config: %d", int(preset));
    return preset;
}

// ---- For the whole run ----

struct Comfort {
    bool camera_rests = false;
};
// Lives on the root rather than in the node, so the static question works from anywhere.
Comfort& comfort() { return tree().root().notes.get_or_add<Comfort>(); }

// The note's presence says that the question has been settled, and its value says how.
struct Fallback {
    bool on = false;
};

}  // namespace

// ---- Presets ----

QualityPreset RenderConfig::preset_for(const std::string& graphics_adapter) {
    const std::string name = lower_case(graphics_adapter);
    const auto has = [&name](std::string_view word) { return name.find(word) != name.npos; };
    for (const auto& [word, preset] : FAST_ADAPTERS)
        if (has(word)) return preset;
    const bool in_processor = has("intel") && (has("hd graphics") || has("uhd graphics") || has("iris"));
    // The faster models of these series have already returned above. What is left makes a "gtx
    // 1060" LOW, while a "gtx 1050 ti" goes on to MEDIUM.
    const bool old = has("gtx 9") || (has("gtx 10") && !has("ti"));
    const bool none = drawn_by_processor(graphics_adapter) || has("software");
    return in_processor || old || none ? QualityPreset::LOW : QualityPreset::MEDIUM;
}

void RenderConfig::put(QualityPreset preset, ViewSettings& view) {
    // view.plain must be set before this call, since it chooses the table.
    const Look& look = (view.plain ? PLAIN_LOOKS : LOOKS)[int(preset)];
    // With the fallback on, the preset's own resolution is ignored and samples() gives 1.
    view.resolution = ripiego_adreno() ? 1 : look.resolution;
    view.samples = samples(look.samples);
    view.smooth_edges = look.smooth_edges;
    view.sharpness = look.sharpness;
    view.corner_samples = look.corner_samples;
    view.glow = !view.plain && !look.simple;
    view.simple = look.simple;
    view.coarse = look.coarse;
    view.shadow_pixels = look.shadow_pixels;
    view.shadow_reach = look.shadow_reach;
    view.undergrowth = look.undergrowth;
}

void RenderConfig::entered() {
    // Must come before set_fps_cap, which overwrites the platform's value; this is what a cap of 0
    // later returns to.
    _usual_cap = platform.most_frames_per_second;
    const Settings file(FILE_NAME);
    // Also writes the preset back, so a detected one is found in the file next time.
    apply_preset(kept_preset(file));
    // A missing or zero cap leaves the platform's own limit untouched, and a missing V-Sync mode
    // likewise leaves the window's.
    if (const int cap = file.get(GRAPHICS, "fps_cap", 0); cap > 0) set_fps_cap(cap);
    if (const int mode = file.get(GRAPHICS, "vsync_mode", -1); mode >= 0) set_vsync_mode(mode);
    const auto kept = [&file](std::string_view key) { return file.value(ACCESSIBILITY, key); };
    if (const auto enabled = kept("motion_sickness").truth()) set_motion_sickness_mode(*enabled);
    if (const auto scale = kept("ui_scale").number()) set_ui_scale(float(*scale));
    if (const auto gamma = kept("gamma").number()) set_gamma(float(*gamma));
}

void RenderConfig::apply_preset(QualityPreset preset) {
    apply_until_the_end(preset);
    keep(GRAPHICS, "preset", int(preset));
}

void RenderConfig::apply_until_the_end(QualityPreset preset) {
    _preset = preset;
    // Settings go in before the signal, so listeners already see the new ones. This also discards
    // any resolution that the frame rate had led to.
    put(preset, main_view);
    preset_changed.emit();
}

// ---- The screen ----

void RenderConfig::set_fps_cap(int cap) {
    _fps_cap = std::max(cap, 0);
    platform.most_frames_per_second = _fps_cap > 0 ? _fps_cap : _usual_cap;
    keep(GRAPHICS, "fps_cap", _fps_cap);
    log_line("[RenderConfig] FPS cap: %s", _fps_cap == 0 ? "unlimited" : std::to_string(_fps_cap));
}

void RenderConfig::set_vsync_mode(int mode) {
    constexpr const char* NAMES[] = {"DISABLED", "ENABLED", "ADAPTIVE", "MAILBOX"};
    // Refused before anything is changed or kept.
    if (mode < 0 || mode >= int(std::size(NAMES))) return log_warning("[RenderConfig] VSync mode invalid: %d", mode);
    window_wishes.waits_for_screen = mode != 0;
    // Mode 3 sets the same wishes as 1, so get_vsync_mode answers 1 although the file keeps 3.
    window_wishes.shows_late_ones_at_once = mode == 2;
    keep(GRAPHICS, "vsync_mode", mode);
    log_line("[RenderConfig] V-Sync mode: %s", NAMES[mode]);
}

int RenderConfig::get_vsync_mode() const {
    return !window_wishes.waits_for_screen ? 0 : window_wishes.shows_late_ones_at_once ? 2 : 1;
}

void RenderConfig::set_ui_scale(float scale) {
    window_wishes.interface_scale = std::clamp(scale, 0.5f, 2.0f);
    // Keeps the clamped value, not the one asked for: a scale of 3 is stored as 2.
    keep(ACCESSIBILITY, "ui_scale", get_ui_scale());
    log_line("[RenderConfig] UI scale: %.2f", get_ui_scale());
}

float RenderConfig::get_ui_scale() const { return window_wishes.interface_scale; }

void RenderConfig::set_gamma(float value) {
    main_view.gamma = std::clamp(value, 0.5f, 2.0f);
    keep(ACCESSIBILITY, "gamma", get_gamma());
}

float RenderConfig::get_gamma() const { return main_view.gamma; }

void RenderConfig::set_motion_sickness_mode(bool enabled) {
    comfort().camera_rests = enabled;
    keep(ACCESSIBILITY, "motion_sickness", enabled);
    log_line("[RenderConfig] Motion sickness safe mode: %s", enabled ? "ON" : "OFF");
}

bool RenderConfig::is_motion_sickness_mode() { return comfort().camera_rests; }

// ---- The resolution follows the frame rate ----

void RenderConfig::set_dynamic_resolution(bool enabled) { _follows_rate = enabled && !ripiego_adreno(); }

bool RenderConfig::rate_tells() const { return world_is_shown() && platform.window_in_front; }

double RenderConfig::highest_rate() const {
    // Without a limit 1000 stands in, so the comparisons in follow_rate need no special case. With
    // a limit of 144 on a 60 Hz screen that is waited for, the result is 60; without waiting it is
    // 144.
    const double limit = platform.most_frames_per_second > 0 ? platform.most_frames_per_second : 1000;
    return window_wishes.waits_for_screen && screen_rate > 0 ? std::min(limit, screen_rate) : limit;
}

void RenderConfig::update(double delta) {
    constexpr double CHECK_EVERY = 2;
    if (!_follows_rate) return;
    // Starts again whenever the world is hidden or the window is behind, so a check needs two
    // seconds of play without a break.
    if (!rate_tells()) _since_check = 0;
    else if ((_since_check += delta) >= CHECK_EVERY) follow_rate();
}

// A screen that shows 60 pictures a second, or the player's own limit, keeps the rate from ever being high. Reaching
// that limit is as good, though it doesn't tell how much more is possible: so the next try waits for a while.
void RenderConfig::follow_rate() {
    constexpr double LOW = 50, HIGH = 70, REST = 30;
    constexpr float STEP = 0.05f, MOST = 1;
    // Without a card the rate is always low, and still he shall see which preset he has chosen.
    const float chosen = PLAIN_LOOKS[int(_preset)].resolution;
    // Without a card the floor is four fifths of the chosen preset, but never below that of LOW:
    // 0.8 for ULTRA, 0.68 for HIGH, and 0.5 for LOW, where 0.4 would come out.
    const float least = main_view.plain ? std::max(PLAIN_LOOKS[0].resolution, 0.8f * chosen) : 0.65f;
    _since_check = 0;
    const double rate = platform.frames_per_second, scale = main_view.resolution, limit = highest_rate();
    // At a limit of 60, a rate of 57 is enough. The wait after each lowering keeps the resolution
    // from swinging up and down every two seconds.
    const bool at_limit = rate >= 0.95 * limit && now() - _lowered_at >= REST;
    // A low limit must not look like a slow machine: with a cap of 30 the threshold is 27 instead
    // of 50.
    if (rate < std::min(LOW, 0.9 * limit)) {
        _lowered_at = now();
        set_resolution(std::max(float(scale) - STEP, least));
        log_line("[DynRes] FPS %.0f < target, scale=%.2f", rate, main_view.resolution);
    } else if (scale < MOST && (rate > HIGH || at_limit)) {
        // Rises up to full resolution, even when the preset itself began lower.
        set_resolution(std::min(float(scale) + STEP, MOST));
        log_line("[DynRes] FPS %.0f > target, scale=%.2f", rate, main_view.resolution);
    }
}

// Whole hundredths keep repeated steps of 0.05 from gathering float errors.
void RenderConfig::set_resolution(float scale) { main_view.resolution = std::round(scale * 100) / 100; }

// ---- Profiles ----

bool RenderConfig::export_profile(const std::string& path) const {
    // import_profile doesn't read version, generator, timestamp, gpu_name or renderer; they only
    // describe where the profile came from.
    const Json profile = {
        {"version", 1},
        {"generator", "RenderConfig.export_profile"},
        {"timestamp", platform.unix_time()},
        {"preset", int(_preset)},
        {"preset_name", name_of(_preset)},
        {"fps_cap", _fps_cap},
        {"vsync_mode", get_vsync_mode()},
        {"gamma", get_gamma()},
        {"motion_sickness", is_motion_sickness_mode()},
        {"ui_scale", get_ui_scale()},
        {"gpu_name", platform.graphics_adapter},
        {"renderer", main_view.plain ? "plain" : "full"},
    };
    const bool written = user_data.write(path, profile.to_text({.indent = 2, .sorted = true}));
    if (written) log_line("[A172] Profile exported: %s", user_data.absolute(path));
    else log_error("[A172] export_profile: cannot open %s", user_data.absolute(path));
    return written;
}

bool RenderConfig::import_profile(const std::string& path) {
    if (!user_data.exists(path)) {
        log_error("[A172] import_profile: file non trovato %s", user_data.absolute(path));
        return false;
    }
    const Json profile = parse_json(user_data.read_text(path)).value;
    if (!profile.is_object()) {
        log_error("[A172] import_profile: JSON parse error");
        return false;
    }
    // A profile without a preset applies MEDIUM, and one out of range leaves the current preset.
    // The other values are left alone when they are missing or of the wrong type.
    const int preset = profile.get("preset", int(QualityPreset::MEDIUM));
    if (preset >= 0 && preset <= 3) apply_preset(QualityPreset(preset));
    if (const auto cap = profile["fps_cap"].whole()) set_fps_cap(int(std::clamp<i64>(*cap, 0, 1000)));
    // Clamped before narrowing to int, but one step wider than the valid modes on either side: a 7
    // becomes 4, which set_vsync_mode refuses, rather than turning into mode 3.
    if (const auto mode = profile["vsync_mode"].whole()) set_vsync_mode(int(std::clamp<i64>(*mode, -1, 4)));
    if (const auto gamma = profile["gamma"].number()) set_gamma(float(*gamma));
    if (const auto enabled = profile["motion_sickness"].truth()) set_motion_sickness_mode(*enabled);
    if (const auto scale = profile["ui_scale"].number()) set_ui_scale(float(*scale));
    log_line("[A172] Profile imported: preset=%s", profile.get("preset_name", "?"));
    return true;
}

// ---- Adapters that draw wrongly ----

bool RenderConfig::ripiego_adreno() {
    Notes& notes = tree().root().notes;
    // Settled once for the run, so the line in the log appears once and the views agree with each
    // other.
    if (const Fallback* known = notes.get<Fallback>()) return known->on;
    const bool concerned = lower_case(platform.graphics_adapter).find("adreno") != std::string::npos;
    // The argument that switches it off wins over both the one that forces it and the adapter's
    // name.
    const bool on = !platform.has_argument("--senza-ripiego-adreno") &&
                    (platform.has_argument("--ripiego-adreno") || concerned);
    notes.set(Fallback{on});
    constexpr auto TOLD = "[RenderConfig] ripiego Adreno: MSAA spento, risoluzione 3D fissa (GPU %s, %s)";
    if (on) log_line(TOLD, platform.graphics_adapter, platform.graphics_driver);
    return on;
}

Json RenderConfig::stato_render(const ViewSettings* view) {
    Json state = {{"ripiego_adreno", ripiego_adreno()}};
    if (!view) return state;
    // For a power of two this is its exponent: 4 samples have a bit width of 3 and give 2, and 1
    // sample gives 0.
    state.set("msaa_3d", std::bit_width(unsigned(view->used_samples())) - 1);  // how often that doubles
    // Rounded as a double, since a float of 0.65 would otherwise show its stray digits in the
    // text.
    state.set("scala_3d", std::round(double(view->resolution) * 100) / 100);
    return state;
}
