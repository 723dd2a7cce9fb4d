/*
 * Sends players into the dungeon by a chat order and checks which copy of its map they share, what
 * its clock tells them and how a visit ends. The tests change the service directly, by warps, hits
 * and parties, and then wait for what the client hears or where the player is. Messages from an
 * earlier visit would end such a wait too soon, so what was heard is cleared before an order is
 * repeated. Players are looked up by name again after a change of map.
 */
#include "practice/service/fighting.h"
#include "practice/service/together/party.h"
#include "practice/service/village/dungeon_run.h"
#include "tests/kit/practice_test.h"

namespace {

TEST_F(PracticeTest, WhoeverLeavesTheDungeonLeavesNoBeastsThere) {
    Client& arvid = log_in("guest", 0);
    const practice::GameMap& tower = service->map(practice::DungeonRun::MAP);
    // The player may be missing for a while when he changes maps, which counts as not being there
    // yet.
    const auto in_village = [&] {
        const practice::Player* player = service->find_player("Arvid");
        return player && player->map.kind.name == "map_a2";
    };
    // First he walks out, then he dies inside. The second visit also shows that the beasts of the
    // first are gone, or there would be more than two.
    for (const bool dies : {false, true}) {
        arvid.heard.clear();
        arvid.send_chat("/track_window teleport 1093");
        until([&] { return arvid.ever_heard(GC_CHAT, "RefreshDungeonTimer 1"); });
        EXPECT_EQ(tower.monsters().size(), 2u);
        if (dies) {
            service->player("Arvid").kill();
            until([&] { return arvid.get_current_phase() == PHASE_DEAD; });
            arvid.send_chat("/restart_town");
        } else {
            service->player("Arvid").warp("map_a2");
        }
        // The map is emptied some time after he has left, so the wait covers the player, the
        // client and the beasts together.
        until([&] { return in_village() && arvid.in_game() && tower.monsters().empty(); });
        EXPECT_FALSE(service->player("Arvid").dead());
    }
}

TEST_F(PracticeTest, APartyFightsTogetherAndStrangersElsewhere) {
    // Held by Ref, because Selma and Torben lose their lines and get new clients under the same
    // names.
    Ref<Client> arvid = log_in("guest", 0), selma = log_in("guest2", 0), torben = log_in("guest3", 0);
    const auto travel = [](Client& client) {
        client.heard.clear();
        client.send_chat("/track_window teleport 1093");
    };
    const auto told = [&](const Client& client, std::string_view what) {
        until([&] { return client.ever_heard(GC_CHAT, what); });
    };
    // Gives the address of the map a player is on. Equal addresses mean the same copy of the
    // dungeon, and all copies have the same name.
    const auto tower_of = [&](const char* name) { return &service->player(name).map; };
    // They must be a party before Selma sets out, as that is what leads her into Arvid's copy.
    practice::Party::unite(service->player("Arvid"), service->player("Selma"));
    for (Client* each : {&*arvid, &*torben}) travel(*each);
    for (const Client* each : {&*arvid, &*torben}) told(*each, "RefreshDungeonTimer 1 180");
    // Lets Arvid's clock run down from 180, so that a clock of her own would be told from his when
    // Selma follows.
    pass(20);
    travel(*selma);
    told(*selma, "DUNGEON_FLOOR 2");
    EXPECT_FALSE(selma->ever_heard(GC_CHAT, "RefreshDungeonTimer 1 180")) << "it is her friend's clock";
    EXPECT_EQ(tower_of("Selma"), tower_of("Arvid"));
    EXPECT_NE(tower_of("Torben"), tower_of("Arvid"));
    // Her arrival has added no beasts to the two.
    for (const char* name : {"Arvid", "Torben"}) EXPECT_EQ(tower_of(name)->monsters().size(), 2u);

    selma->free();  // she loses her line
    until([&] { return !service->find_player("Selma"); });
    // Arvid is still inside, so the visit goes on and she comes back into it.
    selma = log_in("guest2", 0);
    told(*selma, "RefreshDungeonTimer 1");
    EXPECT_EQ(tower_of("Selma"), tower_of("Arvid"));

    practice::Party::of(service->player("Arvid"))->leave(service->player("Selma").character.id);
    pass(1);
    EXPECT_EQ(tower_of("Selma"), tower_of("Arvid")) << "what they began together they end together";
    // Going out ends her part in the visit. Without the party, the next order gives her a copy of
    // her own with a full clock.
    service->player("Selma").warp("map_a2");
    until([&] { return service->find_player("Selma") && selma->in_game(); });
    travel(*selma);
    told(*selma, "RefreshDungeonTimer 1 180");
    EXPECT_NE(tower_of("Selma"), tower_of("Arvid"));
    // Set directly, without a wedding. It leads her into his copy although they are no longer a
    // party.
    service->player("Selma").character.partner = "Arvid";
    selma->send_chat("/warp_to_partner");
    until([&] { return service->find_player("Selma") && tower_of("Selma") == tower_of("Arvid"); });
    EXPECT_EQ(practice::kingdom_of(service->player("Selma"), service->player("Arvid")), 0) << "or a click attacks her";

    // Torben was alone, so nobody keeps his visit going while he is away. He comes back to an
    // empty map and is told that it is over.
    torben->free();
    until([&] { return !service->find_player("Torben"); });
    torben = log_in("guest3", 0);
    told(*torben, "DUNGEON_OVER");
    EXPECT_TRUE(tower_of("Torben")->monsters().empty());
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(PracticeTest, OnlyTheDungeonThatExistsIsOpen) {
    Client& arvid = log_in("guest", 0);
    arvid.send_chat("/track_window load 0 1 2 3 4");
    // The list has to be there first, or the last check would pass on mere silence.
    until([&] { return arvid.ever_heard(GC_CHAT, "TrackDungeonInfo 2092|"); });
    EXPECT_TRUE(arvid.ever_heard(GC_CHAT, "|0#4138|"));
    EXPECT_FALSE(arvid.ever_heard(GC_CHAT, "1093|"));
}

TEST_F(PracticeTest, ADungeonHasThreeCourtsAndAChest) {
    Client& arvid = log_in("guest", 0);
    arvid.send_chat("/track_window teleport 1093");
    const auto told = [&](u8 by, const std::string& text) { until([&] { return arvid.ever_heard(by, text); }); };
    // The chest is the first of the map's merchants. What was heard is cleared after the warp and
    // before the click, so an answer can only come from this click.
    const auto open_chest = [&] {
        practice::Player& player = service->player("Arvid");
        const auto& [vid, chest] = *player.map.merchants().begin();
        player.warp(player.map.kind.name, chest.at + Vec2(0, 200));
        arvid.heard.clear();
        arvid.send_on_click(vid);
    };
    // The beasts of the three courts. When the last one of a court falls, the next court begins
    // and the clock is told again, which the following round waits for.
    for (const size_t count : {2, 3, 2}) {
        told(4, "RefreshDungeonTimer");
        practice::Player& player = service->player("Arvid");
        // The numbers are gathered first, since hits change the beasts on the map. Dead ones may
        // still lie there from the court before and are left out.
        std::vector<u32> beasts;
        for (const auto& [vid, monster] : player.map.monsters())
            if (!monster.dead()) beasts.push_back(vid);
        EXPECT_EQ(beasts.size(), count);
        open_chest();
        told(4, "CHEST_GUARDED");
        EXPECT_TRUE(arvid.last(45).empty()) << "a page would cover his bar";
        arvid.send_chat("/track_window teleport 1093");
        told(4, "DUNGEON_RESTS");  // he is there already
        // Cleared before the hits, because the last of them brings the messages that the next
        // round, or the end, waits for.
        arvid.heard.clear();
        for (const u32 vid : beasts) {
            practice::Monster& beast = *player.map.monster(vid);
            EXPECT_EQ(beast.level, player.level) << "as strong as he is";
            player.map.hit(beast, player, 10'000);
        }
    }
    told(4, "TrackDungeonInfo 1093|300|0#");
    told(4, "RefreshDungeonTimer 3 0");
    told(4, "DUNGEON_DONE");
    open_chest();
    told(45, "CHEST_OPENS");
    open_chest();
    told(45, "CHEST_EMPTY");
    EXPECT_EQ(service->player("Arvid").character.quests["DEEP"].stage, 100);
    // He is taken home without asking for it, and a new visit is refused for now.
    until([&] { return service->find_player("Arvid") && service->player("Arvid").map.kind.name == "map_a2"; });
    arvid.heard.clear();
    arvid.send_chat("/track_window teleport 1093");
    told(4, "DUNGEON_RESTS");
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
