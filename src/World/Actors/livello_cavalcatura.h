// Which mounts one can fight from. There are two scales: that of the old horses, and that of all mounts that came
// later.
#pragma once

enum MountClass { NO_FIGHTER, BEGINNER, COMBAT, MILITARY };

MountClass livello_cavalcatura(int vnum, bool nuova);  // `nuova`: on the new scale, where old horses are of no class
