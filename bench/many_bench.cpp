// What many things at once cost a frame, and how that grows.
//
//     GALLIUM_NOOP=1 build/play/many_bench   # what the engine itself costs: the driver draws nothing
#include "bench/drawing_main.h"
#include "engine/core/tree.h"
#include "engine/render/draw_list.h"
#include "engine/render/scene.h"
#include "engine/scene/instanced_mesh.h"
#include "engine/scene/label3d.h"
#include "engine/scene/model.h"
#include "engine/scene/particle_emitter.h"
#include "tests/kit/figure_file.h"

namespace {

// Made at the first call and not at program start, then shared by all instances and particles of
// these benchmarks.
const std::shared_ptr<const Mesh>& square() {
    static const std::shared_ptr<const Mesh> mesh = make_mesh({quad_surface({0.1f, 0.1f})});
    return mesh;
}

// Rows of a hundred, 0.1 apart, each row 0.05 higher. The minus applies before the remainder, so z
// runs from 0 to -6: number 250 lands at (0, 0.1, -5).
Vec3 spread_out(int number) { return {number % 100 * 0.1f - 5, number / 100 * 0.05f, -number % 7}; }

// A tree with one camera, and a draw() that does a whole frame: a step of a sixtieth of a second,
// then the views, then the scene. Benchmarks add their things to root before they draw.
class World {
public:
    World() { root.add(camera{.position = {0, 2, 10}}); }
    void draw() {
        tree.frame(1.0 / 60);
        draw_views();
        draw_scene({1280, 720});
    }
    Tree tree;
    Node& root = tree.root();
};

// The base cost of a frame, which is contained in the figures of all benchmarks that draw a World.
void empty_world(benchmark::State& state) {
    World world;
    for (auto _ : state) world.draw();
}

// Grass: only its custom values and places, and nothing changes.
void instances_at_rest(benchmark::State& state) {
    World world;
    InstancedMesh& grass = world.root.add(instanced_mesh{.mesh = square()});
    // Column 3 of the matrix is the translation, so only the position is set. It is done before
    // the loop, which then times drawing alone.
    for (int i = 0; i < state.range(0); ++i) grass.instances.emplace_back().place[3] = Vec4(spread_out(i), 1);
    for (auto _ : state) world.draw();
}

void instances_rewritten(benchmark::State& state) {
    World world;
    InstancedMesh& effect = world.root.add(instanced_mesh{.mesh = square()});
    float time = 0;
    for (auto _ : state) {
        effect.instances.clear();
        // The time is added to all three coordinates, so every instance is somewhere else in each
        // frame and none of the old data can serve again.
        time += 0.01f;
        for (int i = 0; i < state.range(0); ++i) {
            Instance& one = effect.instances.emplace_back();
            one.place[3] = Vec4(spread_out(i) + time, 1);
            one.color.a = 0.5f;
        }
        world.draw();
    }
}

void particles(benchmark::State& state) {
    World world;
    // All particles are there from the start and outlive the run, so the number stays the same in
    // every frame. The 60 steps a second match the sixtieth that draw() advances.
    world.root.add(particle_emitter{
        .mesh = square(),
        .at_once = true,
        .particles = int(state.range(0)),
        .lifetime = 1e6,
        .steps_per_second = 60,
        .box = {5, 5, 5},
        .turbulence = {.strength = 1},
    });
    for (auto _ : state) world.draw();
}

void names(benchmark::State& state) {
    World world;
    // Ten times the number puts neighbours 1 apart instead of 0.1, ten to a row. Starting at 100
    // keeps every name equally long, up to Player699.
    for (int i = 0; i < state.range(0); ++i)
        world.root.add(label3d{
            .position = spread_out(i * 10),
            .text = "Player" + std::to_string(100 + i),
            .look = {.outline = 4},
            .sign = {.reads_depth = false},
        });
    for (auto _ : state) world.draw();
}

// Each gets a new mesh in every frame.
void trails(benchmark::State& state) {
    World world;
    std::vector<MeshNode*> nodes;
    for (int i = 0; i < state.range(0); ++i) nodes.push_back(&world.root.add(mesh_node{}));
    for (auto _ : state) {
        // Filling the surfaces is timed too, not only making and drawing the meshes: 100 trails
        // are 18,000 points a pass.
        for (MeshNode* node : nodes) {
            Surface trail;
            for (int point = 0; point < 180; ++point) {
                trail.positions.push_back(spread_out(point));
                trail.colors.push_back(Vec4(1));
            }
            node->mesh = make_mesh({std::move(trail)});
        }
        world.draw();
    }
}

// Ground of 1025 x 1025 points in 1,024 blocks, seen by someone who stands in its middle; so many metres far.
void ground(benchmark::State& state) {
    World world;
    for (int i = 0; i < 1024; ++i) {
        // Blocks of 64 m in 32 rows of 32, moved by half of the 2,048 m so that the middle is near
        // the camera. Block 33 gets (-960, 0, -960).
        const Vec3 corner = {i % 32 * 64 - 1024, 0, i / 32 * 64 - 1024};
        world.root.add(mesh_node{.position = corner, .mesh = make_mesh({plane_surface({64, 64}, 32)})});
    }
    // Needs the World above, whose constructor adds the camera.
    active_camera()->far = float(state.range(0));
    for (auto _ : state) world.draw();
    // Read after the loop, so it is the figure of the last frame; it shows how much ground the
    // distance lets through.
    state.counters["triangles"] = double(scene_figures.triangles);
}

void copies_of_a_figure(benchmark::State& state) {
    // The model is read once outside the loop, so only copying is timed; DoNotOptimize keeps the
    // compiler from dropping the unused copy.
    const auto figure = read_model(figure_file(), "figure.glb")->instance();
    for (auto _ : state) benchmark::DoNotOptimize(figure->copy());
}

BENCHMARK(empty_world)->Unit(benchmark::kMicrosecond);
BENCHMARK(instances_at_rest)->Arg(1000)->Arg(10000)->Arg(20000)->Unit(benchmark::kMicrosecond);
BENCHMARK(instances_rewritten)->Arg(600)->Arg(6000)->Arg(12000)->Unit(benchmark::kMicrosecond);
BENCHMARK(particles)->Arg(200)->Arg(2000)->Arg(4000)->Unit(benchmark::kMicrosecond);
BENCHMARK(names)->Arg(30)->Arg(300)->Arg(600)->Unit(benchmark::kMicrosecond);
BENCHMARK(trails)->Arg(5)->Arg(50)->Arg(100)->Unit(benchmark::kMicrosecond);
BENCHMARK(ground)->Arg(50)->Arg(250)->Arg(3000)->Unit(benchmark::kMicrosecond);
BENCHMARK(copies_of_a_figure)->Unit(benchmark::kMicrosecond);

}  // namespace
