/*
 * Builds the settings window out of four tab trees and carries each change to where it works. The
 * lines made by toggle, amount and list read the stored value and apply it while the tree is being
 * built; a later change by the player is applied again and then goes through keep, which writes
 * the file and emits settings_changed. The buttons for camera, PK and environment work the other
 * way round: a press only asks, and OneOf::mark shows the answer. The tab functions run inside the
 * constructor and read _settings, so that has to be open before them.
 */
#include "src/UI/Settings/settings_ui.h"

#include <algorithm>

#include "engine/platform/platform.h"
#include "engine/platform/window.h"
#include "engine/render/quality.h"
#include "engine/scene/camera.h"
#include "engine/scene/view3d.h"
#include "src/Chat/locale_client.h"
#include "src/Player/regole_pvp.h"
#include "src/Services/audio_manager.h"
#include "src/Services/locale.h"
#include "src/Services/touch_ui.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Player/camera3d_controller.h"

using namespace Kalvo2Ui;
using LocaleClient::interfaccia;
using LocaleClient::testo;

namespace {

constexpr const char* FILE_NAME = "settings.cfg";

constexpr Vec2 RESOLUTIONS[] = {{960, 540}, {1280, 720}, {1920, 1080}};
// One past the last index of the table, here 3. It doubles as the place of the extra entry that
// show_resolution adds for a size not in the table.
constexpr int PRESENT = std::size(RESOLUTIONS);  // another one, which the window has

std::unique_ptr<Row> line(const std::string& caption, std::unique_ptr<Control> set_by) {
    return row{.gap = 16}(label{.share = 1, .text = caption}, std::move(set_by));
}

// The first four are named in another way than the rest.
ButtonStyle sky_looks(int option) {
    // Option 3 gives sky3_d.png, sky3_.png and sky3_o.png; option 7 gives sky7d.png, sky7.png and
    // sky7o.png.
    const std::string name = fill_text("Assets/Textures/UI/game/gameoption/sky%d", option);
    const std::string ending = option <= 4 ? "_" : "";
    return picture_looks(name + ending + "d.png", name + ".png", name + ending + "o.png");
}
ButtonStyle weather_looks() {
    // The weather buttons share these three pictures, so only the caption beside each tells them
    // apart.
    const auto look = [](int state) { return fill_text("Assets/Textures/UI/game/gameoption/check_%d.png", state); };
    return picture_looks(look(0), look(1), look(2));
}

// The id is the name's position: the size is read before the entry goes in, so the first gets 0.
// Callers use that number as an index or cast it to an enum, so the order of the names matters.
std::vector<MenuEntry> entries(const std::vector<std::string>& names) {
    std::vector<MenuEntry> all;
    for (const std::string& name : names) all.push_back({.text = name, .id = int(all.size())});
    return all;
}

// Does nothing while no camera is active or the active one has no Camera3DController above it. The
// choice doesn't pass through keep, so it isn't written to settings.cfg here.
void set_camera_distance(int option) {
    const Camera* eye = active_camera();
    if (auto* controller = eye ? eye->ancestor<Camera3DController>() : nullptr)
        controller->imposta_distanza_max(option);
}

}  // namespace

SettingsUI::SettingsUI()
    : DraggableWindow({.name = "SettingsUI", .place = centred, .visible = false}), _settings(FILE_NAME) {
    add(board{.title = interfaccia("GAMEOPTION_TITLE"), .close = {this, &SettingsUI::hide_window}}(column{.gap = 8}(
        _tabs =
            tabs{
                .titles =
                    {interfaccia("GAMEOPTION_TAB_GRAPHIC"),
                     interfaccia("GAMEOPTION_TAB_SOUND"),
                     interfaccia("GAMEOPTION_TAB_GAME"),
                     interfaccia("OPTION_ENVIRONMENT")},
                .gap = 14,
            }(picture(), sound(), game(), sky()),
        _trouble = std::make_unique<FileTrouble>()
    )));
    // Has to come after the tree: game() fills _camera with its buttons, and mark ignores a value
    // that has no button yet.
    _camera.mark(Camera3DController::indice_distanza_max());
    _trouble->show_that_of(_settings);
}

void SettingsUI::show_window() {
    // Asked at each opening and not in the constructor, because whoever listens to
    // layout_edit_wanted can only connect once the window exists. With nobody listening the button
    // would lead nowhere.
    _layout_row->visible = is_touch_ui() && layout_edit_wanted.is_heard();
    show_resolution();
    DraggableWindow::show_window();
}

// ---- The tabs ----

std::unique_ptr<Column> SettingsUI::picture() {
    // The position is cast to Quality::Shadows and is also what the file keeps, so reordering
    // these names would change the meaning of stored choices. The usual one, 2, is the high
    // quality.
    const std::vector<std::string> shadows = {
        testo("GFX_OFF"),
        interfaccia("OPTION_QUALITY_LOW"),
        interfaccia("OPTION_QUALITY_HIGH")};
    // Building these lines already sets window_wishes and quality from the file. The preset is the
    // exception: it is neither read nor kept here, but only sent out through preset_wanted. The
    // draw distance is a percentage, so 50 to 200 becomes a sight of 0.5 to 2.
    return column{.gap = 8}(
        line(testo("GFX_CURRENT_RES"), _resolution = drop_down{.changed = {this, &SettingsUI::resize_window}}),
        toggle(
            {"grafica", "fullscreen"},
            translated("SET_FULLSCREEN"),
            false,
            [](bool on) { window_wishes.fullscreen = on; }
        ),
        line(
            translated("GFX_PRESET"),
            _preset =
                drop_down{
                    .entries = entries({
                        translated("GFX_PRESET_LOW"),
                        translated("GFX_PRESET_MEDIUM"),
                        translated("GFX_PRESET_HIGH"),
                        translated("GFX_PRESET_ULTRA"),
                    }),
                    .changed = {this, [this](int preset) { preset_wanted.emit(preset); }},
                }
        ),
        toggle(
            {"grafica", "vsync"},
            "VSync",
            window_wishes.waits_for_screen,
            [](bool on) { window_wishes.waits_for_screen = on; }
        ),
        list(
            {"grafica", "shadow_quality"},
            interfaccia("OPTION_SHADOW_QUALITY"),
            shadows,
            2,
            [](int chosen) { quality.shadows = Quality::Shadows(chosen); }
        ),
        _corners = toggle({"grafica", "ssao"}, "SSAO", true, [](bool on) { quality.corner_shadows = on; }),
        _glow = toggle({"grafica", "glow"}, translated("SET_GLOW"), true, [](bool on) { quality.glow = on; }),
        amount(
            {"grafica", "draw_distance"},
            interfaccia("OPTION_OBJECT_DISTANCE"),
            {.least = 50, .most = 200, .step = 10, .value = 100},
            [](float percent) { quality.sight = percent / 100; }
        )
    );
}

// The list is made anew each time, since the window may have changed its size meanwhile. At
// 1280x720 there are three entries and index 1 is chosen; at 1600x900 a fourth entry is added, and
// find returns the end of the table, which gives index 3, just that entry.
void SettingsUI::show_resolution() {
    std::vector<std::string> names;
    for (const Vec2& size : RESOLUTIONS) names.push_back(fill_text("%dx%d", size.x, size.y));
    const Vec2 present = platform.window_size;
    const auto known = std::ranges::find(RESOLUTIONS, present);
    if (known == std::end(RESOLUTIONS)) names.push_back(fill_text("%dx%d", present.x, present.y));
    _resolution->entries = entries(names);
    _resolution->chosen = int(known - std::begin(RESOLUTIONS));
}

// The window keeps the size that the desktop gave it until the player wants another one.
void SettingsUI::resize_window(int chosen) {
    // That entry names the size the window has already. It is also no index of RESOLUTIONS, so
    // going on would read past the end.
    if (chosen == PRESENT) return;
    const Vec2 size = RESOLUTIONS[chosen];
    platform.resize_window(size);
    // The file gets the index, the listeners get the size itself: for the second entry 1 is stored
    // and 1280 by 720 is told.
    keep({"grafica", "resolution"}, chosen, size);
}

std::unique_ptr<Column> SettingsUI::sound() {
    return column{.gap = 8}(
        amount(
            {"audio", "music_volume"},
            interfaccia("OPTION_MUSIC"),
            {.value = 100},
            [](float percent) {
                // The slider counts in percent, the manager in fractions: 75 becomes 0.75. With no
                // AudioManager the value is still kept, but not applied.
                if (auto* audio = service<AudioManager>()) audio->imposta_opzione_musica(percent / 100);
            }
        ),
        amount(
            {"audio", "sound_volume"},
            interfaccia("OPTION_SOUND"),
            {.value = 100},
            [](float percent) {
                if (auto* audio = service<AudioManager>()) audio->imposta_opzione_suoni(percent / 100);
            }
        )
    );
}

std::unique_ptr<Column> SettingsUI::game() {
    // After a press the mark goes to what the controller reports, not to the option pressed, so a
    // choice that reached no camera isn't shown as taken.
    const auto camera = [this](int option, const char* caption) {
        return one_of(_camera, option, {.text = interfaccia(caption), .style = theme.tab}, [this](int chosen) {
            set_camera_distance(chosen);
            _camera.mark(Camera3DController::indice_distanza_max());
        });
    };
    // Nothing is marked here. The pressed look moves only when aggiorna_pk brings the mode that
    // holds.
    const auto pk = [this](int mode, const char* caption) {
        return one_of(_pk, mode, {.share = 1, .text = interfaccia(caption), .style = theme.tab}, [this](int wanted) {
            pk_wanted.emit(wanted);
        });
    };
    // RegoleNomi takes both name options in one call, so each of the two toggles hands back the
    // other's present value. Neither overwrites the other, whichever is applied first.
    return column{.gap = 8}(
        line(
            interfaccia("OPTION_CAMERA_DISTANCE"),
            row{}(camera(0, "OPTION_CAMERA_DISTANCE_SHORT"), camera(1, "OPTION_CAMERA_DISTANCE_LONG"))
        ),
        toggle(
            {"gioco", "show_names"},
            interfaccia("OPTION_ALWAYS_SHOW_NAME"),
            true,
            [](bool on) { RegoleNomi::imposta_opzioni(on, RegoleNomi::opzioni().nomi_npc); }
        ),
        toggle(
            {"gioco", "npc_names"},
            interfaccia("GRAPHICONOFF_NPC_NAME_STATUS"),
            true,
            [](bool on) { RegoleNomi::imposta_opzioni(RegoleNomi::opzioni().mostra_sempre, on); }
        ),
        toggle({"gioco", "show_hp_bars"}, translated("SET_SHOW_HP_BARS"), true, RegoleNomi::mostra_barre_hp),
        // The numbers read the file themselves.
        toggle({"gioco", "show_damage_numbers"}, translated("SET_SHOW_DAMAGE"), true, [](bool) {}),
        label{.text = interfaccia("OPTION_PVPMODE"), .color = GOLD},
        row{}(
            pk(RegolePvp::PK_PEACE, "OPTION_PVPMODE_PEACE"),
            pk(RegolePvp::PK_REVENGE, "OPTION_PVPMODE_REVENGE"),
            pk(RegolePvp::PK_FREE, "OPTION_PVPMODE_FREE"),
            pk(RegolePvp::PK_GUILD, "OPTION_PVPMODE_GUILD")
        ),
        _layout_row = line(
            translated("MOB_UI_LAYOUT"),
            button{
                .name = "ModificaInterfaccia",
                .text = translated("MOB_UI_EDIT"),
                .pressed = {this, &SettingsUI::edit_layout},
            }()
        )
    );
}

void SettingsUI::edit_layout() {
    // Hidden before the signal goes out, so that listeners find the window already closed.
    hide_window();
    layout_edit_wanted.emit();
}

std::unique_ptr<Column> SettingsUI::sky() {
    // Skies and weather share one numbering and one group: 1 to 12 are skies, 13 to 16 weather.
    // The third weather, RAIN, has i = 2 and so is 12 + 1 + 2 = 15. Marking it releases whichever
    // sky was marked.
    constexpr int SKIES = 12;
    const auto choose = [this](int option) { environment_wanted.emit(option); };
    const auto of_sky = [=, this](int i) { return one_of(_environment, i + 1, {.style = sky_looks(i + 1)}, choose); };
    const auto of_weather = [=, this](int i) {
        constexpr const char* CAPTIONS[] = {"CLEAN", "LIGHT_RAIN", "RAIN", "STORM"};
        return row{.gap = 6}(
            one_of(_environment, SKIES + 1 + i, {.place = centred, .style = weather_looks()}, choose),
            small_text(interfaccia(std::string("OPTION_WEATHER_") + CAPTIONS[i]))
        );
    };
    return column{.gap = 8}(
        heading(interfaccia("OPTION_ENVIRONMENT")),
        grid{.place = centred, .columns = 4, .gap = 6}(each(SKIES, of_sky)),
        heading(interfaccia("OPTION_WEATHER")),
        row{.gap = 14}(each(4, of_weather))
    );
}

// ---- The lines ----

std::unique_ptr<Row> SettingsUI::toggle(
    Kept kept, const std::string& caption, bool usual, const std::function<void(bool on)>& apply
) {
    const bool on = _settings.get(kept.section, kept.key, usual);
    // `apply` is a reference to something that may be gone once the tree is built; capturing by
    // value copies the function itself, so the button can call it later. The same holds in amount
    // and list.
    const auto change = [=, this](bool wanted) {
        apply(wanted);
        keep(kept, wanted);
    };
    // The stored value is applied but not kept again: opening the window writes nothing and emits
    // no settings_changed.
    apply(on);
    return line(caption, button{.style = theme.toggle_switch, .down = on, .toggled = {this, change}}());
}

std::unique_ptr<Row> SettingsUI::amount(
    Kept kept, const std::string& caption, slider range, const std::function<void(float value)>& apply
) {
    // A stored number outside the slider's range is pulled to its nearer end: 500 for the draw
    // distance counts as 200. The file keeps its own number until the slider is moved.
    range.value = std::clamp(_settings.get(kept.section, kept.key, float(range.value)), *range.least, *range.most);
    apply(range.value);
    // Cuts the fraction off instead of rounding: 99.9 is shown as 99, while `apply` and the file
    // get the full value.
    const auto digits = [](float value) { return std::to_string(int(value)); };
    auto number = label{.min_size = {32, 0}, .text = digits(range.value), .align = Align::right}();
    range.min_size = {150, 0};
    // The Ref is taken while `number` still owns the label. Below, the label moves into the row,
    // but it stays the same object, so the handler still finds it.
    range.changed.connect(this, [=, this, shown = Ref<Label>(*number)](float value) {
        shown->text = digits(value);
        apply(value);
        keep(kept, value);
    });
    return line(caption, row{.gap = 8}(std::move(range)(), std::move(number)));
}

std::unique_ptr<Row> SettingsUI::list(
    Kept kept, const std::string& caption, const std::vector<std::string>& names, int usual,
    const std::function<void(int chosen)>& apply
) {
    const int chosen = stored_choice(kept, names.size(), usual);
    const auto change = [=, this](int wanted) {
        apply(wanted);
        keep(kept, wanted);
    };
    apply(chosen);
    return line(caption, drop_down{.entries = entries(names), .chosen = chosen, .changed = {this, change}}());
}

// With three names a stored 2 is taken, while 3 or -1 falls back to `usual`. That one isn't
// checked, so the caller has to give a position within the list.
int SettingsUI::stored_choice(Kept kept, size_t count, int usual) const {
    const int stored = _settings.get(kept.section, kept.key, usual);
    return stored >= 0 && size_t(stored) < count ? stored : usual;
}

std::unique_ptr<Button> SettingsUI::one_of(
    OneOf& all, int value, button looks, const std::function<void(int value)>& choose
) {
    looks.pressed.connect(this, [=] { choose(value); });
    auto made = std::move(looks)();
    // The tree will own the button; the group only refers to it. Values must differ within a
    // group, for a second button of the same value would take the first one's place and leave it
    // unmarked.
    all.buttons[value] = *made;
    return made;
}

void SettingsUI::OneOf::mark(int value) {
    // An unknown value leaves the marks as they are instead of releasing all the buttons.
    if (!buttons.contains(value)) return;
    for (const auto& [its, one] : buttons) one->down = its == value;
}

void SettingsUI::aggiorna_pk(int modo) { _pk.mark(modo); }
void SettingsUI::aggiorna_ambiente(int option) { _environment.mark(option); }
// Reads main_view, so the preset has to be in force there before this is called. Hiding a line
// doesn't touch its stored choice.
void SettingsUI::show_preset(int preset) {
    _preset->chosen = preset;
    // The lower ones have none that he could do without.
    _corners->visible = main_view.corner_samples > 0;
    _glow->visible = main_view.glow;
}

// ---- What is kept ----

Json SettingsUI::get_setting(std::string_view section, std::string_view key, const Json& otherwise) const {
    // Only what was once changed is stored, since building the lines doesn't write their usual
    // values. The caller therefore passes the usual value as `otherwise`, or gets null.
    const Json stored = _settings.value(section, key);
    return stored.is_null() ? otherwise : stored;
}

// A slider passes a hundred values on its way: each is safe from a crash of the client, and the disk waits for the
// last.
void SettingsUI::keep(Kept kept, const Json& value, const Json& told) {
    constexpr double PAUSE = 0.5;
    _settings.set(kept.section, kept.key, value);
    _settings.save_unsynced();
    _trouble->show_that_of(_settings);
    // Each change starts the wait afresh: changes at 0, 0.2 and 0.4 seconds lead to one full save
    // at 0.9. Either way of saving may fail, so the trouble line is brought up to date after both.
    _settling.stop();
    _settling = after(PAUSE, [this] {
        _settings.save();
        _trouble->show_that_of(_settings);
    });
    // Comes last, so that a listener who asks get_setting or reads the file finds the new value
    // there.
    settings_changed.emit(kept.section, kept.key, told);
}
