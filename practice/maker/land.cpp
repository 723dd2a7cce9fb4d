/*
 * Turns a map's description into a grid of heights, one for each metre's corner, and answers what
 * height, slope, water and cover a place has. The constructor reads the shapes first and fills the
 * grid last. Each height is built up in a fixed order: hills with mountains, plains, lakes, paths,
 * brooks, bridges, each laid over what came before. Height and slope then read only the grid,
 * while cover and water level also go back to the shapes themselves.
 */
#include "practice/maker/land.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "practice/maker/content_folder.h"
#include "practice/maker/grid.h"
#include "practice/maker/noise.h"
#include "practice/maker/peaks.h"

namespace practice {

constexpr float USUALLY_GREEN = 0.66f;  // steeper ground is rock
constexpr float SUNNY = 0.95f;          // up to here meadows climb the feet of mountains, and woods above
constexpr float GREEN_FEET = 2.6f;      // or so steep, where mountains have woods
constexpr float BANK = 3;               // metres, over which land falls into a brook
constexpr float RIM = 0.25f;            // so far above the water it begins to fall
constexpr float LEVEE = 7;              // metres, over which lower land rises to that rim

Land::Land(const Json& description, Vec2 land_size)
    : size(land_size),
      _water(description.get("water", 0.0f)),
      _seed(description.get("seed", 1u)),
      _tame(description.get("tame", 0.08f)) {
    const Json hills = description["hills"];
    _hill_level = hills.get("level", 30.0f);
    _hill_height = hills.get("height", 10.0f);
    _hill_width = hills.get("width", 150.0f);
    _lowest = hills.get("lowest", 0.0f);
    const Json mountains = description["mountains"];
    _mountain_height = mountains.get("height", 80.0f);
    _mountain_width = mountains.get("width", 150.0f);
    _crags = mountains.get("crags", 0.0f);
    _apart = mountains.get("apart", 0.55f * _mountain_width);
    _bare = mountains.get("bare", 0.0f);
    _peaks = mountains.get("peaks", 1e9f);

    for (const Json& plain : description["plains"].items())
        _plains.push_back(
            {plain.get("at", Vec2()), plain.get("radius", 1.0f), plain.get("level", 0.0f), plain.get("paved", 0.0f)}
        );
    for (const Json& lake : description["lakes"].items())
        _lakes.push_back({lake.get("at", Vec2()), lake.get("radius", 1.0f), _water - lake.get("depth", 1.0f)});
    for (const Json& path : description["paths"].items())
        _paths.push_back(
            {.width = path.get("width", 3.0f),
             .verge = path.get("verge", 9.0f),
             .through = path.get("through", std::vector<Vec2>()),
             .steady = path.get("steady", false)}
        );
    for (const Json& brook : description["brooks"].items()) {
        const float level = brook.get("level", 0.0f);
        _brooks.push_back(
            {{.width = brook.get("width", 2.0f), .through = brook.get("through", std::vector<Vec2>())},
             level,
             level - brook.get("depth", 0.7f)}
        );
    }
    // The ends get their heights from the land without paths, so hills, plains and lakes have to
    // be read by now.
    for (Path& path : _paths) {
        if (path.through.size() < 2) throw Mistake("a path has to lead through two places at least");
        path.first = untrodden(path.through.front()), path.last = untrodden(path.through.back());
        for (size_t i = 1; i < path.through.size(); ++i)
            path.length += glm::distance(path.through[i - 1], path.through[i]);
    }
    for (const Json& bridge : description["bridges"].items())
        _bridges.push_back({bridge.get("at", Vec2()), bridge.get("level", 0.0f)});
    // Needs all the shapes above, so it comes last. One more row and column than there are metres
    // give the last metre a corner on its far side.
    _heights = grid(glm::ivec2(size) + 1, [this](Vec2 at) { return shaped(at); });
}

float Land::to_edge(Vec2 at) const {
    const Vec2 nearest = glm::min(at, size - at);
    return std::min(nearest.x, nearest.y);
}

// The valley between the mountains is round, with bays and spurs.
float Land::to_mountains(Vec2 at, int layers) const {
    // On a map of 1024 by 1024 metres this leads to 512 in the middle, 0 halfway along an edge and
    // about -133 in a corner, before noise shifts it.
    const Vec2 from_middle = glm::abs(at / size * 2.0f - 1.0f);
    const float outwards = std::pow(std::pow(from_middle.x, 3.0f) + std::pow(from_middle.y, 3.0f), 1 / 3.0f);
    return (1 - outwards) * std::min(size.x, size.y) / 2 + 75 * layered_noise(at / 190.0f, _seed + 10, 0, layers);
}

float Land::hills(Vec2 at) const {
    const float rolling = _hill_level + _hill_height * layered_noise(at / _hill_width, _seed, 0, 4);
    const float ridges = 1 - std::abs(layered_noise(at / 170.0f, _seed + 20, 0, 4));
    const float near = smooth_step(_mountain_width, 0, to_mountains(at));
    float mountain = _mountain_height * (0.3f + 0.7f * ridges) * near;
    if (const float high = smooth_step(0.08f, 0.35f, near); _crags > 0 && high > 0) {
        // Peaks stand on a broad back, nearly half as high as the mountains.
        const float back = 0.45f * _mountain_height * smooth_step(_mountain_width, 0, to_mountains(at, 1));
        const float massif = 1 + 0.45f * noise(at / (2.2f * _apart), _seed + 79);  // with passes between them
        mountain = glm::mix(mountain, back + _crags * massif * range_of_peaks(at / _apart, _seed + 80), high);
    }
    // Below the lowest level only 15 percent of the depth is left: with 25.5 as the lowest, a
    // hollow at 15.5 ends at 24. Higher land stays as it is.
    return std::max(rolling, _lowest + 0.15f * (rolling - _lowest)) + mountain;
}

float Land::untrodden(Vec2 at) const {
    const float uneven = 0.22f * layered_noise(at / 45.0f, _seed + 30);
    const auto distance = [&](const Round& round) { return glm::distance(at, round.at) / round.radius + uneven; };
    float height = hills(at);
    // Up to 0.9 of its radius a plain is wholly level, and from 1.9 it has no effect: 49.5 and
    // 104.5 metres for a radius of 55, shifted by the noise.
    for (const Round& plain : _plains) height = glm::mix(height, plain.level, smooth_step(1.9f, 0.9f, distance(plain)));
    for (const Round& lake : _lakes) height = glm::mix(height, lake.level, smooth_step(1.35f, 0.45f, distance(lake)));
    return height;
}

// Improves on what nearest already holds, so one call for each path finds the nearest of them; of
// equals, the earlier stays. A path 4 metres wide from (0, 0) to (10, 0), asked at (4, 3), gives
// the point (4, 0), a distance of 3 - 2 = 1 and 4 metres gone. On the path the distance is below
// 0.
void Land::find_nearer(const Path& path, Vec2 at, OnPath& nearest) {
    float gone = 0;
    for (size_t i = 1; i < path.through.size(); ++i) {
        const Vec2 start = path.through[i - 1];
        const Vec2 way = path.through[i] - start;
        const Vec2 point = start + way * glm::clamp(glm::dot(at - start, way) / glm::dot(way, way), 0.0f, 1.0f);
        const float distance = glm::distance(at, point) - path.width / 2;
        if (distance < nearest.distance) nearest = {point, distance, &path, gone + glm::distance(start, point)};
        gone += glm::length(way);
    }
}

Land::OnPath Land::nearest_path(Vec2 at) const {
    OnPath nearest;
    for (const Path& path : _paths) find_nearer(path, at, nearest);
    return nearest;
}

float Land::to_brook(const Brook& brook, Vec2 at) const {
    OnPath nearest;
    find_nearer(brook.way, at, nearest);
    return nearest.distance + 1.1f * noise(at / 3.0f, _seed + 90);  // no bank is straight
}

// Of several brooks in reach the first in the description counts, not the nearest.
const Land::Brook* Land::brook_at(Vec2 at) const {
    const auto found = std::ranges::find_if(_brooks, [&](const Brook& brook) { return to_brook(brook, at) < BANK; });
    return found == _brooks.end() ? nullptr : &*found;
}

float Land::water_level(Vec2 at) const {
    const Brook* brook = brook_at(at);
    return brook ? brook->level : _water;
}

// Needs a path that was found, not null. The height is taken at the middle of the path rather than
// at the place asked for, so a path is level from side to side. It stays 0.4 metres above the
// lakes, even across one.
float Land::trodden(const OnPath& nearest) const {
    const Path& path = *nearest.path;
    const float height = path.steady ? glm::mix(path.first, path.last, nearest.gone / path.length)
                                     : untrodden(nearest.at);
    return std::max(height, _water + 0.4f);
}

float Land::shaped(Vec2 at) const {
    float height = with_brooks(with_paths(untrodden(at), at), at);
    for (const Bridge& bridge : _bridges) {
        constexpr float HALF_WIDE = 2, HALF_LONG = 6, BEND = 0.04f;  // as the model of the bridge has them
        const Vec2 from = glm::abs(at - bridge.at);
        // Replaces what the brook has cut, so it has to come after it. An arch with its top at 33
        // comes down to 33 - 0.04 * 36 = 31.56 at its ends.
        if (from.x < HALF_WIDE && from.y < HALF_LONG) height = bridge.level - BEND * from.y * from.y;
    }
    return height;
}

// Where the verges of several paths meet, that one counts which forms the land most.
float Land::with_paths(float height, Vec2 at) const {
    OnPath strongest;
    float formed = 0;
    for (const Path& path : _paths) {
        OnPath own;
        find_nearer(path, at, own);
        const float by_this = smooth_step(path.verge, 0, own.distance);
        // A wide verge can win over a nearer path: 4 metres from one with a verge of 9, the land
        // is formed more than 2 metres from one with a verge of 3. Where several form it equally,
        // the smallest distance decides.
        if (by_this < formed || (by_this == formed && own.distance >= strongest.distance)) continue;
        strongest = own;
        formed = by_this;
    }
    return formed > 0 ? glm::mix(height, trodden(strongest), formed) : height;
}

float Land::with_brooks(float height, Vec2 at) const {
    for (const Brook& brook : _brooks) {
        const float distance = to_brook(brook, at);
        // The rim comes before the bed, or it would fill the bed again. With a level of 31.8 and a
        // depth of 0.7, land below 32.05 rises to that between 10 and 3 metres from the brook,
        // then falls to 31.1 at its edge. Higher land is its own rim.
        const float rim = std::max(height, brook.level + RIM);
        height = glm::mix(height, rim, smooth_step(BANK + LEVEE, BANK, distance));
        height = glm::mix(height, brook.bed, smooth_step(BANK, 0, distance));
    }
    return height;
}

float Land::height(Vec2 at) const {
    // Stays just inside the far edges, so that the next corner is still in the grid: at 1024
    // metres, corners 1023 and 1024 are read. Places off the map get the height of its edge.
    at = glm::clamp(at, Vec2(0), size - 0.01f);
    const auto corner = [&](int right, int down) {
        return _heights[size_t(int(at.y) + down) * size_t(int(size.x) + 1) + size_t(int(at.x) + right)];
    };
    const Vec2 in = glm::fract(at);
    return glm::mix(glm::mix(corner(0, 0), corner(1, 0), in.x), glm::mix(corner(0, 1), corner(1, 1), in.x), in.y);
}

float Land::slope(Vec2 at) const {
    const float right = height(at + Vec2(1, 0)) - height(at - Vec2(1, 0));
    const float down = height(at + Vec2(0, 1)) - height(at - Vec2(0, 1));
    return glm::length(Vec2(right, down)) / 2;
}

// Seen from afar, each cover has to lie in one piece: so the shape of the land decides, but none of its small bumps.
Cover Land::cover_of_mountain(Vec2 at) const {
    constexpr float REACH = 5;
    const float left = height(at - Vec2(REACH, 0)), right = height(at + Vec2(REACH, 0));
    const float above = height(at - Vec2(0, REACH)), below = height(at + Vec2(0, REACH));
    const float steep = glm::length(Vec2(right - left, below - above)) / (2 * REACH);
    const float own = height(at);
    // Above 0 in a gully, below 0 on a ridge. With peaks at 130 and no noise, ground at 140 with a
    // slope of 0.8 has no snow, as 140 - 14.4 is 125.6; a hollow of 2 metres adds 10 and brings
    // it.
    const float hollow = (left + right + above + below) / 4 - own;
    const float uneven = layered_noise(at / 45.0f, _seed + 70, 0, 5);
    // Snow reaches down in gullies, and leaves steep faces free.
    if (own + 5 * hollow - 18 * steep + 4 * uneven > _peaks) return PEAK;
    // So do woods reach up, and meadows lie between them.
    const float high = own - 1.5f * hollow + 5 * steep + 16 * uneven;
    if (high > _bare) return ROCK;
    return layered_noise(at / 80.0f, _seed + 60, 0, 3) + 0.3f * steep > 0.0f ? SHADE : GRASS;
}

// The first test that fits decides, so their order is a ranking: bridges, brooks, paving and paths
// come before shores, mountains and steepness, and noise alone parts wild from grass at the end.
Cover Land::cover(Vec2 at) const {
    const float uneven = layered_noise(at / 12.0f, _seed + 40, 0, 3);
    constexpr Vec2 BELOW_BRIDGE = {4, 3.5f};
    for (const Bridge& bridge : _bridges)
        if (glm::all(glm::lessThan(glm::abs(at - bridge.at), BELOW_BRIDGE))) return SHADE;
    const Brook* brook = brook_at(at);
    const float deep = (brook ? brook->level : _water) - height(at);
    if (brook && deep + 0.15f * uneven > -0.2f) return EARTH;  // damp, and bare
    for (const Round& plain : _plains)
        if (glm::distance(at, plain.at) + uneven * 3 < plain.paved) return PAVING;
    const OnPath path = nearest_path(at);
    // Without paths the pointer is null, and the distance of 1e9 fails the next test.
    const float ragged = path.path && path.path->steady ? 0.6f : 2.5f;
    if (path.distance + uneven * ragged < 0) return EARTH;
    // Takes in the beds of lakes as well as their shores. Beside a brook, deep is measured from
    // the brook's level and says nothing about a lake.
    if (!brook && deep + uneven * 0.5f > -0.7f) return SAND;
    if (_bare > 0 && to_mountains(at) < 0.75f * _mountain_width) return cover_of_mountain(at);
    const float steep = slope(at) + uneven * 0.25f;
    if (steep > (_bare > 0 ? GREEN_FEET : USUALLY_GREEN)) return ROCK;
    // Reached only where mountains have woods: elsewhere, ground this steep has already become
    // rock.
    if (steep > SUNNY && to_mountains(at) < _mountain_width)
        return layered_noise(at / 80.0f, _seed + 60, 0, 2) > -0.15f ? SHADE : GRASS;
    return layered_noise(at / 55.0f, _seed + 50, 0, 4) > _tame ? WILD : GRASS;
}

}  // namespace practice
