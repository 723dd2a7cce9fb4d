// Whether one player may fight another. The servers have the same rules; the client asks them to know whom a click, a
// blow or a skill may be meant for.
//
//     RegolePvp::puo_attaccare(own.stato_pc, other.stato_pc, own_vid, other_vid, gc, gc.party)
//     gc._pvp_chiavi.insert(RegolePvp::chiave(own_vid, other_vid));  // they fight each other now
#pragma once

#include <string>

#include "engine/core/numbers.h"
#include "src/World/Actors/pc_state.h"

struct CharacterTables;
class PlayerParty;

namespace RegolePvp {

enum PkMode { PK_PEACE, PK_REVENGE, PK_FREE, PK_PROTECT, PK_GUILD };  // what a player has chosen for himself
enum Duel { DUEL_NONE, DUEL_START, DUEL_CANNOTATTACK };
enum Allineamento { ALLINEAMENTO_NORMALE, ALLINEAMENTO_BIANCO, ALLINEAMENTO_SCURO };

std::string chiave(i64 a, i64 b);  // of a pair, whoever comes first: "3:7"
bool in_guerra(int gilda_a, int gilda_b, const CharacterTables& gc);
Allineamento tipo_allineamento(int allineamento);
bool puo_attaccare(
    const PcStateRecord& io, const PcStateRecord& lui, u32 vid_io, u32 vid_lui, const CharacterTables& gc,
    const PlayerParty& party
);

}  // namespace RegolePvp
