#include "src/Client/window_ids.h"

#include <algorithm>

WindowId::WindowId(std::string_view window_id, Key its_key, Toggle toggle_it, Key held)
    : id(window_id), action("toggle_" + id), key(its_key), with(held), toggle(std::move(toggle_it)) {
    known().push_back(this);
}

// In a function, because other files' ids come before this file's own objects are there.
std::vector<const WindowId*>& WindowId::known() {
    static std::vector<const WindowId*> ids;
    return ids;
}

void GameClient::mobile_toggle_window(std::string_view id) {
    const auto window = std::ranges::find(WindowId::all(), id, &WindowId::id);
    if (window == WindowId::all().end()) return log_once(Logger::ui, fill_text("There is no window \"%s\" yet", id));
    screen.focus = nullptr;  // whoever writes is done
    (*window)->toggle(*this);
}
