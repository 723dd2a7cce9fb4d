/*
 * Shows one kingdom at a time, with its highlight on the atlas and its flag, name and description
 * on a board. Arrows, keys and presses on the atlas end in _seleziona(), which changes `impero`
 * and the board at once. The highlights follow later: update() moves their opacities towards the
 * new choice and asks for a repaint, and draw_atlas() reads them. The decision itself leaves
 * through the signals `scelto` and `uscita`, so whoever owns this screen acts on it.
 */
#include "src/UI/Intro/empire_select_ui.h"

#include <algorithm>
#include <cmath>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/text/fill.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/asset_io.h"
#include "src/Services/audio_manager.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Kit/touch_ui.h"

using namespace IntroStyle;

namespace {

constexpr Vec2 ATLAS_SIZE = {495, 357};  // in its own pixels, as all places on it
constexpr Vec2 TITLE_SIZE = {512, 90};

struct PlaceOnAtlas {
    Vec2 territory;
    Vec2 flag;
};
// Upper left corners, indexed by kingdom - 1, whereas REGNI has an entry for "none yet" at 0 and
// is indexed by the kingdom itself.
constexpr PlaceOnAtlas PLACES[NUM_REGNI] = {
    {{43, 201}, {167, 235}},
    {{17, 16}, {70, 42}},
    {{314, 33}, {357, 78}},
};

std::string picture_of(const char* kind, int kingdom) {
    return fill_text("empire/%s_%s.png", kind, REGNI[kingdom].lettera);
}

// How many pixels of the pictures lie on one of the atlas: all of them may be finer.
float fineness() { return std::max(1.0f, tex("empire/atlas.png").size().x / ATLAS_SIZE.x); }

panel tiled(const char* picture) {
    return {.pointer = Pointer::ignore, .style = BoxStyle{.picture = tex(picture), .tiled = true}};
}

}  // namespace

// ---- What it is made of ----

EmpireSelectUI::EmpireSelectUI() : Control(control{.name = "EmpireSelectUI"}) {
    // The same pictures that are drawn as highlights are kept as images too, because _on_atlas()
    // has to read their transparency.
    for (int kingdom = 1; kingdom <= NUM_REGNI; ++kingdom)
        _territories[size_t(kingdom - 1)].shape = AssetIO::load_image(BASE + picture_of("area", kingdom));

    const auto arrow = [this](const char* kind, int way) {
        button options = bottone(kind, {.min_size = {84, 60}, .pressed = {this, &EmpireSelectUI::step, way}});
        return options;
    };
    add(panel{.pointer = Pointer::ignore, .style = BoxStyle{.fill = {0.03f, 0.02f, 0.02f}}});
    add(_pattern = tiled("pattern/background_pattern.png"));
    add(picture_box{.picture = tex("empire/background_alpha.png")});
    add(_upper_strip = tiled("pattern/line_pattern.png"));
    add(_lower_strip = tiled("pattern/line_pattern.png"));
    add(_title = picture_box{.picture = tex("empire/title.png"), .fit = Fit::keep});
    add(_atlas = painting{
            .pointer = Pointer::stop,
            .paint = {this, &EmpireSelectUI::draw_atlas},
            .pointed = {this, &EmpireSelectUI::_on_atlas},
        });
    add(_left = arrow("prec", -1));
    add(_right = arrow("succ", 1));
    add(_board = board());

    // This has to come after board(), which creates the name, flag and pages that _seleziona()
    // writes to.
    _seleziona(platform.random_whole(1, NUM_REGNI));
    // The first kingdom is highlighted at once instead of fading in.
    _territories[size_t(impero - 1)].opacity = 1;
}

std::unique_ptr<Control> EmpireSelectUI::board() {
    const auto turn = [this](std::string_view text, int way) {
        return bottone(
            "esci",
            {
                .min_size = {110, 48},
                .text = interfaccia(text),
                .font_size = 17,
                .pressed = {this, [=, this] { _pages.turn(way); }},
            }
        );
    };
    const auto answer = [](const char* kind, std::string_view text, Signal<> pressed) {
        return bottone(
            kind,
            {
                .min_size = {0, TOCCO + 4},
                .share = 1,
                .text = interfaccia(text),
                .font_size = 20,
                .pressed = std::move(pressed),
            }
        );
    };
    _pages.always_has_buttons = true;
    return panel{.style = stile_pannello("ambra/panel_sel_left.png")}(column{.gap = 10}(
        _name = titolo({.font_size = 22}),
        _flag = picture_box{.min_size = {0, 150}, .fit = Fit::keep},
        panel{.min_size = {0, 190}, .pointer = Pointer::ignore, .style = stile_inset("ambra/inset_320x106.png")}(
            _pages.text = etichetta({.font_size = 17, .color = C_TEXT, .upright = Upright::top, .wrap = true})
        ),
        row{.place = pinned({1, 0.5f}), .gap = 8}(
            _pages.previous = turn("EMPIRE_PREV", -1),
            _pages.next = turn("EMPIRE_NEXT", 1)
        ),
        row{.gap = 10}(
            _choose = answer("conferma", "EMPIRE_SELECT", {this, &EmpireSelectUI::_su_scegli}),
            answer("indietro", "EMPIRE_EXIT", {this, [this] { uscita.emit(); }})
        )
    ));
}

// ---- Choosing ----

void EmpireSelectUI::_seleziona(int e) {
    // The clamp keeps the index off entry 0 of REGNI, which has no name or flag, and within the
    // three kingdoms.
    impero = std::clamp(e, 1, NUM_REGNI);
    const Regno& regno = REGNI[impero];
    _name->text = testo(regno.chiave);
    _flag->picture = tex(regno.bandiera);
    std::vector<std::string> pages = pagine_evento(regno.descrizione);
    // Without a description the name stands in, so that there is a page to show.
    if (pages.empty()) pages = {testo(regno.chiave)};
    _pages.show(std::move(pages));
}

// Goes round at both ends: adding NUM_REGNI keeps the remainder from being negative. From 1 back:
// (0 - 1 + 3) % 3 + 1 = 3; from 3 on: (2 + 1 + 3) % 3 + 1 = 1.
void EmpireSelectUI::step(int way) { _seleziona((impero - 1 + way + NUM_REGNI) % NUM_REGNI + 1); }

void EmpireSelectUI::_su_scegli() {
    // Disabled before the signal goes out, so that a handler already finds the button locked.
    // Nothing in this class enables it again.
    _choose->disabled = true;
    scelto.emit(impero);
}

bool EmpireSelectUI::world_key(const KeyEvent& event) {
    if (!event.pressed || !is_shown(this)) return false;
    switch (event.key) {
        case Key::left: return step(-1), true;
        case Key::right: return step(1), true;
        case Key::enter:
        case Key::keypad_enter:  // held since the login, it chooses nothing
            // Repeats are swallowed for Enter, but not for the arrows above: holding one of those
            // keeps stepping through the kingdoms.
            if (!event.repeated) _choose->press();
            return true;
        default: return false;
    }
}

bool EmpireSelectUI::esc_premuto() {
    if (!is_shown(this)) return false;
    uscita.emit();
    return true;
}

// ---- The atlas ----

void EmpireSelectUI::draw_atlas(const Canvas& canvas, Vec2 atlas_size) const {
    // Places are multiplied by `scale` alone, but picture sizes are in finer pixels and need the
    // division too. With an atlas picture 990 wide, drawn 742.5 wide, scale is 1.5 and fine is 2:
    // a highlight of 200 pixels becomes 150 wide.
    const float scale = atlas_size.x / ATLAS_SIZE.x, fine = fineness();
    const auto show = [&](const std::string& name, Vec2 place, float opacity) {
        const Picture picture = tex(name);
        canvas.picture({place * scale, picture.size() * scale / fine}, picture, {.tint = {1, 1, 1, opacity}});
    };
    show("empire/atlas.png", {}, 1);
    // The flags get a second pass, so that no territory covers the flag of another. During a fade
    // two or more kingdoms can be visible together.
    for (const bool flags : {false, true})
        for (int kingdom = 1; kingdom <= NUM_REGNI; ++kingdom) {
            const PlaceOnAtlas& place = PLACES[kingdom - 1];
            const float opacity = _territories[size_t(kingdom - 1)].opacity;
            if (opacity <= 0) continue;
            show(picture_of(flags ? "area_flag" : "area", kingdom), flags ? place.flag : place.territory, opacity);
        }
}

void EmpireSelectUI::_on_atlas(const PointerEvent& event) {
    constexpr float SOLID = 0.2f;
    if (event.kind != PointerEvent::press || event.button != 1) return;
    // Back from the size on the screen to atlas pixels: on an atlas drawn 742.5 wide, 300 becomes
    // 200.
    const Vec2 point = event.position * ATLAS_SIZE.x / _atlas->size().x;
    for (int kingdom = NUM_REGNI; kingdom >= 1; --kingdom) {  // the topmost first
        // Rounds down before the cast to int, which would turn -0.4 into 0 and so take a point
        // just outside for the first pixel.
        const Vec2 own = glm::floor((point - PLACES[kingdom - 1].territory) * fineness());
        // The rectangles of the territories may overlap, so the transparency at the point decides;
        // where this one is nearly clear, the search goes on below it.
        if (_territories[size_t(kingdom - 1)].shape.color(int(own.x), int(own.y)).a <= SOLID) continue;
        // The kingdom already shown takes the press without a sound and without going back to its
        // first page.
        if (kingdom == impero) return;
        if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/click.wav", "regno");
        return _seleziona(kingdom);
    }
}

void EmpireSelectUI::update(double) {
    constexpr float STEP = 1.0f / 7, NEAR = 0.001f;  // a frame, whatever its length
    for (int kingdom = 1; kingdom <= NUM_REGNI; ++kingdom) {
        float& opacity = _territories[size_t(kingdom - 1)].opacity;
        const float target = kingdom == impero ? 1 : 0, way = target - opacity;
        if (way == 0) continue;
        // Each frame covers a seventh of what is left: 0, 0.143, 0.265 and so on. That alone would
        // not arrive, so after 45 steps, with less than 0.001 left, it jumps to the target. From
        // then on `way` is 0 and no more repaints are asked for.
        opacity = std::abs(way) > NEAR ? opacity + way * STEP : target;
        looks_changed(*_atlas);
    }
}

// ---- Layout ----

void EmpireSelectUI::arrange() {
    constexpr float BESIDE_BOARD = 24, ARROWS = 56 + 30, BELOW_TITLE = 8, BELOW_ATLAS = 10, BETWEEN_ARROWS = 90;
    // The strips grow with the screen: 21 high at a height of 600, 37.8 at 1080.
    const float height = size().y, strip = 42 * height / 600 * 0.5f;
    Sides margins = margini_sicuri();
    // Keeps the board and the arrows above the lower strip even where the screen has no margin of
    // its own.
    margins.bottom = std::max(margins.bottom, strip);
    _upper_strip->place = exactly({{}, {size().x, strip}});
    _lower_strip->place = exactly({{0, height - strip}, {size().x, strip}});
    _pattern->place = exactly({{0, strip}, {size().x, height - 2 * strip}});

    const float room = height - margins.both().y;
    const Vec2 board = {std::clamp(size().x * 0.27f, 300.0f, 380.0f), std::min(_board->wanted_size().y, room)};
    const float board_x = margins.left + 8;
    _board->place = exactly({{board_x, std::round(margins.top + (room - board.y) / 2)}, board});

    const float left = board_x + board.x + BESIDE_BOARD, width = size().x - margins.right - left;
    const float middle = left + width / 2;
    // The height decides first, then the width at the title's proportions: 60 high on a screen of
    // 600 gives 341 wide, or less if the room beside the board is narrower.
    const float title_width = std::min(width, std::min(90.0f, height * 0.1f) * TITLE_SIZE.x / TITLE_SIZE.y);
    const Vec2 title = {title_width, title_width * TITLE_SIZE.y / TITLE_SIZE.x};
    _title->place = exactly({{middle - title.x / 2, margins.top + 6}, title});

    const float title_end = margins.top + 6 + title.y;
    // The smaller ratio makes the atlas fit both ways. ARROWS covers the gap of 8 above the atlas,
    // the 10 below it and buttons of 60, with 8 to spare.
    const float scale = std::min(width / ATLAS_SIZE.x, (height - margins.bottom - title_end - ARROWS) / ATLAS_SIZE.y);
    // On a very low screen the room can be negative; the atlas then shrinks to nothing instead of
    // turning over.
    const Vec2 atlas = ATLAS_SIZE * std::max(0.0f, scale);
    _atlas->place = exactly({{middle - atlas.x / 2, title_end + BELOW_TITLE}, atlas});

    const float arrows_top = title_end + BELOW_TITLE + atlas.y + BELOW_ATLAS;
    const Vec2 arrow = _left->wanted_size();
    _left->place = exactly({{middle - BETWEEN_ARROWS - arrow.x, arrows_top}, arrow});
    _right->place = exactly({{middle + BETWEEN_ARROWS, arrows_top}, arrow});
    Control::arrange();
}
