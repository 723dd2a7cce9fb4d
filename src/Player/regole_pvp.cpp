/*
 * Decides whether one character may attack another. puo_attaccare asks its rules in order: duel
 * state first, then guild, killer and mode, then empire, open fights and alignment. Fields that
 * aren't set fall back on defaults such as peace mode or guild 0.
 */
#include "src/Player/regole_pvp.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/text/fill.h"
#include "src/Player/player_party.h"
#include "src/Player/session_tables.h"

// The smaller number goes first, so 7 and 3 give "3:7" in either order.
std::string RegolePvp::chiave(i64 a, i64 b) { return fill_text("%d:%d", std::min(a, b), std::max(a, b)); }

bool RegolePvp::in_guerra(int gilda_a, int gilda_b, const CharacterTables& gc) {
    return gilda_a != 0 && gilda_b != 0 && gilda_a != gilda_b && gc._gvg_chiavi.contains(chiave(gilda_a, gilda_b));
}

RegolePvp::Allineamento RegolePvp::tipo_allineamento(int allineamento) {
    constexpr int WHITE = 1000;
    // -1 is dark, 0 to 999 normal, 1000 and up white.
    if (allineamento < 0) return ALLINEAMENTO_SCURO;
    return allineamento >= WHITE ? ALLINEAMENTO_BIANCO : ALLINEAMENTO_NORMALE;
}

// The first rule that answers decides.
bool RegolePvp::puo_attaccare(
    const PcStateRecord& io, const PcStateRecord& lui, u32 vid_io, u32 vid_lui, const CharacterTables& gc,
    const PlayerParty& party
) {
    if (vid_io == vid_lui || gc._duel_mode == DUEL_CANNOTATTACK) return false;
    if (gc._duel_mode == DUEL_START) return find_in(gc._duel_vids, vid_lui);

    const int my_mode = io.pk.value_or(PK_PEACE), my_guild = io.guild.value_or(0);
    const int guild = lui.guild.value_or(0);
    const bool is_protected = lui.pk.value_or(PK_PEACE) == PK_PROTECT;
    const bool same_party = party.near(vid_io) && party.near(vid_lui);
    if (my_mode == PK_GUILD && my_guild == guild) return false;  // also two who have none
    // Comes before the protection test, so a killer can be attacked even in protect mode.
    if (lui.killer.value_or(false) && !same_party) return true;
    if ((my_mode == PK_FREE || my_mode == PK_GUILD) && !is_protected && !same_party) return true;

    const int empire = lui.empire.value_or(0);
    if (empire != 0 && empire != io.empire.value_or(0)) return true;
    if (gc._pvp_chiavi.contains(chiave(vid_io, vid_lui)) || in_guerra(my_guild, guild, gc)) return true;
    const auto is_dark = [](const PcStateRecord& who) {
        return tipo_allineamento(who.alignment.value_or(0)) == ALLINEAMENTO_SCURO;
    };
    // Exactly one of the two must be dark: -50 against 200 passes, -50 against -10 doesn't.
    return my_mode == PK_REVENGE && !same_party && !is_protected && is_dark(io) != is_dark(lui);
}
