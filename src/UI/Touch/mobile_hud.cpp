/*
 * Takes over from the usual HUD: it hides that one's children except chat, target and buffs, adds
 * a status panel and a round map, and places the kept parts itself. _layout() sets what depends on
 * the safe area and the stored offsets, while update() calls it when the area has changed and then
 * arranges the buffs and follows the windows in every frame. Both need _area to be current, so the
 * layout comes first. Whether the buffs are unfolded is stored and read back at the start.
 */
#include "src/UI/Touch/mobile_hud.h"

#include <algorithm>

#include "engine/text/fill.h"
#include "src/Client/game_client.h"
#include "src/UI/Display/buff_strip.h"
#include "src/UI/Display/captcha_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Touch/minimappa_kalvo2.h"
#include "src/UI/Touch/mobile_layout.h"
#include "src/UI/Touch/stato_pg.h"

namespace {

// ---- What works on the character ----
constexpr size_t FOLDED = 5;  // so many show until the player wants to see all
// The strip is scaled as a whole, so an icon with its gap takes (26 + 2) * 1.35 = 37.8 on the
// screen.
constexpr float ICON = 26, GAP = 2, STRIP_SCALE = 1.35f, STEP = (ICON + GAP) * STRIP_SCALE;
constexpr float BELOW_STATUS = 26;
constexpr Vec2 ARROW = {78, 44};  // with room for a number
constexpr float ARROW_BOX = 36;

Place exactly(Rect rect) { return {.offset = rect.position, .end_offset = rect.position + rect.size}; }

}  // namespace

MobileHUD::MobileHUD(GameClient& game_client, GameHUD& hud)
    : Control(space{.name = "MobileHUD"}), gc(game_client), _hud(hud) {
    const Control* staying[] = {hud.chat, hud.target_panel, hud.buffs};
    // Hides what is there now; a child the HUD gets later isn't touched.
    for (Control* part : hud.children<Control>())
        if (!std::ranges::count(staying, part)) part->visible = false;

    _status = add<StatoPG>(gc);
    // The HUD's own pointer is led to the new map too, so whoever goes through the HUD reaches
    // this one.
    hud.minimap = _mm_root = add<MinimappaKalvo2>(gc);
    _freccia_affect = add(painting{
        .name = "AffectFreccia",
        .pointer = Pointer::stop,
        .visible = false,
        .paint = {this, [this](const Canvas& canvas, Vec2) { draw_arrow(canvas); }},
        .pointed =
            {this,
             [this](const PointerEvent& event) {
                 if (event.kind == PointerEvent::press && event.button == 1) apri_affect(!_affects_open);
             }},
    }(_more_affects = label{.place = stretched({0, 0}, {1, 1}, {ARROW_BOX + 8, 0, 0, 0}), .font_size = 16, .outline = 2}
    ));
    // Set directly, since apri_affect() would write the value just read back to the file.
    _affects_open = MobileLayout::valore("affect", "aperto", false);
    _layout();
}

// Static and worked out from the safe area alone, so MobileControls can put its menu below the map
// without asking for this object.
Rect MobileHUD::rect_minimappa() {
    const Rect area = safe_area(MARGINS);
    return {{area.end().x - MinimappaKalvo2::SIZE.x, area.position.y}, MinimappaKalvo2::SIZE};
}

HudChat& MobileHUD::pannello_chat() const { return *_hud.chat; }

// ---- Places ----

void MobileHUD::_layout() {
    _area = safe_area(MARGINS);
    const Vec2 corner = _area.position;
    _status->place = top_left(corner);
    // From its corner of the screen, as on a desktop.
    _mm_root->place = Place{.parent_point = {1, 0}, .offset = rect_minimappa().position - Vec2(screen.size.x, 0)};
    // In the middle, unless a notch has moved the player's state there.
    const float beside_status = corner.x + StatoPG::WIDTH + 8 - screen.size.x / 2;
    const Vec2 target = {std::max(-TARGET.x / 2, beside_status), corner.y};
    _hud.target_panel->place = Place{.parent_point = {0.5f, 0}, .offset = target, .end_offset = target + TARGET};

    // Beside the stick, which grows with the screen.
    constexpr Vec2 CHAT = {470, 152};
    constexpr float LEAST_WIDTH = 220, ABOVE_EDGE = 6;
    const float unit = MobileLayout::unit();
    const float left = corner.x + 3.1f * unit;
    // On a screen 720 high the unit is 80: the chat begins 248 from the area's left edge and stops
    // 416 before its right one, unless less than the least width would remain.
    const float right = std::min(left + CHAT.x, _area.end().x - 5.2f * unit);
    const Rect chat = {
        {left, _area.end().y - ABOVE_EDGE - CHAT.y},
        {std::max(right - left, LEAST_WIDTH), CHAT.y},
    };
    scost_chat = MobileLayout::scostamento_dentro("chat", chat, _area);
    _hud.chat->place = exactly({chat.position + scost_chat, chat.size});

    // An open window was fitted to the former places, so it is fitted again once all others are
    // set.
    if (finestra_aperta()) fit(*_finestra_attiva);
}

void MobileHUD::update(double) {
    if (_area != safe_area(MARGINS)) _layout();
    arrange_affects();
    // Before the lines that ask finestra_aperta(), so that they go by this frame's windows.
    watch_windows();
    keep_clear_of_buttons();
    _hud.let_target_show(!finestra_aperta());
    constexpr float BELOW = 60;
    if (is_shown(gc.captcha_ui)) gc.captcha_ui->stand_at(_area.position + Vec2(0, StatoPG::HEIGHT + BELOW));
}

// ---- What works on the character ----

void MobileHUD::arrange_affects() {
    const Vec2 corner = _area.position + Vec2(2, StatoPG::HEIGHT + BELOW_STATUS);
    const float room = (screen.size.x - TARGET.x) / 2 - 12 - corner.x - 44;
    // The last icon needs no gap, so one is added to the room: 380 + 2.7 over 37.8 gives ten
    // icons. A negative room becomes 0 before the conversion to an unsigned number, and a row
    // never has fewer than five.
    const size_t in_a_row = std::max(FOLDED, size_t(std::max(0.0f, room + GAP * STRIP_SCALE) / STEP));
    // The width is in the strip's own pixels, before its scale: ten icons take 10 * 28 - 2 = 278.
    _hud.buffs->place = Place{
        .offset = corner,
        .end_offset = corner + Vec2(float(in_a_row) * (ICON + GAP) - GAP, 0),
    };
    _hud.buffs->scale = STRIP_SCALE;

    const std::vector<Panel*> icons = _hud.buffs->children<Panel>();
    for (size_t i = 0; i < icons.size(); ++i) icons[i]->visible = _affects_open || i < FOLDED;
    const size_t in_first_row = std::min(icons.size(), _affects_open ? in_a_row : FOLDED);
    // Icons are 35.1 high on the screen and the arrow's box 44, so it starts 4.45 higher to share
    // their middle line.
    const Vec2 beside = {float(in_first_row) * STEP, (ICON * STRIP_SCALE - ARROW.y) / 2};
    _freccia_affect->place = exactly({corner + beside, ARROW});
    _freccia_affect->visible = icons.size() > FOLDED;
    // Eight icons give "+3" when folded. With five or fewer the number makes no sense, but then
    // the arrow that carries it is hidden.
    _more_affects->text = _affects_open ? "" : fill_text("+%d", int(icons.size()) - int(FOLDED));
}

// The icons themselves follow in the next arrange_affects().
void MobileHUD::apri_affect(bool aperti) {
    _affects_open = aperti;
    MobileLayout::imposta("affect", "aperto", aperti);
    looks_changed(*_freccia_affect);
}

void MobileHUD::draw_arrow(const Canvas& canvas) const {
    const Rect box = {Vec2(4), Vec2(ARROW_BOX)};
    canvas.picture(box, Kalvo2Ui::sub_public("Slot_Base"));
    const Vec2 middle = box.position + box.size / 2.0f;
    // Mirrors the triangle: folded its tip lies 8 to the right of the middle, unfolded 8 to the
    // left.
    const float way = _affects_open ? -1 : 1;
    const Vec2 triangle[] = {{-6 * way, -9}, {8 * way, 0}, {-6 * way, 9}};
    Vec2 points[3];
    std::ranges::transform(triangle, points, [middle](Vec2 point) { return middle + point; });
    canvas.polygon(points, Kalvo2Ui::GOLD);
}

// What is hidden counts as 0, so without buffs the answer is the line just below the status panel.
float MobileHUD::below_affects() const {
    const auto end = [](const Control* control) {
        return is_shown(control) ? control->on_screen(control->size()).y : 0;
    };
    return std::max({_area.position.y + StatoPG::HEIGHT + BELOW_STATUS, end(_hud.buffs), end(_freccia_affect)});
}
