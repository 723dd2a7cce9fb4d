// Which effects last on an actor, by what works on him, who he is and what he wears. The content's table knows the
// items and the monsters.
//
//     const std::vector<EffectOnActor> glows = lasting_effects::of_weapon(vnum, rides);
//
// A bone may be one of the words for the hands that hold weapons: see weapon_bone().
#pragma once

#include <array>
#include <vector>

#include "engine/files/json.h"
#include "src/World/Effects/known_effects.h"

enum AffectFlags {    // bits of what works on an actor; only those with a rule of their own
    AFFECT_ORVU = 0,  // he is a game master
    AFFECT_INVISIBILITY = 1,
    AFFECT_GEOMGYEONG = 15,  // shows on his weapon
    AFFECT_GYEONGGONG = 17,  // these two show only while he walks
    AFFECT_KWAESOK = 24,
    AFFECT_EUNHYEONG = 18,  // these two hide him
    AFFECT_REVIVE_INVISIBILITY = 27,
};

namespace lasting_effects {

using Effects = std::vector<EffectOnActor>;

const Json& table();  // of the content

Effects of_affect(int bit);
Effects of_sword_aura(int weapon);
Effects of_race(int number, bool pc);             // a player's, or that of a monster, a merchant or a mount
Effects of_damaged_stone(int number, int level);  // 0 to 3
Effects of_empire(int empire);

Effects of_weapon(int vnum, bool rides);
Effects of_armour(int vnum);
Effects of_sash(int part);
Effects of_shining(const std::array<u32, 3>& items, int weapon);  // that he has put on weapon, armour and himself
Effects of_own_shop();

// "PART_WEAPON" and "PART_WEAPON_LEFT" give the bone of that race, or nothing; other bones stay as they are.
std::string weapon_bone(int race, const std::string& bone);

}  // namespace lasting_effects
