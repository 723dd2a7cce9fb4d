// Somebody whom the server has told about: another player, a monster, a merchant, a pet. Who makes one says who it is,
// and then puts it into the world:
//
//     auto wolf = std::make_unique<Entity>(vid);
//     wolf->entity_type = EntityType::MONSTER;
//     wolf->entity_vnum = 101;
//     world.add(std::move(wolf)).move_to(12, 30, 500);
//
// What its state forbids just doesn't happen.
#pragma once

#include <deque>

#include "engine/core/wait.h"
#include "engine/scene/sprite3d.h"
#include "src/World/Actors/actor.h"

class GroundHeights;

enum class EntityType { PLAYER, MONSTER, NPC, ITEM };
enum class EntityState { WAITING, MOVING, ATTACKING, DAMAGED, DEAD, STANDUP, STUN, FISHING, RIDING };
enum class DamageType { PHYSICAL, MAGIC, FIRE, ICE, POISON, CRITICAL, MISS, HEAL };

struct EntitySpawnRecord {
    std::string name = "Entity";
    EntityType type = EntityType::PLAYER;
    int vnum = 0;        // a player's is his race
    int char_type = -1;  // as the server counts them: 0 a monster, 1 a merchant, 6 a player, 10 a pet
    int move_speed = 150;
    int attack_speed = 100;
    std::optional<int> level = {};
};

class Entity : public Actor, public EveryFrame {
public:
    static constexpr u32 LAYER = 16;  // of its body

    explicit Entity(u32 vid = 0);

    // ---- Who it is ----
    int race() const override { return entity_vnum; }
    bool is_player() const override { return entity_type == EntityType::PLAYER; }
    u32 entity_id;
    std::string entity_name;
    EntityType entity_type = EntityType::PLAYER;
    int entity_vnum = 0;
    int char_type_server = -1;
    int level = 1;
    EntitySpawnRecord entity_data;
    bool caricamento_progressivo = false;  // its model may come some frames later

    // ---- How it is ----
    int hp = 100;  // a guess, until the server tells the health of the player's target:
    int max_hp = 100;
    bool hp_told = false;
    bool is_alive = true;
    EntityState get_state() const { return _state; }
    bool set_state(EntityState new_state);  // false: the present one doesn't lead there
    bool can_move() const;
    bool can_attack() const;
    bool is_boss = false;
    bool is_aggressive = false;

    // ---- Walking; places are the world's x and z ----
    Vec3 target_position = {};  // zero: none
    float move_speed = 4;       // metres a second
    bool is_moving = false;
    bool is_running = true;
    int server_move_speed = 150;
    int server_attack_speed = 100;             // percent
    std::function<void()> azione_dopo_arrivo;  // once, as soon as it is there

    void move_to(float x, float z, int duration_ms = 0);  // 0: at its own speed
    void stop_moving();
    void teleport_to(float x, float z);
    void aggiorna_velocita(int move, int attack);

    // ---- Hit points ----
    void take_damage(int amount, int damage_type = -1);
    void show_critical(int amount);
    void heal(int amount);
    void set_hp_percent(float percent);
    float get_hp_percent() const;  // of the living, 100 until it was told

    // ---- Life and death ----
    void die();
    void fine_morte();  // it has lain there for a while
    Task standup();
    Task apply_stun(double duration_sec);
    Task dissolvi_e_rimuovi();  // fades away, and is gone

    // ---- Motions ----
    void play_attack();
    void play_combo(int motion);  // 14 to 21
    void play_mob_skill(int arg);
    void play_skill(int skill, int grade);  // 0 to 3
    void play_skill_motion(int indice);     // of his class, 25 a grade
    void play_motion(int motion_id);        // as the server counts them: 102 runs, 123 strikes, 50 claps
    Task play_emote(std::string nome) override;
    void play_damage();
    void play_death();
    Signal<void(const std::string& event_type, const std::string& data)> motion_event;  // a "hit" within its clip

    void queue_motion(const std::string& anim_name);  // follows the present one; the oldest of five is dropped
    void clear_motion_queue() { _motion_queue.clear(); }

    // ---- What hangs above it ----
    void set_targeted(bool attivo);  // by the player
    Task mostra_bolla_chat(std::string testo, double durata = 5);
    void _aggiorna_barra_hp();

    const std::string& model_path() const { return _model_path; }  // empty: it has none, or was put together from parts
    void applica_scala_client();                                   // once a pet has grown
    double pose_step() const { return _clip_step; }  // seconds from one pose that is shown to the next; 0: a frame

private:
    void entered() override;
    void update(double delta) override;

    // ---- entity.cpp ----
    void ride(int vnum) override;
    void travel(double delta);
    void arrive();
    void halt();
    void stand_still();

    // ---- entity_model.cpp ----
    Look look() const override;
    bool wants_model() const;
    void load_or_wait();
    void load_now();
    void load_in_time();
    bool load_model() override;
    void wait_in_own_time();
    void follow_motion_events();
    void choose_flags();
    std::unique_ptr<Node3D> scene_of_model();
    void show_placeholder();

    // ---- entity_motions.cpp ----
    std::string find_clip(const std::string& nome) const override;
    double fade_to(const std::string& nome) const override;
    bool lies_dead() const override { return _state == EntityState::DEAD; }
    void strike(const std::string& nome, double speed, const std::string& otherwise = "");
    double attack_speed() const;
    Task back_to_waiting(EntityState from, double duration);
    void tell_motion_events();

    // ---- entity_detail.cpp ----
    void begin_detail();
    void advance_clip(double delta);
    double clip_step() const;  // seconds from one pose to the next; 0: a frame
    void play_queued_motion();
    void log_way(double delta);

    // ---- entity_marks.cpp ----
    void make_marks();
    void free_marks();
    void show_marks(double delta);
    void show_touch_marks();
    void keep_selection_below_body(float part_of_way);

    static constexpr VisibleRange SEEN = {.end = 60, .fade = 6};
    static constexpr double LABEL_EVERY = 0.1, DETAIL_EVERY = 0.1;

    EntityState _state = EntityState::WAITING;
    const GroundHeights* _ground = nullptr;  // on which it goes its way; null: there is none
    bool _dissolving = false;
    bool _waits_for_budget = false;
    bool _invisible = false;  // as the table of models wants it
    std::string _model_path;
    int _motions = 0;        // that were begun: the end of an earlier one doesn't end the next
    std::string _told_clip;  // up to which moment its events were told
    double _told_part = -1;

    std::deque<std::string> _motion_queue;
    double _to_log = 5;

    double _passed = 0;  // since the clip was last moved on
    double _clip_step = 0;
    double _to_clip_step = 0;
    float _visual_radius = 2, _visual_centre = 1;

    bool _targeted = false, _was_targeted = false;
    double _to_label = 0;
    Ref<Sprite3D> _hp_bar, _hp_fill;
    float _shown_health = -1;
    Ref<Node3D> _selection;
};
