// Who hears the player first.
#include "tests/kit/game_test.h"

namespace {

// Notes what reaches it, and takes what it is told to take.
class Ear : public Node, public RawInput, public WorldInput {
public:
    // All ears of a test write into the same string, so it shows the order between them as well.
    Ear(std::string ear_name, std::string& heard_by) : Node(std::move(ear_name)), heard(heard_by) {}

    bool raw_key(const KeyEvent&) override { return note("raw ", takes_raw); }
    bool raw_touch(const TouchEvent& event) override {
        return note("finger" + std::to_string(event.finger) + " ", takes_touch);
    }
    bool raw_pointer(const PointerEvent& event) override { return note(event.by_touch ? "touched " : "mouse ", false); }
    // The world's events are never taken, so each ear below gets them too.
    bool world_key(const KeyEvent&) override { return note("world ", false); }
    bool world_pointer(const PointerEvent&) override { return note("world ", false); }

    bool takes_raw = false, takes_touch = false;

private:
    // Writes name, colon, event and a space, as in "above:raw ". It notes before it answers, so an
    // ear that takes an event is still seen to have heard it.
    bool note(const std::string& what, bool taken) {
        heard += name + ":" + what;
        return taken;
    }
    std::string& heard;
};

class InputTest : public GameTest {
protected:
    Input& input = the_tree.input;
    std::string heard;
};

TEST_F(InputTest, TopmostHearsFirstAndMayTakeIt) {
    Ear& below = root.add<Ear>("below", heard);
    Ear& above = root.add<Ear>("above", heard);
    EXPECT_FALSE(input.key({.key = Key::a}));
    // The ear added last is topmost. The raw round goes through both before the world's round
    // begins.
    EXPECT_EQ(heard, "above:raw below:raw above:world below:world ");

    heard.clear();
    above.takes_raw = true;
    EXPECT_TRUE(input.key({.key = Key::a}));
    // Taking the raw key ends everything: neither the ear below nor the world's round gets it.
    EXPECT_EQ(heard, "above:raw ");

    heard.clear();
    // Now below is topmost. The other still takes raw keys, so both hear this one, but no world
    // round follows.
    below.move_to_end();
    input.key({.key = Key::a});
    EXPECT_EQ(heard, "below:raw above:raw ");
}

TEST_F(InputTest, WorldHearsOnlyWhatNoControlWants) {
    Layer& layer = root.add<Layer>(0);
    layer.add(button{.place = top_left({100, 100}), .min_size = {50, 20}});
    root.add<Ear>("ear", heard);
    // Lets the button get its place before it is pressed.
    frame();
    press({110, 110});
    // The point lies on the button, which reaches from 100 to at least 150 across and 120 down.
    // Raw input comes before controls, so the ear hears the mouse all the same.
    EXPECT_EQ(heard, "ear:mouse ");
    release({110, 110});
    heard.clear();
    press({300, 300});
    EXPECT_EQ(heard, "ear:mouse ear:world ");
}

TEST_F(InputTest, FirstFingerIsAPointerUnlessSomebodyTakesIt) {
    Ear& ear = root.add<Ear>("", heard);
    input.touch({.finger = 0, .position = {10, 10}});
    input.touch({.finger = 1, .position = {20, 10}});
    // Finger 0 is told three times: as a finger, as a pointer, and to the world. Finger 1 stays a
    // mere finger.
    EXPECT_EQ(heard, ":finger0 :touched :world :finger1 ");

    heard.clear();
    ear.takes_touch = true;
    EXPECT_TRUE(input.touch({.kind = TouchEvent::release, .finger = 0}));
    // Once the finger is taken, no pointer event is made of it.
    EXPECT_EQ(heard, ":finger0 ");
}

TEST_F(InputTest, MouseCanPlayTheFirstFinger) {
    root.add<Ear>("", heard);
    input.touch_from_pointer = true;
    move({5, 5});  // no button is down, so there is no finger
    EXPECT_EQ(heard, ":mouse :world ");
    heard.clear();
    press({5, 5});
    move({6, 5});
    release({6, 5});
    // Press, move and release each arrive as finger 0 and then as its pointer; no event says mouse
    // any more.
    EXPECT_EQ(heard, ":finger0 :touched :world :finger0 :touched :world :finger0 :touched :world ");
}

// A call comes in while two fingers lie on the screen.
TEST_F(InputTest, FingersAreLiftedWithoutAClickWhenTheWindowLosesThePlayer) {
    Layer& layer = root.add<Layer>(0);
    int clicks = 0;
    layer.add(button{.place = top_left({100, 100}), .min_size = {50, 20}, .pressed = {&root, [&] { ++clicks; }}});
    frame();
    input.touch({.finger = 0, .position = {110, 110}});
    input.touch({.finger = 1, .position = {20, 10}});
    // Added after the fingers came down, so that only their lifting is noted.
    root.add<Ear>("", heard);
    input.release_all();
    // Both fingers are lifted, but only the first had a pointer to let go.
    EXPECT_EQ(heard, ":finger0 :touched :finger1 ");
    // Finger 0 lay on the button, where an ordinary release would have clicked.
    EXPECT_EQ(clicks, 0);
}

TEST_F(InputTest, ActionsFollowTheirKeys) {
    input.actions["attack"] = {Key::space};
    input.key({.key = Key::space});
    EXPECT_TRUE(input.held("attack"));
    EXPECT_TRUE(KeyEvent{.key = Key::space}.is("attack"));
    input.actions["attack"] = {Key::f};
    // Space is still down, but the action is looked up by its present keys, and F isn't pressed.
    EXPECT_FALSE(input.held("attack"));
    // An action can be held without any key, as by a button on the screen.
    input.hold("attack", true);
    EXPECT_TRUE(input.held("attack"));

    input.release_all();
    // No release of space was ever sent, so only release_all can have lifted it.
    EXPECT_FALSE(input.held(Key::space));
}

// On a Russian keyboard, W writes a letter that no action knows.
TEST_F(InputTest, KeysOfOtherScriptsActWhereTheyLie) {
    constexpr Key TSE = Key(0x426), U_UMLAUT = Key(0xDC);
    input.actions["move_up"] = {Key::w};
    // The letter itself matches no action, so the place of the key decides; the release below must
    // find the same way back.
    input.key({.key = TSE, .physical = Key::w});
    EXPECT_TRUE(input.held("move_up"));
    input.key({.key = TSE, .physical = Key::w, .pressed = false});
    EXPECT_FALSE(input.held("move_up"));
    input.key({.key = U_UMLAUT, .physical = Key::left_bracket});
    // A letter is also held under its own name, wherever its key lies.
    EXPECT_TRUE(input.held(U_UMLAUT));
}

TEST(Keys, HaveNamesThatLeadBack) {
    // Each name goes to a key and back, so one that is changed in only one direction fails here.
    for (const char* name : {"A", "7", "Escape", "F12", "Keypad 3", "Keypad Enter", "Pad Left Stick", "É"})
        EXPECT_EQ(name_of(key_named(name)), name);
    EXPECT_EQ(key_named("no such key"), Key::none);
}

}  // namespace
