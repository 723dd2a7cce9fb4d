// The button that a player means by what he reads on it.
//
//     find_button(gc.ui_container, interfaccia("OK"))->press();
#pragma once

#include "engine/ui/controls.h"

// The first one that shows with this name or text, its own or that of a label in it. Null: there is none.
inline Button* find_button(const Node& in, std::string_view name_or_text) {
    for (Button* button : in.descendants<Button>()) {
        const Label* label = button->descendant<Label>();
        const std::string_view text = label ? *label->text : *button->text;
        if ((button->name == name_or_text || text == name_or_text) && is_shown(button)) return button;
    }
    return nullptr;
}
