#include "practice/service/crowd.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/text/fill.h"
#include "practice/service/service.h"

namespace practice {

namespace {

bool in(double share) { return platform.random() < share; }

template <class List> auto one_of(const List& list) {
    return list[size_t(platform.random_whole(0, int(std::size(list)) - 1))];
}

std::string any_name() {
    constexpr const char* BEGINNINGS[] = {"Ar",  "Bel", "Cor", "Dag", "El",  "Fen", "Gor", "Hal", "Isa", "Jor", "Kat",
                                          "Lin", "Mor", "Nil", "Os",  "Per", "Ruv", "Sig", "Tov", "Ul",  "Var", "Yl"};
    constexpr const char* ENDINGS[] =
        {"a", "an", "da", "ek", "en", "ia", "ik", "in", "is", "la", "mar", "na", "ric", "us"};
    return std::string(one_of(BEGINNINGS)) + one_of(ENDINGS);
}

// Of what the world has, as one likes. What smiths have refined far enough shines.
std::vector<u32> worn(const WorldFile& world, WearSlot slot, bool may_shine) {
    constexpr int SHINES_FROM = 7;
    std::vector<u32> numbers;
    for (const auto& [vnum, item] : world.items)
        if (item.wear == slot && (may_shine || item.refined < SHINES_FROM))
            numbers.push_back(item.looks ? item.looks : vnum);
    return numbers;
}

// Who trades has come without weapons and magic: light around people would draw the eye. All others have both.
struct Habit {
    double armour, weapon, hat, wings, blessing;
    bool may_shine;
};
constexpr Habit TRADER = {.armour = 0.45, .weapon = 0.2, .hat = 0.55, .wings = 0.04, .blessing = 0, .may_shine = false};
constexpr Habit TRAVELLER = {
    .armour = 0.4, .weapon = 0.7, .hat = 0.4, .wings = 0.12, .blessing = 0.4, .may_shine = true};

void dress(Passerby& person, const WorldFile& world, const Habit& habit) {
    constexpr int BLESSINGS[] = {15, 16, 19, 21, 22, 23, 24, 25, 29, 30};  // by their bits
    const auto maybe = [&](double share, WearSlot slot) {
        const std::vector<u32> choice = worn(world, slot, habit.may_shine);
        return !choice.empty() && in(share) ? one_of(choice) : 0;
    };
    const u32 armour = maybe(habit.armour, BODY);
    person.outfit.body = armour ? armour : u32(platform.random_whole(0, 1));
    person.outfit.weapon = maybe(habit.weapon, WEAPON);
    person.outfit.hair = maybe(habit.hat, HEAD);
    person.outfit.sash = armour ? 0 : maybe(habit.wings, UNIQUE1);  // grand armour has a cape
    if (in(habit.blessing)) person.affects = u64(1) << one_of(BLESSINGS);
}

// Domes and mirrors around somebody draw the eye: one sees more of a market with a few of them.
void keep_few_domes(std::vector<Passerby>& people) {
    constexpr u64 DOMES = u64(1) << 22 | u64(1) << 23 | u64(1) << 25;
    int allowed = 2;
    for (Passerby& person : people)
        if (person.affects & DOMES && allowed-- <= 0) person.affects = 0;
}

// Where the players here are at home. They see a sign at the feet of whoever comes from elsewhere.
int home_of(const GameMap& map) { return map.players().empty() ? 1 : map.players().front()->line.account->kingdom; }

constexpr float HORSE_REACHES = 1.3f * METRE;  // farther than a man

float from_way(Vec2 at, Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    const float along = glm::dot(at - from, way) / std::max(glm::dot(way, way), 1.0f);
    return glm::distance(at, from + way * std::clamp(along, 0.0f, 1.0f));
}

bool is_rider(const Passerby& person) { return person.outfit.mount != 0; }
bool suits(const StandingPlace& place, const Passerby& person) {
    return place.taken_by == 0 && (place.use == StandingPlace::FOR_RIDER) == is_rider(person);
}

}  // namespace

Crowd::Crowd(GameMap& map, int people, Vec2 opened_from)
    : Node("Crowd"), _map(map), _things(map, opened_from, FARTHEST_VISITOR) {
    constexpr float MARKET = 22 * METRE;
    constexpr int LAST_OF_MEN = 7, WOLFMAN = 8;
    for (int i = 0; i < people; ++i) {
        Passerby person;
        person.vid = map.service.new_vid();
        person.kind = ActorKind::PLAYER;
        person.race = u32(in(0.03) ? WOLFMAN : platform.random_whole(0, LAST_OF_MEN));
        person.name = any_name();
        person.level = platform.random_whole(1, 60);
        person.outfit.mount = in(0.06) ? HORSE : 0;
        person.strolls = !person.outfit.mount && in(0.9);
        person.acts_at = now() + 10 * platform.random();
        _people.push_back(person);
    }
    const int riders = int(std::ranges::count_if(_people, is_rider));
    _places = gather(map, _things, opened_from, {.people = people - riders, .riders = riders});
    std::erase_if(_people, [this](Passerby& person) {  // for whom there is no room
        const auto place = std::ranges::find_if(_places, [&](const StandingPlace& one) { return suits(one, person); });
        if (place == _places.end()) return true;
        place->taken_by = person.vid;
        person.at = place->at;
        person.turn_to(place->faces);
        return false;
    });
    for (Passerby& person : _people) {
        const bool trades = glm::distance(person.at, opened_from) < MARKET;
        dress(person, map.service.world, trades ? TRADER : TRAVELLER);
        person.kingdom = trades ? home_of(map) : platform.random_whole(1, 3);
    }
    keep_few_domes(_people);
}

void Crowd::entered() {
    for (const Player* player : _map.players()) show_to(player->line);
}

void Crowd::leaving() {
    for (const Passerby& person : _people) _map.tell_all(say::disappears(person.vid));
}

void Crowd::show_to(Line& line) const {
    for (const Passerby& person : _people) {
        line.send(say::appears(person));
        line.send(say::details(person, person.outfit, person.kingdom));
        if (person.strolls) line.send(say::runs(person.vid, false));
    }
}

void Crowd::update(double) {
    for (Passerby& person : _people)
        if (now() >= person.acts_at) act(person);
}

// Most stand and talk, and go over to others now and then when the way is free; who has room around him may practise a
// blow.
void Crowd::act(Passerby& person) {
    constexpr int FIRST_BLOW = 14;
    constexpr double LONGEST_REST = 9;
    constexpr float FARTHEST_WAY = 15 * METRE;
    person.acts_at = now() + 1 + LONGEST_REST * platform.random();
    StandingPlace& place = *find_in(_places, person.vid, &StandingPlace::taken_by);
    if (std::exchange(person.on_way, false)) {
        person.turn_to(place.faces);
        return _map.tell_all(say::moves(person, say::STAND));
    }
    if (place.use == StandingPlace::ALONE && person.outfit.weapon && in(0.4))
        return _map.tell_all(say::moves(person, say::COMBO, platform.random_whole(FIRST_BLOW, FIRST_BLOW + 3)));
    if (!is_rider(person) && in(0.93)) {
        constexpr const char* SAYS[] = {"banter", "banter", "congratulation", "clap", "cheer1"};  // with his hands
        if (in(0.45)) _map.tell_all(say::chat(say::COMMAND, 0, fill_text("%s %d", one_of(SAYS), person.vid)));
        return;
    }
    std::vector<StandingPlace*> free;
    for (StandingPlace& other : _places)
        if (suits(other, person) && glm::distance(other.at, person.at) < FARTHEST_WAY && is_free_way(person, other.at))
            free.push_back(&other);
    if (!free.empty()) go(person, place, *one_of(free));
}

void Crowd::go(Passerby& person, StandingPlace& from, StandingPlace& to) {
    constexpr float STROLL = 1.1f * METRE, RUN = 8 * METRE;  // a second
    const double seconds = glm::distance(to.at, person.at) / (person.strolls ? STROLL : RUN);
    from.taken_by = 0;
    to.taken_by = person.vid;
    person.turn_to(to.at);
    person.at = to.at;
    person.on_way = true;
    person.acts_at = now() + seconds;
    _map.tell_all(say::moves(person, say::GO, 0, int(1000 * seconds)));
}

bool Crowd::is_free_way(const Passerby& person, Vec2 to) const {
    constexpr float STEP = METRE / 2;
    const Vec2 way = to - person.at;
    const float room = is_rider(person) ? HORSE_REACHES + METRE : METRE;
    if (is_in_way(person.at, to, room, &person) || _map.has_anybody_near(to, room + METRE / 2)) return false;
    const auto is_met = [&](const Actor& one) { return from_way(one.at, person.at, to) < room; };
    if (std::ranges::any_of(_map.players(), [&](const Player* player) { return is_met(*player); }) ||
        std::ranges::any_of(_map.merchants(), [&](const auto& merchant) { return is_met(merchant.second); }))
        return false;
    for (float done = STEP; done < glm::length(way); done += STEP) {
        const Vec2 there = person.at + glm::normalize(way) * done;
        if (_map.is_wall(there) || _things.cover(there, STEP)) return false;
    }
    return true;
}

bool Crowd::is_in_way(Vec2 from, Vec2 to, float room, const Passerby* except) const {
    return std::ranges::any_of(_people, [&](const Passerby& person) {
        return &person != except && from_way(person.at, from, to) < room + (is_rider(person) ? HORSE_REACHES : 0);
    });
}

}  // namespace practice
