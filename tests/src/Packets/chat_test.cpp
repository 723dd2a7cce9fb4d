// What is said, and by whom it is heard and seen.
#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Network/opcodes.h"
#include "src/Packets/packet_handler.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/notification_ui.h"
#include "src/UI/Kit/questions.h"
#include "tests/kit/test_window.h"
#include "tests/kit/world_test.h"

namespace {

// Chat packets are fed straight into the packet handler, and what became of them is read back from
// the chat log, the bubbles overhead, the client's state and the test log. hear() builds one
// packet and has it handled at once, so a check may follow on the next line. The constructor sets
// the world, the player's own vid and the display before any packet comes, because log() reads
// through the display and speakers are looked up by vid. Ada and the wolf stand in the world from
// the start, while vid 9 is put nowhere.
class ChatTest : public WorldTest {
protected:
    enum Type : u8 { TALK = 0, INFORMATION = 1, NOTICE = 2, PARTY = 3, COMMAND = 5 };
    static constexpr u32 OWN = 1, ADA = 2, WOLF = 5, SOMEBODY_FAR = 9;

    ChatTest() {
        open_test_window();  // the display has pictures
        gc.world_manager = world;
        gc.game_manager.player_id = own_vid = OWN;
        gc.game_hud = gc.ui_container.add<GameHUD>(gc);
    }
    // The announced size counts the whole packet: the body plus three bytes for the header and the
    // size itself. "Ada : :happy:" has 13 letters, which with type, vid and one zero byte make a
    // body of 19 and a size of 22.
    void hear(u8 type, u32 vid, const std::string& text) {
        Bytes body = packet_of(type, vid, u8(0));
        append(body, as_bytes(text));
        Bytes packet = packet_of(GC_CHAT, u16(body.size() + 3));
        append(packet, body);
        handler._handle_game_packet(packet[0], packet);
    }
    // Runs are joined with nothing in between, so the line breaks in the expected texts come from
    // the log itself.
    std::string log() const {
        std::string lines;
        for (const TextRun& run : *gc.game_hud->chat->chat_log->runs) lines += run.text;
        return lines;
    }
    // No bubble and an empty bubble both give "", so a check for "" can't tell them apart.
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
    // Nobody with vid 9 is in the world, and the line must be dropped although it carries a name.
    hear(TALK, SOMEBODY_FAR, "Bruno : Chi sente?");
    hear(TALK, ADA, "Ada : :happy:");  // a face in place of words
    hear(INFORMATION, 0, "Benvenuto");
    // Three of the six lines remain. The colour codes are gone, and the log keeps the speaker's
    // name where the bubble has only the words. The face left Ada's earlier bubble as it was.
    EXPECT_EQ(log(), "Ada : Ciao\nArvid : Eccomi\nBenvenuto\n");
    EXPECT_EQ(bubble(ada), "Ciao");
    EXPECT_EQ(bubble(wolf), "Grr");
    // A text made only of such signs must not replace the bubble that is already there.
    hear(TALK, WOLF, "^*^");
    EXPECT_EQ(bubble(wolf), "Grr");

    hear(PARTY, ADA, "Ada : Only you");
    EXPECT_TRUE(log().ends_with("Ada : Only you\n"));
    EXPECT_FALSE(logged("Only you")) << "the log may be sent with a report";
}

TEST_F(ChatTest, CommandsAreFollowedAndNotShown) {
    std::array<PlayerSkillEntry, PlayerSkills::COUNT> skills;
    // The level of skill 122 decides the kind of combo: "combo 1" only switches it on, and the 2
    // expected below comes from here.
    skills[122].level = 2;
    gc.skills.set_all(skills);
    // Spaces before, between and after the words must not matter.
    hear(COMMAND, 0, "  combo  1 ");
    EXPECT_TRUE(gc.combo_attiva);
    EXPECT_EQ(player->tipo_combo, 2);
    // "combo" without its number must leave the combo on. "not_yet" comes twice with different
    // numbers but is noted once, so it is the command's name that is remembered.
    for (const char* nothing : {"combo", "PlayMusic 1", "not_yet 1", "not_yet 2", " "}) hear(COMMAND, 0, nothing);
    EXPECT_TRUE(gc.combo_attiva);
    EXPECT_EQ(std::ranges::count(GameTest::log, "[Chat] Nobody follows the server's command \"not_yet\" yet"), 1);

    // With the clock held at 1000 the end times are exact: 5|60 gives 1060, 7|120 gives 1120 and
    // the way back 5|7 gives 1007. "x|1" has no number in front and "8" has no time, so neither
    // makes an entry.
    platform.unix_time = [] { return 1000.0; };
    hear(COMMAND, 0, "DungeonInfoData 5|60#7|120#x|1#8#");
    hear(COMMAND, 0, "DungeonBackData 5|7#");
    EXPECT_EQ(
        gc.dungeon_flag,
        (std::map<std::string, i64>{{"5_cooldown", 1060}, {"7_cooldown", 1120}, {"5_back", 1007}})
    );
    EXPECT_EQ(log(), "");
}

TEST_F(ChatTest, OtherPlayersAskAndGetAnAnswer) {
    // Gives back the text of the question, or "" if none was asked. The text is copied before the
    // answer is given, and the frame afterwards lets the next call look for its own question.
    const auto asked = [&](const std::string& command, size_t answer) {
        hear(COMMAND, 0, command);
        Question* question = gc.child<Question>();
        const std::string text = question ? question->text() : "";
        if (question) question->answer(answer);
        frame();
        return text;
    };
    EXPECT_NE(asked("messenger_auth Bruno", 0), "");
    // The party request names Ada by her vid, 2, so her name has to be found in the world. Answer
    // 1 is the refusal that is logged below.
    EXPECT_TRUE(asked("PartyRequest 2", 1).starts_with("Ada"));
    EXPECT_TRUE(logged(": /messenger_auth"));
    EXPECT_TRUE(logged(": /party_request_deny"));

    hear(COMMAND, 0, "messenger_auth Bruno");
    // The question is still open here, and leaving the game has to take it along.
    gc.leave_game();
    frame();
    EXPECT_FALSE(gc.child<Question>()) << "asked on the screen for the login";
}

TEST_F(ChatTest, FeelingsAreSeen) {
    constexpr int RACE = 5;
    put(body_of_race(RACE), as_text(figure_file()));
    Entity& eva = put(3, {14, 10}, {.type = EntityType::PLAYER, .vnum = RACE, .char_type = 6});
    player->set_player_data({.race = 0});
    // The clip is named after the partner's class, so the two need different ones: race 5 kisses a
    // warrior, race 0 an assassin.
    give_clips(eva, {{"action_clap", 1}, {"action_kiss_with_warrior", 1}, {"wait", 2}});
    give_clips(*player, {{"action_kiss_with_assassin", 1}, {"wait", 2}});
    hear(COMMAND, 0, "clap 3");
    EXPECT_EQ(eva.current_clip(), "action_clap");
    // Vid 9 is not there, so the one who is there must not begin alone.
    hear(COMMAND, 0, "kiss 1 9");
    EXPECT_EQ(player->_emozione, "");
    hear(COMMAND, 0, "kiss 1 3");
    EXPECT_EQ(eva.current_clip(), "action_kiss_with_warrior");
    EXPECT_EQ(player->_emozione, "action_kiss_with_assassin");
    // Longer than the clips of length 1, so both must be done and back to waiting.
    play(1.1);
    EXPECT_EQ(eva.current_clip(), "wait");
    EXPECT_EQ(player->_emozione, "");
}

TEST_F(ChatTest, NoticesAreShownInTheMiddleToo) {
    hear(NOTICE, 0, "|cffffc700Mercato|r");
    EXPECT_EQ(log(), "Mercato\n");
    // Stops the test if there is no notice window, as the next line reads through the pointer.
    ASSERT_TRUE(gc.notification_ui);
    EXPECT_EQ(gc.notification_ui->descendant<Label>()->text, "Mercato");
}

}  // namespace
