#include "src/UI/Character/character_status_ui.h"

#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

using Record = CharacterStatusRecord;

struct Stat {
    const char* name;
    i64 Record::*value;
    int point;
};
constexpr Stat STATS[] = {
    {"STR", &Record::strength, POINT_ST},
    {"DEX", &Record::dexterity, POINT_DX},
    {"VIT", &Record::vitality, POINT_HT},
    {"INT", &Record::intelligence, POINT_IQ},
};

// What follows from them, and from what he wears.
constexpr struct {
    const char* key;
    std::string (*written)(const Record& data);
} DERIVED[] = {
    {"STAT_TOOLTIP_ATT", [](const Record& data) { return data.attack; }},
    {"STAT_TOOLTIP_DEF", [](const Record& data) { return std::to_string(data.defence); }},
    {"STAT_TOOLTIP_MAG_ATT", [](const Record& data) { return std::to_string(data.magic_attack); }},
    {"STAT_TOOLTIP_MAG_DEF", [](const Record& data) { return std::to_string(data.magic_defence); }},
    {"STAT_TOOLTIP_ATT_SPEED", [](const Record& data) { return std::to_string(data.attack_speed); }},
    {"STAT_TOOLTIP_MOVE_SPEED", [](const Record& data) { return std::to_string(data.move_speed); }},
    {"STAT_TOOLTIP_CAST_SPEED", [](const Record& data) { return std::to_string(data.cast_speed); }},
};

}  // namespace

CharacterStatusUI::CharacterStatusUI()
    : DraggableWindow({.name = "CharacterStatusUI", .place = centred, .visible = false}) {
    _stats.resize(std::size(STATS));
    _plus.resize(std::size(STATS));
    _derived.resize(std::size(DERIVED));
    const auto derived = [this](int number) {
        return row{}(small_text(testo(DERIVED[number].key)), _derived[size_t(number)] = value("0"));
    };
    add(board{
        .min_size = {260, 0},
        .title = interfaccia("CHARACTER_MAIN"),
        .close = {this, &CharacterStatusUI::hide_window},
    }(column{.gap = 4}(  // a larger one, and it no longer fits on the smallest screen
        row{.gap = 8}(
            _name = label{.share = 1, .text = "---", .font_size = 16, .color = GOLD, .ellipsis = true},
            _level = label{.text = formatta("INTRO_SELECT_LEVEL", 0)}
        ),
        gauge(_exp, "EXP", {0.35f, 0.6f, 0.9f}, {0.15f, 0.3f, 0.55f}),
        gauge(_hp, "HP", {0.75f, 0.25f, 0.2f}, {0.4f, 0.1f, 0.08f}),
        gauge(_mp, "MP", {0.3f, 0.45f, 0.85f}, {0.12f, 0.2f, 0.5f}),
        barra_orizzontale{},
        each(std::size(STATS), [this](int number) { return stat(size_t(number)); }),
        row{}(small_text(translated("MOB_STAT_POINTS"), GOLD), _stat_points = value("0")),
        barra_orizzontale{},
        each(std::size(DERIVED), derived),
        barra_orizzontale{},
        row{}(small_text("Vazo:", GOLD), _gold = value("0")),
        button{
            .place = centred,
            .text = interfaccia("CLOSE"),
            .font_size = FONT_SIZE,
            .style = pulsante_sub("large_button_0"),
            .pressed = {this, &CharacterStatusUI::hide_window},
        }
    )));
}

std::unique_ptr<ProgressBar> CharacterStatusUI::gauge(Gauge& gauge, const char* name, Color above, Color below) {
    auto made = bar(above, below);
    made.min_size = {0, 18};
    return gauge.bar = std::move(made
           )(gauge.text = label{
                 .place = centred,
                 .text = fill_text("%s: 0 / 0", name),
                 .font_size = FONT_SIZE,
                 .outline = 1.5f,
             });
}

std::unique_ptr<Row> CharacterStatusUI::stat(size_t number) {
    const auto spend = [this, point = STATS[number].point] {
        if (_shown.stat_points > 0) stat_point_allocated.emit(point);
    };
    return row{.gap = 8}(
        small_text(STATS[number].name),
        _stats[number] = value("0"),
        _plus[number] = button{.min_size = {24, 20}, .text = "+", .disabled = true, .pressed = {this, spend}}
    );
}

void CharacterStatusUI::Gauge::show(i64 value, i64 most, std::string written) {
    bar->most = float(most);
    bar->value = float(value);
    text->text = std::move(written);
}

void CharacterStatusUI::update_data(const CharacterStatusRecord& data) {
    _shown = data;
    _name->text = data.name;
    _level->text = formatta("INTRO_SELECT_LEVEL", data.level);
    if (data.next_exp > 0) {
        const double percent = 100 * double(data.exp) / double(data.next_exp);
        _exp.show(data.exp, data.next_exp, fill_text("EXP: %.1f%%", percent));
    }
    _hp.show(data.hp, data.max_hp, fill_text("HP: %d / %d", data.hp, data.max_hp));
    _mp.show(data.mp, data.max_mp, fill_text("MP: %d / %d", data.mp, data.max_mp));
    for (size_t i = 0; i < std::size(STATS); ++i) {
        _stats[i]->text = std::to_string(data.*STATS[i].value);
        _plus[i]->disabled = data.stat_points <= 0;
    }
    _stat_points->text = std::to_string(data.stat_points);
    for (size_t i = 0; i < std::size(DERIVED); ++i) _derived[i]->text = DERIVED[i].written(data);
    _gold->text = grouped(data.gold);
}
