// What a world looks like: colours, light, fog, and what is seen at all.
#include <epoxy/gl.h>

#include "engine/render/draw_list.h"
#include "engine/scene/label3d.h"
#include "engine/scene/model.h"
#include "engine/scene/occluder.h"
#include "tests/kit/figure_file.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/scene_test.h"

namespace {

// Captures small scenes and compares what comes out: single points against a colour, counts of
// drawn objects, or whole pictures by name. The tests share the view, eye and surroundings of the
// fixture. They change a little and capture again, so what a later step expects rests on what
// earlier steps left set. Colours may differ by two and a half steps of an 8-bit channel unless a
// test allows more.
void expect_close(Color a, Color b, float tolerance = 2.5f / 255) {
    EXPECT_NEAR(a.r, b.r, tolerance);
    EXPECT_NEAR(a.g, b.g, tolerance);
    EXPECT_NEAR(a.b, b.b, tolerance);
    EXPECT_NEAR(a.a, b.a, tolerance);
}

class DrawingTest : public SceneTest {
protected:
    MeshNode& add_ball(standard_material look, Vec3 position = {}) {
        return view.add(mesh_node{.position = position, .mesh = ball, .material = make_material(std::move(look))});
    }
    Color middle() { return color_at(MIDDLE); }

    std::shared_ptr<const Mesh> ball = make_mesh({sphere_surface(1)});
    const Color brown = {0.5f, 0.3f, 0.2f};
};

TEST_F(DrawingTest, ColorsComeOutAsTheyWereGiven) {
    MeshNode& thing = add_ball({.color = brown, .lit = false});
    expect_close(middle(), brown);
    expect_close(color_at(CORNER), {0, 0, 0});

    thing.material = make_material(standard_material{.color = brown});  // in white light from everywhere
    expect_close(middle(), brown);
    Image painted(1, 1);
    painted.set_color(0, 0, brown);
    thing.material = make_material(standard_material{.texture = std::make_shared<MaterialTexture>(painted)});
    expect_close(middle(), brown);
    around.ambient = {0, 0, 0};
    expect_close(middle(), {0, 0, 0});
    view.add(directional_light{.color = {0.5f, 0.6f, 0.7f}});  // shines where the camera looks
    thing.material = make_material(standard_material{});
    expect_close(middle(), {0.5f, 0.6f, 0.7f}, 0.03f);

    around.fog = {.on = true, .color = brown, .begin = 0, .end = 1};
    expect_close(middle(), brown);
}

TEST_F(DrawingTest, TransparentThingsLieOverWhatIsBehind) {
    add_ball({.color = {1, 1, 1}, .lit = false}, {0, 0, -3});
    MeshNode& pane = add_ball({.color = {0, 0, 0, 0.5f}, .lit = false}, {0, 0, 1});
    pane.material->alpha = Alpha::blended;
    // Half of white light, written in sRGB: 1.055 * 0.5^(1/2.4) - 0.055 = 0.735. Mixing the stored
    // values instead would give 0.5.
    const float half_light = 0.735f;
    expect_close(middle(), {half_light, half_light, half_light}, 0.01f);
    pane.material->alpha = Alpha::cut_out;  // less than half is nothing
    static_cast<StandardMaterial&>(*pane.material).color.a = 0.4f;
    expect_close(middle(), {1, 1, 1});
    pane.material = make_material(standard_material{.color = {0, 0, 0}, .lit = false});
    // The node can be faded without touching its material, whose own colour is opaque; the outcome
    // matches the blended one above.
    pane.transparency = 0.5f;
    expect_close(middle(), {half_light, half_light, half_light}, 0.01f);
}

TEST_F(DrawingTest, ShortWordsStandInTheMiddleOfTheirRoom) {
    // The sign is a full block, far narrower than the room of 600. Were it set at the left edge,
    // the middle of the picture would stay black.
    view.add(label3d{.text = "\u2588", .font = {.size = 100}, .room = {.width = 600, .align = Align::centre}});
    expect_close(middle(), {1, 1, 1});
}

TEST_F(DrawingTest, ShadersGetTheirParametersAndTheGlobalOnes) {
    const auto look = make_material(shader_material{.shader = "scene_standard"});
    look->parameters = {{"color", Vec4(1, 0, 0, 1)}, {"solid", 1.0f}, {"tex", std::shared_ptr<MaterialTexture>()}};
    MeshNode& thing = add_ball({});
    thing.material = nullptr;
    thing.set_surface_material(0, look);
    shader_globals["emission"] = Vec3(0, 0, 1);
    expect_close(middle(), {1, 0, 1});
    look->parameters = {{"solid", 1.0f}};
    expect_close(middle(), {0, 0, 1});  // nothing is left of what it had before
    // Globals outlive the test, so they are emptied here or later shaders would get them too.
    shader_globals.clear();

    thing.material = make_material(shader_material{.shader = "no_such_shader"});
    log.clear();
    expect_close(middle(), {0, 0, 0});
    thing.material->alpha = Alpha::cut_out;  // takes another variant of it
    middle();
    // Several captures and two variants of a missing shader leave one message, not one per
    // picture.
    EXPECT_EQ(log.size(), 1u);
}

TEST_F(DrawingTest, ShowsOnlyWhatIsToBeSeen) {
    MeshNode& thing = add_ball({.color = brown, .lit = false});
    const auto shown = [this] { return middle().r > 0.1f; };
    EXPECT_TRUE(shown());
    thing.layers = 2;
    // Layers are bits: 5 is 101 and the thing's 2 is 010, so they have none in common.
    eye.layers = 5;
    EXPECT_FALSE(shown());
    eye.layers = 2;
    EXPECT_TRUE(shown());
    thing.visible_range = {.end = 4};
    EXPECT_FALSE(shown());
    thing.visible_range = {};
    thing.scale = {-1, 1, 1};  // mirrored: still seen from outside
    EXPECT_TRUE(shown());
    thing.visible = false;
    EXPECT_FALSE(shown());
    thing.visible = true;
    thing.move_to(root);  // into the world of the window
    EXPECT_FALSE(shown());
}

TEST_F(DrawingTest, DevelopersSeeHowAPictureIsMade) {
    add_ball({.color = {1, 0, 0}, .lit = false});
    add_ball({.color = {1, 0, 0}, .lit = false}, {0, 0, -3});
    around.background = {0, 1, 0};
    view.settings.shown = Shown::normals;
    // A normal of (0, 0, 1), towards the eye, is shown as n * 0.5 + 0.5, which is (0.5, 0.5, 1).
    expect_close(middle(), {0.5f, 0.5f, 1});
    expect_close(color_at(CORNER), {0, 0, 0});
    view.settings.shown = Shown::brightness;
    expect_close(middle(), {0.3f, 0.3f, 0.3f});
    view.settings.shown = Shown::layers;
    // Two balls lie behind one another, each with a near and a far side: four layers in the
    // middle.
    const float twice_two_sides = middle().r;
    EXPECT_GT(twice_two_sides, 0.3f);
    view.settings.shown = Shown::edges;
    const Image lines = view.capture();
    int white = 0;
    for (int x = 0; x < lines.width; ++x) white += lines.color(x, 118).r > 0.5f;
    EXPECT_GT(white, 5);
    EXPECT_LT(white, 100);
}

TEST_F(DrawingTest, TransparentViewKeepsItsEdges) {
    view.settings.transparent = true;
    view.settings.samples = 4;
    add_ball({.color = {1, 1, 1}, .lit = false});
    expect_close(middle(), {1, 1, 1});
    expect_close(color_at(CORNER), {0, 0, 0, 0});
    const Image image = view.capture();
    int smooth = 0;
    for (int x = 0; x < image.width; ++x) {
        const Color color = image.color(x, 100);
        if (color.a == 0 || color.a == 1) continue;
        ++smooth;
        // The colour is already multiplied by alpha: white that covers half a pixel reads {0.5,
        // 0.5, 0.5, 0.5}.
        expect_close(color, {color.a, color.a, color.a, color.a}, 0.03f);  // half covered, not half dark
    }
    EXPECT_GT(smooth, 0);
}

TEST_F(DrawingTest, FiguresWalkOverAFoggyHill) {
    const auto model = read_model(figure_file(), "figure.glb");
    ASSERT_TRUE(model);
    const Color haze = {0.75f, 0.8f, 0.85f};
    around.background = haze;
    around.ambient = {0.4f, 0.45f, 0.5f};
    around.fog = {.on = true, .color = haze, .begin = 4, .end = 40};
    view.settings.samples = 4;
    eye.position = {1.5f, 2, -4};
    eye.look_at({0, 0.8f, 0});
    view.add(directional_light{.color = {1, 0.9f, 0.7f}}).look_at({-1, -2, 1.5f});
    const auto grass = make_material(standard_material{.color = {0.35f, 0.45f, 0.2f}});
    view.add(mesh_node{.position = {0, -100, 0}, .mesh = make_mesh({sphere_surface(100, 128)}), .material = grass});
    for (int i = 0; i < 8; ++i) {
        Node3D& figure = view.add(model->instance());
        // The hill has a radius of 100, so at z = 2i it has dropped by about (2i)^2 / 200 = 0.02 *
        // i * i. The figure with i = 5 stands at z = 10 and 0.5 lower.
        figure.position = {(i % 2) * 1.5f - 0.7f, -0.02f * i * i, i * 2.0f};
        figure.descendant<AnimationPlayer>()->play("walk");
        // i / 4 is a whole number, so figure 5 starts at 1.5 - 1 = 0.5 seconds. Fixed but
        // different times give varied steps and the same picture in each run.
        figure.descendant<AnimationPlayer>()->seek(i * 0.3 - i / 4);
    }
    expect_picture("foggy_hill", view.capture());
}

TEST_F(DrawingTest, LeavesOutWhatTheCameraCantSee) {
    const auto model = read_model(figure_file(), "figure.glb");
    // Two stand in the picture; three are behind the eye, which looks along -z.
    for (int i = 0; i < 5; ++i) view.add(model->instance()).position = {0, 0, i < 2 ? 0 : 50};
    scene_figures = {};
    view.capture();
    EXPECT_EQ(scene_figures.objects, 2);
    EXPECT_EQ(scene_figures.draw_calls, 1);  // equal things at once
}

TEST_F(DrawingTest, LeavesOutWhatAHouseHides) {
    // The occluder's size is scaled by its parent: 400 x 400 x 200 becomes 4 x 4 x 2. It hides
    // things without being counted as an object itself.
    view.add(node3d{.position = {0, 0, -5}, .scale = Vec3(0.01f)}(occluder{.size = {400, 400, 200}}()));
    const auto shown = [&] {
        scene_figures = {};
        view.capture();
        return scene_figures.objects;
    };
    MeshNode& thing = add_ball({}, {0, 0, -20});
    EXPECT_EQ(shown(), 0);
    // While the subject is behind the house, the house stops hiding what lies there, or the thing
    // the eye follows would vanish.
    eye.subject = thing.position;  // seen through the house
    EXPECT_EQ(shown(), 1);
    eye.subject = Vec3(0, 0, -2);  // stands before it
    EXPECT_EQ(shown(), 0);
    thing.position = {6, 0, -20};  // half of it looks out
    EXPECT_EQ(shown(), 1);
    thing.position = {0, 0, -2};  // before the house
    EXPECT_EQ(shown(), 1);
    thing.position = {0, 0, -20};
    // An occluder around the eye must not count, or it would cover the whole picture.
    eye.position = {0, 0, -5};  // one sees out of the house
    EXPECT_EQ(shown(), 1);
}

TEST_F(DrawingTest, ThingsMayLookSimplerFromAfar) {
    MeshNode& thing = add_ball({.color = brown, .lit = false});
    const auto simple = make_material(standard_material{.color = {0, 1, 0}, .lit = false});
    // The simple mesh brings its own material in its surface, so green tells which of the two is
    // drawn. It takes over at distance 8.
    thing.from_afar = {make_mesh({{.positions = {{-1, -1, 0}, {1, -1, 0}, {0, 2, 0}}, .material = simple}}), 8};
    expect_close(middle(), brown);
    eye.position.z = 9;
    expect_close(middle(), {0, 1, 0});
    eye.position.z = 7.5f;  // one passes into the other
    EXPECT_GT(middle().r, 0.1f);
    EXPECT_GT(middle().g, brown.g + 0.1f);
}

TEST_F(DrawingTest, CornersAreDarker) {
    view.settings.samples = 4;
    eye.position = {0, 2, 4};
    eye.look_at({0, 0, 0});
    view.add(mesh_node{.mesh = make_mesh({plane_surface({20, 20})})});
    // The box is 1 deep around z = -0.5, so its front stands at z = 0 and the eye looks straight
    // at its foot, where wall and ground meet.
    view.add(mesh_node{.position = {0, 1, -0.5f}, .mesh = make_mesh({box_surface({6, 2, 1})})});
    const Vec2 open_ground = {0.5f, 0.9f};
    // Taken before corner_samples is set; open ground far from the wall must keep this value.
    const float bright = middle().g, open = color_at(open_ground).g;
    view.settings.corner_samples = 12;
    EXPECT_LT(middle().g, bright - 0.05f);
    EXPECT_NEAR(color_at(open_ground).g, open, 0.01f);
}

TEST_F(DrawingTest, ThePictureCanBeSmoothedAndBrightened) {
    const auto white = make_material(standard_material{.lit = false});
    MeshNode& sheet = view.add(mesh_node{.mesh = make_mesh({quad_surface({2, 2})}), .material = white});
    // Slanted edges are needed: upright ones could fall between pixels and leave nothing to
    // smooth.
    sheet.rotation = turn_z(0.2f);
    const auto greys = [&] {
        const Image image = view.capture();
        int count = 0;
        for (size_t i = 0; i < image.bytes.size(); i += 4) count += image.bytes[i] > 20 && image.bytes[i] < 235;
        return count;
    };
    EXPECT_EQ(greys(), 0);
    view.settings.smooth_edges = true;
    EXPECT_GT(greys(), 100);
    white->color = {0.25f, 0.25f, 0.25f};
    view.settings.gamma = 2;
    // 0.25^(1/2) = 0.5.
    expect_close(middle(), {0.5f, 0.5f, 0.5f}, 0.01f);
}

TEST_F(DrawingTest, FreedThingsLeaveNothingBehind) {
    const Bytes file = figure_file();
    const auto on_card = [] {
        int count = 0;
        // GL answers 1 for a name in use and 0 for a free one, so the sum counts live objects with
        // names below 1000.
        for (GLuint name = 1; name < 1000; ++name)
            count += glIsTexture(name) + glIsBuffer(name) + glIsVertexArray(name) + glIsFramebuffer(name) +
                     glIsRenderbuffer(name);
        return count;
    };
    int kept = 0, nodes = 0;
    for (int round = 0; round < 50; ++round) {
        View3D& world = root.add(view3d{.settings = {.size = {64, 48}}}(
            camera{.position = {0, 1, 5}},
            directional_light{.shadow = {.on = true}},
            label3d{.text = "Ada"},
            read_model(file, "figure.glb")->instance()
        ));
        world.capture();
        world.free();
        frame();
        // The first rounds may make things that are kept for good, so the count is taken after the
        // fourth and has to be the same after 46 more.
        if (round == 3) kept = on_card(), nodes = Node::count();
    }
    EXPECT_EQ(on_card(), kept);
    EXPECT_EQ(Node::count(), nodes);
}

}  // namespace
