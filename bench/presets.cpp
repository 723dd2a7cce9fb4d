// What each preset of the picture costs in a village, and how long the frame is that follows a change of it:
// presets WIDTH HEIGHT [FOLDER]
//
//     build/play/presets 1280 720          # as on a graphics card
//     PLAIN=1 build/play/presets 1280 720  # as without one
//
// Goes through them twice, and puts a picture of each into the folder.
#include <cstdio>
#include <cstdlib>
#include <fstream>

#include "bench/frame_costs.h"
#include "engine/core/tree.h"
#include "engine/data/image_files.h"
#include "engine/files/resources.h"
#include "engine/platform/window.h"
#include "engine/render/capture.h"
#include "engine/render/draw_list.h"
#include "engine/render/scene.h"
#include "src/World/render_config.h"
#include "src/World/shader_warmup.h"
#include "tests/kit/village.h"

namespace {

Json frames(Window& window, int count) {
    FrameCosts costs;
    for (int i = 0; i < count; ++i) {
        costs.begin();
        tree().frame(1.0 / 60);
        draw_views();
        draw_scene(window.pixels());
        window.show_picture();
        costs.end();
    }
    Json report = Json::object();
    costs.add_to(report);
    return report;
}

void measure(Window& window, QualityPreset preset, const std::string& folder) {
    RenderConfig::put(preset, main_view);
    const Json first = frames(window, 1);
    frames(window, 2);
    const Json rest = frames(window, main_view.plain ? 30 : 8);
    Json report = {{"preset", name_of(preset)}, {"first_process_ms", first["process_ms"]["median"]}};
    for (const auto& [clock, costs] : rest.entries()) report.set(clock, costs["median"]);
    report.set("most_process_ms", rest["process_ms"]["most"]);
    report.set("triangles", scene_figures.triangles);
    std::puts(report.to_text().c_str());
    if (folder.empty()) return;
    const Bytes png = encode_png(captured(int(window.pixels().x), int(window.pixels().y)));
    std::ofstream(folder + "/preset_" + name_of(preset) + ".png", std::ios::binary) << as_text(png);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) return std::fprintf(stderr, "presets WIDTH HEIGHT [FOLDER]\n"), 1;
    resources.open();
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Window window("Presets", {std::atoi(arguments[1]), std::atoi(arguments[2])});
    Tree tree;
    main_view = {.size = window.pixels(), .plain = std::getenv("PLAIN") != nullptr};
    build_village(tree.root(), Daytime::midday);
    tree.root().add<ShaderWarmup>();
    frames(window, 20);
    for (const bool again : {false, true})
        for (int preset = 0; preset <= int(QualityPreset::ULTRA); ++preset)
            measure(window, QualityPreset(preset), count > 3 && !again ? arguments[3] : "");
}
