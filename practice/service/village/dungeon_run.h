// One player in the only dungeon of the practice world, the Devils' Tower: three courts, each against the clock, and a
// chest behind the last one. Those who wait there are as strong as he is.
//
//     tower.add<DungeonRun>(tower, "Arvid");  // begins once he is there, and ends by sending him home
#pragma once

#include <map>

#include "practice/service/game_map.h"

namespace practice {

class DungeonRun : public Node {
public:
    static constexpr int DEVIL_TOWER = 1093;  // as clients count the dungeons of the world
    static constexpr const char* MAP = "kalvo2_map_deviltower1";

    DungeonRun(GameMap& its_map, std::string who);
    static DungeonRun* of(const Player& player);  // null: he isn't in one

    const std::string whose;
    bool won = false, chest_is_empty = false;

private:
    void entered() override { play(); }
    Task play();
    void bring(u32 vnum, Vec2 at);
    Player* player() const;  // null: he has left, or isn't there yet
    bool cleared() const;

    GameMap& _map;
    std::map<u32, MonsterKind> _kinds;  // of his level
    std::vector<u32> _beasts;
};

// Until when the dungeon is closed for whom; on the game's clock. The service notes it, and forgets it when it ends.
struct ClosedDungeons {
    std::map<std::string, double> until;
};

}  // namespace practice
