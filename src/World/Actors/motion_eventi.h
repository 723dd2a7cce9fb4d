// What goes along with an actor's clips: steps and blades that are heard, a roar that shakes the camera, sparks, an
// arrow that leaves the bow. The content lists for each clip what happens when.
//
//     MotionEventi::di(wolf).imposta_mob(*wolf.modello_3d, "wolf");
//
// Everything happens once while the clip passes, and again when that begins anew.
#pragma once

#include <optional>

#include "engine/files/json.h"
#include "engine/scene/animation.h"

class Actor;
class EffettoKalvo;
class MeshNode;

class MotionEventi : public Node, public EveryFrame {
public:
    // The one of that name below the actor, made when it is first asked for.
    static MotionEventi& di(Actor& attore, const std::string& nome = "EventiMotion");

    MotionEventi(Actor& attore, std::string nome) : Node(std::move(nome)), _attore(attore) {}

    void imposta(Node3D& modello, int razza, bool locale);           // a player's body; `locale`: his own character's
    void imposta_mob(Node3D& modello, const std::string& nome_glb);  // anybody else's: "wolf"

    // While that clip plays, what is listed under the other name happens. So a skill's clip may serve several.
    void imposta_alias(const std::string& anim, const std::string& chiave);

private:
    struct Evento {
        double t;
        Json what;
    };
    void update(double) override;
    int update_priority() const override { return 1; }  // once the clips have moved on
    void begin(const std::string& clip);
    void happen_until(double time);
    std::vector<Evento> listed() const;

    // ---- By their kinds ----
    void happen(const Json& evento);
    void suono(const Json& evento);
    void scossa(const Json& evento);
    void volo(const Json& evento);
    void effetto(const Json& evento);
    void effetto_bersaglio(const Json& evento);
    std::optional<Vec3> place_of_bone(const std::string& osso) const;     // in the world; nothing: there is none
    void leave(const std::string& file, const Mat4& place, Vec3 offset);  // in the world
    void keep_up(EffettoKalvo& effect, double began) const;
    void nascondi(const Json&);
    void mostra(const Json&);

    Actor& _attore;
    Ref<Node3D> _modello;
    Ref<AnimationPlayer> _clips;
    int _razza = 0;
    bool _locale = false;
    std::string _modello_mob;  // empty: a player's body
    std::string _eventi_anim, _eventi_chiave;

    std::string _clip;  // that was seen last, and how far it had come
    double _position = 0;
    std::vector<Evento> _eventi;
    size_t _next = 0;
    std::vector<Ref<MeshNode>> _hidden;
};
