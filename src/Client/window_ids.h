// Windows that a key opens and closes, or a button anywhere, by the ids under which these know them. An id stands
// beside the window's wires, and there is nothing else to do:
//
//     const WindowId GUILD = {"guild", Key::g, &Windows::guild_ui};
//
//     gc.mobile_toggle_window("guild");
//
// The key belongs to the input action "toggle_guild", so the player may change it. With Alt or another key held, the
// window that wants this one too goes first.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/input.h"
#include "src/Client/made_windows.h"

class WindowId {
public:
    using Toggle = std::function<void(GameClient& gc)>;

    // `with` is a key that has to be held meanwhile: Key::alt.
    template <class Window> WindowId(std::string_view id, Key key, Ref<Window> Windows::*field, Key with = Key::none)
        : WindowId(
              id, key, [field](GameClient& gc) { window(gc, gc.*field).toggle_window(); }, with
          ) {}
    WindowId(std::string_view id, Key key, Toggle toggle, Key with = Key::none);
    WindowId(const WindowId&) = delete;

    const std::string id, action;
    const Key key, with;
    const Toggle toggle;

    static const std::vector<const WindowId*>& all() { return known(); }

private:
    static std::vector<const WindowId*>& known();
};
