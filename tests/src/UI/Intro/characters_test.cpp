// Choosing, deleting and making characters. Without the game's content, every text is its key.
#include <cmath>

#include "engine/files/resources.h"
#include "src/Network/network_manager.h"
#include "src/UI/Intro/character_create_ui.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/popup_intro.h"
#include "tests/kit/figure_file.h"
#include "tests/kit/intro_kit.h"
#include "tests/kit/picture_test.h"

namespace {

class CharactersTest : public PictureTest {
protected:
    // Buttons and labels by what stands on them.
    template <class T> T* find(Node& below, std::string_view text) {
        // Hidden controls are passed over and nullptr means that none is shown, so the tests also
        // use this to prove that something is absent.
        for (T* control : below.descendants<T>())
            if (is_shown(control) && *control->text == text) return control;
        return nullptr;
    }
    void press_at(Control& control, bool twice = false) {
        // The frame lays the controls out first; without it the middle could be that of an old
        // layout. The press then goes through the real input, unlike Button::press(), so a control
        // lying on top would catch it.
        frame();
        const Vec2 middle = control.on_screen(control.size() / 2.0f);
        the_tree.input.pointer({.position = middle, .double_click = twice});
        release(middle);
    }

    // Each button can be seen as a whole, and pressed.
    void expect_buttons_free(Node& below) {
        const std::vector<Button*> all = below.descendants<Button>();
        for (const Button* button : all) {
            if (!is_shown(button)) continue;
            const Vec2 from = button->on_screen(), to = button->on_screen(button->size());
            EXPECT_TRUE(from.x >= 0 && to.x <= screen.size.x && to.y <= screen.size.y) << *button->text;
            for (const Button* other : all) {
                const Vec2 middle = other->on_screen(other->size() / 2.0f);
                // Two buttons count as overlapping when the middle of one lies strictly inside the
                // other. Since each is compared with all others, it doesn't matter which of the
                // two is on top.
                const bool covers = middle.x > from.x && middle.x < to.x && middle.y > from.y && middle.y < to.y;
                EXPECT_FALSE(covers && other != button && is_shown(other)) << *button->text << ", " << *other->text;
            }
        }
    }

    // Being a member of the base, it exists before the screens of the derived fixtures, which are
    // built with it.
    NetworkManager& session = root.add<NetworkManager>();
    std::vector<std::string> told;
};

class SelectTest : public CharactersTest {
protected:
    SelectTest() {
        // Each signal leaves one line in told, such as "start 1", so a test can compare both what
        // was asked for and in which order.
        select.character_selected.connect(&select, [this](int slot) { told.push_back(fill_text("start %d", slot)); });
        select.create_character_requested.connect(&select, [this](int slot) {
            told.push_back(fill_text("create %d", slot));
        });
        select.delete_character_requested.connect(&select, [this](int slot, const std::string& code) {
            told.push_back(fill_text("delete %d %s", slot, code));
        });
        select.back_requested.connect(&select, [this] { told.push_back("back"); });
    }
    CharacterSelectUI& select = layer.add<CharacterSelectUI>(session, "ada");
};

TEST_F(SelectTest, AnEmptyAccountCanOnlyCreateAndLeave) {
    session.last_empire = 3;
    select.set_characters({});
    frame();
    EXPECT_FALSE(find<Label>(select, "EMPIRE_C")) << "its kingdom shows with the first character";
    EXPECT_FALSE(find<Button>(select, "AMBRA_START"));
    EXPECT_FALSE(find<Button>(select, "SELECT_DELETE"));
    find<Button>(select, "SELECT_CREATE")->press();
    find<Button>(select, "SELECT_EXIT")->press();
    EXPECT_EQ(told, std::vector<std::string>({"create 0", "back"}));
}

TEST_F(SelectTest, ANarrowScreenHasRoomForAllButtons) {
    screen.size = {838, 628};
    select.set_characters({character("Ada", 0, 5), character("Bo", 1, 7)});
    frame();
    // The buttons are found by their keys, so each must be looked up before its text is replaced.
    // The next frame then lays them out anew.
    for (const char* key : {"SELECT_CREATE", "SELECT_DELETE"}) find<Button>(select, key)->text = "Delete";  // shorter
    frame();
    expect_buttons_free(select);
    CharacterCreateUI& create = layer.add<CharacterCreateUI>(session);
    create.setup(2);
    frame();
    expect_buttons_free(create);
    EXPECT_EQ(screen.focus, create.descendant<LineEdit>());  // the name can be typed at once
}

TEST_F(SelectTest, TheFirstCharacterIsChosenAndADoubleClickStarts) {
    // The position in the list is the slot, and nullptr an empty one: Ada is in slot 1, Bo in slot
    // 3, and the lowest free slot is 0.
    select.set_characters({nullptr, character("Ada", 0, 5), nullptr, character("Bo", 1, 7)});
    frame();
    EXPECT_EQ(select.selected_slot, 1);
    find<Button>(select, "SELECT_CREATE")->press();  // the lowest free slot, whatever is chosen
    // The label only carries the name; the control around it is what takes the press.
    press_at(*find<Label>(select, "Bo")->around());
    EXPECT_EQ(select.selected_slot, 3);
    press_at(*find<Label>(select, "Ada")->around(), true);
    EXPECT_EQ(told, std::vector<std::string>({"create 0", "start 1"}));

    // After a start has been told, keys and the way back are dead until riattiva(), so the game
    // can't be entered twice.
    the_tree.input.key({.key = Key::up});
    the_tree.input.key({.key = Key::down});
    the_tree.input.key({.key = Key::enter});
    EXPECT_EQ(told.size(), 2);           // it has begun already
    EXPECT_FALSE(select.esc_premuto());  // on its way into the game
    select.riattiva();
    // Down goes from Ada in slot 1 straight to Bo in slot 3, past the empty slot between them.
    the_tree.input.key({.key = Key::down});
    the_tree.input.key({.key = Key::enter});
    EXPECT_EQ(told.back(), "start 3");
    select.riattiva();
    EXPECT_TRUE(select.esc_premuto());
    EXPECT_EQ(told.back(), "back");

    // With all five slots taken there is nothing left to create, and the button goes away.
    const auto five = character("Ada", 0, 5);
    select.set_characters({five, five, five, five, five});
    EXPECT_FALSE(find<Button>(select, "SELECT_CREATE"));
}

TEST_F(SelectTest, DeletingTakesTheCode) {
    select.set_characters({character("Ada", 0, 5)});
    frame();
    find<Button>(select, "SELECT_DELETE")->press();
    find<Button>(select, "UI_OK")->press();  // without a code nothing happens
    EXPECT_TRUE(select.esc_premuto());       // closes only the question
    EXPECT_TRUE(told.empty());

    find<Button>(select, "SELECT_DELETE")->press();
    // Nothing is clicked before typing: the question takes the keyboard when it opens. The code is
    // cut after seven characters.
    the_tree.input.text("123456789");  // seven are enough
    find<Button>(select, "UI_OK")->press();
    EXPECT_EQ(told, std::vector<std::string>({"delete 0 1234567"}));
    EXPECT_TRUE(find<Label>(select, "SELECT_DELEING"));
    // A message from outside also takes away the note that the deletion is under way.
    select.mostra_messaggio("gone");
    EXPECT_FALSE(find<Label>(select, "SELECT_DELEING"));

    // The server has deleted it while the player still wrote.
    find<Button>(select, "SELECT_DELETE")->press();
    the_tree.input.text("1");
    select.character_slots[0] = nullptr;
    // Looks only in the last child, the question just opened, so that the same button in another
    // box can't be pressed by mistake. With the slot empty by now, no second deletion is told and
    // the slot shows as empty.
    find<Button>(*select.children().back(), "UI_OK")->press();
    EXPECT_TRUE(find<Label>(select, "SELECT_EMPTY_SLOT"));
    EXPECT_EQ(told.size(), 1);
}

class CreateTest : public CharactersTest {
protected:
    CreateTest() {
        create.create_confirmed.connect(&create, [this](int slot, const std::string& name, int job, int shape) {
            told.push_back(fill_text("%d %s %d %d", slot, name, job, shape));
        });
        create.create_cancelled.connect(&create, [this] { told.push_back("cancelled"); });
        create.setup(2);
        frame();
    }
    LineEdit& name() { return *create.descendant<LineEdit>(); }
    // Does what Enter in the name field does. The text is copied, so the argument stays whole even
    // if a listener changes the field.
    void confirm() { name().submitted.emit(std::string(name().text)); }
    // These buttons are found by their tooltip. An unknown tooltip presses nothing, which shows
    // only in what the test expects later.
    void press_tooltip(std::string_view tooltip) {
        for (Button* button : create.descendants<Button>())
            if (button->tooltip == tooltip) button->press();
    }

    CharacterCreateUI& create = layer.add<CharacterCreateUI>(session);
};

TEST_F(CreateTest, TellsTheRaceOfClassAndSex) {
    // The races of man and woman, in that order, so that the bool woman can serve as the index: a
    // female warrior is 4.
    const std::pair<const char*, std::array<int, 2>> classes[] = {
        {"JOB_WARRIOR", {0, 4}},
        {"JOB_ASSASSIN", {5, 1}},
        {"JOB_SURA", {2, 6}},
        {"JOB_SHAMAN", {7, 3}},
    };
    for (const auto& [text, races] : classes) {
        for (const bool woman : {false, true}) {
            // The last round's confirmation has closed the form, and setup() opens it again with
            // its first choices.
            create.setup(2);
            press_tooltip("CHARACTER_CREATE_FEMALE");  // another class begins with a man again
            press_at(*find<Label>(create, text)->around());
            if (woman) press_tooltip("CHARACTER_CREATE_FEMALE");
            press_tooltip("CHARACTER_CREATE_APPEARANCE2");
            // The blanks around the name must be gone in what is told: a female warrior gives "2
            // Ada 4 1", where the last 1 is the second appearance, counted from 0.
            name().text = " Ada ";
            confirm();
            // The wish is told only some time after the confirmation, so time has to pass before
            // told is read.
            pass(1.5);
            EXPECT_EQ(told.back(), fill_text("2 Ada %d 1", races[woman])) << text;
        }
    }
}

TEST_F(CreateTest, WhateverIsChosenTheNameKeepsTheKeyboard) {
    // A press elsewhere would normally take the focus from the field; the text typed next proves
    // that it has come back.
    press_at(*find<Label>(create, "JOB_SURA")->around());
    frame();
    the_tree.input.text("Ada");
    EXPECT_EQ(*name().text, "Ada");
}

TEST_F(CreateTest, RefusedNamesComeBack) {
    confirm();
    EXPECT_TRUE(find<Label>(create, "CREATE_INPUT_NAME"));
    the_tree.input.key({.key = Key::enter});
    EXPECT_FALSE(find<Label>(create, "CREATE_INPUT_NAME"));
    EXPECT_EQ(screen.focus, &name());

    name().text = "Ada";
    confirm();
    // The second confirmation comes while the first is waiting and must not lead to a second wish.
    confirm();
    EXPECT_TRUE(create.esc_premuto());  // has no effect now
    pass(1.5);
    EXPECT_EQ(told, std::vector<std::string>({"2 Ada 0 0"}));
    // The name stays locked after the wish is told, until an answer comes. A refusal opens the
    // field again with the text still in it.
    EXPECT_TRUE(name().read_only);

    create.on_create_failed(1);
    EXPECT_TRUE(find<Label>(create, "CREATE_EXIST_SAME_NAME"));
    find<Button>(create, "UI_OK")->press();
    EXPECT_FALSE(name().read_only);
    EXPECT_EQ(*name().text, "Ada");
}

TEST_F(CreateTest, ACancelledWishIsNeverTold) {
    name().text = "Ada";
    confirm();
    // One second is too short for the wish to be told, so the cancellation still catches it.
    pass(1);
    create._on_cancel();
    create.setup(1);
    name().text = "Bo";
    confirm();
    // Long enough for both wishes, had the first one survived; only the one made after setup(1)
    // arrives.
    pass(3);
    EXPECT_EQ(told, std::vector<std::string>({"cancelled", "1 Bo 0 0"}));
}

class PreviewTest : public CharactersTest {
protected:
    PreviewTest() {
        // This is the only model there is, so the previews here are all of race 0. It must be in
        // place and mounted before set_character() asks for it.
        user_data.write("content/Assets/Models/Characters/warrior_m_body.glb", as_text(figure_file()));
        resources.mount(user_data.absolute("content"));
        preview.set_character(0);
        frame();
    }
    // The resources outlive the fixture, and a folder left mounted would reach into the next test.
    ~PreviewTest() override { resources.unmount(user_data.absolute("content")); }
    Node3D& pivot() { return *preview.descendant<Node3D>("Pivot"); }
    // The angle in radians from a quaternion that turns about the y axis alone: y is the sine and
    // w the cosine of half the angle, hence the factor 2.
    float facing() { return 2 * std::atan2(pivot().rotation.y, pivot().rotation.w); }

    CharacterPreviewUI& preview = layer.add<CharacterPreviewUI>();
};

TEST_F(PreviewTest, IsBuiltAgainOnlyForOtherLooks) {
    // The Ref doesn't keep the node alive but turns false when it is freed, which tells a figure
    // that was kept from one built again.
    const Ref<Node> first = pivot().children().front();
    preview.rotate_preview(1);
    preview.set_character(0);
    EXPECT_TRUE(first);
    EXPECT_NEAR(facing(), 1, 1e-4);
    preview.set_character(0, 0, 3);  // other hair
    EXPECT_FALSE(first);
    EXPECT_NEAR(facing(), 0, 1e-4);
}

TEST_F(PreviewTest, IsDraggedAndTurnsBack) {
    press({640, 300});
    move({740, 300});
    release({740, 300});
    // 100 units to the right turn the figure by 1.2, which is 0.012 radians for each unit.
    EXPECT_NEAR(facing(), 1.2f, 1e-3);
    // Four seconds after the release it still stands as it was left; after nine it faces front
    // again.
    pass(4);
    EXPECT_NEAR(facing(), 1.2f, 1e-3);
    pass(5);
    EXPECT_NEAR(facing(), 0, 0.01f);
}

}  // namespace
