#include "src/Spare/Windows/combat_zone_ui.h"

#include <algorithm>

#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Touch/mobile_hud.h"

namespace {

constexpr Color COLOR_GOLD = {0.9f, 0.78f, 0.35f}, COLOR_GOLD_BORDER = {0.55f, 0.42f, 0.15f, 0.9f};
constexpr Color COLOR_DARK_BG = {0.08f, 0.06f, 0.04f, 0.85f}, COLOR_TEXT = {0.85f, 0.8f, 0.65f};
constexpr Color BLOOD = {0.95f, 0.35f, 0.25f};

// With fingers the upper edge is taken by the player's state and his target.
Place place_of_ranking() {
    if (!is_touch_ui()) return pinned({0, 0}, {270, 8});
    return {.parent_point = {0.5f, 0}, .own_point = {1, 0}, .offset = {-4, MobileHUD::BELOW_TARGET}};
}
Place place_of_state() {
    if (!is_touch_ui()) return pinned({0.5f, 0}, {50, 8});
    return {.parent_point = {0.5f, 0}, .offset = {4, MobileHUD::BELOW_TARGET}};
}

BoxStyle frame() {
    return {.fill = COLOR_DARK_BG, .border = COLOR_GOLD_BORDER, .border_width = 1, .radius = 3, .padding = {12, 8}};
}
label text(const std::string& words, Color color = COLOR_TEXT) { return {.text = words, .color = color}; }

}  // namespace

CombatZoneUI::CombatZoneUI() : Control(space{.name = "CombatZoneUI", .visible = false}) {
    const auto cell = [](Ref<Label>& cell_of, const std::string& words, float width, Color color) {
        label made = text(words, color);
        made.min_size = {width, 0};
        made.ellipsis = true;
        return cell_of = std::move(made);
    };
    const auto ranking = [&](int place) {
        Row& made = _rows[size_t(place)];
        return row{.gap = 8}(
            cell(made.name, fill_text("%d. ---", place + 1), 130, COLOR_TEXT),
            cell(made.kills, "0 uccisioni", 80, COLOR_TEXT),
            cell(made.score, "0", 44, COLOR_GOLD)
        );
    };
    add(panel{.place = place_of_ranking(), .pointer = Pointer::ignore, .style = frame()}(column{
        .gap = 2}(text("Classifica", COLOR_GOLD), each(int(MAX_RANKINGS), ranking))));
    add(column{.place = place_of_state(), .gap = 6}(
        panel{.pointer = Pointer::ignore, .style = frame()}(row{
            .gap = 20}(_time = text("00:00", COLOR_GOLD), _score = text("Punti: 0"), _rank = text("Classifica: --"))),
        _entry =
            button{
                .place = centred,
                .min_size = {150, for_fingers(28, 44)},
                .text = "Entra in Zona",
                .pressed = {this, &CombatZoneUI::press}},
        _result = panel{.min_size = {260, 0}, .visible = false, .style = frame()}(
            _result_text = label{.font_size = 16, .color = COLOR_GOLD, .align = Align::centre, .wrap = true}
        )
    ));
    _feed = add<KillFeed>(pinned({1, 0}, {-190, 8}), BLOOD);
}

void CombatZoneUI::start_combat_zone(int duration) {
    _left = duration;
    _passed = 0;
    _runs = true;
    set_in_zone(true);
    _result->visible = false;
    visible = true;
    show_time();
}

void CombatZoneUI::update_score(int my_score, int my_rank) {
    _score->text = fill_text("Punti: %d", my_score);
    _rank->text = fill_text("Classifica: #%d", my_rank);
}

void CombatZoneUI::update_rankings(const std::vector<CombatZoneRankEntry>& rankings) {
    for (size_t i = 0; i < _rows.size(); ++i) {
        const CombatZoneRankEntry entry = i < rankings.size() ? rankings[i] : CombatZoneRankEntry();
        _rows[i].name->text = fill_text("%d. %s", i + 1, entry.name);
        _rows[i].kills->text = fill_text("%d ucc.", entry.kills);
        _rows[i].score->text = std::to_string(entry.score);
    }
}

void CombatZoneUI::add_kill_feed(const std::string& killer, const std::string& victim) {
    _feed->tell(killer + " -> " + victim);
}

void CombatZoneUI::end_combat_zone(int final_rank, int final_score) {
    _runs = false;
    set_in_zone(false);
    _result_text->text = fill_text(
        "Zona Combattimento Terminata!\nClassifica Finale: #%d\nPunteggio: %d",
        final_rank,
        final_score
    );
    _result->visible = true;
}

void CombatZoneUI::set_in_zone(bool in_zone) {
    _in_zone = in_zone;
    _entry->text = in_zone ? "Esci dalla Zona" : "Entra in Zona";
}

void CombatZoneUI::press() {
    set_in_zone(!_in_zone);
    combat_zone_action.emit(_in_zone ? "enter" : "exit");
}

// One second in a frame, however long that was: the next ones catch up.
void CombatZoneUI::update(double delta) {
    if (!_runs || _left <= 0) return;
    _passed += delta;
    if (_passed < 1) return;
    _passed -= 1;
    _runs = --_left > 0;
    show_time();
}

void CombatZoneUI::show_time() { _time->text = fill_text("%02d:%02d", _left / 60, _left % 60); }
