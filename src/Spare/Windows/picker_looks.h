// The dark and golden look of the small windows in which servers and channels are chosen.
#pragma once

#include "engine/ui/style.h"

// Keeps the colours and boxes of the picker windows in one place, as plain values that a caller
// puts on its own controls.
inline constexpr Color PICKER_LINE = {0.55f, 0.42f, 0.15f, 0.5f};

inline BoxStyle picker_window() {
    return {
        .fill = {0.08f, 0.06f, 0.04f, 0.95f},
        .border = {0.55f, 0.42f, 0.15f, 0.9f},
        .border_width = 2,
        .radius = 4,
        .padding = 8,
    };
}

inline ButtonStyle picker_button(Color fill, Color border, float border_width, Color text, float radius) {
    // Light scales red, green and blue but not alpha: a red of 0.2 gives 0.3 for hover and 0.14
    // for pressed. Disabled equals normal, so a caller who wants to show it passes another text
    // colour.
    const auto look = [&](float light) {
        const Color lit = {fill.r * light, fill.g * light, fill.b * light, fill.a};
        const BoxStyle box = {
            .fill = lit,
            .border = border,
            .border_width = border_width,
            .radius = radius,
            .padding = {8, 2},
        };
        return ButtonStyle::Look{box, text};
    };
    return {.normal = look(1), .hover = look(1.5f), .pressed = look(0.7f), .disabled = look(1)};
}
