// The player chooses one of his companion's skills, to have it learned further or forgotten, and sees what that costs.
//
//     _choice->apri(CompanionSkillChoice::RESET, *gc.companion);
#pragma once

#include "src/Player/player_companion.h"
#include "src/UI/Kit/kalvo2_ui.h"

class CompanionSkillChoice : public Control {
public:
    enum Modo { GRAND_MASTER, RESET };

    CompanionSkillChoice();
    void apri(Modo modo, const CompanionState& companion);
    static bool fits(Modo modo, const CompanionSkill& skill);  // whether it can be chosen

    Signal<void(Modo modo, int skill)> chosen;

private:
    struct Cell {
        Ref<Button> button;
        Ref<Label> level;
    };
    void choose(size_t place);
    void confirm();

    Modo _modo = GRAND_MASTER;
    CompanionState _companion;
    std::optional<size_t> _chosen;
    std::array<Cell, CompanionState::SKILLS.size()> _cells;
    Ref<Kalvo2Ui::Board> _board;
    Ref<Label> _cost;
    Ref<Button> _ok;
};
