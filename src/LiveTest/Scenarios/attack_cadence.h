// How fast the player's character really strikes, and what a crowd of monsters costs. He is led to strike in one of
// three ways, and every ten seconds the log tells what went to the server, what was seen and how long the frames took:
//
//     --live-test-colpi=spazio         holds the attack key
//     --live-test-colpi=bottone        holds the touch button
//     --live-test-colpi=tocco          clicks each target
//     --live-test-colpi=tocco:101:20   only monsters of that number, from 20 seconds in the world on
//
// Any other word only measures. Between the reports further options change how monsters are moved and drawn, so that
// one run compares both: see attack_cadence_trials.cpp.
#pragma once

#include <vector>

#include "src/LiveTest/scenario.h"

double mean(const std::vector<double>& samples);  // of none: 0

class LiveTestAttacco : public Scenario {
public:
    explicit LiveTestAttacco(GameClient& game_client);

private:
    void entered() override;
    void leaving() override;
    void each_frame(double delta) override;

    // ---- Blows ----
    void watch_sent(int opcode, BytesView packet);
    void watch_received(int opcode, BytesView packet);
    void watch_motions();
    Entity* target() const;  // null: none, or it is dead
    void keep_target();
    void begin();
    void tell_blows();

    // ---- attack_cadence_costs.cpp ----
    void watch_updates();
    void sample_frame(double delta);
    std::vector<Entity*> monsters() const;
    void tell_scene() const;
    void describe_monster();
    void tell_monsters() const;
    void take_photo() const;
    void tell_averages() const;

    // ---- attack_cadence_trials.cpp ----
    void next_trials();
    void try_costs();
    void compare_ways();
    void switch_shadows() const;

    std::string _modo;
    int _vnum = 0;  // 0: any monster but stones; below: any at all, and it begins without one
    double _t0 = 8;
    bool _avviato = false;
    i64 _bersaglio = -1;
    double _fin_t = 0;  // when it has told last

    // Of the present ten seconds; the first time in each list is the last one of those before.
    struct Motion {
        double time;
        std::string blow;
        double speed;
    };
    std::vector<double> _inviati;
    std::vector<Motion> _motion;
    struct Counts {
        int sent = 0, motions = 0, damage = 0, damage_to_others = 0, hack = 0;
    } _counts;
    std::string _ultima_anim;
    double _ultima_pos = 0;

    struct Samples {
        std::vector<double> fps, draw_calls, objects, update_ms;
    } _samples;
    i64 _update_began = 0;  // microseconds
    double _update_ms = 0;  // that all updates of the last frame took
    bool _mob_descritto = false;
    int _prova = 0;
};
