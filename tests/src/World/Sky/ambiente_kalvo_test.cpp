// A map's air, and the materials that follow it.
#include "src/World/Sky/ambiente_kalvo.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "engine/data/image_files.h"
#include "engine/scene/mesh_node.h"
#include "tests/kit/content_test.h"

namespace {

// Feeds small JSON records to AmbienteKalvo::applica and checks what becomes of an environment,
// two lights, the shader globals and the materials. The fixture owns the scene nodes, while the
// air itself is static state that applica fills and aggiorna_sole moves on with time. Materials
// registered before or after a record must both end up with its light. Later tests turn standard
// materials into shared shader materials and look at the weak cache by itself.
void expect_near(Vec3 a, Vec3 b, float most = 1e-3f) {
    EXPECT_LT(glm::distance(a, b), most) << a.x << ' ' << a.y << ' ' << a.z;
}

class AmbienteTest : public ContentTest {
protected:
    // The flag is static and would outlive the test, so tests for maps without their own air would
    // find it set.
    ~AmbienteTest() override { AmbienteKalvo::ambiente_kalvo = false; }

    void apply(std::string_view record) {
        // "air" is the folder in which the pictures named by a record are looked up, as the sky
        // test shows with air/front.png.
        AmbienteKalvo::applica(&around, &sun, &fill, parse_json(record).value, "air");
    }
    // The global must have been set before, since the result of find() is used unchecked, and T
    // must be the very type it was stored as, or std::get throws.
    template <class T> T global(std::string_view name) { return std::get<T>(shader_globals.find(name)->second); }
    const ShaderMaterial* sky() const {
        const auto* own = std::get_if<std::shared_ptr<ShaderMaterial>>(&around.sky);
        return own ? own->get() : nullptr;
    }

    // The 7 is a mark: it survives a record that changes nothing and gives way to 50 once one is
    // applied.
    Environment& around = root.add(environment{.fog = {.begin = 7}});
    DirectionalLight& sun = root.add(directional_light{});
    DirectionalLight& fill = root.add(directional_light{});
};

TEST_F(AmbienteTest, RecordsFillWhatTheyLack) {
    apply("{}");
    EXPECT_FALSE(AmbienteKalvo::attivo());
    EXPECT_EQ(around.fog.begin, 7);

    // Switched on beforehand, so that finding it off later proves that the record did it.
    around.finish.glow.on = true;
    // An unknown key and a colour with two components must not keep the rest from being filled in.
    apply(R"({"other": 1, "nebbia_colore": [1, 0]})");
    EXPECT_TRUE(AmbienteKalvo::attivo());
    EXPECT_TRUE(around.fog.on);
    EXPECT_EQ(Vec2(around.fog.begin, around.fog.end), Vec2(50, 250));
    EXPECT_EQ(around.background, (Color{0.6f, 0.6f, 0.6f}));
    EXPECT_EQ(sky(), nullptr);
    EXPECT_FALSE(around.finish.glow.on);
    EXPECT_FALSE(fill.visible);
    EXPECT_NEAR(sun.energy, 0.867f, 1e-3f);
    expect_near(AmbienteKalvo::colore_ambiente_vec(), Vec3(0.133f));
    expect_near(AmbienteKalvo::colore_sfondo(), Vec3(1));
}

TEST_F(AmbienteTest, SkiesAreBandsOrPictures) {
    put("Assets/Data/cielo_livelli.json", R"({"noon.msenv": [9, 5]})");
    const std::string three_bands = R"({"msenv": "Noon.msenv", "sky_gradiente": [
        [0.5, 0, 0], [0,0,0], [0,0,0], [0,0,0], [0,0,0], [0,0,0], [1,1,1]]})";
    apply(three_bands);
    ASSERT_TRUE(sky());
    EXPECT_EQ(sky()->get("fasce_su", -1), 0);
    EXPECT_EQ(sky()->get("fasce_giu", -1), 3);
    // 0.5 on the sRGB curve is 0.214 in linear light. A plain power of 2.2 would give 0.218 and
    // miss the tolerance.
    EXPECT_NEAR(sky()->get("colori", std::vector<Vec4>())[0].r, 0.214f, 1e-3f);  // as seen, not as sent
    expect_near(sky()->get("semiassi", Vec3()), {1, 1, 2});

    for (const std::string side : {"front", "back", "left", "right"})
        put("air/" + side + ".png", as_text(encode_png(Image(1, 1))));
    const std::string faces = R"({"sky_scala": [2000, 2000, 1000], "sky_facce": {"front": "front.png",
        "back": "back.png", "left": "left.png", "right": "right.png", "top": "top.png"}})";
    apply(faces);
    // The band sky from the earlier record has to go as well, even though the picture sky can't be
    // built without its top.
    EXPECT_FALSE(sky());  // there is nothing above
    put("air/top.png", as_text(encode_png(Image(1, 1))));
    apply(faces);
    ASSERT_TRUE(sky());
    // The record's third number is the height: 1000 arrives on the y axis as 0.5, while both 2000s
    // become 1.
    expect_near(sky()->get("semiassi", Vec3()), {1, 0.5f, 1});
    // A missing bottom is allowed, unlike a missing top, and its parameter is simply not set.
    EXPECT_FALSE(sky()->parameters.contains("faccia_bottom"));
}

TEST_F(AmbienteTest, TheLightOnCharactersFollowsSlowly) {
    AmbienteKalvo::aggiorna_sole(1);
    apply(R"({"luce_direzione": [0.6, 0, -0.8]})");
    // Records count z as up, so (x, y, z) turns into (x, z, -y): [0.6, 0, -0.8] becomes (0.6,
    // -0.8, 0). The scene's sun is steeper, with y taken 1.5 times before normalizing.
    expect_near(AmbienteKalvo::sole_pg(), {0.6f, -0.8f, 0});
    expect_near(AmbienteKalvo::direzione_sole, glm::normalize(Vec3(0.6f, -1.2f, 0)));
    // A light shines along its negative z axis, hence the sign.
    expect_near(-Vec3(sun.transform()[2]), AmbienteKalvo::direzione_sole);

    apply(R"({"luce_direzione": [0, 0.6, -0.8], "luce_sfondo_diffusa": [0.5, 1, 1], "materiale_diffusa": [0.5, 1, 0]})"
    );
    // Light and material are multiplied by component: 0.5 * 0.5, 1 * 1 and 1 * 0.
    expect_near(global<Vec3>("kalvo_oggetti_diffusa"), {0.25f, 1, 0});
    expect_near(AmbienteKalvo::sole_meta(), {0, -0.8f, -0.6f});
    // The first record was taken over at once; this one only moves the goal, sole_meta(), until
    // aggiorna_sole is called.
    expect_near(AmbienteKalvo::sole_pg(), {0.6f, -0.8f, 0});
    AmbienteKalvo::aggiorna_sole(0.5);  // counts as ten frames at most
    // Half a second would be 30 frames at 60 a second, but only ten count. Each moves a component
    // by 0.025, so x goes from 0.6 to 0.35 and z from 0 to -0.25 before normalizing.
    expect_near(AmbienteKalvo::sole_pg(), glm::normalize(Vec3(0.35f, -0.8f, -0.25f)));
    expect_near(global<Vec3>("kalvo_luce_dir_pg"), AmbienteKalvo::sole_pg());
    for (int frame = 0; frame < 15; ++frame) AmbienteKalvo::aggiorna_sole(1.0 / 60);
    // Compared without tolerance, because the light must arrive exactly and not just come close.
    EXPECT_EQ(AmbienteKalvo::sole_pg(), AmbienteKalvo::sole_meta());
}

// ---- Materials ----

std::shared_ptr<StandardMaterial> painted(Alpha alpha = Alpha::opaque) {
    // The texture matters, as materials without one are handed back unchanged. The alpha of 0.5
    // and the cut at 0.33 are there to be recognized in the results.
    return make_material(standard_material{
        .alpha = alpha,
        .color = {1, 1, 1, 0.5f},
        .texture = std::make_shared<MaterialTexture>(Image(1, 1)),
        .cut_at = 0.33f,
    });
}

TEST_F(AmbienteTest, SceneryFollowsTheAir) {
    const auto early = painted();
    AmbienteKalvo::materiale_sfondo(early);
    AmbienteKalvo::materiale_sfondo(nullptr);
    apply(R"({"luce_sfondo_ambiente": [0.5, 1, 1], "materiale_emissiva": [0.1, 0, 0]})");
    const auto late = make_material(shader_material{});
    AmbienteKalvo::registra_luce_sfondo(late);
    // Ambient 0.5 plus emissive 0.1 gives 0.6. The shader material gets it as linear light, about
    // 0.325, whereas the standard material's colour keeps 0.6.
    const float light = std::pow(0.6f, 2.2f);
    expect_near(late->get("luce", Vec3()), {light, 1, 1});
    EXPECT_NEAR(early->color.r, 0.6f, 0.01f);
    EXPECT_EQ(early->color.a, 0.5f);
    EXPECT_FALSE(early->lit);
}

TEST_F(AmbienteTest, EverySourceHasOneShaderMaterial) {
    const auto opaque = painted(), scissored = painted(Alpha::cut_out), blended = painted(Alpha::blended);
    const auto plain = make_material(standard_material{});
    // Blended surfaces stay as they are on objects but are converted on characters.
    EXPECT_EQ(AmbienteKalvo::shader_oggetto(blended), blended);
    EXPECT_EQ(AmbienteKalvo::shader_oggetto(plain), plain);
    EXPECT_EQ(AmbienteKalvo::shader_personaggio(plain), plain);
    EXPECT_EQ(AmbienteKalvo::shader_oggetto(nullptr), nullptr);

    const auto made = std::dynamic_pointer_cast<ShaderMaterial>(AmbienteKalvo::shader_oggetto(scissored));
    EXPECT_EQ(made->get("ritaglio", 0.0f), 0.33f);
    EXPECT_EQ(AmbienteKalvo::shader_oggetto(scissored), made);
    // The side setting is part of what tells materials apart, so the same source has a second
    // result here.
    const auto one_sided = AmbienteKalvo::shader_oggetto(scissored, false);
    EXPECT_NE(one_sided, made);
    EXPECT_FALSE(one_sided->two_sided);
    EXPECT_NE(AmbienteKalvo::shader_personaggio(blended), blended);
    // -1 stands for no cutting, which keeps opaque surfaces whole whatever cut_at says.
    EXPECT_EQ(
        std::dynamic_pointer_cast<ShaderMaterial>(AmbienteKalvo::shader_oggetto(opaque))->get("ritaglio", 0.0f),
        -1
    );
}

TEST(WeakCacheTest, CleansUpNowAndThen) {
    WeakCache<int, int> cache;
    std::vector<std::shared_ptr<int>> alive;
    for (int i = 0; i < 257; ++i) cache.put(i, alive.emplace_back(std::make_shared<int>(i)));
    // These pointers die at the end of each statement, leaving 257 dead entries beside the 257
    // that alive holds. The size of 514 shows that none has been swept yet.
    for (int i = 257; i < 514; ++i) cache.put(i, std::make_shared<int>(i));
    EXPECT_EQ(cache.size(), 514);
    EXPECT_EQ(cache.in_use(), 257);
    EXPECT_EQ(*cache.find(3), 3);
    cache.put(514, alive[0]);
    // This put sweeps first or last, but the new entry stays: 257 living ones and itself make 258.
    EXPECT_EQ(cache.size(), 258);
    EXPECT_EQ(cache.find(300), nullptr);
}

TEST_F(AmbienteTest, CharactersHaveATwinInTheShadow) {
    const auto lit = AmbienteKalvo::shader_personaggio(painted());
    const auto dark = AmbienteKalvo::variante_ombra(lit, 1);
    ASSERT_NE(dark, lit);
    EXPECT_EQ(std::dynamic_pointer_cast<ShaderMaterial>(dark)->get("in_ombra", 0.0f), 1);
    // Asking for the state a material already has gives back the same one, and asking for the
    // other leads to its twin, so no chain of copies can grow.
    EXPECT_EQ(AmbienteKalvo::variante_ombra(dark, 1), dark);
    EXPECT_EQ(AmbienteKalvo::variante_ombra(dark, 0), lit);

    MeshNode& model = root.add(mesh_node{});
    MeshNode& part = model.add(mesh_node{.surface_materials = {dark}});
    AmbienteKalvo::aggiorna_ombra_sole(&root.add(node3d{}), &model);
    EXPECT_EQ(part.surface_materials[0], lit);
}

}  // namespace
