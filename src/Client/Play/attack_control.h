// The player's wish to fight -- a target that he has clicked, the attack key that he holds, the button under his finger
// -- becomes blows of his character and packets for the server.
//
//     gc.targets.choose(vid);                           // from now on he strikes it whenever it is within reach
//     if (gc.attacks.puo_attaccare()) ...               // nobody fights in a wedding dress
//     if (gc.attacks.is_enemy(actor)) ...               // a monster, or a player whom he may attack
//
// When a blow may begin, only the character knows (player.h). It tells so by `colpo_avviato`; the hit follows later,
// and only if everything is still as it was.
#pragma once

#include "engine/core/wait.h"
#include "src/World/Actors/entity.h"
#include "src/World/Player/walk.h"

class GameClient;
class Player;

class AttackControl : public Node, public EveryFrame {
public:
    explicit AttackControl(GameClient& game_client) : Node("AttackControl"), gc(game_client) {}

    // ---- What he can do ----
    float portata_attacco() const;              // metres
    double velocita_attacco_pg() const;         // 1: the usual speed
    std::string motivo_niente_attacco() const;  // empty: he may attack
    bool puo_attaccare() const;                 // the log tells why not

    // ---- Whom, and where ----
    bool _pg_attaccabile(const Entity& entity) const;  // a player, as the rules of their fights want it
    bool is_enemy(const Entity& entity) const;
    bool in_zona_sicura(const Node3D& nodo) const;

    // ---- Attacks ----
    void attack(const Entity& enemy);  // his target; he walks there first, if he has to
    void mobile_attack();              // the touch button: the nearest monster, unless there is a target
    Task _on_colpo_avviato(std::string nome, double ritardo);

    void imposta_combo(bool accesa);  // the skill that makes his chains of blows longer
    void azzera_stato_pg();           // whatever he was about to do is forgotten: he goes to another place

private:
    struct Blow {
        Ref<Player> by;
        int number = 0;
        bool free = false;  // at whoever stands in front of him
        Ref<Entity> target = {};
    };

    void entered() override;
    void update(double delta) override;
    void _auto_attack_loop(double delta);
    void _tasto_attacco(double delta);
    void _attacco_libero();
    void draw_bow();
    void strike(Player& own, bool free);

    bool begin(const Blow& blow);  // false: there is nothing to come
    void shoot(Player& own, Entity& target);
    void hit(const Blow& blow);
    void hit_all_before(Player& own);
    void _manda_combo(const Player& own);
    std::vector<Entity*> _bersagli_davanti(const Player& own) const;

    bool within_reach(const Entity& entity, float tolerance = 0) const;

    GameClient& gc;
    Walk _walk;                     // to his target
    double _auto_attack_timer = 0;  // seconds until he tries again after a refusal ...
    double _tasto_attacco_t = 0;    // ... and until the held key does
    i64 _colpo_vid = -1;            // whom the last blow was meant for,
    bool _colpo_libero = false;     // unless it was free
};
