// A run through the only dungeon of the practice world, the Devils' Tower: three courts, each against the clock, and a
// chest behind the last one. Those who wait there are as strong as the strongest player when their kind first appears.
//
//     DungeonRun::go(player);  // begins one, or follows his party into theirs; it ends by sending them home
//
// A party has one run. Everybody else meets nobody there: each run has a tower of its own, which looks like all others.
#pragma once

#include <map>
#include <set>

#include "practice/service/game_map.h"

namespace practice {

class DungeonRun : public Node {
public:
    static constexpr int DEVIL_TOWER = 1093;  // as clients count the dungeons of the world
    static constexpr const char* MAP = "kalvo2_map_deviltower1";

    explicit DungeonRun(GameMap& tower) : _tower(tower) {}
    static DungeonRun* of(const Player& player);  // null: none is on where he is
    static void go(Player& player);               // this and the next may end this player
    static void arrive(Player& player);           // in a tower, from wherever he comes
    static GameMap& tower_of(PracticeService& service, const Character& character);  // an empty one if he has no run

    void admit(const Player& player);  // and no other run does any more
    bool won = false;
    std::set<u32> has_opened_chest = {};  // characters

private:
    void entered() override { play(); }
    Task play();
    void bring(u32 vnum, Vec2 at);
    void tell(Player& player) const;  // how things stand
    i64 foes() const;                 // that still live

    GameMap& _tower;
    std::set<u32> _who;                 // characters; one of them may be on his way, or have lost his line
    std::map<u32, MonsterKind> _kinds;  // of their level
    std::vector<u32> _beasts;
    int _floor = 0;
    double _ends = 0;  // the time for this floor
    bool _is_over = false;
};

// Until when the dungeon is closed for whom; on the game's clock. The service notes it, and forgets it when it ends.
struct ClosedDungeons {
    std::map<std::string, double> until;
};

}  // namespace practice
