/*
 * Shows a dungeon run and counts its time down. set_dungeon_info() starts a run by setting the
 * clock and hiding any boss, and update() then takes whole seconds off _remaining. Both the
 * caller's corrections and the countdown reach the label through show_time(), and the signal goes
 * out when the counting reaches zero.
 */
#include "src/Spare/Windows/dungeon_info_ui.h"

#include <algorithm>
#include <cmath>

#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

DungeonInfoUI::DungeonInfoUI()
    : DraggableWindow({.name = "DungeonInfoUI", .place = centred, .min_size = {260, 160}, .visible = false}) {
    const BoxStyle blood = {.fill = {0.7f, 0.15f, 0.1f}};
    add(board{.title = "Dungeon", .close = {this, &DungeonInfoUI::hide_window}}(column{.gap = 6}(
        _name = label{.text = "---", .color = GOLD, .align = Align::centre},
        row{.gap = 8}(label{.text = "Tempo:"}, _time = label{.text = "--:--"}),
        _floor = label{.visible = false},
        _boss = column{.visible = false}(
            row{.gap = 8}(label{.text = "Boss:", .color = RED}, _boss_text = label{}),
            _boss_bar = progress_bar{.min_size = {0, 12}, .fill = blood}
        )
    )));
}

void DungeonInfoUI::set_dungeon_info(const std::string& dname, int max_time, int floor) {
    _name->text = dname;
    _floor->text = fill_text("Piano: %d", floor);
    _floor->visible = floor > 0;
    update_timer(max_time);
    set_boss_hp(0, 0);
    show_window();
}

void DungeonInfoUI::update_timer(int remaining_secs) {
    _remaining = std::max(0, remaining_secs);
    _fraction = 0;
    show_time();
}

void DungeonInfoUI::set_boss_hp(int hp, int max_hp) {
    _boss->visible = max_hp > 0;
    // Leaves the hidden bar as it was and keeps the percentage below from dividing by zero.
    if (max_hp <= 0) return;
    _boss_bar->most = float(max_hp);
    _boss_bar->value = float(hp);
    _boss_text->text = fill_text("%d / %d (%.0f%%)", hp, max_hp, 100.0 * hp / max_hp);
}

void DungeonInfoUI::clear_dungeon() {
    _remaining = 0;
    hide_window();
}

void DungeonInfoUI::update(double delta) {
    if (_remaining == 0) return;
    _fraction += delta;
    const int passed = int(_fraction);
    if (passed == 0) return;
    // Only whole seconds are taken, so no time is lost between frames: 0.8 and a delta of 0.4 make
    // 1.2, which takes off one second and keeps 0.2.
    _fraction -= passed;
    _remaining = std::max(0, _remaining - passed);
    show_time();
    // Goes out once for a countdown, as the next frame returns at the top.
    if (_remaining == 0) dungeon_timer_expired.emit();
}

void DungeonInfoUI::show_time() {
    _time->text = fill_text("%02d:%02d", _remaining / 60, _remaining % 60);
    _time->color = _remaining > 0 && _remaining < 60 ? RED : theme.text;
}
