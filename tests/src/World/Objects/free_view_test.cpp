// What makes way for the player's view, and what stays whole.
#include "src/World/Objects/free_view.h"

#include <cmath>

#include "engine/scene/occluder.h"
#include "engine/scene/view3d.h"
#include "tests/kit/game_test.h"

namespace {

using Kind = FreeView::Kind;

// In metres, with y up: a wall 3 m high that stands on the ground has its middle at 1.5.
struct Block {
    Vec3 middle, size;
};

// He stands in the middle of the world, and the eye behind him, towards +z, looks down on him as in the game.
class FreeViewTest : public GameTest {
protected:
    // The eye is a member with an initialiser, so it is already in the tree here. The size goes
    // into the global main_view, which the destructor resets for the tests that follow.
    FreeViewTest() {
        main_view.size = {1280, 720};
        eye.look_at(*eye.subject);
        eye.make_active();
    }
    ~FreeViewTest() override { main_view = {}; }

    MeshNode& put(const std::vector<Block>& blocks, Kind kind) {
        std::vector<Surface> parts;
        for (const Block& block : blocks) {
            parts.push_back(box_surface(block.size * 100.0f));  // models count in centimetres
            for (Vec3& point : parts.back().positions) point += block.middle * 100.0f;
        }
        // The scale of 0.01 undoes the factor of 100, so the blocks stand where the tables say.
        MeshNode& thing = tree().root().add(mesh_node{.scale = Vec3(0.01f), .mesh = make_mesh(std::move(parts))});
        view.watch(thing, kind);
        return thing;
    }
    // Things fade over time, so update gets steps of 0.05 s, as from frames. The default second
    // makes about twenty of them, enough for a fade to finish.
    void look(double seconds = 1) {
        for (double passed = 0; passed < seconds; passed += 0.05) view.update(0.05);
    }

    // The line of sight rises 6.4 m over 12.5 m, so at a distance z before him it runs at a height
    // of 1 + 0.512 z. The cases below can be checked with this.
    Camera& eye = tree().root().add(camera{.position = {0, 7.4f, 12.5f}, .field_of_view = 30, .subject = Vec3(0, 1, 0)}
    );
    FreeView view;
};

TEST_F(FreeViewTest, OnlyWhatIsInTheWayGoes) {
    // At z = 4 the line of sight is 3 m high: it passes between the posts and under the beam,
    // which begins at 4 m.
    const std::vector<Block> arch = {
        {{-2, 2, 4}, {0.3f, 4, 0.3f}},
        {{2, 2, 4}, {0.3f, 4, 0.3f}},
        {{0, 4.2f, 4}, {4.3f, 0.4f, 0.3f}}};
    const struct {
        const char* what;
        std::vector<Block> blocks;
        Kind kind;
        bool goes;
    } cases[] = {
        {"a wall before him", {{{0, 1.5f, 2}, {4, 3, 0.3f}}}, Kind::built, true},
        {"a wall behind him", {{{0, 1.5f, -2}, {4, 3, 0.3f}}}, Kind::built, false},
        {"a wall beside him", {{{3, 1.5f, 2}, {4, 3, 0.3f}}}, Kind::built, false},
        {"a parapet before him", {{{0, 0.5f, 1}, {4, 1, 0.3f}}}, Kind::built, false},
        {"a lantern before him", {{{0, 1.5f, 3}, {0.15f, 3, 0.15f}}}, Kind::built, false},
        {"an arch through which one sees him", arch, Kind::built, false},
        {"the floor on which he stands", {{{0, -1.5f, 0}, {40, 3, 40}}}, Kind::built, false},
        {"a pillar before the eye", {{{0.5f, 3, 10.6f}, {0.5f, 6, 0.5f}}}, Kind::built, true},
        {"a house whose corner is close", {{{4.6f, 3, 10.6f}, {7.2f, 6, 7}}}, Kind::built, false},
        {"a tree as close as that", {{{4.6f, 3, 10.6f}, {7.2f, 6, 7}}}, Kind::grown, true},
        {"a pillar behind the eye", {{{0, 5, 14}, {0.5f, 10, 0.5f}}}, Kind::built, false},
    };
    for (const auto& [what, blocks, kind, goes] : cases) {
        MeshNode& thing = put(blocks, kind);
        look();
        EXPECT_EQ(thing.transparency, goes ? 1 : 0) << what;
        // Leaves the way free for the next case. The view goes on being updated after a thing it
        // watches has been freed.
        thing.free();
    }
}

TEST_F(FreeViewTest, WhatHangsGoesWithWhatCarriesIt) {
    const MeshNode& near_tower = put({{{0.5f, 3, 10.6f}, {0.5f, 6, 0.5f}}}, Kind::built);
    const MeshNode& arch = put({{{2.5f, 5, 10.6f}, {4, 1, 0.4f}}}, Kind::built);
    const MeshNode& far_tower = put({{{4.5f, 3, 10.6f}, {0.5f, 6, 0.5f}}}, Kind::built);
    const MeshNode& lamp = put({{{0.6f, 3, 10.2f}, {0.3f, 0.4f, 0.4f}}}, Kind::built);
    const MeshNode& wall_beside = put({{{6.7f, 2, 10.6f}, {4, 4, 0.4f}}}, Kind::built);
    const MeshNode& tree = put({{{4.5f, 3, 10.6f}, {2, 6, 2}}}, Kind::grown);
    look();
    for (const MeshNode* part : {&near_tower, &arch, &far_tower, &lamp}) EXPECT_EQ(part->transparency, 1);
    for (const MeshNode* other : {&wall_beside, &tree}) EXPECT_EQ(other->transparency, 0);
    // Without a subject there is nobody to make way for.
    eye.subject = {};
    look();
    EXPECT_EQ(arch.transparency, 0);
}

TEST_F(FreeViewTest, ThingsGoSoftlyAndComeBack) {
    MeshNode& house = put({{{0, 2, 4}, {6, 5, 4}}}, Kind::built);
    const Occluder& walls = house.add(occluder{});
    // It has no mesh and is 9 m up, so it isn't in the way itself and fades only because it
    // accompanies the others.
    MeshNode& smoke = tree().root().add(mesh_node{.position = {0, 9, 0}});
    view.accompany(smoke);
    // About four steps, which begin the fade but don't end it.
    look(0.2);
    EXPECT_GT(house.transparency, 0);
    EXPECT_LT(house.transparency, 1);
    look();
    EXPECT_EQ(house.transparency, 1);
    EXPECT_EQ(smoke.transparency, 1);
    EXPECT_TRUE(house.keeps_shadow);
    // An occluder left on would go on hiding what is behind a house that is no longer drawn.
    EXPECT_FALSE(walls.visible) << "one sees what is behind it";
    eye.subject = {};  // it follows nobody
    look();
    EXPECT_EQ(house.transparency, 0);
    EXPECT_FALSE(house.keeps_shadow);
    EXPECT_TRUE(walls.visible);
}

TEST(RoughBodyTest, BrokenModelsAreInNobodysWay) {
    // The line runs along z, close to the middle of a wall that reaches from -1 to 1 in x and y.
    const auto hides = [](const Surface& surface) {
        return RoughBody(*make_mesh({surface})).meets({0.1f, 0.1f, -9}, {0.1f, 0.1f, 9});
    };
    const Surface wall = box_surface({2, 2, 0.1f});
    EXPECT_TRUE(hides(wall));
    EXPECT_FALSE(hides({}));
    for (const float broken : {NAN, INFINITY}) {
        Surface all = wall, one = wall;
        for (Vec3& point : all.positions) point = Vec3(broken);
        one.positions[0].x = broken;
        EXPECT_FALSE(hides(all)) << broken;
        // A corner that is NaN is passed over and the other corners still hide, while a single
        // infinite one makes the whole body hide nothing.
        EXPECT_EQ(hides(one), std::isnan(broken)) << "the rest of it is still there";
    }
}

}  // namespace
