// Whoever walks the world. What the player's own character (player.h) and all others (entity.h) have in common: a model
// that moves by clips, what it carries, and what it rides.
#pragma once

#include <array>
#include <string>
#include <variant>

#include "engine/core/wait.h"
#include "engine/scene/character_body.h"
#include "engine/scene/label3d.h"
#include "engine/scene/mesh_node.h"
#include "src/World/Actors/equipment.h"
#include "src/World/Actors/mount.h"
#include "src/World/Actors/pc_state.h"

std::string body_of_race(int race);  // the file of one that isn't put together from parts; empty: there is no such race

class Actor : public CharacterBody {
public:
    // Holds the model: makes metres of its centimetres, and turns its face forwards.
    Ref<Node3D> modello_3d;
    Ref<Label3D> name_label;
    Ref<Mount> _mount_node;
    int _vnum_cavalcatura = 0;  // what it rides; 0: it is on foot

    void set_guild(int guild_id, const std::string& guild_name);  // above its name; 0: none
    void set_guild_mark(std::shared_ptr<MaterialTexture> texture);

    // ---- What the server lets everybody see on it ----
    PcStateRecord stato_pc;
    EquipmentParts worn;
    u64 affects = 0;                  // bit n: that one works on it, as poison or a skill does
    std::array<u32, 3> shining = {};  // items that make its weapon, its armour and itself shine
    Signal<> looks_changed;           // after news of any of these

    std::variant<std::monostate, Ref<Node3D>, Vec3> bersaglio_volo;  // where the next thing flies that it throws

    AnimationPlayer* clip_player() const { return _anim_player; }       // null: it doesn't move
    const std::string& current_clip() const { return _anim_corrente; }  // the one that was started last
    const std::string& wanted_clip() const { return _anim_richiesta; }  // the name that was asked for last
    void turn_to(Vec3 direction);                                       // on the ground
    void face(const Node3D& other);
    virtual Task play_emote(std::string nome) = 0;  // a feeling; afterwards it waits again

    void put_at(Vec3 place);
    // The end of a way: it stands there from now on, but is still seen to walk the last bit. Who sends it on before
    // that lets it begin from where it is seen.
    void settle_at(Vec3 place, float speed);
    void go_on_from_here();
    Mat4 transform() const override;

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

    void show_model(std::unique_ptr<Node3D> scene);  // in place of the one before
    void drop_model();
    bool hang_weapon(int race, int vnum, int subtype);  // false: it has no model
    void take_weapon();
    bool hang_hair(int vnum);  // onto a body that isn't put together from parts; false: it has no model
    bool ride(int vnum);       // false: on foot now

    float raised() const { return _raised; }  // by what it rides; metres that its name hangs higher

    void settle(double delta);

    Ref<AnimationPlayer> _anim_player;
    std::string _anim_corrente;
    std::string _anim_richiesta;

private:
    float _raised = 0;
    Vec3 _way_left = {};
    float _settling_speed = 0;
};
