// The ground that is seen is the ground that is walked on.
#include "src/World/Ground/terreno_kalvo.h"

#include <glm/geometric.hpp>
#include <numbers>

#include "engine/data/image_files.h"
#include "src/World/Ground/fine_tiles.h"
#include "src/World/Ground/ground_from_afar.h"
#include "src/World/Ground/mountain_strokes.h"
#include "src/World/Ground/terrain_block.h"
#include "tests/kit/content_test.h"
#include "tests/kit/scene_test.h"

namespace {

// Writes a small land into the test's content and loads it the way the game does, so that reading
// the files is tested along with what is built from them.
class TerrenoTest : public ContentTest {
protected:
    // Hilly ground whose layers are as the test says.
    std::unique_ptr<TerrainBody> build(const std::string& more, int columns = 41, int rows = 34) {
        const std::string sizes = fill_text(R"("punti": [%d, %d], "tile": [1, 1])", columns, rows);
        put("land/terreno.json", "{" + sizes + more + "}");
        std::string heights;
        // Two bytes for each point. The first wraps around and the second stays between 0 and 2,
        // so neighbouring points differ and hardly a cell is flat.
        for (int i = 0; i < columns * rows; ++i) heights += {static_cast<char>(i * i * 37), static_cast<char>(i % 3)};
        put("land/altezze.bin", heights);
        put("land/tile.bin", "\1");
        const auto data = std::make_shared<TerrainData>(TerrenoKalvo::carica_dati("land"));
        return TerrenoKalvo::crea_nodo(data, 100, 200);
    }
    void put_picture(const std::string& id, int size = 2) {
        put("Assets/Terrain/_tex/" + id + ".png", as_text(encode_png(Image(size, size))));
    }
};

// 41 by 34 points make 40 by 33 cells, which do not divide evenly, so blocks of unequal size are
// tested too.
TEST_F(TerrenoTest, BlocksLieOnTheBody) {
    const auto body = build("");
    const std::vector<TerrainBlock*> blocks = body->children<TerrainBlock>();
    ASSERT_EQ(blocks.size(), 4);
    EXPECT_EQ(blocks[1]->name, "Blocco_1_0");
    EXPECT_EQ(body->position, Vec3(100, 0, 200));
    int triangles = 0;
    for (const TerrainBlock* block : blocks) {
        const auto mesh = block->make_mesh();
        for (const Surface& surface : mesh->surfaces) {
            triangles += int(surface.indices.size() / 3);
            for (size_t i = 0; i < surface.indices.size(); i += 3) {
                // The points are used as they are, without adding the place of block or body: the
                // meshes of all blocks count from the same corner as the shape.
                const Vec3 a = surface.positions[surface.indices[i]], b = surface.positions[surface.indices[i + 1]];
                const Vec3 c = surface.positions[surface.indices[i + 2]], middle = (a + b + c) / 3.0f;
                EXPECT_GT(glm::cross(b - a, c - a).y, 0);  // seen from above
                // The middle of a triangle tells more than its corners. Those agree however a cell
                // is cut in two, but the middle fits only if mesh and shape cut it along the same
                // diagonal.
                EXPECT_NEAR(ground_height(body->shape, {middle.x, middle.z}).value_or(-1), middle.y, 1e-3f);
            }
        }
    }
    // Two triangles for each cell, so no cell is left out or drawn twice where blocks meet.
    EXPECT_EQ(triangles, 40 * 33 * 2);
}

TEST_F(TerrenoTest, LayersAreThereOrAreDoneWithout) {
    const std::string layers = R"(, "potenza_luce": 15, "layer": [{"tex": "grass", "nm": "grass_n", "speculare": 0.2},
        {"tex": "sand", "nm": "sand_n"}])";
    for (const std::string id : {"grass", "grass_n", "sand"}) put_picture(id);
    // One missing normal map does not cost the layers their colours, but the light then falls back
    // to 100 instead of the 15 that the land asks for.
    const auto without_normals = build(layers)->materiale;
    EXPECT_TRUE(logged("texture di libreria mancante: sand_n"));
    EXPECT_TRUE(without_normals->parameters.contains("layer_tex"));
    EXPECT_EQ(without_normals->get("potenza_luce", 0.0f), 100);
    EXPECT_EQ(without_normals->get("taratura", 0.0f), 1);

    // The land is built anew from here on, and the picture must be found now: that it was missing
    // before may not be remembered.
    put_picture("sand_n");
    const auto whole = build(layers)->materiale;
    EXPECT_EQ(whole->get("potenza_luce", 0.0f), 15);
    const auto shine = whole->get("speculare", std::vector<float>());
    // A layer that names no shine gets 0.5, and a place without a layer gets 0.
    EXPECT_EQ(std::vector<float>(shine.begin(), shine.begin() + 3), (std::vector<float>{0.2f, 0.5f, 0}));

    // Now sand is 4 pixels wide and grass still 2. Pictures of unequal size do not fit into one
    // array, so the layers are given up as a whole.
    put_picture("sand", 4);
    EXPECT_FALSE(build(layers)->materiale->parameters.contains("layer_tex"));
    EXPECT_TRUE(logged("array di 2 texture non creato"));

    // A land that lists no layers can bring them in a picture of its own.
    put("land/layer.png", as_text(encode_png(Image(2, 6))));
    EXPECT_TRUE(build("")->materiale->parameters.contains("layer_tex"));
}

TEST(TerrainBlockTest, SlopesAndBordersOfCoversAreNotEven) {
    TerrainData ground = {.heightmap_img = Image(9, 9, Pixels::one_float), .tile_img = Image(16, 16, Pixels::one8)};
    // Counts the cells before the split, at six indices each. The ground is copied on every call,
    // so changes made between calls are seen.
    const auto even_cells = [&] {
        const auto tiles = std::make_shared<const Image>(marked_tiles(ground.tile_img));
        const TerrainBlock block({.ground = std::make_shared<TerrainData>(ground), .tiles = tiles});
        return block.make_mesh()->surfaces[0].split.value() / 6;
    };
    EXPECT_EQ(even_cells(), 8 * 8);
    // Lifting one point also tilts the ground at the points beside it. These belong to the cells
    // (0, 0), (1, 0) and (0, 1), which leaves 61.
    ground.heightmap_img.numbers()[0] = 10;  // three cells have a steep corner
    EXPECT_EQ(even_cells(), 8 * 8 - 3);
    // There are two tiles to a cell, so the border at tile 8 runs between cells 3 and 4. Both lose
    // their evenness in all 8 rows: 64 - 3 - 16 = 45.
    for (int i = 0; i < 16 * 16; ++i) ground.tile_img.bytes[size_t(i)] = i % 16 < 8 ? 1 : 2;
    EXPECT_EQ(even_cells(), 8 * 8 - 3 - 2 * 8);  // one on each side of the border
}

using GroundLooksTest = SceneTest;

TEST_F(GroundLooksTest, EachPartHasItsOwnUntilItIsFarAway) {
    const auto plain = [](Color color) { return make_material(standard_material{.color = color, .lit = false}); };
    TerrainData ground = {.heightmap_img = Image(9, 9, Pixels::one_float), .tile_img = Image(16, 16, Pixels::one8)};
    for (int i = 0; i < 16 * 16; ++i) ground.tile_img.bytes[size_t(i)] = i % 16 < 8 ? 1 : 2;
    // Moved by half its width, so that the border between the two covers lies right below the eye.
    view.add(terrain_block{
        .position = {-8, 0, -8},
        .ground = std::make_shared<TerrainData>(ground),
        .tiles = std::make_shared<const Image>(marked_tiles(ground.tile_img)),
        .looks = {.near = plain({1, 0, 0}), .near_and_even = plain({0, 1, 0}), .afar = plain({0, 0, 1})},
    });
    eye.rotation = turn_x(-std::numbers::pi_v<float> / 2);
    eye.position = {0, 10, 0};
    const Vec2 beside = {0.2f, 0.5f};
    EXPECT_GT(color_at(MIDDLE).r, 0.9f);  // where covers meet
    EXPECT_GT(color_at(beside).g, 0.9f);
    eye.position.y = TerrainBlock::AFAR_ENDS + 10;
    // From so high up the small ground would be a speck. The narrow view makes it fill the picture
    // again, so that both places looked at still show ground.
    eye.field_of_view = 1;
    EXPECT_GT(color_at(MIDDLE).b, 0.9f);
    EXPECT_GT(color_at(beside).b, 0.9f);
}

TEST(GroundFromAfarTest, LayersMixAndRidgesStandOut) {
    TerrainData ground = {.heightmap_img = Image(21, 21, Pixels::one_float), .tile_img = Image(41, 40, Pixels::one8)};
    for (int i = 0; i < 41 * 40; ++i) ground.tile_img.bytes[size_t(i)] = i % 41 < 21 ? 1 : 9;  // there are only two
    // Row 5 is a ridge, row 15 a ditch, and all else is flat.
    for (int i = 0; i < 21 * 21; ++i)
        ground.heightmap_img.numbers()[size_t(i)] = i / 21 == 5 ? 2 : i / 21 == 15 ? -2 : 0;
    // One colour for each layer, red and blue. They are only half bright, which leaves room for
    // the ridge to come out brighter.
    const Image picture = ground_from_afar(ground, {{0.5f, 0, 0}, {0, 0, 0.5f}});
    ASSERT_EQ(Vec2(picture.width, picture.height), Vec2(20, 20));
    EXPECT_EQ(picture.color(2, 0).b, 0);
    EXPECT_EQ(picture.color(17, 0).r, 0);
    EXPECT_NEAR(picture.color(10, 0).r, picture.color(10, 0).b, 0.01f);  // the border runs through it
    EXPECT_GT(picture.color(2, 5).r, picture.color(2, 0).r);
    EXPECT_LT(picture.color(2, 15).r, picture.color(2, 0).r);
    EXPECT_EQ(picture.color(17, 0).a, 0);

    // The second layer's zone goes into alpha, where 3 is the full 1. At the border the two
    // layers' zones mix like their colours.
    ground.meta = parse_json(R"({"layer": [{}, {"quota": 3}]})").value;
    const Image zoned = ground_from_afar(ground, {{0.5f, 0, 0}, {0, 0, 0.5f}});
    EXPECT_EQ(zoned.color(2, 0).a, 0);
    EXPECT_EQ(zoned.color(17, 0).a, 1);
    EXPECT_NEAR(zoned.color(10, 0).a, 0.5f, 0.1f);

    // Each row lies three cell widths higher than the last, a slope of about 72 degrees
    // everywhere.
    for (int i = 0; i < 21 * 21; ++i) ground.heightmap_img.numbers()[size_t(i)] = 3 * ground.cell() * float(i / 21);
    const Image steep = ground_from_afar(ground, {{0.5f, 0, 0}, {0, 0, 0.5f}});
    EXPECT_NEAR(steep.color(2, 10).a, 2 / 3.0f, 0.01f);  // no wood grows on a cliff
    EXPECT_EQ(steep.color(17, 10).a, 1);                 // but snow lies there
}

// The name of the map alone decides this: nothing is built to be seen, but the shape still answers
// for heights.
TEST_F(TerrenoTest, SomeMapsAreOnlyWalkedOn) {
    const auto body = build(R"(, "mappa": "Kalvo2_Map_DevilTower1")");
    EXPECT_TRUE(body->solo_altezze);
    EXPECT_TRUE(body->children().empty());
    EXPECT_TRUE(ground_height(body->shape, {10, 10}));
}

// One sees the same picture side by side all along a valley: any seam would be a line across its mountains.
class MountainStrokesTest : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(NearAndFar, MountainStrokesTest, testing::Bool());

TEST_P(MountainStrokesTest, RepeatWithoutSeams) {
    const Image picture = mountain_strokes::picture(GetParam());
    const int side = picture.width;
    // The mean change of colour between one row or column and the next. After the last comes the
    // first again, as when pictures lie side by side. Only y counts upwards and only x sideways,
    // and the picture has to be square.
    const auto step = [&](int x, int y, bool upwards) {  // on the way to the next row or column
        float sum = 0;
        for (int i = 0; i < side; ++i) {
            const Color a = upwards ? picture.color(i, y) : picture.color(x, i);
            const Color b = upwards ? picture.color(i, (y + 1) % side) : picture.color((x + 1) % side, i);
            sum += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) + std::abs(a.a - b.a);
        }
        return sum / float(side);
    };
    for (const bool upwards : {true, false}) {
        float most = 0;
        // Stops before the last row, because the step from there back to the first is the one to
        // be judged.
        for (int i = 0; i + 1 < side; ++i) most = std::max(most, step(i, i, upwards));
        EXPECT_LE(step(side - 1, side - 1, upwards), most);
    }
}

}  // namespace
