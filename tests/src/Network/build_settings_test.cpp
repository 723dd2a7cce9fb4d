// The file with what only a server's owner knows.
#include "src/Network/build_settings.h"

#include "tests/kit/user_data_test.h"

namespace {

// Checks how a JSON file overrides the built-in settings, and that a file with a fault in it
// changes none of them. Each test writes its text into the user data folder and loads it from
// there by absolute path. The settings are one global object, so the fixture resets it both before
// and after a test; otherwise values loaded here would leak into other tests.
class BuildSettingsTest : public UserDataTest {
protected:
    BuildSettingsTest() { build_settings = {}; }
    ~BuildSettingsTest() override { build_settings = {}; }

    bool load(const std::string& text) {
        user_data.write("servers.json", text);
        return load_build_settings(user_data.absolute("servers.json"));
    }
};

TEST_F(BuildSettingsTest, ReplaceWhatTheyName) {
    std::string table;
    for (size_t i = 0; i < BuildSettings::SEQUENCE_SIZE; ++i) table += "aB";
    user_data.write("sequence.hex", table + "\n");
    ASSERT_TRUE(load(
        R"({
        "server_produzione": "game.example", "game_port": 14003,
        "default_key": "00112233445566778899aabbccddeeff", "sequence_table": "sequence.hex",
        "client_version": ["game.exe"], "whitelist": {"host": "www.example", "key": ")" +
        std::string(64, '1') + R"("}
    })"
    ));
    EXPECT_EQ(build_settings.server_produzione, "game.example");
    EXPECT_EQ(build_settings.game_port, 14003);
    EXPECT_EQ(build_settings.auth_port, 31001);
    // The key's hex digits are read as bytes, four to a little-endian word: 00 11 22 33 becomes
    // 0x33221100.
    EXPECT_EQ(build_settings.default_key[0], 0x33221100u);
    EXPECT_EQ(build_settings.sequence_table[32767], 0xAB);
    EXPECT_EQ(build_settings.client_version[0], "game.exe");
    EXPECT_EQ(build_settings.whitelist.key.size(), 32u);
}

// In each text server_test comes first and is fine by itself, yet it must keep its default,
// because a fault further on rejects the whole file: a key of two bytes, an absent table, a
// whitelist without key, an unclosed object.
TEST_F(BuildSettingsTest, ChangeNothingWhenTheyAreBroken) {
    for (const char* text : {
             R"({"server_test": "x", "default_key": "0011"})",
             R"({"server_test": "x", "sequence_table": "missing.hex"})",
             R"({"server_test": "x", "whitelist": {"host": "www.example"}})",
             R"({"server_test": "x")",
         }) {
        EXPECT_FALSE(load(text)) << text;
        EXPECT_EQ(build_settings.server_test, "127.0.0.1");
    }
    EXPECT_FALSE(load_build_settings("/missing"));
    EXPECT_FALSE(load_build_settings(user_data.folder));
}

}  // namespace
