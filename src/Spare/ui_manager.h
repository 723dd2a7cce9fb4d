// Windows by name, and in which order they were opened. Nothing registers any: the game's windows have their ids
// (window_ids.h), and Escape closes them (catena_esc.h).
//
//     windows.register_window("shop", shop);
//     windows.toggle_window("shop");
//     windows.close_top_window();
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/signal.h"
#include "engine/ui/control.h"

class UIManager : public Node {
public:
    UIManager() : Node("UIManager") {}

    Signal<void(const std::string&window_name)> window_opened, window_closed;

    void register_window(const std::string& name, Control& window) { _windows[name] = window; }
    void open_window(const std::string& name);
    void close_window(const std::string& name);
    void toggle_window(const std::string& name);
    bool close_top_window();  // false: none was open
    void close_all();         // silently

    bool is_window_open(const std::string& name) const;
    std::vector<std::string> get_open_windows() const;  // the last one was opened last
    size_t get_open_count() const { return get_open_windows().size(); }

private:
    std::map<std::string, Ref<Control>> _windows;
    std::vector<std::string> _open_stack;
};
