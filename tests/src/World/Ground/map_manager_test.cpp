// Which map lies where, what its ground is like, and what its cells allow.
#include "src/World/Ground/map_manager.h"

#include "engine/data/image_files.h"
#include "practice/maker/packed.h"
#include "src/World/Ground/collisioni_kalvo.h"
#include "src/World/Ground/regole_mappe.h"
#include "tests/kit/content_test.h"

using namespace practice;

namespace {

// Builds the files of small maps by hand: an index, ground and packed cells. The helpers take
// sizes that needn't agree with the contents, so that damaged files can be made as well.
class MapManagerTest : public ContentTest {
protected:
    MapManagerTest() {
        // Map sizes count squares of 25600, so the village covers x from 25600 up to but not
        // including 76800. The moor covers the same ground and more, so the order of the entries
        // decides.
        put("Assets/Data/map_index.json", R"({"maps": [
            {"name": "village", "base_x": 25600, "base_y": 51200, "size_x": 2, "size_y": 1},
            {"name": "moor", "base_x": 0, "base_y": 0, "size_x": 9, "size_y": 9}]})");
        // Mixed tabs and spaces, a word too many, an empty line and a line that is too short: the
        // reader has to get past them all.
        put("Assets/Data/atlasinfo.txt", "kalvo2_village\t25600  51200\t2 1 more\n\nshort 1 2\n");
    }

    // 3 x 2 points, 2 m apart, and a tile for each square metre.
    void put_land(const std::string& folder, size_t heights = 6) {
        put(folder + "/terreno.json", R"({"punti": [3, 2], "tile": [4, 2], "cella": 200, "height_scale": 0.5})");
        std::vector<u16> stored;
        // With the scale of 0.5 these are steps of 100 cm, so six points rise from 0 to 5 m. Fewer
        // than six make the file too short for its 3 x 2 points.
        for (size_t i = 0; i < heights; ++i) stored.push_back(u16(200 * i));
        put(folder + "/altezze.bin", as_text(bytes_of(stored)));
        put(folder + "/tile.bin", "\1\1\2\2\1\1\2\2");
    }

    // The letters, both counts and the stated size are followed by the packed cells. The size is
    // passed apart from the cells so that a test can make them disagree.
    void put_attributes(const std::string& map, int columns, int rows, const std::string& cells, u32 stated_size) {
        Bytes file = {'Q', 'W', 'A', 'T'};
        add_number(file, u16(columns));
        add_number(file, u16(rows));
        add_number(file, stated_size);
        std::ranges::copy(packed(as_bytes(cells)), std::back_inserter(file));
        put("Assets/Data/collisioni/attr_" + map + ".atr", as_text(file));
    }

    // Sets the current map directly, without loading its ground. The default base is that of the
    // village, in metres.
    void stand_on(const std::string& map, float base_x = 256, float base_z = 512) {
        maps->current_map = map;
        maps->current_map_data = std::make_shared<TerrainData>(TerrainData{.base_x = base_x, .base_z = base_z});
    }

    Ref<MapManager> maps;
    // Kept out of the constructor so that a test can put its files first. Until it is called, maps
    // is null.
    MapManager& start() { return *(maps = root.add<MapManager>()); }
};

TEST_F(MapManagerTest, FindsMapsByPlace) {
    start();
    // The search also sets nome_client, so the order of the checks below matters. The moor has no
    // line in the atlas, and finding it clears the name again.
    const auto name_at = [this](int x, int y) {
        const auto map = maps->find_map_by_server_coords(x, y);
        return map ? map->name : "";
    };
    EXPECT_EQ(name_at(25600, 51200), "village");
    EXPECT_EQ(maps->nome_client, "kalvo2_village");
    // The last place of the village on both axes: 25600 + 2 * 25600 - 1 and 51200 + 25600 - 1.
    EXPECT_EQ(name_at(76799, 76799), "village");
    EXPECT_EQ(name_at(76800, 51200), "moor");  // the first that holds the place, which ends there
    EXPECT_EQ(maps->nome_client, "");
    EXPECT_EQ(name_at(-1, 0), "");
    EXPECT_EQ(maps->get_map_base_velmo(maps->_maps[0]), Vec2(256, 512));
    EXPECT_FALSE(RegoleMappe::carica_ambiente_salvato("kalvo2_map_deviltower1"));
    EXPECT_TRUE(RegoleMappe::acqua_di_lava("kalvo2_map_n_flame_01"));
}

TEST_F(MapManagerTest, ReadsGround) {
    put_land("Assets/Terrain/kalvo2_village");
    start();
    const auto ground = maps->load_terrain_data("village");
    EXPECT_EQ(ground->formato, 2);
    EXPECT_EQ(ground->terrain_folder, "Assets/Terrain/kalvo2_village");
    // Three points have two gaps between them, so 3 x 2 points at 2 m make 4 x 2 m.
    EXPECT_EQ(Vec2(ground->width, ground->depth), Vec2(4, 2));
    EXPECT_FLOAT_EQ(ground->heightmap_img.numbers()[5], 5);
    EXPECT_FLOAT_EQ(ground->alt_max, 5);

    put_land("Assets/Terrain/moor", 5);
    EXPECT_TRUE(maps->load_terrain_data("moor")->heightmap_img.empty());
    EXPECT_TRUE(logged("dati incompleti in Assets/Terrain/moor"));
    // Unknown ground gives an empty description and not null, so the folder is what tells whether
    // something was found.
    EXPECT_EQ(maps->load_terrain_data("nowhere")->terrain_folder, "");

    // The heights of put_land() are still there and six fit both shapes, so it is the shape alone
    // that is wrong: a single row has no depth, and a cell size of 0 can't be divided by.
    for (const std::string shape :
         {R"("punti": [6, 1])", R"("punti": [3, 2], "cella": 0)"}) {  // nobody can stand there
        put("Assets/Terrain/kalvo2_village/terreno.json", R"({"tile": [4, 2], )" + shape + "}");
        EXPECT_EQ(maps->load_terrain_data("village")->height_at({1, 1}), 0) << shape;
    }
}

TEST_F(MapManagerTest, ReadsOlderGround) {
    // Here the counts are of sections with sides of 260 m, so 4 x 5 make 1040 x 1300 m. The
    // greatest height is in centimetres, and the picture holds parts of it from 0 to 1.
    put("Assets/Terrain/old/heightmap_meta.json", R"({"num_colonne": 4, "num_righe": 5, "altezza_max_scalata": 200})");
    Image heights(2, 1, Pixels::one8);
    heights.bytes = {0, 255};
    put("Assets/Terrain/old/heightmap.png", as_text(encode_png(heights)));
    put("Assets/Terrain/old/splatmap.png", as_text(encode_png(Image(1, 1))));
    start();
    const auto ground = maps->load_terrain_data("old");
    EXPECT_EQ(ground->formato, 1);
    EXPECT_EQ(Vec2(ground->width, ground->depth), Vec2(1040, 1300));
    EXPECT_FLOAT_EQ(ground->alt_max, 2);
    EXPECT_EQ(ground->heightmap_img.numbers()[1], 1);
    EXPECT_TRUE(ground->heightmap_tex && ground->splatmap_tex);

    put("Assets/Terrain/old/heightmap_meta.json", R"({"num_colonne": 0, "num_righe": -1})");
    // Counts that make no sense mustn't leave ground without a width.
    EXPECT_GT(maps->load_terrain_data("old")->width, 0);

    put_land("Assets/Terrain/kalvo2_old");
    EXPECT_EQ(maps->load_terrain_data("old")->formato, 2);  // the newer kind counts before the plainer name
}

TEST_F(MapManagerTest, LoadsBesideTheGame) {
    put_land("Assets/Terrain/village");
    start();
    std::vector<std::string> loaded;
    const auto note = [&](std::shared_ptr<TerrainData> data) { loaded.push_back(data->terrain_folder); };
    maps->load_terrain_data_async("village", {&root, note});
    // Nothing is there to load, so its answer comes within the call and overtakes the first, which
    // takes some frames.
    maps->load_terrain_data_async("nowhere", {&root, note});  // one at a time: this one isn't put off
    EXPECT_EQ(loaded, std::vector<std::string>{""});
    while (loaded.size() < 2) frame();
    EXPECT_EQ(loaded[1], "Assets/Terrain/village");
    maps->load_terrain_data_async("village", {&root, note});
    // Freed while the ground is still loading. The callback must not come any more, so the count
    // stays at two.
    maps->free();
    frame();
    EXPECT_EQ(loaded.size(), 2);
}

TEST_F(MapManagerTest, CellsForbid) {
    put_land("Assets/Terrain/village");
    // Two rows of three cells, 0 1 2 and 4 5 0. The length is given because the text starts with a
    // zero byte, at which a plain literal would end.
    put_attributes("village", 3, 2, std::string("\0\1\2\4\5\0", 6), 6);
    start();
    EXPECT_FALSE(maps->is_blocked(257.5f, 512));  // there is no map yet
    stand_on("village");
    // 1.5 m from the base is column 1 of row 0, which holds 1. Below, 2 stands for water and 4 for
    // the ban, and a cell may hold several, as 5 does.
    EXPECT_TRUE(maps->is_blocked(257.5f, 512));
    EXPECT_TRUE(maps->is_water(258.9f, 512.9f));
    EXPECT_TRUE(maps->is_ban_pk(256, 513));
    EXPECT_EQ(maps->get_attribute(257, 513.99f), 5);
    // One place just beyond each of the four edges. Outside the cells nothing is forbidden.
    for (const Vec2& outside : {Vec2(255.99f, 512), Vec2(259, 512), Vec2(257.5f, 514), Vec2(257.5f, 511.99f)})
        EXPECT_EQ(maps->get_attribute(outside.x, outside.y), 0) << outside.x << ", " << outside.y;

    stand_on("village", 0, 0);  // the same cells elsewhere
    EXPECT_TRUE(maps->is_blocked(1, 0));
    EXPECT_FALSE(maps->is_blocked(-0.004f, 0));
    stand_on("nowhere");
    EXPECT_FALSE(maps->is_blocked(257.5f, 512));
}

// Neither by a step nor by sliding along something, and who is there for another reason comes out again.
TEST_F(MapManagerTest, NobodyGetsCaughtInABlockedCell) {
    put_land("Assets/Terrain/village");
    // The row from 0 to 1 m is blocked and the one from 1 to 2 m is free.
    put_attributes("village", 3, 2, std::string("\1\1\1\0\0\0", 6), 6);
    put("Assets/Data/collisioni/oggetti.json", R"({"oggetti": {"1": {"c": [[2, 0,0,100, 50,0,0, 0,0,0,1]]}}})");
    start();
    stand_on("village", 0, 0);
    CollisioniKalvo objects;
    const auto outcome = [&](Vec2 from, Vec2 step) {
        objects.avanza({from.x, 0, from.y}, {step.x, 0, step.y}, &*maps, 0, 1.0 / 60);
        return objects.ultimo_esito;
    };
    EXPECT_EQ(outcome({0.7f, 1.01f}, {0.09f, 0}), "");
    EXPECT_EQ(outcome({0.7f, 1.01f}, {0, -0.09f}), "attr");
    // Starts and ends in the blocked row and is let through; otherwise someone put there could not
    // walk out.
    EXPECT_EQ(outcome({0.7f, 0.5f}, {0, 0.09f}), "");
    // A ball at (1.5, 1.52), so whoever comes from the left at z = 1.02 is pushed towards the
    // blocked row. From 1.07 there is room enough to slide and stay in the free one.
    objects.aggiungi_area({0, 0}, {{.vnum = 1, .position = {150, -152, 0}}}, 0, 0);
    EXPECT_EQ(outcome({0.7f, 1.02f}, {0.09f, 0}), "attr");  // the ball turns him aside
    EXPECT_EQ(outcome({0.7f, 1.07f}, {0.09f, 0}), "scivola");
}

TEST_F(MapManagerTest, DamagedCellsForbidNothing) {
    start();
    int map = 0;
    // Each call takes a new map name, so that it doesn't meet the files of the one before.
    const auto blocked_by = [&](int columns, u32 stated_size, int rows = 2, std::string cells = std::string(6, '\1')) {
        const std::string name = "map" + std::to_string(++map);
        put_land("Assets/Terrain/" + name);
        put_attributes(name, columns, rows, cells, stated_size);
        stand_on(name, 0, 0);
        return maps->is_blocked(0, 0);
    };
    EXPECT_TRUE(blocked_by(3, 6));
    // The two counts, the stated size and the unpacked length all have to agree. Here 2 x 2 isn't
    // 6; then 4 x 2 fits its stated 8, but six cells come out; then 5 is stated for six; and the
    // last size fits no such counts.
    EXPECT_FALSE(blocked_by(2, 6));
    EXPECT_FALSE(blocked_by(4, 8));
    EXPECT_FALSE(blocked_by(3, 5));
    EXPECT_FALSE(blocked_by(0xffff, ~0u));
    constexpr int LARGE = 8200;  // 67 MB that a file of 65 KB would hold
    // All numbers agree in this one, and it is refused for its size alone.
    EXPECT_FALSE(blocked_by(LARGE, LARGE * LARGE, LARGE, std::string(LARGE * LARGE, '\1')));
    // Four letters and no counts: the reader has to check the length before it reads the rest of
    // the head.
    put("Assets/Data/collisioni/attr_map1.atr", "QWAT");
    stand_on("map1", 100, 0);
    EXPECT_FALSE(maps->is_blocked(100, 0));
    EXPECT_TRUE(logged("attributi non validi"));
}

}  // namespace
