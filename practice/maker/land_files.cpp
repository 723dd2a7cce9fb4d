#include "practice/maker/land_files.h"

#include <zlib.h>

#include <cstring>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/data/image_files.h"
#include "engine/text/fill.h"
#include "practice/maker/grid.h"
#include "practice/maker/land.h"
#include "practice/maker/noise.h"

namespace {

constexpr int CELL = 2;           // metres between two points of the ground
constexpr float UNIT = 0.5f;      // centimetres; heights are stored in these
constexpr u16 DRY = 65535;        // in place of the height of water
constexpr float WADING = 0.9f;    // metres; deeper water stops walkers,
constexpr float STEEPEST = 1.0f;  // and so do slopes from here on,
constexpr float BORDER = 24;      // and the last metres of the map

enum Attribute : u8 { BLOCKED = 1, WATER = 2, PEACEFUL = 4 };

u16 units(float metres) { return static_cast<u16>(std::lround(std::max(metres, 0.0f) * 100 / UNIT)); }

template <class Number> BytesView bytes_of(const std::vector<Number>& numbers) {
    return {reinterpret_cast<const u8*>(numbers.data()), numbers.size() * sizeof(Number)};
}

Bytes packed(BytesView bytes) {
    uLongf size = compressBound(bytes.size());
    Bytes result(size);
    compress2(result.data(), &size, bytes.data(), bytes.size(), Z_BEST_COMPRESSION);
    result.resize(size);
    return result;
}

struct Water {
    std::vector<u16> levels;
    int cells = 0;  // that hold any
};
Water water_of(const Land& land, glm::ivec2 cells) {
    Water water;
    water.levels = grid(cells, [&](Vec2 cell) {
        float deepest = -1;
        for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)})
            deepest = std::max(deepest, land.depth((cell + corner) * float(CELL)));
        return deepest > 0 ? units(land.water) : DRY;
    });
    water.cells = int(water.levels.size() - size_t(std::ranges::count(water.levels, DRY)));
    return water;
}

std::vector<u8> attributes_of(const Land& land, const Json& peace) {
    const Vec2 middle = peace.get("at", Vec2());
    const float radius = peace.get("radius", 0.0f);
    return grid(land.size, [&](Vec2 corner) {
        const Vec2 at = corner + 0.5f;
        const float depth = land.depth(at);
        u8 bits = 0;
        if (depth > WADING || land.slope(at) > STEEPEST || land.to_edge(at) < BORDER) bits |= BLOCKED;
        if (depth > 0) bits |= WATER;
        if (glm::distance(at, middle) < radius) bits |= PEACEFUL;
        return bits;
    });
}

// "QWAT", the size, and the packed cells.
Bytes attribute_file(const std::vector<u8>& cells, glm::ivec2 size) {
    Bytes file = {'Q', 'W', 'A', 'T'};
    const auto add = [&file](auto number) {
        for (size_t i = 0; i < sizeof number; ++i) file.push_back(static_cast<u8>(number >> (8 * i)));
    };
    add(static_cast<u16>(size.x));
    add(static_cast<u16>(size.y));
    add(static_cast<u32>(cells.size()));
    std::ranges::copy(packed(cells), std::back_inserter(file));
    return file;
}

// From above, with the sun in the upper left.
Image minimap(const Land& land, const std::vector<Vec3>& colors) {
    constexpr int METRES = 2;  // a pixel
    const glm::ivec2 size = glm::ivec2(land.size) / METRES;
    const std::vector<Vec3> pixels = grid(size, [&](Vec2 pixel) {
        const Vec2 at = (pixel + 0.5f) * float(METRES);
        const float near = land.height(at + 2.0f) - land.height(at - 2.0f);
        const float far = land.height(at + 9.0f) - land.height(at - 9.0f);
        const Vec3 ground = colors[land.cover(at)] * (1.05f + 0.4f * std::tanh(0.1f * near + 0.08f * far));
        const Vec3 lake = glm::mix(
            Vec3(0.42f, 0.6f, 0.62f),
            Vec3(0.16f, 0.32f, 0.42f),
            smooth_step(0, 4, land.depth(at))
        );
        return glm::clamp(land.depth(at) > 0 ? lake : ground, 0.0f, 1.0f);
    });
    Image image(size.x, size.y, Pixels::rgb8);
    for (int i = 0; i < int(pixels.size()); ++i)
        image.set_color(i % size.x, i / size.x, {pixels[size_t(i)].r, pixels[size_t(i)].g, pixels[size_t(i)].b});
    return image;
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
    for (const std::string_view cover : COVER_NAMES) {
        const std::string ground = description["grounds"].get(cover, "");
        layers.push_back(grounds.layer(ground));
        colors.push_back(grounds.color(ground));
    }
    const std::string sky = description.get("sky", "");
    content.put_json(
        folder + "terreno.json",
        {
            {"punti", std::vector<int>{points.x, points.y}},
            {"tile", std::vector<int>{metres.x, metres.y}},
            {"height_scale", UNIT},
            {"cella", CELL * 100},
            {"mappa", map.name},
            {"layer", layers},
            {"potenza_luce", 13.0},
            {"ambiente", skies.environment(sky)},
            {"ambiente_file", sky + ".msenv"},
        }
    );
    const auto heights = grid(points, [&](Vec2 point) { return units(land.height(point * float(CELL))); });
    content.put(folder + "altezze.bin", bytes_of(heights));
    const auto tiles = grid(metres, [&](Vec2 tile) { return u8(land.cover(tile + 0.5f) + 1); });
    content.put(folder + "tile.bin", bytes_of(tiles));

    const Water water = water_of(land, cells);
    content.put_json(
        folder + "acqua.json",
        {
            {"byte", water.levels.size() * sizeof(u16)},
            {"celle", std::vector<int>{cells.x, cells.y}},
            {"con_acqua", water.cells},
        }
    );
    content.put(folder + "acqua.bin", packed(bytes_of(water.levels)));

    content.put(
        fill_text("Assets/Data/collisioni/attr_%s.atr", map.name),
        attribute_file(attributes_of(land, description["peace"]), metres)
    );
    content.put(folder + "minimap.png", encode_png(minimap(land, colors)));
    content.put_json(folder + "objects.json", things.objects_on(land, description, map.area.position));
}
