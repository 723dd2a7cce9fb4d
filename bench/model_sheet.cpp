// Shows models as the client draws them, side by side in one picture:
//
//     model_sheet sheet.png COLUMNS WIDTH HEIGHT VIEW...
//
// Each view gets a cell so many metres wide and high, and is written FILE[:TURN[:CLIP[:PART[:BONE=FILE...]]]]: the
// model, how many degrees it is turned, the clip and how far into it (0 to 1), and what hangs on its bones. FILE#CLIP
// takes the clip from another model. A height like 1.4-1.9 shows one row of views between these metres: faces, say.
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "bench/save_picture.h"
#include "engine/core/tree.h"
#include "engine/files/read_file.h"
#include "engine/files/resources.h"
#include "engine/render/scene.h"
#include "engine/scene/camera.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/model.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Services/metre.h"

namespace {

constexpr float PIXELS_PER_METRE = 1200;

float number(std::string_view text) { return read_number<float>(text).value_or(0); }

std::shared_ptr<const Model> read(std::string_view path) {
    const auto model = read_model(read_file(path).value_or(Bytes()), std::string(path));
    return model ? model : std::make_shared<Model>();
}

void show(Node& world, std::string_view view, Vec3 place) {
    std::vector<std::string_view> parts = split(view, ':');
    parts.resize(std::max<size_t>(parts.size(), 4));
    Node3D& holder = world.add(node3d{
        .position = place,
        .rotation = turn_y(glm::radians(number(parts[1]))),
        .scale = Vec3(CENTIMETRE),
    });
    Node3D& model = holder.add(read(parts[0])->instance());
    for (size_t i = 4; i < parts.size(); ++i) {
        const std::vector<std::string_view> held = split(parts[i], '=');
        Skeleton* skeleton = model.descendant<Skeleton>();
        if (!skeleton || held.size() != 2) continue;
        auto thing = read(held[1])->instance();
        thing->rotation = turn_x(float(M_PI_2));
        skeleton->add(bone_attachment{.bone = std::string(held[0])}(std::move(thing)));
    }
    if (parts[2].empty()) return;
    const std::vector<std::string_view> clip = split(parts[2], '#');
    AnimationPlayer* player = model.descendant<AnimationPlayer>();
    if (!player) player = &model.add<AnimationPlayer>();
    if (clip.size() > 1) player->clips = read(clip[0])->clips;
    player->updating = false;
    const std::string name(clip.back());
    if (!player->play(name)) std::fprintf(stderr, "there is no clip %s\n", name.c_str());
    else player->seek(number(parts[3]) * player->clips->find(name)->length);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 6) return std::fprintf(stderr, "model_sheet PICTURE COLUMNS WIDTH HEIGHT VIEW...\n"), 1;
    const int columns = std::atoi(arguments[2]), views = count - 5, rows = (views + columns - 1) / columns;
    const float width = number(arguments[3]);
    const std::vector<std::string_view> heights = split(arguments[4], '-');
    const float low = heights.size() > 1 ? number(heights[0]) : -0.08f;
    const float height = number(heights.back()) - (heights.size() > 1 ? low : 0);
    const Vec2 size = Vec2(width * columns, height * rows);

    resources.open();
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const float scale = std::min(PIXELS_PER_METRE, 1400 / std::max(size.x, size.y));
    Window window("Models", glm::ivec2(size * scale));
    main_view = {.size = window.pixels()};
    Tree tree;
    Node& world = tree.root();
    for (int i = 0; i < views; ++i)
        show(world, arguments[i + 5], {width * (i % columns + 0.5f), height * (rows - 1 - i / columns) - low, 0});
    world.add(environment{.background = {0.42f, 0.5f, 0.58f}, .shows_sky = false, .ambient = {0.52f, 0.55f, 0.62f}});
    world.add(directional_light{.color = {0.85f, 0.78f, 0.66f}}).look_at({0.5f, -0.75f, -0.8f});
    // From slightly above, as one plays.
    world.add(camera{.position = {size.x / 2, size.y / 2 + 5, 50}, .far = 120, .flat_height = size.y})
        .look_at({size.x / 2, size.y / 2, 0});
    for (int frame = 0; frame < 2; ++frame) {
        tree.frame(0);
        draw_scene(window.pixels());
    }
    save_picture(arguments[1], window);
}
