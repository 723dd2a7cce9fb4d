// The game of cards, as the player sees it.
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/chat_manager.h"
#include "src/Client/server_commands.h"
#include "src/Client/standing_windows.h"
#include "src/UI/Events/mini_game_ui.h"
#include "src/UI/Kit/questions.h"
#include "tests/kit/told_client_test.h"

namespace {

using Texts = std::vector<std::string>;

// Plays both sides of the game: say() lets the client hear the server's packets, clicks and
// buttons act for the player, and what the window emits through catchking_invia gathers in _sent
// as text.
class CardGameTest : public ToldClientTest {
protected:
    CardGameTest() {
        stop_clock();
        // The command brings up the window, so it has to come before game() is dereferenced for
        // the first time.
        _esegui_comando_server(gc, "StartCatchKing");
        frame(0);
        game().catchking_invia.connect(&gc, [this](int sub, int argument) {
            // A negative argument stands for none: 1 alone is kept as "1", while 0 with a bet of 2
            // becomes "0 2".
            _sent.push_back(argument < 0 ? std::to_string(sub) : fill_text("%d %d", sub, argument));
        });
    }
    MiniGameUI& game() { return *gc.catchking_ui; }
    template <class... Values> void say(int sub, Values... values) { hear(sized_packet(241, u8(sub), values...)); }
    void begin() { say(1, u32(480)); }
    void play(int cell, int value, bool stays, bool used_up, int lines = 0, u32 score = 10, bool five = false) {
        say(3, score, u8(lines), u8(cell), u8(value), u8(stays), u8(used_up), u8(0), u8(five));
    }
    // Empties the record as well, so each expectation sees just what was sent since the last call.
    Texts sent() { return std::exchange(_sent, {}); }

    bool shows(const std::string& text) { return shows_text(game(), text); }
    int covers() {  // of complete lines
        int count = 0;
        for (const PictureBox* box : game().descendants<PictureBox>())
            count += is_shown(box) && box->picture == Picture(picture("card_cover_bingo"));
        return count;
    }
    int faces(const std::string& name) {  // cards that look like this
        int count = 0;
        for (const Button* button : game().descendants<Button>())
            count += is_shown(button) && button->style->normal.box.picture == Picture(picture(name));
        return count;
    }
    static std::string picture(const std::string& name) {
        return "Assets/Textures/UI/minigame/catchking/" + name + ".png";
    }

private:
    Texts _sent;
};

TEST_F(CardGameTest, BetsAfterTheRules) {
    EXPECT_TRUE(find_button(game(), "Start"));
    look("cards_rules");
    find_button(game(), "Start")->press();
    frame();
    look("cards_bet");
    for (int i = 0; i < 6; ++i) find_button(game(), ">")->press();
    EXPECT_EQ(game().bet_number, 5);
    // The bet has stopped at 5 although ">" was pressed six times; three steps down leave the 2
    // that the question names and "0 2" sends.
    for (int i = 0; i < 3; ++i) find_button(game(), "<")->press();
    find_button(game(), "Start")->press();
    frame();
    const std::string question = game().child<Question>()->text();
    EXPECT_NE(question.find("60000 Vazo e Mazzo di carte x2"), question.npos) << question;
    // Answer 1 declines: nothing is sent, and the bet of 2 is still there for the next try.
    game().child<Question>()->answer(1);
    EXPECT_EQ(sent(), Texts());
    find_button(game(), "Start")->press();
    game().child<Question>()->answer(0);
    EXPECT_EQ(sent(), Texts({"0 2"}));
    begin();
    EXPECT_TRUE(shows("480") && shows("0") && shows("X5") && faces("card_number_k") == 25);
}

TEST_F(CardGameTest, TakesWhatFitsTheMoment) {
    begin();
    game().click_card(3);  // without a card
    game().click_hand_card(4);
    EXPECT_EQ(sent(), Texts({"1"}));
    // 0 and 7 lie outside the card numbers 1 to 6, so the hand stays empty.
    for (const int none : {0, 7}) say(2, u8(none));
    EXPECT_EQ(game().hand_card_number, 0);
    say(2, u8(1));
    game().click_hand_card(0);
    game().click_card(3);
    EXPECT_EQ(sent(), Texts({"2 3"}));

    // Cells run from 0 to 24, so 25 changes nothing: no lock, no open card. That is why 24 backs
    // are left below, and not 23.
    play(25, 1, true, true);
    EXPECT_FALSE(game().is_locked);
    // A card that doesn't stay lies open for a moment, and until it is turned back neither cells
    // nor the button send anything.
    play(3, 2, false, true);
    EXPECT_TRUE(game().is_locked);
    game().click_card(4);
    find_button(game(), "Vincita")->press();
    EXPECT_EQ(sent(), Texts());
    EXPECT_EQ(faces("card_number_k"), 24);
    pass(1);
    EXPECT_FALSE(game().is_locked);
    EXPECT_EQ(faces("card_number_k"), 25);
    EXPECT_EQ(sent(), Texts({"1"})) << "the next one of the same number comes by itself";
}

TEST_F(CardGameTest, LinesAndKingsStayToBeSeen) {
    begin();
    say(2, u8(6));
    // The 3 holds two bits, one for each complete line, and is no count: two lines of five that
    // cross in cell 12 give 5 + 5 - 1 = 9 covers.
    play(12, 4, false, true, 3, 549, true);
    EXPECT_EQ(covers(), 0);
    pass(0.75);
    EXPECT_EQ(covers(), 9);
    EXPECT_EQ(faces("end_card_number_4"), 1);
    // 1.25 seconds have passed and the game is still locked; with a plain card it was free after
    // one.
    pass(0.5);
    EXPECT_TRUE(game().is_locked);
    pass(0.5);
    EXPECT_FALSE(game().is_locked);
    EXPECT_EQ(faces("end_card_number_4"), 1);
    look("cards_game");
    // Three of these are ignored, for cell 25, number 0 and number 7. Only 5 on cell 1 opens,
    // which with cell 12 leaves 25 - 2 = 23 backs.
    for (const auto& [cell, number] : {std::pair(25, 1), {1, 0}, {1, 7}, {1, 5}}) say(4, u8(cell), u8(number));
    EXPECT_EQ(faces("card_number_k"), 23);
}

TEST_F(CardGameTest, LastsWhileNobodyLooks) {
    begin();
    say(2, u8(1));
    // Closing only hides the window, so the hand card and the count of cards left outlive it, and
    // also the clearing of the screen that follows.
    game().esc_premuto();
    EXPECT_FALSE(game().visible);
    gc.screens._clear_ui(gc.standing_windows.that_stay());  // he comes to another map
    _esegui_comando_server(gc, "StartCatchKing");
    frame();
    EXPECT_TRUE(shows("X4") && game().hand_card_number == 1);

    play(3, 2, false, true);
    pass(1);
    // Code 2 leaves the button for the winnings in place; code 1 brings the question, after which
    // "Ancora" leads back to the rules.
    say(5, u8(2));
    EXPECT_TRUE(find_button(game(), "Vincita"));
    say(5, u8(1));
    EXPECT_TRUE(game().child<Question>());
    game().child<Question>()->answer(0);
    find_button(game(), "Ancora")->press();
    frame();
    EXPECT_TRUE(find_button(game(), "Reguli") && !game().is_playing);
}

}  // namespace
