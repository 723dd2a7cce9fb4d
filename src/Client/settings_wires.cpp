// What the player's settings change in the game, and the keys that show them.
#include "src/Client/Entry/ambient_presets.h"
#include "src/Client/Entry/world_assembly.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Client/window_ids.h"
#include "src/UI/Settings/hotkey_binding_ui.h"
#include "src/UI/Settings/settings_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/World/Player/player.h"
#include "src/World/render_config.h"

// Each wish of the window goes to whoever owns the setting, and the window then shows what that
// owner holds, not what was clicked.
void SettingsUI::wire(GameClient& gc) {
    const auto show_pk = [this, &gc] {
        if (const Player* own = gc.player(); own && own->stato_pc.pk) aggiorna_pk(*own->stato_pc.pk);
    };
    pk_wanted.connect(this, [&gc, show_pk](int mode) {
        // The click may already have moved the choice on screen, so the mode that the character
        // still has is shown again until a new one comes. With no player, or no known mode,
        // nothing is touched.
        show_pk();
        gc.targets.cambia_pk(mode);  // the server decides, and Targeting shows it here
    });

    auto& render = *gc.child<RenderConfig>();
    const auto show_preset = [this, &render] { this->show_preset(int(render.get_current_preset())); };
    preset_wanted.connect(&render, [&render](int preset) { render.apply_preset(QualityPreset(preset)); });
    render.preset_changed.connect(this, show_preset);
    // The signal only tells of later changes, so the preset in force is shown once by hand.
    show_preset();

    layout_edit_wanted.connect(this, [&gc] {
        if (gc.mobile_controls) gc.mobile_controls->avvia_modifica_interfaccia();
    });

    AmbientPresets& air = gc.worlds.air;
    const auto show_air = [this, &air] { aggiorna_ambiente(air.ambiente_scelto); };
    environment_wanted.connect(this, [&air, show_air](int option) {
        air.scegli_ambiente(option);
        show_air();
    });
    // Nothing here listens for changes of these two from elsewhere, so both are read again
    // whenever the tab changes.
    _tabs->changed.connect(this, [show_air, show_pk](int) {
        show_air();
        show_pk();
    });
}

namespace {

const WindowId SETTINGS = {"settings", Key::o, &Windows::settings_ui};

// HotkeyBindingUI is a child of the game client and no field of Windows, so the id brings its own
// function.
const WindowId HOTKEYS = {
    "hotkeys",
    Key::h,
    [](GameClient& gc) {
        auto* keys = gc.child<HotkeyBindingUI>();
        keys->set_panel_visible(!keys->visible);
    },
    Key::shift};

}  // namespace
