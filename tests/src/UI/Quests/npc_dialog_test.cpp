// Conversations as the server writes them: what one reads, what one answers, and what scripts can't do.
#include "src/UI/Quests/npc_dialog_ui.h"
#include "tests/kit/window_test.h"

namespace {

// Scripts go in through show or read, and what the dialog would send to the server comes back
// through told as one line of words. Answers count the choices from 0, whatever numbers the script
// gives them. A test has to call told before the next script, or older answers mix with the new
// ones.
class NpcDialogTest : public GameTest {
protected:
    NpcDialogTest() {
        // Typing, fading and countdowns depend on time, so the clock stands still and the tests
        // move it themselves with frame and pass.
        stop_clock();
        screen.size = {1280, 960};  // with room for bars
        // The dialog hides the control of this name while a page is open; the tests below watch it
        // come back.
        layer.add(space{.name = "GameHUD"});
        // Each word is followed by a space, hence the one at the end of "1 closed ". The slots
        // keep copies of this lambda, as it is gone when the constructor ends.
        const auto hear = [this](const std::string& what) { heard += what + " "; };
        dialog.script_answer.connect(&dialog, [hear](int answer) { hear(std::to_string(answer)); });
        dialog.script_input.connect(&dialog, [hear](const std::string& text) { hear("'" + text + "'"); });
        dialog.dialog_closed.connect(&dialog, [hear] { hear("closed"); });
        dialog.pagina.connect(&dialog, [this](const std::string&, const auto&, const std::string&) { ++pages; });
    }
    void show(const std::string& script, int skin = 1) { dialog.show_script(script, skin), frame(); }
    // Without a delay between letters a short page is complete after the one frame in show, so its
    // text can be read at once.
    std::string read(const std::string& script) {
        show("[DELAY value;0]" + script);
        return dialog.testo_pagina();
    }
    void key(Key key) { the_tree.input.key({.key = key}), frame(); }
    // Taking the words also empties them, so each check sees only what came since the last one.
    std::string told() { return std::exchange(heard, ""); }

    // The layer must stay above the dialog, because members are built in this order and the dialog
    // is added to the layer.
    Layer& layer = root.add<Layer>(1);
    NPCDialogUI& dialog = layer.add<NPCDialogUI>();
    std::string heard;
    int pages = 0;
};

TEST_F(NpcDialogTest, IsTypedAndAnswered) {
    show("Hi[ENTER][QUESTION 1;Yes|2;No]");
    EXPECT_EQ(dialog.testo_pagina(), "Hi");
    EXPECT_EQ(dialog.scelte(), std::vector<std::string>({"Yes", "No"}));
    EXPECT_EQ(dialog.in_attesa(), "scelta");
    EXPECT_EQ(pages, 1);
    press({5, 5}), release({5, 5});  // beside it
    frame();
    // The first choice has the focus already, so Tab leads to the second. Enter then sends 1, its
    // place counted from 0, and not the 2 that the script writes beside "No".
    key(Key::tab);
    key(Key::enter);
    EXPECT_EQ(told(), "1 closed ");
    EXPECT_EQ(dialog.in_attesa(), "niente");

    // A hundred letters a second, unless the script says something else.
    show(std::string(200, 'a') + "[NEXT]");
    // About 25 letters at a hundred a second are a quarter of a second of typing.
    const size_t typed = dialog.testo_pagina().size();
    EXPECT_NEAR(double(typed), 25, 4);
    // Even without a delay a long page isn't finished in the first frame, but it is in the second.
    // Only the b's are counted, since lines are broken after 60 letters.
    show("[DELAY value;0]" + std::string(6000, 'b'));
    EXPECT_FALSE(dialog.pagina_pronta());
    frame();
    EXPECT_EQ(std::ranges::count(dialog.testo_pagina(), 'b'), 6000);
    EXPECT_EQ(told(), "") << "a page that is replaced answers nothing";
}

TEST_F(NpcDialogTest, CommandsMeanWhatTheySay) {
    // A line break in the script itself is dropped, only the command makes one. A single closing
    // bracket is a plain letter, and what follows [WAIT] isn't there before the player goes on.
    // Numbers that make no sense must not disturb the text after them.
    const std::vector<std::pair<std::string, std::string>> cases = {
        {"a[/ENTER]b\r\nc", "a\nbc"},
        {"a]b", "a]b"},
        {std::string(61, 'x'), std::string(60, 'x') + "\nx"},
        {"a[ENTER][CLEAR]b", "b"},
        {"[MOB value;7]", "None"},
        {"[ITEM value;7]a[NO_SUCH x;1]b[WAIT]c", "ab"},
        {"[COLOR r;nan|g;1e99|b][INSERT_IMAGE index;-4|total;-1|image_type;item|idx;0][ENTER]ok", "ok"},
    };
    for (const auto& [script, text] : cases) EXPECT_EQ(read(script), text) << script;
    EXPECT_TRUE(logged("Strange Command: NO_SUCH"));

    // An empty last choice counts only if a bar follows it. A further semicolon inside a choice
    // disappears; spaces before the text stay, those at its end go.
    const std::vector<std::pair<std::string, std::vector<std::string>>> questions = {
        {"[QUESTION a;x|b;]", {"x"}},
        {"[QUESTION a;x|b;|]", {"x", ""}},
        {"[QUESTION  a b ;  x ;y |b;z]", {"  x y", "z"}},
        {"[QUESTION]", {}},
    };
    for (const auto& [script, choices] : questions) {
        read(script);
        EXPECT_EQ(dialog.scelte(), choices) << script;
    }
}

TEST_F(NpcDialogTest, EscapeAnswersWhatThePageAsks) {
    // Escape takes the last choice, so three choices give 2. The cases share one dialog and their
    // order matters: [WAIT] sends the 2 that is left from the question before it. A page with
    // [NEXT] gives 254, one with [DONE] only closes, and an input sends an empty text.
    const std::vector<std::pair<std::string, std::string>> cases = {
        {"a[QUESTION 1;a|2;b|3;c]", "2 closed "},
        {"a[WAIT]", "2 closed "},  // nobody has asked since
        {"a[NEXT]", "254 closed "},
        {"a[DONE]", "closed "},
        {"a[CONFIRM_WAIT timeout;9]", "254 closed "},
        {"a[INPUT]", "'' closed "},
        {"a[INPUT][NEXT]", "254 '' closed "},
    };
    // Each case runs twice: with the page written, and with a long sleep at its start and no
    // frame, when nothing can be read yet. Escape has to give the same answer in both.
    for (const bool written : {true, false})
        for (const auto& [script, answer] : cases) {
            dialog.show_script((written ? "[DELAY value;0]" : "[SLEEP value;9999]") + script, 1);
            if (written) frame();
            EXPECT_TRUE(dialog.esc_bloccante());
            EXPECT_TRUE(dialog.esc_premuto());
            EXPECT_EQ(told(), answer) << script;
        }
    // The last page is closed by now, so Escape is left for others.
    EXPECT_FALSE(dialog.esc_premuto());
}

TEST_F(NpcDialogTest, TypedTextsAndCountdownsGoTheirWay) {
    read("Name?[INPUT]");
    EXPECT_EQ(dialog.in_attesa(), "input");
    // No click is needed first: the field already has the focus when the page asks.
    the_tree.input.text("Berta");
    key(Key::enter);
    EXPECT_EQ(told(), "'Berta' closed ");

    read("Still![CONFIRM_WAIT timeout;10]");
    pass(4);
    EXPECT_EQ(dialog.in_attesa(), "annulla");
    // The server ends the countdown itself, so the dialog closes without sending an answer.
    dialog.show_script("[END_CONFIRM_WAIT]", NPCDialogUI::SKIN_NONE);
    EXPECT_EQ(told(), "closed ");
    // A script without a skin opens no page; its text goes to the log.
    dialog.show_script("never shown[FADE_OUT]", NPCDialogUI::SKIN_NONE);
    frame();
    EXPECT_FALSE(dialog.esc_aperta());
    EXPECT_TRUE(logged("skin 0: never shown"));
}

TEST_F(NpcDialogTest, NineChoicesHaveTwoPages) {
    // The last choice is followed by a bar as well, which adds no tenth one.
    std::string question = "[QUESTION ";
    for (int i = 0; i < 9; ++i) question += fill_text("%d;choice %d|", i, i);
    read(question + "]");
    const auto shown = [&] {
        std::string texts;
        for (const Button* button : dialog.descendants<Button>())
            if (is_shown(button)) texts += *button->text + ",";
        return texts;
    };
    // A page takes eight choices, 0 to 7. The ninth moves to a second page, and a button leads
    // there.
    EXPECT_TRUE(shown().ends_with("choice 7,UI_NEXTPAGE,")) << shown();
    find_button(dialog, "UI_NEXTPAGE")->press();
    EXPECT_EQ(shown(), "choice 8,UI_PREVPAGE,");
    key(Key::escape);
    dialog.descendant<Button>()->press();
    EXPECT_EQ(told(), "8 closed ");

    read(question + "]");
    // Up on the first choice must change nothing. The Downs then turn the page without the button,
    // and one Up crosses back to choice 7.
    key(Key::up);  // the first one has it already
    for (int i = 0; i < 9; ++i) key(Key::down);
    EXPECT_EQ(shown(), "choice 8,UI_PREVPAGE,");
    key(Key::up);
    key(Key::enter);
    EXPECT_EQ(told(), "7 closed ");
}

// ---- What must not remain ----

TEST_F(NpcDialogTest, TheDisplayComesBack) {
    const Control& hud = *layer.child<Control>("GameHUD");
    show("a[DONE]");
    EXPECT_FALSE(hud.visible);
    // press tells whether the interface took the click. While a page is open it takes clicks
    // anywhere, even beside the text.
    EXPECT_TRUE(press({5, 5})) << "the world gets no clicks";
    release({5, 5});
    pass(1);
    dialog.premi_pulsante();
    pass(1);
    EXPECT_TRUE(hud.visible);
    EXPECT_FALSE(press({5, 5}));

    show("a[NEXT]");
    pass(1);
    dialog.premi_pulsante();  // and then the server says nothing
    // After [NEXT] the dialog expects another page and keeps the display hidden. Four seconds are
    // not enough to give up, seven are, so a silent server can't lock the player out.
    pass(4);
    EXPECT_FALSE(hud.visible);
    pass(3);
    EXPECT_TRUE(hud.visible);
}

TEST_F(NpcDialogTest, TheDeadReadLater) {
    const Control& hud = *layer.child<Control>("GameHUD");
    show("a[FADE_OUT]b[QUESTION 1;Yes]");
    // A page put aside is neither closed nor answered: the display is back, and clicks and Escape
    // go past it. take_up brings back the same text, and the question can still be answered.
    dialog.put_aside();
    pass(2);
    EXPECT_TRUE(hud.visible);
    EXPECT_FALSE(press({5, 5}));
    EXPECT_FALSE(dialog.esc_premuto());
    dialog.take_up();
    pass(1);
    EXPECT_FALSE(hud.visible);
    EXPECT_EQ(dialog.testo_pagina(), "ab");
    dialog.scegli(0);
    EXPECT_EQ(told(), "0 closed ");
}

// Cut off, endless, or in the wrong order: nothing is lost, and nothing lies on anything else.
TEST_F(NpcDialogTest, AnyScriptCanBeRead) {
    // A script that breaks off is rejected as a whole, so the page before it stays as it was.
    read("first");
    show("second[QUESTION 1;a");
    EXPECT_EQ(dialog.testo_pagina(), "first");
    EXPECT_TRUE(logged("PARSING ERROR - Syntax Error: second[QUESTION 1;a"));

    const std::string scripts[] = {
        "a[QUESTION 1;x|2;y]b[NEXT]c[DONE]",
        "a[NEXT]b[ENTER]c[INPUT]d[QUESTION 1;x|2;y]e",
        "a[INPUT]b[CONFIRM_WAIT timeout;5]c[QUESTION 1;x]d",
        "a[QUESTION 1;x][CLEAR]b[ENTER]c[NEXT][NEXT]",
    };
    for (const std::string& script : scripts) {
        read(script);
        std::vector<std::pair<Rect, std::string>> parts;
        for (const Control* part : dialog.descendants<Control>()) {
            const auto* label = dynamic_cast<const Label*>(part);
            // Empty labels are left out: they may lie anywhere, as nobody sees them.
            const bool seen = label ? !label->text->empty()
                                    : dynamic_cast<const Button*>(part) || dynamic_cast<const LineEdit*>(part);
            if (seen && is_shown(part))
                parts.emplace_back(Rect{part->on_screen(), part->size()}, label ? *label->text : part->kind());
        }
        // Every part also meets itself here, which a == b lets through.
        for (const auto& [a, one] : parts)
            for (const auto& [b, other] : parts) {
                const bool beside = a.end().x <= b.position.x || b.end().x <= a.position.x;
                // Two pixels of overlap are allowed in height: a line that ends at 102 may be
                // followed by one that starts at 100.
                const bool apart = a.end().y <= b.position.y + 2 || b.end().y <= a.position.y + 2;
                EXPECT_TRUE(a == b || beside || apart) << script << ": " << one << " lies on " << other;
            }
    }

    std::string endless;
    for (int i = 0; i < 3000; ++i) endless += "x[ENTER]";
    read(endless + "[QUESTION 1;Yes]");
    pass(1);
    EXPECT_TRUE(logged("has more than 500 lines"));
    const Button& yes = *dialog.descendant<Button>();
    // The far corner of the button has to be on the screen too, however long the text above it is.
    EXPECT_TRUE(Rect({}, screen.size).contains(yes.on_screen(yes.size())));
    click(yes);
    EXPECT_EQ(told(), "0 closed ");
}

}  // namespace
