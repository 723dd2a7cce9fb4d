#include "practice/service/gathering.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <numbers>

#include "engine/platform/chance.h"
#include "practice/service/directions.h"

namespace practice {

namespace {

constexpr float BETWEEN_PEOPLE = 1.7f * METRE;  // so that their names can be read, too
constexpr float BETWEEN_GROUPS = 2.3f * METRE;  // or one would see a crowd, and no groups
constexpr float ROOM_OF_RIDER = 3.2f * METRE;

// Who opens the market sees it as all players see the world at first: from above and behind him, looking north. So it
// lies before him, a way leads him into it, and nobody stands between him and the eye.
constexpr float AHEAD = 7 * METRE;              // from him to the middle of the crowd
constexpr Vec2 WAY_IN = Vec2(1.3f, 5) * METRE;  // half as wide, and as long
constexpr Vec2 FOREGROUND = Vec2(9, 15) * METRE;
constexpr Vec2 EYE = Vec2(0, 14) * METRE;

bool is_kept_free(Vec2 from_him) {
    const Vec2 free = from_him.y < 0 ? WAY_IN : FOREGROUND;
    return std::abs(from_him.x) < free.x && std::abs(from_him.y) < free.y;
}

// Seen from there, who stands right behind somebody melts into him.
bool hides(Vec2 one, Vec2 other, Vec2 eye) {
    constexpr Vec2 BODY = Vec2(0.7f, 2.8f) * METRE;
    const Vec2 sight = glm::normalize(one - eye), apart = other - one;
    const float aside = sight.x * apart.y - sight.y * apart.x, behind = glm::dot(sight, apart);
    return std::abs(aside) < BODY.x && std::abs(behind) < BODY.y;
}

using Group = std::vector<StandingPlace>;

float any_angle() { return random_between(0, 2 * std::numbers::pi_v<float>); }

Group alone(Vec2 at, StandingPlace::Use use) { return {{at, at + towards(any_angle()) * METRE, use}}; }

// They stand in a half circle that is open to the south: one sees their faces.
Group talking(Vec2 middle, int people) {
    const float step = std::numbers::pi_v<float> / float(people - 1), turn = random_between(-0.4f, 0.4f);
    const float radius = BETWEEN_PEOPLE / 2 / std::sin(step / 2);
    Group group;
    for (int i = 0; i < people; ++i) group.push_back({middle - towards(turn + step * float(i)) * radius, middle});
    return group;
}

// From where one sees what lies on a stall. The best places come first: at its corners one hides nothing.
Group places_before(const Footprints::Thing& stall) {
    Group places;
    for (const float before : {0.6f, 1.5f, 2.3f})
        for (const float aside : {-1.5f, 1.5f, 0.0f, -0.8f, 0.8f}) {
            const Vec2 own = {aside * METRE, stall.low.y - before * METRE};
            places.push_back({stall.placed(own), stall.placed({own.x / 2, 0})});
        }
    return places;
}

class Ground {
public:
    Ground(const GameMap& map, const Footprints& things, Vec2 opened_from)
        : _map(map), _things(things), _opened_from(opened_from) {}

    bool is_free(const StandingPlace& place, float between) const {
        const bool rides = place.use == StandingPlace::FOR_RIDER;
        const auto crowds = [&](const StandingPlace& other) {
            const bool has_rider = rides || other.use == StandingPlace::FOR_RIDER;
            return glm::distance(place.at, other.at) < (has_rider ? ROOM_OF_RIDER : between) ||
                   hides(place.at, other.at, _opened_from + EYE);
        };
        return !is_kept_free(place.at - _opened_from) && _map.kind.area.contains(place.at) && !_map.is_wall(place.at) &&
               !_things.cover(place.at, (rides ? 1.5f : 0.5f) * METRE) &&
               !_map.has_anybody_near(place.at, (rides ? 2.6f : 1.6f) * METRE) && std::ranges::none_of(_taken, crowds);
    }
    void take(const Group& group) { _taken.insert(_taken.end(), group.begin(), group.end()); }
    const std::vector<StandingPlace>& taken() const { return _taken; }

private:
    const GameMap& _map;
    const Footprints& _things;
    const Vec2 _opened_from;
    std::vector<StandingPlace> _taken;
};

}  // namespace

std::vector<StandingPlace> gather(const GameMap& map, const Footprints& things, Vec2 opened_from, Visitors all) {
    constexpr int TRIES = 40;  // before the crowd reaches farther
    constexpr int MOST_CUSTOMERS = 3;
    constexpr int SIZES[] = {3, 2, 4, 3, 1, 3, 2};
    Ground ground(map, things, opened_from);
    const Vec2 middle = opened_from - Vec2(0, AHEAD);
    float radius = 13 * METRE;
    for (const Footprints::Thing& thing : things.things()) {
        if (!thing.sells || glm::distance(thing.at, middle) > radius) continue;
        int customers = 0;
        for (const StandingPlace& place : places_before(thing))
            if (customers < MOST_CUSTOMERS && ground.is_free(place, BETWEEN_PEOPLE)) ground.take({place}), ++customers;
    }

    const float first = random_between(0, 1);
    int tried = 0;  // these places lie evenly spread: chance alone would leave half of the market empty
    const auto find_room = [&](float from, auto make_group) {  // from that part of the radius on
        for (int i = 1; radius < FARTHEST_VISITOR; ++i, ++tried) {
            const float away = radius *
                               std::sqrt(glm::mix(from * from, 1.0f, glm::fract(first + 0.7549f * float(tried))));
            const float angle = 2 * std::numbers::pi_v<float> * glm::fract(0.5698f * float(tried));
            const Group group = make_group(middle + towards(angle) * away);
            const auto has_room = [&](const StandingPlace& place) { return ground.is_free(place, BETWEEN_GROUPS); };
            if (std::ranges::all_of(group, has_room)) return ground.take(group);
            if (i % TRIES == 0) radius *= 1.05f;
        }
    };
    const size_t wanted = size_t(all.people + all.people / 5);
    for (size_t i = 0; ground.taken().size() < wanted && radius < FARTHEST_VISITOR; ++i)
        find_room(0, [size = SIZES[i % std::size(SIZES)]](Vec2 at) {
            return size == 1 ? alone(at, StandingPlace::ALONE) : talking(at, size);
        });
    for (int i = 0; i < all.riders; ++i)  // around them all
        find_room(0.8f, [](Vec2 at) { return alone(at, StandingPlace::FOR_RIDER); });
    return ground.taken();
}

}  // namespace practice
