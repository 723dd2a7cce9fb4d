#include "practice/service/gathering.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <numbers>

#include "engine/platform/chance.h"
#include "practice/service/directions.h"

namespace practice {

namespace {

constexpr float BETWEEN_PEOPLE = 1.7f * METRE;                            // so that their names can be read, too
constexpr float LANE = 2.6f * METRE;                                      // or one would see a crowd, and no groups
constexpr float ROOM_ALONE = 1.1f * METRE, ROOM_OF_RIDER = 1.5f * METRE;  // to each side
// Who comes to a market looks at it from the south: as far as he sees it, groups are few there, and none in his way.
constexpr float SOUTHERN_HALF = 22 * METRE, SOUTHERN_LANE = 5 * METRE;
constexpr float WAY_IN = 3.5f * METRE;  // to each side of the middle

struct Group {
    Vec2 middle = {};
    float reach = 0;
    std::vector<StandingPlace> places = {};
};

float any_angle() { return random_between(0, 2 * std::numbers::pi_v<float>); }

Group alone(Vec2 at, StandingPlace::Use use) {
    const float room = use == StandingPlace::FOR_RIDER ? ROOM_OF_RIDER : ROOM_ALONE;
    return {at, room, {{at, at + towards(any_angle()) * METRE, use}}};
}

Group circle(Vec2 middle, int people) {
    const float step = 2 * std::numbers::pi_v<float> / float(people), first = any_angle();
    const float radius = BETWEEN_PEOPLE / 2 / std::sin(step / 2);
    Group group = {middle, radius};
    for (int i = 0; i < people; ++i)
        group.places.push_back({middle + towards(first + step * float(i)) * radius, middle});
    return group;
}

Group customers(const Footprints::Thing& stall) {
    constexpr float BEFORE_IT = 0.9f * METRE;
    const float front = stall.low.y - BEFORE_IT;
    Group group = {stall.placed({0, front}), BETWEEN_PEOPLE / 2};
    for (const float aside : {-BETWEEN_PEOPLE / 2, BETWEEN_PEOPLE / 2})
        group.places.push_back({stall.placed({aside, front}), stall.placed({aside, 0})});
    return group;
}

class Ground {
public:
    Ground(const GameMap& map, const Footprints& things, Vec2 middle) : _map(map), _things(things), _middle(middle) {}

    bool is_free(const Group& group) const {
        const Vec2 from_middle = group.middle - _middle;
        const bool southern = from_middle.y > 0 && from_middle.y < SOUTHERN_HALF;
        if (southern && std::abs(from_middle.x) < WAY_IN + group.reach) return false;
        const float lane = southern ? SOUTHERN_LANE : LANE;
        const auto crowds = [&](const Group& other) {
            return glm::distance(other.middle, group.middle) < other.reach + group.reach + lane;
        };
        return std::ranges::none_of(_groups, crowds) &&
               std::ranges::all_of(group.places, [this](const StandingPlace& place) { return is_free(place); });
    }
    bool is_free(const StandingPlace& place) const {
        const float room = place.use == StandingPlace::FOR_RIDER ? ROOM_OF_RIDER : METRE / 2;
        return _map.kind.area.contains(place.at) && !_map.is_wall(place.at) && !_things.cover(place.at, room) &&
               !_map.has_anybody_near(place.at, room + 1.1f * METRE);
    }
    void add(const Group& group) { _groups.push_back(group); }

private:
    const GameMap& _map;
    const Footprints& _things;
    const Vec2 _middle;
    std::vector<Group> _groups;
};

}  // namespace

std::vector<StandingPlace> gather(const GameMap& map, const Footprints& things, Vec2 middle, Visitors all) {
    constexpr int TRIES = 40;  // before the crowd reaches farther
    constexpr int SIZES[] = {3, 4, 2, 3, 1, 4, 2};
    Ground ground(map, things, middle);
    std::vector<StandingPlace> places;
    float radius = 18 * METRE;
    const float first = random_between(0, 1);
    int tried = 0;  // these places lie evenly spread: chance alone would leave half of the market empty
    const auto take = [&](const Group& group) {
        ground.add(group);
        places.insert(places.end(), group.places.begin(), group.places.end());
        return int(group.places.size());
    };
    const auto find_room = [&](auto make_group) {  // for how many; 0: the map is full
        for (int i = 1; radius < FARTHEST_VISITOR; ++i, ++tried) {
            const float away = radius * std::sqrt(glm::fract(first + 0.7549f * float(tried)));
            const float angle = 2 * std::numbers::pi_v<float> * glm::fract(0.5698f * float(tried));
            const Group group = make_group(middle + towards(angle) * away);
            if (ground.is_free(group)) return take(group);
            if (i % TRIES == 0) radius *= 1.05f;
        }
        return 0;
    };

    int on_foot = 0;
    for (const Footprints::Thing& thing : things.things()) {
        if (!thing.sells || glm::distance(thing.at, middle) > radius) continue;
        Group group = customers(thing);
        std::erase_if(group.places, [&](const StandingPlace& place) { return !ground.is_free(place); });
        on_foot += take(group);
    }
    for (int i = 0; i < all.riders; ++i) find_room([](Vec2 at) { return alone(at, StandingPlace::FOR_RIDER); });
    const int wanted = all.people + all.people / 5;
    for (size_t i = 0; on_foot < wanted && radius < FARTHEST_VISITOR; ++i)
        on_foot += find_room([size = SIZES[i % std::size(SIZES)]](Vec2 at) {
            return size == 1 ? alone(at, StandingPlace::ALONE) : circle(at, size);
        });
    return places;
}

}  // namespace practice
