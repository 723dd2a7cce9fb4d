// What a player reads on the screen, and the button that he means by it.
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

inline bool shows_text(const Node& in, std::string_view text) {  // in a label of its own
    return std::ranges::any_of(in.descendants<Label>(), [text](const Label* label) {
        return *label->text == text && is_shown(label);
    });
}
