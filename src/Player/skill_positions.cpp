/*
 * Turns a place in the skill window into a skill's number and back. Both directions use the list
 * that skills_of builds from race and group and the same table of support skills, so a change to
 * either shifts both. Zero marks an empty place as well as a missing answer.
 */
#include "src/Player/skill_positions.h"

#include <algorithm>

namespace {

constexpr int CLASSES = 4, GROUPS = 2, SUPPORT_FROM = 101;

constexpr int FIRST_SKILL[CLASSES][GROUPS] = {{1, 16}, {31, 46}, {61, 76}, {91, 106}};  // of six in a row
constexpr int NINTH_SKILL[CLASSES][GROUPS] = {{176, 176}, {177, 178}, {179, 180}, {181, 182}};
constexpr int ASSASSIN = 1;

constexpr int SKILL_SUPPORTO[] = {0, 0, 121, 134, 133, 129, 130, 131, 123, 124, 122, 132, 246};

// Race 5 in group 1 gives job 1 and first skill 31: places 1 to 6 hold 31 to 36, place 9 holds 177
// and place 16 holds 140. Without race or group the list is empty.
std::vector<int> skills_of(const CharacterTables& character) {
    const int group = character._skill_group - 1;
    if (character._player_race < 0 || group < 0 || group >= GROUPS) return {};
    const int job = character._player_race % CLASSES;
    const int first = FIRST_SKILL[job][group];
    std::vector<int> skills = {first, first + 1, first + 2, first + 3, first + 4, first + 5, 0, 0};
    skills.insert(skills.end(), {NINTH_SKILL[job][group], 137, 0, 138, 0, 139, 0});
    if (job == ASSASSIN) skills.push_back(140);
    return skills;
}

}  // namespace

int id_skill_da_posizione(const CharacterTables& character, int posizione) {
    const std::vector<int> skills = skills_of(character);
    if (posizione >= 1 && posizione <= std::ssize(skills)) return skills[size_t(posizione - 1)];
    const int support = posizione - SUPPORT_FROM;
    return support >= 0 && support < std::ssize(SKILL_SUPPORTO) ? SKILL_SUPPORTO[support] : 0;
}

int posizione_da_id_skill(const CharacterTables& character, int id_skill) {
    // The zeros of empty places would otherwise be found as if they were skills.
    if (id_skill <= 0) return 0;
    const std::vector<int> skills = skills_of(character);
    const auto own = std::ranges::find(skills, id_skill);
    if (own != skills.end()) return int(own - skills.begin()) + 1;
    const auto* support = std::ranges::find(SKILL_SUPPORTO, id_skill);
    return support == std::end(SKILL_SUPPORTO) ? 0 : int(support - SKILL_SUPPORTO) + SUPPORT_FROM;
}
