// What the player does to a field, and what the game hears of it.
#include "engine/ui/line_edit.h"

#include <sstream>

#include "engine/ui/controls.h"
#include "tests/kit/game_test.h"

namespace {

// Replaces the system clipboard with the string copied, so that a test can read what was cut and
// put there what is to be pasted. Both lambdas hold this, so they are good only as long as the
// fixture lives.
class LineEditTest : public GameTest {
protected:
    LineEditTest() {
        platform.clipboard = [this] { return copied; };
        platform.set_clipboard = [this](const std::string& text) { copied = text; };
    }

    // Adds a field, listens to it and gives it the focus. The frames stand on both sides of the
    // focus, so that the field is laid out before it is chosen and has heard of it before keys
    // arrive. A test may call this several times: the newest field then has the focus, and all of
    // them write to the same list.
    LineEdit& focused(line_edit options) {
        options.min_size = {200, 0};
        options.place = top_left({10, 10});
        LineEdit& field = layer.add(std::move(options));
        field.changed.connect(this_node(), [this](const std::string& text) { heard.push_back(text); });
        // The prefix tells a submitted text from a changed one, since both go into one list that
        // keeps their order.
        field.submitted.connect(this_node(), [this](const std::string& text) { heard.push_back("sent " + text); });
        frame();
        screen.focus = field;
        frame();
        return field;
    }
    Node* this_node() { return &root; }

    // Gives back whether the interface took the key; false means that it is left for the game.
    bool key(Key key, bool pressed = true) {
        return the_tree.input.key({.key = key, .physical = key, .pressed = pressed});
    }

    // "Ctrl+Left Shift+End 'x": keys by their names; what follows a ' is typed.
    void act(const std::string& actions) {
        // Words are split at white space, so a space to be typed has to be written as _: 'one_two
        // types "one two", one letter at a time.
        std::istringstream words(actions);
        for (std::string word; words >> word;) {
            if (word[0] == '\'') {
                for (const char letter : word.substr(1))
                    the_tree.input.text(std::string(1, letter == '_' ? ' ' : letter));
                continue;
            }
            std::vector<Key> keys;
            std::istringstream parts(word);
            for (std::string part; std::getline(parts, part, '+');) keys.push_back(key_named(part));
            // All keys of a word go down before the first comes up, so that Ctrl is still held
            // when the V of Ctrl+V arrives.
            for (const Key one : keys) key(one);
            for (const Key one : keys) key(one, false);
        }
    }

    Layer& layer = root.add<Layer>(1);
    std::string copied;
    std::vector<std::string> heard;
};

// The ^ that is typed at last shows where the caret stood and what was selected.
TEST_F(LineEditTest, KeysMoveSelectAndDelete) {
    // Where something is selected, the typed ^ replaces it: Ctrl+Shift+Left selects "two" and
    // leaves "one ^". The accented e's are two code points each, yet Backspace takes a whole one.
    // In the Arabic word Left goes forward through the text, as it is read from the right. One
    // Ctrl+Z takes back " two" and not a single letter, and after an undone Delete the caret is
    // again where it was before it.
    const struct {
        std::string text, actions, expected;
    } cases[] = {
        {"one two", "", "one two^"},
        {"one two", "Left Left", "one t^wo"},
        {"one two", "Home Delete", "^ne two"},
        {"one two", "Ctrl+Left", "one ^two"},
        {"one two", "Home Ctrl+Right", "one ^two"},
        {"one two", "Ctrl+Backspace", "one ^"},
        {"one two", "Home Ctrl+Delete", "^two"},
        {"one two", "Ctrl+Shift+Left", "one ^"},
        {"one two", "Ctrl+Shift+Left Left", "one ^two"},
        {"one two", "Ctrl+Shift+Left Right", "one two^"},
        {"one two", "Ctrl+A", "^"},
        {"one two", "Shift+Home Backspace", "^"},
        {"e\u0301e\u0301", "Backspace", "e\u0301^"},
        {"درع", "Home Left", "د^رع"},
        {"one two", "Ctrl+Shift+Left Ctrl+X Home Ctrl+V", "two^one "},
        {"one two", "Ctrl+Shift+Left Ctrl+C End Shift+Insert", "one twotwo^"},
        {"", "'one_two Ctrl+Z", "one^"},
        {"", "'one_two Ctrl+Z Ctrl+Z Ctrl+Y", "one^"},
        {"", "'one Backspace Ctrl+Z Ctrl+Shift+Z", "on^"},
        {"ż", "'a Home Delete Ctrl+Z", "^ża"},
    };
    LineEdit& field = focused({});
    for (const auto& [text, actions, expected] : cases) {
        // One field serves all the cases, so setting the text has to put the caret at the end and
        // drop the selection left by the case before.
        field.text = text;
        act(actions + " '^");
        EXPECT_EQ(*field.text, expected) << text << ": " << actions;
    }
}

TEST_F(LineEditTest, SeveralLinesGoUpAndDownAndBreak) {
    LineEdit& field = focused({.text = "first line\nx\nthird line", .lines = 3});
    // The caret starts at the end of the last line, so Home goes to the start of "third line" and
    // the three steps reach column 3. The line "x" has no such column, but the second Up still
    // finds it again in "fir|st".
    act("Home Right Right Right Up Up '^");  // back in its column beyond the short line
    EXPECT_EQ(*field.text, "fir^st line\nx\nthird line");
    // With several lines Enter breaks the line at the caret, behind the ^, instead of sending the
    // text.
    act("Enter Down Home '>");
    EXPECT_EQ(*field.text, "fir^\nst line\n>x\nthird line");
    // The field doesn't take Escape, so it remains for the game.
    EXPECT_FALSE(key(Key::escape));
}

TEST_F(LineEditTest, TakesOnlyWhatItShouldHold) {
    // Has a dot, a line break and more characters than some of the fields hold, so that each rule
    // has something to drop.
    copied = "1.2\n34567";
    const auto pasted = [&](line_edit options) {
        LineEdit& field = focused(std::move(options));
        act("Ctrl+V");
        return *field.text;
    };
    EXPECT_EQ(pasted({.text = "9"}), "91.234567");
    EXPECT_EQ(pasted({.text = "9", .lines = 2}), "91.2\n34567");
    // The 9 counts too: three more characters fit, and the rest of the paste is cut off.
    EXPECT_EQ(pasted({.text = "9", .most_characters = 4}), "91.2");
    // The field is full with its two characters, so nothing is pasted at all.
    EXPECT_EQ(pasted({.text = "żó", .most_characters = 2}), "żó");
    EXPECT_EQ(pasted({.text = "9", .only_digits = true}), "91234567");
    EXPECT_EQ(pasted({.text = "9", .read_only = true}), "9");
    LineEdit& amount = focused({.text = "12", .only_digits = true});
    act("Ctrl+A 'x");
    EXPECT_EQ(*amount.text, "12");  // a letter that it refuses deletes nothing either
}

TEST_F(LineEditTest, PasswordsStayInside) {
    LineEdit& field = focused({.text = "pass word", .masked = true});
    // Neither copying nor cutting reaches the clipboard, and the cut leaves the text whole, as the
    // next check shows.
    act("Ctrl+A Ctrl+C Ctrl+X");
    EXPECT_EQ(copied, "");
    // The jump goes to the very start and doesn't stop at the space, which would show where the
    // words of a hidden text begin.
    act("End Ctrl+Left '^");
    EXPECT_EQ(*field.text, "^pass word");
    // A text set by code can't be undone, so Ctrl+Z doesn't bring the old password back.
    field.text = "";
    act("Ctrl+Z");
    EXPECT_EQ(*field.text, "");
    EXPECT_EQ(platform.keyboard, Platform::Keyboard::password);
}

TEST_F(LineEditTest, TellsOnlyWhatThePlayerDid) {
    LineEdit& field = focused({.text = "a"});
    field.text = "ab";
    // The "ab" set by code isn't heard; the first entry comes from the typed c.
    act("'c Left Enter");
    // This listener was connected after the one in focused(), so "abxc" is written down before it
    // is replaced. The replacement is silent, and the ! then lands behind "new".
    field.changed.connect(this_node(), [&](const std::string&) { field.text = "new"; });
    act("'x '!");
    EXPECT_EQ(heard, (std::vector<std::string>{"abc", "sent abc", "abxc", "new!"}));
}

TEST_F(LineEditTest, MouseSelectsLettersWordsAndAll) {
    LineEdit& field = focused({.text = "one two three"});
    const Vec2 middle = field.on_screen({50, field.size().y / 2});  // in "two"
    // The flag for a double click is given by hand, as the system would send it with the second
    // press.
    const auto click = [&](bool twice) {
        the_tree.input.pointer({.position = middle, .double_click = twice});
        release(middle);
    };
    const auto selected = [&] { return act("Ctrl+C"), copied; };
    click(false), click(true);
    EXPECT_EQ(selected(), "two");
    // A click that follows the double click at once counts as the third and selects everything.
    click(false);
    EXPECT_EQ(selected(), "one two three");
    // Lets enough time go by that the next click counts as a first one again.
    pass(1);
    click(false);
    the_tree.input.pointer({.position = middle, .double_click = true});
    // Dragging after a double click goes on by whole words: the start of "two" stays selected and
    // the end goes past the last letter.
    move(middle + Vec2(200, 0));
    EXPECT_EQ(selected(), "two three");
    release(middle);
    pass(1);
    press(middle);
    // After a single press the selection goes by letters, from within "two" back to the start.
    move(middle - Vec2(200, 0));
    release(middle);
    act("Delete");
    // Which letter of "two" was hit depends on the font, so only the end and the length are
    // checked: at most "two three", 9 letters, can be left.
    EXPECT_EQ(field.text->substr(field.text->size() - 5), "three");
    EXPECT_LT(field.text->size(), 10);
}

TEST_F(LineEditTest, InputMethodShowsItsTextBeforeItCounts) {
    LineEdit& field = focused({.text = "ab"});
    act("Left");
    // The unfinished accent is only a preview: it is neither in the text nor told to listeners.
    // Only the finished ü is, hence the single entry in heard.
    the_tree.input.text_preview("¨", 1);
    EXPECT_EQ(*field.text, "ab");
    the_tree.input.text_preview("", 0);
    the_tree.input.text("ü");
    EXPECT_EQ(*field.text, "aüb");
    EXPECT_EQ(heard.size(), 1);
}

TEST_F(LineEditTest, FocusGoesRoundTheWindowAndBringsTheKeyboard) {
    Ref<LineEdit> name, amount;
    Ref<Button> ok;
    int pressed = 0;
    const auto count = [&] { ++pressed; };
    layer.add(panel{.place = top_left({0, 0})}(column{}(
        row{}(label{.text = "Name"}, name = line_edit{}),
        amount = line_edit{.only_digits = true},
        button{.text = "Off", .disabled = true},
        ok = button{.text = "OK", .pressed = {this_node(), count}}
    )));
    // Lies outside the panel, so Tab must go from OK back to the name and never come here.
    layer.add(line_edit{.place = top_left({500, 0})});  // of another window
    frame();
    EXPECT_FALSE(key(Key::tab));  // with nothing chosen the game's own key
    click(*name);
    EXPECT_TRUE(screen.keeps_keys());
    // While a field is typed in, the press of a letter is kept from the game, but its release and
    // F5 go through.
    EXPECT_TRUE(key(Key::w));
    EXPECT_FALSE(key(Key::w, false));
    EXPECT_FALSE(key(Key::f5));
    act("Tab");
    EXPECT_TRUE(screen.focus == amount);
    EXPECT_EQ(platform.keyboard, Platform::Keyboard::number);
    // Tab skips the disabled button and reaches OK, which Enter and Space press once each. A
    // focused button needs no keyboard on the screen and doesn't keep the keys from the game.
    act("Tab Enter Space");
    EXPECT_EQ(pressed, 2);
    EXPECT_FALSE(screen.keeps_keys() || platform.keyboard);
    act("Tab");
    EXPECT_TRUE(screen.focus == name);
    act("Shift+Tab");
    EXPECT_TRUE(screen.focus == ok);

    the_tree.input.touch({.position = name->on_screen({5, 5})});
    EXPECT_FALSE(screen.focus == name);  // it may want to scroll
    the_tree.input.touch({.kind = TouchEvent::release, .position = name->on_screen({5, 5})});
    EXPECT_TRUE(screen.focus == name);
    press({400, 400});  // beside it
    EXPECT_FALSE(screen.focus);
    click(*name);
    frame();
    EXPECT_TRUE(platform.keyboard);
    // The field is freed while it has the focus; the next frame has to notice that and put the
    // keyboard away.
    name->free();
    frame();
    EXPECT_FALSE(platform.keyboard);
}

}  // namespace
