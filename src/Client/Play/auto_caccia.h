// Hunts for the player: walks from beast to beast around the place where he began, uses the skills and items that he
// has chosen, and rises again after a defeat. The server starts and ends it, by lines such as
//
//     auto_hunt start 0?0?0 1?3 60 1 0
//     auto_hunt end
//
// with the items, the places of the skills in his window, the range, and whether he hunts monsters and stones.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/node.h"

class Entity;
class GameClient;

class AutoCaccia : public Node, public EveryFrame {
public:
    explicit AutoCaccia(GameClient& game_client) : Node("AutoCaccia"), gc(game_client) {}

    void impostazioni(const std::vector<std::string>& parti);  // the words of such a line
    void riancora();                                           // he is on his way to another place, and hunts on there
    bool attiva = false;
    Vec3 centre() const { return _centre; }                // of where he hunts
    u32 hunted() const { return _prey ? _prey->vid : 0; }  // 0: nobody yet

private:
    struct UsedItem {
        int vnum = 0;
        double every = 0;  // seconds
        double next = 0;
    };
    struct Prey {
        u32 vid = 0;
        double since = 0;  // he has stood before it
    };

    void update(double delta) override;
    void step();
    void hunt_around(Vec3 place);
    void rise_again();
    void use_items();
    bool use_skill();  // on his target

    Entity* prey() const;  // null: he has none, or it is dead
    bool within_range(const Entity& actor, float more = 0) const;
    bool needs_rest();
    Entity* _scegli_vittima();
    void choose();
    void go_on(const Entity* prey);
    void note_place();
    void stop_walking();
    void leave_prey(double seconds);  // it isn't chosen again before that

    GameClient& gc;
    bool _mostri = true, _pietre = false;
    float _raggio = 56;  // metres
    std::vector<int> _skills;
    std::vector<UsedItem> _items;

    double _since_step = 0;
    Vec3 _centre = {};
    bool _moves_centre = false;  // to where he stands at the next step
    std::optional<Prey> _prey;
    std::map<u32, double> _left_alone;  // until then, by VID
    Vec3 _got_to = {};                  // on his way, or where he last had no need to walk,
    double _got_there = 0;
    bool _rests = false;
    std::optional<double> _died;
    std::map<int, double> _skill_ready;
};
