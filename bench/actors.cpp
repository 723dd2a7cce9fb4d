// Shows those who live in the world, moment after moment: actors CONTENT MAP WIDTH HEIGHT FOLDER [SCENE]
//
// Each scene becomes a strip of pictures, from the left to the right and downwards, of so many pixels each.
#include <cstdio>
#include <cstdlib>
#include <fstream>

#include "engine/core/tree.h"
#include "engine/data/image_files.h"
#include "engine/files/resources.h"
#include "engine/platform/platform.h"
#include "engine/platform/window.h"
#include "engine/render/capture.h"
#include "engine/render/scene.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "src/Services/asset_registry.h"
#include "src/Services/locale.h"
#include "src/World/acqua_kalvo.h"
#include "src/World/ambiente_kalvo.h"
#include "src/World/building_loader.h"
#include "src/World/camera3d_controller.h"
#include "src/World/erba_kalvo.h"
#include "src/World/map_manager.h"
#include "src/World/player.h"
#include "src/World/terreno_kalvo.h"
#include "src/World/world_manager.h"

namespace {

constexpr double FRAME = 1.0 / 60;

class Stage {
public:
    Stage(Tree& played, Window& shown, const std::string& map, std::string folder)
        : _tree(played), _window(shown), _folder(std::move(folder)), _maps(played.root().add<MapManager>()) {
        const auto ground = _maps.load_terrain_data(map);
        _maps.current_map = map;
        _maps.current_map_data = ground;
        auto made = std::make_unique<WorldManager>(_maps);
        Environment& around = made->add(environment{});
        DirectionalLight& sun = made->add(directional_light{});
        AmbienteKalvo::applica(&around, &sun, nullptr, ground->meta["ambiente"], ground->terrain_folder);
        made->add(TerrenoKalvo::crea_nodo(ground, 0, 0));
        AcquaKalvo::crea(ground, 0, 0, *made);
        auto& objects = made->add<BuildingLoader>(_maps);
        objects.map_name = map;
        made->add(node3d{.name = "Entities"});
        made->add<Player>();
        made->add<Camera3DController>();
        made->configurare_terreno(ground);
        middle = Vec2(ground->width, ground->depth) / 2.0f;
        _world = played.root().add(std::move(made));
        objects.player_place = [this] { return std::optional(Vec2(player().position.x, player().position.z)); };
        put_player({0, 0});
        objects.load_and_spawn();
        while (!objects.completato) pass(FRAME);
    }

    WorldManager& world() const { return *_world; }
    Player& player() const { return *world().player_node; }
    Camera3DController& view() const { return *world().child<Camera3DController>(); }
    Vec2 middle;  // all places count from here

    void put_player(Vec2 place) const { world().set_player_position(middle.x + place.x, middle.y + place.y); }
    Entity& put(u32 vid, EntityType type, int vnum, Vec2 place, const std::string& name) const {
        const int char_type = type == EntityType::PLAYER ? 6 : type == EntityType::NPC ? 1 : 0;
        const EntitySpawnRecord record = {.name = name, .type = type, .vnum = vnum, .char_type = char_type};
        world().spawn_entity(vid, middle.x + place.x, middle.y + place.y, record);
        return *world().get_entity(vid);
    }
    void send(u32 vid, Vec2 place, int duration = 0) const {
        world().move_entity(vid, middle.x + place.x, middle.y + place.y, duration);
    }
    void walk(Vec2 place) const {
        world().click_target = {middle.x + place.x, 0, middle.y + place.y};
        world().click_moving = true;
    }

    void pass(double seconds) const {
        for (double passed = 0; passed < seconds - FRAME / 2; passed += FRAME) _tree.frame(FRAME);
    }
    void strip(const std::string& name, int columns, int pictures, double between) const {
        const int width = int(_window.pixels().x), height = int(_window.pixels().y);
        Image all(columns * width, (pictures + columns - 1) / columns * height);
        for (int i = 0; i < pictures; ++i) {
            draw_views();
            draw_scene(_window.pixels());
            all.put(captured(width, height).as(all.pixels), i % columns * width, i / columns * height);
            _window.show_picture();
            pass(between);
        }
        const Bytes png = encode_png(all);
        std::ofstream(_folder + "/" + name + ".png", std::ios::binary) << as_text(png);
    }

private:
    Tree& _tree;
    Window& _window;
    const std::string _folder;
    MapManager& _maps;
    Ref<WorldManager> _world;
};

// ---- Scenes ----

void close_up(const Stage& stage, float distance, float yaw, float pitch = 12) {
    stage.view().distanza_zoom = distance;
    stage.view().rotazione_y = yaw;
    stage.view().rotazione_x = -pitch;
    stage.pass(0.1);
}

void square(const Stage& stage) {
    stage.player().set_player_data({.name = "Arvid", .race = 0});
    stage.player().equip_weapon(40);
    stage.put(1, EntityType::NPC, 9001, {-3, -4}, "Herbalist");
    stage.put(2, EntityType::NPC, 9002, {3, -5}, "Smith");
    stage.put(3, EntityType::PLAYER, 3, {5, -2}, "Mirela").equip_weapon(120);
    stage.put(4, EntityType::PLAYER, 5, {-6, -1}, "Tobin").equip_weapon(60);
    stage.put(5, EntityType::MONSTER, 102, {0, -7}, "Wolf");
    stage.pass(1);
    stage.strip("square", 1, 1, 0);
    close_up(stage, 7, 30);
    stage.strip("square_near", 2, 4, 0.3);
}

void walk(const Stage& stage) {
    close_up(stage, 6, 90, 8);
    stage.walk({0, 6});
    stage.strip("walk", 4, 16, 0.07);
}

void fight(const Stage& stage) {
    const Vec2 here = {stage.player().position.x - stage.middle.x, stage.player().position.z - stage.middle.y};
    stage.put(20, EntityType::MONSTER, 102, here + Vec2(8, 0), "Wolf");
    stage.pass(0.5);
    close_up(stage, 7, 0, 10);
    stage.send(20, here + Vec2(1.5f, 0), 1500);
    stage.strip("fight_comes", 4, 8, 0.25);
    stage.player().turn_to({1, 0, 0});
    stage.world().entity_attack(20);
    stage.pass(0.3);
    stage.world().entity_damage(stage.world().player_id, 10, 0);
    stage.strip("fight_hits", 4, 8, 0.12);
    stage.world().entity_damage(20, 30, 0);
    stage.strip("fight_hit", 4, 4, 0.1);
    stage.world().entity_dead(20);
    stage.strip("fight_dies", 4, 8, 0.15);
    stage.world().remove_entity_fade(20);
    stage.strip("fight_fades", 4, 4, 0.2);
}

void ride(const Stage& stage) {
    Player& player = stage.player();
    player.equip_mount(20030);
    close_up(stage, 7, 90, 8);
    stage.strip("ride_waits", 2, 2, 0.4);
    stage.walk({0, -8});
    stage.strip("ride", 4, 8, 0.08);
    player.equip_mount(0);
    stage.pass(0.3);
    stage.strip("ride_ends", 1, 1, 0);
}

void hill(const Stage& stage) {
    const Vec2 slope = stage.middle * Vec2(0.24f);
    stage.world().click_moving = false;
    stage.put_player(slope);
    stage.put(30, EntityType::MONSTER, 103, slope + Vec2(2, -6), "Boar");
    stage.put(31, EntityType::PLAYER, 2, slope + Vec2(-2, -6), "Ilva");
    stage.pass(3);
    close_up(stage, 9, 60, 15);
    stage.send(30, slope + Vec2(2, 4));
    stage.send(31, slope + Vec2(-2, 4));
    stage.strip("hill", 4, 12, 0.2);
}

const std::map<std::string, void (*)(const Stage& stage)> SCENES = {
    {"a_square", square},
    {"b_walk", walk},
    {"c_fight", fight},
    {"d_ride", ride},
    {"e_hill", hill},
};

}  // namespace

int main(int count, char** arguments) {
    if (count < 6) return std::fprintf(stderr, "actors CONTENT MAP WIDTH HEIGHT FOLDER [SCENE]\n"), 1;
    resources.open();
    resources.mount(arguments[1]);
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Window window("Actors", {std::atoi(arguments[3]), std::atoi(arguments[4])});
    Tree tree;
    main_view = {.size = window.pixels(), .plain = std::getenv("PLAIN") != nullptr};
    tree.add_services<Locale, AssetRegistry>();
    const Stage stage(tree, window, arguments[2], arguments[5]);
    for (const auto& [name, play] : SCENES)
        if (count < 7 || name == arguments[6]) play(stage);
}
