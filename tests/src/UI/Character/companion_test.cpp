// The companion's windows, told what the server would say.
#include "practice/service/say.h"
#include "src/Chat/locale_client.h"
#include "src/UI/Character/companion_name_ui.h"
#include "src/UI/Character/companion_skill_choice.h"
#include "src/UI/Character/companion_texts.h"
#include "src/UI/Character/shamano_ui.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/questions.h"
#include "tests/kit/told_client_test.h"

using LocaleClient::interfaccia;

namespace {

// Feeds the client the command lines and packets a server would send, then presses buttons in the
// companion's windows and looks in the log for the packets they send. come() sets up the companion
// that most tests start from; what it tells is kept outside the window, so it may arrive before
// the window exists. Items go into companion cells through give(), and each button or choice looks
// in its own cell.
class CompanionTest : public ToldClientTest {
protected:
    CompanionTest() { screen.size = {1000, 600}; }
    void command(const std::string& line) { hear(practice::say::chat(practice::say::COMMAND, 0, line)); }
    // The six skills stand at 0, 7, 20, 30, 39 and 40, and 3 follows them. Levels from 20 on show
    // as grades: 20 is M1, 30 is G1, 39 is G10 and 40 is P.
    void come() {
        command("BuffNPCBasicInfo Sella 1 40");
        command("BuffNPCEXPInfo 11 300 1200");
        command("BuffNPCSkillInfo 0 7 20 30 39 40 3");
        command("BuffNPCSkillUseStatus 0 0 1 0 0 0");
    }
    ShamanoUI& ui() { return window(gc, gc.buff_npc_ui); }
    // Looks in the whole client unless a node is given. The frame afterwards lets the windows take
    // in what the press changed.
    void press(std::string_view text, const Node* in = nullptr) {
        find_button(in ? *in : gc, text)->press();
        frame();
    }
    bool shows(const std::string& text) { return shows_text(gc, text); }
    // Gives an empty text when nothing is asked, so tests can compare without a null check.
    std::string question() {
        const Question* asked = gc.descendant<Question>();
        return asked ? asked->text() : "";
    }
    void give(int cell, ItemRecord item) {
        gc.items.put({ItemPlace::companion, cell}, item);
        frame();
    }
    void second_page() { press(interfaccia("TEKRO_BUFF_TITLE_IMPROVE_CHANGE")); }
    void read() { press("Book"); }
};

TEST_F(CompanionTest, ShowsWhatTheServerSaidBeforeItOpened) {
    come();
    // Six numbers instead of seven: the whole line is dropped, and no "9" may show up.
    command("BuffNPCSkillInfo 9 9 9 9 9 9");  // a word is missing
    give(2, {.vnum = 260});
    ui().show_window();
    look("companion");
    // Skills are numbered 0 to 5, so 6 is ignored, and so is a time without end. The 3.5 seconds
    // of skill 2 are rounded up to "4".
    command("BuffNPCSkillCooltime 6 9");
    command("BuffNPCSkillCooltime 1 inf");
    command("BuffNPCSkillCooltime 2 3.5");
    for (const char* text : {"Sella", "7", "M1", "G1", "G10", "P", "4"}) EXPECT_TRUE(shows(text)) << text;
    EXPECT_FALSE(shows("9"));
    EXPECT_EQ(ui().descendant<ItemGrid>()->at(2)->vnum, 260);
    press("+");
    EXPECT_TRUE(logged("CG_BUFF_NPC_ACTION azione=2 valori=0,0"));
    // The one skill marked 1 in the status line is skill 2, and the packet names it.
    press("OFF");
    EXPECT_TRUE(logged("CG_BUFF_NPC_ACTION azione=5 valori=2,1"));

    gc.buff_npc_ui->free();  // the player comes to another map
    frame();
    // This arrives while no window exists. The new window must still know him, and know that he is
    // out, or it would offer to summon him.
    command("BuffNPCSummon");
    ui().show_window();
    frame();
    EXPECT_TRUE(shows("Sella"));
    press(interfaccia("TEKRO_BUFF_BUTTON_UNSUMMON"));
    EXPECT_TRUE(logged("CG_BUFF_NPC_ACTION azione=1"));
    command("BuffNPCClear");
    look("companion_gone");
    EXPECT_FALSE(shows("Sella"));
}

TEST_F(CompanionTest, NobodyCanBeSentForWithoutACompanion) {
    ui().show_window();
    // The window answers by itself: a message appears and no packet leaves.
    press(interfaccia("TEKRO_BUFF_BUTTON_SUMMON"));
    EXPECT_EQ(question(), interfaccia("TEKRO_BUFF_POPUP_NOT_ACTIVE_SHAMAN"));
    EXPECT_FALSE(logged("CG_BUFF_NPC_ACTION"));
}

TEST_F(CompanionTest, BooksTeachWhatTheyAreAbout) {
    come();
    ui().show_window();
    second_page();
    // Book 50300 carries its skill in the first socket. The others have it in their own number,
    // less 50400: 50494 teaches 94 and 50511 teaches 111.
    const struct {
        ItemRecord book;
        const char* told;
    } cases[] = {
        {{.vnum = 50300, .sockets = {97}}, "azione=3 valori=97,0"},
        {{.vnum = 50494}, "azione=3 valori=94,0"},
        {{.vnum = 50511}, "azione=3 valori=111,0"},
    };
    for (const auto& [book, told] : cases) {
        give(10, book);
        read();
        EXPECT_TRUE(logged(told)) << told;
    }
    // A socket of 0 names no skill, so the player is told in the chat instead.
    give(10, {.vnum = 50300, .sockets = {0}});
    std::string told;
    gc.buff_npc_ui->chat_info.connect(&gc, [&](const std::string& text) { told = text; });
    read();
    EXPECT_EQ(told, interfaccia("TEKRO_BUFF_CHAT_NO_SKILL_ITEM"));
}

TEST_F(CompanionTest, ChoiceOffersOnlySkillsThatFit) {
    come();
    ui().show_window();
    second_page();
    give(10, {.vnum = 50513});
    read();
    auto& choice = *ui().descendant<CompanionSkillChoice>();
    // These buttons are pressed until the end of the test, so the choice has to keep them when it
    // is opened for another purpose.
    const std::vector<Button*> cells = choice.descendant<Row>()->children<Button>();
    const auto choose = [&](size_t place) {
        cells[place]->press();
        frame();
    };
    // This skill stands at 20, which is M1, and the book does not serve it, so there is no OK to
    // press.
    choose(2);
    EXPECT_FALSE(find_button(choice, interfaccia("OK"))) << "a master has to read other books";
    // This one stands at 39, which is G10. It can be trained, and the price appears with it.
    choose(4);
    look("companion_choice");
    EXPECT_TRUE(shows(filled("TEKRO_BUFF_SKILLBOARD_COST", "25.000.000")));
    press(interfaccia("OK"), &choice);
    EXPECT_TRUE(logged("azione=4 valori=110,0"));

    // The reset takes its item from cell 9, not from cell 10 where the books lie. The skill chosen
    // before must be forgotten, or OK would be there at once.
    give(9, {.vnum = 602});
    press("TEKRO_BUFF_RESET_SKILL");
    EXPECT_FALSE(find_button(choice, interfaccia("OK"))) << "nothing is chosen yet";
    choose(2);
    EXPECT_TRUE(shows(filled("TEKRO_BUFF_SKILLBOARD_COST", "17")));
    press(interfaccia("OK"), &choice);
    EXPECT_TRUE(logged("azione=7 valori=96,0"));
}

TEST_F(CompanionTest, NameIsAskedForWhenTheServerWantsOne) {
    // Only action 0 asks for a name; 1 opens nothing.
    tell(GC_BUFF_NPC_ACTION, u8(1), zeros<16>);
    EXPECT_FALSE(gc.companion_name_ui);
    tell(GC_BUFF_NPC_ACTION, u8(0), zeros<16>);
    look("companion_name");
    LineEdit& field = *gc.companion_name_ui->descendant<LineEdit>();
    // The field has the focus from the start, so the text typed below reaches it without a click.
    EXPECT_EQ(screen.focus, &field);
    press(interfaccia("OK"));
    EXPECT_TRUE(gc.companion_name_ui->visible) << "there is no name yet";
    the_tree.input.text("Anna Maria");
    // Chooses the other figure, sent as 1. The blank in the typed name is left out of the packet.
    press("shaman_w");
    press(interfaccia("OK"));
    EXPECT_TRUE(logged("CG_BUFF_NPC_CREATE azione=1 nome=AnnaMaria sesso=1"));

    come();
    ui().show_window();
    second_page();
    press("TEKRO_BUFF_CHANGE_NAME");
    EXPECT_FALSE(gc.companion_name_ui->visible) << "that takes an item";
    // A new name is paid for with the item in cell 7; without it the window stayed closed.
    give(7, {.vnum = 602});
    look("companion_changes");
    press("TEKRO_BUFF_CHANGE_NAME");
    // The second argument is 1, yet a change of name sends 0, for it changes the name alone.
    gc.companion_name_ui->prova_crea("Ida", 1);
    EXPECT_TRUE(logged("CG_BUFF_NPC_CREATE azione=2 nome=Ida sesso=0"));
}

TEST_F(CompanionTest, ReleasingHimHasItsPrice) {
    const std::string first = interfaccia("TEKRO_BUFF_QUESTION_BEFORE_EXPORT_1");
    // The price goes by level: 0 and 10 cost the same, 11 is the first of the next step, and at
    // 100 the line with the price is missing altogether.
    const std::pair<int, const char*> cases[] =
        {{0, "50.000"}, {10, "50.000"}, {11, "250.000"}, {99, "250.000.000"}, {100, ""}};
    come();
    ui().show_window();
    for (const auto& [level, cost] : cases) {
        command(fill_text("BuffNPCEXPInfo %d 0 1", level));
        // The question before is still unanswered, so each press has to replace it with one for
        // the new level.
        press(interfaccia("TEKRO_BUFF_BUTTON_EXPORT"), &ui());
        const std::string price = *cost ? "\n" + filled("TEKRO_BUFF_QUESTION_BEFORE_EXPORT_3", cost) : "";
        EXPECT_EQ(question(), first + price) << level;
    }
    press(interfaccia("YES"));
    EXPECT_TRUE(logged("azione=8"));
}

TEST_F(CompanionTest, ResultsAreToldWithoutTheWindow) {
    // Kind 3 is not known and must open nothing.
    command("BuffNPCCreatePopup 3 1 94");
    EXPECT_EQ(question(), "");
    const std::string skill = LocaleClient::nome_abilita(94);
    command("BuffNPCCreatePopup 0 1 94");
    EXPECT_EQ(
        question(),
        interfaccia("TEKRO_BUFF_POPUP_GRANDMASTER_SUCCESS_1") + "\n" +
            filled("TEKRO_BUFF_POPUP_GRANDMASTER_SUCCESS_2", skill)
    );
    // The words differ by kind: after 0 come the success and the skill, after 5 the skill and a
    // number for the text.
    command("BuffNPCCreatePopup 5 94 12");
    EXPECT_EQ(
        question(),
        filled("TEKRO_BUFF_POPUP_RESET_SKILL_1", skill) + "\n" + filled("TEKRO_BUFF_POPUP_RESET_SKILL_2", 12)
    );
}

}  // namespace
