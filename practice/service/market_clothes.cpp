#include "practice/service/market_clothes.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/core/find.h"
#include "engine/platform/chance.h"
#include "practice/service/service.h"

namespace practice {

namespace {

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

enum Clothes : u32 { PLAIN, OTHER_COLOURS, LINEN_ROBE = 260 };
enum Hat : u32 { NO_HAT, STRAW_HAT, FLOWER_WREATH = 3 };

// At the dance nobody wears arms.
struct Festive {
    Race race;
    Clothes clothes;
    Hat hat = NO_HAT;
};
// Pair by pair.
constexpr Festive DANCERS[] = {
    {SHAMAN_WOMAN, LINEN_ROBE, FLOWER_WREATH},
    {SHAMAN, PLAIN},
    {WARRIOR_WOMAN, OTHER_COLOURS, FLOWER_WREATH},
    {ASSASSIN, OTHER_COLOURS},
    {SHAMAN_WOMAN, PLAIN, FLOWER_WREATH},
    {WARRIOR, OTHER_COLOURS},
};
// The nearest come first.
constexpr Festive ONLOOKERS[] = {
    {SHAMAN_WOMAN, LINEN_ROBE, FLOWER_WREATH},
    {ASSASSIN, OTHER_COLOURS},
    {SHAMAN_WOMAN, OTHER_COLOURS},
    {SHAMAN, OTHER_COLOURS},
    {ASSASSIN, PLAIN},
    {WARRIOR_WOMAN, OTHER_COLOURS, STRAW_HAT},
    {ASSASSIN_WOMAN, OTHER_COLOURS},
    {SHAMAN, PLAIN},
    {SHAMAN_WOMAN, PLAIN},
};

void dress(Passerby& person, const Festive& look) {
    person.race = look.race;
    person.outfit.body = look.clothes;
    person.outfit.hair = look.hat;
}

void dress(Passerby& person, const WorldFile& world, const Habit& habit) {
    constexpr int BLESSINGS[] = {15, 16, 19, 21, 22, 23, 24, 25, 29, 30};  // by their bits
    const auto maybe = [&](double share, WearSlot slot) {
        const std::vector<u32> choice = worn(world, slot, habit.may_shine);
        return !choice.empty() && happens(share) ? one_of(choice) : 0;
    };
    const u32 armour = maybe(habit.armour, BODY);
    person.outfit.body = armour ? armour : u32(platform.random_whole(0, 1));
    person.outfit.weapon = maybe(habit.weapon, WEAPON);
    person.outfit.hair = maybe(habit.hat, HEAD);
    person.outfit.sash = armour ? 0 : maybe(habit.wings, UNIQUE1);  // grand armour has a cape
    if (happens(habit.blessing)) person.affects = u64(1) << one_of(BLESSINGS);
}

// As the hero has with whom most players begin: among many their eye would lose him.
bool has_red_cape(const Passerby& person) {
    return (person.race == WARRIOR || person.race == WARRIOR_WOMAN) && person.outfit.body > OTHER_COLOURS;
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

}  // namespace

void dress(
    std::vector<Passerby>& visitors, const std::vector<StandingPlace>& places, const GameMap& map, Vec2 opened_from
) {
    constexpr float MARKET = 22 * METRE;
    size_t dancers = 0, onlookers = 0;
    for (Passerby& person : visitors) {
        const bool trades = glm::distance(person.at, opened_from) < MARKET;
        const StandingPlace::Use use = find_in(places, person.vid, &StandingPlace::taken_by)->use;
        if (use == StandingPlace::FOR_DANCER) dress(person, DANCERS[dancers++ % std::size(DANCERS)]);
        else if (use == StandingPlace::FOR_ONLOOKER) dress(person, ONLOOKERS[onlookers++ % std::size(ONLOOKERS)]);
        else dress(person, map.service.world, trades ? TRADER : TRAVELLER);
        if (trades && has_red_cape(person)) person.outfit.body = OTHER_COLOURS;
        person.kingdom = !map.kingdoms_fight() ? 0 : trades ? home_of(map) : platform.random_whole(1, 3);
    }
    keep_few_domes(visitors);
}

}  // namespace practice
