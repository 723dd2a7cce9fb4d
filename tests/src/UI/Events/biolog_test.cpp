// What the biologist's window shows of what the server says, and what it asks for.
#include "engine/files/user_data.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/chat_manager.h"
#include "src/Client/server_commands.h"
#include "src/Client/standing_windows.h"
#include "src/UI/Events/biolog_ui.h"
#include "src/UI/Kit/questions.h"
#include "tests/kit/told_client_test.h"

namespace {

using Texts = std::vector<std::string>;

class BiologTest : public ToldClientTest {
protected:
    // A fixed moment, so that each countdown below can be reckoned exactly.
    static constexpr u32 NOON = 1'800'000'000;

    BiologTest() {
        // Time now moves only by what tests pass to frame() or pass(). The player's clock is a
        // variable of its own, so it can be set wrong.
        stop_clock();
        platform.unix_time = [this] { return own_clock; };
        gc.chat.system_message.connect(&gc, [this](const std::string& line) { chat.push_back(line); });
    }
    void say(const std::string& line) {
        _esegui_comando_server(gc, line);
        // A frame of no length lets the window take in the news without any time passing.
        frame(0);
    }
    void open() {
        // This is a toggle: a second call closes the window.
        gc.mobile_toggle_window("biolog");
        frame(0);
    }
    // Takes the list and leaves it empty, so each check sees only what came since the last one.
    // told() does the same.
    Texts sent() { return std::exchange(_sent, {}); }
    Texts told() { return std::exchange(chat, {}); }
    void hear_commands() {
        // Connects to the window that exists now, so some news or open() must have made one
        // before. One built later has to be connected again.
        gc.biolog_ui->command.connect(&gc, [this](const std::string& line) { _sent.push_back(line); });
    }
    std::string status() const { return gc.biolog_ui->_status_text->text; }
    Texts bonuses() const {  // that one can press
        Texts texts;
        for (const Button* button : gc.biolog_ui->descendants<Button>())
            if (is_shown(button) && !button->tooltip.empty() && *button->text == button->tooltip)
                texts.push_back(button->text);
        return texts;
    }

    double own_clock = NOON;
    Texts chat;

private:
    Texts _sent;
};

TEST_F(BiologTest, ShowsWhatTheServerSaidLast) {
    open();
    EXPECT_EQ(status(), testo("BIO_DONT_HAVE_MISSION"));
    look("biolog_nothing");
    open();
    // News that comes while the window is closed is kept, but doesn't open it.
    say("biodata 4 5 0");
    EXPECT_FALSE(gc.biolog_ui->visible);
    open();
    EXPECT_EQ(*gc.biolog_ui->_mission_name->text, "Livello 60: Artiglio lungo");
    EXPECT_EQ(*gc.biolog_ui->_mission_status_text->text, "5 / 20");
    EXPECT_EQ(status(), testo("BIO_CAN_GIVE_ITEM"));
    EXPECT_EQ(bonuses().size(), 2u);
    look("biolog");

    // This window is among those that stay, so it is hidden but not freed, and the server's next
    // line still reaches it.
    gc.screens._clear_ui(gc.standing_windows.that_stay());  // he comes to another map
    ASSERT_TRUE(gc.biolog_ui);
    EXPECT_FALSE(gc.biolog_ui->visible);
    say("biodata 4 6 0");
    open();
    EXPECT_EQ(*gc.biolog_ui->_mission_status_text->text, "6 / 20");

    say("biodata 8 0 0");  // all that he gets
    EXPECT_TRUE(bonuses().empty());
    look("biolog_text");
    // Numbers without an entry, a zero, a negative one and the plain word for nothing. Each comes
    // after a real mission, so that there is something to take away.
    for (const char* nothing : {"biodata 14 1 0", "biostone 20", "bioodul 0", "biodata -1 1 0", "bioempty"}) {
        say("biodata 2 1 0");
        say(nothing);
        EXPECT_EQ(status(), testo("BIO_DONT_HAVE_MISSION")) << nothing;
        EXPECT_EQ(gc.biolog_ui->bio_level, 0);
    }
}

TEST_F(BiologTest, CountsDownByTheServersClock) {
    // 90061 seconds are a day, an hour, a minute and a second.
    say("biodata 1 3 " + std::to_string(NOON + 90061));
    open();
    EXPECT_EQ(status(), "Ancora 1 g 01:01:01") << "the player's clock has to do";
    own_clock -= 5 * 3600;  // he sets it back
    // The server's time takes over from here: 90061 - 61 leaves 90000, a day and an hour, and the
    // player's clock no longer matters however he sets it.
    tell(GC_TIME, NOON + 61);
    EXPECT_EQ(status(), "Ancora 1 g 01:00:00");
    own_clock += 100 * 3600;
    // 89997.5 seconds are left and shown as 89998: a begun second counts in full, so it never says
    // zero too early.
    frame(2.5);
    EXPECT_EQ(status(), "Ancora 1 g 00:59:58");
    frame(86400);  // past midnight
    EXPECT_EQ(status(), "Ancora 0 g 00:59:58");
    frame(3598);
    EXPECT_EQ(status(), testo("BIO_CAN_GIVE_ITEM"));
    // The line in the chat is only for those who have the window closed.
    EXPECT_EQ(told(), Texts()) << "he sees it";
}

TEST_F(BiologTest, TellsOnceThatTheTimeHasPassed) {
    tell(GC_TIME, NOON);
    const std::string line = "[Biolog] - " + testo("BIO_CAN_GIVE_ITEM");
    // Twice, as the line comes once for each wait and the next delivery has to make it possible
    // again.
    for (int delivery = 1; delivery <= 2; ++delivery) {
        say(fill_text("biodata 1 %d %d", delivery, gc.server_clock.ora_server() + 10));
        // A second before the end there is silence. Two seconds after it there is one line, not
        // one for each frame.
        pass(9);
        EXPECT_EQ(told(), Texts());
        pass(3);
        EXPECT_EQ(told(), Texts({line}));
    }
    // A time of 0 means that there is no wait, so none can end.
    say("biodata 1 3 0");
    pass(1);
    EXPECT_EQ(told(), Texts()) << "he hadn't to wait";
}

TEST_F(BiologTest, AsksOnlyForWhatThereIs) {
    say("biodata 1 0 0");
    hear_commands();
    open();
    // One level short of 30: he is told why, and nothing goes to the server.
    gc.points.set(POINT_LEVEL, 29);
    gc.biolog_ui->give_mission();
    EXPECT_EQ(told(), Texts({formatta("BIO_NEED_LEVEL", 30)}));
    EXPECT_EQ(sent(), Texts());
    gc.points.set(POINT_LEVEL, 30);
    gc.biolog_ui->give_mission();
    gc.biolog_ui->_ozut_check->press();
    gc.biolog_ui->give_mission();
    // The two numbers follow the boxes: both are ticked at first, and pressing the first box turns
    // its 1 into 0.
    EXPECT_EQ(sent(), Texts({"/bio_dra mission 1 1", "/bio_dra mission 0 1"}));

    // With 20 of 20 delivered the stone is still missing, and with 5 of 20 more items are. Each
    // answers a click on the gift with its own hint and no command.
    say("biodata 4 20 0");
    gc.biolog_ui->click_gift(0);
    say("biodata 4 5 0");
    gc.biolog_ui->click_gift(0);
    EXPECT_EQ(told(), Texts({testo("BIO_FIND_STONE"), testo("BIO_CAN_GIVE_ITEM")}));
    open();  // he closes it
    // A gift that can be chosen opens the window by itself.
    say("bioodul 3");
    EXPECT_TRUE(gc.biolog_ui->visible);
    EXPECT_EQ(bonuses().size(), 1u);
    look("biolog_gift");
    gc.biolog_ui->click_gift(0);
    EXPECT_EQ(sent(), Texts({"/bio_dra gift 0"}));
}

TEST_F(BiologTest, EachCharacterKeepsItsBoxes) {
    gc.game_manager.player_name = "A/B";
    open();
    gc.biolog_ui->_unut_check->press();
    // The slash in the name becomes an underscore, as it would otherwise point into another
    // folder. The middle field is the box just pressed.
    EXPECT_EQ(user_data.read_text("bio_A_B.cfg"), "1#0#1");
    // A line break at the end does no harm. A file with too few fields counts as none, so all
    // boxes are ticked, even the one its 0 would clear.
    for (const auto& [file, ticked] : {std::pair("1#0#1\n", false), {"1#0", true}, {"", true}}) {
        user_data.write("bio_A_B.cfg", file);
        // The file is read when a window is built, so the old one has to go first.
        gc.biolog_ui->free();
        open();
        EXPECT_EQ(*gc.biolog_ui->_unut_check->down, ticked) << file;
        EXPECT_TRUE(*gc.biolog_ui->_ozut_check->down);
    }
}

TEST_F(BiologTest, SaysWhatItGives) {
    // Words are parted by spaces, so a space within a text is sent as $.
    say("BINARY_Biolog_SendMessage Torna$piu' tardi");
    EXPECT_EQ(gc.child<Question>()->text(), "Torna piu' tardi");
    // An item of 0 and a bonus of 0 are left out of the text.
    say("BINARY_Biolog_PopUp Ben$fatto 0 Forza 5 Vita 0");
    EXPECT_EQ(gc.child<Question>()->text(), "Ben fatto\nForza + 5 [%]");
    say("BINARY_Biolog_PopUp Ben$fatto 401 Forza 5 Vita 7");
    EXPECT_EQ(gc.child<Question>()->text(), "Ben fatto\nPozione rossa\nForza + 5 [%]\nVita + 7 [%]");
    // Too few words: the line is dropped and the question before it stays.
    say("BINARY_Biolog_PopUp Troppo$poco 0");
    EXPECT_TRUE(gc.child<Question>()->text().starts_with("Ben fatto"));

    // After the title come names and numbers in pairs, three choices here.
    say("BINARY_Biolog_SelectReward 2 Scegli Forza 1 Vita 2 Gran$difesa 3");
    EXPECT_EQ(gc.child<Question>()->text(), "Scegli");
    // The third choice isn't sent yet; another question asks first whether he is sure.
    gc.child<Question>()->answer(2);
    EXPECT_EQ(gc.child<Question>()->text(), "[i] Are you sure you want to accept this reward?");
    gc.child<Question>()->answer(0);
    EXPECT_TRUE(logged("/biolog")) << "the session isn't in the game, and says so";
}

}  // namespace
