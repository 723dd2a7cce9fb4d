// Models that are read once, and materials that many instances share.
#include "engine/data/image_files.h"
#include "engine/data/text_forms.h"
#include "engine/scene/animation.h"
#include "src/Services/asset_materials.h"
#include "src/Services/scene_cache.h"
#include "tests/kit/content_test.h"
#include "tests/kit/figure_file.h"

namespace {

class ModelsTest : public ContentTest {
protected:
    ModelsTest() {
        // With the clock stopped, the ages of cached scenes come from work_for and not from how
        // long the test takes.
        stop_clock();
        for (int i = 0; i < 98; ++i) put(rock(i), R"({"nodes": [{"name": "rock"}]})");
        put("figure.glb", as_text(figure_file()));
    }
    static std::string rock(int number) { return fill_text("rocks/%d.gltf", number); }
    // Whether the cache still knows it: then it doesn't matter that the file is gone.
    bool kept(const std::string& path) {
        const std::string file = "resources/" + path, aside = "resources/aside";
        user_data.rename(file, aside);
        const bool found = AssetIO::load_scene(path) != nullptr;
        user_data.rename(aside, file);
        return found;
    }
};

TEST_F(ModelsTest, TheCacheForgetsTheOldest) {
    for (int i = 0; i < 96; ++i) EXPECT_TRUE(AssetIO::load_scene(rock(i)));
    EXPECT_TRUE(kept(rock(0)));  // though it was used again, it goes first
    // The cache holds 96 scenes, and this is the 97th. The first one loaded makes room, even
    // though kept() has just asked for it: at the limit the order of loading decides, not the last
    // use.
    AssetIO::load_scene(rock(96));
    EXPECT_EQ(AssetIO::scene_in_cache(), AssetIO::MAX_SCENE_IN_CACHE);
    EXPECT_FALSE(kept(rock(0)));
    EXPECT_TRUE(kept(rock(1)));
    AssetIO::dimentica_scena(rock(1));
    EXPECT_FALSE(kept(rock(1)));

    EXPECT_FALSE(AssetIO::load_scene(""));
    EXPECT_FALSE(AssetIO::load_scene("none.glb"));
}

TEST_F(ModelsTest, WhatNobodyHasAskedForIsLetGo) {
    for (int i = 0; i < 40; ++i) AssetIO::load_scene(rock(i));
    work_for(10);
    // Asking again renews the scene's age: at the cleaning below it is 20 old and stays, while the
    // other 39 are 30 old and may go.
    AssetIO::load_scene(rock(3));
    work_for(20);
    // One call doesn't clear everything: the first lets 30 of the 39 old scenes go, the second the
    // other 9.
    AssetIO::pulisci_cache();
    EXPECT_EQ(AssetIO::scene_in_cache(), 10u);
    AssetIO::pulisci_cache();
    EXPECT_EQ(AssetIO::scene_in_cache(), 1u);
    EXPECT_TRUE(kept(rock(3)));
}

TEST_F(ModelsTest, InstancesOfAKindShareTheirLooks) {
    const auto one = AssetIO::load_scene("figure.glb"), two = AssetIO::load_scene("figure.glb");
    auto& mesh = *one->descendant<MeshNode>("body");
    const auto imported = mesh.active_material(0);
    // It flips the flag instead of setting it, so a second run on the shared material would turn
    // it back to false and show up below.
    const auto two_sided = [](Material& material) { material.two_sided = !material.two_sided; };
    AssetIO::configura_materiali(*one, "house", two_sided);
    AssetIO::configura_materiali(*two, "house", two_sided);
    const auto configured = mesh.active_material(0);
    EXPECT_TRUE(configured->two_sided);
    // The configured material is a copy, and the imported one must stay as it was, since other
    // kinds, such as "player", start from it.
    EXPECT_FALSE(imported->two_sided);
    EXPECT_EQ(configured, two->descendant<MeshNode>("body")->active_material(0));
    EXPECT_NE(configured, AssetIO::materiale_configurato(imported, "player", two_sided));

    // A mesh gets a material of its own once, and later calls return the same one. Configuring it
    // for a kind hands back that very object and not the shared copy, so changes to it stay with
    // this instance.
    const auto own = AssetIO::materiale_proprio(mesh, 0);
    EXPECT_NE(own, configured);
    EXPECT_EQ(own, AssetIO::materiale_proprio(mesh, 0));
    EXPECT_EQ(own, AssetIO::materiale_configurato(own, "house", two_sided));
    EXPECT_FALSE(own->two_sided);
}

TEST_F(ModelsTest, ClipsWithoutMovementAreLeftOut) {
    // Times of the only key, and what becomes of the clip.
    const auto clips_with_key_at = [&](float time) {
        // The time is part of the name, as a path used twice would bring back the first clip from
        // the cache.
        const std::string path = fill_text("clip%f.gltf", time);
        // Four floats make the 16 bytes of the buffer: the key's time in the first 4, then the
        // translation in the 12 from offset 4.
        const float values[] = {time, 0, 0, 0};
        const std::string data = to_base64(as_bytes(std::string_view(reinterpret_cast<const char*>(values), 16)));
        put(path,
            fill_text(
                R"({"nodes": [{"name": "sail"}], "buffers": [{"byteLength": 16, "uri": "data:;base64,%s"}],)"
                R"("bufferViews": [{"buffer": 0, "byteLength": 4}, {"buffer": 0, "byteOffset": 4, "byteLength": 12}],)"
                R"("accessors": [{"bufferView": 0, "componentType": 5126, "count": 1, "type": "SCALAR"},)"
                R"({"bufferView": 1, "componentType": 5126, "count": 1, "type": "VEC3"}],)"
                R"("animations": [{"name": "turn", "samplers": [{"input": 0, "output": 1}],)"
                R"("channels": [{"sampler": 0, "target": {"node": 0, "path": "translation"}}]}]})",
                data
            ));
        const auto model = AssetIO::load_scene(path);
        const auto* player = model->descendant<AnimationPlayer>();
        return player ? player->clips->entries.size() : 0;
    };
    // A single key at 0 gives a clip without length, which is left out. At 0.5 it has a length and
    // stays, although the translation is zero in both.
    EXPECT_EQ(clips_with_key_at(0), 0u);
    EXPECT_EQ(clips_with_key_at(0.5f), 1u);
}

TEST_F(ModelsTest, TexturesAreReadOnceWhileTheyAreUsed) {
    put("wood.png", as_text(encode_png(Image(4, 2))));
    auto wood = AssetIO::load_texture("wood.png");
    ASSERT_TRUE(wood);
    EXPECT_TRUE(wood->transparent);
    user_data.remove("resources/wood.png");
    // The file is gone, so this can only be the texture that wood still holds. The cache doesn't
    // keep it alive by itself: once wood lets go, loading needs the file again and fails.
    EXPECT_EQ(AssetIO::load_texture("wood.png"), wood);
    wood = nullptr;
    EXPECT_FALSE(AssetIO::load_texture("wood.png"));
    EXPECT_FALSE(AssetIO::load_texture(""));
}

}  // namespace
