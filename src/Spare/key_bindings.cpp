/*
 * Maps action names to keys: a built-in table fills the map, then the saved file overrides it.
 * Lookups read only the map, while the table decides which actions are listed, reset and loaded.
 * Changes stay in memory until save() is called.
 */
#include "src/Spare/key_bindings.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/files/settings.h"
#include "engine/files/user_data.h"

namespace {

constexpr const char* CONFIG_PATH = "keybindings.cfg";
constexpr const char* SECTION = "keybindings";

struct Binding {
    std::string_view action;
    Key key;
};
// An action must stand here to be loaded from the file or reset. The order is also that of
// get_all_actions().
constexpr Binding DEFAULTS[] = {
    {"inventory", Key::i},    {"character", Key::c},    {"skills", Key::k},       {"minimap", Key::m},
    {"guild", Key::g},        {"party", Key::p},        {"quest", Key::j},        {"settings", Key::o},
    {"belt", Key::b},         {"menu", Key::escape},    {"chat", Key::enter},     {"quickslot_1", Key::f1},
    {"quickslot_2", Key::f2}, {"quickslot_3", Key::f3}, {"quickslot_4", Key::f4}, {"quickslot_5", Key::f5},
    {"quickslot_6", Key::f6}, {"quickslot_7", Key::f7}, {"quickslot_8", Key::f8}, {"target", Key::tab},
};

}  // namespace

KeyBindings::KeyBindings() : Node("KeyBindings") {
    // Must come before loading, which falls back on the key already in the map.
    reset_all();
    load_bindings();
}

Key KeyBindings::get_key(const std::string& action) const { return value_in(_keys, action, Key::none); }

std::string KeyBindings::get_key_name(const std::string& action) const {
    const Key key = get_key(action);
    return key == Key::none ? "Nessuno" : name_of(key);
}

std::vector<std::string> KeyBindings::get_all_actions() const {
    std::vector<std::string> actions;
    for (const Binding& binding : DEFAULTS) actions.emplace_back(binding.action);
    return actions;
}

bool KeyBindings::is_action_pressed(const KeyEvent& event, const std::string& action) const {
    // An unknown action yields Key::none. Without the test for it, an event that carries Key::none
    // would match every such action.
    return event.pressed && !event.repeated && event.key != Key::none && event.key == get_key(action);
}

// Other actions aren't searched for the same key; two that share one both answer to it.
void KeyBindings::set_key(const std::string& action, Key key) {
    _keys[action] = key;
    binding_changed.emit(action, key);
}

void KeyBindings::reset_key(const std::string& action) {
    const auto* known = std::ranges::find(DEFAULTS, action, &Binding::action);
    if (known != std::end(DEFAULTS)) set_key(action, known->key);
}

// Writes straight into the map, as load_bindings() does, so binding_changed isn't emitted.
// reset_key() goes through set_key() and does emit it.
void KeyBindings::reset_all() {
    for (const Binding& binding : DEFAULTS) _keys[std::string(binding.action)] = binding.key;
}

void KeyBindings::save() const {
    Settings settings(CONFIG_PATH);
    // Keys are stored as numbers, so renumbering Key would change what an existing file means.
    for (const auto& [action, key] : _keys) settings.set(SECTION, action, i64(key));
    if (!settings.save()) log_warning("KeyBindings: impossibile salvare %s", CONFIG_PATH);
}

void KeyBindings::load_bindings() {
    if (!user_data.exists(CONFIG_PATH)) return;
    const Settings settings(CONFIG_PATH);
    for (const Binding& binding : DEFAULTS) {
        Key& key = _keys[std::string(binding.action)];
        // The present key is the default: if the file names only "guild", the other actions keep
        // theirs.
        key = Key(settings.get(SECTION, binding.action, u32(key)));
    }
}
