// The game's content, and what is known about it.
#include "src/Services/asset_registry.h"

#include "engine/data/image_files.h"
#include "src/Chat/locale_client.h"
#include "src/Services/asset_io.h"
#include "src/Services/texture_streamer.h"
#include "tests/kit/content_test.h"

namespace {

using Names = std::vector<std::string>;

class AssetTest : public ContentTest {};

TEST_F(AssetTest, FoldersListWhatPackagedContentStandsFor) {
    // A file and its .import are listed once, .remap stands for the file without that ending, and
    // .uid files and hidden folders are left out.
    for (const std::string name : {"a.png", "a.png.import", "b.GLB.remap", "c.uid", "plain", "sub/x", ".hidden/x"})
        put("models/" + name, "");
    EXPECT_EQ(AssetIO::list_dir("models"), (Names{"a.png", "b.GLB", "plain"}));
    // The ending is compared without regard to case, though the name is listed as it is written.
    EXPECT_EQ(AssetIO::list_dir("models", "PNG"), Names{"a.png"});
    EXPECT_EQ(AssetIO::list_dir("models", "glb"), Names{"b.GLB"});
    EXPECT_EQ(AssetIO::list_dir("missing"), Names());
    EXPECT_EQ(AssetIO::list_subdirs("models"), Names{"sub"});
}

TEST_F(AssetTest, FilesReadAsEmptyWhenMissingOrDamaged) {
    put("list.json", "[1, 2]");
    put("broken.json", "{\n\"a\": }");
    put("dot.png", as_text(encode_png(Image(3, 2))));
    EXPECT_EQ(AssetIO::read_json("list.json").size(), 2u);
    EXPECT_EQ(AssetIO::load_image("dot.png").width, 3);
    for (const char* path : {"", "missing"}) {
        EXPECT_FALSE(AssetIO::exists(path));
        EXPECT_TRUE(AssetIO::read_json(path).is_null());
        EXPECT_TRUE(AssetIO::load_image(path).empty());
    }
    // A missing file is an ordinary case and logs nothing. Only a damaged one does, with the line
    // where reading failed.
    EXPECT_EQ(log, Names());
    EXPECT_TRUE(AssetIO::read_json("broken.json").is_null());
    EXPECT_TRUE(logged("[AssetIO] JSON non valido broken.json: "));
    EXPECT_TRUE(logged("(riga 2)"));
}

TEST_F(AssetTest, ItemsHaveTheirNameInThePresentLanguage) {
    // Entries without a number as key, such as "x", or without an object as value, such as 22, are
    // passed over. That leaves three.
    put("Assets/Data/item_proto.json", R"({
        "19": {"type": "ITEM_WEAPON", "subtype": "WEAPON_SWORD", "size": 5, "values": [1, 2, 3, 4], "wear": "WEAR_WEAPON"},
        "20": {"type": "ITEM_USE", "subtype": 7, "size": 0},
        "21": {"type": "ITEM_ETC"}, "x": {"type": "ITEM_ETC"}, "22": 3
    })");
    put("Assets/Locale/en/item_names.txt", "19\tSword\n50\tApple\n");
    put("Assets/Locale/de/item_names.txt", "19\tSchwert\n");
    AssetRegistry& registry = root.add<AssetRegistry>();
    LocaleClient::forza_lingua("en");

    const ItemProtoEntry sword = registry.get_item_info(19);
    EXPECT_EQ(sword.type, "ITEM_WEAPON");
    EXPECT_EQ(sword.wear, "WEAR_WEAPON");
    // Four values are given, and the other two places are filled with 0.
    EXPECT_EQ(sword.values, (std::array{1, 2, 3, 4, 0, 0}));
    EXPECT_EQ(sword.name, "Sword");
    EXPECT_EQ(registry.get_item_info(20).subtype, "7");
    // Item 50 is known by its name only. Asking for it gives the name with an empty type and adds
    // nothing to the table.
    EXPECT_EQ(registry.get_item_info(50).name, "Apple");
    EXPECT_EQ(registry.get_item_info(50).type, "");
    EXPECT_EQ(registry.item_proto.size(), 3u);
    // The registry is not built again, so names have to follow the language while it lives.
    LocaleClient::forza_lingua("de");
    EXPECT_EQ(registry.get_item_info(19).name, "Schwert");
    // Sizes are kept between 1 and 3: 5 becomes 3, while 0 or no size at all becomes 1.
    for (const auto& [vnum, size] : {std::pair(19, 3), {20, 1}, {21, 1}, {50, 1}})
        EXPECT_EQ(registry.get_item_size(vnum), size) << vnum;
}

TEST_F(AssetTest, MonstersHaveLevelsAndTheAggressiveAStar) {
    // Spaces and line ends around a number are ignored, and lines that aren't numbers are skipped.
    put("Assets/Data/mob_aggressivi.txt", "101 \r\nwolf\n102\n");
    put("Assets/Locale/it/mob_names.txt", "101\tLupo\n103\tLupo\n");
    // Empty columns don't count, so 101 has level 5. Of two lines for 102 the last holds, and 103
    // without a level gets 0.
    put("Assets/Data/mob_levels.txt", "101\t\t5\tx\nwolf\t7\n102\t3\n102\t4\n103\n");
    AssetRegistry& registry = root.add<AssetRegistry>();
    EXPECT_EQ(registry.nome_kalvo_mob(101), "Lupo*");
    // A monster without a name gets no star either, though 102 is aggressive.
    EXPECT_EQ(registry.nome_kalvo_mob(102), "");
    EXPECT_EQ(registry.nome_kalvo_mob(103), "Lupo");
    EXPECT_EQ(registry.get_livello_mob(101), 5);
    EXPECT_EQ(registry.get_livello_mob(102), 4);
    EXPECT_EQ(registry.get_livello_mob(103), 0);
}

TEST_F(AssetTest, ModelsOfMonstersComeFromTheFirstTableThatKnowsThem) {
    const std::string monsters = AssetRegistry::MODELLI_MOB_BASE;
    const std::string merchants = AssetRegistry::MODELLI_NPC_BASE;
    put("Tools/mob_registry.json", R"({"5": {"model": "full/five.glb"}, "2": {"model": "unused"}})");
    put("Tools/npc_registry.json", R"({"6": {"model": "full/six.glb"}})");
    put(monsters + "mob_vnum_to_glb.json", R"({"1": "one.glb", "2": "two.glb", "3": "three.glb"})");
    put(merchants + "npc_registry.json", R"({"1": "first.glb"})");
    put(merchants + "npc2_registry.json", R"({"1": "second.glb", "4": "four.glb", "old_smith": "smith.glb"})");
    AssetRegistry& registry = root.add<AssetRegistry>();
    // An empty answer means that the client knows no model, and the tables are asked.
    registry.client_model_of_mob = [](int vnum) { return vnum == 3 ? "client.glb" : ""; };
    // Merchants come before monsters (1), and their first table before the second. The client
    // comes before the monsters' table (3), and the tables under Tools come last (2), with paths
    // that are already complete (5, 6).
    const std::pair<int, std::string> CASES[] = {
        {1, merchants + "first.glb"},
        {2, monsters + "two.glb"},
        {3, "client.glb"},
        {4, merchants + "four.glb"},
        {5, "full/five.glb"},
        {6, "full/six.glb"},
        {7, ""},
    };
    for (const auto& [vnum, model] : CASES) EXPECT_EQ(registry.get_modello_mob(vnum), model) << vnum;
    // The name is matched without regard to case, with spaces for underscores, and the article in
    // front doesn't matter.
    EXPECT_EQ(registry.get_modello_npc_per_nome("The Old Smith"), merchants + "smith.glb");
}

TEST_F(AssetTest, ModelsOfItemsAreFoundByNumberAndBySimilarNames) {
    const std::string weapons = "Assets/Models/Weapons/";
    const std::string armors = "Assets/Models/Armors/";
    put(weapons + "weapon_vnum_to_glb.json", R"({"weapon_150": "b", "weapon_00150": "a", "weapon_7": "c"})");
    put(armors + "armor_name_to_glb.json", R"({"z-dragon": "z", "dragon_armor_plus": "plus", "dragon": "dragon",
        "hair_1_1": "h1", "hair_100_1": "h100"})");
    put("Assets/Data/costume_vnum_to_name.json", R"({"11": "Dragon Armor-Plus", "12": "Black Z-Dragon Suit"})");
    put("Assets/Data/hair_vnum_to_glb.json", R"({"60002": "Dragon", "70000": "hair_1_1"})");
    AssetRegistry& registry = root.add<AssetRegistry>();

    // Two keys mean weapon 150, and the one padded with zeros wins.
    EXPECT_EQ(registry.get_modello_arma(150), weapons + "a");
    EXPECT_EQ(registry.get_modello_arma(7), weapons + "c");
    EXPECT_EQ(registry.get_modello_arma(0), "");
    // Costumes go by way of their name: "Dragon Armor-Plus" is found as dragon_armor_plus, ahead
    // of the shorter "dragon" that would fit too.
    EXPECT_EQ(registry.get_modello_armatura_da_vnum(11), armors + "plus");
    EXPECT_EQ(registry.get_modello_armatura_da_vnum(12), armors + "z");  // the first of two that fit
    EXPECT_EQ(registry.get_modello_armatura_da_vnum(13), "");
    // 60002 and 70000 are listed in the table of hair. The others are worked out from their
    // number, where 60301 comes to the same model as 60001.
    for (const auto& [vnum, model] :
         {std::pair(60001, "h1"), {60100, "h100"}, {60301, "h1"}, {60002, "dragon"}, {70000, "h1"}})
        EXPECT_EQ(registry.get_modello_capelli(vnum), armors + model) << vnum;
    EXPECT_EQ(registry.get_modello_capelli(60400), "");
}

TEST_F(AssetTest, LargeTexturesStayUntilOthersAreWantedMore) {
    const auto picture = [](int width) { return encode_png(Image(width, 512, Pixels::one8)); };
    const Bytes large = picture(512);
    const auto name = [](int i) { return std::to_string(i) + ".png"; };
    // One picture more than the 256 that are kept.
    for (int i = 0; i <= 256; ++i) put(name(i), as_text(large));
    put("small.png", as_text(picture(511)));
    TextureStreamer& streamer = root.add<TextureStreamer>();

    EXPECT_EQ(streamer.load_texture_fs("missing.png"), nullptr);
    // 511 pixels are just too few for a texture to be kept, so the cache is still empty.
    EXPECT_EQ(streamer.load_texture_fs("small.png")->width, 511);
    EXPECT_EQ(streamer.get_stats().entries, 0u);
    for (int i = 0; i < 256; ++i) streamer.load_texture_fs(name(i));
    // Weak pointers, so that the test itself doesn't keep the textures alive.
    const std::weak_ptr<MaterialTexture> first = streamer.load_texture_fs(name(0));
    const std::weak_ptr<MaterialTexture> second = streamer.load_texture_fs(name(1));
    // Used once more, 0 is newer than 1. After 2 to 255 have been used too, 1 is the oldest and
    // has to make room for 256.
    streamer.load_texture_fs(name(0));
    for (int i = 2; i < 256; ++i) streamer.load_texture_fs(name(i));
    streamer.load_texture_fs(name(256));
    EXPECT_TRUE(second.expired());
    EXPECT_EQ(streamer.load_texture_fs(name(0)), first.lock());
    EXPECT_EQ(streamer.get_stats().entries, 256u);
    // At four bytes for each pixel, 512 x 512 make exactly 1 MB, so 256 entries are 256 MB.
    EXPECT_EQ(streamer.get_stats().total_mb, 256);
    streamer.clear_cache();
    EXPECT_TRUE(first.expired());
}

}  // namespace
