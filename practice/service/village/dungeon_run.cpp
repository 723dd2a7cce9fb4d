/*
 * Runs parties through a tower, each run as a node on a map of its own. go() finds the run of the
 * player's party or begins one, admit() puts him on its list, and tower_of() reads that list to
 * choose the map among those of the same name. From then on play() leads the run: it waits for
 * somebody to come, brings the beasts court by court, tells how it ended, sends the players home
 * and frees the node.
 */
#include "practice/service/village/dungeon_run.h"

#include <algorithm>

#include "engine/text/fill.h"
#include "practice/service/service.h"
#include "practice/service/together/party.h"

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
    // From level 10 to 20, 1000 hp become 2000, but a damage of 26 becomes 26 * 23 / 13 = 46.
    // Multiplying comes first, or whole numbers would lose the fraction.
    for (int* figure : {&kind.hp, &kind.exp}) *figure = std::max(*figure * level / kind.level, 1);
    for (int* figure : {&kind.damage.least, &kind.damage.most})
        *figure = *figure * (level + ARMOUR) / (kind.level + ARMOUR);
    // Last, because the figures above are divided by the old level.
    kind.level = level;
}

std::vector<GameMap*> towers(const PracticeService& service) {
    std::vector<GameMap*> all = service.maps();
    std::erase_if(all, [](const GameMap* map) { return map->kind.name != DungeonRun::MAP; });
    return all;
}

GameMap& empty_tower(PracticeService& service) {
    const std::vector<GameMap*> all = towers(service);
    // A tower whose run is over counts as taken until play() has freed it. If none is empty,
    // another is made after the first, so the service needs at least one.
    for (GameMap* tower : all)
        if (!tower->child<DungeonRun>() && tower->players().empty()) return *tower;
    return service.add<GameMap>(service, all.front()->kind, 0);
}

}  // namespace

// ---- Who comes, and where to ----

DungeonRun* DungeonRun::of(const Player& player) { return player.map.child<DungeonRun>(); }

void DungeonRun::go(Player& player) {
    PracticeService& service = player.map.service;
    const Party* party = Party::of(player);
    DungeonRun* joined = nullptr;
    for (const GameMap* tower : towers(service)) {
        auto* run = tower->child<DungeonRun>();
        if (!run || run->_is_over) continue;
        // Those who are on no map at the moment stay on the list: they may be on their way.
        for (const GameMap* map : service.maps())  // whoever plays elsewhere has left it
            for (const Player* one : map->players())
                if (map != tower) run->_who.erase(one->character.id);
        // Without a party nobody is a companion, so a single player gets a new run.
        const auto is_companion = [party](u32 who) { return party && party->role_of(who) >= 0; };
        if (std::ranges::any_of(run->_who, is_companion)) joined = run;
    }
    if (!joined) {
        GameMap& tower = empty_tower(service);
        joined = &tower.add<DungeonRun>(tower);
    }
    // He has to be on the list before he travels, or tower_of() wouldn't find this run for him.
    joined->admit(player);
    player.travel(MAP, joined->_tower.kind.start);
}

void DungeonRun::admit(const Player& player) {
    // Taken off all lists first, so that a character belongs to one run at most.
    for (const GameMap* tower : towers(_tower.service))
        if (auto* run = tower->child<DungeonRun>()) run->_who.erase(player.character.id);
    _who.insert(player.character.id);
}

GameMap& DungeonRun::tower_of(PracticeService& service, const Character& character) {
    for (GameMap* tower : towers(service))
        if (const auto* run = tower->child<DungeonRun>(); run && run->_who.contains(character.id)) return *tower;
    return empty_tower(service);
}

void DungeonRun::arrive(Player& player) {
    if (player.map.kind.name != MAP) return;
    const DungeonRun* run = of(player);
    if (!run) player.hear("^DUNGEON_OVER*^");
    else if (!run->_who.contains(player.character.id)) player.travel(MAP, player.at);  // others have begun here
    else if (run->_floor > 0) run->tell(player);
}

// ---- The fight ----

i64 DungeonRun::foes() const {
    return std::ranges::count_if(_beasts, [this](u32 vid) {
        const Monster* beast = _tower.monster(vid);
        // A beast that the map no longer knows counts as fallen.
        return beast && !beast->dead();
    });
}

void DungeonRun::bring(u32 vnum, Vec2 at) {
    const auto [kind, is_new] = _kinds.try_emplace(vnum, _tower.service.world.monsters.at(vnum));
    // Only the first of its kind in this run is measured, so later ones are equally strong. There
    // must be a player on the map, which play() checks just before, without waiting in between.
    if (is_new) grow_to(kind->second, (*std::ranges::max_element(_tower.players(), {}, &Player::level))->level);
    _beasts.push_back(_tower.add_monster(kind->second, at).vid);
}

void DungeonRun::tell(Player& player) const {
    constexpr int CLOSED = 300;
    for (const u32 vid : _beasts)  // whose levels aren't those of their kinds
        if (const Monster* beast = _tower.monster(vid)) player.line.send(say::details(*beast, {}, 0, 0, 0));
    // What follows the early return below is for the end of a run: the service notes the closing,
    // as the run itself is soon gone.
    const int left = _is_over ? 0 : int(_ends - now());
    player.tell_client(fill_text("RefreshDungeonTimer %d %d", _floor, left));
    if (!_is_over) return player.hear(fill_text("^DUNGEON_FLOOR %d*^", foes()));
    _tower.service.notes.get_or_add<ClosedDungeons>().until[player.name] = now() + CLOSED;
    player.tell_client(fill_text("TrackDungeonInfo %d|%d|0#", DEVIL_TOWER, CLOSED));
    player.hear(won ? "^DUNGEON_DONE*^" : "^DUNGEON_TOO_LATE*^");
}

Task DungeonRun::play() {
    constexpr double WAY_THERE = 60, TIME = 180, TO_GATHER_LOOT = 60;
    constexpr float AROUND = 7 * METRE;
    const std::vector<Player*>& players = _tower.players();

    const double latest = now() + WAY_THERE;
    co_await until([&players, latest] { return !players.empty() || now() >= latest; });
    for (const Court& court : COURTS) {
        // Beasts that still live here mean that time ran out in the court before. In the first
        // round there are none.
        if (players.empty() || foes() > 0) break;
        ++_floor;
        _ends = now() + TIME;
        _beasts.clear();
        for (const u32 beast : court.beasts) bring(beast, _tower.free_place(_tower.kind.place(court.middle), AROUND));
        for (Player* player : players) tell(*player);
        co_await until([this, &players] { return players.empty() || foes() == 0 || now() >= _ends; });
    }
    // Set before anybody is told, since tell() chooses its words by these two.
    _is_over = true;
    won = foes() == 0;
    for (Player* player : players) tell(*player);
    // 60 seconds after a victory, 15 after a defeat.
    if (!players.empty()) co_await seconds(won ? TO_GATHER_LOOT : TO_GATHER_LOOT / 4);
    while (!players.empty()) {
        // Goes through a copy, because warping takes players off the list itself.
        for (Player* player : std::vector(players))
            if (!player->dead()) player->warp(_tower.service.village().kind.name);
        if (!players.empty()) co_await seconds(1);  // the dead rise first
    }
    // Has to come before free(), which ends the list of beasts along with the run.
    for (const u32 left : _beasts) _tower.remove_monster(left);
    free();
}

}  // namespace practice
