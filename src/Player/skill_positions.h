// Quickslots name a skill by its place in the player's skill window: from 1 on those of his class, from 101 on those
// that help everybody.
//
//     if (const int skill = id_skill_da_posizione(gc, slot.value)) ...
#pragma once

#include "src/Player/session_tables.h"

int id_skill_da_posizione(const CharacterTables& character, int posizione);  // 0: there is none
int posizione_da_id_skill(const CharacterTables& character, int id_skill);   // 0: it isn't in his window
