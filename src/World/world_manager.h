// The world while one plays in it: who is there, what lies on the ground, and the player's own steps and clicks.
//
//     auto world = std::make_unique<WorldManager>(gc.map_manager, gc.game_manager.player_id);
//     world->add(node3d{.name = "Entities"});
//     world->add<Player>();
//     world->add<Camera3DController>();
//     gc.world_manager = root.add(std::move(world));  // now it finds them
//     gc.world_manager->configurare_terreno(gc.map_manager.current_map_data);
//
// Places are metres in the world, heights those of the ground. Whatever is told about a VID that isn't there does
// nothing, so handlers of packets may call it at any time.
#pragma once

#include "src/World/Actors/entity.h"
#include "src/World/Ground/collisioni_kalvo.h"
#include "src/World/Ground/ground_heights.h"
#include "src/World/Ground/terrain_data.h"
#include "src/World/Player/walk.h"
#include "src/World/Player/way_there.h"

class Camera3DController;
class GroundItem;
class MapManager;
class Player;

class WorldManager : public Node3D, public EveryFrame, public RawInput, public GroundHeights {
public:
    WorldManager(MapManager& maps, u32& own_vid);

    // ---- Whom a number means ----
    Actor* actor(u32 vid);       // the player's own character too; null: nobody who is here
    Entity* get_entity(u32 id);  // all others
    bool is_own(u32 vid) const { return vid != 0 && vid == player_id; }

    // ---- The player's own character, who is never among the others ----
    u32& player_id;  // 0: not known yet. It outlives the world, so it is kept elsewhere.
    Ref<Player> player_node;
    void spawn_player(u32 id, float x, float z, const struct AvatarData& data);
    void set_player_position(float x, float z);
    Vec3 get_player_position() const;

    // ---- All others ----
    void spawn_entity(u32 id, float x, float z, const EntitySpawnRecord& data);  // who is there already only moves
    void remove_entity(u32 id);
    void remove_entity_fade(u32 id);
    void clear_entities();
    void clear_all_entities();  // and what lies on the ground
    void move_entity(u32 id, float x, float z, int duration_ms = 0);
    void sync_entity_position(u32 id, float x, float z);
    void entity_attack(u32 id);
    void entity_stun(u32 id);
    void entity_dead(u32 id);
    void entity_damage(u32 id, int damage, int flag, int damage_type = 0);
    Signal<void(Vec3 place, std::optional<Vec3> attacker)> hit;  // a blow that shows, from where it is known

    void update_entity_hp(u32 id, float hp_percent);

    std::vector<Entity*> entities() const;  // in the order in which they came
    std::vector<Entity*> get_entities_in_radius(Vec3 center, float radius, bool include_dead = false) const;
    std::vector<Entity*> get_monsters_in_radius(Vec3 center, float radius) const;
    std::vector<Entity*> get_players_in_radius(Vec3 center, float radius) const;  // the dead ones too
    Task show_aoe_indicator(Vec3 center, float radius, Color color = {1, 0, 0, 0.3f}, double duration = 1);

    // ---- The ground, and what lies on it ----
    void configurare_terreno(std::shared_ptr<const TerrainData> ground);
    float calcola_altezza_terreno(float x, float z) const override;  // 0 without any
    bool is_water(Vec3 place) const;
    bool is_free_way(Vec3 from, Vec3 to);  // the player's character touches nothing if it walks straight on
    void spawn_ground_item(u32 vid, float x, float z, const std::string& item_name, int vnum);
    void remove_ground_item(u32 vid);
    GroundItem* ground_item(u32 vid) const;
    std::vector<GroundItem*> ground_items() const;

    // ---- The player's steps ----
    Vec3 move_direction = {};  // that keys and stick ask for; of length 1, or zero
    bool is_moving = false;
    Walk walk_to(Vec3 place);   // around what stands between
    Vec3 click_target = {};     // where he walks by himself; set without walk_to, it leads straight into walls
    bool click_moving = false;  // that he does. Whoever wants him to stop sets it to false.
    Vec2 analog_move = {};      // the stick: to the right, and down
    bool touch_mode = false;
    Signal<void(float x, float z)> player_moved;  // with every step that he wants to make

    // ---- The player's clicks ----
    Signal<void(u32 vid)> entity_clicked;
    Signal<void(u32 vid)> ground_item_clicked;
    Signal<void(Vec3 place)> ground_clicked;  // further away than a step
    void handle_tap(Vec2 screen_pos) { click(screen_pos); }
    std::optional<u32> entita_sotto(Vec2 screen_pos) const;
    void _tab_target();
    std::optional<u32> mostro_piu_vicino(float max_dist = 50) const;

    // ---- What stopped the last step, and what finding that out costs ----
    std::string ultimo_esito_collisione;
    i64 costo_collisioni_us = 0, costo_collisioni_max_us = 0, costo_collisioni_tot_us = 0, passi_collisioni = 0;

private:
    struct Entry {
        u32 id;
        Ref<Entity> actor;
    };
    struct Pointed {  // what lies under a point of the screen
        Entity* actor = nullptr;
        GroundItem* item = nullptr;
        Vec3 place = {};
    };

    void entered() override;
    void update(double delta) override;
    StaticBody* ground_body() const override;
    Vec3 on_ground(float x, float z) const { return {x, calcola_altezza_terreno(x, z), z}; }
    void hide_far_actors();

    // ---- player_steps.cpp ----
    void read_movement();
    void walk(Player& player, double delta);
    void move_player(Player& player, double delta);
    Vec3 wanted_velocity(Player& player, double delta);
    Vec3 possible_velocity(Player& player, Vec3 wanted, double delta);
    void step(Player& player, Vec3 velocity, double delta);
    CollisioniKalvo& things();

    // ---- player_clicks.cpp ----
    bool raw_key(const KeyEvent& event) override;
    bool raw_pointer(const PointerEvent& event) override;
    std::optional<Pointed> pointed_at(Vec2 screen_pos) const;
    void click(Vec2 screen_pos);
    void hover(Vec2 screen_pos);

    MapManager& _maps;
    Ref<Node3D> _container;
    Ref<Camera3DController> _camera;
    std::vector<Entry> _entities;
    std::map<u32, Ref<GroundItem>> _ground_items;
    std::shared_ptr<const TerrainData> _ground;
    CollisioniKalvo _no_objects;
    WayThere _way;
    Vec2 _screen_direction = {};
    double _last_delta = 0;
    double _to_hover = 0;
    double _since_hiding = 0;
    double _since_sweep = 0;
    std::optional<u32> _last_tab_target;
};
