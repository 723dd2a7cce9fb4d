// Sun, shadows, lamps, sky and fog, and what becomes of the finished picture.
#include "engine/files/resources.h"
#include "engine/render/card.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/scene_test.h"
#include "tests/kit/village.h"

namespace {

// Looks at a scene from ten metres above the origin, with no light but what a test adds, and reads
// the green channel at the middle and in a corner. The tests change a lamp, the sky, the fog or
// the finish between captures and expect the brightness to follow. On white or grey ground green
// alone is enough; where colour matters, the whole of it is read.
class LightTest : public SceneTest {
protected:
    LightTest() {
        around.ambient = {0, 0, 0};
        eye.position = {0, 10, 0};
        eye.look_at({0, 0, 0});
    }

    // White ground that fills the picture: its middle shows the point below the camera.
    MeshNode& add_ground() { return view.add(mesh_node{.mesh = make_mesh({plane_surface({50, 50})})}); }
    MeshNode& add_ball(Vec3 position) {
        return view.add(mesh_node{.position = position, .mesh = make_mesh({sphere_surface(1)})});
    }
    float middle() { return color_at(MIDDLE).g; }
    float corner() { return color_at(CORNER).g; }
};

TEST_F(LightTest, ThingsThrowShadows) {
    add_ground();
    // The sun shines along (-1, -1, 0), so from (8, 8, 0) the shadow falls 8 down and 8 across,
    // onto the origin. What throws it has to count for the shadow though the eye doesn't see it.
    MeshNode& ball = add_ball({8, 8, 0});  // beside what the camera sees
    DirectionalLight& sun = view.add(directional_light{.color = {0.8f, 0.8f, 0.8f}, .shadow = {.on = true}});
    sun.look_at({-1, -1, 0});
    for (const bool plain : {false, true})
        for (const int cascades : {1, 2, 4}) {
            SCOPED_TRACE(testing::Message() << cascades << " cascades, plain: " << plain);
            view.settings.plain = plain;
            sun.shadow.cascades = cascades;
            EXPECT_LT(middle(), 0.1f);
            EXPECT_GT(corner(), 0.6f);
        }
    view.settings.plain = false;
    sun.shadow.opacity = 0.5f;
    EXPECT_NEAR(middle(), 0.5f, 0.05f);
    sun.shadow.opacity = 1;
    sun.shadow.distance = 9;  // the ground is further away
    EXPECT_GT(middle(), 0.6f);
    sun.shadow.distance = 100;
    ball.transparency = 1;
    EXPECT_GT(middle(), 0.6f);
    // keeps_shadow lets a wholly transparent ball throw its shadow; casts_shadow = false still
    // overrules it below.
    ball.keeps_shadow = true;
    EXPECT_LT(middle(), 0.1f);
    ball.casts_shadow = false;
    EXPECT_GT(middle(), 0.6f);
}

TEST_F(LightTest, LampsShineAsFarAsTheyReach) {
    add_ground();
    // From a height of 2 a range of 3 reaches sqrt(9 - 4), about 2.2, along the ground: the middle
    // but not the corner.
    Lamp& light = view.add(lamp{.position = {0, 2, 0}, .color = {1, 0.5f, 0.5f}, .range = 3});
    const Color lit = color_at(MIDDLE);
    EXPECT_GT(lit.r, 0.5f);
    EXPECT_GT(lit.r, lit.g + 0.1f);
    EXPECT_EQ(corner(), 0);
    light.range = 1.9f;
    EXPECT_EQ(middle(), 0);
    light.range = 10;
    EXPECT_GT(corner(), 0.1f);
    light.angle = 30;
    light.look_at({0, 0, 0});
    EXPECT_GT(middle(), 0.4f);
    EXPECT_EQ(corner(), 0);
    light.look_at({0, 5, 0});
    EXPECT_EQ(middle(), 0);

    light.free();
    // Eight lamps at x = 20 are out of reach and come first. Were lamps taken in that order up to
    // some limit, the last one, over the middle, could be left out.
    for (int i = 0; i < 9; ++i) view.add(lamp{.position = {i < 8 ? 20 : 0, 1, 0}, .range = 3});
    EXPECT_GT(middle(), 0.4f);  // the nearest of them counts
}

TEST_F(LightTest, SkyIsSeenAndGivesLight) {
    around.sky = GradientSky{.top = {0, 0, 1}, .horizon = {1, 0, 0}, .ground_bottom = {0, 1, 0}};
    eye.position = {0, 1, 0};
    const auto seen_towards = [this](Vec3 direction) {
        eye.look_at(eye.position + direction);
        return color_at(MIDDLE);
    };
    EXPECT_GT(seen_towards({0, 1, 0}).b, 0.98f);
    EXPECT_GT(seen_towards({0, 0.001f, -1}).r, 0.95f);
    EXPECT_GT(seen_towards({0, -1, 0}).g, 0.98f);
    around.sky_energy = 0.2f;
    // The energy scales light, not stored values: 0.2 is 1.055 * 0.2^(1/2.4) - 0.055 = 0.485 in
    // sRGB.
    EXPECT_NEAR(seen_towards({0, 1, 0}).b, 0.485f, 0.02f);
    around.sky_energy = 1;

    add_ground();
    EXPECT_EQ(seen_towards({0, -1, 0}).b, 0);
    around.ambient_from_sky = 1;
    EXPECT_GT(seen_towards({0, -1, 0}).b, 0.7f);

    around.shows_sky = false;
    around.background = {0.5f, 0.5f, 0.5f};
    EXPECT_NEAR(seen_towards({0, 1, 0}).r, 0.5f, 0.01f);
}

TEST_F(LightTest, SkyCanHaveAShaderOfItsOwn) {
    resources.mount("tests/resources");
    const auto sky = make_material(shader_material{.shader = "striped_sky"});
    sky->parameters["color"] = Vec3(0, 1, 0);
    around.sky = sky;
    eye.look_at(eye.position + Vec3(1, 0.1f, 0));
    EXPECT_GT(middle(), 0.98f);
    eye.look_at(eye.position - Vec3(1, 0.1f, 0));
    EXPECT_EQ(middle(), 0);
    // resources is shared beyond this test, so what is mounted here is taken away again.
    resources.unmount("tests/resources");
}

TEST_F(LightTest, SingleCloudsThrowTheirShadeOnFarLand) {
    resources.mount("tests/resources");
    view.add(mesh_node{
        .mesh = make_mesh({plane_surface({500, 500})}),
        .material = make_material(shader_material{.shader = "clouds_shade"}),
    });
    // Takes the darkest point of the whole picture, since a shade may lie anywhere in it.
    const auto darkest = [this] {
        const Image picture = view.capture();
        float least = 1;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) least = std::min(least, picture.color(x, y).g);
        return least;
    };
    around.sky = GradientSky{.clouds = 1};
    EXPECT_GT(darkest(), 0.98f);  // ten metres below
    eye.position = {0, 200, 0};
    EXPECT_LT(darkest(), 0.5f);
    EXPECT_GT(std::max(middle(), corner()), 0.98f);  // and the sun shines between them
    around.shows_sky = false;
    EXPECT_GT(darkest(), 0.98f) << "in a dungeon";
    around.shows_sky = true;
    // Single shades need gaps between clouds and a sun: without clouds, under a closed cover or by
    // moonlight the land is evenly lit.
    const std::pair<const char*, GradientSky> even[] = {
        {"clear", {}},
        {"closed", {.clouds = 3.7f}},
        {"at night", {.clouds = 1, .moonlit = {0.13f, 0.2f, 0.43f}}},
    };
    for (const auto& [what, sky] : even) {
        around.sky = sky;
        EXPECT_GT(darkest(), 0.98f) << what;
    }
    resources.unmount("tests/resources");
}

TEST_F(LightTest, FogThickensInEveryWay) {
    const auto black = make_material(standard_material{.color = {0, 0, 0}, .lit = false});
    add_ground().material = black;
    struct Case {
        std::string_view what;
        Fog fog;
        float seen;  // over black, 10 m away
    };
    const Color white = {};
    // The first three are half thick at the ground and so must look the same: (10 - 5) / (15 - 5)
    // = 0.5, 1 - e^(-0.0693 * 10) = 0.5, and 1 - e^(-0.693 * 1) = 0.5 for ground 1 below the fog's
    // height. begin = 90 keeps fog by distance out of the height cases.
    const Case cases[] = {
        {"from near to far", {.on = true, .color = white, .begin = 5, .end = 15}, 0.537f},
        {"by density", {.on = true, .color = white, .density = 0.0693f}, 0.537f},
        {"on the ground", {.on = true, .color = white, .begin = 90, .height = 1, .height_density = 0.693f}, 0.537f},
        {"below the ground", {.on = true, .color = white, .begin = 90, .height = -1, .height_density = 1}, 0},
        {"off", {.color = white, .begin = 0, .end = 1}, 0},
    };
    for (const Case& one : cases) {
        around.fog = one.fog;
        EXPECT_NEAR(middle(), one.seen, 0.02f) << one.what;
    }
    around.fog = {.on = true, .color = white, .begin = 0, .end = 1};
    around.background = {0.5f, 0.5f, 0.5f};
    black->alpha = Alpha::added;  // what brightens nothing is seen in no fog
    EXPECT_NEAR(middle(), 0.5f, 0.01f);
    black->alpha = Alpha::opaque;
    around.sky = GradientSky{.horizon = {0, 0, 1}};
    // With full aerial perspective the fog takes the sky's blue in place of its own red.
    around.fog = {.on = true, .color = {1, 0, 0}, .begin = 0, .end = 1, .aerial_perspective = 1};
    EXPECT_GT(color_at(MIDDLE).b, 0.98f);
    EXPECT_EQ(color_at(MIDDLE).r, 0);
}

TEST_F(LightTest, PictureIsFinishedAsWanted) {
    const auto look = make_material(standard_material{.color = {0.5f, 0.25f, 0.25f}, .lit = false});
    add_ground().material = look;
    Image strip(16, 4);  // swaps red and blue
    // Four 4 x 4 tiles lie side by side: the tile stands for blue, x within it for red, y for
    // green. The point x = 13, y = 2 is tile 3, column 1, so red 1/3 and blue 1 become red 1 and
    // blue 1/3.
    for (int x = 0; x < 16; ++x)
        for (int y = 0; y < 4; ++y) strip.set_color(x, y, {float(x / 4) / 3, float(y) / 3, float(x % 4) / 3});
    struct Case {
        std::string_view what;
        Finish finish;
        Color seen;
    };
    // Exposure doubles light: 0.5 is 0.214, twice that is 0.428, and back in sRGB 0.686. The next
    // three work on stored values: 0.5 * 1.5 = 0.75, then (0.25 - 0.5) * 2 + 0.5 = 0, and grey is
    // 0.3 * 0.5 + 0.7 * 0.25 = 0.325.
    const Case cases[] = {
        {"exposure", {.exposure = 2}, {0.686f, 0.355f, 0.355f}},
        {"brightness", {.brightness = 1.5f}, {0.75f, 0.375f, 0.375f}},
        {"contrast", {.contrast = 2}, {0.5f, 0, 0}},
        {"saturation", {.saturation = 0}, {0.325f, 0.325f, 0.325f}},
        {"table", {.color_table = make_color_table(strip)}, {0.25f, 0.25f, 0.5f}},
    };
    for (const Case& one : cases) {
        around.finish = one.finish;
        const Color seen = color_at(MIDDLE);
        EXPECT_NEAR(seen.r, one.seen.r, 0.01f) << one.what;
        EXPECT_NEAR(seen.g, one.seen.g, 0.01f) << one.what;
        EXPECT_NEAR(seen.b, one.seen.b, 0.01f) << one.what;
    }
    // A strip has to be made of square tiles, as many as they are high; 15 by 4 is not, and gives
    // no table.
    EXPECT_FALSE(make_color_table(Image(15, 4)));

    // Light far above white keeps its differences on film, up to the white point.
    around.finish = {.tones = Finish::Tones::filmic, .white = 6};
    look->color = {0, 0, 0};
    look->emission = {1, 1, 1};
    float before = 0;
    for (const float light : {0.5f, 1.0f, 3.0f, 6.0f}) {
        look->emission_energy = light;
        EXPECT_GT(middle(), before + 0.03f) << light;
        before = middle();
    }
    EXPECT_GT(before, 0.99f);
}

TEST_F(LightTest, BrightThingsGlow) {
    add_ball({0, 0, 0}).material = make_material(standard_material{.lit = false, .emission = {1, 1, 1}});
    // Just outside the ball's outline, so light here can come from the glow alone.
    const Vec2 beside = {0.65f, 0.5f};
    EXPECT_EQ(color_at(beside).g, 0);
    around.finish.glow = {.on = true};
    EXPECT_GT(color_at(beside).g, 0.05f);
    view.settings.glow = false;  // this machine can't afford it
    EXPECT_EQ(color_at(beside).g, 0);
    view.settings.glow = true;
    // The ball's light is 1, below the threshold, so nothing of it spills over.
    around.finish.glow.threshold = 3;
    EXPECT_EQ(color_at(beside).g, 0);
}

TEST_F(LightTest, PlainLookIsForMachinesWithoutACard) {
    EXPECT_TRUE(drawn_by_processor("llvmpipe (LLVM 15.0.6, 256 bits), OpenGL ES 3.2 Mesa 22.3.6"));
    EXPECT_FALSE(drawn_by_processor("Adreno (TM) 650, OpenGL ES 3.2"));
    suit_main_view("llvmpipe (LLVM 15.0.6, 256 bits), OpenGL ES 3.2 Mesa 22.3.6");
    EXPECT_EQ(main_view.pixels(), Vec2(640, 360));
    main_view = {};
    add_ground();
    around.ambient = {1, 1, 1};
    view.settings.plain = true;
    EXPECT_GT(corner(), 0.98f);
}

TEST_F(LightTest, VillageAtDusk) {
    view.settings.size = {320, 180};
    view.settings.samples = 4;
    view.settings.coarse = 0;  // or figures would change as soon as they have fewer triangles
    // The fixture's surroundings go first, and its eye gives way to the one build_village returns.
    around.free();
    build_village(view, Daytime::dusk).eye.make_active();
    expect_picture("village_at_dusk", view.capture());
}

}  // namespace
