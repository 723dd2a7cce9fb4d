// What the player sets: picture, sound, game and sky, each on a tab. Every change works at once and is kept in
// settings.cfg, which nobody else writes; what he has kept comes into force when the window is made.
//
//     window(gc, gc.settings_ui).toggle_window();
//
// A setting is one line of its tab's tree: where it is kept, its caption, its usual value, and what it does.
#pragma once

#include <functional>
#include <map>

#include "engine/core/wait.h"
#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Settings/file_trouble.h"

class GameClient;

class SettingsUI : public DraggableWindow {
public:
    SettingsUI();
    void wire(GameClient& gc);

    Signal<void(const std::string& section, const std::string& key, const Json& value)> settings_changed;
    Json get_setting(std::string_view section, std::string_view key, const Json& otherwise = {}) const;

    // These are the server's and the world's: the window asks for them, and shows what it is told.
    Signal<void(int modo)> pk_wanted;
    Signal<void(int option)> environment_wanted;
    Signal<void(int preset)> preset_wanted;  // of the whole picture, see src/World/render_config.h
    Signal<> layout_edit_wanted;             // of the touch controls
    void aggiorna_pk(int modo);
    void aggiorna_ambiente(int option);
    void show_preset(int preset);

    void show_window() override;

private:
    struct Kept {
        const char* section;
        const char* key;
    };
    // Buttons of which the one that holds shows as pressed, whichever the player has pressed last.
    struct OneOf {
        std::map<int, Ref<Button>> buttons;
        void mark(int value);
    };

    std::unique_ptr<Column> picture();
    std::unique_ptr<Column> sound();
    std::unique_ptr<Column> game();
    std::unique_ptr<Column> sky();

    // `apply` also gets what was kept before, at once.
    std::unique_ptr<Row> toggle(
        Kept kept, const std::string& caption, bool usual, const std::function<void(bool on)>& apply
    );
    std::unique_ptr<Row> amount(
        Kept kept, const std::string& caption, slider range, const std::function<void(float value)>& apply
    );
    std::unique_ptr<Row> list(
        Kept kept, const std::string& caption, const std::vector<std::string>& names, int usual,
        const std::function<void(int chosen)>& apply
    );
    std::unique_ptr<Button> one_of(OneOf& all, int value, button looks, const std::function<void(int value)>& choose);
    int stored_choice(Kept kept, size_t count, int usual) const;

    void show_resolution();
    void resize_window(int chosen);
    void edit_layout();
    void keep(Kept kept, const Json& value) { keep(kept, value, value); }
    void keep(Kept kept, const Json& value, const Json& told);

    Settings _settings;
    Task _settling;  // until the disk has the last change too
    OneOf _camera, _pk, _environment;
    Ref<Tabs> _tabs;
    Ref<Row> _layout_row, _corners, _glow;
    Ref<DropDown> _resolution, _preset;
    Ref<FileTrouble> _trouble;
};
