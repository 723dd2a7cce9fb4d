// What stands on a map comes and goes with the player.
#include "src/World/Objects/building_loader.h"

#include <glm/geometric.hpp>
#include <numbers>

#include "engine/scene/light.h"
#include "engine/scene/mesh_node.h"
#include "src/World/Ground/map_manager.h"
#include "tests/kit/content_test.h"

namespace {

// A model of one triangle.
constexpr std::string_view HOUSE = R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}],
    "nodes": [{"name": "walls", "mesh": 0}], "materials": [{"name": "stone"}],
    "meshes": [{"primitives": [{"attributes": {"POSITION": 0}, "material": 0}]}],
    "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"}],
    "bufferViews": [{"buffer": 0, "byteLength": 36}],
    "buffers": [{"byteLength": 36, "uri":
        "data:application/octet-stream;base64,AAAAAAAAAAAAAAAAAACAPwAAAAAAAAAAAAAAAAAAgD8AAAAA"}]})";

// The map has six objects: a house, a shed, a torch, a model found in no table, a tree, and a
// second house about a kilometre further east. The tests move the player and let frames pass,
// while the loader asks for his place and adds or drops areas.
class BuildingLoaderTest : public ContentTest {
protected:
    BuildingLoaderTest() {
        put("Assets/Models/Buildings/vnum_to_glb.json", R"({"1": "house.glb", "2": "shed.glb"})");
        put("Assets/Models/Buildings/shed.glb", HOUSE);
        put("Assets/Models/Objects/oggetti.json", R"({"village/house.gr2": "house.glb"})");
        put("Assets/Models/Objects/house.glb", HOUSE);
        // Only vnum 1 has a collision shape here, so the number of collision objects tells how
        // many houses stand.
        put("Assets/Data/collisioni/oggetti.json", R"({"oggetti": {"1": {"c": [[2, 0,0,0, 50,0,0, 0,0,0,1]]}}})");
        // Positions are in centimetres, with y turned round: 25600 + 1000 gives x = 266 m, and
        // 51200 + 2000 gives z = 532 m. The path of vnum 1 differs from its key in oggetti.json in
        // case and slashes and must still be found there.
        put("Assets/Terrain/kalvo2_village/objects.json", R"({"base_position": [25600, 51200],
            "vnum_model_map": {"1": "Village\\House.GR2", "2": "village/shed.gr2", "3": "d:/fx/torch.MSE",
                "4": "lost.gr2", "5": "d:/trees/ShingleOak_1.spt"},
            "objects": [
                {"vnum": 1, "position": [1000, -2000, 300], "rotation": [0, 0, 90], "scale": 150},
                {"vnum": 2, "position": [1000, -2000, 300], "rotation": [0, 0, 90], "scale": 1.005},
                {"vnum": 3, "position": [26000, 0, 0], "rotation": [0, 0, 0]},
                {"vnum": 4, "position": [0, 0, 0], "rotation": [0, 0, 0]},
                {"vnum": 5, "position": [0, 0, 0], "rotation": [0, 0, 0]},
                {"vnum": 1, "position": [102400, 0, 0], "rotation": [0, 0, 0]}]})");
        loader.map_name = "village";
        // Reads the field anew at each call, so assigning to player is enough to send him
        // elsewhere.
        loader.player_place = [this] { return player; };
    }
    // Loading is spread over frames, and the limit of 50 makes a load that doesn't end fail
    // instead of hang. ASSERT_TRUE leaves only this method, not the test that called it.
    void load() {
        loader.load_and_spawn();
        for (int i = 0; i < 50 && !loader.completato; ++i) frame();
        ASSERT_TRUE(loader.completato);
    }
    // Objects hang two levels below the loader, under one node for each area, so their names come
    // grouped by area.
    std::vector<std::string> names() {
        std::vector<std::string> found;
        for (const Node3D* area : loader.children<Node3D>())
            for (const Node3D* object : area->children<Node3D>()) found.push_back(object->name);
        return found;
    }

    // Must stay above loader: members are built in this order, and the loader is built with the
    // maps.
    MapManager& maps = root.add<MapManager>();
    BuildingLoader& loader = root.add<BuildingLoader>(maps);
    Vec2 player = {260, 520};
};

TEST_F(BuildingLoaderTest, ThingsStandWhereTheMapSays) {
    load();
    // The middle number is the vnum and the last one a running count. It goes area by area, so the
    // tree gets 3 before the torch gets 4, and the lost model uses up no number.
    EXPECT_EQ(names(), (std::vector<std::string>{"B_1_1", "B_2_2", "T_5_3", "E_3_4"}));
    EXPECT_EQ(loader.total_objects_skipped, 1);

    const Node3D& house = *loader.descendant<Node3D>("B_1_1");
    EXPECT_LT(glm::distance(house.position, Vec3(266, 4.5f, 532)), 1e-3f);
    EXPECT_LT(glm::distance(house.transform() * Vec4(100, 0, 0, 0), Vec4(0, 0, -1, 0)), 1e-5f);
    const Node3D& shed = *loader.descendant<Node3D>("B_2_2");  // follows the ground, and was made the other way round
    EXPECT_LT(glm::distance(shed.position, Vec3(266, 3, 532)), 1e-3f);
    EXPECT_LT(glm::distance(shed.transform() * Vec4(100, 0, 0, 0), Vec4(0, 0, -1, 0)), 1e-5f);
    EXPECT_TRUE(loader.descendant<Lamp>());                                         // in place of the torch's fire
    EXPECT_EQ(loader.descendant<Node3D>("T_5_3")->children<MeshNode>().size(), 2);  // a simple oak
    EXPECT_EQ(loader.collisioni.numero_oggetti(), 1);
}

TEST_F(BuildingLoaderTest, AreasComeAndGo) {
    EXPECT_EQ(BuildingLoader::area_di(-INFINITY, 0).second, 0);  // an object of damaged content
    load();
    // One area holds the house, the shed and the oak between x = 256 and 266, the other the torch
    // at x = 516.
    EXPECT_EQ(loader._aree.size(), 2);
    // The second house stands at 256 + 1024 = 1280 m, and everything else is more than 700 m from
    // here.
    player = {1290, 520};
    for (int i = 0; i < 8; ++i) frame();
    EXPECT_EQ(names(), std::vector<std::string>{"B_1_5"});
    EXPECT_EQ(loader._aree.size(), 1);
    // Only the house model is still in use, as the shed went with its area.
    EXPECT_EQ(loader._model_cache.size(), 1);
    player = {5000, 5000};
    for (int i = 0; i < 8; ++i) frame();
    EXPECT_TRUE(names().empty());
    EXPECT_TRUE(loader._model_cache.empty());
    EXPECT_EQ(loader.collisioni.numero_oggetti(), 0);
}

TEST_F(BuildingLoaderTest, AllMayComeAtOnce) {
    platform.arguments = {"--oggetti-tutti"};
    BuildingLoader& whole = root.add<BuildingLoader>(maps);
    whole.map_name = "village";
    whole.load_and_spawn();
    for (int i = 0; i < 50 && !whole.completato; ++i) frame();
    // Six entries less the lost one, though this loader was given no player_place.
    EXPECT_EQ(whole.children().size(), 5);
    EXPECT_EQ(whole.collisioni.numero_oggetti(), 2);
}

// No frame passes between the call and the check: a load without a file ends inside
// load_and_spawn, so nobody waits for completato in vain.
TEST_F(BuildingLoaderTest, AMapWithoutObjectsIsReadyAtOnce) {
    loader.map_name = "nowhere";
    loader.load_and_spawn();
    EXPECT_TRUE(loader.completato);
    EXPECT_TRUE(logged("Impossibile aprire Assets/Terrain/kalvo2_nowhere/objects.json"));
}

}  // namespace
