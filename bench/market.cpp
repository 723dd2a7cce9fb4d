// What a market day costs: market CONTENT MAP ACTORS [FOLDER]
//
// So many players with names, equipment and blessings crowd into a circle of 40 m, and half of them walk about. Prints
// what a frame costs, and how long the longest one was while they all arrived; or puts pictures into the folder
// instead.
//
//     for n in 0 75 150 300 600; do
//         GALLIUM_NOOP=1 build/play/market build/play/content map_a2 $n  # the client's own part: nothing is drawn
//         GALLIUM_NOOP=1 build/play/crowd_bare $n 1280 720               # the least that any program needs for it
//     done
//
// Milliseconds depend on who else uses the machine; instructions don't. Where valgrind is installed, it counts those of
// thirty frames, and misses of the caches if one asks for `--cache-sim=yes`:
//
//     objcopy --strip-debug build/play/market build/play/market_bare  # it can't read what clang writes there
//     GALLIUM_NOOP=1 valgrind --tool=callgrind --instr-atstart=no build/play/market_bare build/play/content map_a2 300
#if __has_include(<valgrind/callgrind.h>)
#include <valgrind/callgrind.h>
#endif

#include <cstdio>
#include <random>

#include "bench/frame_costs.h"
#include "bench/stage.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"

namespace {

constexpr float RADIUS = 20;
constexpr float WAY_EVERY = 0.8f;       // seconds until the server tells the next part of a way
constexpr i64 NEWS_EVERY_FRAME = 8000;  // microseconds that the client gives to what the server tells

class Market {
public:
    Market(const Stage& on, int visitors) : _stage(on), _visitors(visitors) {}

    bool complete() const { return _there == _visitors; }
    void frame() {
        const i64 began = platform.microseconds();
        while (!complete() && platform.microseconds() - began < NEWS_EVERY_FRAME) arrive(_there++);
        for (int i = 0; i < _there; i += 2)
            if (int(now() / WAY_EVERY + i * 0.37) != int((now() - Stage::FRAME) / WAY_EVERY + i * 0.37)) go_on(i);
        _stage.frame();
    }
    void set_off(float seconds) {
        for (int i = 0; i < _there; i += 2) go_on(i, seconds);
    }

private:
    void arrive(int i) {
        constexpr int WEAPONS[] = {10, 40, 68, 87, 109, 120, 148}, ARMOUR[] = {0, 207, 220, 249, 260};
        constexpr int AURAS[] = {15, 16, 19, 22, 23, 29};
        constexpr int PONY = 20030;
        Entity& visitor = _stage.put(FIRST + i, EntityType::PLAYER, i % 8, somewhere(), "Visitor" + std::to_string(i));
        visitor.wear({.body = ARMOUR[i % 5], .weapon = WEAPONS[i % 7], .hair = i % 4, .mount = i % 20 == 3 ? PONY : 0});
        visitor.affects = i % 3 == 0 ? u64(1) << AURAS[i / 3 % 6] : 0;
        visitor.looks_changed.emit();
    }
    void go_on(int i, float seconds = WAY_EVERY) {
        constexpr float SPEED = 4;
        const Vec2 here = _stage.place_of(*_stage.world().get_entity(FIRST + i));
        const Vec2 way = somewhere() - here, step = glm::normalize(way) * SPEED * seconds;
        _stage.send(FIRST + i, here + step, int(seconds * 1000));
    }
    Vec2 somewhere() {
        std::uniform_real_distribution<float> any(-1, 1);
        Vec2 place;
        do place = {any(_dice), any(_dice)};
        while (glm::length(place) > 1);
        return place * RADIUS + Vec2(0, -RADIUS);
    }

    static constexpr u32 FIRST = 1000;
    const Stage& _stage;
    const int _visitors;
    int _there = 0;
    std::mt19937 _dice{7};
};

void show(const Stage& stage, Market& market) {
    while (!market.complete()) market.frame();
    market.set_off(5);
    stage.pass(1);
    stage.strip("market", 1, 1, 0);
    stage.look_from(5, 20, 8);
    stage.strip("market_near", 2, 4, 0.15);
}

// In some virtual machines, memory that a program uses for the first time costs more than whatever is done there.
void use_memory_beforehand() {
    const std::vector<Bytes> parts(12, Bytes(16 << 20));  // the next who needs some gets it, see engine/platform/heap.h
}

void measure(Market& market) {
    use_memory_beforehand();
    FrameCosts arrival, costs;
    do arrival.begin(), market.frame(), arrival.end();
    while (!market.complete());
    for (int i = 0; i < 60; ++i) market.frame();
#ifdef RUNNING_ON_VALGRIND
    if (RUNNING_ON_VALGRIND) {
        CALLGRIND_START_INSTRUMENTATION;
        for (int i = 0; i < 30; ++i) market.frame();
        CALLGRIND_STOP_INSTRUMENTATION;
        return;
    }
#endif
    for (int i = 0; i < 300; ++i) costs.begin(), market.frame(), costs.end();
    Json report = Json::object(), coming = Json::object();
    costs.add_to(report);
    arrival.add_to(coming);
    report.set("arrival", coming);
    report.set("draw_calls", scene_figures.draw_calls);
    std::puts(report.to_text().c_str());
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 4) return std::fprintf(stderr, "market CONTENT MAP ACTORS [FOLDER]\n"), 1;
    const bool shows = count > 4;
    const Stage stage(arguments[1], arguments[2], {1280, 720}, shows ? arguments[4] : "");
    stage.player().set_player_data({.name = "Arvid", .race = 0});
    stage.put(1, EntityType::MONSTER, 102, {3, 3}, "Wolf");  // as in any village, so that shaders are there
    stage.put(2, EntityType::PLAYER, 0, {-3, 3}, "Tobin").equip_weapon(10);
    stage.look_from(12, 0, 20);
    if (!shows) stage.warm_up();
    for (int i = 0; i < 30 && !shows; ++i) stage.frame();

    Market market(stage, std::atoi(arguments[3]));
    if (shows) show(stage, market);
    else measure(market);
}
