// The keys that the player may change. What he has chosen is kept in keybinds.cfg, and comes into force when this is
// made: at the client's start.
//
//     gc.add<HotkeyBindingUI>();
//     gc.child<HotkeyBindingUI>()->set_panel_visible(true);
//
// Each line changes one of the input's named actions; hotkey_binding_ui.cpp lists them. Escape leaves the key as it is.
#pragma once

#include "engine/ui/controls.h"
#include "src/UI/Kit/escape_chain_window.h"
#include "src/UI/Settings/file_trouble.h"

class HotkeyBindingUI : public Layer, public RawInput, public EscapeChainWindow {
public:
    HotkeyBindingUI();

    void set_panel_visible(bool wanted);  // hidden, it waits for no key any more
    bool esc_premuto() override;

private:
    struct Binding {
        std::string action, kept_as;
        std::string searched;  // its caption in small letters
        Ref<Row> line = {};
        Ref<Label> key = {};
    };
    void build();  // in the language of the moment
    std::unique_ptr<Row> line(const std::string& caption, int number);
    void read_keys();
    void bind(Binding& binding, Key key);
    void wait_for_key(int number);  // of that line; -1: of none any more
    void show_keys();
    void search(const std::string& text);
    bool raw_key(const KeyEvent& event) override;

    std::vector<Binding> _bindings;
    int _pending = -1;        // the next key is for this line
    Key _chosen = Key::none;  // and is still down
    Ref<FileTrouble> _trouble;
};
