// How good the picture is and what it may cost: four presets, a resolution that follows the frame rate, and what the
// player has set for his screen. All of it is kept in graphics.cfg, and a profile takes it to another machine.
//
//     auto& render = gc.add<RenderConfig>();  // comes with what was kept, or with what suits this machine
//     render.apply_preset(QualityPreset::HIGH);
//
// What the player allows besides, such as shadows at all, is in engine/render/quality.h.
#pragma once

#include <functional>
#include <string>

#include "engine/core/node.h"
#include "engine/core/signal.h"
#include "engine/files/json.h"

struct ViewSettings;

enum class QualityPreset { LOW, MEDIUM, HIGH, ULTRA };
inline constexpr const char* PRESET_NAMES[] = {"LOW", "MEDIUM", "HIGH", "ULTRA"};
inline const char* name_of(QualityPreset preset) { return PRESET_NAMES[int(preset)]; }

class RenderConfig : public Node, public EveryFrame {
public:
    RenderConfig() : Node("RenderConfig") {}

    // ---- Presets ----
    void apply_preset(QualityPreset preset);
    void apply_until_the_end(QualityPreset preset);  // of the game: the next one begins with the player's own choice
    QualityPreset get_current_preset() const { return _preset; }
    Signal<> preset_changed;

    static QualityPreset preset_for(const std::string& graphics_adapter);
    static void put(QualityPreset preset, ViewSettings& view);

    // ---- The screen ----
    void set_fps_cap(int cap);  // 0: none
    int get_fps_cap() const { return _fps_cap; }
    void set_vsync_mode(int mode);  // 0: never waits, 1: always, 2: unless it is late; 3 is for others, and here as 1
    int get_vsync_mode() const;
    void set_ui_scale(float scale);
    float get_ui_scale() const;
    void set_gamma(float value);
    float get_gamma() const;
    void set_motion_sickness_mode(bool enabled);  // the camera never shakes
    static bool is_motion_sickness_mode();

    // ---- The resolution follows the frame rate ----
    void set_dynamic_resolution(bool enabled);
    bool has_dynamic_resolution() const { return _follows_rate; }
    std::function<bool()> world_is_shown = [] { return true; };  // rather than a loading screen
    bool rate_tells() const;      // how quick the machine is: the player has the world before him
    double highest_rate() const;  // that the screen and the player's own limit allow

    // ---- Profiles, in the player's data ----
    static constexpr auto PROFILE = "render_profile.json";
    bool export_profile(const std::string& path = PROFILE) const;
    bool import_profile(const std::string& path = PROFILE);

    // ---- Adapters that draw wrongly with samples, or at another resolution ----
    static bool ripiego_adreno();
    static int samples(int wanted) { return ripiego_adreno() ? 1 : wanted; }
    static Json stato_render(const ViewSettings* view = nullptr);

private:
    void entered() override;
    void update(double delta) override;
    void follow_rate();
    void set_resolution(float scale);

    QualityPreset _preset = QualityPreset::MEDIUM;
    int _fps_cap = 0;
    double _usual_cap = 0;  // which this machine has without the player's
    bool _follows_rate = false;
    double _since_check = 0;
    double _lowered_at = -1000;
};
