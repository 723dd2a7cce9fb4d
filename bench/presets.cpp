// What each preset of the picture costs at one place, and how long the frame is that follows a change of it:
// presets CONTENT MAP WIDTH HEIGHT FOLDER [X Z]
//
//     build/play/presets build/play/content map_a2 1280 720 build/pictures 0 21  # as on a graphics card
//
// With PLAIN=1 as without one. Goes through them twice, and puts a picture of each into the folder. X and Z lead from
// the middle of the map to the player.
#include <cstdio>

#include "bench/frame_costs.h"
#include "bench/stage.h"
#include "engine/render/draw_list.h"
#include "src/World/Nature/erba_kalvo.h"
#include "src/World/render_config.h"
#include "src/World/shader_warmup.h"

namespace {

Json frames(const Stage& stage, int count) {
    FrameCosts costs;
    for (int i = 0; i < count; ++i) {
        costs.begin();
        stage.frame();
        costs.end();
    }
    Json report = Json::object();
    costs.add_to(report);
    return report;
}

void measure(const Stage& stage, QualityPreset preset) {
    RenderConfig::put(preset, main_view);
    const Json first = frames(stage, 1);
    frames(stage, 2);
    const Json rest = frames(stage, main_view.plain ? 30 : 8);
    Json report = {{"preset", name_of(preset)}, {"first_main_ms", first["main_ms"]["median"]}};
    for (const auto& [clock, costs] : rest.entries()) report.set(clock, costs["median"]);
    report.set("most_main_ms", rest["main_ms"]["most"]);
    report.set("triangles", scene_figures.triangles);
    std::puts(report.to_text().c_str());
    std::fflush(stdout);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 6) return std::fprintf(stderr, "presets CONTENT MAP WIDTH HEIGHT FOLDER [X Z]\n"), 1;
    const Vec2 size(std::atoi(arguments[3]), std::atoi(arguments[4]));
    const Stage stage(arguments[1], arguments[2], size, arguments[5]);
    if (auto grass = ErbaKalvo::crea(stage.ground(), 0, 0))
        stage.world().add(std::move(grass)).player_place = [&] {
            return std::optional(from_above(stage.player().position));
        };
    if (count > 7) stage.put_player({std::atoi(arguments[6]), std::atoi(arguments[7])});
    tree().root().add<ShaderWarmup>();  // as the game has it, before it shows a world
    for (int frame = 0; frame < 240; ++frame) stage.pass(Stage::FRAME), draw_views();
    stage.look_from(10, 200);
    frames(stage, 3);
    for (const bool again : {false, true})
        for (int preset = 0; preset <= int(QualityPreset::ULTRA); ++preset) {
            measure(stage, QualityPreset(preset));
            if (!again) stage.strip(std::string("preset_") + name_of(QualityPreset(preset)), 1, 1, 0);
        }
}
