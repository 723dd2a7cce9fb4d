/*
 * Checks who may attack whom, by running puo_attaccare over a table of encounters. A case gives
 * the states of both sides and, where needed, a function that adds a duel, a fight, a war or a
 * shared party. Several rules often apply to the same pair, so the table mostly pins down which of
 * them goes first. The party is shared by all cases and is therefore unlinked before each.
 */
#include "src/Player/regole_pvp.h"

#include <gtest/gtest.h>

#include "src/Player/game_manager.h"
#include "src/Player/player_party.h"
#include "src/Player/session_tables.h"

namespace {

using namespace RegolePvp;

constexpr u32 ME = 1, HIM = 2;

TEST(RegolePvp, TheFirstRuleThatAnswersDecides) {
    const GameManager player;
    PlayerParty ours = PlayerParty(player);
    // Members 7 and 8 belong to the party from the start but have no vid yet, so they count for
    // nobody until party links them.
    ours.add_member(7, "");
    ours.add_member(8, "");
    struct Case {
        const char* what;
        PcStateRecord me, him;
        bool allowed;
        std::function<void(CharacterTables&)> given = [](CharacterTables&) {};
    };
    const auto duel = [](int mode, std::vector<u32> opponents) {
        // Copies the mode and the opponents, because the function runs long after duel has
        // returned.
        return [=](CharacterTables& gc) { gc._duel_mode = mode, gc._duel_vids = opponents; };
    };
    // Links the two members to the vids of both sides, which makes them companions for this case.
    const auto party = [&](CharacterTables&) { ours.link_member(7, ME), ours.link_member(8, HIM); };
    // The key is made with HIM first although it is ME who asks, so the order of the two must not
    // matter.
    const auto fight = [](CharacterTables& gc) { gc._pvp_chiavi = {chiave(HIM, ME)}; };
    // The case that uses this has guild 9 attacking guild 5, yet the key begins with 5.
    const auto war = [](CharacterTables& gc) { gc._gvg_chiavi = {"5:9"}; };
    const PcStateRecord peaceful = {.empire = 1}, free = {.pk = PK_FREE, .empire = 1},
                        killer = {.killer = true, .empire = 1};
    const PcStateRecord of_guild = {.guild = 5, .pk = PK_GUILD, .empire = 1}, revenge = {.pk = PK_REVENGE, .empire = 1};
    const PcStateRecord shielded = {.pk = PK_PROTECT, .empire = 1}, foreign = {.pk = PK_PROTECT, .empire = 2};
    const PcStateRecord dark = {.alignment = -1, .empire = 1}, white = {.alignment = 1000, .empire = 1};
    const PcStateRecord dark_avenger = {.alignment = -1, .pk = PK_REVENGE, .empire = 1};
    // Some of the precedence: a forbidding duel mode stops even a free fighter against another
    // kingdom; another kingdom outweighs protection and party; guild mode decides before kingdom
    // and killer; a party shields a killer. An empire of 0 is no foreign kingdom. Revenge needs
    // the two to be on different sides, one with a negative alignment and one without.
    const Case cases[] = {
        {"peace", peaceful, peaceful, false},
        {"he has no kingdom yet", peaceful, {}, false},
        {"another kingdom", shielded, foreign, true},
        {"another kingdom, in my party", peaceful, foreign, true, party},
        {"nobody may fight", free, foreign, false, duel(DUEL_CANNOTATTACK, {HIM})},
        {"my duel", peaceful, peaceful, true, duel(DUEL_START, {HIM})},
        {"somebody else's duel", free, foreign, false, duel(DUEL_START, {3})},
        {"a killer", shielded, killer, true},
        {"a killer in my party", peaceful, killer, false, party},
        {"I fight anyone", free, peaceful, true},
        {"but not my party", free, peaceful, false, party},
        {"nor the protected", free, shielded, false},
        {"my guild, though he is a killer", of_guild, {.killer = true, .guild = 5, .empire = 2}, false},
        {"another guild", of_guild, {.guild = 9, .empire = 1}, true},
        {"neither has one", {.pk = PK_GUILD, .empire = 1}, foreign, false},
        {"we fight each other", peaceful, peaceful, true, fight},
        {"our guilds are at war", {.guild = 9, .empire = 1}, {.guild = 5, .empire = 1}, true, war},
        {"revenge on the dark", revenge, dark, true},
        {"revenge of the dark", dark_avenger, white, true},
        {"among the dark", dark_avenger, dark, false},
        {"among the others", revenge, white, false},
    };
    for (const Case& c : cases) {
        CharacterTables gc;
        ours.unlink_all();
        c.given(gc);
        EXPECT_EQ(puo_attaccare(c.me, c.him, ME, HIM, gc, ours), c.allowed) << c.what;
        // Whatever the case allows, nobody may attack himself.
        EXPECT_FALSE(puo_attaccare(c.me, c.him, ME, ME, gc, ours)) << c.what;
    }
    // One below the 1000 that white has, and still normal.
    EXPECT_EQ(tipo_allineamento(999), ALLINEAMENTO_NORMALE);
}

}  // namespace
