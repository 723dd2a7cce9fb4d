#include "src/Spare/Windows/battle_pass_ui.h"

#include <algorithm>

#include "engine/text/utf8.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr const char* CHOOSE_ONE = "Seleziona un tier per i dettagli";
constexpr Color GREEN = {0.5f, 0.85f, 0.45f};
constexpr size_t REWARD_LETTERS = 4;

ButtonStyle tier_style(Color border, float width, Color text) {
    ButtonStyle style = theme.slot;
    for (ButtonStyle::Look* look : {&style.normal, &style.hover, &style.pressed}) {
        look->box.border = border;
        look->box.border_width = width;
        look->text = text;
    }
    return style;
}

}  // namespace

BattlePassUI::BattlePassUI() : DraggableWindow({.name = "BattlePassUI", .pointer = Pointer::ignore, .visible = false}) {
    add(board{
        .place = centred,
        .min_size = {480, 0},
        .title = "Battle Pass",
        .close = {this, &BattlePassUI::hide_window},
    }(_tabs = tabs{.titles = {"Missioni", "Ricompense"}}(missions_page(), rewards_page())));
    clear();
}

std::unique_ptr<Control> BattlePassUI::missions_page() {
    constexpr float ROW_HEIGHT = 56, GAP = 4;
    const auto mission = [this](int number) {
        Row& made = _rows[size_t(number)];
        progress_bar progress = bar({0.75f, 0.6f, 0.25f}, {0.4f, 0.3f, 0.1f});
        progress.share = 1;
        return made.all = panel{.min_size = {0, ROW_HEIGHT}, .style = theme.field.normal}(row{.gap = 8}(
                   column{.share = 1, .gap = 1}(
                       made.name = label{.font_size = 13, .color = GOLD, .ellipsis = true},
                       made.description = label{.font_size = 11, .color = GREY, .ellipsis = true},
                       row{.gap = 8}(
                           made.bar = std::move(progress),
                           made.progress = label{.min_size = {84, 0}, .font_size = 11, .align = Align::right}
                       )
                   ),
                   made.reward = button{.place = centred, .min_size = {52, 40}, .text = "?", .style = theme.slot}
               ));
    };
    const auto arrow = [this](const char* text, int by) {
        return button{.share = 1, .text = text, .pressed = {this, &BattlePassUI::scroll, by}};
    };
    return row{.gap = 8}(
        column{.min_size = {0, VISIBLE_MISSIONS * (ROW_HEIGHT + GAP) - GAP}, .share = 1, .gap = GAP}(
            each(VISIBLE_MISSIONS, mission)
        ),
        column{.gap = 4}(arrow("▲", -1), arrow("▼", 1))
    );
}

std::unique_ptr<Control> BattlePassUI::rewards_page() {
    constexpr int COLUMNS = 5;
    const auto tier = [this](int number) {
        Tier& made = _tiers[size_t(number)];
        return column{.share = 1, .gap = 2}(
            made.reward =
                button{
                    .min_size = {0, 40},
                    .font_size = FONT_SIZE,
                    .ellipsis = true,
                    .pressed = {this, &BattlePassUI::choose, number},
                },
            made.number = label{.text = fill_text("Tier %d", number + 1), .font_size = 11, .align = Align::centre}
        );
    };
    return column{.gap = 8}(
        grid{.columns = COLUMNS, .gap = 6}(each(MAX_TIERS, tier)),
        separator{},
        _detail = label{.min_size = {0, 34}, .wrap = true},
        _claim =
            button{.place = centred, .min_size = {140, 0}, .text = "Riscuoti", .pressed = {this, &BattlePassUI::claim}}
    );
}

void BattlePassUI::clear() {
    _tabs->chosen = 0;
    set_missions({});
    _current = 0;
    _chosen = NONE;
    set_rewards({});
    _detail->text = CHOOSE_ONE;
    _claim->disabled = true;
    hide_window();
}

// ---- Missions ----

void BattlePassUI::set_missions(const std::vector<BattlePassMission>& missions) {
    _missions = missions;
    _first = 0;
    show_missions();
}

void BattlePassUI::update_mission_progress(int index, int current, int total) {
    if (index < 0 || index >= std::ssize(_missions)) return;
    BattlePassMission& mission = _missions[size_t(index)];
    mission.current = current;
    mission.total = total;
    show_missions();
}

void BattlePassUI::scroll(int rows) {
    _first = std::clamp(_first + rows, 0, std::max(0, int(_missions.size()) - VISIBLE_MISSIONS));
    show_missions();
}

void BattlePassUI::show_missions() {
    for (size_t i = 0; i < _rows.size(); ++i) {
        const Row& row = _rows[i];
        const size_t index = size_t(_first) + i;
        row.all->visible = index < _missions.size();
        if (!row.all->visible) continue;
        const BattlePassMission& mission = _missions[index];
        row.name->text = mission.name;
        row.description->text = mission.description;
        row.bar->value = mission.total <= 0 ? 0 : 100.0f * float(mission.current) / float(mission.total);
        row.progress->text = fill_text("%d/%d", mission.current, mission.total);
        row.reward->text = cut_to_length(mission.reward_name, REWARD_LETTERS);
        row.reward->tooltip = mission.reward_name;
    }
}

// ---- Rewards ----

void BattlePassUI::set_rewards(const std::vector<BattlePassReward>& rewards) {
    _rewards = rewards;
    for (size_t tier = 0; tier < _tiers.size(); ++tier) {
        const BattlePassReward reward = tier < rewards.size() ? rewards[tier] : BattlePassReward();
        _tiers[tier].reward->text = reward.name;
        _tiers[tier].reward->tooltip = reward.description;
    }
    show_tiers();
}

void BattlePassUI::set_current_tier(int tier) {
    _current = tier;
    show_tiers();
}

void BattlePassUI::show_tiers() {
    for (int tier = 0; tier < MAX_TIERS; ++tier) {
        const auto& [reward, number] = _tiers[size_t(tier)];
        const bool reached = tier < _current, current = tier == _current;
        number->color = reached ? GREEN : current ? GOLD : DIM;
        reward->style = reached   ? tier_style(GREEN, 1, theme.text)
                        : current ? tier_style(GOLD, 2, GOLD)
                                  : tier_style(theme.line, 1, DIM);
    }
}

void BattlePassUI::choose(int tier) {
    _chosen = tier;
    _claim->disabled = tier >= _current;
    if (tier >= std::ssize(_rewards)) return;
    const std::string& description = _rewards[size_t(tier)].description;
    _detail->text = fill_text("Tier %d: %s", tier + 1, description.empty() ? "Nessuna descrizione" : description);
}

void BattlePassUI::claim() {
    if (_chosen != NONE) battle_pass_claim.emit(_chosen);
}
