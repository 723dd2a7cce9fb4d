// What the server seldom tells: the way to a dungeon, new names, who mounts, and what only the log keeps.
#include <glm/trigonometric.hpp>

#include "engine/data/image_files.h"
#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Network/opcodes.h"
#include "src/Packets/packet_handler.h"
#include "src/Player/item_count.h"
#include "src/World/Effects/effetto_kalvo.h"
#include "tests/kit/world_test.h"

namespace {

// Rare packets are given to the handler one at a time, and their effect is looked for in the
// world, the client's tables or the log. The constructor lays out small effect files and links the
// client to the world before any packet is told. The compass tests count effects among the world's
// children and free them as they go, so that each one is counted once.
class MinorPacketsTest : public WorldTest {
protected:
    static constexpr u32 OWN = 1, ADA = 5;

    MinorPacketsTest() {
        root.notes = {};  // the world has looked for these files already
        // Three files lead to one another: the path used for the compass gives "compass",
        // compass.json describes it, and that asks for glow.png.
        put("Assets/EffettiKalvo/glow.png", as_text(encode_png(Image(2, 2))));
        put("Assets/EffettiKalvo/compass.json",
            R"({"particelle": [{"texture": ["glow.png"], "max": 1, "ciclo": 0.5}]})");
        put("Assets/EffettiKalvo/effetti.json", R"({"d:/orvu work/effect/etc/compass/appear_middle.mse": "compass"})");
        gc.world_manager = world;
        gc.game_manager.player_id = own_vid = OWN;
    }
    using ContentTest::put, WorldTest::put;
    void tell(const Bytes& packet) { handler._handle_game_packet(packet[0], packet); }
    // The place goes out in centimetres. The size 12 is one byte of header, two of size, one of
    // kind and twice four for the place.
    void lead_to(Vec2 metres) { tell(packet_of(GC_DUNGEON, u16(12), u8(1), u32(metres.x * 100), u32(metres.y * 100))); }
    size_t compasses() const { return world->children<EffettoKalvo>().size(); }

    GameClient gc;
    PacketHandler handler{gc};
};

TEST_F(MinorPacketsTest, CompassPointsTheWay) {
    world->set_player_position(1000, 1000);
    // Without a turn the compass points along +z; 90 degrees is +x, 180 is -z and 270 is -x.
    const std::pair<Vec2, float> cases[] = {{{0, -500}, 180}, {{500, 0}, 90}, {{-500, 0}, 270}, {{0, 500}, 0}};
    for (const auto& [way, degrees] : cases) {
        // The one from the case before must go, or the count below would be 2.
        for (EffettoKalvo* earlier : world->children<EffettoKalvo>()) earlier->free();
        lead_to(Vec2(1000) + way);
        ASSERT_EQ(compasses(), 1u);
        const Quat turned = world->child<EffettoKalvo>()->rotation;
        // A quaternion and its negative are the same turn, so only the size of the product counts.
        EXPECT_NEAR(std::abs(glm::dot(turned, turn_y(glm::radians(degrees)))), 1, 0.001f) << degrees;
    }
}

TEST_F(MinorPacketsTest, CompassComesBackUntilHeIsNear) {
    int shown = 0;
    const auto count = [&] {
        for (EffettoKalvo* effect : world->children<EffettoKalvo>()) ++shown, effect->free();
    };
    const auto pass_seconds = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) pass(1), count();
        // Hands out the count and sets it back to 0 for the next span.
        return std::exchange(shown, 0);
    };
    world->set_player_position(1000, 1000);
    lead_to({1200, 1000});
    // The compass that comes at once is counted here and stays in the sum. The 1 after 19 seconds
    // is therefore this one, and the next comes only in the three seconds after that.
    count();
    EXPECT_EQ(pass_seconds(19), 1);
    EXPECT_EQ(pass_seconds(3), 1);
    world->set_player_position(1100, 1000);  // a hundred metres are far
    EXPECT_EQ(pass_seconds(22), 1);
    // The goal is now 99.5 metres away, just under the limit, and in 40 seconds no compass may
    // come.
    world->set_player_position(1100.5f, 1000);
    EXPECT_EQ(pass_seconds(40), 0);
}

TEST_F(MinorPacketsTest, NewNamesGoToWhoeverHasThatNumber) {
    constexpr u32 HERS = 7, MINE = 8;
    const Entity& ada = put(ADA, {14, 10}, {.name = "Ada"});
    const Entity& stranger = put(HERS, {16, 10}, {.name = "Odo"});  // has the same number, but as a VID
    const auto rename = [&](u32 pid, const char* name) { tell(packet_of(GC_CHANGE_NAME, pid, fixed_text<25>(name))); };
    rename(HERS, "Ida");
    EXPECT_EQ(ada.entity_name, "Ada") << "nobody knows whose number that is";
    gc.party.add_member(HERS, "Ada");
    // Ties number 7 to Ada's vid 5. Only through the party can the new name find its way to her.
    gc.party.link_member(HERS, ADA);
    rename(HERS, "Ida");
    EXPECT_EQ(ada.entity_name, "Ida");
    EXPECT_EQ(ada.name_label->text, "Ida");
    EXPECT_EQ(stranger.entity_name, "Odo");
    const Color usual = ada.name_label->look.color;
    // The new name stands out in another colour for a while, and about two seconds later the usual
    // one must be back.
    pass(0.2);
    EXPECT_NE(ada.name_label->look.color, usual);
    for (int i = 0; i < 20; ++i) pass(0.1);
    EXPECT_EQ(ada.name_label->look.color, usual);

    gc.game_manager.character_slots = {std::make_shared<CharacterSlotRecord>()};
    // The slot tells that number 8 is the player's own character, so the new name must reach
    // everything that keeps his name.
    gc.game_manager.character_slots[0]->id = MINE;
    std::string displayed;
    gc.points.player_changed.connect(&gc, [&](const std::string& name, int) { displayed = name; });
    gc.game_manager.player_name = "Arvid";
    // He is listed here under his old name, and me() must still find him after the change.
    gc.guild.update_guild_members({{.pid = MINE, .name = "Arvid", .grade = 1}});
    // These 25 letters fill the field, so no zero closes the text and reading has to stop at the
    // field's end.
    rename(MINE, "Arvid the Younger Brother");  // as long as the field
    EXPECT_EQ(displayed, "Arvid the Younger Brother");
    EXPECT_EQ(gc.game_manager.player_name, "Arvid the Younger Brother");
    EXPECT_TRUE(gc.guild.me()) << "he keeps his rights in his guild";
    EXPECT_EQ(player->player_name, "Arvid the Younger Brother");
}

TEST_F(MinorPacketsTest, OthersMountAndOldServersTellLevels) {
    const Entity& ada = put(ADA, {14, 10}, {.name = "Ada"});
    tell(packet_of(GC_MOUNT, ADA, u32(20104), zeros<9>));
    EXPECT_EQ(ada.worn.mount, 20104);

    std::array<PlayerSkillEntry, PlayerSkills::COUNT> skills;
    skills[3] = {.master_type = 1, .level = 5, .next_read = 9};
    gc.skills.set_all(skills);
    Bytes levels(256);
    // Byte 0 is the header and the level of skill n stands at 1 + n, so skill 3 is at byte 4.
    levels[0] = 72, levels[1 + 3] = 21;
    tell(levels);
    EXPECT_EQ(gc.skills[3].level, 21);
    // This packet carries levels only, so what was known about the next reading must survive it.
    EXPECT_EQ(gc.skills[3].next_read, 9u);
}

TEST_F(MinorPacketsTest, StacksCanBeAddedUp) {
    for (const u16 cell : {0, 1, 2})
        tell(packet_of(GC_ITEM_SET, u8(1), cell, u32(7), std::numeric_limits<u32>::max() / 2, zeros<158>));
    EXPECT_EQ(count_of(gc.items, ItemPlace::bag, 7), 3'000'000);
}

TEST_F(MinorPacketsTest, LogKeepsWhatNothingShows) {
    // Each packet stands beside a part of the line it must leave. For the login key that is only
    // the size, one byte of header and four of key, and an unknown kind of dungeon packet is noted
    // by its number.
    const std::pair<Bytes, const char*> cases[] = {
        {packet_of(GC_SAFEBOX_MONEY_CHANGE, u32(500)), "GC_SAFEBOX_MONEY_CHANGE money=500"},
        {packet_of(GC_CHANNEL, u16(3)), "GC_CHANNEL channel=3"},
        {packet_of(GC_LOGIN_KEY, u32(1)), "GC_LOGIN_KEY (5 byte)"},
        {packet_of(GC_LAND_LIST, u16(39), u32(4), u32(5), u32(6), zeros<24>), "gilda 4: 5, 6"},
        {packet_of(GC_DUNGEON, u16(4), u8(7)), "DUNGEON sub=7 (non gestito)"},
    };
    for (const auto& [packet, line] : cases) {
        tell(packet);
        EXPECT_TRUE(logged(line)) << line;
    }
}

}  // namespace
