// The effects that belong to an actor: a child node of his. What lasts, such as poison in him or the glow of his sword,
// it shows by itself, as the server lets everybody see it. What passes is added by others:
//
//     EffettiAttore::di(actor).aggancia(effects::STUNNED.file, "Bip01 Head");
//     EffettiAttore::nel_mondo(world, effects::CLICK, place);  // free in the world
//
// Both answer with the effect, or null: the content lacks it, the actor has no model yet, or nobody can see him.
#pragma once

#include <array>
#include <map>
#include <optional>

#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Effects/known_effects.h"

class Actor;
class Player;
class Skeleton;

class EffettiAttore : public Node, public EveryFrame {
public:
    explicit EffettiAttore(Actor& actor) : Node("EffettiAttore"), attore(actor) {}
    static EffettiAttore& di(Actor& actor);  // made when it is first asked for

    Actor& attore;

    // On that bone, if his skeleton has it, or else on his model. The offset is in the frame of the content:
    // centimetres, z up. A root stands for another model than his, such as what he rides.
    EffettoKalvo* aggancia(
        const std::string& path, const std::string& bone = "", Vec3 offset = {}, Node3D* root = nullptr
    );
    static EffettoKalvo* nel_mondo(Node& world, const std::string& path, Vec3 position, float yaw_degrees = 0);
    static EffettoKalvo* nel_mondo(
        Node& world, std::unique_ptr<EffettoKalvo> effect, Vec3 position, float yaw_degrees = 0
    );
    static std::string nome_osso(const Skeleton* skeleton, const std::string& bone);

    Node& mondo() const;      // where he leaves what doesn't follow him
    float altezza_modello();  // metres that it rises above his feet

    // Hears of every effect that is placed here, and of each number; for tests. Without an actor: in the world.
    static inline std::function<void(const std::string& path, Actor* actor, const std::string& bone)> osservatore;

    // ---- What lasts. It follows what is seen on him, so nobody else needs to tell. ----
    void imposta_affetti(u64 nuovi, int tipo = -1);  // bit n: that one works on him; and what kind of character he is
    void imposta_razza(int numero, bool pc);
    void imposta_impero(int impero);                               // 1 to 3
    void imposta_equipaggiamento(int arma, int corpo, int stola);  // numbers of items
    void imposta_slot_luce(const std::array<u32, 3>& oggetti);     // for his weapon, his armour and himself
    void imposta_mio_negozio(bool aperto);
    bool _ha(int affetto) const { return (affetti >> affetto & 1) != 0; }
    u64 affetti = 0;

private:
    struct Lasting {  // comes back with every new model
        EffectOnActor effect;
        std::optional<Ref<Node3D>> root = {};  // in place of his model
        Ref<EffettoKalvo> node = {};
    };
    void entered() override;
    void update(double) override;
    void follow_news();
    void follow_model();
    void follow_mount();
    void follow_steps();
    void walking_changed();
    void raise_dust();

    void show(const std::string& what, const std::vector<EffectOnActor>& wanted, Node3D* root = nullptr);
    void place(Lasting& lasting);
    void place_all();

    void affect_changed(int affetto);
    void show_affect(int affetto, bool on);
    void show_smoke();
    void hide_all();
    bool shows_empire(int impero) const;
    bool is_hidden() const;
    Player* own_character() const;  // the player's, who looks at him

    std::map<std::string, std::vector<Lasting>> _persistenti;
    Ref<Node3D> _model, _mount;  // that were seen last
    bool _had_model = false, _rode = false;
    float _height = -1;
    std::optional<Vec3> _place, _dust_place;
    bool _walks = false;
    bool _pietra = false;
    int _arma = 0;
};
