// The interface's own looks: a warm, near-black ground and one gold. Other colours are kept for what lives.
#include "engine/ui/style.h"

namespace {

constexpr Color rgb(u32 value, float alpha = 1) {
    return {float(value >> 16) / 255, float(value >> 8 & 255) / 255, float(value & 255) / 255, alpha};
}

constexpr Color INK = rgb(0x0a0807);
constexpr Color WELL = rgb(0x100c0a);
constexpr Color GROUND = rgb(0x1a1511);
constexpr Color RAISED = rgb(0x2a2018);
constexpr Color LIT = rgb(0x5a4526);

constexpr Color GOLD_LIGHT = rgb(0xf7dd98);
constexpr Color GOLD = rgb(0xcfa75f);
constexpr Color GOLD_DEEP = rgb(0x6e5330);
constexpr Color BRONZE = rgb(0x3f2f1c);

constexpr Color TEXT = rgb(0xe4dcce);
constexpr Color WHITE = {};

ButtonStyle::Look button_look(Color above, Color below, Color border, Color text) {
    return {
        .box =
            {
                .fill = above,
                .fill_below = below,
                .border = border,
                .border_width = 1,
                .radius = 2,
                .padding = {12, 4},
            },
        .text = text,
    };
}

BoxStyle field_box(Color border) {
    return {.fill = INK, .fill_below = WELL, .border = border, .border_width = 1, .radius = 2, .padding = {8, 4}};
}

}  // namespace

Theme dark_gold() {
    return {
        .text = TEXT,
        .panel =
            {
                .fill = RAISED,
                .fill_below = GROUND,
                .border = GOLD,
                .border_width = 1,
                .radius = 4,
                .shadow = INK,
                .shadow_size = 8,
                .padding = 12,
            },
        .button =
            {
                .normal = button_look(rgb(0x382a1c), RAISED, GOLD_DEEP, TEXT),
                .hover = button_look(rgb(0x6b532e), LIT, GOLD, WHITE),
                .pressed = button_look(WELL, GROUND, GOLD, GOLD_LIGHT),
                .disabled = button_look(GROUND, GROUND, BRONZE, rgb(0x968e82, 0.6f)),
                .focus = {.border = GOLD_LIGHT, .border_width = 1, .radius = 2},
            },
        .field =
            {
                .normal = field_box(GOLD_DEEP),
                .focus = field_box(GOLD_LIGHT),
                .text = TEXT,
                .placeholder = rgb(0x968e82, 0.8f),
                .caret = GOLD_LIGHT,
                .selection = rgb(0x6e5330, 0.8f),
            },
        .scroll_bar =
            {
                .track = {.fill = INK, .border = BRONZE, .border_width = 1, .radius = 4},
                .thumb = {.fill = GOLD_DEEP, .fill_below = LIT, .radius = 3},
                .thumb_hover = {.fill = GOLD, .fill_below = GOLD_DEEP, .radius = 3},
            },
        .item_list =
            {
                .hover = {.fill = rgb(0xcfa75f, 0.12f), .radius = 2, .padding = {6, 3}},
                .selected = {.fill = LIT, .fill_below = rgb(0x453420), .border = GOLD, .border_width = 1, .radius = 2},
                .selected_text = WHITE,
            },
    };
}
