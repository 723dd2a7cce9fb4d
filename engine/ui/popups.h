// What opens above everything else, and closes when the player presses beside it or Escape.
//
//     PopupMenu& menu = add<PopupMenu>("InventoryContextMenu");
//     menu.entries = {{.text = "Use", .id = 0}, {.text = "Look at"}, {.separator = true}, {.text = "Drop", .id = 2}};
//     menu.pressed.connect(this, &InventoryUI::_on_menu);
//     menu.open(tree().input.pointer_position());
#pragma once

#include "engine/core/signal.h"
#include "engine/ui/buttons.h"
#include "engine/ui/control.h"

struct MenuEntry {
    std::string text = "";
    int id = 0;
    bool disabled = false;
    bool separator = false;  // a line instead of a text
    friend bool operator==(const MenuEntry&, const MenuEntry&) = default;
};

class PopupMenu : public Layer, public RawInput, public EveryFrame {
public:
    explicit PopupMenu(std::string menu_name = "");

    std::vector<MenuEntry> entries;  // as they are when it opens
    float font_size = theme.font_size;
    float row_gap = 0;
    Signal<void(int id)> pressed;

    void open(Vec2 corner) { open_beside({corner, {}}); }
    void open_beside(Rect place);  // below it, or above where there is no room below
    void close() { visible = false; }

private:
    bool raw_key(const KeyEvent& event) override;
    void update(double delta) override;
    void choose(int id);

    Ref<Control> _list;
};

// One of several. What the code sets is silent.
//
//     _grade = drop_down{.entries = grades, .chosen = 5, .changed = {this, &GuildUI::cambia_grado, pid}}
struct drop_down {
    CONTROL_OPTIONS(DropDown, stop)
    Watched<std::vector<MenuEntry>> entries = {};
    Watched<int> chosen = 0;  // the id; none has it: nothing is chosen
    Visual<bool> disabled = false;
    Watched<float> font_size = theme.font_size;
    float list_font_size = font_size;
    Signal<void(int id)> changed = {};  // the player has picked one, perhaps the same again
};
class DropDown : public Live<drop_down> {
public:
    explicit DropDown(drop_down options = {});
    std::string text() const;  // of the chosen one
    void choose(int id);       // as if the player did
    void open();

private:
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
    bool pointer_input(const PointerEvent& event) override;
    bool key_input(const KeyEvent& event) override;
    bool takes_keys() const override { return !disabled; }

    PopupMenu& _menu = add<PopupMenu>();
    mutable Text _shaped;
};
