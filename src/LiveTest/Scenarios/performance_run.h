// How smoothly the game runs where much is going on: after a warp, or where the character stands.
//
//     --live-test --live-test-prest=qui --live-test-gm="market 100"    # a market day comes to him
//     --live-test --live-test-prest="560 470" --live-test-prest-secondi=20 --live-test-prest-ab
//
// It tells what each frame takes, what is in the scene and what each kind of it costs, keeps pictures in the folder
// "prest", and then ends the game. Its figures are for people: nothing passes or fails.
#pragma once

#include <map>

#include "src/LiveTest/scenario.h"

class CartelloMercatino;
class GruppiStatici;
class Node3D;

class LiveTestPrestazioni : public Scenario, public WhilePaused {
public:
    explicit LiveTestPrestazioni(GameClient& game_client) : Scenario(game_client, "PREST") {}

private:
    void entered() override;
    bool clock_runs() const override { return true; }  // on its way to another map, too
    void each_frame(double delta) override;
    Task play();

    // ---- The way there ----
    void set_off(const std::string& target);  // "qui": he is there already
    std::string middle_of_shops();            // empty: there are none, or he is among them

    // ---- Frames ----
    struct Frames {
        int count = 0, most_draw_calls = 0, long_ones = 0;
        double sum = 0, longest = 0, draw_calls = 0;  // milliseconds
        void add(double milliseconds, int calls);
        double mean() const { return sum / std::max(1, count); }
    };
    void tell_long_frame(double milliseconds);
    void tell_sample();
    void tell_windows();
    static std::string text_of(const GruppiStatici* groups, const char* none);
    void look_as_at_start() const;
    Task photograph(std::string name);

    // ---- What is there: performance_census.cpp ----
    std::string census() const;
    std::string profile() const;

    // ---- What it costs: performance_toggles.cpp ----
    Task toggle_kinds();
    void switch_off(std::string_view kind);
    void switch_on_again();
    template <class Owner, class T> void change(Owner& owner, T& value, T wanted) {
        _undo.push_back([alive = owner.alive_mark(), &value, earlier = value] {
            if (*alive) value = earlier;
        });
        value = wanted;
    }
    void stop_updates(Node& node);
    void hide(Node3D& node);

    // ---- Signs of shops: performance_signs.cpp ----
    Task compare_signs();
    void touch_sign();
    void rebuild_signs(CartelloMercatino& signs, bool drawn_at_once) const;

    enum Phase { waits, loads, measures, is_over } _phase = waits, _phase_before = waits;
    double _seconds = 40;
    double _set_off_at = 0, _arrived_at = 0, _next_sample = 0;
    i64 _last_frame = 0;  // in microseconds
    Frames _since_sample;
    std::map<std::string, Frames> _windows;
    WorldMark _earlier_world;
    struct {
        size_t actors = 0;
        int nodes = 0;
        WorldMark world;
    } _before;  // at the frame before
    std::vector<std::function<void()>> _undo;
};
