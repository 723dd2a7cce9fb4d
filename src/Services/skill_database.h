// What there is to know about each skill, by the server's number: what it costs, how long one waits for it, how far it
// reaches, and with which weapons. Also how well the player's character knows it.
//
//     if (SkillDatabase::get_mana_cost(skill) > sp) ...       // as he knows it now
//     SkillDatabase::get_skill(skill).type == SkillType::PASSIVE
//
// Skills that nobody knows cost nothing, and one waits ten seconds for them.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

inline constexpr int SKILLS_OF_A_CLASS = 30, SKILLS_OF_A_BRANCH = 15;  // as they are numbered, from 1 on

enum class SkillType { ACTIVE, PASSIVE, SUPPORT, TOGGLE };
enum class TargetType { NONE, SELF, ENEMY, ALLY, AREA, AREA_ENEMY, DIRECTION };

struct SkillDataRow {
    std::string name = {};
    SkillType type = SkillType::ACTIVE;
    TargetType target = TargetType::NONE;
    double cooldown = 10;  // this and the next hold for skills that the content's table lacks
    int mana_cost = 0;
    int prerequisite = 0;  // has to be known before, at least at that level
    int prereq_level = 0;
    int max_level = 20;
    std::string description = {};
};

struct SkillTableRow {
    std::string sp, cd;  // formulas of k, the skill's power
    std::vector<std::string> flag;
    int portata = 0;  // centimetres; 0: it doesn't matter how far away the target is
};

namespace SkillDatabase {

SkillDataRow get_skill(int skill);  // name and description in the player's language

// ---- At a level; none: the player's own ----
inline constexpr int OWN_LEVEL = -1;
double get_cooldown(int skill, int level = OWN_LEVEL);  // seconds
int get_mana_cost(int skill, int level = OWN_LEVEL);
double potenza(int level);  // 0 to 1.25

// ---- What the content says of it ----
SkillTableRow riga_tabella(int skill);
int portata(int skill);
bool ha_flag(int skill, std::string_view flag);            // "TOGGLE"
bool ha_attributo(int skill, std::string_view attribute);  // "NEED_TARGET"
bool arma_adatta(int skill, int weapon);                   // a PCModels::TipoArma; -1: none

// ---- The player's character ----
std::map<int, int>& livelli_pg();  // empty until the server has told them
int own_level(int skill);
bool check_prerequisite(int skill);

}  // namespace SkillDatabase
