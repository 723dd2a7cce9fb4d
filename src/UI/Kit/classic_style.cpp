/*
 * Makes the styles for boards, buttons, panels and bars. Board and buttons come from picture
 * files: without its file the board yields no style, and buttons turn flat. The panel's frame is
 * painted pixel by pixel and needs no file.
 */
#include "src/UI/Kit/classic_style.h"

#include <cmath>

#include "src/Services/asset_io.h"

namespace ClassicStyle {

Picture _carica_texture_ui(const std::string& path) { return AssetIO::picture(path); }

std::optional<BoxStyle> _crea_stylebox_board() {
    const Picture board = _carica_texture_ui("Assets/Textures/UI/board_9slice.png");
    if (!board) return {};
    // Red and green are raised above 1 and blue is lowered, which pulls the picture towards gold.
    return BoxStyle{.padding = {10, 6}, .picture = board, .kept = 7, .tint = {2.2f, 1.7f, 0.9f, 0.95f}};
}

// ---- Buttons ----

namespace {

constexpr Color CAPTION = {0.9f, 0.75f, 0.35f}, CAPTION_HOVER = {1, 0.85f, 0.4f},
                CAPTION_OFF = {0.4f, 0.35f, 0.25f, 0.4f};

BoxStyle flat(Color fill, Color border) { return {.fill = fill, .border = border, .border_width = 2, .radius = 3}; }

ButtonStyle flat_button_style() {
    constexpr Color BRONZE = {0.65f, 0.5f, 0.2f};
    return {
        .normal = {flat({0.15f, 0.1f, 0.05f, 0.9f}, BRONZE), CAPTION},
        .hover = {flat({0.25f, 0.18f, 0.08f, 0.95f}, {0.9f, 0.75f, 0.35f}), CAPTION_HOVER},
        .pressed = {flat({0.1f, 0.07f, 0.03f, 0.95f}, BRONZE), CAPTION},
        .disabled = {flat({0.08f, 0.05f, 0.03f, 0.5f}, {0.3f, 0.25f, 0.15f, 0.3f}), CAPTION_OFF},
    };
}

}  // namespace

ButtonStyle button_style() {
    const Picture normal = _carica_texture_ui("Assets/Textures/UI/bio/large_button_0.png");
    // The normal picture decides for the whole set. If only another one is missing, look() puts
    // the normal one in its place, and just the caption tells the states apart.
    if (!normal) return flat_button_style();
    const auto look = [&](const std::string& file, Color caption) {
        const Picture own = _carica_texture_ui("Assets/Textures/UI/bio/" + file);
        return ButtonStyle::Look{{.padding = {8, 4}, .picture = own ? own : normal, .kept = 4}, caption};
    };
    return {
        .normal = look("large_button_0.png", CAPTION),
        .hover = look("large_button_1.png", CAPTION_HOVER),
        .pressed = look("large_button_2.png", CAPTION),
        .disabled = {theme.button.disabled.box, CAPTION_OFF},
    };
}

// ---- The frame ----

Image _genera_texture_pannello() {
    constexpr int SIDE = 48, LAST = SIDE - 1, BAND = 7;
    constexpr Color LIGHT = {0.95f, 0.78f, 0.35f}, MIDDLE = {0.78f, 0.6f, 0.28f};
    constexpr Color DARK = BORDER, BROWN = {0.32f, 0.24f, 0.12f};
    // A part of 0 leaves the colour as it is, 1 would give BROWN. The bands go up to 6/7, where
    // LIGHT's red of 0.95 has sunk to 0.41.
    const auto towards_brown = [&](Color from, float part) {
        const auto between = [part](float a, float b) { return a + (b - a) * part; };
        return Color(between(from.r, BROWN.r), between(from.g, BROWN.g), between(from.b, BROWN.b));
    };

    Image frame(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) frame.set_color(x, y, {0.05f, 0.04f, 0.02f, 0.98f});

    // Later pixels win: the sides over the upper and lower band, and round corners over both.
    for (int along = 0; along < SIDE; ++along)
        for (int depth = 0; depth < BAND; ++depth) {
            // Depth counts from the outer edge, so each band is brightest outside and darkens
            // inwards.
            frame.set_color(along, depth, towards_brown(LIGHT, float(depth) / BAND));
            frame.set_color(along, LAST - depth, towards_brown(DARK, float(depth) / BAND));
        }
    for (int along = 0; along < SIDE; ++along)
        for (int depth = 0; depth < BAND; ++depth)
            for (const int x : {depth, LAST - depth})
                frame.set_color(x, along, towards_brown(MIDDLE, float(depth) / BAND));
    // Quarter circles around the four outer corners, computed for one and mirrored by LAST - x and
    // LAST - y. Pixel (3, 4) lies at distance 5 and goes 5/7 towards brown; (5, 5) lies at 7.07
    // and keeps its band.
    for (int x = 0; x <= BAND; ++x)
        for (int y = 0; y <= BAND; ++y) {
            const float distance = std::hypot(float(x), float(y));
            if (distance >= BAND) continue;
            for (const int column : {x, LAST - x})
                for (const int row : {y, LAST - y}) frame.set_color(column, row, towards_brown(LIGHT, distance / BAND));
        }

    // A line one pixel wide along the inside of the bands, in rows and columns 7 and 40. It runs
    // from 8 to 39 and so leaves out its own corners. Above and on the left it is bright, below
    // and on the right dark, as if lit from the upper left.
    for (int along = BAND + 1; along < LAST - BAND; ++along) {
        frame.set_color(along, BAND, {1, 0.85f, 0.42f, 0.65f});
        frame.set_color(along, LAST - BAND, {0.35f, 0.26f, 0.1f, 0.45f});
        frame.set_color(BAND, along, {0.95f, 0.78f, 0.36f, 0.6f});
        frame.set_color(LAST - BAND, along, {0.38f, 0.28f, 0.12f, 0.45f});
    }
    return frame;
}

BoxStyle _crea_pannello_kalvo2(float opacity) {
    // Painted at the first call and shared by all panels after it; opacity therefore goes into the
    // tint, not into the pixels.
    static const Picture frame(_genera_texture_pannello());
    // The 10 kept pixels take in the band of 7 and the line next to it.
    return {.padding = {10, 7}, .picture = frame, .kept = 10, .tint = {1, 1, 1, opacity}};
}

BarStyle _crea_barra_kalvo2(Color fill, Color background) {
    return {
        .bg = {.fill = background, .border = {0.35f, 0.28f, 0.18f, 0.9f}, .border_width = 1, .radius = 2, .padding = 1},
        .fill = {.fill = fill, .radius = 1},
    };
}

}  // namespace ClassicStyle
