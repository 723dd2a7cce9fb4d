// The interface's own looks: walnut and one gold. Other colours are kept for what lives.
#include "engine/ui/style.h"

namespace {

// Takes 0xRRGGBB and scales each byte to 0..1: 0xdcae5a becomes 220, 174 and 90 over 255, about
// 0.86, 0.68 and 0.35. Red is not masked, so a value above 0xffffff would give a red above 1;
// opacity goes into `alpha` instead.
constexpr Color rgb(u32 value, float alpha = 1) {
    return {float(value >> 16) / 255, float(value >> 8 & 255) / 255, float(value & 255) / 255, alpha};
}

constexpr Color INK = rgb(0x0a0807);
constexpr Color WELL = rgb(0x1f140d);
constexpr Color GROUND = rgb(0x452b18);
constexpr Color RAISED = rgb(0x5b3b20);
constexpr Color LIT = rgb(0x7b5330);

// From lightest to darkest, mostly for borders. A brighter one marks a livelier state: a slot goes
// from BRONZE through GOLD under the pointer to GOLD_LIGHT when pressed.
constexpr Color GOLD_LIGHT = rgb(0xf7dd98);
constexpr Color GOLD = rgb(0xdcae5a);
constexpr Color GOLD_DEEP = rgb(0x8a6434);
constexpr Color BRONZE = rgb(0x6b4a28);

constexpr Color TEXT = rgb(0xe4dcce);
constexpr Color OFF_TEXT = rgb(0x968e82, 0.6f);
constexpr Color WHITE = {};

// A function, because the theme is made before this file's own objects.
BoxStyle focus_frame() { return {.border = GOLD_LIGHT, .border_width = 1, .radius = 2}; }

// The fill changes from `above` to `below` on the way down; the same colour twice gives an even
// box. slot() and tab() start from this look and replace its padding.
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

// Without a box until the pointer is on it.
ButtonStyle flat_button(Sides padding) {
    // The padding is the same in each state, so the text stays put when the look changes.
    const auto look = [&](Color fill, Color text) {
        return ButtonStyle::Look{{.fill = fill, .radius = 2, .padding = padding}, text};
    };
    return {
        .normal = look({0, 0, 0, 0}, TEXT),
        .hover = look(rgb(0xcfa75f, 0.22f), WHITE),
        .pressed = look(rgb(0x000000, 0.5f), GOLD_LIGHT),
        .disabled = look({0, 0, 0, 0}, OFF_TEXT),
        .focus = focus_frame(),
    };
}

// The box belongs to the mark, so the rest stays plain.
ButtonStyle marked_button(const MarkStyle& mark) {
    const auto look = [](Color text) { return ButtonStyle::Look{{.padding = {0, 2}}, text}; };
    // `hover_pressed` is set because without it a ticked box would look as `pressed`, in TEXT, and
    // wouldn't light up under the pointer.
    return {
        .normal = look(TEXT),
        .hover = look(WHITE),
        .pressed = look(TEXT),
        .disabled = look(OFF_TEXT),
        .hover_pressed = look(WHITE),
        .mark = mark,
        .focus = focus_frame(),
    };
}

// For things in bags.
ButtonStyle slot() {
    // The top stays INK in each state; what changes is the lower colour and the border. The
    // padding of 2 replaces the {12, 4} of button_look(), so a slot adds 4 each way to its content
    // instead of 24 and 8.
    const auto look = [](Color below, Color border) {
        ButtonStyle::Look made = button_look(INK, below, border, TEXT);
        made.box.padding = 2;
        return made;
    };
    return {
        .normal = look(GROUND, BRONZE),
        .hover = look(RAISED, GOLD),
        .pressed = look(LIT, GOLD_LIGHT),
        .disabled = look(INK, GROUND),
        .focus = focus_frame(),
    };
}

ButtonStyle tab() {
    // At rest and disabled both fill colours are equal, so the tab looks flat; under the pointer
    // and pressed it gets a gradient. The resting text has the colour of OFF_TEXT, but opaque.
    const auto look = [](Color above, Color below, Color border, Color text) {
        ButtonStyle::Look made = button_look(above, below, border, text);
        made.box.padding = {14, 3};
        return made;
    };
    return {
        .normal = look(WELL, WELL, BRONZE, rgb(0x968e82)),
        .hover = look(RAISED, GROUND, GOLD_DEEP, TEXT),
        .pressed = look(LIT, RAISED, GOLD, GOLD_LIGHT),
        .disabled = look(WELL, WELL, BRONZE, OFF_TEXT),
        .focus = focus_frame(),
    };
}

// The two states of a field differ in the border's colour alone. Its width and the padding stay,
// so the text doesn't shift when the field gets the focus.
BoxStyle field_box(Color border) {
    return {.fill = INK, .fill_below = WELL, .border = border, .border_width = 1, .radius = 2, .padding = {8, 4}};
}

}  // namespace

Theme dark_gold() {
    // Designated initialisers must follow the order in which Theme declares its members. What is
    // left out keeps its default from style.h, such as the font and its size. The marks keep their
    // height of 18 too, so the switch's radius of 9 is half of it and makes its ends round.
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
        .hover_text =
            {
                .fill = rgb(0x0d0a05, 0.96f),
                .border = rgb(0x8c6b26, 0.95f),
                .border_width = 1,
                .radius = 3,
                .padding = 8,
            },
        .bar_under = {.fill = INK, .fill_below = WELL, .border = GOLD_DEEP, .border_width = 1, .padding = 2},
        .bar_fill = {.fill = rgb(0xc08a3a), .fill_below = rgb(0x7a5220)},
        .knob = {.fill = GOLD_LIGHT, .fill_below = GOLD_DEEP, .border = INK, .border_width = 1, .radius = 8},
        .line = GOLD_DEEP,
        .flat_button = flat_button({8, 4}),
        .slot = slot(),
        .tab = tab(),
        .check_box = marked_button({
            .kind = MarkStyle::tick,
            .off = {.fill = INK, .fill_below = WELL, .border = GOLD_DEEP, .border_width = 1, .radius = 2},
            .on = {.fill = WELL, .fill_below = RAISED, .border = GOLD, .border_width = 1, .radius = 2},
            .color = GOLD_LIGHT,
        }),
        .toggle_switch = marked_button({
            .kind = MarkStyle::knob,
            .off = {.fill = INK, .fill_below = WELL, .border = GOLD_DEEP, .border_width = 1, .radius = 9},
            .on = {.fill = LIT, .fill_below = rgb(0x8a6a34), .border = GOLD, .border_width = 1, .radius = 9},
            .color = GOLD_LIGHT,
        }),
        .menu_entry = flat_button({10, 3}),
        .button =
            {
                .normal = button_look(rgb(0x956a3a), rgb(0x5e3d20), rgb(0xb48a48), TEXT),
                .hover = button_look(rgb(0xb5854a), LIT, GOLD_LIGHT, WHITE),
                .pressed = button_look(WELL, GROUND, GOLD, GOLD_LIGHT),
                .disabled = button_look(GROUND, GROUND, BRONZE, OFF_TEXT),
                .focus = focus_frame(),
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

ButtonStyle picture_looks(const Picture& normal, Picture hover, Picture pressed, Picture disabled) {
    // A picture left out falls back to `normal`: picture_looks(a, {}, b) shows a at rest, hovered
    // and disabled, and b when pressed. The text keeps one colour throughout, and `focus` stays an
    // empty box without a border.
    const auto look = [&](const Picture& own) {
        return ButtonStyle::Look{.box = {.picture = own ? own : normal}, .text = TEXT};
    };
    return {.normal = look(normal), .hover = look(hover), .pressed = look(pressed), .disabled = look(disabled)};
}
