/*
 * Samples the land at one point for every 4 metres and writes pictures of its heights, covers and
 * colours, all of the same size, so that a pixel means the same place in each. Beside them go the
 * numbers that belong to the heights and a list of objects with a single gate. The folder takes
 * its name from standby_map, so both must go on using the same one.
 */
#include "practice/maker/standby_land.h"

#include "engine/data/image_files.h"
#include "practice/maker/grid.h"
#include "practice/maker/land.h"
#include "practice/maker/minimap.h"
#include "src/Services/metre.h"

namespace practice {

namespace {

constexpr glm::ivec2 SECTORS = {4, 5};
constexpr float SECTOR = 260;  // metres; on the newer maps it is 256
constexpr int PIXEL = 4;       // metres

// Red is rock, green grass, blue sand; what is left shines through as rocky grass.
Color weights(Cover cover) {
    switch (cover) {
        case ROCK:
        case PAVING: return {1, 0, 0, 0};
        case GRASS: return {0, 1, 0, 0};
        case SAND:
        case EARTH: return {0, 0, 1, 0};
        default: return {0, 0, 0, 1};
    }
}

}  // namespace

MapKind standby_map() {
    MapKind map = {.name = "map_c1_new"};
    // put_map_index divides by the same 25600, so there this area counts as 4 by 5 sectors.
    map.area = {{921600, 204800}, Vec2(SECTORS) * 25600.0f};
    return map;
}

void put_standby_land(
    const ContentFolder& content, const Json& description, const Grounds& grounds, const std::filesystem::path& gate
) {
    const Land land(description, Vec2(SECTORS) * SECTOR);
    // 4 by 5 sectors of 260 metres are 1040 by 1300 metres, which gives 260 by 325 pixels.
    const glm::ivec2 size = glm::ivec2(land.size) / PIXEL;
    const std::vector<float> heights = grid(size, [&](Vec2 pixel) { return land.height(pixel * float(PIXEL)); });
    const auto [lowest, highest] = std::ranges::minmax(heights);

    Image height_map(size.x, size.y, Pixels::one8);
    Image covers(size.x, size.y);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) {
            const size_t i = size_t(y) * size_t(size.x) + size_t(x);
            // The heights are stretched over the whole range of a byte: between 10 and 60 metres,
            // 35 becomes 128. The true limits go into heightmap_meta.json, without which the
            // picture tells only proportions.
            height_map.bytes[i] = static_cast<u8>(std::lround((heights[i] - lowest) / (highest - lowest) * 255));
            covers.set_color(x, y, weights(land.cover(Vec2(x, y) * float(PIXEL))));
        }
    const std::string folder = "Assets/Terrain/" + standby_map().name + "/";
    content.put(folder + "heightmap.png", encode_png(height_map));
    content.put(folder + "splatmap_full.png", encode_png(covers));
    std::vector<Vec3> colors;
    // A cover that the description doesn't name still gets an entry, so that the colours stay in
    // step with COVER_NAMES.
    for (const std::string_view cover : COVER_NAMES)
        colors.push_back(grounds.color(description["grounds"].get(cover, "")));
    const Image from_above = draw_minimap(land, colors, {});
    content.put(folder + "minimap.png", encode_png(from_above.resized(size.x, size.y, Resize::lanczos)));
    content.put_json(
        folder + "heightmap_meta.json",
        {
            {"altezza_min_scalata", lowest * METRE},
            {"altezza_max_scalata", highest * METRE},
            {"num_colonne", SECTORS.x},
            {"num_righe", SECTORS.y},
        }
    );

    // The only thing there, in the older form of buildings.
    const std::string model = "c1-034-stonedoor.glb";
    // Without the file the table of models stays empty, while objects.json lists the gate all the
    // same.
    const bool has_gate = std::filesystem::exists(gate);
    if (has_gate) content.put("Assets/Models/Buildings/" + model, read_needed_file(gate));
    content.put_json("Assets/Models/Buildings/vnum_to_glb.json", has_gate ? Json({{"34", model}}) : Json::object());
    // Half of the size at a hundred units to the metre: 1040 by 1300 metres put the gate at 52000,
    // -65000.
    const Vec2 middle = land.size * 50.0f;
    content.put_json(
        folder + "objects.json",
        {
            {"objects",
             std::vector<Json>{{{"vnum", 34}, {"position", Vec3(middle.x, -middle.y, 0)}, {"rotation", Vec3()}}}},
            {"vnum_model_map", {{"34", "practice/stonedoor.gr2"}}},
        }
    );
}

}  // namespace practice
