#include "tests/kit/practice_test.h"

namespace {

TEST_F(PracticeTest, WhoeverLeavesTheDungeonLeavesNoBeastsThere) {
    Client& arvid = log_in("guest", 0);
    arvid.send_chat("/track_window teleport 1093");
    until([&] { return arvid.ever_heard(4, "RefreshDungeonTimer 1"); });
    const practice::GameMap& moor = service->player("Arvid").map;
    const auto beasts = [&] {
        return std::ranges::count_if(moor.monsters(), [](const auto& one) { return !one.second.pack; });
    };
    EXPECT_EQ(beasts(), 3);
    service->player("Arvid").warp("map_a2");
    until([&] { return beasts() == 0; });
}

TEST_F(PracticeTest, ADungeonHasThreeFloorsAndCloses) {
    Client& arvid = log_in("guest", 0);
    arvid.send_chat("/track_window teleport 1093");
    const auto told = [&](const std::string& command) { until([&] { return arvid.ever_heard(4, command); }); };
    for (int floor = 1; floor <= 3; ++floor) {
        told("RefreshDungeonTimer " + std::to_string(floor));
        practice::Player& player = service->player("Arvid");
        std::vector<u32> beasts;
        for (const auto& [vid, monster] : player.map.monsters())
            if (!monster.pack && !monster.dead()) beasts.push_back(vid);
        EXPECT_EQ(beasts.size(), floor == 3 ? 2u : 3u);
        arvid.heard.clear();
        arvid.send_chat("/track_window teleport 1093");
        told("DUNGEON_RESTS");  // he is there already
        for (const u32 vid : beasts) player.map.hit(*player.map.monster(vid), player, 10'000);
    }
    told("TrackDungeonInfo 1093|300|0#");
    told("DUNGEON_DONE");
    until([&] { return service->find_player("Arvid") && service->player("Arvid").map.kind.name == "map_a2"; });
    arvid.heard.clear();
    arvid.send_chat("/track_window teleport 1093");
    told("DUNGEON_RESTS");
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
