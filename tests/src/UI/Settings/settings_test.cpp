// What the player sets works at once, and is there again the next time.
#include "engine/files/settings.h"

#include "engine/platform/window.h"
#include "engine/render/quality.h"
#include "src/Services/locale.h"
#include "src/UI/Settings/hotkey_binding_ui.h"
#include "src/UI/Settings/settings_ui.h"
#include "src/World/Actors/regole_nomi.h"
#include "tests/kit/find_button.h"
#include "tests/kit/practice_content.h"
#include "tests/kit/test_window.h"

namespace {

// Stored settings outlive a window, so a test can free one, open another and read back what the
// first left behind.
class SettingsWindowTest : public PracticeContentTest {
protected:
    // The Locale service must be in the tree before it is asked for. English is fixed because at()
    // finds lines by their captions.
    SettingsWindowTest() {
        open_test_window();  // it measures its pictures
        the_tree.add_services<Locale>();
        ::service<Locale>()->set_locale("en");
    }
    // Adds a new window each time and leaves earlier ones alone, so two can be open together.
    SettingsUI& open() {
        SettingsUI& window = layer.add<SettingsUI>();
        window.show_window();
        frame();
        return window;
    }
    // What stands in the line with that caption.
    template <class T> static T& at(Node& window, const std::string& caption) {
        // The caption must be a direct child of the row, while the control may sit deeper in it. A
        // row with the right caption but no T is passed over. If nothing fits it throws, so the
        // test fails naming the caption instead of following a null.
        for (Row* row : window.descendants<Row>())
            for (Label* label : row->children<Label>())
                if (label->text == caption)
                    if (T* found = row->descendant<T>()) return *found;
        throw std::runtime_error("there is no line " + caption);
    }
    // Opens the settings by file name instead of asking the window, so the answer doesn't rest on
    // what the window remembers.
    Json kept(std::string_view section, std::string_view key) { return Settings("settings.cfg").value(section, key); }

    Layer& layer = root.add<Layer>(1);
};

TEST_F(SettingsWindowTest, WhatIsChangedWorksAtOnceAndComesBack) {
    Vec2 resized = {};
    // Takes the place of the real resizing: the size asked for goes into the platform and into
    // resized, which stays zero as long as nobody asks.
    platform.resize_window = [&](Vec2 size) { resized = platform.window_size = size; };
    SettingsUI& window = open();
    EXPECT_FALSE(user_data.exists("settings.cfg"));  // nothing was changed yet
    EXPECT_TRUE(window_wishes.waits_for_screen && !window_wishes.fullscreen);
    std::string told;
    // Keeps just the latest change, so a check of told has to come before the next setting is
    // touched.
    window.settings_changed.connect(&root, [&](const std::string& section, const std::string& key, const Json& value) {
        told = section + "/" + key + "=" + value.to_text();
    });

    at<Button>(window, "Full screen").press();
    EXPECT_TRUE(window_wishes.fullscreen);
    at<Button>(window, "Always show names").press();
    at<Button>(window, "Health bars").press();
    // One press turned both off, so both were on without a file. The names of the NPCs, which
    // nobody pressed, stay on.
    EXPECT_FALSE(RegoleNomi::opzioni().mostra_sempre || RegoleNomi::opzioni().barre_hp);
    EXPECT_TRUE(RegoleNomi::opzioni().nomi_npc);
    at<Button>(window, "Damage numbers").press();
    EXPECT_EQ(told, "gioco/show_damage_numbers=false");
    at<DropDown>(window, "Shadows").choose(1);
    EXPECT_EQ(quality.shadows, Quality::Shadows::simple);
    at<DropDown>(window, "Resolution").choose(2);
    EXPECT_EQ(resized, Vec2(1920, 1080));
    // The file holds the index of the choice, 2, while listeners get the size itself, a list that
    // begins with 1920.
    EXPECT_EQ(kept("grafica", "resolution"), Json(2));
    EXPECT_TRUE(told.starts_with("grafica/resolution=[1920")) << told;
    Slider& music = at<Slider>(window, "Music");
    // The signal is sent by hand, as if the slider had been dragged to 40. The label beside it,
    // the file and get_setting must then agree.
    music.changed.emit(40);
    EXPECT_EQ(music.parent()->child<Label>()->text, "40");
    EXPECT_EQ(kept("audio", "music_volume"), Json(40.0));
    EXPECT_EQ(window.get_setting("audio", "music_volume"), Json(40.0));
    window.free();  // before the disk was asked to hurry

    // Everything is set to something other than what was chosen, so the values found after the
    // next open() can come from nowhere but the file.
    resized = {};
    window_wishes = {};
    quality = {};
    RegoleNomi::imposta_opzioni(true, true);
    SettingsUI& next = open();
    EXPECT_TRUE(window_wishes.fullscreen);
    EXPECT_EQ(quality.shadows, Quality::Shadows::simple);
    EXPECT_FALSE(RegoleNomi::opzioni().mostra_sempre);
    EXPECT_FALSE(at<Button>(next, "Damage numbers").down);
    EXPECT_EQ(at<Slider>(next, "Music").value, 40.0f);
    EXPECT_EQ(at<DropDown>(next, "Resolution").chosen, 2);
    EXPECT_EQ(resized, Vec2());  // the window stays as it is until he wants another size
    // Choice 2 is already the chosen one, yet choosing it again must still resize the window.
    at<DropDown>(next, "Resolution").choose(2);
    EXPECT_EQ(resized, Vec2(1920, 1080));
    // Showing the window again makes it read the real size, so the list can name one that belongs
    // to none of the choices made before.
    platform.window_size = {2400, 1080};  // whatever was kept
    next.show_window();
    EXPECT_EQ(at<DropDown>(next, "Resolution").text(), "2400x1080");
    // These two are not members of the fixture and would carry this test's values into the next
    // one.
    window_wishes = {};
    quality = {};
}

// Hand-written, from another version, cut off: it costs what can't be read, and no more.
TEST_F(SettingsWindowTest, ABadFileCostsOnlyItsOwnSettings) {
    // A number below zero, one far too large, a word that is no truth value, an unknown key and
    // text in place of a number. The last line is sound, and must be read although the line before
    // it is not.
    const std::string strange =
        "[grafica]\nshadow_quality=-1\ndraw_distance=1e9\nglow=perhaps\nbrightness=3\n"
        "[audio]\nmusic_volume=\"loud\"\nsound_volume=30.0\n";
    user_data.write("settings.cfg", strange);
    SettingsUI& window = open();
    EXPECT_EQ(quality.shadows, Quality::Shadows::fine);
    // The 1e9 from the file ends as 2, and the -1 for the shadows as fine.
    EXPECT_EQ(quality.sight, 2);
    EXPECT_TRUE(quality.glow);
    EXPECT_EQ(at<Slider>(window, "Music").value, 100.0f);
    EXPECT_EQ(at<Slider>(window, "Sounds").value, 30.0f);
    // The press makes the window write its file. Without it the next check would read the text
    // this test wrote itself and prove nothing about unknown keys.
    at<Button>(window, "VSync").press();
    EXPECT_EQ(kept("grafica", "brightness"), Json(3));  // the other version may want it back
    window.free();
    window_wishes = {};
    quality = {};
}

TEST_F(SettingsWindowTest, TroubleWithTheFileIsTold) {
    // Hidden labels don't count, so a message that was put away but keeps its text is taken as
    // gone.
    const auto says = [&](SettingsUI& window, std::string_view beginning) {
        return std::ranges::any_of(window.descendants<Label>(), [&](const Label* label) {
            return is_shown(label) && label->text->starts_with(beginning);
        });
    };
    // The length has to be given: seven characters and three zero bytes make 10, and a plain
    // literal would end at the first zero.
    user_data.write("settings.cfg", std::string("[audio]\0\0\0", 10));
    SettingsUI& window = open();
    EXPECT_TRUE(says(window, "The settings file was damaged"));
    // The first press switches VSync off and is saved, which also takes the message away. That
    // leaves vsync=false in the file for the checks below.
    at<Button>(window, "VSync").press();
    EXPECT_FALSE(says(window, "The settings file was damaged"));

    user_data.make_folder("settings.cfg.tmp");  // as a full disk: nothing can be written beside the old file
    at<Button>(window, "VSync").press();
    EXPECT_TRUE(says(window, "It can't be saved"));
    // A second window shows VSync on while the file still says false, so the value comes from
    // memory and not from the disk.
    EXPECT_TRUE(at<Button>(open(), "VSync").down);  // it holds all the same, on the next map too
    user_data.remove("settings.cfg.tmp");
    // Must be read before time passes: the way is free again, but the old text still stands there.
    EXPECT_NE(user_data.read_text("settings.cfg").find("vsync=false"), std::string::npos);
    // No further press is needed. Within this second the waiting change is written and the message
    // goes.
    pass(1);
    EXPECT_FALSE(says(window, "It can't be saved"));
    EXPECT_EQ(kept("grafica", "vsync"), Json(true));
}

TEST_F(SettingsWindowTest, TheServerAndTheWorldDecideWhatHolds) {
    SettingsUI& window = open();
    // Both signals fill one list, so it also shows the order in which the wishes came.
    std::vector<int> wanted;
    window.pk_wanted.connect(&root, [&](int mode) { wanted.push_back(mode); });
    window.environment_wanted.connect(&root, [&](int option) { wanted.push_back(option); });
    window.descendant<Tabs>()->title(2).press();
    frame();
    // Lists the captions of the visible pressed buttons, the title of the open tab among them.
    // Buttons without a caption are left out.
    const auto down = [&] {
        std::string all;
        for (const Button* button : window.descendants<Button>())
            if (is_shown(button) && button->down && !button->text->empty()) all += *button->text + " ";
        return all;
    };
    EXPECT_EQ(down(), "Game Near ");
    // The press only sends the wish, mode 2. The button goes down when aggiorna_pk brings the
    // answer.
    find_button(window, "Anyone")->press();
    EXPECT_EQ(down(), "Game Near ");
    window.aggiorna_pk(2);
    window.aggiorna_pk(3);  // protected: nobody chooses that
    EXPECT_EQ(down(), "Game Near Anyone ");

    window.descendant<Tabs>()->title(3).press();
    frame();
    std::vector<Button*> skies;
    // The sky buttons have neither caption nor name, and that is how they are told from the others
    // on this page.
    for (Button* button : window.descendants<Button>())
        if (is_shown(button) && button->text->empty() && button->name.empty()) skies.push_back(button);
    // Stops the test here if some are missing, since skies[15] would reach past the end.
    ASSERT_EQ(skies.size(), 16u);
    skies[15]->press();
    // Options count from 1, so the button at index 15 asks for 16. The 2 is the earlier wish for
    // Anyone.
    EXPECT_EQ(wanted, std::vector({2, 16}));
    // 7 picks skies[6], then 16 moves the choice to skies[15]. 0 and 17 lie outside 1 to 16 and
    // must leave it there.
    for (const int option : {7, 16, 0, 17}) window.aggiorna_ambiente(option);
    EXPECT_TRUE(skies[15]->down && !skies[6]->down);
}

// ---- Keys ----

class KeysTest : public SettingsWindowTest {
protected:
    // Tests set up the actions and the stored file before calling this, so that the panel finds
    // them when it opens.
    HotkeyBindingUI& open_keys() {
        auto& keys = root.add<HotkeyBindingUI>();
        keys.set_panel_visible(true);
        frame();
        return keys;
    }
    // In such a line the first label is the caption and the second the key.
    std::string key_of(HotkeyBindingUI& keys, const std::string& caption) {
        return at<Button>(keys, caption).parent()->children<Label>()[1]->text;
    }
    // The result tells whether somebody took the key, which is how the tests see if the panel is
    // still waiting for one.
    bool press_key(Key key) { return the_tree.input.key({.key = key}); }
    // Asking for a missing action creates it empty. Where it matters that none exists, use
    // contains() instead.
    std::vector<Key>& action(const std::string& name) { return the_tree.input.actions[name]; }
};

TEST_F(KeysTest, TheNextKeyIsTheNewOne) {
    action("move_up") = {Key::w, Key::up};
    action("move_down") = {Key::s, Key::down};
    HotkeyBindingUI& keys = open_keys();
    EXPECT_EQ(key_of(keys, "Forwards"), "W");
    at<Button>(keys, "Forwards").press();
    EXPECT_EQ(key_of(keys, "Forwards"), "Press a key");
    // Letting go of a key is not a choice: the panel goes on waiting and takes Shift when it is
    // pressed.
    EXPECT_FALSE(the_tree.input.key({.key = Key::shift, .pressed = false}));
    EXPECT_TRUE(press_key(Key::shift));  // any key may be one
    EXPECT_EQ(key_of(keys, "Forwards"), name_of(Key::shift));
    at<Button>(keys, "Forwards").press();
    press_key(Key::i);
    EXPECT_FALSE(press_key(Key::o));
    at<Button>(keys, "Attack").press();
    press_key(Key::f);
    EXPECT_EQ(action("attack"), std::vector{Key::f});
    EXPECT_TRUE(action("ui_accept").empty());

    at<Button>(keys, "Backwards").press();
    // Hiding the panel ends the waiting too. X is not taken, and Backwards keeps its keys.
    keys.set_panel_visible(false);
    EXPECT_FALSE(press_key(Key::x));
    keys.free();

    the_tree.input.actions.clear();
    action("move_down") = {Key::s, Key::down};
    HotkeyBindingUI& again = open_keys();
    EXPECT_EQ(action("move_up"), std::vector{Key::i});
    EXPECT_EQ(action("attack"), std::vector{Key::f});
    EXPECT_EQ(action("move_down"), (std::vector{Key::s, Key::down}));
    EXPECT_EQ(key_of(again, "Bag"), "None");
    EXPECT_FALSE(the_tree.input.actions.contains("toggle_inventory"));  // who brings it can still give it its usual key
}

class Game : public Node, public RawInput {
public:
    int heard = 0;

private:
    // Counts the key and returns false, so it isn't taken and can still reach the actions.
    bool raw_key(const KeyEvent&) override { return ++heard, false; }
};

TEST_F(KeysTest, TheNewKeyDoesNothingElseUntilItIsLetGo) {
    HotkeyBindingUI& keys = open_keys();
    const Game& game = root.add<Game>();
    at<Button>(keys, "Attack").press();
    press_key(Key::tab);
    // Tab already belongs to Attack here, but the press that chose it is still going on. Neither
    // its repeats nor its release may start an attack or reach the game.
    the_tree.input.key({.key = Key::tab, .repeated = true});
    EXPECT_FALSE(the_tree.input.held("attack"));
    the_tree.input.key({.key = Key::tab, .pressed = false});
    EXPECT_EQ(game.heard, 0);
    // The first press after the release is an ordinary one: the action is held and the game hears
    // it once.
    press_key(Key::tab);
    EXPECT_TRUE(the_tree.input.held("attack"));
    EXPECT_EQ(game.heard, 1);
}

TEST_F(KeysTest, EscapeLeavesTheOldOne) {
    // Keys are stored as their numbers, so the file is built from the number of Escape.
    const std::string kept = "[keybinds]\nmove_up=" + std::to_string(int(Key::escape)) + "\n";
    user_data.write("keybinds.cfg", kept);
    action("move_up") = {Key::w};
    HotkeyBindingUI& keys = open_keys();
    EXPECT_EQ(key_of(keys, "Forwards"), "W") << "an earlier version kept Escape";
    at<Button>(keys, "Forwards").press();
    // Escape is taken by the panel, but as a way out and not as the new key. The file keeps its
    // text, so giving up writes nothing.
    EXPECT_TRUE(press_key(Key::escape));
    EXPECT_EQ(key_of(keys, "Forwards"), "W");
    EXPECT_EQ(user_data.read_text("keybinds.cfg"), kept);
}

TEST_F(KeysTest, StrangeValuesChangeNothing) {
    // Zero, a text and a negative number: none is a key, and in each case the W given beforehand
    // must remain.
    user_data.write("keybinds.cfg", "[keybinds]\nmove_up=0\nmove_down=\"x\"\nmove_left=-4\n");
    for (const char* name : {"move_up", "move_down", "move_left"}) action(name) = {Key::w};
    open_keys();
    for (const char* name : {"move_up", "move_down", "move_left"}) EXPECT_EQ(action(name), std::vector{Key::w});
}

TEST_F(KeysTest, AreFoundByTheirCaptions) {
    ::service<Locale>()->set_locale("pl");
    HotkeyBindingUI& keys = open_keys();
    // Types into the search field and joins the captions of the rows still shown, each closed by a
    // bar so that they can be counted.
    const auto found = [&](const std::string& text) {
        keys.descendant<LineEdit>()->changed.emit(text);
        std::string captions;
        for (const Row* row : keys.descendants<Row>())
            if (is_shown(row)) captions += *row->children<Label>()[0]->text + "|";
        return captions;
    };
    // Spaces around the text are dropped, and capitals match small letters even for Ę.
    EXPECT_EQ(found(" UMIEJĘTNO "), "Umiejętności|");
    EXPECT_EQ(found("xyz"), "");
    // Blanks alone are no search, so all eight rows are back.
    EXPECT_EQ(std::ranges::count(found("  "), '|'), 8);
}

}  // namespace
