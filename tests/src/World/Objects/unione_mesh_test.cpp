/*
 * Checks how the mesh parts of a model that look alike become one mesh, and which parts must stay
 * apart. The models are built in code and given to unisci with a key such as "wolf"; equal models
 * under one key share the joined mesh, and one built differently is left alone. Parts that hang on
 * a bone are joined into a skinned mesh, with a bind of their own so that they still follow the
 * bone.
 */
#include "src/World/Objects/unione_mesh.h"

#include "engine/scene/mesh_node.h"
#include "tests/kit/game_test.h"

namespace {

class UnioneMeshTest : public GameTest {
protected:
    const std::shared_ptr<Material> fur = make_material(standard_material{}),
                                    glass = make_material(standard_material{.alpha = Alpha::blended});
    const std::shared_ptr<const Mesh> box = make_mesh({box_surface(Vec3(1))});
    const int corners = int(box->surfaces[0].positions.size());
    mesh_node part(const char* name, Vec3 place = {}) const {
        return {.name = name, .position = place, .mesh = box, .material = fur};
    }
};

TEST_F(UnioneMeshTest, JoinsWhatLooksTheSame) {
    // Only a and b agree in place, look and visibility. The other three differ from them in one
    // respect each.
    const auto model = [this] {
        auto made = node3d{}(part("a"), part("b"), part("elsewhere", {1, 0, 0}));
        made->child<MeshNode>("b")->material = fur->copy();  // another one, yet the same
        made->add(part("glass")).material = glass;
        made->add(part("hidden")).visible = false;
        return made;
    };
    const auto first = model(), second = model(), third = model();
    const std::vector<std::string> lines = UnioneMesh::diagnosi(*first);
    ASSERT_EQ(lines.size(), 5u);
    EXPECT_EQ(lines[1], "b: superfici 1, padre  (Node3D), visibile true, ruolo fermo, formato 1100100000, materiale 0");
    // The lines follow the order of the children, so this is the glass, which has no role because
    // it is blended.
    EXPECT_NE(lines[3].find("ruolo nessuno"), std::string::npos);
    EXPECT_EQ(UnioneMesh::unisci(*first, "wolf"), 1);
    EXPECT_EQ(UnioneMesh::unisci(*second, "wolf"), 1);
    const auto* whole = first->child<MeshNode>("Unione_0");
    ASSERT_TRUE(whole);
    // Five parts less a and b, plus the joined one.
    EXPECT_EQ(first->children<MeshNode>().size(), 4u);
    EXPECT_EQ(whole->mesh->surfaces[0].positions.size(), size_t(2 * corners));
    // The same pointer, not just equal content: the second wolf costs no further mesh.
    EXPECT_EQ(whole->mesh, second->child<MeshNode>("Unione_0")->mesh);
    EXPECT_EQ(whole->active_material(0), fur);

    third->child<MeshNode>("a")->free();  // one that was built otherwise stays as it is
    EXPECT_EQ(UnioneMesh::unisci(*third, "wolf"), 0);
    // The four that were left after a was freed; b has nothing to be joined with.
    EXPECT_EQ(third->children<MeshNode>().size(), 4u);
}

// A sword in the hand of a body becomes a part of it.
TEST_F(UnioneMeshTest, WhatHangsOnABoneFollowsIt) {
    // The hand has bone 0 as its parent and rests two units above it.
    const auto bones = std::make_shared<Bones>(std::vector<Bone>{{"root"}, {"hand", 0, {.position = {0, 2, 0}}}});
    Surface skin_surface = box_surface(Vec3(1));
    // Four bones for each corner, all 0 and so the root, with weights that add up to 4 * 0.25 = 1.
    skin_surface.bones.resize(skin_surface.positions.size() * 4);
    skin_surface.weights.assign(skin_surface.bones.size(), 0.25f);
    Node3D model;
    auto& skeleton = model.add(::skeleton{.bones = bones});
    auto& body = skeleton.add(part("body"));
    body.mesh = make_mesh({skin_surface});
    body.skin = std::make_shared<Skin>(Skin{{{"root"}}});
    body.skeleton = skeleton;
    skeleton.add(bone_attachment{.bone = "hand"}).add(part("sword", {3, 0, 0}));

    EXPECT_EQ(UnioneMesh::unisci(model, "soldier"), 1);
    const auto* whole = skeleton.child<MeshNode>("Unione_0");
    ASSERT_TRUE(whole && whole->skin);
    EXPECT_EQ(whole->skin->binds.size(), 2u);
    const Surface& joined = whole->mesh->surfaces[0];
    // The corners of the body come first in the joined surface, and it has as many as the sword.
    const size_t of_sword = size_t(corners);  // its first corner
    // Bind 1 is the one added for the hand, as the skin of the body had only bind 0.
    EXPECT_EQ(joined.bones[of_sword * 4], 1);
    EXPECT_EQ(joined.weights[of_sword * 4], 1);
    // The sword's own offset of 3 goes into the corners, but not the 2 of the hand, which comes
    // from the bone.
    EXPECT_EQ(joined.positions[of_sword], box->surfaces[0].positions[0] + Vec3(3, 0, 0));
}

}  // namespace
