// Nobody walks through a house of the practice village, from wherever he comes.
#include <glm/geometric.hpp>

#include "src/Services/asset_io.h"
#include "src/World/collisioni_kalvo.h"
#include "tests/kit/practice_content.h"

namespace {

TEST_F(PracticeContentTest, WallsHold) {
    const Json map = AssetIO::read_json("Assets/Terrain/map_a2/objects.json");
    std::vector<MapObjectEntry> things;
    for (const Json& object : map["objects"].items()) things.push_back(MapObjectEntry::read(object));
    CollisioniKalvo objects;
    // Placed things keep the map's units: origins and radii are in centimetres, and y points the
    // other way from the world's z.
    objects.aggiungi_area({0, 0}, things, 0, 0);

    int houses = 0;
    for (const CollisioniKalvo::Placed* house : objects.oggetti()) {
        // Only things at least 5 metres in radius, and not of kind T, are tried.
        if (house->kind == "T" || house->radius < 500) continue;
        ++houses;
        const Vec2 middle = Vec2(house->origin.x, -house->origin.y) / 100.0f;
        for (int direction = 0; direction < 16; ++direction) {
            const float angle = float(direction) * 0.3927f;
            const Vec2 way = {std::cos(angle), std::sin(angle)};
            const float start = house->radius / 100 + 1;
            Vec2 place = middle - way * start;
            // A house of radius 500 is approached from 6 metres out. Ninety steps of 8/30 metre
            // make 24 metres, so an unhindered walker would cross the middle and leave on the far
            // side.
            for (int frame = 0; frame < 90; ++frame) {
                const Vec2 step = way * (8.0f / 30);
                const Vec3 feet = {place.x, house->origin.z / 100, place.y};
                const Vec3 moved = objects.avanza(feet, {step.x, 0, step.y}, nullptr, 0, 1.0 / 30).mov;
                // Only the movement that was let through counts, so sliding along a wall carries
                // into the next frame.
                place += Vec2(moved.x, moved.z);
                ASSERT_GT(glm::distance(place, middle), 1.5f) << "thing " << house->vnum << " from " << direction;
            }
        }
    }
    // Guards against passing with no house tried.
    EXPECT_GT(houses, 5);
}

}  // namespace
