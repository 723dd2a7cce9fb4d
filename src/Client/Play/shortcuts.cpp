/*
 * Listens to raw keys and turns them into horse commands, opened or closed windows, and picking
 * up. The windows' own keys are entered as actions first, so that raw_key() can find a window by
 * its action. With Ctrl held only the horse is served.
 */
#include "src/Client/Play/shortcuts.h"

#include <algorithm>

#include "engine/ui/control.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/UI/Display/system_menu.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

constexpr struct {
    Key key;  // with Ctrl
    const char* command;
} HORSE_KEYS[] = {
    {Key::g, "ride"},
    {Key::h, "user_horse_ride"},
    {Key::j, "sigillo"},
    {Key::b, "user_horse_back"},
    {Key::f, "user_horse_feed"},
};

// Any of these in the bag will do for "sigillo".
constexpr int SIGILLI_CAVALLO[] = {71114, 71116, 71118, 71120};

const WindowId* window_of(const KeyEvent& event) {
    const WindowId* found = nullptr;
    for (const WindowId* window : WindowId::all()) {
        // A window without a second key is taken only if none was found yet, while one whose
        // second key is held replaces it. So if two share a key, the one with the held key wins in
        // whatever order they are listed.
        const bool fits = window->with == Key::none ? !found : tree().input.held(window->with);
        if (fits && event.is(window->action)) found = window;
    }
    return found;
}

}  // namespace

void Shortcuts::entered() {
    // try_emplace() leaves an action alone that has keys already.
    for (const WindowId* window : WindowId::all())
        if (window->key != Key::none) tree().input.actions.try_emplace(window->action, std::vector{window->key});
}

// Others hear them too.
bool Shortcuts::raw_key(const KeyEvent& event) {
    // Repeats are dropped, or a held key would open and close its window over and over.
    if (!event.pressed || event.repeated || !gc.is_in_game || screen.keeps_keys()) return false;
    if (tree().input.held(Key::ctrl)) {
        for (const auto& [key, command] : HORSE_KEYS)
            if (event.key == key) comando_cavallo(command);
        // Leaves before the windows, so Ctrl with a letter doesn't also open that letter's window.
        return false;
    }
    const WindowId* window = window_of(event);
    // The system menu keeps windows from opening, but not the picking up below.
    if (window && !is_shown(gc.system_menu)) gc.mobile_toggle_window(window->id);
    if (event.key == Key::z) gc.targets._pickup_nearest_ground_item();
    return false;
}

void Shortcuts::comando_cavallo(const std::string& quale) {
    // These names are the server's commands: "ride" is sent as "/ride".
    if (quale != "sigillo") return gc.network_manager.send_chat("/" + quale);
    const Player* own = gc.player();
    if (own && own->_mount_node) return gc.network_manager.send_chat("/unmount");
    // The first seal in the order of the cells is used; without one nothing happens.
    for (int cell = 0; cell < ItemCell::BAG_CELLS; ++cell)
        if (std::ranges::count(SIGILLI_CAVALLO, gc.items.vnum_at({ItemPlace::bag, cell})) > 0)
            return gc.network_manager.send_item_use(cell);
}
