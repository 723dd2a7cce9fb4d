/*
 * Checks the two lookups between a skill's id and its place in the window against each other:
 * whatever position leads to a skill must be found again from that skill. Race and group choose
 * the skills, so a case sets both first.
 */
#include "src/Player/skill_positions.h"

#include <gtest/gtest.h>

namespace {

TEST(SkillPositionsTest, LeadThereAndBack) {
    struct Case {
        int race, group, position, skill;
    };
    for (const auto& [race, group, position, skill] : {
             Case{0, 1, 1, 1},
             Case{4, 2, 6, 21},  // the other sex of the same class
             Case{1, 1, 9, 177},
             Case{5, 2, 16, 140},
             Case{7, 2, 10, 137},
             Case{0, 0, 103, 121},  // before he has chosen a school
             Case{-1, 1, 113, 246},
         }) {
        CharacterTables character;
        character._player_race = race;
        character._skill_group = group;
        EXPECT_EQ(id_skill_da_posizione(character, position), skill);
        EXPECT_EQ(posizione_da_id_skill(character, skill), position);
    }
    // Neither race nor group is set here. Whatever isn't found gives 0, in both directions.
    CharacterTables nobody;
    for (const int position : {-1, 0, 1, 16, 17, 100, 101, 114}) EXPECT_EQ(id_skill_da_posizione(nobody, position), 0);
    for (const int skill : {-1, 0, 1, 999}) EXPECT_EQ(posizione_da_id_skill(nobody, skill), 0);
}

}  // namespace
