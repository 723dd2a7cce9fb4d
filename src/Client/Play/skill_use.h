// The player's wish to use a skill: whether he can, on whom, and from how near. If he stands too far away, his
// character walks there first.
//
//     gc.skill_use.usa_skill_id(skill);
//
// A refusal shows above the character's head, and nothing else happens. Whatever he can't do himself, the server is
// never asked for.
#pragma once

#include <optional>

#include "engine/core/geometry.h"
#include "engine/core/node.h"
#include "engine/core/numbers.h"
#include "src/World/Player/walk.h"

class Entity;
class GameClient;

class SkillUse : public Node, public EveryFrame {
public:
    explicit SkillUse(GameClient& game_client) : Node("SkillUse"), gc(game_client) {}

    void usa_skill_id(int skill_id, int slot = -1);  // the quickslot that asks for it, for the log
    void _on_skill_levelup(int skill_id);            // the player wants to learn more of it

    void _prenota_skill(int skill_id, int slot, Entity& bers);       // he walks to somebody first
    bool is_queued() const { return _skill_prenotata.has_value(); }  // and is on his way now
    void forget_queued() { _skill_prenotata.reset(); }
    float _portata_skill_cm(int skill_id) const;  // 0: any distance will do
    double _fattore_velocita_lancio() const;      // of the time that one waits for a skill

private:
    struct Aim {
        const char* refused = nullptr;  // why there is nobody
        u32 vid = 0;                    // 0: the skill needs nobody
        Entity* actor = nullptr;        // null: the player himself
    };
    struct QueuedSkill {
        int skill = 0;
        int slot = -1;
        Ref<Entity> target;
        float portata = 0;  // centimetres, from which he will use it
        double t0 = 0;
    };

    void update(double delta) override;
    const char* reason_against(int skill_id) const;  // null: none
    Aim aim(int skill_id) const;
    void _skill_non_usabile(const std::string& tipo, int skill_id);

    bool _fuori_portata_skill(int skill_id, const Entity& bers) const;
    void _processa_skill_prenotata();

    GameClient& gc;
    std::optional<QueuedSkill> _skill_prenotata;
    Walk _walk;  // to its target
};
