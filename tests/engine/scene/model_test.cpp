// Models: what a file becomes, and what happens to a damaged one.
#include "engine/scene/model.h"

#include "engine/data/image_files.h"
#include "engine/data/text_forms.h"
#include "tests/kit/content_test.h"
#include "tests/kit/figure_file.h"
#include "tests/kit/game_test.h"

namespace {

using ModelTest = GameTest;

// The name says glb though the texts are JSON, so the reader has to go by the content. The
// damaged-file test looks for this same name in the log.
std::shared_ptr<const Model> read(std::string_view text) { return read_model(as_bytes(text), "shed.glb"); }

// What is heavy and unchanging (mesh, clips) is the same object in both instances, while each body
// mesh must point at the skeleton of its own instance.
TEST_F(ModelTest, InstancesShareWhatTheyAreMadeOf) {
    const auto model = read_model(figure_file(), "Models/figure.glb");
    ASSERT_TRUE(model);
    Node3D& one = root.add(model->instance());
    Node3D& two = root.add(model->instance());
    // The root takes its name from the file, without folder and ending.
    EXPECT_EQ(one.name, "figure");
    auto& mesh = *one.descendant<MeshNode>("body");
    EXPECT_EQ(mesh.mesh, two.descendant<MeshNode>("body")->mesh);
    EXPECT_EQ(mesh.skeleton, one.descendant<Skeleton>());
    EXPECT_EQ(mesh.active_material(0)->path, "Models/figure.glb::material/0");
    // A path stands for the thing in the file. A copy may be changed on its own, so it must not
    // carry that path.
    EXPECT_EQ(mesh.active_material(0)->copy()->path, "");
    EXPECT_EQ(one.descendant<AnimationPlayer>()->clips, two.descendant<AnimationPlayer>()->clips);
    EXPECT_EQ(one.descendant<Skeleton>()->bone_count(), 60);
    EXPECT_DOUBLE_EQ(model->clips->find("walk")->length, 1);

    const Box box = box_of_meshes(one);
    EXPECT_NEAR(box.size().y, 1.8, 0.05);
    EXPECT_NEAR(box.low.y, 0, 0.05);
}

// The space at the end of "Bip01 Head " stays, the second "leaf" gets a number, and a node without
// a name becomes "Node". The children keep the order in which the file lists them.
TEST_F(ModelTest, NamesAreKeptAndMadeUnique) {
    const auto model = read(R"({"nodes": [
        {"name": "Bip01 Head ", "children": [1, 2, 3]}, {"name": "leaf"}, {"name": "leaf"}, {}
    ]})");
    ASSERT_TRUE(model);
    const auto whole = model->instance();
    std::vector<std::string> names;
    for (const Node3D* node : whole->descendants<Node3D>()) names.push_back(node->name);
    EXPECT_EQ(names, (std::vector<std::string>{"Bip01 Head ", "leaf", "leaf_2", "Node"}));
}

// A hat hangs on the head, which is a bone; the hips lie between two bones without being a joint themselves.
TEST_F(ModelTest, NodesBelowBonesFollowThem) {
    // The skin names only nodes 3 and 1, child before parent. Node 2 lies on the way between them
    // and has to become a bone too, or the head would lose the hips' movement; hence three bones.
    const auto model = read(R"({
        "nodes": [
            {"name": "rig", "translation": [0, 1, 0], "children": [1]},
            {"name": "root", "children": [2]},
            {"name": "hips", "translation": [0, 1, 0], "children": [3]},
            {"name": "head", "translation": [0, 1, 0], "children": [4]},
            {"name": "hat", "translation": [0, 1, 0]}
        ],
        "skins": [{"joints": [3, 1]}]
    })");
    ASSERT_TRUE(model);
    Node3D& figure = root.add(model->instance());
    auto& bones = *figure.descendant<Skeleton>();
    EXPECT_EQ(bones.bone_count(), 3);
    EXPECT_EQ(bones.parent(), figure.descendant("rig"));
    const Node3D& hat = *figure.descendant<Node3D>("hat");
    // The heights add up along the chain: rig 1, root 0, hips 1, head 1, hat 1, which makes 4.
    EXPECT_EQ(hat.world_position(), Vec3(0, 4, 0));
    // The pose replaces the hips' own (0, 1, 0), so y stays at 4 and only x moves, by 5.
    bones.set_pose(bones.bone("hips"), {.position = {5, 1, 0}});
    EXPECT_EQ(hat.world_position(), Vec3(5, 4, 0));
}

// A template for any number of them: built once, changed, and then copied.
TEST_F(ModelTest, CopiesStandOnTheirOwnBones) {
    // The model itself is dropped at the end of this line, so the instance has to keep alive
    // whatever it shares with it.
    const auto whole = read_model(figure_file(), "figure.glb")->instance();
    auto& body = *whole->descendant<MeshNode>("body");
    const auto gold = make_material(standard_material{});
    body.set_surface_material(0, gold);
    body.layers = 2;
    whole->add(node3d{.name = "hat", .position = {0, 2, 0}}).notes.set(std::string("red"));
    Node3D& one = root.add(whole->copy());
    Node3D& two = root.add(whole->copy());

    const auto& mesh = *one.descendant<MeshNode>("body");
    EXPECT_EQ(mesh.mesh, body.mesh);
    EXPECT_EQ(mesh.active_material(0), gold);
    EXPECT_EQ(mesh.layers, 2);
    // The copied mesh node must be pointed at the copied skeleton; if it kept the template's,
    // every copy would move with the template's bones.
    EXPECT_EQ(mesh.skeleton, one.descendant<Skeleton>());
    EXPECT_EQ(*one.descendant("hat")->notes.get<std::string>(), "red");
    EXPECT_EQ(one.descendant<Node3D>("hat")->position.y, 2);
    // Only the first copy plays. The second must still stand as the template does, which shows
    // that no pose is shared.
    one.descendant<AnimationPlayer>()->play("walk");
    pass(0.25);
    const auto poses = [](const Node3D& figure) { return figure.descendant<Skeleton>()->bone_transforms(); };
    EXPECT_NE(poses(one), poses(two));
    EXPECT_EQ(poses(two), poses(*whole));
}

// Needs ContentTest for put(), which supplies the picture that the model refers to by its uri.
class PicturesBesideModelTest : public ContentTest {};

// Three sources of a picture: a file named relative to the model's folder, a file that does not
// exist, and data inside the model. The missing one costs only its texture and a line in the log;
// the model is still read.
TEST_F(PicturesBesideModelTest, AreFound) {
    Image red(1, 1);
    red.set_color(0, 0, {1, 0, 0});
    const Bytes png = encode_png(red);
    put("Models/tex/red.png", as_text(png));
    // The text is a pattern for fill_text, so any further percent sign in it would have to be
    // doubled.
    const std::string text = R"({
        "images": [{"uri": "../Models/tex/red.png"}, {"uri": "no.png"}, {"uri": "data:image/png;base64,%s"}],
        "textures": [{"source": 0}, {"source": 1}, {"source": 2}],
        "materials": [
            {"pbrMetallicRoughness": {"baseColorTexture": {"index": 0}}},
            {"pbrMetallicRoughness": {"baseColorTexture": {"index": 1}}},
            {"pbrMetallicRoughness": {"baseColorTexture": {"index": 2}}}
        ]
    })";
    const std::string file = fill_text(text, to_base64(png));
    const auto model = read_model(as_bytes(file), "Models/shed.gltf");
    ASSERT_TRUE(model);
    const auto texture = [&](int material) {
        return static_cast<const StandardMaterial&>(*model->materials[material]).texture;
    };
    // "../Models/tex/red.png" seen from "Models/" is resolved to the plain path, so the same
    // picture has one name however it is reached.
    EXPECT_EQ(texture(0)->path, "Models/tex/red.png");
    EXPECT_FALSE(texture(1));
    EXPECT_TRUE(logged("Models/no.png"));
    // Data inside the model has no file of its own, so its path is made of the model's path and
    // the image's index.
    EXPECT_EQ(texture(2)->path, "Models/shed.gltf::image/2");
}

TEST_F(ModelTest, DamagedFilesGiveALineInTheLog) {
    // After the texts that are no model at all come references to missing things: a child, a
    // joint, an accessor, a sampler. Two nodes that are each other's child would make an endless
    // walk. The accessor claims 4000000000 points of 12 bytes each from a buffer of 12 bytes, so
    // its size must be checked without overflow in 32 bits.
    const std::string_view broken[] = {
        "",
        "glTF",
        "[]",
        R"({"nodes": [{"children": [7]}]})",
        R"({"nodes": [{"children": [1]}, {"children": [0]}]})",
        R"({"nodes": [{}], "skins": [{"joints": [3]}]})",
        R"({"meshes": [{"primitives": [{"attributes": {"POSITION": 0}}]}]})",
        R"({"meshes": [{"primitives": [{"attributes": {"POSITION": 0}}]}],
            "accessors": [{"bufferView": 0, "componentType": 5126, "type": "VEC3", "count": 4000000000}],
            "bufferViews": [{"buffer": 0, "byteLength": 12}],
            "buffers": [{"byteLength": 12, "uri": "data:;base64,AAAAAAAAAAAAAAAA"}]})",
        R"({"nodes": [{}], "animations": [{"channels": [{"sampler": 0, "target": {"node": 0, "path": "scale"}}]}]})",
    };
    for (const std::string_view text : broken) {
        // Without this, the line left by the previous text would satisfy the check below.
        log.clear();
        EXPECT_FALSE(read(text)) << text;
        EXPECT_TRUE(logged("ERROR: can't read the model shed.glb: ")) << text;
    }
    const Bytes whole = figure_file({.sides = 3});
    // Starts with no bytes at all and stops short of the whole file. The odd step makes the cuts
    // fall off four-byte boundaries as well.
    for (size_t size = 0; size < whole.size(); size += 997) EXPECT_FALSE(read_model({whole.data(), size}, "cut.glb"));
}

}  // namespace
