/*
 * Lets the player pick one of the companion's skills, either to make it a grand master's or to
 * reset it. apri() sets the mode and opens the cells that fit, choose() shows the price and the OK
 * button, and confirm() emits the mode with the skill. A cell, its entry in companion.skills and
 * the one in CompanionState::SKILLS share one index, so their orders must agree.
 */
#include "src/UI/Character/companion_skill_choice.h"

#include "src/Chat/locale_client.h"
#include "src/Rules/companion_prices.h"
#include "src/Services/audio_manager.h"
#include "src/Services/skill_icon.h"
#include "src/UI/Character/companion_texts.h"

using namespace Kalvo2Ui;
using LocaleClient::interfaccia;

namespace {

constexpr Color CANT_BE_CHOSEN = {0.3f, 0.3f, 0.3f};

}  // namespace

CompanionSkillChoice::CompanionSkillChoice() : Control(space{.place = centred, .visible = false}) {
    const auto cells = std::make_shared<ButtonGroup>();
    const auto cell = [&](int place) {
        Cell& made = _cells[size_t(place)];
        return made.button = button{
                   .min_size = Vec2(COMPANION_CELL),
                   .icon = skill_icon(CompanionState::SKILLS[size_t(place)]),
                   .icon_size = Vec2(COMPANION_CELL - 6),
                   .style = theme.slot,
                   .group = cells,
                   .pressed = {this, &CompanionSkillChoice::choose, size_t(place)},
               }(made.level = number_in_corner());
    };
    // Just hides the panel. A choice that was made remains until the next apri() clears it.
    const auto hide = [this] { visible = false; };
    _board = &add(board{.title = interfaccia("TEKRO_BUFF_SELECT_SKILL"), .close = {this, hide}});
    _board->add(column{.min_size = {370, 0}, .gap = 12}(
        row{.place = centred, .gap = 14}(each(int(_cells.size()), cell)),
        _cost = label{.align = Align::centre},
        row{.place = centred, .gap = 10}(
            _ok =
                button{
                    .min_size = {100, 30},
                    .text = interfaccia("OK"),
                    .pressed = {this, &CompanionSkillChoice::confirm},
                },
            button{.min_size = {100, 30}, .text = interfaccia("CANCEL"), .pressed = {this, hide}}
        )
    ));
}

// The grand master's mode takes skills of grade 2 alone, the other one every skill that has at
// least level 1.
bool CompanionSkillChoice::fits(Modo modo, const CompanionSkill& skill) {
    constexpr int IS_GRAND_MASTER = 2;
    return modo == GRAND_MASTER ? skill.grade() == IS_GRAND_MASTER : skill.level > 0;
}

void CompanionSkillChoice::apri(Modo modo, const CompanionState& companion) {
    const bool learns = modo == GRAND_MASTER;
    _modo = modo;
    // choose() works out its price from this state, so it is the level at the opening that counts.
    _companion = companion;
    // Nothing is chosen yet, and therefore OK is hidden further down until a cell is clicked.
    _chosen.reset();
    _board->title = interfaccia(learns ? "TEKRO_BUFF_TITLE_LEARN_GRANDMASTER" : "TEKRO_BUFF_TITLE_RESET_SKILL");
    _cost->text = interfaccia(learns ? "TEKRO_BUFF_SKILLBOARD_COST_EMPTY" : "TEKRO_BUFF_SKILLBOARD_SKILLPOINTS_EMPTY");
    _ok->visible = false;
    for (size_t place = 0; place < _cells.size(); ++place) {
        const CompanionSkill& skill = companion.skills[place];
        const bool can_be_chosen = fits(modo, skill);
        // A cell may still be down from the last time, although its choice has just been cleared.
        _cells[place].button->down = false;
        _cells[place].button->disabled = !can_be_chosen;
        // Set in both cases, because the cells are used again and one that was dark before may fit
        // now.
        _cells[place].button->own_tint = can_be_chosen ? Color() : CANT_BE_CHOSEN;
        _cells[place].level->text = can_be_chosen ? level_text(skill.level) : "";
    }
    visible = true;
}

void CompanionSkillChoice::choose(size_t place) {
    _chosen = place;
    const int level = _companion.skills[place].level;
    // Both prices depend on the skill's present level, but one is an amount with its digits
    // grouped and the other a number of points.
    const std::string cost = _modo == GRAND_MASTER ? grouped(grand_master_cost(level))
                                                   : std::to_string(points_of_reset(level));
    _cost->text = filled("TEKRO_BUFF_SKILLBOARD_COST", cost);
    _ok->visible = true;
    // Without an audio service the click is silent, and the choice holds all the same.
    if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/click.wav", "shamano");
}

void CompanionSkillChoice::confirm() {
    visible = false;
    // An empty choice must not be read, so the signal is left out then. The place is turned into
    // the skill's own number here, as listeners know nothing of the cells.
    if (_chosen) chosen.emit(_modo, CompanionState::SKILLS[*_chosen]);
}
