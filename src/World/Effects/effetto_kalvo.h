// An effect in the world: a fire, a flash, a glow. It plays from the moment at which it enters the tree, and frees
// itself when it is over.
//
//     if (auto fire = EffettoKalvo::crea(effects::LEVEL_UP)) {  // null: the content has no such effect
//         fire->scale = Vec3(CENTIMETRE);                       // unless the node above counts in centimetres too
//         world.add(std::move(fire));
//     }
//
// Those of actors are placed by EffettiAttore, which also has a way to put one into the world in one line. Files that
// were read once are kept.
#pragma once

#include <deque>
#include <functional>

#include "engine/scene/visual3d.h"
#include "src/World/Effects/effect_particles.h"
#include "src/World/Effects/mesh_player.h"

// The note of a node that was made to hold one effect, and goes with it.
struct SoloEffetto {};

struct effetto_kalvo {
    VISUAL3D_OPTIONS(EffettoKalvo)
};

class EffettoKalvo : public Visual3D, public EveryFrame {
public:
    static constexpr float DISTANZA_ATTIVO = 70.0f;  // metres from the eye, up to which it is seen

    // Paths are those of the game's sources: "d:/orvu work/effect/etc/stun/stun.mse", whatever their slashes and
    // capitals.
    static std::string id_di(const std::string& path);  // empty: there is none
    static std::unique_ptr<EffettoKalvo> crea(const std::string& path);
    static inline std::function<void(const std::string& path, EffettoKalvo& made)> osservatore;
    static size_t known_meshes();  // files that are kept
    static void forget_meshes();   // those in use live on

    const std::string percorso;  // as it was asked for
    const std::shared_ptr<const EffectDescription> dati_effetto;
    bool autodistruggi = true;                     // when it is over
    std::vector<std::string> texture_sostitutive;  // of all its particles; set them before it enters the tree
    float strength = 1;                            // how much one sees of it
    float nearer = 0;               // metres by which it counts as nearer to the eye, so that a body doesn't hide it
    float pace = 1;                 // of the motion that it goes along with
    void catch_up(double seconds);  // its meshes are shown as if it had begun so long ago
    void fade_in();                 // rather than being there at once
    void fade_out();                // and end then
    bool fades_out() const { return _fading < 0; }
    void finish();                        // it burns out: for those without an end, rather than free()
    bool vivo() const { return _alive; }  // something of it runs
    void end();                           // now, with the node that was made to hold it

private:
    EffettoKalvo(const std::string& path, const std::string& id, std::shared_ptr<const EffectDescription> description);
    void entered() override;
    void leaving() override;
    void update(double delta) override;
    void add_to(DrawList& list) const override;
    EffectParticles::Watched watched() const;
    void lean_with_ground(const Mat4& place);

    std::deque<EffectParticles> _groups;
    std::vector<MeshPlayer> _meshes;
    float _reach = 0;    // centimetres
    bool _lies = false;  // some of it, flat
    Mat4 _slope = Mat4(1);
    Vec3 _leans_at = {};
    float _presence = 1, _fading = 0;  // and how that changes in a second
    bool _built = false;
    bool _alive = true;
};
