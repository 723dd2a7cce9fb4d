// What the server tells of parties, duels, wars and marriages, in the tables and windows of the client.
#include "practice/service/say.h"
#include "practice/service/together/marriage.h"
#include "practice/service/together/party.h"
#include "src/Guilds/guerra_gilda.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Quests/quest_letters.h"
#include "src/UI/Social/kingdom_war_ui.h"
#include "src/UI/Social/party_ui.h"
#include "src/UI/Social/wedding_ui.h"
#include "tests/kit/fight_test.h"
#include "tests/kit/told_client_test.h"

namespace {

// What the server tells about groups is checked in the client's tables, in the texts of its
// windows and in pictures. Tests on GroupsTest hand packets straight to the client, so their
// effect is there at once. The others run against the practice service with further players logged
// in, and have to wait for each step. Members of a party go by two numbers, one that lasts and the
// vid they have on a map, and several tests turn on the difference.
class GroupsTest : public ToldClientTest {
protected:
    static constexpr u32 ME = 1, RUNA = 2, ODO = 3;  // numbers in the party
    static constexpr u32 MY_VID = 11, RUNAS_VID = 12;

    GroupsTest() {
        gc.game_manager.player_id = MY_VID;
        gc.game_hud = gc.ui_container.add<GameHUD>(gc);
    }
    // Members are added before they are linked to a vid and given their state. Odo gets no link,
    // so he is in the party but not near.
    void found_party() {
        tell(GC_PARTY_ADD, ME, fixed_text<25>("Arvid"));
        tell(GC_PARTY_ADD, RUNA, fixed_text<25>("Runa"));
        tell(GC_PARTY_ADD, ODO, fixed_text<25>("Odo"));
        tell(GC_PARTY_LINK, ME, MY_VID);
        tell(GC_PARTY_LINK, RUNA, RUNAS_VID);
        // One or two bonuses are named and the rest of the seven are zero.
        update(ME, STATE_LEADER, 100, {20});
        update(RUNA, STATE_ATTACKER, 45, {20, 10});
        update(ODO, STATE_NORMAL, 80, {20});
    }
    void update(u32 pid, int role, int health, std::array<u16, 7> bonuses) {
        tell(GC_PARTY_UPDATE, pid, u8(role), u8(health), bonuses);
    }
    void command(const std::string& line) { hear(practice::say::chat(practice::say::COMMAND, 0, line)); }
    void come_to(u32 own_vid) {  // another map
        tell(GC_MAIN_CHARACTER, own_vid, u16(0), fixed_text<25>("Arvid"), zeros<14>);
    }
};

TEST_F(GroupsTest, PartiesAreShownAtTheEdge) {
    window(gc, gc._lettere_quest).aggiungi(1, "Una gallina col piano");
    found_party();
    ASSERT_TRUE(gc.party.near(RUNAS_VID));
    EXPECT_EQ(gc.party.near(RUNAS_VID)->hp_percent, 45);
    tell(GC_PARTY_PARAMETER, u8(1));
    command("PartyHealReady");
    std::array<PlayerSkillEntry, PlayerSkills::COUNT> skills;
    skills[121] = {.master_type = 2, .level = 30};
    gc.skills.set_all(skills);
    EXPECT_EQ(gc.party_ui->livello_comando(), 41);
    // He leads the party and so may disband it; as Selma's guest, further below, he is offered
    // "exit".
    EXPECT_EQ(gc.party_ui->menu_visibili(), (std::vector<std::string>{"disband", "heal"}));
    gc.party_ui->premi_menu("");
    gc.party_ui->_tocco_scheda(RUNA);
    look("party");

    tell(GC_PARTY_UNLINK, ME, MY_VID);  // he goes to another map
    // Runa was not unlinked herself, but once his own link is gone nobody counts as near.
    EXPECT_FALSE(gc.party.near(RUNAS_VID));
    // Removing himself ends the whole party for him, though the other two were not removed.
    tell(GC_PARTY_REMOVE, ME);
    EXPECT_FALSE(gc.party.in_gruppo() || gc.party_ui->visible);
}

// One who has gone to another map and come back is somebody new there.
TEST_F(FightTest, AFriendsHealthShowsAboveHisHead) {
    const Ref<Client> client = log_in("guest2", 0);
    practice::Party::unite(arvid(), service->player("Selma"));
    const auto come = [&](const std::string& map) {
        service->player("Selma").warp(map);
        until([&] { return service->find_player("Selma") && client->in_game(); });
        // Halved only after she has arrived, and on the player looked up anew, since on each map
        // she is somebody new.
        service->player("Selma").hp = service->player("Selma").most_hp / 2;
    };
    for (const char* map : {"map_b2", "map_a2"}) come(map);
    until([&] {
        // Her vid is asked for in every turn, because the one from before the journey no longer
        // counts.
        const Entity* selma = gc.other(service->player("Selma").vid);
        return selma && std::abs(selma->get_hp_percent() - 50) < 2;
    });
}

TEST_F(GroupsTest, ChallengesAreRemembered) {
    enum : u8 { END, CHALLENGE, FIGHT, REVENGE };
    // Gives the four tables as one text: fights, who challenged him, who may take revenge, and
    // whom he can't challenge.
    const auto told = [&](u32 source, u32 target, u8 mode) {
        tell(GC_PVP, source, target, mode);
        const auto all = [](const std::set<u32>& vids) {
            return Json(std::vector(vids.begin(), vids.end())).to_text();
        };
        const std::vector fights(gc._pvp_chiavi.begin(), gc._pvp_chiavi.end());
        return Json(fights).to_text() + all(gc._pvp_sfide) + all(gc._pvp_vendette) + all(gc._pvp_non_sfidabili);
    };
    // A challenge to him is kept under the challenger, and one he makes himself, in the next line,
    // under the one he challenged.
    EXPECT_EQ(told(12, MY_VID, CHALLENGE), "[][12][][]");
    EXPECT_EQ(told(MY_VID, 13, CHALLENGE), "[][12][][13]");
    // The fight takes the place of the challenge. Its key has the smaller vid in front, 11:12,
    // though 12 was named first.
    EXPECT_EQ(told(12, MY_VID, FIGHT), "[\"11:12\"][][][13]");
    EXPECT_EQ(told(20, 21, FIGHT), "[\"11:12\",\"20:21\"][][][13]");
    // The two are named the other way round and still end the fight 20:21. Neither is the player,
    // so no challenge is kept.
    EXPECT_EQ(told(21, 20, CHALLENGE), "[\"11:12\"][][][13]");
    EXPECT_EQ(told(12, MY_VID, END), "[][][][13]");
    EXPECT_EQ(told(12, MY_VID, REVENGE), "[][][12][13]");
    // An unknown mode must change nothing.
    EXPECT_EQ(told(12, MY_VID, 7), "[][][12][13]");

    // The size is 3 + 4 for each vid, so 11 fits two. 19 announces four, and only the two that are
    // there may be read. With none at all the mode becomes 2.
    const auto duel = [&](u16 size, const std::vector<u32>& vids) {
        Bytes packet = packet_of(GC_DUEL_START, size);
        for (const u32 vid : vids) append(packet, packet_of(vid));
        hear(packet);
        return fill_text("%d %s", gc._duel_mode, Json(gc._duel_vids).to_text());
    };
    EXPECT_EQ(duel(11, {12, 13}), "1 [12,13]");
    EXPECT_EQ(duel(19, {12, 13}), "1 [12,13]");
    EXPECT_EQ(duel(3, {}), "2 []");

    // Whoever has these numbers on the next map has challenged nobody.
    come_to(MY_VID);
    // The same vid again is no new arrival, so the duel lasts. Only another vid, 50, clears it
    // together with the challenges.
    EXPECT_EQ(gc._duel_mode, 2);
    come_to(50);
    EXPECT_EQ(gc._duel_mode, 0);
    EXPECT_TRUE(gc._pvp_vendette.empty() && gc._pvp_non_sfidabili.empty());
}

TEST_F(GroupsTest, DuelsWarsAndWeddingsAreSeen) {
    const auto war = [&](u8 kind, i32 first, u32 most_deaths = 0) {
        tell(GC_KINGDOMSWAR, kind, u32(first), u32(7), u32(30), u32(100), u32(0), most_deaths, u32(25));
    };
    war(0, 12);
    EXPECT_EQ(gc.kingdom_war_ui->punteggio(), "Vorhana 12/100, Ovrin 30/100, Ancora 25 min");
    pass(61);
    war(1, 13);
    // This packet says 25 minutes again, but a kind 1 brings only new scores: the clock goes on
    // from the first packet and after 61 seconds shows 24.
    EXPECT_EQ(gc.kingdom_war_ui->punteggio(), "Vorhana 13/100, Ovrin 30/100, Ancora 24 min");
    // Neither this one, with a number of deaths in it, nor the unknown kind 9 may touch the score,
    // which stays at 13.
    war(1, 14, 5);
    war(9, 15);
    EXPECT_TRUE(gc.kingdom_war_ui->punteggio().starts_with("Vorhana 13/100"));
    found_party();
    frame();
    frame();
    // The party must begin to the right of where the war's table ends, so that they don't cover
    // each other. The two frames before let the windows find their places.
    EXPECT_GT(gc.party_ui->on_screen().x, gc.kingdom_war_ui->on_screen(gc.kingdom_war_ui->size()).x);

    tell(GC_LOVER_INFO, fixed_text<25>("Runa"), u8(40));
    gc.mobile_toggle_window("wedding");
    tell(GC_LOVE_POINT_UPDATE, u8(65));
    gc.wedding_ui->wedding_action.emit("divorce");
    ASSERT_TRUE(gc.wedding_ui->child<Question>());
    EXPECT_EQ(gc.wedding_ui->child<Question>()->text(), "Vuoi divorziare da Runa?");
    // Put away without an answer, so the question is not in the way of the picture.
    gc.wedding_ui->child<Question>()->esc_premuto();
    command("DuelCountdown 3 Arvid Odo");
    pass(0.5);
    look("duel_war_and_wedding");
    gc.wedding_ui->hide_window();
    // The result names Arvid first, and the client has to know that this is the player for him to
    // be shown as the winner.
    gc.game_manager.player_name = "Arvid";
    command("DuelResult Arvid Odo");
    look("duel_won");
}

// Selma plays on the same service.
TEST_F(ClientTest, AYesOnlyCountsForWhoIsStillThere) {
    enter_game();
    Client& selma = log_in("guest2", 0);
    // Leaves the question open, so the caller decides when it is answered.
    const auto invited = [&] {
        selma.send_party_invite(arvid().vid);
        until([&] { return gc.child<Question>(); });
        return gc.child<Question>()->text();
    };
    until([&] { return gc.other(service->player("Selma").vid); });
    EXPECT_TRUE(invited().starts_with("Selma"));
    gc.child<Question>()->answer(0);
    until([&] { return gc.party.membri().size() == 2; });
    // Both must also be linked to a vid before he leaves again.
    until([&] { return gc.party.membri()[0].vid && gc.party.membri()[1].vid; });
    // Pressed again in each turn until the menu has the entry and takes it.
    until([&] { return gc.party_ui->premi_menu("exit"); });
    until([&] { return !gc.party.in_gruppo(); });

    invited();
    // Kept from before her journey, as it is this vid that has to vanish from his client.
    const u32 vid = service->player("Selma").vid;
    service->player("Selma").warp("map_b2");
    until([&] { return service->find_player("Selma") && !gc.other(vid); });
    gc.child<Question>()->answer(0);
    // His yes comes too late: she hears a refusal instead, and no party may come of it.
    until([&] { return selma.heard_text(GC_CHAT, "^NO_THANKS*^"); });
    EXPECT_FALSE(gc.party.in_gruppo());
}

TEST_F(ClientTest, WhatEndsWhileHeIsOnHisWayIsOver) {
    using namespace practice;
    enter_game();
    Client& selma = log_in("guest2", 0);
    log_in("guest3", 0);
    practice::Player& she = service->player("Selma");
    Guild &foxes = service->guilds.found("Foxes", she), &oars = *service->guilds.named("Old Oars");
    service->guild_wars.declare(foxes, oars, 0);
    service->guild_wars.begin(*service->guild_wars.between(foxes.id, oars.id));
    Party::unite(she, service->player("Torben"));
    // Everything in one text, so that a single comparison waits for all five or checks them
    // together.
    const auto known = [&] {
        return fill_text(
            "party %d, guild %d, wars %d, friends %d, married to %s",
            gc.party.membri().size(),
            gc.guild->members.size(),
            gc.guild_wars.tabelloni().size(),
            gc.friends.friends().size(),
            gc.marriage.partner
        );
    };
    // In the first round he alone leaves party and guild. In the second it is Selma, who founded
    // the guild, and so both end for all.
    for (const bool for_all : {false, true}) {
        she.character.friends = {"Arvid"};
        arvid().character.friends = {"Selma"};
        marry(she, arvid());
        Party::unite(she, arvid());
        service->guilds.join(foxes, arvid().character);
        warp("map_b2");
        // Three in the party are Selma, Torben and Arvid. All of it must be known to his client
        // first, or its absence later would prove nothing.
        until([&] { return known() == "party 3, guild 2, wars 1, friends 1, married to Selma"; });

        const u32 who = (for_all ? she : arvid()).character.id;
        // He is sent off first and everything is ended right behind him, while he is on his way.
        // What he knew from before must not outlast the arrival.
        arvid().warp("map_a2");
        selma.send_messenger_remove("Arvid");
        divorce(she);
        Party::of(she)->leave(who);
        service->guilds.leave(foxes, who);
        until([&] { return playing("map_a2") && gc.friends.friends().empty(); });
        EXPECT_EQ(known(), "party 0, guild 0, wars 0, friends 0, married to ");
        // When only he leaves, the two guilds go on with their war and its key stays. When the
        // guild itself ends, the war ends too and no key is left.
        EXPECT_EQ(gc._gvg_chiavi.empty(), for_all);
    }
}

}  // namespace
