// The models of the practice world have what the game asks of them: bones to hold things, and clips by their names.
#include <filesystem>
#include <fstream>

#include "engine/files/json.h"
#include "engine/scene/model.h"

namespace {

const std::string CONTENT = "practice/content/";

// Reads in binary so that no byte of a model is changed. A file that can't be opened gives an
// empty string instead of an error, and the check of the textures below counts on that.
std::string file(const std::string& path) {
    std::ifstream stream(CONTENT + path, std::ios::binary);
    return {std::istreambuf_iterator(stream), {}};
}

// Callers give the path relative to the content folder, because file() puts that folder in front.
std::shared_ptr<const Model> model(const std::string& path) {
    const std::string bytes = file(path);
    return read_model(as_bytes(bytes), path);
}

// A model without a skeleton has no bone at all, so the pointer is tested before the search. Index
// 0 is a bone like the others, hence >= 0.
bool has_bone(const Model& model, std::string_view name) { return model.bones && model.bones->find(name) >= 0; }

TEST(PracticeModels, EveryFileIsRead) {
    int count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(CONTENT + "Assets/Models")) {
        if (entry.path().extension() != ".glb") continue;
        SCOPED_TRACE(entry.path().string());
        // The iterator's paths already begin with the content folder. They are made relative
        // first, or model() would put it in front a second time.
        const auto made = model(std::filesystem::relative(entry.path(), CONTENT).string());
        ASSERT_TRUE(made);
        // A file may hold nothing but clips, so a model without meshes passes if it has those.
        EXPECT_TRUE(!made->meshes.empty() || made->clips);
        ++count;
    }
    // Without a least number the test would pass on a folder that holds no models.
    EXPECT_GT(count, 50);
}

TEST(PracticeModels, PlayersHoldWeaponsAndKnowTheirBlows) {
    const Json races = parse_json(file("Assets/Models/PC/pc_models.json")).value;
    const Json combos = parse_json(file("Assets/Data/combo_pg.json")).value;
    const Json skills = parse_json(file("Assets/Models/PC/motion_alias.json")).value;
    ASSERT_EQ(races.size(), 9u);
    for (int race = 0; race < 9; ++race) {
        SCOPED_TRACE(race);
        const Json entry = races[std::to_string(race)];
        // The names cross here: the entry's "body" file is asked for the clips, its "base" file
        // for the bones.
        const auto moves = model(entry.get("body", "")), body = model(entry.get("base", ""));
        ASSERT_TRUE(moves && moves->clips && body && body->clips);
        for (const char* bone : {"Bip01", "Bip01 Pelvis", "Bip01 Spine2", "Bip01 Head", "Bip01 R Hand"})
            EXPECT_TRUE(has_bone(*body, bone)) << bone;
        // The first name is for the right hand and must be a bone. The second may be empty, and
        // then no left bone is asked for.
        const std::string right = entry["armi"][0].as(""), left = entry["armi"][1].as("");
        EXPECT_TRUE(has_bone(*body, right)) << right;
        EXPECT_TRUE(left.empty() || has_bone(*body, left)) << left;
        for (const auto& [shape, files] : entry["forme"].entries()) {
            EXPECT_TRUE(model(files.get("glb", ""))) << shape;
            for (const Json& texture : files["tex"].items()) EXPECT_FALSE(file(texture.as("")).empty()) << shape;
        }

        const auto knows = [&](const std::string& clip) { return moves->clips->find(clip) != nullptr; };
        for (const char* clip : {"intro_wait", "general__wait", "general__run", "front_damage", "dead", "horse__wait"})
            EXPECT_TRUE(knows(clip)) << clip;
        for (const auto& [mode, blows] : combos[std::to_string(race)].entries())
            for (const auto& [blow, times] : blows.entries()) {
                // A blow may have a clip of its own mode or share a common one. A mode that begins
                // with "horse" falls back on "horse__" and the blow's name, the others on
                // "general__".
                const bool rides = mode.starts_with("horse");
                EXPECT_TRUE(knows(mode + "__" + blow) || knows((rides ? "horse__" : "general__") + blow))
                    << mode << blow;
                // The defaults make missing numbers fail: without them 9.0 would have to be less
                // than 0.0.
                EXPECT_LT(times[4].as(9.0), times[0].as(0.0)) << "a hit after the blow's end";
            }
        // The skills are listed for four entries only: races 4 to 7 use those of 0 to 3 again, and
        // race 8 those of 0.
        for (const auto& [word, alias] : skills[std::to_string(race % 4)].entries())
            EXPECT_TRUE(knows("skill_" + alias.get("gr2", ""))) << word;
    }
}

TEST(PracticeModels, MonstersCanDoWhatTheyMust) {
    const std::string folder = "Assets/Models/Monsters/";
    for (const auto& entry : std::filesystem::directory_iterator(CONTENT + folder)) {
        const auto monster = model(folder + entry.path().filename().string());
        ASSERT_TRUE(monster && monster->clips) << entry.path();
        for (const char* clip : {"wait", "walk", "run", "attack", "front_damage", "dead"})
            EXPECT_TRUE(monster->clips->find(clip)) << entry.path() << clip;
    }
    EXPECT_TRUE(has_bone(*model(folder + "pony.glb"), "saddle"));
}

}  // namespace
