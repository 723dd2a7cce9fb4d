/*
 * Shows and hides windows by name, and remembers in which order they were opened. Whether one is
 * open is read from the window itself; the stack adds just the order, so names of windows hidden
 * elsewhere can linger there until they are skipped or dropped.
 */
#include "src/Spare/ui_manager.h"

#include <algorithm>
#include <iterator>

void UIManager::open_window(const std::string& name) {
    const auto found = _windows.find(name);
    if (found == _windows.end() || !found->second) return;
    found->second->visible = true;
    found->second->move_to_end();
    // A second opening moves the name instead of listing it twice: a, b and again a leave b, a.
    std::erase(_open_stack, name);
    _open_stack.push_back(name);
    window_opened.emit(name);
}

void UIManager::close_window(const std::string& name) {
    const auto found = _windows.find(name);
    if (found == _windows.end()) return;
    // A window that is gone still loses its place in the stack, and the signal is still sent.
    if (found->second) found->second->visible = false;
    std::erase(_open_stack, name);
    window_closed.emit(name);
}

void UIManager::toggle_window(const std::string& name) {
    if (is_window_open(name)) close_window(name);
    else open_window(name);
}

bool UIManager::close_top_window() {
    while (!_open_stack.empty() && !is_window_open(_open_stack.back())) _open_stack.pop_back();
    if (_open_stack.empty()) return false;
    // Needs a copy: close_window() erases the very string that back() refers to, and emits the
    // name afterwards.
    close_window(std::string(_open_stack.back()));
    return true;
}

void UIManager::close_all() {
    for (const auto& [name, window] : _windows)
        if (window) window->visible = false;
    _open_stack.clear();
}

bool UIManager::is_window_open(const std::string& name) const {
    const auto found = _windows.find(name);
    return found != _windows.end() && found->second && found->second->visible;
}

std::vector<std::string> UIManager::get_open_windows() const {
    std::vector<std::string> open;
    std::ranges::copy_if(_open_stack, std::back_inserter(open), [this](const auto& name) {
        return is_window_open(name);
    });
    return open;
}
