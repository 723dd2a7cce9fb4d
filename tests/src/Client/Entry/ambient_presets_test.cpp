// The air that the player prefers.
#include "src/Client/Entry/ambient_presets.h"

#include "engine/scene/camera.h"
#include "src/World/Ground/terreno_kalvo.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "tests/kit/content_test.h"

namespace {

class AmbientPresetsTest : public ContentTest {
protected:
    AmbientPresetsTest() {
        // Distances in these files are a hundred times those of the fog: 30000 becomes 300. Choice
        // 16 reads storm and choice 7 environment_06, which sets no light of its own.
        put("Assets/Ambienti/storm/ambiente.json", R"({"ambiente": {"nebbia_lontano": 30000}, "potenza_luce": 5})");
        put("Assets/Ambienti/environment_06/ambiente.json", R"({"ambiente": {"nebbia_lontano": 20000}})");
        presets.world = world;
        presets.character = "Ada";
    }
    // The flag is static and would otherwise carry over into the next test.
    ~AmbientPresetsTest() override { AmbienteKalvo::ambiente_kalvo = false; }

    void enter_map() {
        const Json meta = parse_json(R"({"potenza_luce": 15, "ambiente": {"nebbia_lontano": 5000}})").value;
        presets._applica_ambiente_kalvo(std::make_shared<TerrainData>(TerrainData{.formato = 2, .meta = meta}));
        frame();
    }

    // The order matters: presets takes maps by reference, and the two below are found in or added
    // to world.
    MapManager& maps = root.add<MapManager>();
    AmbientPresets& presets = root.add<AmbientPresets>(maps);
    Node3D& world = root.add(node3d{}(environment{.name = "WorldEnvironment"}));
    Environment& around = *world.child<Environment>();
    Camera& eye = world.add(camera{});
};

TEST_F(AmbientPresetsTest, ChangeTheAirAndAreRemembered) {
    presets.scegli_ambiente(16);  // there is no map yet
    // A choice made without a map isn't kept; 1 is what stands when nothing was saved.
    EXPECT_EQ(presets.ambiente_salvato(), 1);
    enter_map();
    EXPECT_EQ(around.fog.end, 50);
    EXPECT_EQ(eye.far, 150);

    auto& ground = world.add<TerrainBody>(static_body{.name = "Terreno"});
    ground.materiale = make_material(shader_material{});
    presets.scegli_ambiente(16);
    EXPECT_EQ(around.fog.end, 300);
    EXPECT_EQ(eye.far, 320);
    EXPECT_EQ(ground.materiale->get("potenza_luce", 0.0f), 5);
    EXPECT_EQ(presets.livello_pioggia, 3);
    presets.scegli_ambiente(7);
    // The map's own light returns, since the air of choice 7 names none and that of choice 16 must
    // not linger.
    EXPECT_EQ(ground.materiale->get("potenza_luce", 0.0f), 15);
    EXPECT_EQ(presets.livello_pioggia, 0);

    enter_map();
    // The remembered choice 7 wins over the map's own 50 on entering, but not on the tower map
    // below.
    EXPECT_EQ(around.fog.end, 200);
    maps.nome_client = "kalvo2_map_deviltower1";
    enter_map();
    EXPECT_EQ(around.fog.end, 50);
    presets.character = "Ada/";
    EXPECT_EQ(presets.ambiente_salvato(), 1);
    presets.scegli_ambiente(3);
    // Both names hold a character that is awkward in a file name. If each were replaced by the
    // same sign, the two would share one choice.
    presets.character = "Ada:";
    EXPECT_EQ(presets.ambiente_salvato(), 1);
}

TEST_F(AmbientPresetsTest, AMapWithoutAirOfItsOwnDoesntGetTheLastOnes) {
    enter_map();
    maps.current_map_data = std::make_shared<TerrainData>();
    presets._lascia_ambiente();
    presets.scegli_ambiente(16);
    EXPECT_TRUE(AmbienteKalvo::attivo());
    // Choice 1 means the map's own air. This map has none, so it has to be switched off, not set
    // back to that of the map before.
    presets.scegli_ambiente(1);
    EXPECT_FALSE(AmbienteKalvo::attivo());
}

TEST_F(AmbientPresetsTest, FogFollowsTheNameOfOtherMaps) {
    AmbienteKalvo::ambiente_kalvo = false;
    presets._configure_map_environment("map_n_desert_01");
    EXPECT_EQ(around.fog.density, 0.0008f);
    presets._configure_map_environment("somewhere");
    EXPECT_EQ(around.fog.density, 0.0003f);
    enter_map();
    presets._configure_map_environment("map_n_desert_01");
    // A map with its own air gets no density by name, though the desert alone would give 0.0008.
    EXPECT_EQ(around.fog.density, 0);
}

}  // namespace
