// What is said, and by whom it is heard and seen.
#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Packets/packet_handler.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "tests/kit/test_window.h"
#include "tests/kit/world_test.h"

namespace {

class ChatTest : public WorldTest {
protected:
    enum Type : u8 { TALK = 0, INFORMATION = 1, COMMAND = 5 };
    static constexpr u32 OWN = 1, ADA = 2, WOLF = 5, SOMEBODY_FAR = 9;

    ChatTest() {
        open_test_window();  // the display has pictures
        gc.world_manager = world;
        gc.game_manager.player_id = own_vid = OWN;
        gc.game_hud = gc.ui_container.add<GameHUD>(gc);
    }
    void hear(u8 type, u32 vid, const std::string& text) {
        Bytes body = packet_of(type, vid, u8(0));
        append(body, as_bytes(text));
        Bytes packet = packet_of(u8(4), u16(body.size() + 3));
        append(packet, body);
        handler._handle_game_packet(packet[0], packet);
    }
    std::string log() const {
        std::string lines;
        for (const TextRun& run : *gc.game_hud->chat->chat_log->runs) lines += run.text;
        return lines;
    }
    static std::string bubble(const Entity& speaker) {
        const auto* shown = speaker.child<Label3D>("BollaChat");
        return shown ? shown->text : "";
    }

    GameClient& gc = root.add<GameClient>();
    PacketHandler handler{gc};
    Entity& ada = put(ADA, {14, 10}, {.name = "Ada", .type = EntityType::PLAYER, .vnum = 1, .char_type = 6});
    Entity& wolf = put(WOLF, {12, 10}, {.name = "Wolf", .type = EntityType::MONSTER, .vnum = 101, .char_type = 0});
};

TEST_F(ChatTest, PlayersAreReadAndMonstersOnlySeen) {
    hear(TALK, ADA, "Ada : |cffffc700Ciao|r");
    hear(TALK, WOLF, "Wolf : Grr");
    hear(TALK, OWN, "Arvid : Eccomi");
    hear(TALK, SOMEBODY_FAR, "Bruno : Chi sente?");
    hear(TALK, ADA, "Ada : :happy:");  // a face in place of words
    hear(INFORMATION, 0, "Benvenuto");
    EXPECT_EQ(log(), "Ada : Ciao\nArvid : Eccomi\nBenvenuto\n");
    EXPECT_EQ(bubble(ada), "Ciao");
    EXPECT_EQ(bubble(wolf), "Grr");
    hear(TALK, WOLF, "^*^");
    EXPECT_EQ(bubble(wolf), "Grr");
}

TEST_F(ChatTest, CommandsAreFollowedAndNotShown) {
    std::array<PlayerSkillEntry, PlayerSkills::COUNT> skills;
    skills[122].level = 2;
    gc.skills.set_all(skills);
    hear(COMMAND, 0, "  combo  1 ");
    EXPECT_TRUE(gc.combo_attiva);
    EXPECT_EQ(player->tipo_combo, 2);
    for (const char* nothing : {"combo", "PlayMusic 1", "no_such_command 1", " "}) hear(COMMAND, 0, nothing);
    EXPECT_TRUE(gc.combo_attiva);
    EXPECT_EQ(log(), "");
}

}  // namespace
