/*
 * Shows a character's record as gauges and rows of numbers, with buttons to spend free points. Two
 * tables, STATS and DERIVED, decide the rows: the constructor builds one for each entry and keeps
 * its label at the same index, and update_data() later fills the labels by that index. A plus
 * button changes no number itself. It emits the point's type, and the new values appear with the
 * next update_data().
 */
#include "src/UI/Character/character_status_ui.h"

#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

using Record = CharacterStatusRecord;

// Ties a row to its field in the record through a pointer to member, and to the type of point that
// its button asks for. A new stat thus needs an entry here and a gem in the picture, but no new
// code in update_data().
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
    // A function instead of a pointer to member, since the fields differ: the attack is passed on
    // as it is, the others are turned into text.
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

// ---- How it looks ----

constexpr const char* SIGNS = "Assets/Textures/UI/game/windows/character_signs.png";

// Drawn at twice their size: a gem for each of STATS, and below them a sign for each of DERIVED and a coin.
picture_box gem(size_t number) {
    // The index chooses the piece of the picture, so the order of STATS must match that of the
    // gems. Number 2 is cut at x = 112, 56 wide, and shown at 28.
    return {.place = centred, .min_size = {28, 28}, .picture = Picture(SIGNS, {{56 * float(number), 0}, {56, 56}})};
}
// The coin follows directly after the seven derived signs, so its number is 7 and its piece begins
// at x = 224. Another entry in DERIVED moves it along, and the picture must follow.
constexpr size_t COIN = std::size(DERIVED);
picture_box small_sign(size_t number) {
    return {.place = centred, .min_size = {16, 16}, .picture = Picture(SIGNS, {{32 * float(number), 56}, {32, 32}})};
}

// Begins with "0", which stays until the first update_data(). The default colour is read from the
// theme at each call, not once at the start.
label number_in(float font_size, Color color = theme.text) {
    label made = value("0");
    made.font_size = font_size;
    made.font = TITLE_FONT;
    made.bold = true;
    made.color = color;
    return made;
}

// Rows lie on boards of lighter and darker wood.
panel lath(size_t number, float height) {
    constexpr Color DARKER = {0.07f, 0.035f, 0.02f, 0.5f}, LIGHTER = {0.9f, 0.65f, 0.35f, 0.07f};
    return {
        .min_size = {0, height},
        .pointer = Pointer::ignore,
        .style = BoxStyle{.fill = number % 2 ? LIGHTER : DARKER, .radius = 2, .padding = {6, 0}},
    };
}

}  // namespace

CharacterStatusUI::CharacterStatusUI()
    : DraggableWindow({.name = "CharacterStatusUI", .place = centred, .visible = false}) {
    // The three lists need their full size before the rows are built, because the builders store
    // their labels and buttons by index instead of appending them.
    _stats.resize(std::size(STATS));
    _plus.resize(std::size(STATS));
    _derived.resize(std::size(DERIVED));
    const auto derived = [this](int number) {
        const size_t i = size_t(number);
        const label name = small_text(testo(DERIVED[i].key));
        return lath(i, 20)(row{.gap = 6}(small_sign(i), name, _derived[i] = number_in(13)));
    };
    add(board{
        .min_size = {260, 537},  // a larger one no longer fits on the smallest screen
        .title = interfaccia("CHARACTER_MAIN"),
        .close = {this, &CharacterStatusUI::hide_window},
        .sides = {10, 10},
    }(column{.gap = 3}(
        row{.gap = 8}(
            _name =
                label{
                    .share = 1,
                    .text = "---",
                    .font_size = 20,
                    .font = TITLE_FONT,
                    .bold = true,
                    .color = GOLD,
                    .ellipsis = true,
                    .shadow = Vec2(1, 2),
                },
            _level = label{.text = formatta("INTRO_SELECT_LEVEL", 0), .font = TITLE_FONT}
        ),
        gauge(_exp, "EXP", {0.9f, 0.66f, 0.2f}, {0.5f, 0.3f, 0.05f}),
        gauge(_hp, "HP", {0.85f, 0.26f, 0.2f}, {0.4f, 0.08f, 0.06f}),
        gauge(_mp, "MP", {0.3f, 0.5f, 0.95f}, {0.1f, 0.18f, 0.48f}),
        barra_orizzontale{},
        column{.gap = 0}(
            each(std::size(STATS), [this](int number) { return stat(size_t(number)); }),
            lath(std::size(STATS), 22)(
                row{}(small_text(translated("MOB_STAT_POINTS"), GOLD), _stat_points = number_in(13, GOLD))
            )
        ),
        barra_orizzontale{},
        column{.gap = 0}(each(std::size(DERIVED), derived)),
        space{.share = 1},
        lath(0, 22)(row{.gap = 6}(small_sign(COIN), small_text("Vazo:", GOLD), _gold = number_in(13, GOLD))),
        button{
            .place = centred,
            .text = interfaccia("CLOSE"),
            .font_size = FONT_SIZE,
            .style = pulsante_sub("large_button_0"),
            .pressed = {this, &CharacterStatusUI::hide_window},
        }
    )));
}

// Builds the bar and its text and leaves references to both in the given Gauge, so that show() can
// reach them later. The text begins as "HP: 0 / 0"; that of the experience changes to a percentage
// with the first update that has a next_exp above 0.
std::unique_ptr<ProgressBar> CharacterStatusUI::gauge(Gauge& gauge, const char* name, Color above, Color below) {
    constexpr Color GLOSS = {1, 1, 1, 0.28f}, FAINT = {1, 1, 1, 0.06f};
    // A shine over the upper half of the bar, which fades downwards and lets the pointer through.
    const panel glass = {
        .place = stretched({0, 0}, {1, 0.5f}, {2, 2, 2, 0}),
        .pointer = Pointer::ignore,
        .style = BoxStyle{.fill = GLOSS, .fill_below = FAINT},
    };
    const std::string text = fill_text("%s: 0 / 0", name);
    auto made = bar(above, below);
    made.min_size = {0, 19};
    return gauge.bar = std::move(made
           )(glass, gauge.text = label{.place = centred, .text = text, .font_size = FONT_SIZE, .outline = 1.5f});
}

std::unique_ptr<Panel> CharacterStatusUI::stat(size_t number) {
    // The type of point is fixed when the row is built, but _shown is read at the click, so the
    // latest record decides. Nothing is subtracted here: the count stays until a new record comes.
    const auto spend = [this, point = STATS[number].point] {
        if (_shown.stat_points > 0) stat_point_allocated.emit(point);
    };
    return lath(number, 32)(row{.gap = 8}(
        gem(number),
        label{.text = STATS[number].name, .font = TITLE_FONT, .bold = true, .color = GOLD},
        _stats[number] = number_in(17),
        _plus[number] =
            button{.place = centred, .min_size = {24, 20}, .text = "+", .disabled = true, .pressed = {this, spend}}
    ));
}

// The bar takes floats, which no longer hold every whole number above 16777216. The text is made
// from the exact values by the caller.
void CharacterStatusUI::Gauge::show(i64 value, i64 most, std::string written) {
    bar->most = float(most);
    bar->value = float(value);
    text->text = std::move(written);
}

void CharacterStatusUI::update_data(const CharacterStatusRecord& data) {
    // Kept for the plus buttons, which look at its free points when they are clicked.
    _shown = data;
    _name->text = data.name;
    _level->text = formatta("INTRO_SELECT_LEVEL", data.level);
    // Without a next_exp there is nothing to divide by, and the gauge is left as it stands.
    // Otherwise 250 of 1000 reads "EXP: 25.0%"; the division is done in doubles, as whole numbers
    // would cut the fraction off.
    if (data.next_exp > 0) {
        const double percent = 100 * double(data.exp) / double(data.next_exp);
        _exp.show(data.exp, data.next_exp, fill_text("EXP: %.1f%%", percent));
    }
    _hp.show(data.hp, data.max_hp, fill_text("HP: %d / %d", data.hp, data.max_hp));
    _mp.show(data.mp, data.max_mp, fill_text("MP: %d / %d", data.mp, data.max_mp));
    for (size_t i = 0; i < std::size(STATS); ++i) {
        // Reads the field that the table's pointer names: for index 0 this is data.strength.
        _stats[i]->text = std::to_string(data.*STATS[i].value);
        // The same condition as in the click's handler, so a button that can be pressed also has a
        // point to spend.
        _plus[i]->disabled = data.stat_points <= 0;
    }
    _stat_points->text = std::to_string(data.stat_points);
    for (size_t i = 0; i < std::size(DERIVED); ++i) _derived[i]->text = DERIVED[i].written(data);
    _gold->text = grouped(data.gold);
}
