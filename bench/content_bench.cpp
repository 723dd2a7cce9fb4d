// What the game's largest table costs at the start: as many items, and as many bytes, as the real one has.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/files/user_data.h"
#include "src/Services/asset_registry.h"

namespace {

// Measures how long an AssetRegistry takes to read a big item table, and how long one lookup
// takes. For the first, item_table() makes the JSON text, which is written to a temporary folder
// and mounted as a resource, and each pass builds a new registry from it. For the second, a
// registry is filled directly in memory.
constexpr int ITEMS = 20'000;
constexpr int BYTES_PER_ITEM = 550;

std::string item_table() {
    Json table = Json::object();
    for (int vnum = 1; vnum <= ITEMS; ++vnum) {
        Json item = {
            {"type", "ITEM_WEAPON"},
            {"subtype", "WEAPON_TWO_HANDED"},
            {"size", 2},
            {"wear", "WEAR_WEAPON|WEAR_SHIELD"},
            {"values", std::vector<int>{0, 25, 35, 120, 140, 9}},
            {"stats", {{"APPLY_ATT_SPEED", 20}, {"APPLY_STR", 8}}},
        };
        const size_t size = item.to_text().size();
        // An estimate, as each field takes about 20 bytes of text. An item of 200 bytes gets 17
        // fields, named field_200 to field_520; the rising number keeps the names distinct.
        for (size_t filled = size; filled + 20 < BYTES_PER_ITEM; filled += 20)  // what the client doesn't read
            item.set("field_" + std::to_string(filled), 123456);
        table.set(std::to_string(vnum), item);
    }
    return table.to_text();
}

void item_table_is_read(benchmark::State& state) {
    // Off before anything is read, so that printing log lines isn't timed.
    log_to_console(false);
    std::string folder = std::filesystem::temp_directory_path() / "content-bench-XXXXXX";
    // mkdtemp writes the real name over the X's in folder itself, so the later uses of folder mean
    // the directory just made.
    user_data.folder = mkdtemp(folder.data());
    const std::string table = item_table();
    user_data.write("Assets/Data/item_proto.json", table);
    resources.mount(folder);
    for (auto _ : state) {
        // Inside the loop, so that every pass reads the table anew; taking the tree down is timed
        // with it.
        Tree tree;
        benchmark::DoNotOptimize(tree.root().add<AssetRegistry>().item_proto.size());
    }
    state.counters["MB"] = static_cast<double>(table.size()) / 1e6;
    resources.unmount(folder);
    std::filesystem::remove_all(folder);
}
BENCHMARK(item_table_is_read)->Unit(benchmark::kMillisecond);

void item_is_looked_up(benchmark::State& state) {
    Tree tree;
    AssetRegistry& registry = tree.root().add<AssetRegistry>();
    for (int vnum = 1; vnum <= ITEMS; ++vnum) registry.item_proto[vnum] = {.type = "ITEM_WEAPON"};
    int vnum = 0;
    // Goes from 1 to 20000 and then back to 1, so each lookup asks for an item that exists.
    for (auto _ : state) benchmark::DoNotOptimize(registry.get_item_info(vnum = vnum % ITEMS + 1));
}
BENCHMARK(item_is_looked_up);

}  // namespace

BENCHMARK_MAIN();
