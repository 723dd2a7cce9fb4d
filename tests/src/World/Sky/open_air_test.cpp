// Time of day, weather and biomes, on maps that have no air of their own.
#include "src/World/Sky/open_air.h"

#include "engine/data/image_files.h"
#include "engine/scene/camera.h"
#include "engine/scene/light.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/particle_emitter.h"
#include "engine/ui/boxes.h"
#include "src/World/Effects/decal_system.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/Sky/day_night_cycle.h"
#include "src/World/Sky/post_process_compositor.h"
#include "src/World/Sky/weather_system.h"
#include "tests/kit/content_test.h"
#include "tests/kit/test_window.h"

namespace {

// Builds the open-air nodes as a map would and watches how time of day, weather and biome share
// one environment and one sun. Signals of the day cycle are written into told, so a test can
// compare the whole sequence of phases at once. Biomes and night compete for fog and ambient
// light, weather arrives after a delay, and a map with its own air keeps both out of its
// environment. Since that last switch is static, the fixture clears it before and after each test.
class OpenAirTest : public ContentTest {
protected:
    OpenAirTest() {
        AmbienteKalvo::ambiente_kalvo = false;
        auto made = std::make_unique<Node3D>();
        put_open_air(*made);
        // world must be set before cycle is used below, because each Part searches it by name. No
        // frame has run yet, so even the first change of phase is heard.
        world = root.add(std::move(made));
        cycle->fase_cambiata.connect(world, [this](int from, int to) { told += fill_text("%d>%d ", from, to); });
        cycle->notte_iniziata.connect(world, [this] { told += "night "; });
        cycle->giorno_iniziato.connect(world, [this] { told += "day "; });
    }
    ~OpenAirTest() override { AmbienteKalvo::ambiente_kalvo = false; }

    // Looks its child up on each use instead of keeping a pointer, which lets the members be set
    // up before the world has been built.
    template <class T> struct Part {
        OpenAirTest& test;
        const char* name;
        T* operator->() const { return test.world->child<T>(name); }
        T& operator*() const { return *test.world->child<T>(name); }
    };
    bool falls(const char* what) const { return weather->child<ParticleEmitter>(what)->emitting; }
    // The light shines along its negative z axis, so a negative pitch points down: -42 is a high
    // sun, and 6.25 is one shining from below the horizon.
    float sun_pitch() const { return glm::degrees(std::asin(-sun->transform()[2].y)); }
    // A hidden moon counts as 0 whatever opacity its material still holds. The material must be a
    // ShaderMaterial, as the cast isn't checked.
    float moonlight() const {
        const auto* moon = cycle->child<MeshNode>("Moon");
        return moon->visible ? static_cast<const ShaderMaterial&>(*moon->material).get("opacity", 0.0f) : 0;
    }

    Ref<Node3D> world;
    Part<Environment> around{*this, "WorldEnvironment"};
    Part<DirectionalLight> sun{*this, "Sole"};
    Part<DayNightCycle> cycle{*this, "DayNightCycle"};
    Part<WeatherSystem> weather{*this, "WeatherSystem"};
    Part<PostProcessCompositor> biomes{*this, "PostProcessCompositor"};
    std::string told;
};

TEST_F(OpenAirTest, TheServerSaysWhenItIsNight) {
    EXPECT_NEAR(sun_pitch(), -42, 0.01f);
    EXPECT_NEAR(sun->energy, 1.344f, 1e-3f);
    pass(2);
    // -1 means that there was no phase before, so the first one is reported without any "day" or
    // "night".
    EXPECT_EQ(told, "-1>2 ");
    EXPECT_EQ(moonlight(), 0);

    cycle->imposta_notte(true);
    frame();
    EXPECT_EQ(told, "-1>2 2>5 night ");
    EXPECT_NEAR(sun_pitch(), 6.25f, 0.01f);
    EXPECT_NEAR(sun->energy, 0.15f, 1e-3f);
    EXPECT_FLOAT_EQ(moonlight(), 0.9f);
    // Setting tempo directly moves the moon too, whose opacity falls from 0.9 to 0.6.
    cycle->tempo = 0.03;
    pass(2);
    EXPECT_NEAR(moonlight(), 0.6f, 1e-3f);

    cycle->imposta_notte(true);
    frame();
    told.clear();
    cycle->reset_time();  // for the next map
    // The sun is back before any frame has passed, so a new map doesn't open with the old night.
    EXPECT_NEAR(sun_pitch(), -42, 0.01f);
    pass(2);
    // The cycle forgets its phase as well: it starts from -1 again rather than reporting a change
    // from 5.
    EXPECT_EQ(told, "-1>2 ");
}

TEST_F(OpenAirTest, TimeCanPassByItself) {
    cycle->ciclo_automatico = true;
    cycle->durata_giorno = 40;
    pass(40);
    // Forty seconds are one full round, from phase 2 through 5 and 0 back to 2. Night is told on
    // entering 5 and day on leaving it.
    EXPECT_EQ(told, "-1>2 2>3 3>4 4>5 night 5>0 day 0>1 1>2 ");

    platform.arguments = {"--day-length=100"};
    const auto& other = root.add<DayNightCycle>();
    pass(10);
    // The argument also sets time going, as ciclo_automatico isn't touched here: 10 of 100 seconds
    // are 0.1 of a day.
    EXPECT_NEAR(other.tempo, DayNightCycle::TEMPO_GIORNO_PIENO + 0.1, 0.01);
}

TEST_F(OpenAirTest, NightTakesTheBiomesPlaceUntilDay) {
    biomes->apply_bioma_of("map_n_desert_01");
    pass(3);
    EXPECT_EQ(around->ambient_energy, 1.3f);  // the time of day leaves it alone
    EXPECT_EQ(around->fog.density, 0.005f);
    cycle->imposta_notte(true);
    // The biome's name changes sooner than its values, which need time to blend; hence three
    // seconds before energies are compared.
    pass(3);
    EXPECT_EQ(biomes->get_current_bioma(), "notte");
    EXPECT_EQ(around->sky_energy, 0.35f);
    cycle->imposta_notte(false);
    frame();
    // The biome from before the night is remembered, so nobody has to apply it again.
    EXPECT_EQ(biomes->get_current_bioma(), "deserto");
}

TEST_F(OpenAirTest, BiomesComeFromTheMapsName) {
    const std::pair<const char*, const char*> maps[] = {
        {"kalvo2_map_n_snow_dungeon_01", "neve"},
        {"kalvo2_map_n_flame_dungeon_01", "dungeon"},
        {"kalvo2_map_DevilTower1", "dungeon"},
        {"kalvo2_map_dawnmistwood", "foresta"},
        {"kalvo2_map_a1", "citta"},
        {"map_c1_new", "default"},
    };
    // Order matters where a name fits twice: the snow dungeon counts as snow, the flame dungeon as
    // a dungeon.
    for (const auto& [map, bioma] : maps) EXPECT_EQ(PostProcessCompositor::bioma_da_map_name(map), bioma);
    biomes->apply_bioma("nowhere");
    EXPECT_EQ(biomes->get_current_bioma(), "default");
    EXPECT_TRUE(logged("Bioma sconosciuto: nowhere"));
}

TEST_F(OpenAirTest, LampsBurnInDungeonsAndLittleSunArrives) {
    frame();
    const float outside = sun->energy;
    EXPECT_EQ(DayNightCycle::night_now(), 0);
    biomes->apply_bioma("dungeon");
    frame();
    // Lamps go by this value, so a dungeon counts as full night even though the cycle still says
    // day.
    EXPECT_EQ(DayNightCycle::night_now(), 1);
    EXPECT_LT(sun->energy, outside / 2);

    pass(3);
    const float ambient = around->ambient_energy;
    cycle->imposta_notte(true);  // nobody sees it there
    pass(3);
    EXPECT_EQ(biomes->get_current_bioma(), "dungeon");
    EXPECT_EQ(around->ambient_energy, ambient);
    EXPECT_EQ(moonlight(), 0);
}

TEST_F(OpenAirTest, BiomesHaveColoursAndWeather) {
    // 256 by 16 holds 16 squares of 16 pixels in a row. With a height of 15 the strip no longer
    // divides that way and is refused.
    put("Assets/Textures/LUT/lut_foresta.png", as_text(encode_png(Image(256, 16))));
    put("Assets/Textures/LUT/lut_neve.png", as_text(encode_png(Image(256, 15))));
    biomes->apply_bioma("foresta");
    EXPECT_TRUE(around->finish.color_table);
    EXPECT_EQ(around->finish.saturation, 1.18f);
    EXPECT_TRUE(around->fog.on);  // though rain alone would end it
    // The colours change at once, but the biome's rain waits like any other weather.
    EXPECT_FALSE(falls("RainParticles"));
    pass(1.25);
    EXPECT_TRUE(falls("RainParticles"));
    EXPECT_EQ(around->fog.density, 0.015f);

    biomes->apply_bioma("neve");
    // A refused table must not leave the forest's table behind in the snow.
    EXPECT_FALSE(around->finish.color_table);
    EXPECT_TRUE(logged("LUT non a striscia"));
    platform.arguments = {"--no-lut"};
    // The argument is read when a biome is applied, not only at the start, so setting it this late
    // still works.
    biomes->apply_bioma("foresta");
    EXPECT_FALSE(around->finish.color_table);
}

TEST_F(OpenAirTest, AMapsOwnAirStays) {
    AmbienteKalvo::ambiente_kalvo = true;
    const environment before = *around;
    const auto sky = make_material(shader_material{});
    // Set after the copy was taken; the sky must be a ShaderMaterial to receive the time and the
    // sun's direction checked at the end.
    around->sky = sky;
    cycle->imposta_notte(true);
    biomes->apply_bioma("neve");
    weather->set_weather(WeatherType::SNOW);
    pass(3);
    // The cycle goes on and reports the night, though sun, moon and fog are left alone.
    EXPECT_NE(told.find("night"), told.npos);
    EXPECT_EQ(biomes->get_current_bioma(), "default");
    EXPECT_EQ(around->fog.density, before.fog.density);
    EXPECT_NEAR(sun_pitch(), -42, 0.01f);
    EXPECT_EQ(moonlight(), 0);
    EXPECT_TRUE(falls("SnowParticles"));
    EXPECT_FLOAT_EQ(sky->get("time_of_day", 0.0f), -0.375f);
    EXPECT_NE(sky->get("sun_direction", Vec3(0)), Vec3(0));
}

TEST_F(OpenAirTest, WeatherComesAfterAMomentOrNotAtAll) {
    weather->set_weather(WeatherType::RAIN);
    EXPECT_FALSE(around->fog.on);
    // Clearing within the delay cancels the rain that was still waiting.
    weather->set_weather(WeatherType::CLEAR);
    pass(1);
    EXPECT_FALSE(falls("RainParticles"));
    weather->set_weather(WeatherType::STORM);
    const auto* lightning = weather->child<Lamp>();
    float brightest = 0;
    while (!falls("RainParticles")) frame(0.02), brightest = std::max(brightest, lightning->energy);
    // Lightning has to wait for the storm's rain, so the brightest value is collected over each
    // frame up to that point.
    EXPECT_EQ(brightest, 0);
    // Twelve seconds in steps of 0.02, because a flash is too short to be caught by a look at the
    // end.
    for (int i = 0; i < 600; ++i) frame(0.02), brightest = std::max(brightest, lightning->energy);
    EXPECT_GT(brightest, 1);

    EXPECT_EQ(weather->handle_weather_command("  FOG "), "Meteo: nebbia");
    // Blanks and capitals in the command don't matter, and fog replaces the storm without the
    // delay that rain has.
    EXPECT_EQ(weather->get_weather(), WeatherType::FOGGY);
    EXPECT_FALSE(falls("RainParticles"));
    EXPECT_EQ(lightning->energy, 0);
    EXPECT_EQ(around->fog.density, 0.025f);
    EXPECT_TRUE(weather->handle_weather_command("ash").starts_with("Uso: "));
}

TEST_F(OpenAirTest, RainFollowsThePlayerAndLeavesPuddles) {
    auto& player = root.add(node3d{.position = {100, 5, 50}});
    auto& decals = world->add<DecalSystem>();
    weather->set_player(player);
    weather->set_weather(WeatherType::RAIN);
    pass(9.5);
    // The rain hangs 20 above the player: 5 + 20 = 25.
    EXPECT_EQ(weather->position, Vec3(100, 25, 50));
    // Puddles need lasting rain: none after 9.5 seconds, six a second later.
    EXPECT_EQ(decals.get_active_count(), 0);
    pass(1);
    EXPECT_EQ(decals.get_active_count(), 6);
}

TEST_F(OpenAirTest, TheScreensCornersTurnRedInAFight) {
    open_test_window();
    biomes->set_combat_mode(true);
    const auto* red = biomes->descendant<PictureBox>();
    pass(0.5);
    EXPECT_FLOAT_EQ(red->tint->a, 0.6f);
    // Asking twice must not count twice, as a single false has to end it.
    biomes->set_combat_mode(true);
    biomes->set_combat_mode(false);
    pass(0.5);
    EXPECT_EQ(red->tint->a, 0);
}

}  // namespace
