// The words for how players' characters move: the stances, which depend on the weapon and the mount, and the numbered
// motions. A clip for a stance is called "onehand_sword_wait" or "onehand_sword__wait".
#pragma once

#include <string>

#include "engine/core/node.h"

enum MotionMode {
    GENERAL,
    ONEHAND_SWORD,
    TWOHAND_SWORD,
    DUALHAND_SWORD,
    BOW,
    FAN,
    BELL,
    FISHING,
    HORSE,
    HORSE_ONEHAND_SWORD,
    HORSE_TWOHAND_SWORD,
    HORSE_DUALHAND_SWORD,
    HORSE_BOW,
    HORSE_FAN,
    HORSE_BELL,
    WEDDING_DRESS,
    CLAW,
    HORSE_CLAW,
    BOW_SPECIAL,
    MODE_MAX,
};

class MotionConstants : public Node {
public:
    MotionConstants() : Node("MotionConstants") {}

    static constexpr int SKILL_NUM = 255;     // motions from SKILL on
    static constexpr int NORMAL_ATTACK = 13;  // the blows of a combo follow: 14 to 21
    static constexpr int SKILL = 50;

    static MotionMode get_mode_for_weapon(int weapon_subtype, bool on_horse);  // see PCModels::TipoArma
    static std::string get_mode_dir(int motion_mode);                          // "onehand_sword"
    static std::string get_anim_filename(int motion_name);                     // "combo_01"; empty: it has no clip
};
