// A map to put actors on, for programs that show or measure them. The player's character stands in its middle, from
// where all places count.
//
//     const Stage stage("build/play/content", "map_a2", {1280, 720}, "build/pictures");
//     stage.put(1, EntityType::MONSTER, 102, {0, -7}, "Wolf");
//     stage.pass(1);
//     stage.strip("wolf", 4, 8, 0.1);  // eight pictures in rows of four, a tenth of a second apart
#pragma once

#include <cstdlib>

#include "bench/save_picture.h"
#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/render/scene.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "src/Services/asset_registry.h"
#include "src/Services/locale.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Ground/terreno_kalvo.h"
#include "src/World/Nature/acqua_kalvo.h"
#include "src/World/Nature/erba_kalvo.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/Sky/open_air.h"
#include "src/World/Sky/post_process_compositor.h"
#include "src/World/shader_warmup.h"
#include "src/World/world_manager.h"

// Owns the window, the tree and the world, and leaves its constructor only when the map's objects
// have been spawned. Places given to its methods count from the middle of the map and have _middle
// added before they reach the world. pass() moves time on without drawing, draw_picture() draws
// without moving time, and frame() does both. The methods are const although they change the
// world, since they reach it through references and leave the stage's own members as they are.
class Stage {
public:
    static constexpr double FRAME = 1.0 / 60;

    enum class Air { of_map, open };  // as the map's record says, or as the time of day and the weather want it

    Stage(
        const std::string& content, const std::string& map, Vec2 size, std::string pictures = "", Air air = Air::of_map
    )
        : _resources(content), _window("Stage", size), _folder(std::move(pictures)), _air(air) {
        // Only whether PLAIN is set counts, not its value: PLAIN=0 turns the plain look on as
        // well.
        main_view = {.size = _window.pixels(), .plain = std::getenv("PLAIN") != nullptr};
        if (main_view.plain) main_view.resolution = 0.5f;
        _tree.add_services<Locale, AssetRegistry>();
        _maps = _tree.root().add<MapManager>();
        build(map);
    }

    WorldManager& world() const { return *_world; }
    Player& player() const { return *world().player_node; }
    std::shared_ptr<const TerrainData> ground() const { return _maps->current_map_data; }
    void look_from(float distance, float yaw, float pitch = 12) const {
        auto& view = *world().child<Camera3DController>();
        view.distanza_zoom = distance;
        view.rotazione_y = yaw;
        view.rotazione_x = -pitch;
        // Six steps of time, in which the camera controller can take up the new values before the
        // next picture.
        pass(0.1);
    }

    void put_player(Vec2 place) const { world().set_player_position(_middle.x + place.x, _middle.y + place.y); }
    Entity& put(u32 vid, EntityType type, int vnum, Vec2 place, const std::string& name) const {
        // The record wants this number beside the type: 6 for players, 1 for NPCs and 0 for all
        // other types.
        const int char_type = type == EntityType::PLAYER ? 6 : type == EntityType::NPC ? 1 : 0;
        const EntitySpawnRecord record = {.name = name, .type = type, .vnum = vnum, .char_type = char_type};
        world().spawn_entity(vid, _middle.x + place.x, _middle.y + place.y, record);
        return *world().get_entity(vid);
    }
    void send(u32 vid, Vec2 place, int duration = 0) const {
        world().move_entity(vid, _middle.x + place.x, _middle.y + place.y, duration);
    }
    void walk(Vec2 place) const { world().walk_to({_middle.x + place.x, 0, _middle.y + place.y}); }
    void grow_grass() const {
        if (auto grass = ErbaKalvo::crea(ground(), 0, 0))
            world().add(std::move(grass)).player_place = [this] {
                // Asks for the player's position at each call, so the grass learns where the
                // player is now and not where it stood when the grass was made.
                return std::optional(from_above(player().position));
            };
    }
    void warm_up() const {  // as the game does before it shows a world
        constexpr int FRAMES = 320;
        tree().root().add<ShaderWarmup>();
        // 320 steps are a little over five seconds of the world's time. Only the views are drawn
        // here; the scene is not, and the window shows nothing new.
        for (int i = 0; i < FRAMES; ++i) pass(FRAME), draw_views();
    }
    // Turns a position in the world back into a place as put() takes it: an actor put at {0, -7}
    // that has not moved gives {0, -7} again.
    Vec2 place_of(const Actor& actor) const { return from_above(actor.position) - _middle; }
    Vec2 size() const { return _middle * 2.0f; }  // of the map

    void pass(double seconds) const {
        // Half a step is taken off so that rounding errors in the sum can't add a step. It also
        // rounds to the nearest number of steps: 0.1 seconds ends below 0.0917 and makes six, 0.02
        // makes one, and 0 makes none.
        for (double passed = 0; passed < seconds - FRAME / 2; passed += FRAME) tree().frame(FRAME);
    }
    void frame() const {  // as the game has it: all that happens, and the picture
        tree().frame(FRAME);
        draw_picture();
    }
    void draw_picture() const {
        draw();
        _window.show_picture();
    }
    void strip(const std::string& name, int columns, int pictures, double between) const {
        const int width = int(_window.pixels().x), height = int(_window.pixels().y);
        // Dividing before multiplying gives whole rows, with the last one perhaps partly filled:
        // five pictures in four columns make (5 + 3) / 4 = 2 rows.
        Image all(columns * width, (pictures + columns - 1) / columns * height);
        for (int i = 0; i < pictures; ++i) {
            draw();
            // Fills the rows from left to right: with four columns, picture 5 goes to column 1 of
            // row 1, both counted from 0.
            all.put(captured(width, height).as(all.pixels), i % columns * width, i / columns * height);
            _window.show_picture();
            // Time passes after the last picture too, so a following strip goes on one interval
            // later.
            pass(between);
        }
        save_picture(_folder + "/" + name + ".png", all);
    }

private:
    // The order matters: the map manager gets the ground before the world is made from it, the
    // world gets its nodes before it enters the tree, and _middle is set before the player is
    // placed by it.
    void build(const std::string& map) {
        const auto ground = _maps->load_terrain_data(map);
        _maps->current_map = map;
        _maps->current_map_data = ground;
        auto made = std::make_unique<WorldManager>(*_maps, _own_vid);
        put_open_air(*made);
        // With Air::open the map's own record is left out, and the air stays as put_open_air()
        // made it.
        if (_air == Air::of_map)
            AmbienteKalvo::applica(
                made->child<Environment>(),
                made->child<DirectionalLight>("Sole"),
                made->child<DirectionalLight>("FillLight"),
                ground->meta["ambiente"],
                ground->terrain_folder
            );
        made->add(TerrenoKalvo::crea_nodo(ground, 0, 0));
        AcquaKalvo::crea(ground, 0, 0, *made);
        auto& objects = made->add<BuildingLoader>(*_maps);
        objects.map_name = map;
        made->add(node3d{.name = "Entities"});
        made->add<Player>();
        made->add<Camera3DController>();
        made->configurare_terreno(ground);
        // On a map of 256 by 256 this is {128, 128}, so the place {0, -7} lies at 128, 121.
        _middle = Vec2(ground->width, ground->depth) / 2.0f;
        // Only the ownership moves here. The node itself stays where it is in memory, so the
        // reference to the loader above can still be used below.
        _world = _tree.root().add(std::move(made));
        _world->child<PostProcessCompositor>()->apply_bioma_of(map);
        objects.player_place = [this] { return std::optional(from_above(player().position)); };
        put_player({0, 0});
        // The loader knows whom to ask for the player's place, and the player stands in the
        // middle, before the loading begins. It then goes on over several frames, so time has to
        // pass until it reports that it is complete.
        objects.load_and_spawn();
        while (!objects.completato) pass(FRAME);
    }
    void draw() const {
        draw_views();
        draw_scene(_window.pixels());
    }

    // Comes first among the members because they are built in the order of their declaration: the
    // video driver has to be chosen before the window opens, and the content mounted before the
    // world loads from it. The 0 keeps a driver that the caller has already set.
    struct Resources {
        explicit Resources(const std::string& content) {
            setenv("SDL_VIDEODRIVER", "offscreen", 0);
            resources.open();
            resources.mount(content);
        }
    } _resources;
    // Mutable, so that the const methods can show pictures in it. Being declared before the tree,
    // it also outlives the tree and all its nodes.
    mutable Window _window;
    const std::string _folder;
    const Air _air;
    Tree _tree;
    Vec2 _middle = {};
    Ref<MapManager> _maps;
    u32 _own_vid = 0;
    Ref<WorldManager> _world;
};
