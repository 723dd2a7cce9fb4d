// Things that come in numbers: instances, particles, labels and sprites.
#include "engine/files/resources.h"
#include "engine/render/draw_list.h"
#include "engine/scene/animation.h"
#include "engine/scene/instanced_mesh.h"
#include "engine/scene/label3d.h"
#include "engine/scene/particle_emitter.h"
#include "engine/scene/scenery.h"
#include "engine/scene/sprite3d.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/scene_test.h"

namespace {

// Tests what is drawn or moved in large numbers, and checks both the look and the cost: points of
// the picture such as LEFT and RIGHT, and the objects and draw calls a capture counts. The counts
// are set back before a capture, so that they speak for that one alone. Particle tests let time
// pass in known steps and compare numbers and places with sums done by hand.
constexpr Color RED = {1, 0, 0}, GREEN = {0, 1, 0};
constexpr Vec2 LEFT = {0.25f, 0.5f}, RIGHT = {0.75f, 0.5f};

// Mat4(size) puts size on the whole diagonal, w included; replacing the last column sets w back to
// 1 and the place to x.
Mat4 at(float x, float size = 1) {
    Mat4 place(size);
    place[3] = {x, 0, 0, 1};
    return place;
}

class ManyThingsTest : public SceneTest {
protected:
    // The cases below count on this shape and angle: 1.8 to the side at z = 0 shows at LEFT or
    // RIGHT.
    ManyThingsTest() {
        view.settings.size = {320, 180};
        eye.field_of_view = 45;
    }

    std::shared_ptr<const Mesh> square = make_mesh({quad_surface({1, 1})});
    std::shared_ptr<StandardMaterial> plain = make_material(standard_material{.lit = false});
};

TEST_F(ManyThingsTest, SceneryLooksAsItWouldAnywhereElse) {
    Scenery& area = view.add(scenery{});
    const auto shown = [&] {
        frame();
        scene_figures = {};
        view.capture();
        return scene_figures.objects;
    };
    // The house counts as two objects and the mill as one, once it is in the picture. Later one
    // part of the house is freed, the house leaves the area, and the area goes with the mill, so
    // one object remains.
    Node3D& house = area.add(node3d{}(mesh_node{.mesh = square}(), mesh_node{.mesh = square}()));
    Node3D& mill = area.add(node3d{.position = {99, 0, 0}}(mesh_node{.mesh = square}()));
    mill.add<AnimationPlayer>();
    EXPECT_EQ(shown(), 2);
    mill.position = {};
    EXPECT_EQ(shown(), 3);
    house.visible = false;
    EXPECT_EQ(shown(), 1);
    house.visible = true;
    house.child<MeshNode>()->free();
    EXPECT_EQ(shown(), 2);
    house.move_to(view);
    house.position = {0, 0, -9};
    EXPECT_EQ(shown(), 2);
    area.free();
    EXPECT_EQ(shown(), 1);
}

TEST_F(ManyThingsTest, InstancesHaveTheirOwnPlaceColorAndLayer) {
    resources.mount("tests/resources");
    std::vector<Image> layers(2, Image(2, 2));
    for (int pixel = 0; pixel < 4; ++pixel) {
        layers[0].set_color(pixel % 2, pixel / 2, RED);
        layers[1].set_color(pixel % 2, pixel / 2, {1, 1, 1});
    }
    const auto pictures = std::make_shared<MaterialTexture>(layers);
    EXPECT_EQ(pictures->height, 2);
    const auto look = make_material(shader_material{.shader = "layers", .parameters = {{"pictures", pictures}}});
    InstancedMesh& tiles = view.add(instanced_mesh{.position = {0, 0, 1}, .mesh = square, .material = look});
    // custom.x chooses the picture: the left tile keeps the red layer 0, the right one takes the
    // white layer 1 and is made green by its own color.
    tiles.instances = {{.place = at(-1.2f)}, {.place = at(1.2f), .color = {0, 1, 0, 1}, .custom = {1, 0, 0, 0}}};
    scene_figures = {};
    EXPECT_EQ(color_at(LEFT), RED);
    EXPECT_EQ(scene_figures.draw_calls, 1);
    EXPECT_EQ(color_at(RIGHT), GREEN);

    // The setting has no effect until the mesh is marked as undergrowth; then half of its two
    // instances stay, and the first is kept.
    view.settings.undergrowth = 0.5f;
    EXPECT_EQ(color_at(RIGHT), GREEN);
    tiles.undergrowth = true;
    EXPECT_EQ(color_at(LEFT), RED);
    EXPECT_EQ(color_at(RIGHT), (Color{0, 0, 0}));
    view.settings.undergrowth = 1;

    look->when_simple = {"WITHOUT_PICTURE"};
    EXPECT_EQ(color_at(LEFT), RED);
    view.settings.simple = true;
    EXPECT_EQ(color_at(LEFT), (Color{1, 1, 1}));
    view.settings.simple = false;

    // What other doesn't set itself is taken from look; its own pictures, with the layers swapped,
    // then go before those.
    const auto other = make_material(shader_material{.shader = "layers", .others_from = look});
    tiles.material = other;
    EXPECT_EQ(color_at(LEFT), RED);
    other->parameters["pictures"] = std::make_shared<MaterialTexture>(std::vector{layers[1], layers[0]});
    EXPECT_EQ(color_at(LEFT), (Color{1, 1, 1}));
    tiles.material = look;

    tiles.instances.resize(1);
    tiles.instances[0].place = at(1.2f);
    EXPECT_EQ(color_at(LEFT), (Color{0, 0, 0}));
    EXPECT_EQ(color_at(RIGHT), RED);
    resources.unmount("tests/resources");

    // Layers of one texture must be of equal size; 3 x 2 beside 2 x 2 is refused.
    layers[1] = Image(3, 2);
    EXPECT_THROW(MaterialTexture{layers}, std::invalid_argument);
}

TEST_F(ManyThingsTest, AnEmitterKeepsAsManyAliveAsItIsToldTo) {
    // Particles are born at particles / lifetime = 20 a second, so after one second 20 are alive,
    // and after two the number holds at 40.
    ParticleEmitter& smoke = view.add(particle_emitter{.particles = 40, .lifetime = 2});
    pass(1);
    EXPECT_NEAR(smoke.alive(), 20, 1);
    pass(3);
    EXPECT_NEAR(smoke.alive(), 40, 1);
    smoke.particles = 10;
    pass(4);
    EXPECT_NEAR(smoke.alive(), 10, 1);
    smoke.emitting = false;
    pass(1);
    EXPECT_NEAR(smoke.alive(), 5, 1);
    pass(1.25);
    EXPECT_EQ(smoke.alive(), 0);

    smoke.emitting = smoke.at_once = true;
    frame();
    EXPECT_EQ(smoke.alive(), 10);
}

// A single large particle, in the middle of the picture if nothing moves it.
TEST_F(ManyThingsTest, ParticlesGoWhereTheyAreSent) {
    // In one second a moving particle goes 1.8: 1.8 * 1 by speed, 3.6 / 2 by gravity, and 3.6 -
    // 3.6 / 2 when damping brings it to rest just then.
    constexpr double SECONDS = 1;
    struct {
        const char* what;
        particle_emitter options;
        Vec2 seen_at;
    } const cases[] = {
        {"rests", {}, MIDDLE},
        {"flies", {.direction = {1, 0, 0}, .speed = {1.8f, 1.8f}}, RIGHT},
        {"falls aside", {.gravity = {-3.6f, 0, 0}}, LEFT},
        {"is slowed down", {.direction = {1, 0, 0}, .speed = {3.6f, 3.6f}, .damping = {3.6f, 3.6f}}, RIGHT},
        {"stays behind", {.position = {1.8f, 0, 0}}, RIGHT},
        {"comes along", {.position = {1.8f, 0, 0}, .in_world = false}, LEFT},
    };
    for (const auto& [what, options, seen_at] : cases) {
        ParticleEmitter& one = view.add(particle_emitter(options)());
        one.mesh = square;
        one.material = plain;
        one.at_once = true;
        one.particles = 1;
        one.lifetime = 10;
        frame(0.04);
        // The particle is born by now. Moving the emitter to the other side leaves it where it
        // was, unless it lives in the emitter's own space.
        one.position = one.position * -1.0f;
        frame(SECONDS);
        for (const Vec2& place : {LEFT, MIDDLE, RIGHT})
            EXPECT_EQ(color_at(place).r, place == seen_at ? 1 : 0) << what << " " << place.x;
        one.free();
    }
}

TEST_F(ManyThingsTest, SignsLookAsTold) {
    around.background = {0.35f, 0.45f, 0.4f};
    eye.rotation = turn_y(0.2f);  // they face it all the same
    const TextLook gold = {.color = {1, 0.84f, 0.3f}, .outline = 8, .outline_color = {0, 0, 0, 0.8f}};
    const auto put = [&](Vec3 place, const std::string& text) -> Label3D& {
        return view.add(label3d{.position = place, .text = text, .font = {.size = 60}, .look = gold});
    };
    // Pixels of 0.01 units shrink with distance, so Far looks smaller than Near; the two signs
    // with fixed_size must look equal at both depths.
    put({-3.4f, 1.4f, 0}, "Near").sign.pixel_size = 0.01f;
    put({-3.4f, 1.4f, -5}, "Far").sign.pixel_size = 0.01f;
    for (const float depth : {0.0f, -5.0f}) {
        Label3D& same = put({-3.4f, 0.4f, depth}, "Same");
        same.sign = {.pixel_size = 0.002f, .fixed_size = true};
    }
    Sprite3D& bar = view.add(sprite3d{.position = {-3.4f, 1, 0}, .color = {0.1f, 0.85f, 0.1f}, .size = {100, 8}});
    bar.sign = {.pixel_size = 0.01f, .offset = {20, 0}};

    Label3D& bubble = put({-2.6f, -1.3f, 0}, "Two lines,\ncentred");
    bubble.stands = label3d::Stands::above;
    view.add(sprite3d{.position = bubble.position, .color = {0.8f, 0.2f, 0.1f}, .size = {300, 4}});

    const auto wall = make_material(standard_material{.color = {0.3f, 0.3f, 0.5f}, .lit = false});
    view.add(mesh_node{.position = {0.8f, 0, 1}, .scale = Vec3(2), .mesh = square, .material = wall});
    put({1, 0.4f, 0}, "Hidden by the wall");
    put({1, -0.2f, 0}, "Shines through").sign.reads_depth = false;
    expect_picture("signs", view.capture());
}

TEST_F(ManyThingsTest, HundredsOfNamesAreDrawnAtOnce) {
    for (int i = 0; i < 300; ++i)
        view.add(label3d{.position = {i % 20 * 0.1f, i / 20 * 0.1f, -i * 0.1f}, .text = "Ada " + std::to_string(i)});
    scene_figures = {};
    view.capture();
    EXPECT_LE(scene_figures.draw_calls, 2);  // their letters may lie on two sheets
    // Each letter counts as an object. The shortest names, like Ada 0, have four, and longer ones
    // bring the sum above 1200.
    EXPECT_GT(scene_figures.objects, 300 * 4);
}

TEST_F(ManyThingsTest, FarThingsFade) {
    // It fades over the last 2 before the end: whole at 4, half at 5, gone at 6.
    view.add(mesh_node{.visible_range = {.end = 6, .fade = 2}, .mesh = square, .material = plain});
    const auto light_from = [this](float distance) {
        eye.position.z = distance;
        return color_at(MIDDLE).r;
    };
    EXPECT_EQ(light_from(4), 1);
    EXPECT_NEAR(light_from(5), 0.735f, 0.01f);  // half the light
    EXPECT_EQ(light_from(6), 0);
}

TEST_F(ManyThingsTest, LeavesBeforeTheEyeGiveWay) {
    plain->near_fade = {.begin = 2, .end = 4};
    view.add(mesh_node{.scale = Vec3(20), .mesh = square, .material = plain});
    const auto part_seen_from = [this](float distance) {
        eye.position.z = distance;
        const Image picture = view.capture();
        int seen = 0;
        // A block of 40 x 40 pixels around the middle of the picture. Counting pixels that show
        // anything gives a half only if fading leaves out whole pixels rather than dimming them.
        for (int x = 0; x < 40; ++x)
            for (int y = 0; y < 40; ++y) seen += picture.color(140 + x, 70 + y).r > 0;
        return seen / 1600.0f;
    };
    EXPECT_EQ(part_seen_from(1.9f), 0);
    EXPECT_NEAR(part_seen_from(3), 0.5f, 0.05f);
    EXPECT_EQ(part_seen_from(4.1f), 1);
}

// Where the world is drawn smaller than it is shown, what lies over everything stays sharp.
TEST_F(PictureTest, SignsOnTopAreAsSharpAsTheScreen) {
    // main_view is global, so its former settings are kept and put back at the end.
    const ViewSettings usual = std::exchange(main_view, {.resolution = 0.25f});
    root.add(camera{.position = {0, 0, 5}});
    root.add(environment{.background = {0, 0, 0}});
    Sprite3D& bar = root.add(sprite3d{.size = {100, 100}, .sign = {.pixel_size = 0.01f, .reads_depth = false}});
    // A sharp bar has at most one mixed pixel at either end of its row, hence two. Drawn with the
    // world at a quarter of the size, its edges are stretched over more.
    const auto soft_points = [&] {
        const Image picture = draw();
        int soft = 0;
        for (int x = 0; x < picture.width; ++x) {
            const float light = picture.color(x, picture.height / 2).r;
            soft += light > 0.02f && light < 0.98f;
        }
        return soft;
    };
    EXPECT_LE(soft_points(), 2);
    bar.sign.reads_depth = true;
    EXPECT_GT(soft_points(), 4);
    main_view = usual;
}

}  // namespace
