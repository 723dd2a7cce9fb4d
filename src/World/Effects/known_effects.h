// The effects that the game itself asks for, as the index of the content names them.
//
//     EffettiAttore::nel_mondo(world, effects::CLICK, place);
//     gc.effect_on_actor.emit(vid, effects::STUNNED);
#pragma once

#include <string>

struct EffectOnActor {
    std::string file;
    std::string bone = {};  // that it follows; empty: the actor itself
    bool attached = true;   // false: it stays where the actor stands now
};

namespace effects {

inline const std::string CLICK = "d:/orvu work/effect/etc/click/click.mse";  // where one has clicked the ground
inline const std::string CHOSEN = "d:/orvu work/effect/etc/click/click_glow_select.mse";  // below one's target
inline const std::string DUST = "d:/orvu work/effect/etc/dust/dust.mse";  // of those who walk, and who ride
inline const std::string DUST_OF_RIDERS = "d:/orvu work/effect/etc/dust/running_dust.mse";
inline const std::string DROPPED = "d:/orvu work/effect/etc/dropitem/dropitem.mse";  // on what lies there

inline const std::string HIT = "d:/orvu work/effect/hit/blow_1/blow_1_low.mse";
inline const EffectOnActor STUNNED = {"d:/orvu work/effect/etc/stun/stun.mse", "Bip01 Head"};
inline const EffectOnActor APPEARING = {"d:/orvu work/effect/etc/appear_die/monster_appear.mse", "Bip01"};
inline const EffectOnActor DISAPPEARING = {"d:/orvu work/effect/etc/appear_die/monster_die.mse", "Bip01"};

inline const EffectOnActor LEVEL_UP = {"d:/orvu work/effect/etc/levelup_1/level_up.mse"};
inline const EffectOnActor LEVEL_STEP = {"d:/orvu work/effect/etc/skillup/skillup_1.mse"};

// What the server orders by number: potions, critical hits, fireworks. Null: it means nothing.
const EffectOnActor* special_effect(int number);

}  // namespace effects
