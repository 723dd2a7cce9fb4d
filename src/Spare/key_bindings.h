// Keys by what they do, as the file keybindings.cfg keeps them. Nothing asks it: the game's own keys are the input's
// actions, and stand beside the windows that they open (window_ids.h).
//
//     if (bindings.is_action_pressed(event, "guild")) ...
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/input.h"
#include "engine/core/signal.h"

class KeyBindings : public Node {
public:
    KeyBindings();  // reads the file

    Signal<void(const std::string& action, Key key)> binding_changed;

    Key get_key(const std::string& action) const;  // Key::none for one that isn't known
    std::string get_key_name(const std::string& action) const;
    std::vector<std::string> get_all_actions() const;
    bool is_action_pressed(const KeyEvent& event, const std::string& action) const;  // not while it is only held

    void set_key(const std::string& action, Key key);  // save() keeps it
    void reset_key(const std::string& action);
    void reset_all();
    void save() const;
    void load_bindings();

private:
    std::map<std::string, Key> _keys;
};
