// Things that stand still and look the same are drawn together.
#include "src/World/Objects/gruppi_statici.h"

#include "engine/scene/animation.h"
#include "tests/kit/world_test.h"

namespace {

// Each stone is a mesh in a model in an actor, and registra gets the outer two. All stones share
// one mesh and one material, so they look the same.
class GruppiStaticiTest : public WorldTest {
protected:
    MeshNode& add_stone(Vec3 place) {
        auto& actor = world->add(node3d{.position = place});
        auto& model = actor.add(node3d{});
        auto& mesh = model.add(mesh_node{.mesh = stone, .material = granite});
        GruppiStatici::registra(actor, model);
        return mesh;
    }
    // Time must pass first, so that the groups take up what has changed. Place 1 of stato is the
    // number of things drawn in groups.
    int drawn() {
        play(0.3);
        return world->child<GruppiStatici>()->stato()[1];
    }
    const std::shared_ptr<const Mesh> stone = make_mesh({box_surface(Vec3(1))});
    const std::shared_ptr<Material> granite = make_material(standard_material{});
};

TEST_F(GruppiStaticiTest, EightInACellAreDrawnTogether) {
    std::vector<MeshNode*> stones;
    // With the one below that makes eight stones, but no cell has eight of them.
    for (int i = 0; i < 7; ++i) stones.push_back(&add_stone({i, 0, 0}));
    add_stone({40, 0, 0});  // in the next cell
    EXPECT_EQ(drawn(), 0);
    stones.push_back(&add_stone({7, 0, 0}));
    EXPECT_EQ(drawn(), 8);
    // With no layer left the stone's own node isn't drawn, as the group draws it. A stone that
    // leaves its group gets layer 1 back.
    EXPECT_EQ(stones[0]->layers, 0u);
    add_stone({8, 0, 0});
    EXPECT_EQ(drawn(), 9);

    // Whatever makes one special shows it by itself.
    stones[0]->transparency = 0.5f;
    // Nine less the transparent one are still enough. The overlay then leaves seven, and the whole
    // group is given up.
    EXPECT_EQ(drawn(), 8);
    EXPECT_EQ(stones[0]->layers, 1u);
    stones[1]->overlay = granite;
    EXPECT_EQ(drawn(), 0);
    stones[1]->overlay = nullptr;
    EXPECT_EQ(drawn(), 8);
    world->child<GruppiStatici>()->sospendi(true);
    EXPECT_EQ(drawn(), 0);
    world->child<GruppiStatici>()->sospendi(false);
    // Seven remain here, and the other cell now has only two.
    stones[1]->above()->above()->position.x = 50;  // it went to the other cell
    EXPECT_EQ(drawn(), 0);
    stones[0]->transparency = 0;
    EXPECT_EQ(drawn(), 8);
    GruppiStatici::sgancia(*stones[0]->above()->above());
    EXPECT_EQ(drawn(), 0);
    EXPECT_EQ(stones[0]->layers, 1u);
    stones[2]->free();
    play(0.3);
    // Place 2 counts what is registered: ten stones less the detached one and the freed one.
    EXPECT_EQ(world->child<GruppiStatici>()->stato()[2], 8);
}

// A model that registra turns down doesn't even bring the group node into the world.
TEST_F(GruppiStaticiTest, WhatMovesOrHasPartsIsLeftAlone) {
    auto& moving = world->add(node3d{}(mesh_node{.mesh = stone}));
    moving.add<AnimationPlayer>();
    GruppiStatici::registra(*world, moving);
    auto& parts = world->add(node3d{}(mesh_node{.mesh = stone}, mesh_node{.mesh = stone}));
    GruppiStatici::registra(*world, parts);
    EXPECT_FALSE(world->child<GruppiStatici>());
}

}  // namespace
