// Maps under an open sky, where the time of day, the weather and the biome decide what one sees. Leaves pictures in
// build/pictures, as meadow_day, meadow_rain, meadow_night, and one of each map behind the meadow.
#include "src/Client/Entry/world_assembly.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Objects/night_light.h"
#include "src/World/Player/player.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/Sky/day_night_cycle.h"
#include "src/World/Sky/post_process_compositor.h"
#include "src/World/Sky/weather_system.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"

namespace {

class HighMeadowTest : public ClientTest {
protected:
    void enter_meadow() {
        enter_game();
        warp("map_c2");
    }
    // The line break is part of the search, so the text has to end its line: "Cloud density: 0.00"
    // isn't found in "Cloud density: 0.005".
    bool shown(const std::string& line) const {
        return gc.game_hud->chat->chat_log->plain().find(line + "\n") != std::string::npos;
    }
    // Looks the part up anew at each call, so nothing is held across a change of map. The world
    // must have such a child, as the result is dereferenced at once.
    template <class T> T& part() const { return *gc.world_manager->child<T>(); }
    // Null while the environment holds another kind of sky, so tests assert it before they read
    // from it.
    const GradientSky* open_sky() const { return std::get_if<GradientSky>(&part<Environment>().sky); }
    bool lanterns_burn() const {
        const auto lights = gc.world_manager->descendants<NightLight>();
        // Without lights any_of would return false and pass for lanterns that are out, so an empty
        // list counts as a failure of its own.
        EXPECT_FALSE(lights.empty());
        return std::ranges::any_of(lights, [](const NightLight* light) { return light->energy > 0; });
    }
    void look_around(const std::string& name) {
        pass(3, 0.05);
        look(name);
    }
};

TEST_F(HighMeadowTest, WeatherAndTimeComeAsOneTypes) {
    enter_meadow();
    EXPECT_FALSE(AmbienteKalvo::attivo());
    ASSERT_TRUE(open_sky());
    look_around("meadow_day");
    EXPECT_FALSE(lanterns_burn());

    write("/weather rain");
    EXPECT_TRUE(shown("Meteo: pioggia"));
    EXPECT_EQ(part<WeatherSystem>().get_weather(), WeatherType::RAIN);
    look_around("meadow_rain");
    write("/weather_test clear");
    EXPECT_TRUE(shown("Weather: clear"));
    write("/clouds 0");
    EXPECT_TRUE(shown("Cloud density: 0.00"));
    // The new density is read from the sky after some time has passed, not straight after the
    // command.
    pass(5, 0.05);
    EXPECT_EQ(open_sky()->clouds, 0);

    write("/night");
    until([&] { return part<PostProcessCompositor>().get_current_bioma() == "notte"; });
    look_around("meadow_night");
    EXPECT_TRUE(lanterns_burn());
}

TEST_F(HighMeadowTest, ABridgeLeadsOverTheBrook) {
    enter_meadow();
    // The map's area is counted in the server's units; divided by METRE it fits the player's
    // position. The bridge's middle lies 261 and 295 from that corner.
    const Vec2 corner = arvid().map.kind.area.position / METRE;
    const Vec2 middle = corner + Vec2(261, 295);
    const auto& player = *gc.world_manager->player_node;
    ASSERT_GT(player.position.z, middle.y + 5) << "he arrives on this side of it";
    // The goal lies 9 beyond the middle and he starts more than 5 before it, so the way has to
    // cross the brook.
    const Walk way = gc.world_manager->walk_to({middle.x, 0, middle.y - 9});
    float highest = 0;
    // The condition also measures while he walks: within 3 of the middle he must keep to the
    // bridge's line, and his greatest height is kept. If he never came near, highest would stay 0
    // and fail below.
    until([&] {
        if (std::abs(player.position.z - middle.y) < 3) {
            EXPECT_NEAR(player.position.x, middle.x, 1.2f);
            highest = std::max(highest, player.position.y);
        }
        return !way.goes_on();
    });
    EXPECT_LT(player.position.z, middle.y - 7);
    EXPECT_NEAR(highest, 30, 0.1f) << "on its arch";
}

TEST_F(HighMeadowTest, BehindItLieSnowDunesAndAWetWood) {
    enter_game();
    const std::tuple<const char*, const char*, WeatherType> places[] = {
        {"map_n_snowm_01", "neve", WeatherType::SNOW},
        {"kalvo2_map_n_desert_01", "deserto", WeatherType::CLEAR},
        {"kalvo2_map_trent", "foresta", WeatherType::RAIN},
    };
    for (const auto& [map, bioma, weather] : places) {
        warp(map);
        EXPECT_FALSE(AmbienteKalvo::attivo());
        EXPECT_EQ(part<PostProcessCompositor>().get_current_bioma(), bioma);
        EXPECT_EQ(part<WeatherSystem>().get_weather(), weather);
        look_around(map);
    }
}

TEST_F(HighMeadowTest, ShaftsOfSunlightNeedTheSun) {
    enter_game();
    warp("kalvo2_map_trent");
    // Lets the weather and light settle, then takes the first effect whose path names a sunbeam.
    // If there is none the result is -1, which none of the expected values below would accept.
    const auto strength = [this] {
        pass(6, 0.05);
        for (const EffettoKalvo* effect : gc.world_manager->descendants<EffettoKalvo>())
            if (effect->percorso.find("sunbeam") != std::string::npos) return effect->strength;
        return -1.0f;
    };
    EXPECT_NEAR(strength(), 0.12f, 0.05f);  // it rains there
    write("/weather clear");
    EXPECT_EQ(strength(), 1);
    write("/night");
    EXPECT_EQ(strength(), 0);
}

TEST_F(HighMeadowTest, TheNightStaysOnTheWayToAnotherMap) {
    enter_meadow();
    write("/night");
    until([&] { return part<PostProcessCompositor>().get_current_bioma() == "notte"; });
    const std::string dunes = "kalvo2_map_n_desert_01";
    // The entry is copied out of the index, which must know the map, since the search result is
    // dereferenced unchecked.
    const MapIndexEntry there = *std::ranges::find(gc.map_manager._maps, dunes, &MapIndexEntry::name);
    // At 100 units to the metre this is 128 metres in from the map's corner on both axes.
    gc.worlds.change_map(there.base_x + 12800, there.base_y + 12800);
    until([&] { return playing(dunes); });
    pass(3, 0.05);
    EXPECT_EQ(part<PostProcessCompositor>().get_current_bioma(), "notte");
    // Day gives back the biome of the map he is on now, not that of the meadow where night began.
    write("/day");
    until([&] { return part<PostProcessCompositor>().get_current_bioma() == "deserto"; });
}

// The player's own choice of an air ends day and night, until he takes it back.
TEST_F(HighMeadowTest, AnotherAirLeavesNothingBehind) {
    enter_meadow();
    // A copy, not a reference: the world's own environment gets another sky below, and this one
    // has to keep the first.
    const environment before = part<Environment>();
    write("/night");
    until([&] { return part<PostProcessCompositor>().get_current_bioma() == "notte"; });
    gc.worlds.air.scegli_ambiente(7);
    pass(2.5, 0.05);
    EXPECT_TRUE(AmbienteKalvo::attivo());
    EXPECT_FALSE(open_sky());
    EXPECT_FALSE(part<DayNightCycle>().child<Node3D>("Moon")->visible);

    // Choice 1 gives the open sky back. The night set before the other air still holds, so its
    // biome and its moon return with it.
    gc.worlds.air.scegli_ambiente(1);
    pass(2.5, 0.05);
    ASSERT_TRUE(open_sky());
    EXPECT_EQ(part<PostProcessCompositor>().get_current_bioma(), "notte");
    EXPECT_TRUE(part<DayNightCycle>().child<Node3D>("Moon")->visible);
    write("/day");
    until([&] { return part<PostProcessCompositor>().get_current_bioma() == "default"; });
    pass(2.5, 0.05);
    EXPECT_EQ(open_sky()->top, std::get<GradientSky>(before.sky).top);
    EXPECT_EQ(part<Environment>().fog.density, 0.008f);
}

}  // namespace
