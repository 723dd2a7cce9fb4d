/*
 * Runs one map: who and what is on it, what its monsters and strolling merchants do, and what the
 * players' clients hear of it. entered fills it from its MapKind; from then on update lets
 * everybody act whose acts_at has come, and after and every do what is due later. Positions and
 * health change here first and are then told to the clients, while join sends a newcomer what is
 * already there. Delayed steps keep the vid of a fighter and look it up again, since it may be
 * gone by then.
 */
#include "practice/service/game_map.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/core/wait.h"
#include "engine/platform/chance.h"
#include "engine/platform/platform.h"
#include "practice/service/ailments.h"
#include "practice/service/crowd.h"
#include "practice/service/directions.h"
#include "practice/service/encircling.h"
#include "practice/service/fighting.h"
#include "practice/service/footprints.h"
#include "practice/service/service.h"
#include "practice/service/story.h"
#include "practice/service/together/exchange.h"
#include "practice/service/together/marriage.h"
#include "practice/service/together/party.h"
#include "practice/service/village/companion.h"
#include "practice/service/village/dungeon_run.h"
#include "src/Services/asset_io.h"

namespace practice {

namespace {

constexpr float STRIDE = 4 * METRE;  // how far a monster gets between two thoughts ...
constexpr double THOUGHT = 1;        // ... which are as many seconds apart
constexpr double BETWEEN_BLOWS = 1.8;
constexpr double BITE_LANDS = 0.42;  // after it began
constexpr float SIGHT = 8 * METRE;
constexpr float LONGEST_CHASE = 40 * METRE;  // from where it lives
constexpr i64 PRECIOUS = 1000;               // what is worth as much is a rare find
constexpr double FALLS = 0.7;                // then one sees what it leaves
constexpr double CORPSE_LIES = 5;
constexpr double ITEM_LIES = 180;

float distance(Vec2 a, Vec2 b) { return glm::distance(a, b); }

// Draws from a square, so a place can lie up to 1.4 times the radius away, in a corner.
Vec2 near(Vec2 middle, float radius) {
    const auto off = [radius] { return random_between(-radius, radius); };
    return middle + Vec2(off(), off());
}

}  // namespace

void Actor::turn_to(Vec2 place) {
    const Vec2 way = place - at;
    // The angle runs from the y axis towards the x axis, and 360 is added because atan2 also gives
    // negative ones. A way of (1, 0) gives 90, so 450 / 5 % 72 = 18; (-1, 0) gives -90, so 270 / 5
    // = 54.
    direction = (int(glm::degrees(std::atan2(way.x, way.y))) + 360) / 5 % 72;
}

GameMap::GameMap(PracticeService& its_service, const MapKind& its_kind, int port)
    : Node(its_kind.name), service(its_service), kind(its_kind), door(its_service.address(), port) {}

void GameMap::entered() {
    const std::string walls = "Assets/Data/collisioni/attr_" + kind.name + ".atr";
    // The grid is asked with the world's coordinates, so it has to know where this map begins.
    _walls = {.base_x = i64(kind.area.position.x), .base_y = i64(kind.area.position.y)};
    if (AssetIO::exists(walls)) _walls.read(walls);
    for (const MapKind::Pack& pack : kind.packs)
        for (int i = 0; i < pack.count; ++i) settle(pack);
    for (const MapKind::Stand& stand : kind.stands)
        for (int i = 0; i < stand.count; ++i) open_stand(stand);
    constexpr double RECOVERY = 5;
    every(RECOVERY, [this] {
        for (Player* player : _players) {
            player->recover();
            grow_fond(*player);
        }
        for (auto& [vid, monster] : _monsters) recover(monster);
    });
}

void GameMap::open_stand(const MapKind::Stand& stand) {
    const MerchantKind& type = service.world.merchants.at(stand.vnum);
    Merchant merchant;
    merchant.vid = service.new_vid();
    merchant.kind = type.animal ? ActorKind::PET : ActorKind::MERCHANT;
    merchant.race = type.vnum;
    merchant.name = type.name;
    // The merchant isn't in _merchants yet, so free_stand compares the place only with those who
    // came before.
    merchant.at = stand.radius > 0 ? free_stand(stand) : stand.at;
    merchant.turn(stand.radius > 0 ? platform.random_whole(0, 359) : stand.direction);
    merchant.type = &type;
    merchant.stand = &stand;
    for (const u32 vnum : type.sells) {
        const Item item = {&service.world.items.at(vnum)};
        // A ware that finds no room in the window is left out.
        if (const auto place = merchant.wares.place_for(item)) merchant.wares.put(*place, item);
    }
    _merchants[merchant.vid] = merchant;
}

void GameMap::tell_all(const Bytes& packet, const Player* except) {
    for (const Player* player : _players)
        if (player != except) player->line.send(packet);
}

// ---- Players ----

// Its own appearance comes first: when that is far from where the client has it, the client forgets all others.
void GameMap::join(Player& player) {
    // Details go out after the appearance they belong to, and they depend on who sees them, as a
    // kingdom does.
    const auto introduce = [](const Player& who, const Player& to) {
        to.line.send(say::appears(who));
        to.line.send(say::details(who, to));
    };
    introduce(player, player);
    for (const Player* other : _players) {
        introduce(player, *other);
        introduce(*other, player);
    }
    for (const auto& [vid, monster] : _monsters) player.line.send(say::appears(monster));
    for (const auto& [vid, merchant] : _merchants) {
        player.line.send(say::appears(merchant));
        // Those who stroll are set to walking; whoever has a fixed stand never moves and needs no
        // word about it.
        if (merchant.stand->radius > 0) player.line.send(say::runs(vid, false));
    }
    for (const auto& [vid, item] : _ground) player.line.send(say::lies_there(item));
    for (const Crowd* crowd : children<Crowd>()) crowd->show_to(player.line);
    for (const WalkingCompanion* companion : children<WalkingCompanion>()) companion->show_to(player.line);
    player.line.send(say::marks(*this));
    service.markets.show_to(player);
    // He is added last, so the loop above doesn't introduce him to himself. Only his address is
    // kept: he must leave before he is destroyed.
    _players.push_back(&player);
}

void GameMap::leave(Player& player) {
    if (player.exchange) player.exchange->leave(player);
    service.markets.look_away(player);
    // He is off the list before the others are told, so he doesn't hear of his own disappearance,
    // and a second call tells nobody anything.
    if (std::erase(_players, &player)) tell_all(say::disappears(player.vid));
}

// His client only notices it by itself when he comes to a place far from the last one.
void GameMap::part(Player& player) {
    // exchange clears the target and gives the old one, so his client is told only if he had one.
    if (std::exchange(player.target, 0)) player.line.send(say::no_target());
    for (Player* other : _players)
        if (other->target == player.vid) other->target = 0;
}

Player* GameMap::player(u32 vid) {
    Player** found = find_in(_players, vid, &Player::vid);
    return found ? *found : nullptr;
}

// ---- Monsters and merchants ----

Monster& GameMap::add_monster(const MonsterKind& type, Vec2 at) {
    Monster monster;
    monster.vid = service.new_vid();
    monster.race = type.vnum;
    monster.name = type.name;
    monster.level = type.level;
    monster.at = at;
    monster.direction = platform.random_whole(0, 71);
    monster.hp = monster.most_hp = type.hp;
    monster.type = &type;
    // The first thoughts are spread over a second, so that a pack settled at once doesn't move in
    // step.
    monster.acts_at = now() + THOUGHT * platform.random();
    tell_all(say::appears(monster, true));
    return _monsters[monster.vid] = monster;
}

void GameMap::settle(const MapKind::Pack& pack) {
    // The pack is set on the monster already stored in the map, as add_monster gives a reference
    // to that one.
    add_monster(pack.vnum, free_place(pack.at, pack.radius)).pack = &pack;
    // When the map is first filled nothing waits in _back_at, so marks go out only for a lone
    // beast that has come back.
    if (_back_at.erase(&pack) > 0 && pack.count == 1) tell_all(say::marks(*this));
}

double GameMap::back_in(const MapKind::Pack& pack) const {
    const auto dead = _back_at.find(&pack);
    // Gives 0 both for a pack that isn't waited for and for one whose time has just run out.
    return dead == _back_at.end() ? 0 : std::max(dead->second - now(), 0.0);
}

Monster& GameMap::add_monster(u32 vnum, Vec2 at) { return add_monster(service.world.monsters.at(vnum), at); }

void GameMap::remove_monster(u32 vid) {
    if (_monsters.erase(vid) > 0) tell_all(say::disappears(vid));
}

Monster* GameMap::monster(u32 vid) {
    const auto found = _monsters.find(vid);
    return found == _monsters.end() ? nullptr : &found->second;
}

Merchant* GameMap::merchant(u32 vid) {
    const auto found = _merchants.find(vid);
    return found == _merchants.end() ? nullptr : &found->second;
}

const Actor* GameMap::fighter(u32 vid) {
    if (const Player* found = player(vid)) return found;
    return monster(vid);
}

// Ends what happens to a monster when it is struck; a dead one takes nothing more, so it can't die
// twice and leave its drops again. A dodged blow comes here with damage 0: it costs no health but
// is still told.
void GameMap::hit(Monster& monster, Player& by, int damage, say::DamageFlag how) {
    if (monster.dead()) return;
    // It turns on whoever struck last, even if it was after somebody else.
    monster.prey = by.vid;
    monster.hp = std::max(monster.hp - damage, 0);
    tell_all(say::damage(monster.vid, damage, how));
    tell_health(monster);
    if (monster.dead()) die(monster, by);
}

void GameMap::tell_health(const Actor& fighter) const {
    for (const Player* player : _players)
        if (player->target == fighter.vid) player->line.send(say::health(fighter));
}

// Whoever runs from a beast has to begin anew.
void GameMap::recover(Monster& monster) {
    constexpr int PART = 5;
    // A beast that still has a prey doesn't heal; prey_of sets that to 0 once nobody is within its
    // reach.
    if (monster.dead() || monster.prey != 0 || monster.hp == monster.most_hp) return;
    // With 500 at most it gets 100 back each time, so from nearly nothing it is whole after five
    // rounds of 5 seconds.
    monster.hp = std::min(monster.hp + monster.most_hp / PART, monster.most_hp);
    tell_health(monster);
}

// Everything that follows a death is set off here once: the drops, the news, the experience, the
// removal of the corpse and the return of the pack.
void GameMap::die(Monster& monster, Player& killer) {
    const MonsterKind& type = *monster.type;
    tell_all(say::dies(monster.vid));
    const auto leave = [&](const Item& item, i64 gold = 0) {
        // The place is chosen now, while the monster is at hand; only the drop itself waits.
        after(FALLS, [this, at = free_place(monster.at, METRE), item, gold] { drop(at, item, gold); });
    };
    if (const int gold = type.gold.draw(); gold > 0) leave({}, gold);
    for (const auto& [vnum, chance] : type.drops) {
        // Each drop has its own draw, so one beast can leave several things or none.
        if (platform.random() >= chance) continue;
        const ItemKind& found = service.world.items.at(vnum);
        leave({&found, 1});
        const char* news = found.kept_in == Window::dragon_souls ? "SOUL_FIND" : "RARE_FIND";
        if (found.price >= PRECIOUS) killer.hear(fill_text("^%s I%d*^", news, vnum));
    }
    const bool is_alone = monster.pack && monster.pack->count == 1;
    if (is_alone)
        for (Player* player : _players) player->hear(fill_text("%s ^BEAST_FALLS M%d*^", killer.name, type.vnum));
    gain_together(killer, type.exp);
    killer.line.child<Stories>()->done(fill_text("slain %d", type.vnum));
    // Until then the dead monster stays in _monsters, which is why those who go through that list
    // ask for dead().
    after(CORPSE_LIES, [this, vid = monster.vid] { remove_monster(vid); });
    // Monsters added without a pack, by vnum or kind, aren't replaced.
    if (!monster.pack) return;
    _back_at[monster.pack] = now() + type.back_after;
    if (is_alone) tell_all(say::marks(*this));
    // One death brings back one monster, so a pack keeps its number. The pack belongs to the
    // MapKind, so its address holds while the map lives.
    after(type.back_after, [this, pack = monster.pack] { settle(*pack); });
}

// ---- What monsters do ----

void GameMap::update(double) {
    // What act leads to later, such as a bite, goes through after, so no monster is added or
    // erased while this loop runs.
    for (auto& [vid, monster] : _monsters)
        if (!monster.dead() && now() >= monster.acts_at) act(monster);
    for (auto& [vid, merchant] : _merchants)
        if (merchant.stand->radius > 0 && now() >= merchant.acts_at) stroll(merchant);
}

// Who has no stall to look after goes some steps now and then.
void GameMap::stroll(Merchant& merchant) {
    constexpr double LONGEST_REST = 12;
    const MapKind::Stand& home = *merchant.stand;
    // free_stand also counts the merchant himself, so the goal is normally at least a metre off.
    // straight_on then ends the way before a wall.
    const Vec2 to = straight_on(merchant.at, free_stand(home) - merchant.at);
    // Set before the crowd is asked, so that somebody whose way is blocked tries another one in a
    // second and not at every update.
    merchant.acts_at = now() + 1;
    for (const Crowd* crowd : children<Crowd>())
        if (crowd->is_in_way(merchant.at, to)) return;
    const double seconds = distance(to, merchant.at) / (merchant.type->walks * METRE);
    merchant.turn_to(to);
    // For the service he is there at once, while the client shows him walking. So the next start
    // waits for the walk and the rest: 3 m at 1.5 m a second take 2 seconds, then come up to 12 of
    // rest.
    merchant.at = to;
    merchant.acts_at = now() + seconds + LONGEST_REST * platform.random();
    tell_all(say::moves(merchant, say::GO, 0, int(1000 * seconds)));
}

// Chooses in order: the prey it already has, its leader's, then for aggressive kinds the first
// player in the list within sight, who needn't be the nearest. Others fight only when struck or
// led.
Player* GameMap::prey_of(Monster& monster) {
    const auto reachable = [&](const Player* player) {
        // The chase is measured from the pack's middle to the player, not to the monster, so a
        // player who draws it too far from home is given up. Without a pack it is measured from
        // where the monster stands.
        const Vec2 home = monster.pack ? monster.pack->at : monster.at;
        return player && !player->dead() && !is_peaceful(player->at) && distance(player->at, home) < LONGEST_CHASE;
    };
    for (const u32 vid : {monster.prey, hunted_by_leader(*this, monster)})
        if (Player* prey = player(vid); reachable(prey)) return prey;
    // Forgetting the prey is what lets recover heal the monster.
    monster.prey = 0;
    if (!monster.type->aggressive) return nullptr;
    for (Player* player : _players)
        if (reachable(player) && distance(player->at, monster.at) < SIGHT) return player;
    return nullptr;
}

void GameMap::act(Monster& monster) {
    constexpr double STROLLS = 0.1;  // of all thoughts
    // The usual pause, set first; attack and await_turn replace it with their own.
    monster.acts_at = now() + THOUGHT;
    if (Player* prey = prey_of(monster)) {
        // A prey once seen within 8 m is kept, so it has to get out of the chase's 40 m to be rid
        // of the monster.
        monster.prey = prey->vid;
        const bool in_reach = can_bite_from(*this, monster, monster.at, prey->at);
        const bool stays = in_reach && !is_leader_aside(monster, *prey);
        // A leader that could bite but isn't in front of its prey goes on around it. If it can't
        // get anywhere, it bites from where it stands.
        if (!stays && walk(monster, place_around(*this, monster, *prey))) return;
        if (in_reach && is_its_turn(*this, monster)) attack(monster, *prey);
        else await_turn(monster, *prey);
    } else if (monster.pack && platform.random() < STROLLS) {
        walk(monster, free_place(monster.pack->at, monster.pack->radius));
    }
}

void GameMap::attack(Monster& monster, Player& prey) {
    monster.acts_at = now() + BETWEEN_BLOWS;
    // This holds back the others after the same prey, through is_its_turn.
    monster.struck_at = now();
    monster.turn_to(prey.at);
    tell_all(say::moves(monster, say::STRIKE));
    // Damage and defence are settled when the bite begins; what the prey puts on before it lands
    // no longer counts.
    const int damage = std::max(monster.type->damage.draw() - prey.character.defence(), 1);
    after(BITE_LANDS, [this, biter = monster.vid, bitten = prey.vid, damage] {
        const Monster* still_there = this->monster(biter);
        Player* bitten_one = player(bitten);
        // A monster killed before its bite lands does no harm, nor does one whose prey has left
        // the map.
        if (!still_there || still_there->dead() || !bitten_one) return;
        bitten_one->hurt(damage);
        if (still_there->type->poison > 0 && !bitten_one->dead()) poison(*bitten_one, still_there->type->poison);
    });
}

// With its eyes on the prey.
void GameMap::await_turn(Monster& monster, const Player& prey) {
    constexpr double SOON = 0.2;
    // Shorter than a thought, so that it notices soon when its turn has come.
    monster.acts_at = now() + SOON;
    const int before = monster.direction;
    monster.turn_to(prey.at);
    // Directions have steps of 5 degrees, so small moves of the prey cause no packet.
    if (monster.direction != before) tell_all(say::moves(monster, say::STAND));
}

// Around what stands in its way, if that isn't too large.
bool GameMap::walk(Monster& monster, Vec2 to) {
    // Straight on first, then about 40 degrees to either side, then about 80.
    constexpr float DETOURS[] = {0, 0.7f, -0.7f, 1.4f, -1.4f};  // turns, in radians
    const float way = std::min(distance(to, monster.at), STRIDE);
    // This also keeps a way of length 0 from normalize, which would divide by it.
    if (way < METRE / 10) return false;
    const Vec2 ahead = glm::normalize(to - monster.at) * way;
    for (const float turn : DETOURS) {
        const Vec2 there = straight_on(monster.at, turned(ahead, turn));
        const float walked = distance(there, monster.at);
        // A wall that cuts the way to less than half, or another beast at its end, leads to the
        // next detour.
        if (walked < way / 2 || !has_room(*this, monster, there)) continue;
        monster.turn_to(there);
        monster.at = there;
        // The time goes with the distance, so the speed stays the same: 4 m take 1000 ms, 2 m take
        // 500.
        tell_all(say::moves(monster, say::GO, 0, int(1000 * THOUGHT * walked / STRIDE)));
        return true;
    }
    return false;
}

bool GameMap::is_wall(Vec2 at) const { return _walls.at(i64(at.x), i64(at.y)) & AttributeGrid::ATTR_BLOCK; }
bool GameMap::is_peaceful(Vec2 at) const { return _walls.at(i64(at.x), i64(at.y)) & AttributeGrid::ATTR_BANPK; }

bool GameMap::kingdoms_fight() const { return this != &service.village() && kind.name != DungeonRun::MAP; }

// Feels its way in steps of at most half a metre and gives the last free place before a wall. For
// 3 m that is 6 steps; a wall at the fourth ends it after 1.5 m. A way of length 0 still makes one
// step, so nothing is divided by 0.
Vec2 GameMap::straight_on(Vec2 from, Vec2 way) const {
    constexpr float STEP = METRE / 2;
    const int steps = std::max(int(std::ceil(glm::length(way) / STEP)), 1);
    for (int i = 1; i <= steps; ++i) {
        const Vec2 next = from + way * (float(i) / float(steps));
        if (is_wall(next)) return from + way * (float(i - 1) / float(steps));
    }
    return from + way;
}

Vec2 GameMap::free_place(Vec2 middle, float radius) const {
    constexpr int TRIES = 20;
    for (int i = 0; i < TRIES; ++i)
        if (const Vec2 place = near(middle, radius); !is_wall(place)) return place;
    // After 20 tries in walls the middle is taken without a test, so it has to be a place where
    // one can stand.
    return middle;
}

Vec2 GameMap::free_stand(const MapKind::Stand& stand) const {
    constexpr float ROOM = METRE;
    constexpr int TRIES = 20;
    Vec2 place = {};
    // Looks at place by reference, so the one test serves each new try. When all 20 are too close
    // to somebody, the last one is used nevertheless.
    const auto stands_there = [&](const auto& one) { return distance(one.second.at, place) < ROOM; };
    for (int i = 0; i < TRIES; ++i) {
        place = free_place(stand.at, stand.radius);
        if (std::ranges::none_of(_merchants, stands_there)) break;
    }
    return place;
}

bool GameMap::has_player_near(Vec2 at, float room) const {
    // The same point as start and end asks the crowd about a place instead of a way.
    const auto is_visited = [&](const Crowd* crowd) { return crowd->is_in_way(at, at, room); };
    return std::ranges::any_of(_players, [&](const Player* one) { return distance(one->at, at) < room; }) ||
           std::ranges::any_of(children<Crowd>(), is_visited);
}

bool GameMap::has_anybody_near(Vec2 at, float room) const {
    const auto is_near = [&](const auto& one) { return distance(one.second.at, at) < room; };
    return has_player_near(at, room) || std::ranges::any_of(_merchants, is_near);
}

// Finds room for one more around a place, in circles from the inside out: the place itself, then
// 6, 12 and 18 places at 1.5, 3 and 4.5 m. If none of the 37 is free, it gives the place itself.
Vec2 GameMap::place_beside_others(Vec2 place) const {
    constexpr float ROOM = 1.5f * METRE;
    constexpr int CIRCLES = 4, MORE_ON_EACH = 6;
    const Footprints things(*this, place, CIRCLES * ROOM);
    const auto is_free = [&](Vec2 at) {
        // On the first circle neighbours stand exactly 1.5 m apart; asking for a tenth less keeps
        // rounding from ruling out a place beside somebody.
        return !is_wall(at) && !things.enclose(at) && !has_player_near(at, 0.9f * ROOM);
    };
    for (int circle = 0; circle < CIRCLES; ++circle)
        for (int i = 0, count = std::max(MORE_ON_EACH * circle, 1); i < count; ++i) {
            const float angle = glm::radians(360 * float(i) / float(count));
            const Vec2 there = place + turned({float(circle) * ROOM, 0}, angle);
            if (is_free(there)) return there;
        }
    return place;
}

// ---- What lies on the ground ----

void GameMap::drop(Vec2 at, const Item& item, i64 gold) {
    const u32 vid = service.new_vid();
    _ground[vid] = {.vid = vid, .at = at, .item = item, .gold = gold};
    tell_all(say::lies_there(_ground[vid]));
    // If somebody has picked it up by then, take_away finds nothing to erase and tells nobody.
    after(ITEM_LIES, [this, vid] { take_away(vid); });
}

const GroundItem* GameMap::ground_item(u32 vid) {
    const auto found = _ground.find(vid);
    return found == _ground.end() ? nullptr : &found->second;
}

void GameMap::take_away(u32 vid) {
    if (_ground.erase(vid)) tell_all(packet_of(GC_ITEM_GROUND_DEL, vid));
}

}  // namespace practice
