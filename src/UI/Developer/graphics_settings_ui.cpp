/*
 * A panel for the graphics settings, opened and closed with F8 when the game runs with --dev-keys.
 * Its controls keep no settings of their own: a change goes straight to RenderConfig or to the
 * shared quality, and refresh reads the state back from there. Export and import are left to
 * RenderConfig, and their outcome appears as a short toast at the foot of the panel.
 */
#include "src/UI/Developer/graphics_settings_ui.h"

#include "engine/core/log.h"
#include "engine/platform/platform.h"
#include "engine/render/quality.h"
#include "engine/scene/view3d.h"
#include "src/World/render_config.h"

namespace {

constexpr int BELOW_PROFILER = 90;

std::unique_ptr<Button> check(std::string caption, Signal<void(bool on)> toggled) {
    return button{
        .text = std::move(caption),
        .align = Align::left,
        .style = theme.check_box,
        .toggled = std::move(toggled)}();
}

// The id is the place in the list, counted before the entry is added: 0, 1, 2 and so on. It is
// later cast to QualityPreset, so PRESET_NAMES must keep the order of that enum.
std::vector<MenuEntry> presets() {
    std::vector<MenuEntry> all;
    for (const char* name : PRESET_NAMES) all.push_back({.text = name, .id = int(all.size())});
    return all;
}

}  // namespace

GraphicsSettingsUI::GraphicsSettingsUI(RenderConfig& render_config)
    : Layer(BELOW_PROFILER, "GraphicsSettingsUI"), _render(render_config) {
    const auto line = [] { return separator{}; };
    const auto choose = [this](int preset) { _render.apply_preset(QualityPreset(preset)); };
    const BoxStyle dark = {.fill = {0.05f, 0.05f, 0.08f, 0.9f}, .padding = {14, 12}};
    add(_panel = panel{.place = centred, .visible = false, .style = dark}(column{.gap = 8}(
            label{.text = "GRAPHICS SETTINGS [F8]", .font_size = 16, .align = Align::centre},
            line(),
            label{.text = "Quality preset:"},
            _preset = drop_down{.entries = presets(), .changed = {this, choose}},
            line(),
            _corners = check("SSAO (Ambient Occlusion)", {this, [](bool on) { quality.corner_shadows = on; }}),
            _dynamic = check("Dynamic Resolution", {this, [this](bool on) { _render.set_dynamic_resolution(on); }}),
            line(),
            label{.text = "Profile:"},
            row{.gap = 8}(
                button{.share = 1, .text = "Export JSON", .pressed = {this, &GraphicsSettingsUI::export_json}},
                button{.share = 1, .text = "Import JSON", .pressed = {this, &GraphicsSettingsUI::import_json}}
            ),
            label{.text = "Premi F8 per chiudere", .font_size = 11, .align = Align::centre},
            _toasts = column{.gap = 2}
        )));
    // Keeps the controls right when the preset changes by some way other than this panel.
    _render.preset_changed.connect(this, &GraphicsSettingsUI::refresh);
}

bool GraphicsSettingsUI::raw_key(const KeyEvent& event) {
    if (event.key != Key::f8 || !event.pressed || event.repeated || !platform.has_argument("--dev-keys")) return false;
    _panel->visible = !_panel->visible;
    // Needed at opening because F5 in the profiler flips corner_shadows without telling this
    // panel.
    refresh();
    return false;  // others may use it too
}

void GraphicsSettingsUI::refresh() {
    _preset->chosen = int(_render.get_current_preset());
    _corners->down = quality.corner_shadows;
    // Without corner samples the check box would have no effect, so it is hidden.
    _corners->visible = main_view.corner_samples > 0;
    _dynamic->down = _render.has_dynamic_resolution();
}

void GraphicsSettingsUI::export_json() {
    const bool written = _render.export_profile();
    if (written) log_line("[A182] Profile exported to %s", RenderConfig::PROFILE);
    toast(written ? "Profile esportato" : "Export fallito");
}

void GraphicsSettingsUI::import_json() {
    const bool read = _render.import_profile();
    toast(read ? "Profile importato" : "Import fallito (file mancante?)");
}

// Each toast has its own label and its own wait, so several can stand below one another. It stays
// for 2 s, fades for half a second and then frees its label. The text is taken by value because
// the caller's string may be gone before the coroutine ends.
Task GraphicsSettingsUI::toast(std::string text) {
    const Ref<Label> shown = _toasts->add(
        label{.text = std::move(text), .font_size = 12, .color = {0.5f, 1, 0.5f}, .align = Align::centre, .outline = 2}
    );
    co_await seconds(2);
    co_await slide(1, 0, 0.5, [shown](double part) { shown->tint = Color(1, 1, 1, float(part)); });
    shown->free();
}
