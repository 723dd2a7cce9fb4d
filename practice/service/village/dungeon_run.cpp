#include "practice/service/village/dungeon_run.h"

#include "engine/core/find.h"
#include "engine/text/fill.h"
#include "practice/service/service.h"

namespace practice {

namespace {

constexpr u32 SOLDIER = 110, WISP = 111, CAPTAIN = 114;

struct Court {
    Vec2 middle;  // metres
    std::vector<u32> beasts;
};
const Court COURTS[] = {
    {{128, 168}, {SOLDIER, SOLDIER}},
    {{128, 128}, {WISP, WISP, WISP}},
    {{128, 88}, {CAPTAIN, SOLDIER}},
};

void grow_to(MonsterKind& kind, int level) {
    constexpr int ARMOUR = 3;  // worth so many levels, and beginners wear nearly as much of it
    for (int* figure : {&kind.hp, &kind.exp}) *figure = std::max(*figure * level / kind.level, 1);
    for (int* figure : {&kind.damage.least, &kind.damage.most})
        *figure = *figure * (level + ARMOUR) / (kind.level + ARMOUR);
    kind.level = level;
}

}  // namespace

DungeonRun::DungeonRun(GameMap& its_map, std::string who) : whose(std::move(who)), _map(its_map) {}

DungeonRun* DungeonRun::of(const Player& player) {
    const std::vector<DungeonRun*> all = player.map.children<DungeonRun>();
    DungeonRun* const* found = find_in(all, player.name, &DungeonRun::whose);
    return found ? *found : nullptr;
}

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

void DungeonRun::bring(u32 vnum, Vec2 at) {
    const auto [kind, is_new] = _kinds.try_emplace(vnum, _map.service.world.monsters.at(vnum));
    if (is_new) grow_to(kind->second, player()->level);
    const Monster& beast = _map.add_monster(kind->second, at);
    _map.tell_all(say::details(beast, {}, 0, 0, 0));  // its level isn't the one of its kind
    _beasts.push_back(beast.vid);
}

Task DungeonRun::play() {
    constexpr double WAY_THERE = 60, CLOSED = 300, TO_GATHER_LOOT = 60;
    constexpr int TIME = 180;
    constexpr float AROUND = 7 * METRE;

    const double latest = now() + WAY_THERE;
    co_await until([=, this] { return player() || now() >= latest; });
    int floor = 0;
    for (const Court& court : COURTS) {
        if (!player() || !cleared()) break;
        player()->tell_client(fill_text("RefreshDungeonTimer %d %d", ++floor, TIME));
        _beasts.clear();
        for (const u32 beast : court.beasts) bring(beast, _map.free_place(_map.kind.place(court.middle), AROUND));
        player()->hear(fill_text("^DUNGEON_FLOOR %d*^", court.beasts.size()));
        const double ends = now() + TIME;
        co_await until([=, this] { return !player() || cleared() || now() >= ends; });
    }
    if (Player* tired = player()) {
        won = cleared();
        _map.service.notes.get_or_add<ClosedDungeons>().until[whose] = now() + CLOSED;
        tired->tell_client(fill_text("TrackDungeonInfo %d|%d|0#", DEVIL_TOWER, int(CLOSED)));
        tired->tell_client(fill_text("RefreshDungeonTimer %d 0", floor));
        tired->hear(won ? "^DUNGEON_DONE*^" : "^DUNGEON_TOO_LATE*^");
        co_await seconds(won ? TO_GATHER_LOOT : TO_GATHER_LOOT / 4);
    }
    co_await until([this] { return !player() || !player()->dead(); });
    if (Player* tired = player()) tired->warp(_map.service.village().kind.name);
    for (const u32 left : _beasts) _map.remove_monster(left);
    free();
}

}  // namespace practice
