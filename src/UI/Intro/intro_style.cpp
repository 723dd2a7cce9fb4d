/*
 * Turns options given by a screen into controls with the shared look. Most helpers take the
 * options of a control, overwrite what belongs to the style and hand them back, so the caller's
 * texts, signals and places survive while its fonts or outlines may not. Others, such as campo()
 * and barra_stat(), build the control at once because they put a child into it. Pictures go
 * through tex(), which adds the common folder.
 */
#include "src/UI/Intro/intro_style.h"

#include <algorithm>

#include "engine/platform/platform.h"
#include "src/UI/Intro/intro_tables.h"
#include "src/UI/Kit/kalvo2_ui.h"

namespace IntroStyle {

namespace {

struct ButtonKind {
    std::string_view name;
    const char* picture;
    Color text;
};
constexpr ButtonKind BOTTONI[] = {
    {"esci", "btn_exit", C_GOLD},
    {"connetti", "btn_connect", C_INK},
    {"entra", "btn_start", C_INK},
    {"termina", "btn_quit", C_GOLD},
    {"crea", "btn_create", C_INK},
    {"cancella", "btn_delete", C_RED},
    {"conferma", "btn_confirm", C_INK},
    {"indietro", "btn_back", C_GOLD},
    {"cambia", "btn_change", C_GOLD},
    {"prec", "btn_prev", C_GOLD},
    {"succ", "btn_next", C_GOLD},
};

constexpr Sides BUTTON_PADDING = {14, 2};

Color faded(Color color, float alpha) { return {color.r, color.g, color.b, color.a * alpha}; }

}  // namespace

// An empty name must not become the path of the folder itself; campo() and the table of kingdoms
// use empty names for "no picture".
Picture tex(const std::string& name) { return name.empty() ? Picture() : Picture(BASE + name); }

// ---- Boxes ----

BoxStyle stile_9(const std::string& name, Sides kept, Sides padding) {
    return {.padding = padding, .picture = tex(name), .kept = kept};
}
// The padding is smaller than the kept border, 22 against 64 at the left, so the contents may lie
// over the inner part of the frame.
BoxStyle stile_pannello(const std::string& name) { return stile_9(name, {64, 48, 64, 56}, {22, 6, 22, 20}); }
BoxStyle stile_inset(const std::string& name) { return stile_9(name, 8, {10, 8}); }

// ---- Texts ----

label etichetta(label options) {
    // Replaces any outline the caller has set; another one has to be given to the finished label,
    // as KingdomRow does.
    options.outline = 4;
    options.outline_color = {0, 0, 0, 0.85f};
    return options;
}

label titolo(label options) {
    // Font size, text and least width remain the caller's choice.
    options.font = Kalvo2Ui::TITLE_FONT;
    options.bold = true;
    options.color = C_GOLD;
    options.align = Align::centre;
    options.min_size.y = 36;
    return etichetta(std::move(options));
}

// ---- Buttons and fields ----

button bottone(std::string_view kind, button options) {
    const ButtonKind* found = std::ranges::find(BOTTONI, kind, &ButtonKind::name);
    // An unknown kind doesn't fail: it gets the first entry, "esci".
    if (found == std::end(BOTTONI)) found = BOTTONI;
    // Low buttons keep a thinner border, so that two opposite ones don't fill the height. It goes
    // by the least height in the options: a button that gives none counts as low.
    const Sides kept = options.min_size.y >= 30 ? 10 : 5;
    const auto look = [&](const char* state) {
        const std::string picture = std::string("ambra/") + found->picture + state;
        return ButtonStyle::Look{stile_9(picture, kept, BUTTON_PADDING), found->text};
    };
    ButtonStyle style = {.normal = look("_00.png"), .hover = look("_01.png"), .pressed = look("_02.png")};
    // There is no picture for this state: the normal one is darkened and its text made fainter.
    style.disabled = look("_00.png");
    style.disabled.box.tint = {0.55f, 0.55f, 0.55f, 0.8f};
    style.disabled.text = faded(found->text, 0.45f);
    options.style = style;
    options.font = Kalvo2Ui::TITLE_FONT;
    options.bold = true;
    // Dark ink on gold needs no rim; the light texts get one.
    options.outline = found->text == C_INK ? 0.0f : 3.0f;
    options.focusable = false;
    return options;
}

button scelta(button options) {
    button made = bottone("esci", std::move(options));
    ButtonStyle style = made.style;
    // Only the looks while it is down change to gold; the others stay those of "esci".
    style.pressed = {stile_9("ambra/btn_connect_00.png", 10, BUTTON_PADDING), C_INK};
    style.hover_pressed = {stile_9("ambra/btn_connect_01.png", 10, BUTTON_PADDING), C_INK};
    made.style = style;
    return made;
}

button spunta(button options) {
    // Starts from the theme's check box to keep its marks, and changes just their size and three
    // text colours.
    ButtonStyle style = theme.check_box;
    style.mark.size = 30;
    for (ButtonStyle::Look* look : {&style.normal, &style.hover, &style.pressed}) look->text = C_TEXT;
    options.style = style;
    options.align = Align::left;
    options.focusable = false;
    return options;
}

button bottone_immagine(const std::string& base, button options) {
    options.style = picture_looks(tex(base + "_01.png"), tex(base + "_02.png"), tex(base + "_03.png"));
    options.focusable = false;
    return options;
}

std::unique_ptr<LineEdit> campo(line_edit options, const std::string& icon) {
    // With an icon the text starts at 46: 14 before the icon, 22 for it and 10 after it.
    const Sides padding = {icon.empty() ? 14.0f : 46.0f, 4, 14, 4};
    options.min_size.y = std::max(options.min_size.y, TOCCO);
    options.font_size = 22;
    options.style = FieldStyle{
        .normal = stile_9("ambra/field_294x32.png", 6, padding),
        .focus = stile_9("ambra/field_294x32_on.png", 6, padding),
        .text = C_TEXT,
        .placeholder = C_HINT,
        .caret = C_GOLD,
        .selection = faded(C_GOLD_DIM, 0.45f),
    };
    // This uses up the options; from here on changes have to go to the finished field.
    auto made = std::move(options)();
    if (!icon.empty()) {
        const Place beside_text = {.parent_point = {0, 0.5f}, .own_point = {0, 0.5f}, .offset = {14, 0}};
        made->add(picture_box{.place = beside_text, .min_size = {22, 22}, .picture = tex(icon), .fit = Fit::keep});
    }
    return made;
}

// ---- Dialogs ----

panel buio(float opacity) { return {.style = BoxStyle{.fill = {0, 0, 0, opacity}}}; }

panel tavola(panel options) {
    options.style = stile_pannello("ambra/panel_server.png");
    return options;
}

button risposta(std::string_view kind, std::string text, Signal<> pressed) {
    return bottone(
        kind,
        {.min_size = {170, TOCCO}, .text = std::move(text), .font_size = 20, .pressed = std::move(pressed)}
    );
}

// ---- Pictures ----

picture_box sfondo(const std::string& name) { return {.name = "Sfondo", .picture = tex(name), .fit = Fit::cover}; }

panel velo(Edge from, float part_of_height, float opacity) {
    constexpr Color CLEAR = {0, 0, 0, 0};
    const Color dark = {0, 0, 0, opacity};
    const bool top = from == Edge::top;
    // A gradient between clear and dark. From the bottom with 0.35 it covers the screen from 0.65
    // of its height down, and is darkest at the lower edge.
    return {
        .place = top ? stretched({0, 0}, {1, part_of_height}) : stretched({0, 1 - part_of_height}, {1, 1}),
        .pointer = Pointer::ignore,
        .style = BoxStyle{.fill = top ? dark : CLEAR, .fill_below = top ? CLEAR : dark},
    };
}

picture_box riga() { return {.min_size = {0, 11}, .picture = tex("ambra/rule_400.png")}; }

std::unique_ptr<PictureBox> medaglione(int race, float side) {
    // The rim scales with the medallion: at 62 the face is inset by 9.5 and 43 wide, at 124 by 19
    // and 86 wide.
    constexpr float RIM = 9.5f / 62;  // of the frame
    return picture_box{.place = centred, .min_size = Vec2(side), .picture = tex("ambra/medallion_62.png")}(
        picture_box{.name = "Faccia", .place = stretched({0, 0}, {1, 1}, side * RIM), .picture = faccia(race)}
    );
}

std::unique_ptr<Panel> barra_stat(double value, double most, Color color) {
    constexpr float RIM = 3;
    // A `most` below 1 counts as 1, which avoids a division by zero, and values outside the range
    // give an empty or a full bar: 45 of 90 is 0.5, 120 of 90 is 1.
    const float part = float(std::clamp(value / std::max(most, 1.0), 0.0, 1.0));
    return panel{
        .place = stretched({0, 0.5f}, {1, 0.5f}, {0, -9, 0, -9}),
        .min_size = {120, 18},
        .pointer = Pointer::ignore,
        .style = stile_9("ambra/gauge_166x15.png", 4, 0),
    }(panel{
        .name = "Pieno",
        .place = stretched({0, 0}, {part, 1}, {RIM, RIM, part == 1 ? RIM : 0, RIM}),
        .pointer = Pointer::ignore,
        .style = BoxStyle{.fill = color},
    });
}

// ---- The screen ----

float altezza_tastiera() { return platform.mobile ? float(platform.keyboard_height) / screen.pixels_per_unit : 0; }

}  // namespace IntroStyle
