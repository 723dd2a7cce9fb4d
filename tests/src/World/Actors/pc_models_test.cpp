/*
 * Checks how player bodies are put together from content files: which model a race and shape give,
 * and how hair, weapons and sashes join the skeleton. The fixture writes a small catalogue in
 * which some models exist, some are named but missing and one race has no body. The tests make
 * bodies with crea, add parts to them and read the result back through descrivi or the skeleton.
 * The body has to come first, since the parts hang on its bones.
 */
#include "src/World/Actors/pc_models.h"

#include "engine/scene/mesh_node.h"
#include "src/Services/asset_registry.h"
#include "tests/kit/content_test.h"
#include "tests/kit/figure_file.h"

namespace {

using namespace PCModels;

class PCModelsTest : public ContentTest {
protected:
    PCModelsTest() {
        // Only body.glb has a clip of its own. gone.glb is named in the catalogue but never
        // written, so it stands for a missing model.
        put("Assets/body.glb", as_text(figure_file()));
        put("Assets/other.glb", as_text(figure_file({.clip = false})));
        put("Assets/Models/PC/pc_models.json", R"({
            "0": {
                "body": "Assets/body.glb", "base": "Assets/other.glb", "armi": ["right", "left"],
                "forme": {"2": {"glb": "Assets/body.glb", "tex": []}, "3": {"glb": "Assets/gone.glb"}},
                "capelli": {"1": {"glb": "Assets/other.glb"}, "2": {"glb": "Assets/gone.glb"}}
            },
            "1": {"body": "", "armi": ["right"]}
        })");
        put("Assets/Data/armor_vnum_to_shape.json", R"({"11200": 2})");
        put("Assets/Data/stole_client.json", R"({
            "modelli": {"85001": {"glb": "Assets/body.glb"}, "85200": {"glb": "Assets/body.glb"}},
            "scale": {"85001": {"1": [1, 2, 3, 4, 5, 6]}, "85200": {"1": [1, 0, 1, 0, 0, 0]}},
            "osso": "Bip01 Spine"
        })");
    }
    static std::vector<std::string> two(const char* a, const char* b) { return {a, b}; }
};

TEST_F(PCModelsTest, ABodyForEachShape) {
    EXPECT_TRUE(disponibile(0));
    EXPECT_FALSE(disponibile(1));
    EXPECT_FALSE(disponibile(7));
    // Negative numbers become 0, 11200 is turned into 2 by the table, and numbers it doesn't list
    // pass unchanged.
    const std::pair<int, int> shapes[] = {{-5, 0}, {1, 1}, {11200, 2}, {999, 999}};
    for (const auto& [armour, shape] : shapes) EXPECT_EQ(forma_da_vnum(armour), shape);

    const auto described = [](int shape) { return descrivi(*crea(0, shape)); };
    EXPECT_EQ(described(2).glb, "Assets/body.glb");
    // A shape below 0 counts as 0, which takes the base model.
    EXPECT_EQ(described(-3).glb, "Assets/other.glb");
    EXPECT_EQ(described(-3).forma, 0);
    EXPECT_FALSE(described(0).mesh.empty());
    EXPECT_TRUE(described(3).mesh.empty());  // its model is missing, so nobody sees a wrong one
    EXPECT_FALSE(crea(7));
    // Without clips of its own it moves by those of its race, which all share.
    EXPECT_EQ(player_of(*crea(0, 0))->clips, player_of(*crea(0, 2))->clips);
    EXPECT_TRUE(player_of(*crea(0, 0))->clips->find("walk"));
}

TEST_F(PCModelsTest, HairMovesWithTheBody) {
    const auto body = crea(0);
    const size_t before = descrivi(*body).mesh.size();
    aggiungi_capelli(*body, 0, 1);
    EXPECT_GT(descrivi(*body).mesh.size(), before);
    EXPECT_EQ(descrivi(*body).capelli, 1);
    EXPECT_EQ(descrivi(*body).bind_orfani, 0);
    const Skeleton* skeleton = skeleton_of(*body);
    // A hair mesh still bound to the skeleton of its own file would stay put while the body moves.
    for (const MeshNode* mesh : skeleton->children<MeshNode>()) EXPECT_EQ(mesh->skeleton, skeleton) << mesh->name;

    EXPECT_TRUE(ultimi_errori().empty());
    aggiungi_capelli(*body, 0, 2);
    EXPECT_EQ(ultimi_errori().size(), 1);
}

TEST_F(PCModelsTest, WeaponsHangOnTheirHands) {
    auto& registry = root.add<AssetRegistry>();
    registry.item_proto[10] = {.subtype = "WEAPON_BOW"};
    // For a costume the fourth value tells the kind, here 4 for CAMPANA. Item 12 isn't in the
    // registry and counts as SPADA.
    registry.item_proto[11] = {.subtype = "COSTUME_WEAPON", .values = {0, 0, 0, 4}};
    EXPECT_EQ(tipo_arma(10), ARCO);
    EXPECT_EQ(tipo_arma(11), CAMPANA);
    EXPECT_EQ(tipo_arma(12), SPADA);
    using Bones = std::vector<std::string>;
    // The list armi gives the right hand first and the left second. A bow asks for the second, so
    // race 1, with one hand listed, gets no bone for it.
    EXPECT_EQ(ossa_arma(0, DUE_MANI), Bones({"right"}));
    EXPECT_EQ(ossa_arma(0, PUGNALE), Bones({"right", "left"}));
    EXPECT_EQ(ossa_arma(0, ARCO), Bones({"left"}));
    EXPECT_EQ(ossa_arma(1, ARCO), Bones());
    EXPECT_EQ(ossa_arma(0, VENTAGLIO), Bones({"right"}));
    EXPECT_EQ(ossa_arma(0, VENTAGLIO, true), Bones({"right", "left"}));
}

TEST_F(PCModelsTest, ASashFollowsTheSpine) {
    const auto body = crea(0);
    EXPECT_FALSE(aggiungi_stola(*body, 0, 0));
    EXPECT_FALSE(aggiungi_stola(*body, 0, 200));   // without a width
    Node3D* sash = aggiungi_stola(*body, 0, 501);  // the second look of the first one
    ASSERT_TRUE(sash);
    const Mat4 before = sash->transform();
    Skeleton& skeleton = *skeleton_of(*body);
    const int spine = skeleton.bone("Bip01 Spine");
    // Only the pose changes and no frame is played, so the sash has to follow the bone at once.
    skeleton.set_pose(spine, {.position = skeleton.pose(spine).position + Vec3(0, 1, 0)});
    EXPECT_NE(sash->transform(), before);
    EXPECT_EQ(player_of(*body)->ancestor<Node3D>(), &*body);  // not the sash's

    const float on_foot = aggiungi_stola(*body, 0, 1)->transform()[3].y;
    EXPECT_NEAR(aggiungi_stola(*body, 0, 1, true)->transform()[3].y, on_foot + 10, 1e-3);
    togli_stola(*body);
    EXPECT_EQ(descrivi(*body).stola, "");
    EXPECT_FALSE(stola_permessa(201));
}

}  // namespace
