// What moving characters and rays cost, beside how much stands around. The number in brackets is how many static
// bodies there are, on a ground of 1025 x 1025 points.
#include <benchmark/benchmark.h>

#include <cmath>
#include <glm/geometric.hpp>

#include "engine/core/tree.h"
#include "engine/scene/character_body.h"
#include "engine/scene/ray_cast.h"

namespace {

// Times three hundred sliding characters, a long ray and a short one, each among 0, 2000 and 20000
// static boxes. Map builds the ground and the boxes before the timed loop starts, so only moving
// and casting are measured. cast_ray is given no map, so the Map has to stay alive beside it for
// as long as rays are cast.
constexpr int POINTS = 1025;

class Map {
public:
    explicit Map(int64_t bodies) {
        HeightField ground = {.columns = POINTS, .rows = POINTS};
        // Heights go in row by row, columns innermost, and must number columns times rows. They
        // stay between -3 and 3.
        for (int row = 0; row < POINTS; ++row)
            for (int column = 0; column < POINTS; ++column)
                ground.heights.push_back(3 * std::sin(float(column) / 15) * std::cos(float(row) / 11));
        tree.root().add(static_body{.shape = std::move(ground)});
        for (int64_t i = 0; i < bodies; ++i) {
            // Scattered, yet the same in every run: box 3 stands at (113, 229). As 1024 and 1021
            // share no factor, no place repeats among 20000 boxes.
            const Vec3 place = {float(i * 379 % 1024), 0, float(i * 757 % 1021)};
            tree.root().add(static_body{.position = place, .layers = i % 2 ? 1u : 4u, .shape = SolidBox{}});
        }
        tree.frame(1 / 60.0);
    }
    Tree tree;
};

void three_hundred_characters_move(benchmark::State& state) {
    Map map(state.range());
    std::vector<CharacterBody*> crowd;
    for (int i = 0; i < 300; ++i) {
        const Vec3 place = {float(500 + i % 20 * 2), 0, float(500 + i / 20 * 2)};
        crowd.push_back(&map.tree.root().add(character_body{.position = place}));
    }
    float angle = 0;
    for (auto _ : state) {
        angle += 0.01f;
        for (CharacterBody* one : crowd) {
            // Turning by 0.01 while moving 0.1 a step leads each one round a circle of radius 10
            // where nothing is in the way, so the crowd doesn't drift off.
            one->velocity = Vec3(std::cos(angle), 0, std::sin(angle)) * 6.0f;
            one->slide(1 / 60.0);
        }
    }
}
BENCHMARK(three_hundred_characters_move)->Arg(0)->Arg(2000)->Arg(20000)->Unit(benchmark::kMicrosecond);

void ray_across_the_map(benchmark::State& state) {
    Map map(state.range());
    // Level at height 5, it ends near (1031, 1021), across the whole area where boxes stand.
    const Ray ray = {{0.5f, 5, 0.5f}, glm::normalize(Vec3(1, 0, 0.99f))};  // above every hill
    for (auto _ : state) benchmark::DoNotOptimize(cast_ray(ray, {.length = 1450}));
}
BENCHMARK(ray_across_the_map)->Arg(0)->Arg(2000)->Arg(20000)->Unit(benchmark::kMicrosecond);

void ray_to_the_ground_nearby(benchmark::State& state) {
    Map map(state.range());
    // Falls by 0.5 for each 1 along x, so it meets the ground 34 to 46 further on, unless a box
    // comes first.
    const Ray ray = {{500.5f, 20, 500.5f}, glm::normalize(Vec3(1, -0.5f, 0.6f))};
    for (auto _ : state) benchmark::DoNotOptimize(cast_ray(ray));
}
BENCHMARK(ray_to_the_ground_nearby)->Arg(0)->Arg(2000)->Arg(20000)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
