/*
 * Lists the actions whose keys the player may change, and changes them. The tree's input.actions
 * holds the keys in force: read_keys puts the kept ones there, bind the new ones, and show_keys
 * reads them back for the labels. A button on a line sets _pending to its number through
 * wait_for_key, and raw_key takes the next press for it; -1 means that no line is waiting. build()
 * has to run before read_keys, which needs _bindings and _trouble.
 */
#include "src/UI/Settings/hotkey_binding_ui.h"

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Chat/locale_client.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr int LAYER = 92;
constexpr const char* FILE_NAME = "keybinds.cfg";
constexpr const char* SECTION = "keybinds";

struct Change {  // that the player may make
    const char* caption;
    // Captions come from two sources of text. They are looked up in build(), so each rebuilding
    // takes those of the present language.
    std::string (*text)(std::string_view caption);
    const char* action;
    // The name in the file, which is the action's own unless the table gives another: attack is
    // kept as "ui_accept".
    const char* kept_as = action;
};
const Change CHANGES[] = {
    {"HOTKEY_MOVE_UP", translated, "move_up"},
    {"HOTKEY_MOVE_DOWN", translated, "move_down"},
    {"HOTKEY_MOVE_LEFT", translated, "move_left"},
    {"HOTKEY_MOVE_RIGHT", translated, "move_right"},
    {"HOTKEY_ATTACK", translated, "attack", "ui_accept"},
    {"INVENTORY_TITLE", LocaleClient::interfaccia, "toggle_inventory"},
    {"CHARACTER_SKILL", LocaleClient::interfaccia, "toggle_skills"},
    {"HOTKEY_CHAT", translated, "toggle_chat"},
};

// Escape has to close windows whatever the player chooses.
bool cancels(Key key) { return KeyEvent{.key = key}.is("ui_cancel"); }

}  // namespace

HotkeyBindingUI::HotkeyBindingUI() : Layer(LAYER, "HotkeyBindingUI") {
    visible = false;
    build();
    read_keys();
    if (auto* locale = service<Locale>())
        locale->language_changed.connect(this, [this](const std::string&) { build(); });
}

void HotkeyBindingUI::build() {
    for (Node* old : children()) old->free();
    // A change of language builds everything anew, and the old entries refer to lines that have
    // just been freed.
    _bindings.clear();
    auto lines = column{}();
    for (const Change& change : CHANGES) {
        const std::string caption = change.text(change.caption);
        // The entry has to be there before line() is called, which fills in its label and row
        // through _bindings.back().
        _bindings.push_back({change.action, change.kept_as, in_small_letters(caption)});
        lines->add(line(caption, int(_bindings.size()) - 1));
    }
    const auto close = [this] { set_panel_visible(false); };
    add(board{.place = centred, .title = translated("HOTKEY_TITLE"), .close = {this, close}}(column{.gap = 8}(
        line_edit{.placeholder = translated("HOTKEY_SEARCH"), .changed = {this, &HotkeyBindingUI::search}},
        separator{},
        std::move(lines),
        separator{},
        _trouble = std::make_unique<FileTrouble>(),
        button{.place = centred, .text = LocaleClient::interfaccia("CLOSE"), .pressed = {this, close}}
    )));
    show_keys();
}

std::unique_ptr<Row> HotkeyBindingUI::line(const std::string& caption, int number) {
    // Good only within this call: the next push_back may move the entries. That is why the button
    // gets the number and not the entry.
    Binding& binding = _bindings.back();
    auto made = row{.gap = 12}(
        label{.min_size = {150, 0}, .share = 1, .text = caption},
        binding.key = label{.min_size = {150, 0}, .align = Align::centre},
        button{.text = translated("HOTKEY_REBIND"), .pressed = {this, &HotkeyBindingUI::wait_for_key, number}}
    );
    binding.line = *made;
    return made;
}

void HotkeyBindingUI::set_panel_visible(bool wanted) {
    visible = wanted;
    if (wanted) centre_on_screen(*child<Board>(), 1.4f);
    // Opening and closing both call off a wait, so a closed panel doesn't swallow the next key.
    wait_for_key(-1);
}

bool HotkeyBindingUI::esc_premuto() {
    set_panel_visible(false);
    return true;
}

void HotkeyBindingUI::search(const std::string& text) {
    const std::string wanted = in_small_letters(trimmed(text));
    // An empty search is found at 0 in each caption, so clearing the field brings all lines back.
    for (const Binding& binding : _bindings) binding.line->visible = binding.searched.find(wanted) != std::string::npos;
}

// ---- Keys ----

void HotkeyBindingUI::read_keys() {
    const Settings settings(FILE_NAME);
    // A missing entry reads as 0 and leaves the usual keys alone. A kept key that cancels is
    // passed over too, in case the file names one.
    for (const Binding& binding : _bindings)
        if (const int kept = settings.get(SECTION, binding.kept_as, 0); kept > 0 && !cancels(Key(kept)))
            tree().input.actions[binding.action] = {Key(kept)};
    _trouble->show_that_of(settings);
}

// Only this one is written: the others keep all of their usual keys, of which some have two.
void HotkeyBindingUI::bind(Binding& binding, Key key) {
    // The new key works at once and replaces all keys that the action had.
    tree().input.actions[binding.action] = {key};
    // The file is read again first, so that saving keeps the keys chosen earlier for other
    // actions.
    Settings settings(FILE_NAME);
    settings.set(SECTION, binding.kept_as, i64(key));
    settings.save();
    _trouble->show_that_of(settings);
}

void HotkeyBindingUI::wait_for_key(int number) {
    _pending = number;
    if (number >= 0) move_to_end();  // there it hears keys before the world and all other windows
    show_keys();
}

// At the start most actions aren't there yet: whoever needs one brings its usual keys, unless the player has set some.
void HotkeyBindingUI::show_keys() {
    const auto& actions = tree().input.actions;
    for (int i = 0; i < std::ssize(_bindings); ++i) {
        const std::vector<Key> keys = value_in(actions, _bindings[i].action);
        // Only the first key is shown, even if the action has two.
        const std::string present = keys.empty() ? translated("HOTKEY_NONE") : name_of(keys.front());
        _bindings[i].key->text = i == _pending ? translated("HOTKEY_PRESS_KEY") : present;
        _bindings[i].key->color = i == _pending ? GOLD : theme.text;
    }
}

// The game doesn't hear a key that the player chooses here, until he has let it go.
bool HotkeyBindingUI::raw_key(const KeyEvent& event) {
    // After F is chosen, its repeats and its release end here, and the release clears _chosen. If
    // F is pressed anew without a release having been heard, it goes on below like any other key.
    if (event.key == _chosen) {
        if (event.repeated) return true;
        _chosen = Key::none;
        if (!event.pressed) return true;
    }
    // While no line is waiting, keys pass through. So do releases during a wait, such as that of
    // the key that pressed the button.
    if (_pending < 0 || !event.pressed || event.repeated || event.key == Key::none) return false;
    // This is set for a cancelling key too: it ends the wait without being bound, and its release
    // isn't passed on either.
    _chosen = event.key;
    if (!cancels(event.key)) bind(_bindings[_pending], event.key);
    wait_for_key(-1);
    return true;
}
