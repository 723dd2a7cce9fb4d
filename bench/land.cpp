// What a map looks like and costs, without its people: land CONTENT MAP WIDTH HEIGHT [FOLDER [AIR]]
//
// Draws it from several places, with the map's own air or that of Assets/Ambienti/AIR. Prints a JSON line for each, and
// puts pictures into the folder.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <glm/common.hpp>

#include "bench/frame_costs.h"
#include "engine/core/tree.h"
#include "engine/data/image_files.h"
#include "engine/files/resources.h"
#include "engine/platform/platform.h"
#include "engine/platform/window.h"
#include "engine/render/capture.h"
#include "engine/render/draw_list.h"
#include "engine/render/scene.h"
#include "engine/scene/camera.h"
#include "src/Services/asset_io.h"
#include "src/World/acqua_kalvo.h"
#include "src/World/ambiente_kalvo.h"
#include "src/World/building_loader.h"
#include "src/World/erba_kalvo.h"
#include "src/World/map_manager.h"
#include "src/World/terreno_kalvo.h"

namespace {

struct Place {
    std::string name;
    Vec2 stands, looks_at;  // parts of the map
    float above = 3;        // the ground, in metres
};
const std::vector<Place> PLACES = {
    {"square", {0.5f, 0.53f}, {0.5f, 0.45f}},
    {"shore", {0.46f, 0.46f}, {0.36f, 0.38f}},
    {"hill", {0.62f, 0.62f}, {0.45f, 0.45f}, 25},
    {"path", {0.5f, 0.6f}, {0.51f, 0.5f}},
    {"mountains", {0.3f, 0.6f}, {0.05f, 0.65f}, 6},
    {"sky", {0.5f, 0.5f}, {0.5f, 0.4f}, 1},
    {"at the feet", {0.49f, 0.5f}, {0.493f, 0.497f}, 2.5f},
};

class Land {
public:
    Land(Node& world, const std::string& map, const std::string& air)
        : _maps(world.add<MapManager>()), _data(_maps.load_terrain_data(map)) {
        _maps.current_map = map;
        _maps.current_map_data = _data;
        Environment& around = world.add(environment{});
        DirectionalLight& sun = world.add(directional_light{});
        const std::string preset = "Assets/Ambienti/" + air;
        const Json record = air.empty() ? _data->meta["ambiente"]
                                        : AssetIO::read_json(preset + "/ambiente.json")["ambiente"];
        AmbienteKalvo::applica(&around, &sun, nullptr, record, air.empty() ? _data->terrain_folder : preset);
        _body = world.add(TerrenoKalvo::crea_nodo(_data, 0, 0));
        _eye = world.add(camera{.field_of_view = 60, .near = 0.2f, .far = std::max(150.0f, around.fog.end + 20)});
        AcquaKalvo::crea(_data, 0, 0, world);
        const auto player = [this] { return std::optional(Vec2(_eye->position.x, _eye->position.z)); };
        if (auto grass = ErbaKalvo::crea(_data, 0, 0)) world.add(std::move(grass)).player_place = player;
        _objects = world.add<BuildingLoader>(_maps);
        _objects->map_name = map;
        _objects->player_place = player;
        look_from(PLACES[0]);
        _objects->load_and_spawn();
    }

    void walk_to(Vec2 part) { look_from({"", part, part + Vec2(0.05f, 0.02f)}); }
    void look_from(const Place& place) {
        const auto on_ground = [&](Vec2 part) {
            const Vec2 at = part * Vec2(_data->width, _data->depth);
            return Vec3(at.x, ground_height(_body->shape, at).value_or(0), at.y);
        };
        _eye->position = on_ground(place.stands) + UP * place.above;
        _eye->look_at(place.name == "sky" ? _eye->position + Vec3(0.3f, 0.45f, -1) : on_ground(place.looks_at) + UP);
    }

    bool complete() const { return _objects->completato; }

private:
    MapManager& _maps;
    std::shared_ptr<TerrainData> _data;
    Ref<BuildingLoader> _objects;
    Ref<TerrainBody> _body;
    Ref<Camera> _eye;
};

double milliseconds() { return double(platform.microseconds()) / 1000; }

// From end to end at 30 metres a second. Set GALLIUM_NOOP=1 to leave out what the graphics card would do.
void measure_walk(Land& land, Tree& tree, Vec2 pixels) {
    constexpr int SETTLING = 90, FRAMES = 1800;
    FrameCosts costs;
    for (int frame = -SETTLING; frame < FRAMES; ++frame) {
        if (frame == 0) costs = {};
        costs.begin();
        land.walk_to(glm::mix(Vec2(0.1f, 0.25f), Vec2(0.95f, 0.75f), float(std::max(frame, 0)) / FRAMES));
        tree.frame(1.0 / 60);
        draw_scene(pixels);
        costs.end();
    }
    Json report = {{"walk", FRAMES}};
    costs.add_to(report);
    std::puts(report.to_text().c_str());
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 5) return std::fprintf(stderr, "land CONTENT MAP WIDTH HEIGHT [FOLDER [AIR]]\n"), 1;
    resources.open();
    resources.mount(arguments[1]);
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Window window("Land", {std::atoi(arguments[3]), std::atoi(arguments[4])});
    Tree tree;
    main_view = {.size = window.pixels(), .plain = std::getenv("PLAIN") != nullptr};
    const double before = milliseconds();
    Land land(tree.root(), arguments[2], count > 6 ? arguments[6] : "");
    std::printf("{\"built_ms\": %.1f}\n", milliseconds() - before);
    while (!land.complete()) tree.frame(1.0 / 60);
    std::printf("{\"complete_ms\": %.1f}\n", milliseconds() - before);

    for (const Place& place : PLACES) {
        land.look_from(place);
        for (int frame = 0; frame < 90; ++frame) tree.frame(1.0 / 60);  // grass grows, areas come and go
        FrameCosts costs;
        const double begin = milliseconds();
        double first = 0;
        for (int frame = 0; frame < 4; ++frame) {
            if (frame > 0) costs.begin();
            tree.frame(1.0 / 60);
            draw_views();
            draw_scene(window.pixels());
            window.show_picture();
            if (frame == 0) first = milliseconds() - begin;
            else costs.end();
        }
        Json report = {{"place", place.name}, {"first_ms", first}, {"triangles", scene_figures.triangles}};
        report.set("draw_calls", scene_figures.draw_calls);
        costs.add_to(report);
        std::puts(report.to_text().c_str());
        if (count < 6) continue;
        const Bytes png = encode_png(captured(int(window.pixels().x), int(window.pixels().y)));
        std::ofstream(arguments[5] + ("/" + place.name) + ".png", std::ios::binary) << as_text(png);
    }
    if (std::getenv("GALLIUM_NOOP")) measure_walk(land, tree, window.pixels());
}
