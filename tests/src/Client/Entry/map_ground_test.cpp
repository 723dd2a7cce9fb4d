// The ground of every kind of map.
#include "src/Client/Entry/map_ground.h"

#include "engine/scene/mesh_node.h"
#include "src/World/Ground/terreno_kalvo.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "tests/kit/content_test.h"

namespace {

// A tiny map called "new" is written as content files, then the manager, the air and the ground
// are hung below one root. Air and ground share one world node, where the tests look for the body
// and the fog.
class MapGroundTest : public ContentTest {
protected:
    MapGroundTest() {
        // The index counts in hundredths of the world's units, so 25600 and 51200 put the ground
        // at 256 and 512.
        put("Assets/Data/map_index.json", R"({"maps": [{"name": "new", "base_x": 25600, "base_y": 51200}]})");
        put("Assets/Terrain/new/terreno.json",
            R"({"punti": [2, 2], "tile": [1, 1], "ambiente": {"nebbia_lontano": 9000}})");
        put("Assets/Terrain/new/altezze.bin", std::string(8, 1));
        put("Assets/Terrain/new/tile.bin", "\1");
        maps = root.add<MapManager>();
        auto& air = root.add<AmbientPresets>(*maps);
        air.world = world;
        ground = root.add<MapGround>(*maps, air);
        ground->world = world;
    }
    // The flag is static and would outlive the test, so it is cleared for whichever runs next.
    ~MapGroundTest() override { AmbienteKalvo::ambiente_kalvo = false; }

    Node3D& world = root.add(node3d{}(environment{.name = "WorldEnvironment"}));
    Ref<MapManager> maps;
    Ref<MapGround> ground;
};

TEST_F(MapGroundTest, AMapBringsItsGroundAndAir) {
    ground->_load_terrain_for_map("new");
    EXPECT_EQ(world.child<TerrainBody>("Terreno")->position, Vec3(256, 0, 512));
    EXPECT_EQ(world.child<Environment>()->fog.end, 90);
    EXPECT_EQ(maps->current_map, "new");
    // An entry passed in goes before the index: 100 becomes x = 1, where the index would give 256.
    // One body is left, so the second load has replaced the first.
    ground->_load_terrain_for_map("new", MapIndexEntry{.name = "new", .base_x = 100});
    ASSERT_EQ(world.children<StaticBody>().size(), 1);
    EXPECT_EQ(world.child<StaticBody>()->position, Vec3(1, 0, 0));
}

TEST_F(MapGroundTest, WithoutDataThereIsAPlane) {
    ground->_load_terrain_for_map("lost");
    const auto& body = *world.child<StaticBody>("Terreno");
    EXPECT_EQ(body.position, Vec3(9216, 0, 2048));
    EXPECT_EQ(ground_height(body.shape, {1040, 1300}), 0);
    EXPECT_TRUE(body.child("TerrenoMesh"));
    EXPECT_EQ(maps->current_map_data->height_at({9500, 2500}), 0);
}

// One stands on the hills that one sees, and points at them.
TEST_F(MapGroundTest, OlderGroundIsAsItLooks) {
    auto land = std::make_shared<TerrainData>(TerrainData{.width = 520, .depth = 260, .alt_scale = 40, .alt_offset = 2}
    );
    land->heightmap_img = Image(3, 2, Pixels::one_float);
    // Samples lie row by row, three to a row, so 1 and 4 are the middle of both rows. A sample of
    // 0 stands at 0 * 40 + 2 = 2, a sample of 1 at 1 * 40 + 2 = 42.
    land->heightmap_img.numbers()[1] = land->heightmap_img.numbers()[4] = 1;  // a ridge from north to south
    ground->put("older", land, MapIndexEntry{.name = "older", .base_x = 10000});
    const auto& body = *world.child<StaticBody>("Terreno");
    // The shape is asked from its own corner, height_at in world places, hence the added 100 for a
    // base_x of 10000.
    for (const Vec2& place : {Vec2(0), Vec2(130, 100), Vec2(260, 200), Vec2(520, 260)})
        EXPECT_NEAR(*ground_height(body.shape, place), land->height_at(Vec2(100, 0) + place), 0.01f) << place.x;
    const Box seen = body.child<MeshNode>("TerrenoMesh")->mesh->box;
    EXPECT_EQ(seen.low, Vec3(0, 2, 0));
    EXPECT_EQ(seen.high, Vec3(520, 42, 260));
}

}  // namespace
