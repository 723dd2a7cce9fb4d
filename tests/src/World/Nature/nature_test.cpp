// Water, grass and trees.
#include <cmath>
#include <glm/ext/matrix_transform.hpp>

#include "engine/data/image_files.h"
#include "engine/scene/light.h"
#include "practice/maker/packed.h"
#include "src/World/Nature/acqua_kalvo.h"
#include "src/World/Nature/erba_kalvo.h"
#include "src/World/Nature/foliage_generator.h"
#include "src/World/Nature/tree_generator.h"
#include "src/World/Nature/tree_kalvo.h"
#include "src/World/Nature/tree_picture.h"
#include "tests/kit/content_test.h"
#include "tests/kit/scene_test.h"

using namespace practice;

namespace {

// Writes the numbers one after another, each as wide as its type: 3u takes four bytes and u16(2)
// takes two. The suffixes and casts in the calls therefore shape the file.
template <class... Numbers> std::string file_of(Numbers... numbers) {
    Bytes bytes;
    (add_number(bytes, numbers), ...);
    return std::string(as_text(bytes));
}

class NatureTest : public ContentTest {
protected:
    // Flat ground at a height of one metre, all of it one tile.
    std::shared_ptr<TerrainData> ground(glm::ivec2 cells, u8 tile = 1) {
        // A cell is 2 metres wide and holds two tiles each way, and there is one more row and
        // column of points than of cells.
        auto data = std::make_shared<TerrainData>();
        data->formato = 2;
        data->terrain_folder = "land";
        // Tile 1 means the first of these layers. The other two have grass in their path or name
        // without being lawns, and must stay bare.
        data->meta = parse_json(R"({"layer": [{"file": "d:\\grass\\Iarba_01.dds"}, {"file": "grass/sand.dds"},
            {"file": "grassy_cobblestone_02"}]})")
                         .value;
        data->heightmap_img = Image(cells.x + 1, cells.y + 1, Pixels::one_float);
        std::ranges::fill(data->heightmap_img.numbers(), 1.0f);
        data->width = float(cells.x) * 2;
        data->depth = float(cells.y) * 2;
        data->tile_img = Image(cells.x * 2, cells.y * 2, Pixels::one8);
        std::ranges::fill(data->tile_img.bytes, tile);
        return data;
    }

    // The size written down is that of the levels before packing. The cells are given apart from
    // it, so a test can make the two disagree.
    void put_water(glm::ivec2 cells, const std::vector<u16>& levels) {
        const Bytes packed_levels = packed(bytes_of(levels));
        const size_t size = levels.size() * sizeof(u16);
        put("land/acqua.json", fill_text(R"({"byte": %d, "celle": [%d, %d]})", size, cells.x, cells.y));
        put("land/acqua.bin", as_text(packed_levels));
    }
};

TEST_F(NatureTest, WaterCoversWhatLiesBelowIt) {
    constexpr glm::ivec2 CELLS = {130, 128};  // the last two columns are no whole sector
    // 65535 stands for no water. All other levels count in half centimetres, so 200 is the height
    // of the ground.
    std::vector<u16> levels(size_t(CELLS.x * CELLS.y), 65535);
    levels[0] = 201;   // half a centimetre above the ground
    levels[1] = 200;   // at its height
    levels[2] = 2000;  // deep
    levels[129] = 300;
    put_water(CELLS, levels);
    AcquaKalvo* earlier = AcquaKalvo::crea(ground(CELLS), 100, 200, root);
    ASSERT_TRUE(earlier);
    // A second water takes the place of the first, which is gone from the root after a frame.
    AcquaKalvo* water = AcquaKalvo::crea(ground(CELLS), 100, 200, root);
    frame();
    EXPECT_EQ(root.children<AcquaKalvo>(), std::vector{water});
    // Cells 0 and 2. Cell 1 is only level with the ground, and cell 129 lies in the columns that
    // fill no sector.
    EXPECT_EQ(water->celle_disegnate, 2);
    const MeshNode& sector = *water->child<MeshNode>("Settore_0_0");
    const Surface& surface = sector.mesh->surfaces[0];
    EXPECT_EQ(surface.positions[3], Vec3(2, 1.005f, 2));
    // The depth of 0.005 metres adds a quarter of itself to the 0.5 of the shore.
    EXPECT_FLOAT_EQ(surface.colors[0].a, 0.50125f) << "0.5 is the shore";
    // Each cell has four corners of its own, so this is the first corner of cell 2. It is 9 metres
    // deep there, and the value stops at 1.
    EXPECT_FLOAT_EQ(surface.colors[4].a, 1);

    // The file still holds 130 x 128 levels but now claims 10 x 10 cells, so it is refused as a
    // whole.
    put_water({10, 10}, levels);
    EXPECT_EQ(AcquaKalvo::crea(ground(CELLS), 0, 0, root), nullptr);
    EXPECT_TRUE(logged("acqua.bin non valido"));
}

// The first value is compared with 0, so the movement has to begin at rest. It stays between -30
// and 0 and never jumps by more than 1 within 16 milliseconds, and going below -5 shows that it
// moves at all.
TEST_F(NatureTest, WaterRisesAndSinks) {
    AcquaKalvo::Bob bob;
    float lowest = 0, last = 0;
    for (i64 time = 0; time < 60000; time += 16) {
        const float now = bob.at(time);
        EXPECT_LE(std::abs(now - last), 1);
        lowest = std::min(lowest, last = now);
        EXPECT_LE(now, 0);
    }
    EXPECT_GE(lowest, -30);
    EXPECT_LT(lowest, -5);
}

TEST_F(NatureTest, GrassGrowsAroundThePlayer) {
    // Without its picture there is no grass. Once the picture is there it must be found, so the
    // failure may not be kept.
    EXPECT_EQ(ErbaKalvo::crea(ground({100, 100}), 0, 0), nullptr);
    put("Assets/Terrain/_erba/erba.png", as_text(encode_png(Image(8, 1))));
    // No tile, the two layers that only sound like grass, and a number beyond the three layers.
    for (const u8 bare : {0, 2, 3, 9}) EXPECT_FALSE(ErbaKalvo::crea(ground({1, 1}, bare), 0, 0)->_e_erba({0, 0}));

    ErbaKalvo& grass = root.add(ErbaKalvo::crea(ground({200, 200}), 0, 0));
    frame();
    // As long as nobody says where the player is, nothing grows.
    EXPECT_TRUE(grass.instances.empty());
    Vec2 player = {200, 200};
    grass.player_place = [&] { return player; };
    // The lawn is not complete after a single frame, so it gets time before it is counted.
    for (int i = 0; i < 30; ++i) frame();
    const size_t whole = grass.instances.size();
    EXPECT_GT(whole, 4000);
    EXPECT_LT(whole, 8000) << "the lawn is open here and there";
    const auto blooms = [](const Instance& tuft) { return tuft.custom.x >= 5; };
    const auto flowers = std::ranges::count_if(grass.instances, blooms);
    EXPECT_GT(flowers, 0);
    EXPECT_LT(flowers, 1500) << "they keep together in few drifts";
    const Vec3 place = grass.instances[31].place[3];
    EXPECT_LE(glm::distance(Vec2(place.x, place.z), player), 80);
    // Up to 39 metres from where it grew the lawn stays as it is. At 41 it starts anew around the
    // player, and after one frame less than half of it is back.
    player.x += 39;
    frame();
    EXPECT_EQ(grass.instances.size(), whole);
    player.x += 2;
    frame();
    EXPECT_LT(grass.instances.size(), whole / 2);

    const auto heath = ground({200, 200});
    heath->meta = parse_json(R"({"layer": [{"file": "grass", "ciuffi": 1}]})").value;
    ErbaKalvo& heather = root.add(ErbaKalvo::crea(heath, 0, 0));
    heather.player_place = [&] { return player; };
    for (int i = 0; i < 30; ++i) frame();
    // With a share of 1 every place bears a tuft, so this is also the number of places that the
    // lawn above leaves partly open.
    EXPECT_EQ(heather.instances.size(), 10000);
}

TEST_F(NatureTest, TreesAreReadAndShared) {
    // Place, direction and picture coordinates of one corner, eight floats in all.
    const std::string corner = file_of(1.0f, 2.0f, 3.0f, 0.0f, 0.0f, 1.0f, 0.0f, 0.0f);
    const std::string wood = file_of(3u) + corner + corner + corner + file_of(3u, 0u, 1u, 2u);
    const std::string bare = file_of(1u) + corner + file_of(0u);
    // One record of 88 bytes describes a whole leaf, which becomes a card with four corners.
    const std::string leaf = file_of(1u) + std::string(88, '\0');
    const std::string head = "QWST" + std::string(28, '\0') + file_of(u16(2)) + "ab" + file_of(u16(0));
    put("Assets/Trees/oak.tree", head + wood + bare + leaf);
    // Promises far more corners than the file has bytes, so a count must be checked before it is
    // believed.
    put("Assets/Trees/cut.tree", head + wood + file_of(0xffffffu));
    // Its second index is 7, though there is only one corner.
    put("Assets/Trees/odd.tree", head + file_of(1u) + corner + file_of(3u, 0u, 7u, 0u) + bare + file_of(0u));
    // A place that is no number makes the whole tree unusable, even if all counts are right.
    const std::string nowhere = file_of(NAN, 2.0f, 3.0f, 0.0f, 0.0f, 1.0f, 0.0f, 0.0f);
    put("Assets/Trees/wild.tree", head + file_of(1u) + nowhere + file_of(3u, 0u, 0u, 0u) + bare + file_of(0u));
    put("Assets/Trees/alberi.json", R"({"d:/trees/oak.spt": {"bin": "oak.tree"}, "cut.spt": {"bin": "cut.tree"},
        "odd.spt": {"bin": "odd.tree"}, "wild.spt": {"bin": "wild.tree"}, "no.spt": {}})");
    // Names are compared without regard to case or the kind of slash, as both differ from the list
    // here.
    ASSERT_TRUE(TreeKalvo::disponibile("D:\\Trees\\Oak.SPT"));
    EXPECT_FALSE(TreeKalvo::disponibile("no.spt"));
    const auto oak = TreeKalvo::crea("D:\\Trees\\Oak.SPT"), another = TreeKalvo::crea("d:/trees/oak.spt");
    const auto mesh = oak->child<MeshNode>()->mesh;
    EXPECT_EQ(another->child<MeshNode>()->mesh, mesh);
    // The middle part has a corner but no triangles, so it gets no surface.
    ASSERT_EQ(mesh->surfaces.size(), 2);  // wood and leaves
    // Files have z upwards and the world has y: (1, 2, 3) turns into (1, 3, -2).
    EXPECT_EQ(mesh->surfaces[0].positions[0], Vec3(1, 3, -2));
    EXPECT_EQ(mesh->surfaces[1].uv2.size(), 4);
    EXPECT_EQ(TreeKalvo::crea("cut.spt"), nullptr);
    EXPECT_EQ(TreeKalvo::crea("odd.spt"), nullptr);
    EXPECT_EQ(TreeKalvo::crea("wild.spt"), nullptr);
}

TEST(TreeFromAfar, IsSeenFromTheSide) {
    Surface wood = box_surface({20, 400, 20});
    for (Vec3& point : wood.positions) point.y += 200;
    // All four corners share one place, and uv2 holds how far each lies from it, as the real
    // leaves have it.
    Surface leaves;  // a card of 2 x 2 metres on top
    for (const Vec2& corner : {Vec2(-100, -100), Vec2(100, -100), Vec2(100, 100), Vec2(-100, 100)}) {
        leaves.positions.push_back({0, 400, 0});
        leaves.normals.push_back(UP);
        leaves.uv.push_back(corner / 200.0f + 0.5f);
        leaves.uv2.push_back(corner);
    }
    leaves.indices = {0, 1, 2, 0, 2, 3};
    const auto painted = [](Color color) {
        Image picture(64, 64);
        for (int i = 0; i < 64 * 64; ++i) picture.set_color(i % 64, i / 64, color);
        return picture;
    };
    const auto [picture, card] = tree_from_afar({{wood, painted({1, 0, 0})}, {leaves, painted({0, 1, 0}), 0.5f}});
    // Trunk and leaves reach from 0 to 500 centimetres. The card therefore hangs at 250, with half
    // its width and height in uv2.
    EXPECT_EQ(card.uv2[2], Vec2(100, 250));
    EXPECT_EQ(card.positions[0], Vec3(0, 250, 0));
    const int width = picture.width / TREE_SIDES, height = picture.height;
    for (int side = 0; side < TREE_SIDES; ++side) {
        const auto color = [&](int x, int y) { return picture.color(side * width + x, y); };
        // Rows count from the top: a twelfth down is 458 centimetres high, among the leaves, and
        // three quarters down is 125. There only the trunk is left, in the middle, with nothing 50
        // centimetres beside it.
        EXPECT_GT(color(width / 4, height / 12).g, 0.5f);
        EXPECT_EQ(color(width / 4, height * 3 / 4).a, 0);
        EXPECT_GT(color(width / 2, height * 3 / 4).r, 0.5f);
    }
}

class LeavesTest : public SceneTest {
protected:
    // The surroundings are darkened before the first look, so that the lamp's share stands out.
    void expect_that_lightning_lights_them() {
        around.ambient_energy = 0.1f;
        const float before = color_at(MIDDLE).g;
        view.add(lamp{.position = eye.position + UP * 20.0f, .energy = 4, .range = 200});
        EXPECT_GT(color_at(MIDDLE).g, before + 0.1f);
    }
};

TEST_F(LeavesTest, ShineInLightningAndFade) {
    const auto look = make_material(
        shader_material{.alpha = Alpha::cut_out, .two_sided = true, .shader = "foglie_alberi"}
    );
    look->parameters["luce"] = Vec3(1);
    Surface card;
    for (const Vec2& corner : {Vec2(-200, -200), Vec2(200, -200), Vec2(200, 200), Vec2(-200, 200)}) {
        card.positions.push_back({});
        card.normals.push_back(UP);
        card.uv2.push_back(corner);
    }
    card.indices = {0, 1, 2, 0, 2, 3};
    // All corners of the mesh lie in one point, so it has no extent to be culled by. The shader
    // spreads them up to 2.83 metres from there, which the margin of 3 covers.
    MeshNode& leaf = view.add(
        mesh_node{.scale = Vec3(0.01f), .cull_margin = 3, .mesh = make_mesh({card}), .material = look}
    );
    eye.position.z = 20;
    const float whole = color_at(MIDDLE).g;
    leaf.transparency = 0.5f;
    EXPECT_LT(color_at(MIDDLE).g, 0.8f * whole);
    // Made whole again, as the light is to be judged without the fading.
    leaf.transparency = 0;
    expect_that_lightning_lights_them();
}

TEST_F(SceneTest, ThingsOfAMapFade) {
    const auto look = make_material(shader_material{.two_sided = true, .shader = "oggetto_kalvo"});
    MeshNode& wall = view.add(mesh_node{.mesh = make_mesh({box_surface({40, 40, 0.1f})}), .material = look});
    const float whole = color_at(MIDDLE).g;
    EXPECT_GT(whole, 0.1f);
    wall.transparency = 0.8f;
    const float faint = color_at(MIDDLE).g;
    EXPECT_GT(faint, 0);
    EXPECT_LT(faint, 0.7f * whole);
}

TEST_F(LeavesTest, GrassOfOlderMapsShowsAroundTheEye) {
    const auto ground = std::make_shared<TerrainData>();
    ground->base_x = 5000;
    ground->width = ground->depth = 20;
    ground->heightmap_img = Image(2, 2, Pixels::one_float);
    ground->splatmap_img = Image(1, 1);
    // Green in this picture means grass, and its single pixel covers the whole ground.
    ground->splatmap_img.set_color(0, 0, {0, 1, 0});
    auto& grass = view.add<FoliageGenerator>(ground);
    eye.position = {5010, 0.5f, 20};
    EXPECT_GT(color_at(MIDDLE).g, 0.1f);
    expect_that_lightning_lights_them();
    // Far away from the ground nothing green is left in sight, so below only the one tuft put
    // there is counted.
    eye.position.x += 1000;
    EXPECT_LT(color_at(MIDDLE).g, 0.1f);

    const auto seen_of_one = [&](float size) {
        const Vec3 place = eye.position - Vec3(0, 0, 10);
        grass.instances = {{.place = glm::scale(glm::translate(Mat4(1), place), Vec3(size)), .color = {0, 0, 0, 1}}};
        const Image picture = view.capture();
        int seen = 0;
        for (int i = 0; i < picture.width * picture.height; ++i)
            seen += picture.color(i % picture.width, i / picture.width).g > 0.1f;
        return float(seen);
    };
    const float small = seen_of_one(0.4f);
    EXPECT_GT(small, 0);
    EXPECT_NEAR(seen_of_one(1.2f) / small, 9, 2) << "three times as wide and as high";
}

TEST(SimpleTrees, AreKnownByTheirNames) {
    using namespace TreeGenerator;
    // The name fits two kinds, and bamboo goes before oak. Names that fit none become a beech.
    EXPECT_EQ(tipo_da_percorso("D:\\Trees\\Bamboo_Oak.spt"), "bamboo");
    EXPECT_EQ(tipo_da_percorso("d:/trees/tree_normal_02.spt"), "magic_tree");
    EXPECT_EQ(tipo_da_percorso("d:/trees/unheard.spt"), "beech");
    EXPECT_EQ(genera_albero("bush")->children().size(), 1);
    EXPECT_EQ(genera_albero("unheard")->children().size(), 2);
}

}  // namespace
