// Nobody walks through a house of the practice village, from wherever he comes, nor gets stuck in anything there.
#include <glm/geometric.hpp>
#include <random>
#include <set>

#include "src/Services/asset_io.h"
#include "src/World/Ground/collisioni_kalvo.h"
#include "tests/kit/practice_content.h"

namespace {

std::vector<MapObjectEntry> things_of(const std::string& map) {
    std::vector<MapObjectEntry> things;
    for (const Json& object : AssetIO::read_json("Assets/Terrain/" + map + "/objects.json")["objects"].items())
        things.push_back(MapObjectEntry::read(object));
    return things;
}

// Radii are in centimetres, so this keeps what reaches at least 5 metres from its middle. The
// callers hold on to the objects for as long as they use these pointers.
std::vector<const CollisioniKalvo::Placed*> houses_of(const CollisioniKalvo& objects) {
    std::vector<const CollisioniKalvo::Placed*> houses;
    for (const CollisioniKalvo::Placed* thing : objects.oggetti())
        if (thing->kind != "T" && thing->radius >= 500) houses.push_back(thing);
    return houses;
}

// Of a thirtieth of a second, at 8 metres a second.
Vec2 step(CollisioniKalvo& objects, Vec2 place, float height, Vec2 way) {
    const Vec2 wished = way * (8.0f / 30);
    // Places here are in metres, while the height comes from a thing's origin, in centimetres.
    const Vec3 feet = {place.x, height / 100, place.y};
    const Vec3 moved = objects.avanza(feet, {wished.x, 0, wished.y}, nullptr, 0, 1.0 / 30).mov;
    return {moved.x, moved.z};
}

TEST_F(PracticeContentTest, WallsHold) {
    CollisioniKalvo objects;
    objects.aggiungi_area({0, 0}, things_of("map_a2"), 0, 0);
    const auto houses = houses_of(objects);
    EXPECT_GT(houses.size(), 5);
    for (const CollisioniKalvo::Placed* house : houses) {
        // The y of the map runs against the z of the world, hence the minus sign here and wherever
        // else an origin is turned into a place.
        const Vec2 middle = Vec2(house->origin.x, -house->origin.y) / 100.0f;
        for (int direction = 0; direction < 16; ++direction) {
            // 0.3927 is a sixteenth of a full turn, so the 16 directions go once around the house.
            const float angle = float(direction) * 0.3927f;
            const Vec2 way = {std::cos(angle), std::sin(angle)};
            const float start = house->radius / 100 + 1;
            Vec2 place = middle - way * start;
            // 90 steps of 0.27 metres make 24 metres, enough to come out on the other side of a
            // house of up to 11 metres radius if nothing held. As a step is much shorter than the
            // 3 metres across the forbidden circle, nobody can leap over it unseen.
            for (int frame = 0; frame < 90; ++frame) {
                place += step(objects, place, house->origin.z, way);
                ASSERT_GT(glm::distance(place, middle), 1.5f) << "thing " << house->vnum << " from " << direction;
            }
        }
    }
}

// Whoever walks against a wall at a slant gets past the house.
TEST_F(PracticeContentTest, OneSlidesAlongWalls) {
    CollisioniKalvo objects;
    const std::vector<MapObjectEntry> things = things_of("map_a2");
    objects.aggiungi_area({0, 0}, things, 0, 0);
    for (const CollisioniKalvo::Placed* house : houses_of(objects)) {
        // The turn is read from the map's entry, which is found again by place and kind. The
        // places can be compared exactly because the area was added without an offset.
        const auto same = [&](const MapObjectEntry& thing) {
            return Vec2(thing.position) == Vec2(house->origin) && thing.vnum == house->vnum;
        };
        const float turn = std::ranges::find_if(things, same)->rotation.z;
        // The right angles are left out: whoever walks straight against a wall has no side to
        // slide to.
        for (const int slant : {30, 60, 120, 150, 210, 240, 300, 330}) {
            // Makes the slant count from the walls of the house rather than from the map. The turn
            // is subtracted because the z axis is flipped: with a turn of 40, a slant of 30
            // becomes -10.
            const float angle = glm::radians(float(slant) - turn);
            const Vec2 way = {std::cos(angle), std::sin(angle)};
            const Vec2 middle = Vec2(house->origin.x, -house->origin.y) / 100.0f;
            // The house stands alone here, so that no neighbour can stop whoever slides past it.
            CollisioniKalvo alone;
            alone.aggiungi_area({0, 0}, {*std::ranges::find_if(things, same)}, 0, 0);
            Vec2 place = middle - way * (house->radius / 100);
            for (int frame = 0; frame < 400; ++frame) place += step(alone, place, house->origin.z, way);
            // Measured along the way only, since sliding carries him sideways. He starts at least
            // 5 metres before the middle and must end more than 3 metres beyond it.
            EXPECT_GT(glm::dot(place - middle, way), 3) << "thing " << house->vnum << " at " << slant;
        }
    }
}

// Nor does anybody run on the spot beside a haystack or a boulder.
TEST_F(PracticeContentTest, OneGetsPastWideRoundThings) {
    std::set<int> passed;
    for (const std::string map : {"map_a2", "kalvo2_map_n_desert_01"})
        for (const MapObjectEntry& thing : things_of(map)) {
            CollisioniKalvo alone;
            // With nothing but its number given, the thing stands at the origin, which is
            // therefore its middle below.
            alone.aggiungi_area({0, 0}, {{.vnum = thing.vnum}}, 0, 0);
            if (alone.numero_oggetti() == 0 || alone.oggetti()[0]->kind != "T") continue;
            const auto* wall = std::get_if<PlacedPlane>(&alone.oggetti()[0]->shapes[0]);
            // The insertion comes last, so that only things that pass the other checks are
            // remembered, and each of them is walked past once.
            if (!wall || !passed.insert(thing.vnum).second) continue;
            const float radius = glm::length(Vec2(wall->centre)) / 100;
            int gets_past = 0;  // in nearly all of 18 directions: he may run straight against a corner
            for (int direction = 10; direction < 360; direction += 20) {
                const float angle = glm::radians(float(direction));
                const Vec2 way = {std::cos(angle), std::sin(angle)};
                // He starts 3 metres before the thing and one radius to the side, so his line just
                // grazes its edge. That is where one would catch on a corner.
                Vec2 place = -way * (radius + 3) + radius * Vec2(-way.y, way.x);
                for (int frame = 0; frame < 300; ++frame) place += step(alone, place, 0, way);
                gets_past += glm::dot(place, way) > radius;
            }
            EXPECT_GE(gets_past, 16) << "thing " << thing.vnum;
        }
    EXPECT_GT(passed.size(), 3);
}

// In the tower's courts one gets back to the middle from everywhere, and out only through the gates.
TEST_F(PracticeContentTest, TheTowerHoldsItsGuests) {
    CollisioniKalvo objects;
    objects.aggiungi_area({0, 0}, things_of("kalvo2_map_deviltower1"), 0, 0);
    const auto things = objects.oggetti();
    // No ground is loaded, so the height of the nearest thing stands in for the floor.
    const auto walk = [&](Vec2& place, Vec2 way) {  // on the ground of whatever stands nearest
        const auto far = [&](const auto* thing) {
            return glm::distance(place * 100.0f, Vec2(thing->origin.x, -thing->origin.y));
        };
        place += step(objects, place, (*std::ranges::min_element(things, {}, far))->origin.z, way);
    };
    std::mt19937 draw(1);
    const auto aside = [&] { return std::uniform_real_distribution(-0.7f, 0.7f)(draw); };
    for (const float court : {168.0f, 128.0f, 88.0f})
        for (int direction = 0; direction < 360; direction += 4) {
            const float angle = glm::radians(float(direction));
            const Vec2 middle = {128, court};
            Vec2 place = middle;
            // 75 steps make 20 metres, more than the 16 allowed below, so a court without walls
            // would be noticed.
            for (int frame = 0; frame < 75; ++frame) walk(place, {std::cos(angle), std::sin(angle)});
            // The gates lie in line with the middles of the courts, so beyond 16 metres he may
            // only be within 3.5 metres of that line.
            EXPECT_TRUE(glm::distance(place, middle) < 16 || std::abs(place.x - middle.x) < 3.5f)
                << court << " towards " << direction << " to " << place.x << " " << place.y;
            for (int frame = 0; frame < 400 && glm::distance(place, middle) > 1; ++frame) {
                const Vec2 back = glm::normalize(middle - place);
                // Straying up to 35 degrees to either side brings him around whatever stands in
                // the way, where a straight course would push against the same spot for ever. The
                // loop ends at 1 metre, so the direction never has zero length.
                walk(place, glm::normalize(back + aside() * Vec2(back.y, -back.x)));
            }
            EXPECT_LE(glm::distance(place, middle), 1) << court << " back from " << direction;
        }
}

// Whoever slipped into a cart or a bed would never get out again.
TEST_F(PracticeContentTest, NobodySlipsInAtACorner) {
    std::mt19937 draw(1);
    const auto aside = [&] { return std::uniform_real_distribution(-1.2f, 1.2f)(draw); };
    std::set<int> walked_around;
    for (const MapObjectEntry& thing : things_of("map_a2")) {
        if (!walked_around.insert(thing.vnum).second) continue;
        CollisioniKalvo alone;
        alone.aggiungi_area({0, 0}, {{.vnum = thing.vnum}}, 0, 0);
        if (alone.numero_oggetti() == 0 || !std::holds_alternative<PlacedPlane>(alone.oggetti()[0]->shapes[0]))
            continue;
        const auto wall = [&](size_t side) {
            return Vec2(std::get<PlacedPlane>(alone.oggetti()[0]->shapes[side]).centre) / 100.0f;
        };
        // The walls' middles add up to the corner between them: (2, 0) and (0, 1) give (2, 1).
        const Vec2 corner = wall(0) + wall(1);
        // The distance of the nearer wall. Whoever is closer to the middle than this must be
        // inside, whichever side he came from.
        const float inside = std::min(glm::length(wall(0)), glm::length(wall(1)));
        Vec2 place = corner * 3.0f;
        for (int goals = 0; goals < 1000; ++goals) {
            // The goals are strewn up to 1.2 metres around the corner, some of them inside the
            // thing, so he keeps crossing the corner and pressing against both walls.
            const Vec2 goal = corner + Vec2(aside(), aside());
            for (int frame = 0; frame < 6; ++frame) place += step(alone, place, 0, glm::normalize(goal - place));
            ASSERT_GT(glm::length(place), inside) << "thing " << thing.vnum;
        }
    }
    EXPECT_GT(walked_around.size(), 10);
}

}  // namespace
