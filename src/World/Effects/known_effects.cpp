/*
 * Tells which effect belongs to a number, on which bone it sits and whether it goes along with the
 * actor. All of it is one constant table, built at the first call and only searched after that.
 */
#include "src/World/Effects/known_effects.h"

#include <map>

#include "engine/core/find.h"

// The pointer leads into the static table, so it stays valid between calls and isn't the caller's
// to free. Callers must check for null, since the numbers have gaps: 7, 8, 11 and 27 are among
// those without a row.
const EffectOnActor* effects::special_effect(int number) {
    // What a row leaves out comes from the defaults of EffectOnActor. Number 1 names just a file,
    // so it sits on the actor itself and follows him, while 5 follows his right hand. Number 9
    // stays where he stood, and has to spell out the empty bone because the fields are filled in
    // order.
    static const std::map<int, EffectOnActor> BY_NUMBER = {
        {1, {"d:/orvu work/effect/etc/recuperation/drugup_red.mse"}},
        {2, {"d:/orvu work/effect/etc/recuperation/drugup_blue.mse"}},
        {3, {"d:/orvu work/effect/etc/recuperation/drugup_green.mse"}},
        {4, {"d:/orvu work/effect/etc/recuperation/drugup_purple.mse"}},
        {5, {"d:/orvu work/effect/hit/critical.mse", "Bip01 R Hand"}},
        {6, {"d:/orvu work/effect/hit/gwantong.mse", "Bip01"}},
        {9, {"d:/orvu work/effect/etc/firecracker/newyear_firecracker.mse", "", false}},
        {10, {"d:/orvu work/effect/etc/firecracker/paing_i.mse", "", false}},
        {14, {"season1/effect/paymessage_warning.mse", "", false}},
        {15, {"season1/effect/paymessage_decide.mse", "", false}},
        {16, {"d:/orvu work/effect/hit/percent_damage1.mse"}},
        {17, {"d:/orvu work/effect/hit/percent_damage2.mse"}},
        {18, {"d:/orvu work/effect/hit/percent_damage3.mse"}},
        {19, {"d:/orvu work/effect/etc/recuperation/autodrugup_red.mse"}},
        {20, {"d:/orvu work/effect/etc/recuperation/autodrugup_blue.mse"}},
        {21, {"d:/orvu work/effect/etc/buff/buff_item1.mse"}},
        {22, {"d:/orvu work/effect/etc/buff/buff_item2.mse"}},
        {23, {"d:/orvu work/effect/etc/buff/buff_item3.mse"}},
        {24, {"d:/orvu work/effect/etc/buff/buff_item4.mse"}},
        {25, {"d:/orvu work/effect/etc/buff/buff_item6.mse"}},
        {26, {"d:/orvu work/effect/etc/buff/buff_item7.mse"}},
        {28, {"d:/orvu work/effect/monster2/12_shelter_in_01.mse"}},
        {29, {"d:/orvu work/effect/monster2/12_shelter_in_02.mse"}},
        {30, {"d:/orvu work/effect/monster2/12_shelter_in_03.mse"}},
        {31, {"d:/orvu work/effect/monster2/12_shelter_in_04.mse"}},
        {32, {"d:/orvu work/effect/monster2/12_shelter_in_05.mse"}},
        {33, {"d:/orvu work/effect/monster2/12_shelter_in_06.mse"}},
        {34, {"d:/orvu work/effect/monster2/12_shelter_in_07.mse"}},
        {35, {"d:/orvu work/effect/monster2/12_shelter_in_08.mse"}},
        {36, {"d:/orvu work/effect/monster2/12_tiger_s3_drop.mse"}},
        {37, {"d:/orvu work/effect/monster2/12_dra_s2_drop.mse"}},
        {38, {"d:/orvu work/effect/monster2/12_mon_s3_drop.mse"}},
        {39, {"d:/orvu work/effect/monster2/12_sna_s3_drop.mse"}},
        {40, {"d:/orvu work/effect/monster2/12_hor_s3_drop.mse"}},
        {41, {"d:/orvu work/effect/monster2/12_chi_s3_drop.mse"}},
        {42, {"d:/orvu work/effect/monster2/daepo_na_02_boom.mse"}},
    };
    // A gap comes back as null, not as an entry with an empty file.
    return find_in(BY_NUMBER, number);
}
