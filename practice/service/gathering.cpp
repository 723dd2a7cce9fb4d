#include "practice/service/gathering.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <numbers>

#include "engine/core/turn.h"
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

bool hides_dance(Vec2 from_him) {  // or stands in it
    const float beyond = std::min(from_him.y - DANCE.y, 0.0f);
    return glm::length(Vec2(from_him.x, beyond)) < DANCE_FLOOR;
}

// Seen from there, who stands right behind somebody melts into him.
bool hides(Vec2 one, Vec2 other, Vec2 eye) {
    constexpr Vec2 BODY = Vec2(0.7f, 2.8f) * METRE;
    const Vec2 sight = glm::normalize(one - eye), apart = other - one;
    const float aside = sight.x * apart.y - sight.y * apart.x, behind = glm::dot(sight, apart);
    return std::abs(aside) < BODY.x && std::abs(behind) < BODY.y;
}

using Group = std::vector<StandingPlace>;

float any_angle() { return random_between(0, WHOLE_TURN); }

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

// Three pairs: he sees those in the middle over his own head, and the others beside himself.
Group dancing(Vec2 middle) {
    constexpr struct {
        Vec2 at;
        float turn;
    } PAIRS[] = {{{0.1f, -1.3f}, 0.15f}, {{-2.2f, 0.9f}, -0.35f}, {{2.3f, 1.0f}, 0.4f}};
    Group group;
    for (const auto& [at, turn] : PAIRS) {
        const Vec2 between = middle + at * METRE, aside = towards(turn) * PARTNERS / 2.0f;
        group.push_back({between - aside, between, StandingPlace::FOR_DANCER});
        group.push_back({between + aside, between, StandingPlace::FOR_DANCER});
    }
    return group;
}

// Around them, in a half circle that is open to him: he sees their faces. More than have room; the nearest come first.
// The first two have seen him come, and greet him.
Group looking_on(Vec2 opened_from) {
    constexpr Vec2 GREETS = Vec2(3.75f, -0.7f) * METRE;
    constexpr float RADIUS = DANCE_FLOOR + 0.6f * METRE, NEAREST = -0.45f, STEP = 0.1f;
    const Vec2 middle = opened_from + DANCE, looked_at = middle + Vec2(0, 2.6f) * METRE;
    Group group;
    for (const float side : {-1.0f, 1.0f})
        group.push_back({opened_from + GREETS * Vec2(side, 1), opened_from + EYE / 3.0f, StandingPlace::FOR_ONLOOKER});
    for (float angle = NEAREST; angle < std::numbers::pi_v<float> / 2; angle += STEP)
        for (const float side : {-1.0f, 1.0f}) {
            const Vec2 way = towards(angle) * Vec2(side, -1);
            group.push_back({middle + way * RADIUS, looked_at, StandingPlace::FOR_ONLOOKER});
        }
    return group;
}

class Ground {
public:
    Ground(const GameMap& map, const Footprints& things, Vec2 opened_from)
        : _map(map), _things(things), _opened_from(opened_from) {}

    // Where nothing stands in its way.
    void hold_dance() {
        constexpr int MOST_ONLOOKERS = 10;
        const Vec2 middle = _opened_from + DANCE;
        Group group = dancing(middle);
        group.push_back({middle + Vec2(-1.6f, -2.4f) * METRE, _opened_from, StandingPlace::FOR_MUSICIAN});
        const auto is_open = [this](const StandingPlace& place) { return is_ground(place.at, METRE / 2); };
        if (!std::ranges::all_of(group, is_open)) return;
        take(group);
        _has_dance = true;
        take_free(looking_on(_opened_from), MOST_ONLOOKERS);
    }

    void take_free(const Group& group, int most) {
        for (const StandingPlace& place : group)
            if (most > 0 && is_free(place, BETWEEN_PEOPLE)) take({place}), --most;
    }

    bool is_free(const StandingPlace& place, float between) const {
        const bool rides = place.use == StandingPlace::FOR_RIDER;
        const auto crowds = [&](const StandingPlace& other) {
            const bool has_rider = rides || other.use == StandingPlace::FOR_RIDER;
            return glm::distance(place.at, other.at) < (has_rider ? ROOM_OF_RIDER : between) ||
                   hides(place.at, other.at, _opened_from + EYE);
        };
        if (_has_dance && hides_dance(place.at - _opened_from)) return false;
        return !is_kept_free(place.at - _opened_from) && is_ground(place.at, (rides ? 1.5f : 0.5f) * METRE) &&
               !_map.has_anybody_near(place.at, (rides ? 2.6f : 1.6f) * METRE) && std::ranges::none_of(_taken, crowds);
    }
    void take(const Group& group) { _taken.insert(_taken.end(), group.begin(), group.end()); }
    const std::vector<StandingPlace>& taken() const { return _taken; }

private:
    bool is_ground(Vec2 at, float room) const {
        return _map.kind.area.contains(at) && !_map.is_wall(at) && !_things.cover(at, room);
    }

    const GameMap& _map;
    const Footprints& _things;
    const Vec2 _opened_from;
    bool _has_dance = false;
    std::vector<StandingPlace> _taken;
};

}  // namespace

std::vector<StandingPlace> gather(const GameMap& map, const Footprints& things, Vec2 opened_from, Visitors all) {
    constexpr int TRIES = 40;  // before the crowd reaches farther
    constexpr int MOST_CUSTOMERS = 3;
    constexpr int SIZES[] = {3, 2, 4, 3, 1, 3, 2};
    constexpr int ENOUGH_TO_DANCE = 30;
    Ground ground(map, things, opened_from);
    if (all.people >= ENOUGH_TO_DANCE) ground.hold_dance();
    const Vec2 middle = opened_from - Vec2(0, AHEAD);
    float radius = 13 * METRE;
    for (const Footprints::Thing& thing : things.things()) {
        if (!thing.sells || glm::distance(thing.at, middle) > radius) continue;
        ground.take_free(places_before(thing), MOST_CUSTOMERS);
    }

    const float first = random_between(0, 1);
    int tried = 0;  // these places lie evenly spread: chance alone would leave half of the market empty
    const auto find_room = [&](float from, auto make_group) {  // from that part of the radius on
        for (int i = 1; radius < FARTHEST_VISITOR; ++i, ++tried) {
            const float away = radius *
                               std::sqrt(glm::mix(from * from, 1.0f, glm::fract(first + 0.7549f * float(tried))));
            const float angle = WHOLE_TURN * glm::fract(0.5698f * float(tried));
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
