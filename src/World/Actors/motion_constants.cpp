/*
 * Looks up in fixed tables how a character stands and what its clips are called. A weapon's
 * subtype and the mount give a MotionMode, that gives the stance's word, and a motion's number
 * gives the second word of the clip's name. The three lookups share no state and can be called in
 * any order. Subtypes and stances outside their tables fall back to the general stance.
 */
#include "src/World/Actors/motion_constants.h"

#include <map>
#include <string_view>

#include "engine/core/find.h"
#include "engine/text/fill.h"

namespace {

struct WeaponModes {
    MotionMode on_foot = GENERAL;
    MotionMode mounted = HORSE;
};
// Indexed by weapon subtype, so the order must stay that of SUBTYPES in pc_equipment.cpp. Subtype
// 8, the claw, is the last entry; 9, the quiver, lies past the end and gets the defaults, GENERAL
// or HORSE.
constexpr WeaponModes WEAPON_MODES[] = {
    {ONEHAND_SWORD, HORSE_ONEHAND_SWORD},   // a sword
    {DUALHAND_SWORD, HORSE_TWOHAND_SWORD},  // daggers
    {BOW, HORSE_BOW},
    {TWOHAND_SWORD, HORSE_TWOHAND_SWORD},
    {BELL, HORSE_BELL},
    {FAN, HORSE_FAN},
    {},                               // arrows
    {GENERAL, HORSE_DUALHAND_SWORD},  // a spear that is only used on a mount
    {CLAW, HORSE_CLAW},
};

// Indexed by MotionMode, so a stance added to the enum needs its word at the same place here.
// BOW_SPECIAL is 18 and this ends at 17, so it reads "general".
constexpr std::string_view MODE_TO_DIR[] = {
    "general",
    "onehand_sword",
    "twohand_sword",
    "dualhand_sword",
    "bow",
    "fan",
    "bell",
    "fishing",
    "horse",
    "horse_onehand_sword",
    "horse_twohand_sword",
    "horse_dualhand_sword",
    "horse_bow",
    "horse_fan",
    "horse_bell",
    "wedding",
    "claw",
    "horse_claw",
};

const std::map<int, std::string_view> NAME_TO_FILE = {
    {1, "wait"},
    {2, "walk"},
    {3, "run"},
    {4, "change_weapon"},
    {5, "damage_1"},
    {6, "damage_flying"},
    {7, "standup"},
    {8, "back_damage"},
    {9, "back_damage_flying"},
    {10, "back_standup"},
    {11, "dead"},
    {12, "back_dead"},
    {13, "attack"},
    {14, "combo_01"},
    {15, "combo_02"},
    {16, "combo_03"},
    {17, "combo_04"},
    {18, "combo_05"},
    {19, "combo_06"},
    {20, "combo_07"},
    {21, "combo_08"},
    {22, "intro_wait"},
    {23, "intro_selected"},
    {24, "intro_not_selected"},
    {25, "spawn"},
    {26, "fishing_throw"},
    {27, "fishing_wait"},
    {28, "fishing_stop"},
    {29, "fishing_react"},
    {30, "fishing_catch"},
    {31, "fishing_fail"},
    {32, "stop"},
    {33, "special_1"},
    {34, "special_2"},
    {306, "clap"},
    {307, "cheers_01"},
    {308, "cheers_02"},
    {329, "dig"},
    {330, "dance_01"},
    {331, "dance_02"},
    {332, "dance_03"},
    {333, "dance_04"},
    {334, "dance_05"},
    {335, "dance_06"},
    {347, "congratulation"},
    {348, "forgive"},
    {349, "angry"},
    {350, "attractive"},
    {351, "sad"},
    {352, "shy"},
    {353, "cheerup"},
    {354, "banter"},
    {355, "joy"},
};

}  // namespace

MotionMode MotionConstants::get_mode_for_weapon(int weapon_subtype, bool on_horse) {
    const bool known = weapon_subtype >= 0 && size_t(weapon_subtype) < std::size(WEAPON_MODES);
    const WeaponModes modes = known ? WEAPON_MODES[weapon_subtype] : WeaponModes();
    return on_horse ? modes.mounted : modes.on_foot;
}

std::string MotionConstants::get_mode_dir(int motion_mode) {
    const bool known = motion_mode >= 0 && size_t(motion_mode) < std::size(MODE_TO_DIR);
    return std::string(MODE_TO_DIR[known ? motion_mode : GENERAL]);
}

std::string MotionConstants::get_anim_filename(int motion_name) {
    // Skills take 50 to 304 and are counted from 0: 50 gives "skill0", 304 gives "skill254". The
    // table must therefore keep out of that range, and its emotes start at 306.
    if (motion_name >= SKILL && motion_name < SKILL + SKILL_NUM) return fill_text("skill%d", motion_name - SKILL);
    return std::string(value_in(NAME_TO_FILE, motion_name));
}
