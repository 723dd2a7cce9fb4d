// What light and air cost: village WIDTH HEIGHT [FOLDER [LOOK]]
//
// Draws a village at four times of day, then at midday without one feature after the other, and with the plain look
// for machines without a graphics card. Prints one JSON line for each, and puts pictures into the folder.
#include "tests/kit/village.h"

#include <cstdio>
#include <cstdlib>
#include <functional>

#include "bench/frame_costs.h"
#include "bench/save_picture.h"
#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/render/draw_list.h"
#include "engine/render/scene.h"

namespace {

// One line of the report. The name also serves as the picture's file name and is what the LOOK
// argument is matched against. The change is made to a finished village, and may set main_view as
// well.
struct Look {
    std::string name;
    Daytime daytime;
    std::function<void(Village& village)> change;
};

void draw_plainly() { main_view.plain = true, main_view.resolution = 0.5f; }

const std::vector<Look> LOOKS = {
    {"midday", Daytime::midday, [](Village&) {}},
    {"dusk", Daytime::dusk, [](Village&) {}},
    {"night", Daytime::night, [](Village&) {}},
    {"fog", Daytime::fog, [](Village&) {}},
    {"midday without shadows", Daytime::midday, [](Village& village) { village.sun.shadow.on = false; }},
    {"midday with 2 cascades", Daytime::midday, [](Village& village) { village.sun.shadow.cascades = 2; }},
    {"midday without sky", Daytime::midday, [](Village& village) { village.around.shows_sky = false; }},
    {"midday without fog", Daytime::midday, [](Village& village) { village.around.fog.on = false; }},
    {"midday with plain colours", Daytime::midday, [](Village& village) { village.around.finish = {}; }},
    {"midday with glow", Daytime::midday, [](Village& village) { village.around.finish.glow.on = true; }},
    {"midday without samples", Daytime::midday, [](Village&) { main_view.samples = 1; }},
    {"midday, plain look", Daytime::midday, [](Village&) { draw_plainly(); }},
    {"midday, plain look without shadows",
     Daytime::midday,
     [](Village& village) { draw_plainly(), village.sun.shadow.on = false; }},
    {"night, plain look", Daytime::night, [](Village&) { draw_plainly(); }},
    {"fog, plain look", Daytime::fog, [](Village&) { draw_plainly(); }},
};

// Each look gets a tree and a village of its own, so what one changes in its village can't reach
// the next.
void measure(const Look& look, Window& window, const std::string& folder) {
    Tree tree;
    // main_view is shared by all looks, so it is set anew here; otherwise the plain look or the
    // single sample of one look would stay on for those after it. This has to come before the
    // change, which may set it again.
    main_view = {.size = window.pixels()};
    Village village = build_village(tree.root(), look.daytime);
    look.change(village);
    FrameCosts costs;
    // Read after the change, since that is what may turn the plain look on. Such looks draw 2 + 30
    // frames, as do all when GALLIUM_NOOP is set; the others draw 2 + 5.
    const int warm_up = 2, measured = main_view.plain || std::getenv("GALLIUM_NOOP") ? 30 : 5;
    for (int frame = 0; frame < warm_up + measured; ++frame) {
        // The first two frames are drawn but not counted, which keeps work done only once at the
        // start out of the costs.
        if (frame >= warm_up) costs.begin();
        tree.frame(1.0 / 60);
        draw_views();
        draw_scene(window.pixels());
        window.show_picture();
        if (frame >= warm_up) costs.end();
    }
    // Saved after the last measured frame, so writing the file adds nothing to the costs.
    if (!folder.empty()) save_picture(folder + "/" + look.name + ".png", window);
    Json report = {{"look", look.name}};
    costs.add_to(report);
    report.set("draw_calls", scene_figures.draw_calls);
    report.set("triangles", scene_figures.triangles);
    std::puts(report.to_text().c_str());
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) return std::fprintf(stderr, "village WIDTH HEIGHT [FOLDER [LOOK]]\n"), 1;
    resources.open();
    // SDL reads this when its video starts, so it has to be set before the window is made. A
    // driver that the caller has chosen stays, because of the 0.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Window window("Village", {std::atoi(arguments[1]), std::atoi(arguments[2])});
    const std::string folder = count > 3 ? arguments[3] : "", wanted = count > 4 ? arguments[4] : "";
    for (const Look& look : LOOKS)
        if (look.name.find(wanted) != wanted.npos) measure(look, window, folder);
}
