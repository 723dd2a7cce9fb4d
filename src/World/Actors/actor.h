// Whoever walks the world. What the player's own character (player.h) and all others (entity.h) have in common: a model
// that moves by clips, what it wears, and what it rides.
//
//     actor.wear({.body = 200, .weapon = 19, .mount = 20030});
//     actor.equip_weapon(0);  // he lays it down
#pragma once

#include <array>
#include <string>
#include <variant>

#include "engine/core/wait.h"
#include "engine/scene/character_body.h"
#include "engine/scene/label3d.h"
#include "engine/scene/mesh_node.h"
#include "src/World/Actors/mount.h"
#include "src/World/Actors/pc_state.h"

struct EquipmentParts {  // numbers of items and monsters; 0: nothing
    int body = 0, weapon = 0, hair = 0, sash = 0, mount = 0;
    bool any() const { return body || weapon || hair || sash || mount; }
};

std::string body_of_race(int race);  // the file of one that isn't put together from parts; empty: there is no such race

class Actor : public CharacterBody {
public:
    // Holds the model: makes metres of its centimetres, and turns its face forwards.
    Ref<Node3D> modello_3d;
    Ref<Label3D> name_label;
    Ref<Mount> _mount_node;

    virtual int race() const = 0;        // a player's, 0 to 7; else the number of its kind; -1: not known yet
    virtual bool is_player() const = 0;  // he looks like one, and wears what they wear

    void set_guild(int guild_id, const std::string& guild_name);  // above its name; 0: none
    void set_guild_mark(std::shared_ptr<MaterialTexture> texture);

    // ---- What the server lets everybody see on it ----
    PcStateRecord stato_pc;
    u64 affects = 0;                  // bit n: that one works on it, as poison or a skill does
    std::array<u32, 3> shining = {};  // items that make its weapon, its armour and itself shine
    Signal<> looks_changed;           // after news of any of these

    // ---- What it wears and rides. Another armour or other hair may take another body. ----
    EquipmentParts worn;  // only these change it:
    void wear(const EquipmentParts& now);
    void equip_body_vnum(int vnum) { wear({vnum, worn.weapon, worn.hair, worn.sash, worn.mount}); }
    void equip_hair(int vnum) { wear({worn.body, worn.weapon, vnum, worn.sash, worn.mount}); }
    void equip_weapon(int vnum, int subtype = -1);  // -1: as the item says
    void equip_sash(int vnum);
    void equip_mount(int vnum);
    int _weapon_subtype = -1;  // a PCModels::TipoArma; -1: none

    std::variant<std::monostate, Ref<Node3D>, Vec3> bersaglio_volo;  // where the next thing flies that it throws

    bool _riproduci_animazione(const std::string& nome, double speed = 1);  // the clip that fits best; false: none does
    AnimationPlayer* clip_player() const { return _anim_player; }           // null: it doesn't move
    const std::string& current_clip() const { return _anim_corrente; }      // the one that was started last
    const std::string& wanted_clip() const { return _anim_richiesta; }      // the name that was asked for last
    void turn_to(Vec3 direction);                                           // on the ground
    void face(const Node3D& other);
    virtual Task play_emote(std::string nome) = 0;  // a feeling; afterwards it waits again

    void put_at(Vec3 place);
    // The end of a way: it stands there from now on, but is still seen to walk the last bit. Who sends it on before
    // that lets it begin from where it is seen.
    void settle_at(Vec3 place, float speed);
    void go_on_from_here();

protected:
    explicit Actor(character_body options) : CharacterBody(std::move(options)) {}

    // How the materials of its model look, and of all that it carries.
    struct Look {
        std::string variant;  // names everything that the rest depends on
        Color without_material;
        Color instead_of_white;
        enum class Holes { nowhere, in_hair, everywhere } holes;  // what of a picture is see-through is left out
        VisibleRange seen = {};                                   // from how far
    };
    virtual Look look() const = 0;
    void dress(Node3D& part);
    void follow_sun(double delta);  // in every frame: it is darker in the shadow

    virtual bool load_model() = 0;                   // that of its race and clothes; false: there is none
    void show_model(std::unique_ptr<Node3D> scene);  // in place of the one before
    void drop_model();
    bool has_body() const { return modello_3d || _placeholder; }
    Ref<MeshNode> _placeholder;  // in place of a model

    // ---- actor_guard.cpp ----
    void be_on_guard();                              // after a blow, his own or another's
    void stand();                                    // at ease or on guard
    bool can_flinch(const std::string& nome) const;  // in the saddle only by a clip for riders: others would stand up

    // ---- actor_outfit.cpp ----
    bool is_assembled() const;                       // its body is put together from parts
    std::unique_ptr<Node3D> assembled_body() const;  // null: it isn't
    void put_on();                                   // all that it carries, onto a new body
    virtual void ride(int vnum);
    virtual void choose_motion_mode() {}  // as it is armed and rides

    float raised() const { return _raised; }  // by what it rides; metres that its name and its body are higher

    void settle(double delta);

    virtual std::string find_clip(const std::string& nome) const = 0;
    virtual double fade_to(const std::string& nome) const = 0;     // seconds, from the present clip
    virtual bool lies_dead() const = 0;                            // then it plays no other
    double start_clip(const std::string& nome, double speed = 1);  // from its beginning; gives its length, or 0

    Ref<AnimationPlayer> _anim_player;
    std::string _anim_corrente;
    std::string _anim_richiesta;

private:
    std::optional<Mat4> carried_transform() const override;  // while it settles
    void hang_weapon();
    void hang_hair();
    void hang_sash();

    double _to_shadow = 0;
    double _guard_ends = 0;
    float _raised = 0;
    Vec3 _way_left = {};
    float _settling_speed = 0;
};
