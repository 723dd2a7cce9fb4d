// One place at eight times of the day and in every weather: sky CONTENT MAP WIDTH HEIGHT FOLDER
//
// Leaves the map's own air away. Prints a JSON line for each picture: what a frame costs while it lasts, and what the
// dearest one took while it came. PLAIN=1 is for machines without a graphics card.
#include <algorithm>
#include <cstdio>

#include "bench/frame_costs.h"
#include "bench/stage.h"
#include "src/World/Nature/erba_kalvo.h"
#include "src/World/Sky/day_night_cycle.h"
#include "src/World/Sky/meteo_kalvo.h"
#include "src/World/Sky/weather_system.h"
#include "src/World/shader_warmup.h"

namespace {

struct Hour {
    const char* name;
    double time;
};
constexpr Hour HOURS[] = {
    {"1_dawn", 0.06},
    {"2_morning", 0.13},
    {"3_forenoon", 0.27},
    {"4_noon", 0.4},
    {"5_afternoon", 0.5},
    {"6_evening", 0.57},
    {"7_dusk", 0.61},
    {"8_night", 0.75},
};
constexpr const char* WEATHERS[] = {"clear", "rain", "snow", "storm", "fog", "ash"};  // as WeatherType counts

void measure(const Stage& stage, const std::string& name, double settling) {
    FrameCosts coming;
    for (double passed = 0; passed < settling; passed += Stage::FRAME) {
        coming.begin();
        if (main_view.plain || passed < 0.03) stage.frame();
        else stage.pass(Stage::FRAME);
        coming.end();
    }
    FrameCosts costs;
    for (int frame = 0; frame < (main_view.plain ? 20 : 1); ++frame) {
        costs.begin();
        stage.frame();
        costs.end();
    }
    Json report = {{"picture", name}}, while_it_came = Json::object();
    costs.add_to(report);
    coming.add_to(while_it_came);
    report.set("while_it_came", while_it_came);
    std::puts(report.to_text().c_str());
    std::fflush(stdout);
    stage.strip(name, 1, 1, 0);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 6) return std::fprintf(stderr, "sky CONTENT MAP WIDTH HEIGHT FOLDER\n"), 1;
    const Vec2 size(std::atoi(arguments[3]), std::atoi(arguments[4]));
    const Stage stage(arguments[1], arguments[2], size, arguments[5], Stage::Air::open);
    WorldManager& world = stage.world();
    if (auto grass = ErbaKalvo::crea(stage.ground(), 0, 0))
        world.add(std::move(grass)).player_place = [&] { return std::optional(from_above(stage.player().position)); };
    stage.put_player({0, -2});
    const Vec3 player = stage.player().position + UP * 1.2f;
    const Vec3 from_sun = {-4.5f, 0, -12};
    auto& eye = world.add(camera{.position = player + from_sun, .field_of_view = 45, .near = 1});
    const float ground = world.calcola_altezza_terreno(eye.position.x, eye.position.z);
    eye.position.y = std::max(player.y + 1.5f, ground + 1.5f);
    eye.look_at(player + UP * 4.0f);  // with some sky
    eye.make_active();
    tree().root().add<ShaderWarmup>();  // as the game has it
    for (int frame = 0; frame < 240; ++frame) stage.pass(Stage::FRAME), draw_views();

    auto& cycle = *world.child<DayNightCycle>();
    auto& weather = *world.child<WeatherSystem>();
    for (const Hour& hour : HOURS) {
        cycle.tempo = hour.time;
        measure(stage, hour.name, 4);
    }
    cycle.imposta_notte(false);
    stage.pass(2);
    for (size_t kind = 0; kind < std::size(WEATHERS); ++kind) {
        weather.set_weather(WeatherType(kind));
        measure(stage, std::string("weather_") + WEATHERS[kind], 5);
    }
    weather.set_weather(WeatherType::CLEAR);
    stage.pass(5);
    auto& drops = *world.child<MeteoKalvo>();
    for (const bool snow : {false, true})
        for (const int level : {1, 3}) {
            drops.imposta(level, snow);
            measure(stage, fill_text("%s_%d", snow ? "snow" : "rain", level), 5);
        }
}
