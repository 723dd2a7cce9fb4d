#include "practice/service/crowd.h"

#include <numbers>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "practice/service/service.h"

namespace practice {

namespace {

constexpr float RADIUS = 20 * METRE;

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

// Of what the world has, as one likes.
std::vector<u32> worn(const WorldFile& world, WearSlot slot) {
    std::vector<u32> numbers;
    for (const auto& [vnum, item] : world.items)
        if (item.wear == slot) numbers.push_back(item.looks ? item.looks : vnum);
    return numbers;
}

Outfit any_outfit(const WorldFile& world) {
    const auto maybe = [&](double share, WearSlot slot) {
        const std::vector<u32> choice = worn(world, slot);
        return !choice.empty() && in(share) ? one_of(choice) : 0;
    };
    const u32 armour = maybe(0.4, BODY);
    return {
        .body = armour ? armour : u32(platform.random_whole(0, 1)),
        .weapon = maybe(0.7, WEAPON),
        .hair = maybe(0.4, HEAD),
        .sash = armour ? 0 : maybe(0.12, UNIQUE1),  // grand armour has a cape
        .mount = in(0.06) ? HORSE : 0,
    };
}

// Blessings that somebody has on him, by their bits: one sees most of them as light around him.
u64 any_affects() {
    constexpr int SHOWN[] = {15, 16, 19, 21, 22, 23, 24, 25, 29, 30};
    return in(0.3) ? u64(1) << one_of(SHOWN) : 0;
}

}  // namespace

Crowd::Crowd(GameMap& map, int people, Vec2 middle) : Node("Crowd"), _map(map), _middle(middle) {
    constexpr int RACES = 9;
    for (int i = 0; i < people; ++i) {
        Passerby person;
        person.vid = map.service.new_vid();
        person.kind = ActorKind::PLAYER;
        person.race = u32(platform.random_whole(0, RACES - 1));
        person.name = any_name();
        person.level = platform.random_whole(1, 60);
        person.at = map.free_place(middle, RADIUS);
        person.direction = platform.random_whole(0, 71);
        person.outfit = any_outfit(map.service.world);
        person.kingdom = platform.random_whole(1, 3);
        person.affects = any_affects();
        person.strolls = !person.outfit.mount && in(0.7);
        person.acts_at = now() + 10 * platform.random();
        _people.push_back(person);
    }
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

Vec2 Crowd::somewhere() const {
    const double angle = 2 * std::numbers::pi * platform.random();
    const double away = RADIUS * std::sqrt(platform.random());  // as many on each square metre
    return _middle + Vec2(std::cos(angle), std::sin(angle)) * float(away);
}

void Crowd::update(double) {
    for (Passerby& person : _people)
        if (now() >= person.acts_at) act(person);
}

// Most go somewhere and stand there for a while; some practise a blow.
void Crowd::act(Passerby& person) {
    constexpr int FIRST_BLOW = 14;
    constexpr float STROLL = 1.1f * METRE, RUN = 8 * METRE;  // a second
    constexpr double LONGEST_REST = 9;
    double busy = 1;
    if (person.outfit.weapon && !person.outfit.mount && in(0.15)) {
        _map.tell_all(say::moves(person, say::COMBO, platform.random_whole(FIRST_BLOW, FIRST_BLOW + 3)));
    } else {
        const Vec2 way = (somewhere() - person.at) * (person.strolls ? 0.3f : 1.0f);
        const Vec2 to = _map.straight_on(person.at, way);
        busy = glm::distance(to, person.at) / (person.strolls ? STROLL : RUN);
        person.turn_to(to);
        person.at = to;
        _map.tell_all(say::moves(person, say::GO, 0, int(1000 * busy)));
    }
    person.acts_at = now() + busy + LONGEST_REST * platform.random();
}

}  // namespace practice
