// What becomes of a question: answered, replaced, forgotten, or too late.
#include "src/UI/Kit/questions.h"

#include "src/Player/player_items.h"
#include "src/UI/Kit/draggable_window.h"
#include "tests/kit/window_test.h"

namespace {

// Puts questions over a window and checks which answer is given, how often, and what is left open.
// Each callback adds its word to one string, so its content shows who was answered and in which
// order. A question is a child of the window and goes away with its answer. Those of the player's
// own actions take each other's place, while those of other players carry the asker's name and
// wait beside them.
class QuestionsTest : public WindowTest<DraggableWindow> {
protected:
    std::function<void()> tells(const std::string& what) {
        // The word is copied, since the answer comes long after the argument has gone.
        return [this, what] { answers += what; };
    }
    Question* open() { return window.child<Question>(); }
    std::string answers;
};

TEST_F(QuestionsTest, AreAnsweredOnceAndLeadToTheNext) {
    // The second question is asked from within the answer to the first, so closing the first must
    // not take the new one with it.
    ask(window, "Go |cffff0000now|r?", [this] { ask(window, "Sure?", tells("yes "), tells("no ")); });
    EXPECT_EQ(open()->text(), "Go now?");
    press("YES");
    EXPECT_EQ(open()->text(), "Sure?");
    open()->esc_premuto();
    EXPECT_EQ(answers, "no ");
    EXPECT_FALSE(open());

    // The second message takes its place without an answer, so "first " is never added.
    ask(window, "First?", tells("first "));
    tell(window, "Second.");
    frame();
    move({5, 5});
    EXPECT_TRUE(screen.hovered->ancestor<Question>()) << "nothing behind it gets a click";
    press("OK");
    EXPECT_EQ(answers, "no ");
}

TEST_F(QuestionsTest, KeepTheKeysAndEnterIsAYes) {
    // Tells whether somebody took the key; the frame lets a new question appear first.
    const auto enter = [this] {
        frame();
        return the_tree.input.key({.key = Key::enter});
    };
    ask(window, "Go?", tells("yes "), tells("no "));
    frame();
    // Named in full, because press() alone looks for a button by its text here.
    GameTest::press({5, 5});  // beside it
    release({5, 5});
    frame();
    EXPECT_TRUE(screen.keeps_keys());
    EXPECT_TRUE(enter());
    EXPECT_EQ(answers, "yes ");
    frame();
    EXPECT_FALSE(screen.keeps_keys());

    choose(window, "Which?", {{"One"}, {"Two"}}, [this](int) { answers += "one "; });
    EXPECT_TRUE(enter());
    EXPECT_TRUE(open()) << "none of many is the usual one";

    open()->esc_premuto();
    // It comes uncalled in the middle of a fight, so it leaves the keys to the game.
    ask_meanwhile(window, "Ada", "Fight on?", [](bool) {});
    EXPECT_FALSE(enter());
    EXPECT_FALSE(screen.keeps_keys());
    open()->free();

    // He is writing when the question comes, so this Enter belongs to his text. Once the focus is
    // gone, the same key says yes.
    screen.focus = root.add<Layer>(1).add<LineEdit>(line_edit());
    ask(window, "Finished writing?", tells("yes "));
    enter();
    EXPECT_EQ(answers, "yes ");
    screen.focus = nullptr;
    enter();
    EXPECT_EQ(answers, "yes yes ");
}

TEST_F(QuestionsTest, GoOnWritingAfterAClickBesideThem) {
    ask_amount(window, "How many?", {.most = 100}, [](i64) {});
    GameTest::press({5, 5});
    release({5, 5});
    frame();
    EXPECT_EQ(screen.focus, open()->descendant<LineEdit>());
}

TEST_F(QuestionsTest, OfOthersTakeNobodysPlace) {
    const auto tells_of = [this](const std::string& who) {
        return [this, who](bool yes) { answers += who + (yes ? " yes " : " no "); };
    };
    ask(window, "Sell it?", tells("sold "));
    ask_meanwhile(window, "Ada", "Join Ada?", tells_of("first Ada"));
    ask_meanwhile(window, "Bruno", "Join Bruno?", tells_of("Bruno"));
    // Ada's new question replaces her first one unanswered, while Bruno's and the player's own
    // stay: three in all.
    ask_meanwhile(window, "Ada", "Join Ada now?", tells_of("Ada"));
    ASSERT_EQ(window.children<Question>().size(), 3u);
    ask(window, "Buy it?", tells("bought "));
    // The player's own question is found as "Question", and it is "Buy it?" by now. Answer 0 is
    // yes.
    for (const char* who : {"Bruno", "Question", "Ada"}) window.child<Question>(who)->answer(0);
    EXPECT_EQ(answers, "Bruno yes bought Ada yes ");
    EXPECT_FALSE(open());

    answers.clear();
    ask(window, "Sell it?", tells("sold "));
    // Five of them may wait. The sixth and the seventh each push out the oldest with a no, which
    // leaves 3 to 7 and the player's own.
    for (int i = 1; i <= 7; ++i) {
        const std::string who = std::to_string(i);
        ask_meanwhile(window, who, "Join?", tells_of(who));
    }
    EXPECT_EQ(answers, "1 no 2 no ") << "too many wait";
    EXPECT_EQ(window.children<Question>().size(), 6u);
}

TEST_F(QuestionsTest, EndWithTimeAndWithWhoAsks) {
    ask(window, "Quick!", tells("yes "), tells("no ")).no_after(2);
    // 1.75 s are within the limit of 2; the next 0.5 s pass it, and that counts as a no.
    pass(1.75);
    EXPECT_TRUE(open());
    pass(0.5);
    EXPECT_FALSE(open());
    EXPECT_EQ(answers, "no ");

    ask(window, "Still there?", tells("yes "), tells("no "));
    // A question hidden with its window is dropped without an answer, so no second "no " is added.
    window.hide_window();
    frame();
    window.show_window();
    EXPECT_FALSE(open());
    EXPECT_EQ(answers, "no ");
}

TEST_F(QuestionsTest, TakeOneOfManyAnAmountOrAText) {
    const auto tells_number = [this](i64 number) { answers += std::to_string(number) + " "; };
    std::vector<Choice> choices;
    for (int i = 0; i < 12; ++i) choices.push_back({"Number " + std::to_string(i)});
    choose(window, "Which?", choices, tells_number);
    press("Number 11");

    PlayerItems items;
    const auto potion = [](const ItemRecord& item) { return item.vnum == 401; };
    choose_item(window, "Which one?", items, ItemPlace::bag, tells_number, potion);
    // Nothing fits yet, and the dash says so in place of a list.
    EXPECT_EQ(open()->text(), "Which one?\n-");
    items.put({ItemPlace::bag, 3}, {.vnum = 19, .count = 1, .name = "Sword"});
    items.put({ItemPlace::bag, 8}, {.vnum = 401, .count = 5, .name = "Potion"});
    choose_item(window, "Which one?", items, ItemPlace::bag, tells_number, potion);
    EXPECT_FALSE(shows("Sword"));
    // The answer is the item's cell, 8, and not its place in the list.
    press("Potion x5");
    choose_item(window, "Which one?", items, ItemPlace::bag, tells_number);
    // Another item takes the cell after the list was made. The old button must not choose the axe,
    // so no number is given.
    items.put({ItemPlace::bag, 3}, {.vnum = 20, .count = 1, .name = "Axe"});
    press("Sword");  // which has gone
    EXPECT_TRUE(open()) << "he is asked again";

    const auto type = [this](const std::string& text) {
        frame();
        the_tree.input.text(text);  // over what stood there
        the_tree.input.key({.key = Key::enter});
        EXPECT_FALSE(open());
    };
    ask_amount(window, "How much?", {.first = 100, .most = 250}, tells_number);
    press("OK");
    // 30 is taken as it is, 1000 is cut to the most, 250, and 0 closes the question without an
    // answer. The plain OK before took the proposed 100.
    for (const char* amount : {"30", "1000", "0"}) {
        ask_amount(window, "How much?", {.first = 100, .most = 250}, tells_number);
        type(amount);
    }
    // Blanks around the name are cut off; if nothing is left, the question closes and tells
    // nothing.
    for (const char* name : {"  Ada ", "   "}) {
        ask_text(window, "Who?", {.most_characters = 24}, [this](const std::string& text) { answers += text + "."; });
        type(name);
    }
    EXPECT_EQ(answers, "11 8 100 30 250 Ada.");
}

}  // namespace
