// Looks for windows, buttons and fields from the older pictures of the interface. The game's windows use kalvo2_ui.h.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/boxes.h"
#include "engine/ui/buttons.h"

class UISkinManager : public Node {
public:
    UISkinManager() : Node("UISkinManager") {}

    Picture get_texture(const std::string& relative_path) const;  // nothing where there is no such file
    std::vector<std::string> get_available_categories() const;    // the folders in which they lie

    // Without their pictures these leave everything as it was, and the style empty.
    BoxStyle create_window_stylebox() const;
    Panel* create_window_border(Control& parent) const;  // behind what it holds; null: there is no picture
    void skin_button(Button& button, const std::string& size = "large") const;  // or "small"
    void skin_slot(Panel& panel) const;
    void skin_window(Control& window) const;  // or the first panel in it
};

// For windows that are put together piece by piece.
panel make_kalvo2_panel(Vec2 size, Vec2 offset = {});
button make_close_button();  // in the upper right corner
