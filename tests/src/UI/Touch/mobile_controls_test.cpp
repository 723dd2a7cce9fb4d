/*
 * Plays fingers on a touch screen and reads what they set off: the stick's direction, the names of
 * the buttons that fired, the turn and distance of the camera, and clicks on the world. A finger
 * is known by its number and keeps the task it began with, until it is lifted or something makes
 * the controls forget it. Most tests run on a small world built by hand, with the clock stopped.
 * Those of ThumbsTest enter the game with the practice service and therefore wait for its answers.
 * Reading the fired buttons or the click also clears them, so a test often reads once just to
 * start afresh.
 */
#include "src/UI/Touch/mobile_controls.h"

#include <glm/geometric.hpp>
#include <random>

#include "engine/scene/ray_cast.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/quickslots.h"
#include "src/LiveTest/hands.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Display/system_menu.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Settings/settings_ui.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/UI/Touch/mobile_layout.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"
#include "tests/kit/told_client_test.h"

namespace {

constexpr Vec2 WORLD = {700, 350};  // where nothing lies above it

class MobileControlsTest : public ToldClientTest {
protected:
    MobileControlsTest() {
        // The arguments must be there before the HUD and the controls are made below.
        platform.arguments = {"--touch-ui"};
        screen.size = {1280, 720};
        // Taps are judged to the thousandth of a second, so time may pass just when a test lets
        // it.
        stop_clock();

        auto made = std::make_unique<WorldManager>(gc.map_manager, gc.game_manager.player_id);
        made->add(node3d{.name = "Entities"});
        made->add<Player>();
        made->add<Camera3DController>();
        // The ground is a box two high whose middle lies at -1, so its surface is at height 0 and
        // a tap on the world has something to hit.
        made->add(static_body{.position = {0, -1, 0}, .shape = SolidBox{{400, 2, 400}}});
        // The world passes into the client's ownership, and from here on it is reached through gc.
        gc.world_manager = gc.add(std::move(made));
        gc.world_manager->touch_mode = true;

        gc.game_hud = gc.ui_container.add<GameHUD>(gc);
        gc.mobile_controls = gc.add<MobileControls>(gc);
        gc.mobile_controls->action_pressed.connect(&root, [this](const std::string& id) { _fired += id + " "; });
        frame();
    }
    MobileControls& controls() { return *gc.mobile_controls; }
    Vec2 at(std::string_view button) { return controls().button(button)->center; }
    std::string fired() { return std::exchange(_fired, ""); }  // since the last call
    Vec2 stick() { return gc.world_manager->analog_move; }
    Camera3DController& camera() { return *gc.world_manager->child<Camera3DController>(); }
    // Asking takes the click away, so one tap can't be counted by two checks.
    bool clicked() { return std::exchange(gc.world_manager->click_moving, false); }
    void resize(Vec2 size, Rect free_of_notches) {
        // The screen, the window and the safe area change before the next frame, so that no layout
        // is made from a mixture of old and new sizes.
        screen.size = platform.window_size = size;
        platform.safe_area = free_of_notches;
        frame();
        frame();
    }

private:
    std::string _fired;
};

// ---- Places ----

TEST_F(MobileControlsTest, NothingLiesOverAnythingElse) {
    constexpr float NOTCH = 60;
    for (const Vec2& size : {Vec2(1280, 720), Vec2(1600, 720), Vec2(1280, 960), Vec2(1280, 1024)}) {
        // Each size is tried without a notch, with 60 lost on the left, and with 60 lost on the
        // right together with 20 at the bottom.
        for (const Rect& free : {
                 Rect{{}, size},
                 Rect{{NOTCH, 0}, size - Vec2(NOTCH, 0)},
                 Rect{{}, size - Vec2(NOTCH, 20)},
             }) {
            resize(size, free);
            const Control& chat = gc.mobile_hud->pannello_chat();
            const Rect stick = *controls().group("joystick");
            std::vector<std::pair<std::string, Rect>> taken = {
                {"chat", {chat.on_screen(), chat.size()}},
                {"map", MobileHUD::rect_minimappa()},
                {"stick", stick},
            };
            // The collisions are gathered as text and compared once for a layout, so a failure
            // names each pair at once instead of stopping at the first.
            std::string wrong;
            for (size_t i = 0; i < taken.size(); ++i)
                for (size_t j = 0; j < i; ++j)
                    if (taken[i].second.meets(taken[j].second)) wrong += taken[i].first + "/" + taken[j].first + " ";
            for (const TouchButton* button : controls()._buttons) {
                // The square around a button is drawn in by 2 on each side: with a radius of 40 it
                // is 76 wide. A touch of the edges is thus no collision.
                const Rect place = {button->center - button->radius + 2.0f, Vec2(2 * button->radius - 4)};
                for (const auto& [name, rect] : taken)
                    if (place.meets(rect)) wrong += button->name + "/" + name + " ";
                // Two buttons are compared as circles, since their squares may overlap at the
                // corners while the buttons themselves don't. A bad pair is named twice, once from
                // each side.
                for (const TouchButton* other : controls()._buttons)
                    if (other != button &&
                        glm::distance(other->center, button->center) < other->radius + button->radius)
                        wrong += button->name + "/" + other->name + " ";
                if (!free.contains(place.position) || !free.contains(place.end())) wrong += button->name + "/edge ";
            }
            EXPECT_EQ(wrong, "") << size.x << "x" << size.y << " from " << free.position.x << " to " << free.end().x;
        }
    }
}

// ---- Fingers ----

TEST_F(MobileControlsTest, EachFingerGoesOnWithWhatItBegan) {
    // The finger lands beside the middle on purpose. The stick takes that point as its centre, so
    // going straight up gives exactly (0, -1), with no part of the offset in it.
    const Vec2 from = controls()._joy_rest + Vec2(30, 20);
    put_finger(from, 0);
    EXPECT_EQ(stick(), Vec2());
    drag_finger(from + Vec2(5, 5), 0);  // it trembles
    EXPECT_EQ(stick(), Vec2());
    // 400 is far more than the stick's radius, and the result is still no longer than 1.
    drag_finger(from - Vec2(0, 400), 0);
    EXPECT_EQ(stick(), Vec2(0, -1));

    put_finger(at("attack"), 1);
    EXPECT_TRUE(controls().button("attack")->pressed);
    // The finger slides onto another button, which must not fire: it still belongs to the attack.
    drag_finger(at("pickup"), 1);
    // One second passes. The attack fires at the touch, then after 0.35 and 0.7 seconds. The next
    // would come at 1.05.
    for (int i = 0; i < 10; ++i) frame(0.1);
    EXPECT_EQ(fired(), "attack attack attack ");  // every 0.35 seconds

    const float turned = camera().rotazione_y;
    // A third finger turns the camera while the first two go on, and the stick keeps its
    // direction.
    put_finger(WORLD, 2);
    drag_finger(WORLD + Vec2(100, 0), 2);
    frame();
    EXPECT_NE(camera().rotazione_y, turned);
    EXPECT_EQ(stick(), Vec2(0, -1));

    lift_finger(WORLD, 2);
    lift_finger(at("pickup"), 1);
    fired();
    EXPECT_FALSE(controls().button("attack")->pressed);
    // The stick's finger is lifted far from where it began, above the world, and that must not be
    // taken as a click there.
    lift_finger(WORLD, 0);
    EXPECT_EQ(stick(), Vec2());
    EXPECT_EQ(controls()._joy_center, controls()._joy_rest);
    // After a second without fingers nothing may have fired, so the repeating has really ended.
    frame(1);
    EXPECT_EQ(fired(), "");
    EXPECT_FALSE(clicked());
}

TEST_F(MobileControlsTest, ATapOnTheWorldIsAClick) {
    // Both limits still belong to the tap: 24 pixels and 0.4 seconds are a click, 25 pixels or
    // 0.401 seconds are not.
    const struct {
        float moved;
        double seconds;
        bool expected;
    } cases[] = {{24, 0.4, true}, {25, 0.4, false}, {0, 0.401, false}};
    for (const auto& [moved, seconds, expected] : cases) {
        put_finger(WORLD);
        work_for(seconds);
        // The way is told by the lift alone, with no drag before it, so the point where the finger
        // leaves has to be measured too.
        lift_finger(WORLD + Vec2(moved, 0));
        EXPECT_EQ(clicked(), expected) << moved << " " << seconds;
    }
    tap(NOWHERE);
    EXPECT_FALSE(clicked());
}

TEST_F(MobileControlsTest, TwoFingersBringTheCameraCloser) {
    const float far = camera().distanza_zoom;
    put_finger(WORLD, 0);
    put_finger(WORLD + Vec2(100, 0), 1);
    // The fingers are 100 apart and then 200. Twice the gap brings the camera to half the
    // distance.
    drag_finger(WORLD + Vec2(200, 0), 1);
    EXPECT_NEAR(camera().distanza_zoom, far / 2, 0.01);
    // Now the gap is 0, by which nothing can be divided. The distance must still stay at or above
    // its minimum.
    drag_finger(WORLD, 1);  // on the other one
    lift_finger(WORLD, 0);
    lift_finger(WORLD, 1);
    EXPECT_FALSE(clicked());
    EXPECT_GE(camera().distanza_zoom, camera().distanza_min);
}

TEST_F(MobileControlsTest, WhatLiesAboveTheButtonsHasItsOwnFingers) {
    int answered = 0;
    // The stick is held before the question appears, to show that a question doesn't end the walk.
    put_finger(controls()._joy_rest, 0);
    drag_finger(controls()._joy_rest - Vec2(0, 80), 0);
    Question& question = ask(gc, "Sicuro?", [&] { ++answered; });
    frame();
    frame();
    // The attack button lies below the question now. A touch there neither fires nor reaches the
    // world.
    put_finger(at("attack"), 1);
    lift_finger(at("attack"), 1);
    EXPECT_EQ(fired(), "");
    EXPECT_FALSE(clicked());

    const Button& yes = *question.descendant<Button>();  // with the other thumb, while he walks
    const Vec2 there = middle_of(yes);
    put_finger(there, 1);
    lift_finger(there, 1);
    EXPECT_EQ(answered, 1);
    // 80 is less than the radius, so the stick gives that share of its full way, unchanged by the
    // other finger's press.
    EXPECT_EQ(stick(), Vec2(0, -80 / controls()._joy_radius));
}

TEST_F(MobileControlsTest, OneFingerPressesAButtonWhileAnotherTurnsTheCamera) {
    int pressed = 0;
    // add() gives back a button that can't be changed, so it is looked up again to connect its
    // signal.
    const Button& letter = layer.add(button{.place = top_left({60, 200}), .min_size = {80, 40}});
    layer.child<Button>()->pressed.connect(&root, [&] { ++pressed; });
    frame();
    const Vec2 there = middle_of(letter);
    const float turned = camera().rotazione_y;
    // The camera's finger comes first and stays down. The press with the second one must count
    // although the first is neither lifted nor still.
    put_finger(WORLD, 0);
    put_finger(there, 1);
    drag_finger(WORLD + Vec2(100, 0), 0);
    frame();
    EXPECT_NE(camera().rotazione_y, turned);
    lift_finger(there, 1);
    EXPECT_EQ(pressed, 1);
    lift_finger(WORLD + Vec2(100, 0), 0);
}

TEST_F(MobileControlsTest, BesideAnOpenWindowOnlyButtonsForWindowsStay) {
    // Both fingers are still down when the window opens. The stick and the repeated attack must
    // end by themselves, without a lift.
    put_finger(controls()._joy_rest, 0);
    drag_finger(WORLD, 0);
    put_finger(at("attack"), 1);
    fired();
    gc.mobile_toggle_window("menu");
    frame();
    frame();
    EXPECT_EQ(stick(), Vec2());
    frame(1);
    EXPECT_EQ(fired(), "");
    lift_finger(WORLD, 0);
    lift_finger(WORLD, 1);

    tap(at("attack"));
    EXPECT_EQ(fired(), "");
    // Whatever click the touches above have left is cleared away.
    clicked();
    // The menu's button remains, as it is the way to close the window again.
    tap(at("menu"));
    EXPECT_EQ(fired(), "menu ");
    EXPECT_FALSE(is_shown(gc.system_menu));
}

TEST_F(MobileControlsTest, ButtonsGiveWayToWhateverWindowLiesBelowThem) {
    struct LargeWindow : DraggableWindow {
        // The window covers the screen from (60, 230) to (1060, 700): the stick and the two
        // buttons tried first lie below it, the attack button doesn't.
        LargeWindow() : DraggableWindow({.place = top_left({60, 230}), .min_size = {1000, 470}}) {}
    };
    auto& window = gc.ui_container.add<LargeWindow>();
    frame();
    frame();
    tap(at("skill_0"));
    tap(at("guild"));
    EXPECT_EQ(fired(), "");
    put_finger(controls()._joy_rest);
    drag_finger(WORLD);
    lift_finger(WORLD);
    // The stick hasn't followed the finger, so the touch went to the window.
    EXPECT_EQ(controls()._joy_center, controls()._joy_rest);
    tap(at("attack"));
    EXPECT_EQ(fired(), "attack ");
    // Once the window is gone the same button works again. The frame between is needed for the
    // controls to notice.
    window.free();
    frame();
    tap(at("skill_0"));
    EXPECT_EQ(fired(), "skill_0 ");
}

// Somebody tells a story, or the character comes to another map.
TEST_F(MobileControlsTest, NothingGoesOnAfterTheFingersHaveBeenForgotten) {
    // There are two ways to forget the fingers: hiding the controls for a frame, and resetting the
    // state of the attacks. Both must leave the same stillness.
    const auto hide = [this] { controls().visible = false, frame(), controls().visible = true, frame(); };
    const auto travel = [this] { gc.attacks.azzera_stato_pg(); };
    int clicks = 0;
    const Button& next = layer.add(button{.place = top_left({600, 200}), .min_size = {80, 40}});
    layer.child<Button>()->pressed.connect(&root, [&] { ++clicks; });
    frame();
    const auto tap_with_another_finger = [&next] {
        const Vec2 there = middle_of(next);
        put_finger(there, 2);
        lift_finger(there, 2);
    };
    for (const std::function<void()>& forget : {std::function<void()>(hide), std::function<void()>(travel)}) {
        put_finger(controls()._joy_rest, 0);
        drag_finger(WORLD, 0);
        put_finger(at("attack"), 1);
        forget();
        // The attack fired at the touch, before the forgetting, and that one is thrown away.
        fired();
        tap_with_another_finger();
        // The old finger is still on the glass and moves. It must not take up the stick again, nor
        // make a click when it is lifted.
        drag_finger(WORLD + Vec2(9, 0), 0);
        frame(1);
        EXPECT_EQ(stick(), Vec2());
        EXPECT_EQ(fired(), "");
        lift_finger(WORLD, 0);
        lift_finger(WORLD, 1);
        EXPECT_FALSE(clicked());
    }
    // One click for each way of forgetting: a new finger is heard at once.
    EXPECT_EQ(clicks, 2);  // though the first finger hadn't been lifted
}

TEST_F(MobileControlsTest, WhateverFiveFingersDoNothingStaysPressed) {
    // The seed is fixed, so a failure comes back in the next run with the same steps.
    std::mt19937 chance(7);
    // The upper end is included: up_to(4) gives one of five fingers.
    const auto up_to = [&](int most) { return int(chance() % unsigned(most + 1)); };
    std::vector<Vec2> places = {controls()._joy_rest, WORLD, at("attack"), at("skill_0"), at("menu"), at("inventory")};
    bool down[5] = {};
    for (int i = 0; i < 4000; ++i) {
        const int finger = up_to(4), what = up_to(9);
        const Vec2 anywhere = {float(up_to(1279)), float(up_to(719))};
        // About half of the touches go to places where something happens. Points picked freely
        // would seldom hit a button.
        const Vec2 point = up_to(1) ? anywhere : places[size_t(up_to(int(places.size()) - 1))];
        // A 9 puts down a finger that is already down, as if its lift had been lost. For the
        // others 0 to 5 drag and 6 to 8 lift.
        if (!down[finger] || what == 9) put_finger(point, finger), down[finger] = true;
        else if (what < 6) drag_finger(point, finger);
        else lift_finger(point, finger), down[finger] = false;
        // About one step in ten draws a frame, so several touches often fall between two frames.
        if (up_to(9) == 0) frame(0.05);
        if (up_to(499) == 0) the_tree.input.release_all(), std::ranges::fill(down, false);  // a call comes in
    }
    the_tree.input.release_all();
    // Windows opened by the random taps would hold back the stick and the buttons, and stillness
    // would then prove nothing.
    for (DraggableWindow* window : gc.ui_container.children<DraggableWindow>()) window->hide_window();
    frame();
    frame();
    fired();
    frame(1);
    EXPECT_EQ(stick(), Vec2());
    EXPECT_EQ(fired(), "");
    for (const TouchButton* button : controls()._buttons) EXPECT_FALSE(button->pressed) << button->name;
    EXPECT_FALSE(screen.held);

    // Being still isn't enough: the stick must also work again afterwards.
    put_finger(controls()._joy_rest);
    drag_finger(controls()._joy_rest + Vec2(200, 0));
    EXPECT_EQ(stick(), Vec2(1, 0));
}

TEST_F(MobileControlsTest, AFingerWhoseLiftNobodyHeardWalksNoFurther) {
    put_finger(controls()._joy_rest);
    drag_finger(WORLD);
    // The same finger comes down once more without having been lifted. Its old task ends there, or
    // the character would walk on for good.
    put_finger(WORLD);
    EXPECT_EQ(stick(), Vec2());
}

// ---- Quickslots ----

TEST_F(MobileControlsTest, SkillsAreDroppedOnTheirButtons) {
    std::string told;
    controls().button("skill_1")->assigned.connect(&root, [&](int slot, const std::string& type, int id) {
        told += fill_text("%d %s %d", slot, type, id);
    });
    put_finger(WORLD);
    // The drag begins under a finger that is already down, and the same finger then carries it to
    // the button.
    start_drag(QuickslotDragData{"emotion", 13}, picture_box{});
    frame();
    drag_finger(at("skill_1"));
    lift_finger(at("skill_1"));
    EXPECT_EQ(told, "1 emotion 13");
    // Lifting the finger above the button drops the emotion and must not fire it as a press would.
    EXPECT_EQ(fired(), "");
    EXPECT_EQ(gc._quickslot_data[1].value, 13);
    EXPECT_TRUE(*controls().button("skill_1")->content);
}

// ---- The player moves them ----

TEST_F(MobileControlsTest, AGroupGoesWithTheFingerAndIsKept) {
    const Vec2 before = at("inventory"), rest = controls()._joy_rest;
    controls().avvia_modifica_interfaccia();
    frame();
    // The steps are added up, so each one starts where the last ended: -100 and -100 across and 30
    // down make (-200, 30).
    const auto drag = [this](Vec2 from, std::initializer_list<Vec2> way) {
        put_finger(from);
        for (const Vec2& step : way) drag_finger(from += step);
        lift_finger(from);
        frame();
    };
    drag(before, {{-100, 0}, {-100, 30}});
    EXPECT_EQ(at("inventory"), before + Vec2(-200, 30));
    // The first step would carry the stick off the screen, so it stops 12 from the edge. The 50
    // back count from there, not from the point 900 away.
    drag(rest, {{-900, 0}, {50, 0}});  // it leaves the edge as soon as the finger turns
    EXPECT_EQ(controls()._joy_rest.x, 12 + controls()._joy_radius + 50);
    EXPECT_EQ(fired(), "");
    EXPECT_EQ(stick(), Vec2());
    look("touch_editor");

    the_tree.input.key({.key = Key::escape});
    frame();
    EXPECT_FALSE(controls().modifica_interfaccia_attiva());
    // The settings are read from the file at each call, so this sees what has been stored and not
    // what the controls remember. Kept is the shift from the usual place, not the place itself.
    const auto stored = [](std::string_view group) { return Settings("mobile_ui.cfg").value("layout", group); };
    EXPECT_EQ(stored("menu").as(Vec2()), Vec2(-200, 30));

    controls().avvia_modifica_interfaccia();
    frame();
    // After the reset the group is back at its usual place, and it then has no entry at all
    // instead of one of (0, 0).
    for (const Rect& button : controls()._rect_pulsanti_modifica()) {  // reset, done
        tap(button.position + button.size / 2.0f);
        frame();
    }
    EXPECT_FALSE(controls().modifica_interfaccia_attiva());
    EXPECT_EQ(at("inventory"), before);
    EXPECT_EQ(stored("menu"), Json());

    controls().avvia_modifica_interfaccia();
    frame();
    drag(before, {{-50, 0}});
    // The editor is still open when the controls go. The shift has to be stored even then.
    gc.mobile_controls->free();  // he comes to another map
    EXPECT_EQ(stored("menu").as(Vec2()), Vec2(-50, 0));
}

// ---- With the practice service ----

class ThumbsTest : public ClientTest {
protected:
    ThumbsTest() {
        // The arguments have to be set before the game is entered, as the controls are made on the
        // way in.
        platform.arguments = {"--touch-ui"};
        enter_game();
    }
};

TEST_F(ThumbsTest, OneWalksAndTheOtherOpensTheBag) {
    const MobileControls& controls = *gc.mobile_controls;
    const Vec3 before = gc.player()->position;
    put_finger(controls._joy_rest, 0);
    drag_finger(controls._joy_rest - Vec2(0, 90), 0);
    // The practice service is at the other end, so the test waits for the walk itself instead of
    // counting frames.
    until([&] { return glm::distance(gc.player()->position, before) > 2; });
    look("touch_playing");
    put_finger(controls.button("inventory")->center, 1);
    lift_finger(controls.button("inventory")->center, 1);
    until([&] { return is_shown(gc.inventory_ui); });
    // The stick's finger is still down here. The open bag stops the walk, not a lift.
    until([&] { return !gc.world_manager->is_moving; });  // a window takes the stick's place
    lift_finger({}, 0);

    gc.mobile_toggle_window("settings");
    frame();
    frame();
    gc.settings_ui->descendant<Button>("ModificaInterfaccia")->press();
    // The editor starts and the settings give way, or they would cover what is to be moved.
    EXPECT_TRUE(controls.modifica_interfaccia_attiva());
    EXPECT_FALSE(is_shown(gc.settings_ui));
}

TEST_F(ThumbsTest, WhatIsDroppedWhereItLiesAlreadyLeavesItsQuickslot) {
    const Vec2 slot = gc.mobile_controls->button("skill_1")->center;
    // The same drop is made twice. The first fills the empty slot with emotion 13, the second
    // finds it there already and empties the slot.
    for (const QuickslotEntry& expected : {QuickslotEntry{QuickslotEntry::emotion, 13}, QuickslotEntry()}) {
        put_finger(WORLD);
        start_drag(QuickslotDragData{"emotion", 13}, picture_box{});
        drag_finger(slot);
        lift_finger(slot);
        until([&] { return gc._quickslot_data[1].type == expected.type; });
    }
}

// For people, in build/pictures.
TEST_F(MobileControlsTest, Pictures) {
    const BoxStyle meadow = {.fill = {0.55f, 0.68f, 0.8f}, .fill_below = Color(0.28f, 0.4f, 0.16f)};
    // The meadow covers the layer just for the eye. It lets the fingers through, or the stick and
    // the attack below would get none.
    layer.add(panel{.pointer = Pointer::ignore, .style = meadow});
    gc._player_race = 0, gc._skill_group = 1;
    for (const int slot : {0, 1, 2}) gc.quickslots.set(slot, {QuickslotEntry::skill, slot + 1});
    gc.quickslots.set(4, {QuickslotEntry::emotion, 13});
    gc.skills.start_cooldown(2, 9);
    // Three of the nine seconds pass, so the pictures show a cooldown under way.
    frame(3);
    // Both fingers stay down while the pictures are taken, so the stick is seen pushed aside and
    // the attack button pressed.
    put_finger(controls()._joy_rest, 0);
    drag_finger(controls()._joy_rest + Vec2(40, -40), 0);
    put_finger(at("attack"), 1);
    for (const Vec2& size : {Vec2(1280, 720), Vec2(1600, 720), Vec2(1280, 960)}) {
        resize(size, {{}, size});
        look("touch_controls_" + std::to_string(int(size.x)) + "x" + std::to_string(int(size.y)));
    }
}

}  // namespace
