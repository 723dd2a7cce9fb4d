// What the display shows of a fight: what one can do with a targeted player, and how many blows have followed each
// other.
#include "src/Services/locale.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

void GameHUD::mostra_menu_bersaglio(const std::vector<TargetMenuEntry>& pulsanti) {
    const float gap = for_fingers(4, 8);
    // Made at the first call, so other methods have to expect that there is no menu yet.
    if (!_target_menu) _target_menu = add(wrapping_row{.name = "MenuBersaglio", .gap = gap});
    const Place panel = target_panel->place, map = minimap->place;
    // The row begins below the left edge of the target's panel and ends beside the map. With a gap
    // of 4, the panel's lower edge at 58 puts it at 62, and the map's left edge at -174 ends it at
    // -178 from the right.
    const float below = panel.end_offset.y + gap;
    _target_menu->place = Place{
        .parent_point = panel.parent_point,
        .offset = {panel.offset.x, below},
        .parent_end = map.parent_point,  // what has no room beside the map goes on below
        .end_offset = {map.offset.x - gap, below},
    };
    _target_menu->visible = !pulsanti.empty() && target_panel->visible;
    // Only the keys are compared. The new entries are stored even if the keys are the same, so the
    // buttons that stay get the new actions.
    const bool same = std::ranges::equal(_offered, pulsanti, {}, &TargetMenuEntry::key, &TargetMenuEntry::key);
    _offered = pulsanti;
    if (same) return;  // a button that is being pressed stays
    for (Node* old : _target_menu->children()) old->free();
    // Each button keeps its index rather than its action, and looks it up when pressed, which
    // gives the latest one. The entry is copied first, because an action that changes the menu
    // would otherwise destroy itself while it runs.
    for (size_t i = 0; i < pulsanti.size(); ++i)
        _target_menu->add(button{
            .min_size = {0, for_fingers(0, 40)},
            .text = translated(pulsanti[i].key),
            .font_size = for_fingers(12, 16),
            .focusable = false,
            .pressed = {this, [this, i] { TargetMenuEntry(_offered[i]).action(); }},  // which may change the menu
        });
}

void GameHUD::let_target_show(bool shows) {
    const Pointer pointer = shows ? Pointer::stop : Pointer::ignore;
    target_panel->pointer = pointer;
    for (Control* part : std::initializer_list<Control*>{target_panel, _target_menu}) {
        if (!part) continue;
        // Made transparent rather than invisible, so that visible still tells whether there is a
        // target. The buttons need their own pointer setting, as they would still catch presses.
        part->tint = Color(1, 1, 1, shows ? 1 : 0);
        for (Button* pressed : part->children<Button>()) pressed->pointer = pointer;
    }
}

void GameHUD::show_combo(int level) {
    constexpr int MOST = 8;
    if (!_combo_label) {
        const bool touch = is_touch_ui();
        _combo_label = add(label{
            .name = "ComboLabel",
            .place = touch ? Place{.parent_point = {0.5f, 0}, .offset = {-100, 96}}
                           : Place{.parent_point = {1, 0.5f}, .offset = {-250, -60}},
            .min_size = {200, 50},
            .font_size = touch ? 28.0f : 36.0f,
            .font = Kalvo2Ui::TITLE_FONT,
            .bold = true,
            .align = Align::centre,
            .outline = 4,
            .outline_color = {0.1f, 0, 0},
        });
        // Scaling starts from the middle, so the label grows evenly to all sides.
        _combo_label->pivot = Vec2(0.5f);
    }
    // The Task of the previous combo would otherwise hide the label too early for this one.
    _combo_shows.stop();
    _combo_label->visible = level > 1;
    if (level <= 1) return;
    // Runs from 0 at level 2 to 1 at level 8, and turns the colour from yellow to red: level 5
    // gives 0.5, so green is 0.5 and blue 0.05. Beyond 8 it goes on rising, and the lower bound of
    // 0 below keeps the colour valid.
    const float heat = float(level - 2) / (MOST - 2);
    _combo_label->text = fill_text("COMBO x%d", level);
    _combo_label->color = Color(1, std::max(0.8f - 0.6f * heat, 0.0f), std::max(0.1f - 0.1f * heat, 0.0f));
    _combo_shows = show_for_a_while(_combo_label);
}

Task GameHUD::show_for_a_while(Ref<Label> combo) {
    constexpr double POP = 0.15, SHOWN = 1.5;
    const auto grow = [combo](double scale) { combo->scale = float(scale); };
    grow(1.5);
    co_await slide(1.5, 1, POP, grow);
    // The shrinking counts as part of the time: 0.15 seconds and 1.35 more make 1.5.
    co_await seconds(SHOWN - POP);
    combo->visible = false;
}
