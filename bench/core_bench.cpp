// What a frame costs, and how that grows. The number in brackets is how many nodes exist.
#include <benchmark/benchmark.h>

#include "engine/core/tree.h"
#include "engine/core/wait.h"

namespace {

// Times Tree::frame while the tree holds ever more nodes that do nothing, or ever more waits that
// don't end. The trees are filled before the timed loop, and each pass advances them by a sixtieth
// of a second. Two of the benchmarks add a thousand Busy nodes, to show whether idle ones make
// updating others dearer.
class Waiter : public Node {
public:
    Task wait(double time) { co_await seconds(time); }
};

class Busy : public Node, public EveryFrame {
public:
    void update(double delta) override { total += delta; }
    double total = 0;
};

void add_idle_nodes(Tree& tree, int64_t count) {
    // A group counts as a node too: 2000 makes 100 groups of 19 children, 2000 nodes in all. A
    // remainder below 20 is dropped.
    for (int64_t i = 0; i < count / 20; ++i) {
        Node& group = tree.root().add<Node>();
        for (int j = 0; j < 19; ++j) group.add<Node>();
    }
}

void idle_nodes(benchmark::State& state) {
    Tree tree;
    add_idle_nodes(tree, state.range());
    for (auto _ : state) tree.frame(1 / 60.0);
}
BENCHMARK(idle_nodes)->Arg(2000)->Arg(20000)->Arg(200000);

void a_thousand_updates_among_idle_nodes(benchmark::State& state) {
    Tree tree;
    add_idle_nodes(tree, state.range());
    for (int i = 0; i < 1000; ++i) tree.root().add<Busy>();
    for (auto _ : state) tree.frame(1 / 60.0);
}
BENCHMARK(a_thousand_updates_among_idle_nodes)->Arg(2000)->Arg(20000)->Arg(200000);

void updating_node_comes_and_goes(benchmark::State& state) {
    Tree tree;
    add_idle_nodes(tree, state.range());
    for (int i = 0; i < 1000; ++i) tree.root().add<Busy>();
    for (auto _ : state) {
        // Added and freed before the frame runs, so the tree doesn't grow from pass to pass.
        tree.root().add<Busy>().free();
        tree.frame(1 / 60.0);
    }
}
BENCHMARK(updating_node_comes_and_goes)->Arg(2000)->Arg(20000)->Arg(200000);

void waits(benchmark::State& state) {
    Tree tree;
    // A billion seconds is over 31 years, so no wait ends during the measurement and their number
    // stays the same.
    for (int64_t i = 0; i < state.range(); ++i) tree.root().add<Waiter>().wait(1e9);
    for (auto _ : state) tree.frame(1 / 60.0);
}
BENCHMARK(waits)->Arg(1000)->Arg(10000);

}  // namespace

BENCHMARK_MAIN();
