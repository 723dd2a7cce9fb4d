// The player's own character. The world moves it (world_manager.h); here is how it looks, and which clips it plays as
// its weapon, its mount and its fate want it.
#pragma once

#include "engine/core/wait.h"
#include "src/World/Actors/actor.h"
#include "src/World/Actors/motion_constants.h"
#include "src/World/Actors/skill_motions.h"
#include "src/World/Player/mount_body.h"

struct AvatarData {  // what is missing stays as it is
    std::optional<std::string> name = {};
    std::optional<int> race = {};
};

class Entity;

class Player : public Actor, public EveryFrame {
public:
    static constexpr u32 LAYER = 2;  // of its body

    Player();

    // ---- Who it is. Its level, health and the like are in player_points.h. ----
    std::string player_name;
    std::function<int()> level = [] { return 0; };  // 0: not known yet
    int _race = -1;                                 // 0 to 7; -1: not known yet
    int job() const { return std::max(_race, 0) % 4; }
    i64 target_id = -1;  // whom it has attacked last
    int race() const override { return _race; }
    bool is_player() const override { return true; }
    void set_player_data(const AvatarData& data);
    Vec3 get_facing_vector() const;

    // ---- How it moves ----
    MotionMode _motion_mode = GENERAL;
    void set_fishing(bool fishing);
    void set_wedding(bool wedding);
    bool _is_wedding = false;
    bool is_attacking = false;
    bool usando_skill = false;  // it stands still meanwhile
    void play_skill_animation(int skill_id);
    void use_skill(int skill_id) { skill_used.emit(skill_id); }
    Signal<void(int skill_id)> skill_used;
    std::string _emozione;  // the clip of a feeling that it shows; empty: none
    Task play_emote(std::string nome) override;
    bool walks() const;
    std::vector<BodySphere> sfere_corpo_cavalcatura() { return _mount_body.spheres(*this); }  // none: on foot
    std::string _detect_terrain_type() const;  // "water" while he wades, or else "default"

    // ---- Blows. Each follows the one before if it is asked for at the right moment, so ask in every frame. ----
    double velocita_attacco = 1;  // of the next one
    int tipo_combo = 0;           // 0 to 2: the more he has learned, the longer his chains
    bool input_colpo();           // true: a blow has begun
    void attack(const Entity* target);
    Signal<void(i64 target_id)> attack_requested;
    void play_attack() { next_blow(); }  // at once, whatever the right moment is
    bool in_motion_colpo() const;
    int combo_seq = 0;     // blows that were begun
    int motion_colpo = 0;  // the server's number of the present one, 14 to 21
    Signal<void(const std::string& nome, double ritardo_colpo)> colpo_avviato;  // and the seconds until it hits
    Signal<void(int level)> combo_changed;                                      // its place in the chain

    // ---- Life and death ----
    bool morto = false;
    void take_damage(int /*amount*/, int /*damage_type*/ = -1) { play_damage(); }
    void play_damage(bool da_dietro = false);
    Task play_knockdown(bool da_dietro = false);
    void play_dead(bool da_dietro = false);
    void rinasci();

private:
    void entered() override;
    void update(double delta) override;
    void show_name(double delta);

    // ---- player_look.cpp ----
    Look look() const override;
    std::unique_ptr<Node3D> body() const;
    bool load_model() override;
    void show_placeholder();

    // ---- player_motions.cpp ----
    void choose_motion_mode() override;
    std::string find_clip(const std::string& nome) const override;
    double fade_to(const std::string& nome) const override;
    bool lies_dead() const override { return morto; }
    void stagger(const std::string& nome);
    void play_base_motion();

    // ---- player_skill_motions.cpp ----
    SkillMotion motion_of(int skill_id) const;
    void perform(const std::string& clip, const SkillMotion& motion);
    Task end_skill_after(double duration);
    void repeat_skill_part();

    // ---- player_blows.cpp ----
    struct BlowTimes {      // seconds at the usual speed
        double length = 0;  // once most of it has passed, the next blow may begin
        double end = 0;     // of its motion
        double hit = 0;
        bool has_windows = false;  // then these count:
        double booking = 0;        // from here on the next one can be asked for,
        double chaining = 0;       // from here on it begins,
        double closing = 0;        // and from here on it is too late
    };
    std::vector<int> chain() const;
    BlowTimes times_of(const std::string& blow, double clip_length) const;
    double blow_time() const;
    bool next_blow();
    void go_on_with_combo();

    int _combo_idx = 0;  // place of the present blow in its chain; 0: there is none
    double _combo_t0 = 0;
    double _combo_vel = 1;
    BlowTimes _combo_tempi;
    bool _combo_pre = false;  // the next one was asked for

    bool _is_fishing = false;
    MountBody _mount_body;
    Task _skill_motion;
    std::string _skill_clip;
    SkillMotion::Loop _skill_loop;  // how often a part of it still comes again
    double _staggers_until = 0;     // a hit shows until then, unless he walks or strikes before
    double _to_level = 0;
};
