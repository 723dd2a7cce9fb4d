/*
 * Turns the shape of the land into one byte of flags for each square metre of a map and writes
 * them, packed, as the map's attribute file. Before that, the places where the world lets
 * newcomers, gates, merchants and monsters appear are tested with the same rule that later blocks
 * cells, so a map that fails stops with a Mistake and nothing is written.
 */
#include "practice/maker/walking.h"

#include <glm/geometric.hpp>

#include "engine/text/fill.h"
#include "practice/maker/grid.h"
#include "practice/maker/packed.h"

namespace practice {

namespace {

constexpr float DEEPEST = 0.9f;   // metres of water that one wades through
constexpr float STEEPEST = 1.2f;  // metres up on each metre; below that, slopes look as if one could walk there
constexpr float BORDER = 24;      // the last metres of a map

enum Attribute : u8 { BLOCKED = 1, WATER = 2, PEACEFUL = 4 };

bool is_free(const Land& land, Vec2 at) {
    return land.depth(at) <= DEEPEST && land.slope(at) <= STEEPEST && land.to_edge(at) >= BORDER;
}

void check_places(const Land& land, const MapKind& map) {
    const auto check = [&](std::string_view what, Vec2 place, float radius) {
        // From the world's units to metres from the map's corner, which is how Land is asked.
        const Vec2 at = (place - map.area.position) / METRE;
        int inside = 0, free = 0;
        for (float y = -radius; y <= radius; ++y)
            for (float x = -radius; x <= radius; ++x) {
                if (glm::length(Vec2(x, y)) > radius) continue;
                ++inside;
                free += is_free(land, at + Vec2(x, y));
            }
        // At least nine tenths must be free. Radius 2 tests 13 points, so 12 must be free and one
        // may be blocked.
        if (free < inside * 0.9f)
            throw Mistake(fill_text("%s: the %s at %d, %d can't stand there", map.name, what, int(at.x), int(at.y)));
    };
    check("newcomer", map.start, 2);
    for (const auto& gate : map.gates) check("gate", gate.at, 2);
    for (const auto& stand : map.stands) check("merchant", stand.at, 2);
    for (const auto& pack : map.packs) check(fill_text("monsters %d", pack.vnum), pack.at, pack.radius / METRE);
}

}  // namespace

void put_attributes(const ContentFolder& content, const Land& land, const MapKind& map, const Json& peace) {
    check_places(land, map);
    const Vec2 middle = peace.get("at", Vec2());
    const float radius = peace.get("radius", 0.0f);
    const glm::ivec2 size = land.size;
    const std::vector<u8> cells = grid(size, [&](Vec2 corner) {
        // A cell is judged by its middle, not its corner.
        const Vec2 at = corner + 0.5f;
        u8 bits = 0;
        if (!is_free(land, at)) bits |= BLOCKED;
        // The bits add up: water 0.5 deep is WATER but can be walked, at 1.0 it is BLOCKED too.
        if (land.depth(at) > 0) bits |= WATER;
        if (glm::distance(at, middle) < radius) bits |= PEACEFUL;
        return bits;
    });
    Bytes file = {'Q', 'W', 'A', 'T'};
    add_number(file, static_cast<u16>(size.x));
    add_number(file, static_cast<u16>(size.y));
    // The count before packing, not the length of the packed bytes that follow.
    add_number(file, static_cast<u32>(cells.size()));
    std::ranges::copy(packed(cells), std::back_inserter(file));
    content.put(fill_text("Assets/Data/collisioni/attr_%s.atr", map.name), file);
}

}  // namespace practice
