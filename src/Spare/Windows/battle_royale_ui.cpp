#include "src/Spare/Windows/battle_royale_ui.h"

#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Touch/mobile_hud.h"

namespace {

constexpr float BESIDE_MAP = -190;

Color time_color(int seconds) {
    if (seconds < 10) return {0.95f, 0.2f, 0.2f};
    return seconds < 30 ? Color(0.95f, 0.6f, 0.2f) : Color(0.9f, 0.6f, 0.3f);
}
Color place_color(int rank) {
    if (rank == 1) return {0.95f, 0.85f, 0.3f};
    return rank <= 3 ? Color(0.7f, 0.85f, 0.5f) : Color(0.7f, 0.6f, 0.45f);
}

}  // namespace

BattleRoyaleUI::BattleRoyaleUI() : Control(space{.name = "BattleRoyaleUI", .visible = false}) {
    const auto large = [](const std::string& text) {
        return label{.text = text, .font_size = 18, .bold = true, .outline = 1.5f};
    };
    add(panel{.place = pinned({0.5f, 0}, {0, for_fingers(8, MobileHUD::BELOW_TARGET)}), .pointer = Pointer::ignore}(row{
        .gap = 24}(_players = large("Giocatori: 0"), _time = large("--:--"))));
    _time->color = time_color(60);
    _feed = add<KillFeed>(
        Place{.parent_point = {1, 0.15f}, .own_point = {1, 0}, .offset = {BESIDE_MAP, 0}},
        theme.text
    );
    add(_placement = panel{.place = centred, .pointer = Pointer::ignore, .visible = false}(
            _place = label{.font_size = 48, .bold = true, .align = Align::centre, .outline = 2}
        ));
}

void BattleRoyaleUI::start_br(int total_players) {
    ++_match;
    visible = true;
    _placement->visible = false;
    update_alive_count(total_players);
}

void BattleRoyaleUI::update_alive_count(int count) { _players->text = fill_text("Giocatori: %d", count); }

void BattleRoyaleUI::set_phase_timer(int seconds) {
    if (seconds <= 0) return;
    _time->text = fill_text("%02d:%02d", seconds / 60, seconds % 60);
    _time->color = time_color(seconds);
}

void BattleRoyaleUI::update_zone(Vec2 safe_center, float safe_radius, Vec2 shrink_center, float shrink_radius) {
    safe_zone = {safe_center, safe_radius};
    shrinking_zone = {shrink_center, shrink_radius};
}

void BattleRoyaleUI::add_kill_feed(const std::string& killer, const std::string& victim) {
    _feed->tell(fill_text("%s ha eliminato %s", killer, victim));
}

// Unless the next match has begun meanwhile.
Task BattleRoyaleUI::show_placement(int rank, int total) {
    constexpr double SHOWS = 8;
    _place->text = rank == 1 ? "VITTORIA!" : fill_text("#%d / %d", rank, total);
    _place->color = place_color(rank);
    _placement->visible = true;
    const int match = _match;
    co_await seconds(SHOWS);
    if (match == _match) _placement->visible = visible = false;
}
