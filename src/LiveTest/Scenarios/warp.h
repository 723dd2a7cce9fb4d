// The client on its way from map to map: whether the character stands still after a warp, what stays behind in memory,
// and whether he comes back when the way there breaks, or the line.
//
//     --live-test --live-test-warp=cammina --live-test-warp-xy="560 470"              # he is taken away while he walks
//     --live-test --live-test-warp=memoria --live-test-warp-giro="2560 598|560 470"   # memory on each map
//     --live-test --live-test-warp=guasto --live-test-warp-guasto=muta --live-test-warp-xy="2560 598"
//     --live-test --live-test-warp=caduta --live-test-warp-caduta=socket
//     --live-test --live-test-warp=combo --live-test-gm="combo 2"                     # his longest chain of blows
//
// The places are metres, as the game masters' command /warp takes them. Other modes are listed in warp.cpp. The game
// stays open afterwards.
#pragma once

#include "src/LiveTest/scenario.h"

class AutoCaccia;
class Connection;
class Player;

class LiveTestWarp : public Scenario {
public:
    explicit LiveTestWarp(GameClient& game_client);
    ~LiveTestWarp() override;

private:
    void entered() override { play(); }
    bool clock_runs() const override { return true; }  // while there is no world, too
    Task play();

    // ---- What the modes have in common ----
    Player& own() const;  // throws while there is no world
    std::string state() const;
    std::string memory() const;                  // warp_memory.cpp
    Task photograph(std::string name);           // with --live-test-warp-foto; tells of the light in any case
    Wait warp(std::string place, double limit);  // seconds
    bool arrived() const { return arrived_from(_earlier_world); }
    void walk(Vec3 way);
    void rest();
    AutoCaccia& hunter();
    void hunt();

    // ---- What goes on after a warp: warp_stop.cpp ----
    Task stop_after_warp();
    void be_busy();

    // ---- Figures for whoever reads them: warp_sights.cpp ----
    Task watch_areas();
    Task watch_combo();
    Task scale_picture();
    Task look_at_sky();

    // ---- Memory on each map: warp_memory.cpp ----
    Task tour();
    Task give_commands(std::string commands, int stage);
    Task hunt_for(double seconds);
    Task empty_caches();

    // ---- What he walks into on the way: warp_touches.cpp ----
    std::optional<Vec3> way_to(const std::string& thing);  // nothing: there is no such thing
    Vec3 way_to_new_wall();
    std::optional<Vec3> way_to_building() const;
    Vec3 way_to_blocked_cell() const;
    Task touch(Vec3 way, int stage);
    void tell_touch(double since, float step) const;

    // ---- Lost lines: warp_losses.cpp ----
    Task break_warp();
    void misdirect(const std::string& fault);
    Task lose_line();
    bool provoke_loss(const std::string& kind);  // false: it will come from elsewhere
    Task wait_for_loss();

    // What one sees from a loss on, until he plays again.
    struct Watch {
        std::string subject;  // begins its lines
        double since = 0;
        std::string last_seen = {};
        std::optional<double> login_after = {};  // seconds
        std::string popup = {};                  // the first one
    };
    void look(Watch& watch, const std::string& seen) const;
    Wait next_look(const Watch& watch) const;
    bool is_back(const Watch& watch) const;
    std::string popup() const;
    bool earlier_world_lives() const { return _earlier_world && *_earlier_world; }

    std::string _mode, _place;
    WorldMark _earlier_world;
    std::unique_ptr<Connection> _abandoned;  // open still, as far as the server knows
};
