/*
 * Reads go through a stack of mounted folders and zip packs, and the tests here pin down which
 * layer answers. The fixture writes two folders that share a.txt with different words in it, packs
 * the second one and mounts the first, so the text that is read tells where it came from. Tests
 * then mount more on top, and the destructor takes the pack and the base folder off again.
 */
#include "engine/files/resources.h"

#include <thread>

#include "tests/kit/user_data_test.h"

namespace {

using Names = std::vector<std::string>;

class ResourcesTest : public UserDataTest {
protected:
    ResourcesTest() {
        user_data.write("base/Assets/a.txt", "base");
        user_data.write("base/Assets/b.txt", "only here");
        // The target is relative to the link, so it leads to the Assets beside it.
        std::filesystem::create_directory_symlink("Assets", base + "/Linked");
        user_data.write("content/Assets/a.txt", "pack");
        user_data.write("content/Assets/new/long.txt", std::string(1'000'000, 'x'));
        // Run from inside content, so that names in the pack begin with "Assets/" as they do in
        // the folder.
        platform.run({"cmake", "-E", "chdir", content, "cmake", "-E", "tar", "cf", pack, "--format=zip", "Assets"});
        resources.mount(base);
    }
    ~ResourcesTest() override {
        resources.unmount(pack);
        resources.unmount(base);
    }

    const std::string base = user_data.absolute("base");
    const std::string content = user_data.absolute("content");
    const std::string pack = user_data.absolute("a.pck");
};

TEST_F(ResourcesTest, PackCoversTheFolder) {
    EXPECT_EQ(resources.read_text("Assets/a.txt"), "base");
    ASSERT_TRUE(resources.mount(pack));
    EXPECT_EQ(resources.read_text("Assets/a.txt"), "pack");
    EXPECT_EQ(resources.read_text("Assets/b.txt"), "only here");
    EXPECT_EQ(resources.files_in("Assets"), (Names{"a.txt", "b.txt"}));
    EXPECT_EQ(resources.folders_in("Assets"), Names{"new"});
    EXPECT_EQ(resources.folders_in(""), (Names{"Assets", "Linked"}));
    EXPECT_EQ(resources.read_text("Linked/b.txt"), "only here");
    EXPECT_FALSE(resources.exists("Assets"));
    EXPECT_FALSE(resources.exists(""));
    EXPECT_FALSE(resources.read("Assets/missing.txt"));
    // Mounting the folder again brings it to the front, over the pack.
    resources.mount(base);
    EXPECT_EQ(resources.read_text("Assets/a.txt"), "base");
    EXPECT_FALSE(resources.read("Assets"));
}

TEST_F(ResourcesTest, FoldersOfTheCommandLineComeLast) {
    platform.arguments = {"--resources=" + base, "--resources=" + content};
    resources.open();
    EXPECT_EQ(resources.read_text("Assets/a.txt"), "pack");
    EXPECT_EQ(resources.read_text("Assets/b.txt"), "only here");
    // The destructor knows only base and the pack, so this one has to go here.
    resources.unmount(content);
}

TEST_F(ResourcesTest, PathsStayInside) {
    user_data.write("secret.txt", "secret");
    for (const std::string& path : Names{"../secret.txt", "Assets/../../secret.txt", user_data.absolute("secret.txt")})
        EXPECT_FALSE(resources.exists(path) || resources.read(path)) << path;
}

TEST_F(ResourcesTest, BrokenPackIsRefused) {
    // A zip keeps its list of entries at the end, which the first 1000 bytes don't reach.
    user_data.write("broken.pck", user_data.read_text("a.pck").substr(0, 1000));
    EXPECT_FALSE(resources.mount(user_data.absolute("broken.pck")));
    EXPECT_TRUE(logged("ERROR: can't mount"));
}

TEST_F(ResourcesTest, ThreadsReadOnePack) {
    resources.mount(pack);
    std::atomic<int> sound = 0;
    const auto read_often = [&] {
        for (int i = 0; i < 20; ++i)
            if (resources.read_text("Assets/new/long.txt") == std::string(1'000'000, 'x')) ++sound;
    };
    std::thread other(read_often);
    read_often();
    other.join();
    EXPECT_EQ(sound, 40);
}

}  // namespace
