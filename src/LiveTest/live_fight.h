// Fights in place of a player: finds monsters that are weak and near, walks to them, lets the client strike, gives up
// whom it can't reach or hurt, and rises again after each death.
//
//     if (fight.lies_dead()) return;
//     fight.go_on(delta);  // in every frame
#pragma once

#include <optional>
#include <set>
#include <string>

#include "engine/core/geometry.h"
#include "engine/core/node.h"

class CaptchaHandOff;
class Entity;
class GameClient;

class LiveFight : public Node {
public:
    static constexpr float ATTACK_RANGE = 1;  // metres; as close he goes, unless he has a bow
    static constexpr float SAFE_RADIUS = 40;  // around the place where he arrived, nobody is hunted

    LiveFight(GameClient& game_client, const CaptchaHandOff& captcha);

    void keep_away_from(Vec3 arrival) { _arrival = arrival; }
    bool lies_dead();  // he rises when it is time for that
    void go_on(double delta);
    Entity* target() const;  // null: none at present

    int deaths = 0;
    int hits_after_captcha = 0;

private:
    struct Prey {
        u32 vid = 0;
        float nearest;                         // how close he has come to it,
        double nearest_at;                     // and when
        std::optional<double> struck_at = {};  // the first time
    };

    void rise();
    void rise_by_window();

    void search(double delta);
    void approach(const Entity& prey, float way);
    void strike(const Entity& prey);
    void tell_health(const Entity& prey);
    void give_up();

    GameClient& gc;
    const CaptchaHandOff& _captcha;
    std::optional<Vec3> _arrival;

    std::optional<Prey> _prey;
    double _to_search = 0;
    std::set<u32> _bad_targets;
    std::string _told_health;

    std::optional<double> _died_at;  // or has last asked to rise
    bool _window_told = false;       // of the present death
};
