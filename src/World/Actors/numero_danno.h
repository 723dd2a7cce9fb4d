// The number that rises from whoever was hit: from the player's own character, and from his target. Whoever dodged
// shows so himself.
//
//     if (mostra_danni()) numero_danno(actor, 305, DAMAGE_CRITICAL, {.is_target = true});
//
// What it looks like, the content's tables of effects say.
#pragma once

#include "engine/core/numbers.h"

class Actor;

enum DamageFlags : u8 {  // as the server tells them
    DAMAGE_POISON = 2,
    DAMAGE_DODGE = 4,
    DAMAGE_BLOCK = 8,
    DAMAGE_PENETRATE = 16,
    DAMAGE_CRITICAL = 32,
};

struct StruckActor {
    bool is_player = false;  // his own character
    bool is_target = false;
};

bool mostra_danni();  // whether the player wants to see them
void numero_danno(Actor& actor, int damage, u8 flags, StruckActor who);
