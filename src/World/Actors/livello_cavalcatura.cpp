/*
 * Finds a mount's class for fighting in fixed lists of vnums, from the highest class down; one
 * that is in no list is NO_FIGHTER.
 */
#include "src/World/Actors/livello_cavalcatura.h"

#include <span>

#include "engine/core/find.h"

namespace {

constexpr int BEGINNERS_HORSES[] = {20101, 20102, 20103};
constexpr int COMBAT_HORSES[] = {20104, 20105, 20106};
constexpr int MILITARY_HORSES[] = {20107, 20108};

constexpr int _CAV_PRINCIPIANTI[] = {20213, 20216, 20201, 20202, 20203, 20204, 20223};
constexpr int _CAV_COMBATTIMENTO[] = {20119, 20214, 20217, 20220, 20222};
constexpr int _CAV_MILITARI[] = {
    20110, 20111, 20112, 20113, 20114, 20115, 20116, 20117, 20118, 20205, 20206, 20207, 20208, 20120, 20121,
    20122, 20123, 20124, 20125, 20209, 20210, 20211, 20212, 20215, 20218, 20225, 20230, 20231, 20232, 20224,
    20221, 20219, 32000, 32001, 32002, 32003, 32004, 32005, 32006, 32007, 32009, 32010, 32011, 32012, 32013,
    32014, 32015, 32016, 32017, 32018, 32019, 32020, 32021, 32022, 32023, 32024, 32025, 32028, 20244, 20245,
    32026, 32027, 32029, 71269, 32030, 32031, 32032, 32033, 32034, 32035, 32036, 20109, 20226, 20227, 20228,
    20229, 20142, 20143, 20144, 20145, 20146, 32038, 32037, 32039, 20246, 32040, 36212, 42053, 36210, 36211,
    20200, 42047, 71265, 71267, 32041, 34166, 42054, 42055, 42056, 42057, 42058, 42050, 42062, 42063, 42052,
};

bool has(std::span<const int> mounts, int vnum) { return find_in(mounts, vnum); }

}  // namespace

MountClass livello_cavalcatura(int vnum, bool nuova) {
    // With `nuova` the three lists of horses are passed over: 20107 is MILITARY on the old scale
    // and NO_FIGHTER on the new one.
    if (!nuova && has(MILITARY_HORSES, vnum)) return MILITARY;
    if (!nuova && has(COMBAT_HORSES, vnum)) return COMBAT;
    if (!nuova && has(BEGINNERS_HORSES, vnum)) return BEGINNER;
    // These lists count on both scales, so 20110 is MILITARY either way. A vnum entered in two of
    // them would get the higher class, as that is asked first.
    if (has(_CAV_MILITARI, vnum)) return MILITARY;
    if (has(_CAV_COMBATTIMENTO, vnum)) return COMBAT;
    if (has(_CAV_PRINCIPIANTI, vnum)) return BEGINNER;
    return NO_FIGHTER;
}
