// The practice world's content, read as the client reads it.
#include <glm/geometric.hpp>
#include <set>

#include "engine/scene/animation.h"
#include "engine/scene/model.h"
#include "engine/text/fill.h"
#include "practice/maker/content_folder.h"
#include "practice/maker/land.h"
#include "practice/maker/texts.h"
#include "practice/service/world_file.h"
#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_registry.h"
#include "src/Services/audio_manager.h"
#include "src/Services/locale.h"
#include "src/World/Effects/mesh_frames.h"
#include "src/World/Ground/collisioni_kalvo.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Ground/zone_names.h"
#include "src/World/Nature/acqua_kalvo.h"
#include "src/World/Nature/tree_kalvo.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Objects/object_frame.h"
#include "tests/kit/practice_content.h"

using namespace practice;

namespace {

// Holds the made content against the plans it comes from and against what the client's own readers
// make of it. The fixture reads the world file anew for each test; the tests walk its maps, items
// and creatures, load the matching assets through the client's classes and check names, files,
// free ground and shapes. Where a test walks or looks at the ground, it divides the server's
// places by METRE, as the client counts in metres. Two tests need no finished content: one shapes
// land from a plan of its own, the other feeds faulty tables to the maker of texts.
class WorldContent : public PracticeContentTest {
protected:
    const WorldFile world = read_world_file("practice/world.json").value();

    static Json json(const std::string& path) { return AssetIO::read_json(path); }
    static void expect_file(const std::string& path, const std::string& named_by) {
        EXPECT_TRUE(AssetIO::exists(path)) << named_by << " names " << path;
    }
};

TEST_F(WorldContent, EverythingHasANameInEveryLanguage) {
    Locale& locale = root.add<Locale>();
    // Italian is the measure: a language with fewer or more texts than this fails below.
    const size_t all = locale.translations["it"].size();
    EXPECT_GT(all, 100u);
    for (const Language& language : LANGUAGES) {
        const std::string code(language.code);
        locale.set_locale(code);
        EXPECT_EQ(locale.present_translations().size(), all) << code;
        // A key that comes back as itself counts as not translated.
        EXPECT_NE(translated("LOGIN_INSERT_USERNAME"), "LOGIN_INSERT_USERNAME") << code;
        for (const auto& [vnum, item] : world.items)
            EXPECT_NE(LocaleClient::nome_oggetto(int(vnum)), "") << code << vnum;
        for (const auto& [vnum, kind] : world.monsters)
            EXPECT_NE(LocaleClient::nome_mob(int(vnum)), "") << code << vnum;
        for (const auto& [vnum, kind] : world.merchants)
            EXPECT_NE(LocaleClient::nome_mob(int(vnum)), "") << code << vnum;
        for (const MapKind& map : world.maps)
            for (const MapKind::Gate& gate : map.gates)  // is called like the place that it leads to
                EXPECT_EQ(LocaleClient::nome_mob(int(gate.vnum)), testo(zone_name_key(gate.to))) << code << gate.to;
        for (const char* page : {"jobdesc_warrior.txt", "empiredesc_c.txt"})
            EXPECT_NE(LocaleClient::file_testo(page), "") << code;
        EXPECT_EQ(TestiGioco::bonus(TestiGioco::apply("APPLY_ATT_SPEED"), 7).find("UNKNOWN"), std::string::npos)
            << code;
    }
}

TEST_F(WorldContent, ItemsTellWhatTheyAreWorthInAFight) {
    root.add<Locale>();
    // The expected words are Italian although no language is set here, so the test also relies on
    // Locale starting in Italian.
    EXPECT_EQ(LocaleClient::riassunto_oggetto(10), "Attacco 12-18");
    EXPECT_EQ(LocaleClient::riassunto_oggetto(200), "Difesa 4");
    EXPECT_EQ(LocaleClient::riassunto_oggetto(401), "");  // a potion
}

// Those that the client ships are in the same form.
TEST_F(WorldContent, OwnTextsAreWhole) { EXPECT_NO_THROW(texts_by_language("resources/Assets/Locale/own.csv")); }

TEST_F(WorldContent, TheClientStartsWithoutComplaint) {
    root.add<Locale>();
    const AssetRegistry& registry = root.add<AssetRegistry>();
    root.add<AudioManager>();
    // Counted before the lookups below, so that it covers just what the three nodes log while they
    // start.
    EXPECT_EQ(std::ranges::count_if(log, [](const std::string& line) { return line.find("WARN") != line.npos; }), 0);

    EXPECT_EQ(registry.get_item_info(100).subtype, "WEAPON_TWO_HANDED");
    EXPECT_EQ(registry.get_item_size(100), 3);
    EXPECT_EQ(registry.nome_kalvo_mob(105), "Brigante*");
    EXPECT_EQ(registry.get_livello_mob(104), 8);
    EXPECT_EQ(registry.get_modello_mob(101), "Assets/Models/Monsters/stray_dog.glb");
}

TEST_F(WorldContent, LandscapesAreWhole) {
    MapManager& maps = root.add<MapManager>();
    for (const MapKind& map : world.maps) {
        SCOPED_TRACE(map.name);
        const auto found = maps.find_map_by_server_coords(int(map.start.x), int(map.start.y));
        ASSERT_TRUE(found);
        const auto land = maps.load_terrain_data(found->name);
        // The base places the land in the world. It has to be set, and the land made the current
        // one, before is_blocked is asked, since that call gets only a place and no land.
        land->base_x = maps.get_map_base_velmo(*found).x;
        land->base_z = maps.get_map_base_velmo(*found).y;
        EXPECT_EQ(land->width * METRE, map.area.size.x);
        maps.current_map = found->name;
        maps.current_map_data = land;

        const auto expect_free = [&](Vec2 place) { EXPECT_FALSE(maps.is_blocked(place.x / METRE, place.y / METRE)); };
        expect_free(map.start);
        for (const auto& gate : map.gates) {
            expect_free(gate.at);
            EXPECT_GE(glm::distance(gate.at, map.start), 10 * METRE) << "he may arrive with his view turned to it";
        }
        // Each stretch between two corners is probed at its start and at each further quarter:
        // from x = 10 to x = 50 that is 10, 20, 30 and 40. Its end is the start of the next
        // stretch, so the last corner of a path is not probed. A path with fewer than two corners
        // is passed over.
        for (const Json& path : read_json_file("practice/land/" + map.name + ".json")["paths"].items()) {
            const auto corners = path.get("through", std::vector<Vec2>());
            for (size_t i = 1; i < corners.size(); ++i)
                for (const float part : {0.0f, 0.25f, 0.5f, 0.75f})
                    expect_free(map.area.position + glm::mix(corners[i - 1], corners[i], part) * METRE);
        }
        EXPECT_TRUE(maps.is_ban_pk(map.start.x / METRE, map.start.y / METRE));
        EXPECT_TRUE(maps.is_blocked(map.area.position.x / METRE + 1, 1)) << "the edge of the map";

        for (const Json& layer : land->meta["layer"].items())
            for (const char* picture : {"tex", "nm"})
                expect_file("Assets/Terrain/_tex/" + layer.get(picture, "") + ".png", found->name);
        Node3D& place = root.add<Node3D>();
        const auto* water = AcquaKalvo::crea(land, land->base_x, land->base_z, place);
        frame();
        // Each map must have water. A failure here ends the whole test, so the maps after this one
        // are not looked at.
        ASSERT_TRUE(water);

        BuildingLoader& objects = root.add<BuildingLoader>(maps);
        // The name tells the loader whose objects to read, so it is set before the loading.
        objects.map_name = found->name;
        EXPECT_TRUE(objects.load_objects_data());
    }
    EXPECT_FALSE(maps.load_terrain_data("map_c1_new")->splatmap_img.empty());
}

// Walks up x = 50 from the wide path at y = 50 towards the narrow one that begins at y = 60.
// Halfway, at y = 55, the narrow one becomes the nearer, and a change from one path's verge to the
// other's could leave a step there.
TEST(LandTest, NoStepRunsThroughTheVergeOfAPathWhereANarrowOneIsNearer) {
    const Json hilly = parse_json(R"({"hills": {"level": 30, "height": 30, "width": 60}, "mountains": {"height": 0},
        "paths": [{"through": [[10, 50], [90, 50]]}, {"width": 2, "verge": 1, "through": [[50, 60], [50, 90]]}]})")
                           .value;
    const Land land(hilly, Vec2(100));
    for (float y = 47; y < 58; ++y) {
        // The second difference: nothing on an even slope, however steep, and large at a step.
        // Heights of 30, 31, 32 give 0, while 30, 30, 31 give 1 and fail.
        const float bend = land.height({50, y - 1}) + land.height({50, y + 1}) - 2 * land.height({50, y});
        EXPECT_LT(std::abs(bend), 0.5f) << y;
    }
}

TEST_F(WorldContent, TreesGrow) {
    for (const auto& [source, files] : json("Assets/Trees/alberi.json").entries())
        EXPECT_TRUE(TreeKalvo::crea(source)) << source;
}

// Whatever reaches the ground does so with each corner: small things lean, and larger ones stand on the lowest.
TEST_F(WorldContent, NothingHoversOnASlope) {
    constexpr float SEEN = 0.15f, PART = 0.65f;  // metres; of the box around a thing, whose corners are mostly empty
    MapManager& maps = root.add<MapManager>();
    const Json files = json("Assets/Models/Objects/oggetti.json");
    const Json kinds = read_json_file("practice/land/things.json");
    // Kept across the maps, so that a model used many times is read only once.
    std::map<std::string, Box> boxes;
    for (const MapKind& map : world.maps) {
        const auto ground = maps.load_terrain_data(map.name);
        const Json plan = json("Assets/Terrain/" + map.name + "/objects.json");
        for (const Json& object : plan["objects"].items()) {
            const MapObjectEntry thing = MapObjectEntry::read(object);
            // Two lookups, from vnum to model and from model to file. If either finds nothing the
            // name stays empty and the thing is skipped; the kinds are then asked by the file's
            // name up to its first dot.
            const std::string file = files.get(plan["vnum_model_map"].get(std::to_string(thing.vnum), ""), "");
            if (file.empty() || kinds[file.substr(0, file.find('.'))].get("floats", false)) continue;
            if (!boxes.contains(file)) {
                const auto model = read_model(AssetIO::read_bytes("Assets/Models/Objects/" + file), file);
                // A model may have several meshes; the box grows until it holds them all.
                for (const auto& mesh : model->meshes) boxes[file].add(mesh->box);
            }
            const Box& box = boxes[file];
            if (box.low.y > 10) continue;  // it hangs
            const Quat turn = base_kalvo(thing.rotation.x, thing.rotation.y, thing.rotation.z);
            const Vec3 middle = to_world(thing.position);
            for (const float x : {box.low.x, box.high.x})
                for (const float z : {box.low.z, box.high.z}) {
                    // The corners are drawn in towards the model's origin and brought to metres:
                    // with METRE at 100, one at x = 200 is tested 1.3 metres out. Only the
                    // underside counts.
                    const Vec3 corner = middle + turn * Vec3(x * PART, box.low.y, z * PART) / METRE;
                    const float land = ground->height_at(from_above(corner) + Vec2(ground->base_x, ground->base_z));
                    // One-sided: a corner may sink into the land as deep as it likes, but may not
                    // stand out by more than SEEN.
                    EXPECT_LT(corner.y, land + SEEN) << file << " at " << middle.x << ", " << middle.z;
                }
        }
    }
}

TEST_F(WorldContent, BridgesHideTheLandThatCarriesWalkers) {
    for (const MapKind& map : world.maps)
        for (const Json& bridge : read_json_file("practice/land/" + map.name + ".json")["bridges"].items()) {
            const Vec2 at = bridge.get("at", Vec2());
            // The plan counts in metres with y the other way round, and the objects have their
            // height last: a bridge at (20, 30) with level 5 belongs at (20, -30, 5) * METRE. The
            // places are compared exactly, and whichever thing stands there will do.
            const Vec3 place = Vec3(at.x, -at.y, bridge.get("level", 0.0f)) * METRE;
            const std::vector<Json> things = json("Assets/Terrain/" + map.name + "/objects.json")["objects"].items();
            const auto is_there = [&](const Json& thing) { return thing.get("position", Vec3()) == place; };
            EXPECT_TRUE(std::ranges::any_of(things, is_there)) << map.name;
        }
}

TEST_F(WorldContent, OneWalksThroughADoorwayButNotThroughItsWalls) {
    const Json models = json("Assets/Terrain/kalvo2_map_trent/objects.json")["vnum_model_map"];
    // The vnum is looked up by the model's name, so the test doesn't depend on which number the
    // map gave it.
    int ruin = 0;
    for (const auto& [vnum, model] : models.entries())
        if (model.as("") == "practice/ruined_gable.gr2") ruin = std::stoi(vnum);
    CollisioniKalvo objects;
    ASSERT_EQ(objects.aggiungi_area({0, 0}, {{.vnum = ruin, .position = {1000, -1000, 0}}}, 0, 0), 1);
    const auto arrives_at = [&](Vec3 at) {
        // Forty steps of 0.1 are 4 metres, so who starts at z = 8 and meets nothing ends at 12.
        // The gable stands at z = 10, and who runs into its wall stays short of that.
        for (int i = 0; i < 40; ++i) at += objects.avanza(at, {0, 0, 0.1f}, nullptr, 0, 1.0 / 60).mov;
        return at.z;
    };
    EXPECT_NEAR(arrives_at({10, 0, 8}), 12, 0.01f);
    for (const float aside : {-1.8f, 1.8f}) EXPECT_LT(arrives_at({10 + aside, 0, 8}), 10) << aside;
}

// Wherever one's feet carry one from where one arrives: it's one of the courts, or the way from one to the next.
TEST_F(WorldContent, NobodyLeavesTheTowerButThroughItsGates) {
    const std::string tower = "kalvo2_map_deviltower1";
    const MapKind& map = *std::ranges::find(world.maps, tower, &MapKind::name);
    MapManager& maps = root.add<MapManager>();
    const auto land = maps.load_terrain_data(tower);
    maps.current_map = tower, maps.current_map_data = land;
    std::vector<MapObjectEntry> things;
    for (const Json& thing : json("Assets/Terrain/" + tower + "/objects.json")["objects"].items())
        things.push_back(MapObjectEntry::read(thing));
    CollisioniKalvo objects;
    objects.aggiungi_area({0, 0}, things, 0, 0);

    const auto own_place = [&](Vec2 server_place) { return (server_place - map.area.position) / METRE; };
    // Three metres around a gate count as the gate itself.
    const auto leaves_by_gate = [&](Vec2 at) {
        return std::ranges::any_of(map.gates, [&](const auto& gate) {
            return glm::distance(own_place(gate.at), at) < 3;
        });
    };
    const Json plan = read_json_file("practice/land/" + tower + ".json");
    const auto inside = [&](Vec2 at) {
        // The way between the courts is a strip of 3.5 metres to each side of the start's x, at
        // whatever y.
        return std::abs(at.x - own_place(map.start).x) < 3.5f ||
               std::ranges::any_of(plan["plains"].items(), [&](const Json& court) {
                   return glm::distance(court.get("at", Vec2()), at) < court.get("radius", 0.0f);
               });
    };

    // A step is longer than a cell, so a free step along an axis always ends in another cell. With
    // a cell longer than the step it could end in the one it came from, and the search would stop
    // early.
    constexpr float STEP = 0.5f, CELL = 0.4f;  // metres
    std::set<std::pair<int, int>> reached;
    std::vector<Vec2> to_go_on = {own_place(map.start)};
    while (!to_go_on.empty()) {
        const Vec2 at = to_go_on.back();
        to_go_on.pop_back();
        ASSERT_TRUE(inside(at)) << "one gets out to " << at.x << ", " << at.y;
        // A gate ends the walk, so what lies behind it isn't tried. The check above comes first,
        // so that the gate itself has to lie inside too.
        if (leaves_by_gate(at)) continue;
        for (int direction = 0; direction < 8; ++direction) {
            const float angle = glm::radians(45.0f * float(direction));
            const Vec3 step = STEP * Vec3(std::cos(angle), 0, std::sin(angle));
            // Each step starts at the height of the land, and the height that the move gives back
            // is dropped. A step that is held up entirely leads back to the same cell and adds
            // nothing.
            const Vec3 moved = objects.avanza({at.x, land->height_at(at), at.y}, step, &maps, 0, 1.0 / 30).mov;
            const Vec2 there = at + Vec2(moved.x, moved.z);
            if (reached.emplace(int(there.x / CELL), int(there.y / CELL)).second) to_go_on.push_back(there);
        }
    }
    // Without this the test would also pass if he could not move at all: the cell in the middle of
    // each court must have been reached.
    for (const Json& court : plan["plains"].items()) {
        const Vec2 middle = court.get("at", Vec2());
        EXPECT_TRUE(reached.contains({int(middle.x / CELL), int(middle.y / CELL)})) << middle.y;
    }
}

TEST_F(WorldContent, WhatIsNamedIsThere) {
    const std::string effects = "Assets/EffettiKalvo/";
    // From the index to an effect's id, from there to its own file, and then to the first texture
    // of each of its groups.
    for (const auto& [path, id] : json(effects + "effetti.json").entries())
        for (const Json& group : json(effects + id.as("") + ".json")["particelle"].items())
            expect_file(effects + group["texture"][0].as(""), path);
    for (const auto& [affect, shown] : json("Assets/Data/affect_icons.json").entries()) {
        EXPECT_FALSE(AssetIO::load_image(shown.get("icon", "")).all_transparent()) << affect;
        EXPECT_NE(shown["name"].get("ae", ""), "") << affect;
    }
    for (const auto& [digit, picture] : json("Assets/Data/effetti_attore.json")["cifre"].entries())
        expect_file(effects + picture.as(""), digit);
    for (const auto& [path, tree] : json("Assets/Trees/alberi.json").entries())
        for (const auto& [part, file] : tree.entries())
            if (!file.truth()) expect_file("Assets/Trees/" + file.as(""), path);  // or it tells how the tree behaves
    const Json sounds = json("Assets/Audio/indice_audio.json");
    for (const auto& [source, file] : sounds.entries()) expect_file(file.as(""), source);
    // Here a sound is named by its key in the index, whose files were checked just above, so being
    // in the index is enough.
    for (const auto& [map, heard] : json("Assets/Audio/ambienti_mappe.json").entries())
        for (const Json& sound : heard["oggetti"].items()) EXPECT_FALSE(sounds[sound.get("file", "")].is_null()) << map;
}

// At the end of each picture, and thus never far from it.
TEST_F(WorldContent, ABladesLightBeginsAtTheBlade) {
    const std::string moves = "Assets/Models/PC/moves_m.glb";
    const auto model = read_model(AssetIO::read_bytes(moves), moves);
    int seen = 0;
    // Each swing holds three numbers: when in the clip it begins, how long it cuts, and how far
    // the blade's tip lies from the hand along the bone's z.
    for (const auto& [clip, swing] : read_json_file("practice/effects/swings.json").entries()) {
        const std::string file = "Assets/EffettiKalvo/swing_" + clip + ".mde";
        if (!AssetIO::exists(file)) continue;  // later cuts of a clip
        const auto figure = model->instance();
        AnimationPlayer& player = figure->add<AnimationPlayer>(model->clips);
        player.play(clip);
        const Skeleton& skeleton = *figure->descendant<Skeleton>();
        const int hand = skeleton.bone("equip_right_hand");
        const double begins = swing[0].as(0.0), cuts = swing[1].as(0.0), step = 0.01;
        const std::vector<MeshFrames> light = read_mesh_frames(AssetIO::read_bytes(file));
        ASSERT_EQ(light.size(), 1u) << clip;
        // Picture i covers the hundredth of a second that ends at (i + 1) * 0.01, so picture 3 is
        // compared with the hand 0.04 seconds after the beginning.
        for (size_t i = 1; double(i + 1) * step < cuts; ++i, ++seen) {
            player.seek(begins + double(i + 1) * step);
            const Vec3 tip = skeleton.world_transform() * skeleton.bone_transform(hand) *
                             Vec4(0, 0, swing[2].as(0.0f), 1);
            const Surface& surface = light[0].frames.at(i).mesh->surfaces[0];
            // The newest edge has the greatest x and the smallest y in its uv: a corner at (1, 0)
            // gives -1, one at (0, 1) gives 1. Its index also finds the position, as both lists
            // run over the same corners.
            const auto newest = std::ranges::min_element(surface.uv, {}, [](Vec2 uv) { return uv.y - uv.x; });
            const Vec3 edge = surface.positions[size_t(newest - surface.uv.begin())];
            EXPECT_LT(glm::distance(edge, tip), 25) << clip << " " << i;  // centimetres
        }
    }
    // Clips without a file are skipped above, so this makes sure that enough pictures were
    // compared at all.
    EXPECT_GT(seen, 200);
}

TEST_F(WorldContent, MistakesInTheTextsAreNamed) {
    const std::filesystem::path folder = user_data.absolute("texts");
    const std::string header = "key,it,en,de,es,pl,pt,ro,tr,ar\n";
    // Each of these gets only its header, so that a mistake can come only from the row under test.
    for (const char* file :
         {"items",
          "item_descriptions",
          "creatures",
          "skills",
          "skill_descriptions",
          "bonuses",
          "pages",
          "quests",
          "letters",
          "together"})
        user_data.write(fill_text("texts/%s.csv", file), header);
    // Writes the row over the one before, and returns the message from "csv:" on, without the
    // folder, which differs from run to run. Nothing but a Mistake is caught; an empty answer
    // means that the row was taken.
    const auto mistake = [&](const std::string& row) -> std::string {
        user_data.write("texts/interface/all.csv", header + row);
        try {
            put_texts(ContentFolder(user_data.absolute("out")), folder);
        } catch (const Mistake& found) {
            const std::string what = found.what();
            return what.substr(what.find("csv:"));
        }
        return "";
    };
    EXPECT_EQ(mistake("A,1,2,3,4,5,6,7,8,\"9, 10\"\n"), "");
    EXPECT_EQ(mistake("A,1,2,3,4,5,6,7,8\n"), "csv:2: A: needs a text for each language, no more");
    EXPECT_EQ(mistake("A,1,2,3,4,5,6,7,,9\n"), "csv:2: A: a text is missing");
    // The third text, the German one, has %s where the others have %d, and the message quotes that
    // text.
    EXPECT_EQ(mistake("A,%d,%d,%s,%d,%d,%d,%d,%d,%d\n"), "csv:2: A: the placeholders differ in: %s");
}

}  // namespace
