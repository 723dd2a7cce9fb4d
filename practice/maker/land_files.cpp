/*
 * Builds the land of one map and writes the files of its terrain folder: description, heights,
 * tiles, water, objects and a small picture. They are drawn from one Land and one list of placed
 * things, so that they agree with each other. The things have to be placed before the tiles are
 * written, because houses and trees change the ground around them.
 */
#include "practice/maker/land_files.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/data/image_files.h"
#include "practice/maker/grid.h"
#include "practice/maker/land.h"
#include "practice/maker/minimap.h"
#include "practice/maker/packed.h"
#include "practice/maker/walking.h"
#include "src/Services/metre.h"

namespace practice {

namespace {

constexpr int CELL = 2;       // metres between two points of the ground
constexpr float UNIT = 0.5f;  // centimetres; heights are stored in these
constexpr u16 DRY = 65535;    // in place of the height of water

constexpr std::array MOUNTAIN_ZONES = {COVER_NAMES[SHADE], COVER_NAMES[ROCK], COVER_NAMES[PEAK]};  // ever higher

// At half a centimetre each, 31.8 metres become 6360. What lies below 0 becomes 0, and sixteen
// bits reach to about 327 metres, with the highest number taken by DRY.
u16 units(float metres) { return static_cast<u16>(std::lround(std::max(metres, 0.0f) * METRE / UNIT)); }

struct Water {
    std::vector<u16> levels;
    int cells = 0;  // that hold any
};
// One corner under water is enough to make a cell wet, so the surface reaches into the bank. Where
// a brook meets a lake, the corner with the deepest water sets the level of the whole cell.
Water water_of(const Land& land, glm::ivec2 cells) {
    Water water;
    water.levels = grid(cells, [&](Vec2 cell) {
        float deepest = 0;
        u16 level = DRY;
        for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
            const Vec2 at = (cell + corner) * float(CELL);
            if (land.depth(at) > deepest) deepest = land.depth(at), level = units(land.water_level(at));
        }
        return level;
    });
    water.cells = int(water.levels.size() - size_t(std::ranges::count(water.levels, DRY)));
    return water;
}

// As the client reads it from these heights.
TerrainData ground_of(const Land& land, const std::vector<u16>& heights, glm::ivec2 points) {
    // The picture keeps the stored units, and alt_scale makes metres of them: 6360 * 0.005 = 31.8.
    TerrainData ground = {.width = land.size.x, .depth = land.size.y, .alt_scale = UNIT / METRE};
    ground.heightmap_img = Image(points.x, points.y, Pixels::one_float);
    std::ranges::copy(heights, ground.heightmap_img.numbers().begin());
    return ground;
}

// Little grows under trees, and feet keep the ground around houses bare, and where carts, stalls and beds stand.
void wear(std::vector<u8>& covers, glm::ivec2 size, const std::vector<Things::Placed>& things) {
    constexpr float HOUSE = 4.5f, TRODDEN = 1.3f;  // metres: as high, and so far around it
    constexpr float WIDE = 1, LITTLE = 0.5f;       // the same for what is lower, but so wide
    for (const Things::Placed& thing : things) {
        const Things::Kind& kind = *thing.kind;
        const bool high = kind.size.z >= HOUSE;
        const bool house = high || std::min(kind.size.x, kind.size.y) > WIDE;
        if (!house && kind.reach <= 0) continue;
        const float turn = glm::radians(thing.turn);
        const Vec2 half = Vec2(kind.size) / 2.0f + (high ? TRODDEN : LITTLE);
        // A circle around the turned rectangle limits the tiles to look at: a high house of 8 by 6
        // metres has halves of 5.3 and 4.3, so about 6.8.
        const float reach = house ? glm::length(half) : kind.reach * 0.65f;
        const glm::ivec2 first = glm::max(glm::ivec2(thing.at - reach), 0);
        const glm::ivec2 last = glm::min(glm::ivec2(thing.at + reach), size - 1);
        for (int y = first.y; y <= last.y; ++y)
            for (int x = first.x; x <= last.x; ++x) {
                u8& cover = covers[size_t(y) * size_t(size.x) + size_t(x)];
                const Vec2 from = Vec2(x, y) + 0.5f - thing.at;
                // Turns the way to the tile's middle into the thing's own directions, so that its
                // sides can be compared with half.
                const Vec2 in = glm::abs(Vec2(
                    from.x * std::cos(turn) - from.y * std::sin(turn),
                    from.x * std::sin(turn) + from.y * std::cos(turn)
                ));
                const bool under = house ? in.x < half.x && in.y < half.y : glm::length(from) < reach;
                // Paths, paving, sand and rock stay as they are. A tile changes only once, so
                // where a tree and a house overlap, the earlier in the list decides.
                if (under && (cover == GRASS || cover == WILD)) cover = house ? EARTH : SHADE;
            }
    }
}

}  // namespace

void put_land(
    const ContentFolder& content, const MapKind& map, const Json& description, const Grounds& grounds,
    const Skies& skies, const Things& things
) {
    const Land land(description, map.area.size / METRE);
    const glm::ivec2 metres = land.size;
    const glm::ivec2 cells = metres / CELL;
    const glm::ivec2 points = cells + 1;
    const std::string folder = "Assets/Terrain/" + map.name + "/";

    std::vector<Json> layers;
    std::vector<Vec3> colors;
    // A tile's number is its cover's place in this order, counted from 1, so the layers have to
    // keep it. Peak can be left out because it is the last and moves no other.
    for (const std::string_view cover : COVER_NAMES) {
        const std::string ground = description["grounds"].get(cover, "");
        if (ground.empty() && cover == COVER_NAMES[PEAK]) continue;  // few maps have any
        Json layer = grounds.layer(ground);
        // Shade gets 1, rock 2 and peak 3; for other covers the search ends past the list, and
        // they get no quota.
        const auto zone = std::ranges::find(MOUNTAIN_ZONES, cover) - MOUNTAIN_ZONES.begin();
        if (zone < std::ssize(MOUNTAIN_ZONES)) layer.set("quota", int(zone) + 1);
        layers.push_back(layer);
        colors.push_back(grounds.color(ground));
    }
    Json ground = {
        {"punti", std::vector<int>{points.x, points.y}},
        {"tile", std::vector<int>{metres.x, metres.y}},
        {"height_scale", UNIT},
        {"cella", CELL * METRE},
        {"mappa", description.get("drawn_as", map.name)},  // of some names the client draws no ground
        {"layer", layers},
        {"potenza_luce", 13.0},
    };
    if (const std::string sky = description.get("sky", ""); !sky.empty()) {
        ground.set("ambiente", skies.environment(sky));
        ground.set("ambiente_file", sky + ".msenv");
    }
    content.put_json(folder + "terreno.json", ground);
    const auto heights = grid(points, [&](Vec2 point) { return units(land.height(point * float(CELL))); });
    content.put(folder + "altezze.bin", bytes_of(heights));
    const std::vector<Things::Placed> placed = things.place_on(land, description);
    auto tiles = grid(metres, [&](Vec2 tile) { return u8(land.cover(tile + 0.5f)); });
    // Has to run before the numbers go up by one, as it compares them with GRASS and WILD and
    // writes EARTH and SHADE.
    wear(tiles, metres, placed);
    for (u8& tile : tiles) ++tile;  // 0 would be none
    content.put(folder + "tile.bin", bytes_of(tiles));

    const Water water = water_of(land, cells);
    // The size is the one before packing, two bytes for each cell: 524288 for a map of 1024 by
    // 1024 metres.
    content.put_json(
        folder + "acqua.json",
        {
            {"byte", water.levels.size() * sizeof(u16)},
            {"celle", std::vector<int>{cells.x, cells.y}},
            {"con_acqua", water.cells},
        }
    );
    content.put(folder + "acqua.bin", packed(bytes_of(water.levels)));

    put_attributes(content, land, map, description["peace"]);
    // The ground comes from the rounded heights just stored, which can differ a little from those
    // of the land itself.
    put_objects(content, folder + "objects.json", placed, land, ground_of(land, heights, points), map.area.position);
    content.put(folder + "minimap.png", encode_png(draw_minimap(land, colors, placed)));
}

}  // namespace practice
