// Talking with others, each in a window of his own.
#include "practice/service/say.h"
#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/chat_manager.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/UI/Social/whisper_ui.h"
#include "tests/kit/told_client_test.h"

namespace {

// Whispers arrive as packets, and the windows are read in the order of their drawing, the topmost
// last.
class WhisperTest : public ToldClientTest {
protected:
    WhisperTest() {
        screen.size = {1280, 720};
        gc.is_in_game = true;
        // Escape reaches the windows through this chain, so the tests of that key need it.
        gc.add<CatenaEsc>();
    }
    void hear_whisper(const std::string& from, const std::string& text, u8 type = 0) {
        Bytes packet = practice::say::whisper(from, text);
        // The kind stands behind the header and the two bytes of the length. It is written over
        // the one the practice service has put there.
        packet[3] = type;
        hear(packet);
    }
    std::vector<Control*> windows() const {
        // Before the first whisper there may be no whisper_ui at all, which counts as no windows.
        return gc.whisper_ui ? gc.whisper_ui->children<Control>() : std::vector<Control*>();
    }
    static std::string said_in(const Control& window) { return window.descendant<RichText>()->plain(); }
    // At least one window must be open, as back() of an empty list is undefined.
    std::string last_said() const { return said_in(*windows().back()); }
    void write(const Control& window, const std::string& text) {
        screen.focus = window.descendant<LineEdit>();
        // The field may hold an earlier text, so it is emptied before the keys are played.
        window.descendant<LineEdit>()->text = "";
        the_tree.input.text(text);
        the_tree.input.key({.key = Key::enter});
        frame();
    }
    void escape() {
        the_tree.input.key({.key = Key::escape});
        frame();
    }
};

TEST_F(WhisperTest, EachTalksInHisOwnWindow) {
    hear_whisper("Ada", "ciao");
    hear_whisper("Bruno", "vieni?");
    // The colour and the link vanish and their text stays. The line break becomes a blank, or Ada
    // could write a line that looks like one of Bruno's.
    hear_whisper("Ada", "ci |cffffc700|Hitem:1:0|h[sei]|h|r?\nBruno: no");
    ASSERT_EQ(windows().size(), 2u);
    EXPECT_EQ(said_in(*windows()[0]), "Ada: ciao\nAda: ci [sei]? Bruno: no\n");
    EXPECT_EQ(windows()[1]->position() - windows()[0]->position(), Vec2(30));

    std::vector<std::string> sent;
    gc.whisper_ui->whisper_sent.connect(&gc, [&](const std::string& to, const std::string& what) {
        sent.push_back(to + "<" + what);
    });
    // Blanks alone aren't sent. Around a real text they are kept, just as its square brackets are,
    // which are shown as written and not taken as formatting.
    write(*windows()[0], "   ");
    write(*windows()[0], " arrivo [b]subito[/b] ");
    EXPECT_EQ(sent, std::vector<std::string>{"Ada< arrivo [b]subito[/b] "});
    EXPECT_TRUE(said_in(*windows()[0]).ends_with("\nTu: arrivo [b]subito[/b] \n"));
    EXPECT_TRUE(windows()[0]->descendant<RichText>()->runs->back().struck) << "there is no connection";
    look("whispers");
    EXPECT_FALSE(logged("vieni")) << "the log may be sent with a report";
}

TEST_F(WhisperTest, SaysWhyNobodyAnswers) {
    // Kind 5 brings its own text, 1 and 3 are put into words by the client, 4 names a text to be
    // looked up, and 9, which it doesn't know, is shown with its number.
    const struct {
        u8 type;
        std::string said, shown;
    } cases[] = {
        {5, "sono il GM", "Ada: sono il GM\n"},
        {1, "", "Ada: " + formatta("CANNOT_WHISPER_NOT_LOGON", "Ada") + "\n"},
        {3, "", "Ada: " + testo("CANNOT_WHISPER_SELF_REFUSE") + "\n"},
        {4, "^UNKNOWN_COMMAND*^", "Ada: " + LocaleClient::quest("UNKNOWN_COMMAND") + "\n"},
        {9, "", "Ada: Whisper Unknown Error(mode=9, name=Ada)\n"},
    };
    for (const auto& [type, said, shown] : cases) {
        hear_whisper("Ada", said, type);
        EXPECT_EQ(last_said(), shown);
        // The window is closed after each case, so the next one starts empty and its whole text
        // can be compared.
        find_button(*windows().back(), "Chiudi")->press();
        EXPECT_TRUE(windows().empty());
    }
}

TEST_F(WhisperTest, ManyStrangersDoNotFillTheScreen) {
    gc.game_hud = gc.ui_container.add<GameHUD>(gc);
    // Nine strangers get five windows. The whispers of the others, such as Stranger8, are still
    // found in the chat.
    for (int i = 0; i < 9; ++i) hear_whisper(fill_text("Stranger%d", i), "compra!");
    ASSERT_EQ(windows().size(), 5u);
    EXPECT_NE(gc.game_hud->chat->chat_log->plain().find("Stranger8: compra!"), std::string::npos);
    const float chat = gc.game_hud->chat->on_screen().y;
    for (const Control* window : windows()) EXPECT_LE(window->position().y + window->size().y, chat);
    // He already has a window, the third, so the limit doesn't concern him and his text goes
    // there.
    hear_whisper("Stranger2", "allora?");
    EXPECT_EQ(gc.chat.last_whisper_from, "Stranger2");
    EXPECT_TRUE(said_in(*windows()[2]).ends_with("allora?\n"));
    constexpr u8 ISNT_THERE = 1;
    // An answer that somebody isn't there must not count as a whisper, or a reply would go to the
    // wrong name.
    hear_whisper("Nobody", "", ISNT_THERE);
    EXPECT_EQ(gc.chat.last_whisper_from, "Stranger2");

    gc.whisper_ui->open_conversation("Ada");  // he himself may
    frame();
    ASSERT_EQ(windows().size(), 6u);
    // The sixth window begins again at the place of the first instead of moving further down.
    EXPECT_EQ(windows()[5]->position(), windows()[0]->position());
}

TEST_F(WhisperTest, EscapeClosesTheTopmost) {
    for (const char* name : {"Ada", "Bruno"}) hear_whisper(name, "ciao");
    // Opening a conversation that exists lifts its window. Carla's comes in below it, so the order
    // from the top is Ada, Carla, Bruno.
    gc.whisper_ui->open_conversation("Ada");
    hear_whisper("Carla", "ciao");
    EXPECT_EQ(last_said(), "Ada: ciao\n") << "he is writing to her";
    for (const char* left : {"Carla: ciao\n", "Bruno: ciao\n"}) {
        escape();
        EXPECT_EQ(last_said(), left);
    }
    escape();
    EXPECT_FALSE(gc.whisper_ui->esc_aperta());
    // With nothing left to close it says so, and the key is free for whatever comes next in the
    // chain.
    EXPECT_FALSE(gc.whisper_ui->esc_premuto());
}

TEST_F(WhisperTest, ComesBelowAConversation) {
    window(gc, gc.npc_dialog_ui).show_script("Hi[ENTER][QUESTION 1;Yes|2;No]", 1);
    hear_whisper("Ada", "ciao");
    // What comes earlier among its siblings is drawn below. The whisper arrives second and is
    // still put before the conversation.
    EXPECT_TRUE(gc.whisper_ui->before(*gc.npc_dialog_ui)) << "Escape closes what lies above";
}

}  // namespace
