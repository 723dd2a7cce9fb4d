// What a map looks like and costs, without its people: land CONTENT MAP WIDTH HEIGHT [FOLDER [AIR]]
//
// Draws it as a player sees it from several places, with the map's own air or that of Assets/Ambienti/AIR. Prints a
// JSON line for each, and puts pictures into the folder. PLAIN=1 is for machines without a graphics card, PARTS=1 tells
// what each part of the map costs, and WALK=3600 walks through the map in so many frames. ARRIVAL="512 514" only draws
// what the game shows first to somebody who arrives there.
#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <glm/common.hpp>
#include <sstream>

#include "bench/frame_costs.h"
#include "bench/save_picture.h"
#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "engine/render/scene.h"
#include "engine/scene/camera.h"
#include "src/Services/asset_io.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Ground/terreno_kalvo.h"
#include "src/World/Nature/acqua_kalvo.h"
#include "src/World/Nature/erba_kalvo.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Sky/ambiente_kalvo.h"

namespace {

struct Place {
    std::string name;
    Vec2 stands, looks_at;   // metres from the map's corner
    float distance = 15.5f;  // of the eye from the player
    float pitch = 12;        // degrees that it looks down
};
const std::vector<Place> PLACES = {
    {"gate", {512, 606}, {512, 514}, 18, 7},
    {"square", {512, 520}, {513, 480}, 20, 9},
    {"shore", {478, 484}, {415, 402}, 16, 8},
    {"hill", {592, 532}, {500, 500}, 20, 7},
    {"at the inn", {514, 494}, {500, 480}, 12, 4},
    {"woods", {575, 585}, {510, 510}, 25, 14},
    {"usual", {512, 520}, {513, 480}, 15.5f, 27},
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
        _eye = world.add(camera{.field_of_view = 30, .near = 1, .far = std::max(150.0f, around.fog.end + 20)});
        AcquaKalvo::crea(_data, 0, 0, world);
        const auto player = [this] { return std::optional(_player); };
        if (auto grass = ErbaKalvo::crea(_data, 0, 0)) world.add(std::move(grass)).player_place = player;
        _objects = world.add<BuildingLoader>(_maps);
        _objects->map_name = map;
        _objects->player_place = player;
        look_from(PLACES[0]);
        _objects->load_and_spawn();
    }

    void walk_to(Vec2 place) { look_from({"", place, place + Vec2(50, 20)}); }
    void look_from(const Place& place) {
        const auto on_ground = [&](Vec2 at) { return Vec3(at.x, ground_height(_body->shape, at).value_or(0), at.y); };
        _player = place.stands;
        const Vec2 ahead = glm::normalize(place.looks_at - place.stands);
        const float pitch = glm::radians(place.pitch);
        const Vec3 target = on_ground(place.stands) + UP * 1.2f;
        const Vec3 back = Vec3(-ahead.x, 0, -ahead.y) * std::cos(pitch) + UP * std::sin(pitch);
        _eye->position = target + back * place.distance;
        _eye->position.y = std::max(_eye->position.y, on_ground({_eye->position.x, _eye->position.z}).y + 1);
        _eye->look_at(target);
        _eye->subject = target;
        shader_globals["kalvo_pos_personaggio"] = on_ground(place.stands);
    }

    bool complete() const { return _objects->completato; }

private:
    MapManager& _maps;
    std::shared_ptr<TerrainData> _data;
    Ref<BuildingLoader> _objects;
    Ref<TerrainBody> _body;
    Ref<Camera> _eye;
    Vec2 _player = {};
};

std::vector<Place> places() {
    const char* arrival = std::getenv("ARRIVAL");
    if (!arrival) return PLACES;
    Vec2 at = {};
    std::istringstream(arrival) >> at.x >> at.y;
    return {{"arrival", at, at - Vec2(0, 10), 15.5f, 27}};
}

double milliseconds() { return double(platform.microseconds()) / 1000; }

void draw_frame(Tree& tree, Window& window) {
    tree.frame(1.0 / 60);
    draw_views();
    draw_scene(window.pixels());
    window.show_picture();
}

FrameCosts measure(Tree& tree, Window& window) {
    FrameCosts costs;
    for (int frame = 0; frame < (main_view.plain ? 15 : 1); ++frame) {
        costs.begin();
        draw_frame(tree, window);
        costs.end();
    }
    return costs;
}

// What is left without each of them, and without all.
void measure_parts(Tree& tree, Window& window) {
    std::vector<Node3D*> parts;
    for (Node3D* part : tree.root().children<Node3D>())
        if (!dynamic_cast<Camera*>(part) && !dynamic_cast<Environment*>(part)) parts.push_back(part);
    const auto measure_without = [&](const std::string& what) {
        Json report = {{"without", what}};
        measure(tree, window).add_to(report);
        report.set("triangles", scene_figures.triangles);
        std::puts(report.to_text().c_str());
    };
    for (Node3D* part : parts) {
        part->visible = false;
        measure_without(part->name);
        part->visible = true;
    }
    for (Node3D* part : parts) part->visible = false;
    measure_without("everything");
    for (Node3D* part : parts) part->visible = true;
}

double megabytes() {  // of memory in use
    const struct mallinfo2 memory = mallinfo2();
    return double(memory.uordblks + memory.hblkhd) / 1e6;
}

// Three times there and back. GALLIUM_NOOP=1 leaves out what the graphics card would do, but then memory that was given
// to it never comes back.
void measure_walk(Land& land, Tree& tree, Window& window, int frames) {
    constexpr int ROUNDS = 3, SETTLING = 90;
    land.walk_to({100, 250});
    for (int frame = 0; frame < SETTLING; ++frame) draw_frame(tree, window);
    for (int round = 0; round < ROUNDS; ++round) {
        FrameCosts costs;
        for (int frame = 0; frame < frames; ++frame) {
            const float part = 1 - std::abs(2 * float(frame) / float(frames) - 1);
            costs.begin();
            land.walk_to(glm::mix(Vec2(100, 250), Vec2(970, 770), part));
            draw_frame(tree, window);
            costs.end();
        }
        Json report = {{"round", round + 1}, {"megabytes", megabytes()}};
        costs.add_to(report);
        std::puts(report.to_text().c_str());
    }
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
    if (main_view.plain) main_view.resolution = 0.5f;
    const double before = milliseconds();
    Land land(tree.root(), arguments[2], count > 6 ? arguments[6] : "");
    std::printf("{\"built_ms\": %.1f}\n", milliseconds() - before);
    while (!land.complete()) tree.frame(1.0 / 60);
    std::printf("{\"complete_ms\": %.1f}\n", milliseconds() - before);

    for (const Place& place : places()) {
        land.look_from(place);
        for (int frame = 0; frame < 90; ++frame) tree.frame(1.0 / 60);  // grass grows, areas come and go
        const double begin = milliseconds();
        draw_frame(tree, window);
        Json report = {{"place", place.name}, {"first_ms", milliseconds() - begin}};
        measure(tree, window).add_to(report);
        report.set("triangles", scene_figures.triangles);
        report.set("draw_calls", scene_figures.draw_calls);
        std::puts(report.to_text().c_str());
        if (count > 5) save_picture(arguments[5] + ("/" + place.name) + ".png", window);
        if (std::getenv("PARTS")) measure_parts(tree, window);
    }
    if (const char* frames = std::getenv("WALK")) measure_walk(land, tree, window, std::atoi(frames));
}
