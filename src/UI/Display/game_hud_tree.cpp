// What the display consists of. Names, order and nesting are known to other parts of the client.
#include "src/Chat/testi_gioco.h"
#include "src/Client/game_client.h"
#include "src/Services/locale.h"
#include "src/UI/Display/buff_strip.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/World/Ground/map_manager.h"

using namespace ClassicStyle;

namespace {

const std::string PICTURES = "Assets/Textures/UI/";

// From one point to another, both counted from that corner or edge of what it lies in.
constexpr Place box_at(Vec2 corner, Vec2 from, Vec2 to) {
    // Both points count from the same corner, so their difference is the size: {-130, 4} to {130,
    // 58} at {0.5, 0} is a box of 260 by 54 in the middle of the upper edge.
    return {.parent_point = corner, .offset = from, .end_offset = to};
}

label text(const std::string& name, const std::string& words, float size = 12, Color color = TEXT) {
    return {.name = name, .text = words, .font_size = size, .color = color, .shadow = {1, 1}};
}
label centred_text(const std::string& name, const std::string& words, float size = 12, Color color = TEXT) {
    label made = text(name, words, size, color);
    made.align = Align::centre;
    return made;
}
label figures(const std::string& name, const std::string& words, float size = 11) {  // over a gauge
    label made = centred_text(name, words, size, Color());
    made.bold = true;
    // The outline keeps the figures readable over both the filled and the empty part of a gauge.
    made.outline = 2;
    return made;
}

// The frame is of bright gold. Around what is always in view it is darkened to bronze.
BoxStyle bronze_frame(Sides padding) {
    BoxStyle style = _crea_pannello_kalvo2(0.97f);
    // Multiplied with the tint that the style already has, rather than put in its place.
    style.tint = style.tint * Color(0.58f, 0.53f, 0.56f);
    style.padding = padding;
    return style;
}

struct Liquid {
    std::string picture;
    Color tint;
    Color plain;  // without the picture
    Color under;
};
const Liquid HEALTH = {"gauge_red", {1.5f, 0.8f, 0.7f}, {0.85f, 0.15f, 0.1f}, {0.2f, 0.04f, 0.03f, 0.9f}};
const Liquid MAGIC = {"gauge_blue", {0.7f, 0.9f, 1.5f}, {0.1f, 0.25f, 0.85f}, {0.03f, 0.04f, 0.18f, 0.9f}};
const Liquid EXPERIENCE = {"gauge_yellow", {1.3f, 1.1f, 0.5f}, {0.92f, 0.78f, 0.2f}, {0.06f, 0.04f, 0.02f, 0.9f}};

progress_bar gauge(const std::string& name, const Liquid& liquid, float value) {
    const Picture picture = _carica_texture_ui(PICTURES + "gauges/pattern/" + liquid.picture + ".png");
    // Without the picture the gauge falls back to a plain colour, so it still works when the file
    // is missing.
    const BoxStyle fill = picture ? BoxStyle{.picture = picture, .tint = liquid.tint} : BoxStyle{.fill = liquid.plain};
    return {.name = name, .value = value, .under = BoxStyle{.fill = liquid.under}, .fill = fill};
}

}  // namespace

// The order is also the order of layers, with later children above earlier ones. MobileHUD comes
// last because it is given this display and may look for nodes that have to exist by then. Apart
// from the player's name, the texts set here are placeholders until entered() connects the points.
GameHUD::GameHUD(GameClient& game_client) : Control(space{.name = "GameHUD"}), gc(game_client) {
    add_top_bar();
    add_experience();
    add_bottom_bar();
    chat = add<HudChat>(box_at({0, 1}, {2, -184}, {290, -60}));
    add_target();
    add_minimap();
    buffs = add<BuffStrip>(gc.affects);
    if (is_touch_ui()) gc.mobile_hud = add<MobileHUD>(gc, *this);
}

void GameHUD::add_top_bar() {
    // Bar and figures go into the same panel, the figures second, so that they lie on the bar. The
    // caption has a width of at least 20, which lets both gauges begin at the same place.
    const auto gauge_row = [](float height, const label& caption, Color frame, auto bar, auto numbers) {
        const BoxStyle style = {.fill = frame, .border = faint(BORDER, 0.7f), .border_width = 1, .padding = 2};
        return row{.min_size = {0, height}, .gap = 2}(
            space{.min_size = {20, 0}}(caption),
            panel{.share = 1, .pointer = Pointer::ignore, .style = style}(std::move(bar), std::move(numbers))
        );
    };
    // The name takes the width that is left and is clipped there, so a long one can't push the
    // level out of the panel.
    add(panel{
        .name = "TopBar",
        .place = box_at({0, 0}, {4, 4}, {260, 110}),
        .pointer = Pointer::ignore,
        .style = bronze_frame({10, 7}),
    }(column{.gap = 0}(
        row{.min_size = {0, 16}}(
            space{
                .share = 1,
                .clipping = Clipping::rect}(name_label = text("NameLabel", gc.game_manager.player_name, 14, GOLD)),
            level_label = text("LevelLabel", translated("HUD_LEVEL", 1), 12, GOLD)
        ),
        separator{.color = faint(BORDER, 0.6f)},
        gauge_row(
            26,
            text("", "HP", 11, {1, 0.4f, 0.3f}),
            {0.12f, 0.08f, 0.04f, 0.95f},
            hp_bar = gauge("HPBar", HEALTH, 100),
            _hp_label = figures("HPLabel", "100 / 100")
        ),
        space{.min_size = {0, 4}},
        gauge_row(
            24,
            text("", "MP", 11, {0.4f, 0.6f, 1}),
            {0.04f, 0.06f, 0.12f, 0.95f},
            mp_bar = gauge("MPBar", MAGIC, 100),
            _mp_label = figures("MPLabel", "100 / 100")
        ),
        row{.place = pinned({1, 0.5f}),
            .min_size = {0, 16},
            .gap = 0}(text("", "Vazo: "), _vazo_label = text("VazoLabel", "0"))
    )));
}

void GameHUD::add_experience() {
    add(separator{.place = stretched({0, 1}, {1, 1}, {2, -62, 2, 61}), .color = faint(BORDER, 0.6f)});

    constexpr float CAP = 16;
    // Reaches from 60 to 46 above the lower edge. The bottom bar is 46 high and the chat ends at
    // 60, so the strip fits exactly between them; whoever changes one of these heights has to
    // change the others.
    Control& strip = add(space{
        .place = stretched({0, 1}, {1, 1}, {2, -60, 2, 46}),
    });
    const auto slot = [](const std::string& part) {
        return _carica_texture_ui(PICTURES + "gauges/pattern/gauge_slot_" + part + ".png");
    };
    // The ends are drawn only if there is a middle, and each of them may be missing by itself. The
    // middle leaves 16 free on both sides for them and is repeated rather than stretched.
    if (const Picture centre = slot("center")) {
        if (const Picture left = slot("left"))
            strip.add(picture_box{.place = stretched({0, 0}, {0, 1}, {0, 0, -CAP, 0}), .picture = left});
        strip.add(picture_box{
            .place = stretched({0, 0}, {1, 1}, {CAP, 0}),
            .picture = centre,
            .fit = Fit::tile,
        });
        if (const Picture right = slot("right"))
            strip.add(picture_box{.place = stretched({1, 0}, {1, 1}, {-CAP, 0, 0, 0}), .picture = right});
    }
    progress_bar bar = gauge("EXPBar", EXPERIENCE, 0);
    // The place has to be set while the bar is still a description: it is moved into the strip
    // below, and from then on exp_bar is the way to reach it.
    bar.place = stretched({0, 0}, {1, 1}, {2, 1});
    strip.add(exp_bar = std::move(bar));

    label words = figures("EXPLabel", "EXP 0.0%", 10);  // the quickslots cover the middle
    words.place = stretched({0, 0}, {1, 1}, {8, 0});
    words.align = Align::right;
    strip.add(_exp_label = std::move(words));
}

void GameHUD::add_bottom_bar() {
    // The "%s" is the folder alone, so state 0 is "Assets/Textures/UI/bio/button_0.png".
    const auto look = [](int state) { return _carica_texture_ui(fill_text("%sbio/button_%d.png", PICTURES, state)); };
    const Picture looks[] = {look(0), look(1), look(2)};
    // All three pictures or none: with one missing, a button would lose its look as soon as the
    // pointer touched it.
    const bool pictures = looks[0] && looks[1] && looks[2];
    const auto state = [&](int i) {
        return ButtonStyle::Look{{.picture = looks[i], .tint = {1.6f, 1.4f, 1.1f}}, {1, 0.92f, 0.55f}};
    };
    // There is no picture of its own for a disabled button, so it looks like a normal one.
    const ButtonStyle
        style = pictures ? ButtonStyle{.normal = state(0), .hover = state(1), .pressed = state(2), .disabled = state(0)}
                         : button_style();
    // As the buttons can't take the focus, a click on one leaves it where it was, for example in
    // the chat.
    const auto command = [&](const std::string& caption, Signal<> pressed, const std::string& name = "") {
        return button{
            .name = name,
            .place = centred,  // rather than as high as the quickslots
            .min_size = {50, pictures ? 24.0f : 30.0f},
            .text = caption,
            .font_size = 10,
            .bold = true,
            .style = style,
            .focusable = false,
            .pressed = std::move(pressed),
        };
    };
    // The outer space is as wide as the screen, while the panel in its middle takes its size from
    // what it holds. The QuickslotBar is handed over to the row, and quickslots only refers to it;
    // entered() relies on it being there. Three of the buttons toggle a window by its name, the
    // last one emits menu_opened.
    add(space{
        .name = "BottomBar",
        .place = stretched({0, 1}, {1, 1}, {0, -46, 0, 0}),
    }(space{}(panel{.place = pinned({0.5f, 1}), .style = bronze_frame({8, 3})}(row{.gap = 5}(  // it grows upwards
        quickslots = std::make_unique<QuickslotBar>(gc.items),
        separator{.place = centred, .min_size = {2, 40}, .thickness = 2, .color = faint(BORDER, 0.7f)},
        row{.gap = 3}(
            command("INV", {&gc, &GameClient::mobile_toggle_window, "inventory"}),
            command("PG", {&gc, &GameClient::mobile_toggle_window, "character"}),
            command("SK", {&gc, &GameClient::mobile_toggle_window, "skills"}),
            command("ESC", {this, [this] { menu_opened.emit(); }}, "MenuButton")
        )
    )))));
}

namespace {

// Where the parts of the target's panel lie, and how large its texts are.
struct TargetMeasures {
    Sides name, gauge, health;  // from its upper edge, and from its lower one
    float name_size, health_size;
};
// Negative numbers reach across from the edge that the part hangs on: {8, 6, 8, -26} is a name
// from 6 to 26 below the upper edge, {8, -23, 8, 8} a gauge from 23 to 8 above the lower one.
constexpr TargetMeasures FOR_MOUSE = {{8, 6, 8, -26}, {8, -23, 8, 8}, {8, -23, 8, 8}, 13, 10};
// The name has a right margin of 44 instead of 12 because the close button is in that corner.
constexpr TargetMeasures FOR_FINGERS = {{12, 8, 44, -32}, {12, -26, 12, 12}, {12, -28, 12, 10}, 17, 12};

BarStyle target_gauge() {
    BarStyle bar = _crea_barra_kalvo2({0.85f, 0.2f, 0.1f}, {0.15f, 0.05f, 0.05f, 0.9f});
    bar.fill.fill_below = {0.5f, 0.08f, 0.05f};
    if (!is_touch_ui()) return bar;
    const Picture liquid = _carica_texture_ui(PICTURES + "pattern/gauge_red.png");
    const Picture slot = _carica_texture_ui(PICTURES + "pattern/gauge_slot_center.png");
    // Replaces the whole fill, including the second colour set above. Each picture is used by
    // itself, so if one is missing that part keeps its plain colours.
    if (liquid) bar.fill = {.picture = liquid, .tiled = true};
    if (slot) bar.bg = {.picture = slot, .tiled = true};
    return bar;
}

}  // namespace

void GameHUD::add_target() {
    const TargetMeasures& measures = is_touch_ui() ? FOR_FINGERS : FOR_MOUSE;
    const BarStyle bar = target_gauge();
    label target_name = centred_text("TargetName", "", measures.name_size, ENEMY);
    target_name.place = stretched({0, 0}, {1, 0}, measures.name);
    target_name.bold = true;
    // A name that is too long for the panel ends in an ellipsis instead of running over the edge.
    target_name.ellipsis = true;
    if (is_touch_ui()) target_name.outline = 2;
    label health = figures("TargetHPLabel", "100%", measures.health_size);
    health.place = stretched({0, 1}, {1, 1}, measures.health);
    // Hidden until show_target fills it in. The health label comes after the bar, so that it lies
    // on it.
    add(target_panel =
            panel{
                .name = "TargetPanel",
                .place = box_at({0.5f, 0}, {-130, 4}, {130, 58}),
                .visible = false,
                .style = HudChat::dark_panel(),
            }(_target_name = std::move(target_name),
              _target_hp_bar =
                  progress_bar{
                      .name = "TargetHPBar",
                      .place = stretched({0, 1}, {1, 1}, measures.gauge),
                      .value = 100,
                      .under = bar.bg,
                      .fill = bar.fill,
                  },
              _target_hp_label = std::move(health)));
    if (!is_touch_ui()) return;
    // Goes through leave_target, so the rest of the client hears that the target was given up,
    // which hide_target alone wouldn't tell.
    target_panel->add(button{
        .name = "MobileTargetClose",
        .place = pinned({1, 0}, {-6, 6}),
        .min_size = {40, 40},
        .style = Kalvo2Ui::pulsante_sub("close_button_0"),
        .focusable = false,
        .pressed = {this, [this] { leave_target(); }},
    });
}

void GameHUD::add_minimap() {
    const auto square = [](const std::string& name, float size, Color color) {
        return panel{
            .name = name,
            .place = centred,
            .min_size = Vec2(size),
            .pointer = Pointer::ignore,
            .style = BoxStyle{.fill = color},
        };
    };
    const auto letter = [](const std::string& word, Vec2 edge) {
        label made = centred_text("", word, 9, {0.9f, 0.8f, 0.5f});
        // Moves the letter one unit inwards from its edge: {0.5, 0} gives {0, 1}, which is down,
        // and {1, 0.5} gives {-1, 0}, which is to the left.
        made.place = pinned(edge, (Vec2(0.5f) - edge) * 2.0f);
        made.min_size = {11, 11};
        made.outline = 1.5f;
        return made;
    };
    const auto line = [] { return separator{.place = centred, .min_size = {24, 1}, .color = BORDER}; };
    label title = centred_text("", "MAPPA", 11, GOLD);
    title.share = 1;

    // mostra_menu_bersaglio reads the place of this panel to end the target's menu beside it, so
    // moving the map moves that limit as well.
    minimap = add(panel{
        .name = "MinimapPanel",
        .place = box_at({1, 0}, {-174, 4}, {-4, 194}),
        .pointer = Pointer::ignore,
        .style = bronze_frame({}),
    }(row{.place = stretched({0, 0}, {1, 0}, {10, 4, 10, -20})}(line(), std::move(title), line()),
      gc._minimap_view =
          control{
              .place = box_at({0, 0}, {5, 20}, Vec2(5, 20) + MinimapView::VIEW_SIZE),
              .clipping = Clipping::rect,
          },
      column{.place = stretched({0, 1}, {1, 1}, {4, -22, 4, 7}), .gap = 0}(
          label{.name = "MinimapZone", .visible = false},
          _coords_label = centred_text("MinimapCoords", "0, 0", 11)
      )));

    Control& map = *gc._minimap_view;
    map.add(panel{
        .name = "MinimapBG",
        .pointer = Pointer::ignore,
        .style = BoxStyle{.fill = {0.05f, 0.08f, 0.03f, 0.96f}},
    });
    // Stands between background and border because later children lie above earlier ones: what
    // this call adds to the view stays below the border, the letters and the player's mark.
    gc._update_minimap_for_map(gc.map_manager);
    map.add(panel{
        .pointer = Pointer::ignore,
        .style = BoxStyle{.border = faint(BORDER, 0.55f), .border_width = 1},
    });
    map.add(letter("N", {0.5f, 0}));
    map.add(letter("S", {0.5f, 1}));
    map.add(letter("E", {1, 0.5f}));
    map.add(letter("O", {0, 0.5f}));
    // The mark is fixed to the middle of the view: a faint square of 13 as a glow, and a strong
    // one of 5 on top of it.
    map.add(
        gc._minimap_mark = space{.place = centred}(
            square("", 13, {1, 0.9f, 0.3f, 0.35f}),
            square("MinimapPlayer", 5, {1, 0.85f, 0.2f})
        )
    );
}
