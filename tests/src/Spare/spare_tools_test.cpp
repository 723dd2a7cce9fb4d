// What tells developers of the content and the picture, though nothing asks for it.
#include "src/Spare/animation_validator.h"
#include "src/Spare/graphics_reference.h"
#include "src/Spare/terrain_enhancer.h"
#include "src/World/Player/camera3d_controller.h"
#include "tests/kit/content_test.h"

namespace {

class SpareToolsTest : public ContentTest {};

TEST_F(SpareToolsTest, MotionsThatACharacterLacksAreNamed) {
    // The files are empty, as their names are enough. The prefix, the endings and capital letters
    // are dropped, giving "walk" and "wait", and the text file is no motion.
    put("Assets/Characters/warrior_m/anim_Walk.glb", "");
    put("Assets/Characters/warrior_m/wait.anim.json", "");
    put("Assets/Characters/warrior_m/notes.txt", "");
    user_data.make_folder("resources/Assets/Characters/warrior_f");
    AnimationValidator validator;
    const Json& report = validator.validate_all();
    EXPECT_EQ(report["warrior_m"]["found"].to_text(), R"(["wait","walk"])");
    EXPECT_EQ(report["warrior_m"]["extra"].to_text(), R"(["walk","wait"])");
    // Twenty motions are expected: two found leave 18, or 10%. An empty folder lacks all twenty,
    // while a character without a folder is told as 0/0 with a remark.
    EXPECT_EQ(report["warrior_m"]["missing"].size(), 18u);
    EXPECT_EQ(report["warrior_f"]["missing"].size(), 20u);
    const std::string summary = validator.get_summary();
    for (const char* line :
         {"warrior_m: 2/20 (10%)\n  Missing: run, ",
          "warrior_f: 0/20 (0%)",
          "sura_f: 0/0 (0%)\n  Missing: DIRECTORY NOT FOUND"})
        EXPECT_NE(summary.find(line), summary.npos) << summary;
}

TEST_F(SpareToolsTest, TheCameraIsComparedWithHowItWasMeant) {
    EXPECT_EQ(GraphicsReference::validate().size(), 1u);  // there is none
    auto& controller = root.add<Camera3DController>();
    // A controller with its starting values agrees with the reference, so any line that follows
    // comes from a change made here.
    EXPECT_EQ(GraphicsReference::validate(), std::vector<std::string>());
    controller.distanza_zoom = 20;
    EXPECT_EQ(
        GraphicsReference::validate(),
        std::vector<std::string>{"Camera distanza_zoom: attuale=20.00, riferimento=15.50"}
    );
    // The first difference still stands, so a second value that is off makes two lines.
    controller.distanza_min += 1;
    EXPECT_EQ(GraphicsReference::validate().size(), 2u);
}

TEST_F(SpareToolsTest, PicturesOfTheGroundShowItsSlopes) {
    Image slope(3, 1);
    // Brightness rises 0, 0.5, 1 to the right, so the direction in the middle leans left and its
    // red falls towards 0. Green stays at 0.5, the value for no slope, as a single row has no
    // height difference up or down.
    for (int x = 0; x < 3; ++x) slope.set_color(x, 0, Color(0.5f * float(x), 0, 0));
    const Image normals = TerrainEnhancer::generate_normal_map(slope);
    EXPECT_LT(normals.color(1, 0).r, 0.1f);  // it faces the way down
    EXPECT_NEAR(normals.color(1, 0).g, 0.5f, 0.01f);

    Image cliff(4, 4);
    // Columns 0 and 1 are low, 2 and 3 high. Column 1 sees the step beside it, while column 0 is
    // flat, as long as its missing left neighbour isn't taken from the far side of the picture.
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x) cliff.set_color(x, y, {x < 2 ? 0.0f : 1.0f, 0, 0});
    const Image slopes = TerrainEnhancer::generate_normal_map(cliff);
    EXPECT_GT(slopes.color(0, 1).b, 0.99f) << "flat ground looks up";
    EXPECT_LT(slopes.color(1, 1).r, 0.1f) << "and a cliff aside";
    const Image shine = TerrainEnhancer::generate_specular_map(cliff);
    // Flat ground shines more than the cliff.
    EXPECT_GT(shine.color(0, 1).r, shine.color(1, 1).r);
}

}  // namespace
