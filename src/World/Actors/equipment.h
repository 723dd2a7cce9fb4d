// What the server says that somebody wears and rides, and how it gets onto him.
//
//     _applica_equipaggiamento(actor, vid, {.weapon = 19, .mount = 20030});
#pragma once

#include "engine/core/numbers.h"

class Actor;

struct EquipmentParts {  // numbers of items and monsters; 0: nothing
    int body = 0, weapon = 0, hair = 0, sash = 0, mount = 0;
    bool any() const { return body || weapon || hair || sash || mount; }
};

void _applica_equipaggiamento(Actor& actor, u32 vid, const EquipmentParts& parts);
