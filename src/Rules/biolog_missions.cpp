/*
 * Holds thirteen missions in a constant table, by rising level, and hands out one by its number. A
 * mission's number is nothing but its row, so a row put in between or taken out renumbers all that
 * follow.
 */
#include "src/Rules/biolog_missions.h"

namespace {

// clang-format off
const std::vector<BiologMission> BIO_DATA = {
    {30, 30006, 10, 30220, {{"APPLY_DEF_GRADE_BONUS", 30}}},
    {40, 30047, 15, 30221, {{"APPLY_ATT_GRADE_BONUS", 40}}},
    {50, 30015, 15, 30222, {{"APPLY_ATTBONUS_MONSTER", 5}}},
    {60, 30050, 20, 30223, {{"APPLY_ATTBONUS_STONE", 4}, {"APPLY_ATTBONUS_BOSS", 4}}, true},
    {70, 30165, 25, 30224, {{"APPLY_ATTBONUS_BOSS", 6}, {"APPLY_ATTBONUS_STONE", 6}}, true},
    {80, 30166, 30, 30225, {{"APPLY_MAX_HP", 1000}, {"APPLY_CAST_SPEED", 10}}, true},
    {85, 30167, 40, 30226, {{"APPLY_RESIST_WARRIOR", 10}, {"APPLY_RESIST_ASSASSIN", 10}, {"APPLY_RESIST_SURA", 10}, {"APPLY_RESIST_SHAMAN", 10}}},
    {90, 30168, 50, 30227, {{"APPLY_ATTBONUS_WARRIOR", 10}, {"APPLY_ATTBONUS_ASSASSIN", 10}, {"APPLY_ATTBONUS_SURA", 10}, {"APPLY_ATTBONUS_SHAMAN", 10}}},
    {92, 30251, 10, 30228, {{"APPLY_MAX_HP", 1200}, {"APPLY_DEF_GRADE_BONUS", 120}, {"APPLY_ATT_GRADE_BONUS", 50}}, true},
    {94, 30252, 20, 30229, {{"APPLY_MAX_HP", 1500}, {"APPLY_DEF_GRADE_BONUS", 140}, {"APPLY_ATT_GRADE_BONUS", 60}}, true},
    {98, 300010, 35, 30230, {{"APPLY_ATTBONUS_MONSTER", 10}, {"APPLY_RESIST_HUMAN", 10}}, true},
    {100, 300011, 35, 30231, {{"APPLY_ATTBONUS_STONE", 10}, {"APPLY_MELEE_MAGIC_ATTBONUS_PER", 10}}, true},
    {105, 300012, 35, 30232, {{"APPLY_ATTBONUS_BOSS", 10}, {"APPLY_ATTBONUS_HUMAN", 10}}, true},
};
// clang-format on

}  // namespace

// Numbers start at 1: 1 gives the first row, for level 30, and 13 the last, for level 105, while
// 0, 14 and negative ones give null. The pointer leads into the table itself, so it stays valid
// while the program runs, and the caller must not delete it.
const BiologMission* biolog_mission(int number) {
    return number >= 1 && number <= std::ssize(BIO_DATA) ? &BIO_DATA[size_t(number - 1)] : nullptr;
}
