#include "practice/service/village/dungeon_run.h"

#include "engine/text/fill.h"
#include "practice/service/service.h"

namespace practice {

DungeonRun::DungeonRun(GameMap& its_map, std::string who) : whose(std::move(who)), _map(its_map) {}

Player* DungeonRun::player() const {
    Player* found = _map.service.find_player(whose);
    return found && &found->map == &_map ? found : nullptr;
}

bool DungeonRun::cleared() const {
    return std::ranges::all_of(_beasts, [this](u32 vid) {
        const Monster* beast = _map.monster(vid);
        return !beast || beast->dead();
    });
}

Task DungeonRun::play() {
    constexpr double WAY_THERE = 60, CLOSED = 300, TO_GATHER_LOOT = 15;
    constexpr int TIME = 120;
    constexpr float AROUND = 7 * METRE;
    struct Floor {
        u32 beast;
        int count;
    };
    constexpr Floor FLOORS[] = {{101, 3}, {102, 3}, {103, 2}};

    const double latest = now() + WAY_THERE;
    co_await until([=, this] { return player() || now() >= latest; });
    for (int floor = 0; floor < int(std::size(FLOORS)) && player() && cleared(); ++floor) {
        player()->tell_client(fill_text("RefreshDungeonTimer %d %d", floor + 1, TIME));
        _beasts.clear();
        for (int i = 0; i < FLOORS[floor].count; ++i)
            _beasts.push_back(_map.add_monster(FLOORS[floor].beast, _map.free_place(_map.kind.place(PLACE), AROUND)).vid
            );
        player()->hear(fill_text("^DUNGEON_FLOOR %d*^", FLOORS[floor].count));
        const double ends = now() + TIME;
        co_await until([=, this] { return !player() || cleared() || now() >= ends; });
    }
    if (Player* tired = player()) {
        _map.service.notes.get_or_add<ClosedDungeons>().until[whose] = now() + CLOSED;
        tired->tell_client(fill_text("TrackDungeonInfo %d|%d|0#", DEVIL_TOWER, int(CLOSED)));
        tired->hear(cleared() ? "^DUNGEON_DONE*^" : "^DUNGEON_TOO_LATE*^");
        co_await seconds(TO_GATHER_LOOT);
    }
    co_await until([this] { return !player() || !player()->dead(); });
    if (Player* tired = player()) tired->warp(_map.service.maps().front()->kind.name);
    for (const u32 left : _beasts) _map.remove_monster(left);
    free();
}

}  // namespace practice
