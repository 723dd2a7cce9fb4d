// Shows effects in motion, one in each row, around somebody who is 1.8 m tall:
//
//     effect_sheet sheet.png CONTENT WIDTH HEIGHT SECONDS[:BETWEEN] EFFECT...
//
// The pictures are so many metres wide and high; eight of them follow each other, BETWEEN seconds apart, after the
// effect has played for SECONDS. An effect is a path of the content's index, or the end of one: "stun.mse". With
// "bone=EFFECT" it hangs on a bone: "Bip01 Head=stun.mse". After a mere "=" it plays alone,
// and "fly=16" is a thing that flies across, as the server numbers them.
#include <cstdio>
#include <cstdlib>

#include "bench/save_picture.h"
#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/render/scene.h"
#include "engine/scene/camera.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "src/Services/asset_io.h"
#include "src/World/Actors/entity.h"
#include "src/World/Effects/effetti_attore.h"
#include "src/World/Effects/volo_kalvo.h"

namespace {

constexpr int PICTURES = 8;
constexpr float PIXELS_PER_ROW = 1760;
constexpr double FRAME = 1.0 / 60;

std::string full_path(const std::string& end) {
    for (const auto& [path, _] : AssetIO::read_json("Assets/EffettiKalvo/effetti.json").entries())
        if (path.ends_with(end)) return path;
    std::fprintf(stderr, "there is no effect %s\n", end.c_str());
    return end;
}

void pass(double seconds) {
    for (double passed = 0; passed < seconds - FRAME / 2; passed += FRAME) tree().frame(FRAME);
}

Node* play(const std::string& wanted, const std::optional<std::string>& how, Actor& somebody, float width) {
    Node& world = tree().root();
    if (how != "fly") {
        const std::string path = full_path(wanted);
        if (how == "") return EffettiAttore::nel_mondo(world, path, {});
        return EffettiAttore::di(somebody).aggancia(path, how.value_or(""));
    }
    const auto end = [&](float x) -> Node3D& { return world.add(node3d{.position = {x * width, 0.2f, 0}}); };
    auto flight = VoloKalvo::crea(std::atoi(wanted.c_str()), &end(-0.45f), &end(0.4f));
    return flight ? &world.add(std::move(flight)) : nullptr;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 7) return std::fprintf(stderr, "effect_sheet PICTURE CONTENT WIDTH HEIGHT SECONDS EFFECT...\n"), 1;
    const Vec2 metres(std::atof(arguments[3]), std::atof(arguments[4]));
    const std::string times = arguments[5];
    const double first = std::atof(times.c_str());
    const double between = times.find(':') == times.npos ? 0.1 : std::atof(times.c_str() + times.find(':') + 1);
    resources.open();
    resources.mount(arguments[2]);
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const int width = int(PIXELS_PER_ROW / PICTURES), height = int(float(width) * metres.y / metres.x);
    Window window("Effects", glm::ivec2(width, height));
    main_view = {.size = window.pixels(), .plain = std::getenv("PLAIN") != nullptr};
    if (main_view.plain) main_view.resolution = 0.5f;

    Tree tree;
    Node& world = tree.root();
    environment air = {.background = {0.42f, 0.5f, 0.58f}, .shows_sky = false, .ambient = {0.52f, 0.55f, 0.62f}};
    air.finish = {.tones = Finish::Tones::filmic, .white = 6};
    world.add(air);
    world.add(directional_light{.color = {0.85f, 0.78f, 0.66f}}).look_at({0.5f, -0.75f, -0.8f});
    const auto meadow = make_material(standard_material{.color = {0.3f, 0.36f, 0.2f}});
    world.add(mesh_node{.mesh = make_mesh({plane_surface({60, 60})}), .material = meadow});
    // From above, as one plays.
    world
        .add(camera{.position = {0, metres.y / 2 + 6, 12}, .field_of_view = 2 * glm::degrees(std::atan(metres.y / 27))})
        .look_at({0, metres.y / 2 - 0.4f, 0});

    Image all(width * PICTURES, height * (count - 6));
    for (int row = 0; row < count - 6; ++row) {
        Entity& somebody = world.add<Entity>(1);
        pass(0.5);
        const std::string wish = arguments[row + 6];
        const size_t split = wish.find('=');
        const std::string bone = split == wish.npos ? "" : wish.substr(0, split);
        somebody.visible = split != 0 && bone != "fly";
        const Ref<Node> played = play(
            wish.substr(split + 1),
            split == wish.npos ? std::nullopt : std::optional(bone),
            somebody,
            metres.x
        );
        pass(first);
        for (int i = 0; i < PICTURES; ++i) {
            draw_scene(window.pixels());
            all.put(captured(width, height).as(all.pixels), i * width, row * height);
            window.show_picture();
            pass(between);
        }
        somebody.free();
        if (played) played->free();
    }
    save_picture(arguments[1], all);
}
