// Plays effects that the game orders: on actors by the server's word, sparks where a blow hits.
//
//     if (auto* effects = service<EffectManager>()) effects->effetto_speciale(actor, effects::LEVEL_UP);
//
// What the content lacks is told once in the log, and nothing is shown in its place.
#pragma once

#include <optional>
#include <set>

#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Effects/known_effects.h"

class Actor;

class EffectManager : public Node {
public:
    EffectManager() : Node("EffectManager") {}

    void set_mondo(Node* world) { _world = world; }  // where free ones stand; without it, right below the tree's root
    void pulisci_tutti();                            // the free ones there are gone

    // All answer with the effect, or null.
    EffettoKalvo* effetto_speciale(Actor* actor, const EffectOnActor& effect);
    EffettoKalvo* spawn_hit_effect(Vec3 position, std::optional<Vec3> attacker = {});  // turned to him
    EffettoKalvo* spawn_effetto(const std::string& path, Vec3 position, Actor* follow = nullptr);
    EffettoKalvo* spawn_effetto_su_entita(const std::string& path, Actor* actor, float metres_above = 0);
    EffettoKalvo* spawn_levelup(Actor* actor) { return effetto_speciale(actor, effects::LEVEL_UP); }

    static bool e_originale(const std::string& path);  // the content has it

private:
    void entered() override;
    bool plays(const std::string& path);  // false: told in the log
    Node& world() const;

    Ref<Node> _world;
    std::set<std::string> _told;
};
