// The shape of a map's ground, from a description like this one; all measures are metres from the map's corner:
//
//     "hills": {"level": 34, "height": 18, "width": 160, "lowest": 25.5},
//     "mountains": {"height": 90, "width": 190, "crags": 30, "bare": 75, "peaks": 130}
//                 along the edges, with peaks so high on them; woods end at the one height, snow begins at the other;
//                 these stand half as far "apart" as the mountains are wide, or so many metres
//     "plains": [{"at": [512, 512], "radius": 55, "level": 29, "paved": 14}],    paved: a radius, too
//     "lakes": [{"at": [400, 395], "radius": 90, "depth": 6}],
//     "paths": [{"width": 4, "through": [[512, 512], [512, 620]]}],
//                 over 9 metres the land goes over into that beside them, or over a "verge" of their own: below a pier.
//                 A "steady" one climbs as much on each metre from its first place to its last, dug into the hill
//     "brooks": [{"width": 2.5, "level": 31.8, "depth": 0.7, "through": [[480, 540], [510, 536]]}],
//                 a wide one is a pond; land that lies lower than its level is raised beside it
//     "bridges": [{"at": [510, 536], "level": 33}],
//                 the top of an arch that goes from north to south, in the middle between four points of the ground
//     "water": 24,            the level of all lakes
//     "tame": 0.08            the higher, the more is grass rather than wild; most lies between -0.4 and 0.4
//
// Lakes are dug into plains, and paths follow the land, but more gently. Brooks cut through all of it except for
// bridges: whoever crosses one walks on land that rises as its deck does, and is hidden between its walls.
#pragma once

#include <array>

#include "engine/core/geometry.h"
#include "engine/files/json.h"

namespace practice {

// Shade lies under trees, and peaks are only on maps that say how high.
enum Cover : u8 { GRASS, WILD, EARTH, SAND, ROCK, PAVING, SHADE, PEAK, COVERS };
inline constexpr std::array<std::string_view, COVERS> COVER_NAMES = {
    "grass", "wild", "earth", "sand", "rock", "paving", "shade", "peak"};

class Land {
public:
    Land(const Json& description, Vec2 size);

    float height(Vec2 at) const;
    float slope(Vec2 at) const;  // 1 climbs a metre on each metre
    Cover cover(Vec2 at) const;
    float water_level(Vec2 at) const;
    float depth(Vec2 at) const { return water_level(at) - height(at); }  // below 0 on dry land
    float to_edge(Vec2 at) const;
    float to_path(Vec2 at) const { return nearest_path(at).distance; }

    Vec2 size;

private:
    struct Round {
        Vec2 at = {};
        float radius = 0;
        float level = 0;
        float paved = 0;
    };
    struct Path {
        float width = 0;
        float verge = 0;
        std::vector<Vec2> through = {};
        bool steady = false;
        float first = 0, last = 0;  // of a steady one: the heights of its ends
        float length = 0;
    };
    struct Brook {
        Path way = {};
        float level = 0;
        float bed = 0;
    };
    struct Bridge {
        Vec2 at = {};
        float level = 0;
    };
    struct OnPath {
        Vec2 at = {};
        float distance = 1e9;  // from the path's edge
        const Path* path = nullptr;
        float gone = 0;  // metres, from the path's first place
    };
    float trodden(const OnPath& nearest) const;
    float shaped(Vec2 at) const;
    float untrodden(Vec2 at) const;
    float hills(Vec2 at) const;
    float to_mountains(Vec2 at, int layers = 5) const;  // the more, the finer the bays
    Cover cover_of_mountain(Vec2 at) const;
    static void find_nearer(const Path& path, Vec2 at, OnPath& nearest);
    OnPath nearest_path(Vec2 at) const;
    float to_brook(const Brook& brook, Vec2 at) const;  // metres from its bed to the side
    const Brook* brook_at(Vec2 at) const;               // or on its banks
    float with_paths(float height, Vec2 at) const;
    float with_brooks(float height, Vec2 at) const;

    float _water;
    u32 _seed;
    float _tame;
    float _hill_level, _hill_height, _hill_width, _lowest;
    float _mountain_height, _mountain_width, _crags, _apart;
    float _bare = 0, _peaks = 0;
    std::vector<Round> _plains, _lakes;
    std::vector<Path> _paths;
    std::vector<Brook> _brooks;
    std::vector<Bridge> _bridges;
    std::vector<float> _heights;  // of each metre's corner, row after row
};

}  // namespace practice
