// One player in the only dungeon of the practice world: three floors of beasts, each against the clock, on the moor.
//
//     moor.add<DungeonRun>(moor, "Arvid");  // begins once he is there, and ends by sending him home
#pragma once

#include <map>

#include "practice/service/game_map.h"

namespace practice {

class DungeonRun : public Node {
public:
    static constexpr int DEVIL_TOWER = 1093;  // as clients count the dungeons of the world
    static constexpr const char* MAP = "map_b2";
    static constexpr Vec2 PLACE = {527, 556};  // metres

    DungeonRun(GameMap& its_map, std::string who);
    const std::string whose;

private:
    void entered() override { play(); }
    Task play();
    Player* player() const;  // null: he has left, or isn't there yet
    bool cleared() const;

    GameMap& _map;
    std::vector<u32> _beasts;
};

// Until when the dungeon is closed for whom; on the game's clock. The service notes it, and forgets it when it ends.
struct ClosedDungeons {
    std::map<std::string, double> until;
};

}  // namespace practice
