// What a crowd of animated figures costs: crowd CHARACTERS WIDTH HEIGHT [PICTURE.png]
//
//     for n in 75 150 300 600; do
//         GALLIUM_NOOP=1 build/play/crowd $n 1280 720       # the engine's own part: the driver draws nothing
//         GALLIUM_NOOP=1 build/play/crowd_bare $n 1280 720  # the least that any program needs for it
//     done
#include <cstdio>
#include <cstdlib>

#include "bench/frame_costs.h"
#include "bench/save_picture.h"
#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "engine/render/scene.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/model.h"
#include "tests/kit/figure_file.h"

namespace {

// Draws a crowd of walking figures into an offscreen window and prints the costs as one line of
// JSON. build_world fills the tree once with camera, light, fog, ground and figures; after that
// every frame advances the tree, draws and shows the picture. FrameCosts encloses whole frames,
// but only after the warm-up.
void build_world(Node& root, int characters) {
    root.add(camera{.position = {0, 6.5f, 17.5f}, .field_of_view = 55}).look_at({0, 0, -4});
    root.add(directional_light{}).look_at({-1, -2, -1});
    const Color haze = {0.7f, 0.75f, 0.8f};
    root.add(environment{
        .background = haze,
        .ambient = {0.4f, 0.4f, 0.45f},
        .fog = {.on = true, .color = haze, .begin = 25, .end = 110},
    });
    const auto grass = make_material(standard_material{.color = {0.35f, 0.45f, 0.2f}});
    root.add(mesh_node{.mesh = make_mesh({plane_surface({200, 200})}), .material = grass});

    const auto model = read_model(figure_file(), "figure.glb");
    // Set on the clips of the model, before its instances play them; a walk that ended would leave
    // the figures standing still.
    model->clips->find("walk")->loops = true;
    for (int i = 0; i < characters; ++i) {
        Node3D& figure = root.add(model->instance());
        // Fifteen to a row, 1.5 apart and centred, with rows 2.4 apart going away from the camera:
        // figure 16 stands at x = -9, z = 3.6.
        figure.position = {(i % 15 - 7) * 1.5f, 0, 6 - i / 15 * 2.4f};
        auto& player = *figure.descendant<AnimationPlayer>();
        player.play("walk");
        // Only the fraction counts, so figure 3 starts at 0.11 s. Neighbours are thus in different
        // poses.
        player.seek(i * 0.37 - int(i * 0.37));
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 4) return std::fprintf(stderr, "crowd CHARACTERS WIDTH HEIGHT\n"), 1;
    const int characters = std::atoi(arguments[1]);
    resources.open();
    // Needed before the window is opened. The final 0 leaves a driver that is already set in the
    // environment as it is.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Window window("Crowd", {std::atoi(arguments[2]), std::atoi(arguments[3])});
    Tree tree;
    build_world(tree.root(), characters);
    main_view.size = window.pixels();
    suit_main_view(platform.graphics);
    // Applied last, so that a given COARSE stands whatever suit_main_view chose.
    if (const char* coarse = std::getenv("COARSE")) main_view.coarse = float(std::atof(coarse));

    FrameCosts costs;
    // 360 frames in all, of which the first 60 go unmeasured, so that work done only at the start
    // doesn't count.
    constexpr int WARM_UP = 60, MEASURED = 300;
    for (int frame = 0; frame < WARM_UP + MEASURED; ++frame) {
        if (frame >= WARM_UP) costs.begin();
        tree.frame(1.0 / 60);
        draw_views();
        draw_scene(window.pixels());
        window.show_picture();
        if (frame >= WARM_UP) costs.end();
    }
    // After the loop, so that saving the picture is in no frame's cost.
    if (count > 4) save_picture(arguments[4], window);
    Json report = {{"characters", characters}};
    costs.add_to(report);
    report.set("draw_calls", scene_figures.draw_calls);
    report.set("peak_mb", double(platform.memory().peak) / 1e6);
    std::puts(report.to_text().c_str());
}
