/*
 * Checks the screen shown while the player enters the game or changes maps. Its bar and text
 * follow steps that tests set by hand, or that it finds by looking each frame at the client and
 * the nodes of the world. It ends when all is ready, after about a minute, or by Escape or touch
 * on the way in, which leads back to the login.
 */
#include "src/UI/Display/loading_overlay.h"

#include "src/Client/game_client.h"
#include "src/UI/Intro/login_ui.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Objects/building_loader.h"
#include "tests/kit/user_data_test.h"

namespace {

class LoadingTest : public UserDataTest {
protected:
    // With the login gone from the start, finding it later shows that the overlay has brought it
    // back.
    LoadingTest() { gc.login_ui->free(); }
    std::string shown() const { return *overlay.window().percentage->text + " " + *overlay.window().step->text; }

    GameClient& gc = root.add<GameClient>();
    LoadingOverlay& overlay = *gc.loading_overlay;
};

TEST_F(LoadingTest, BarNeverGoesBack) {
    // Must leave no trace: the loading below still begins at 30%.
    overlay.set_progress(50);  // nothing is shown yet
    overlay.show_loading("map_a2_new");
    // The ending "_new" is dropped and the rest is written in capitals.
    EXPECT_EQ(*overlay.window().title->text, "LOADING_TITLE  -  MAP_A2");
    EXPECT_EQ(shown(), "30% LOADING_MAP");
    // Half of the map's own progress is 75% of the whole way. The step at 56 then comes too late
    // and changes neither number nor text.
    overlay.set_progress(50);
    EXPECT_EQ(shown(), "75% LOADING_MAP");
    overlay.set_passo(56, "LOADING_RACES");
    EXPECT_EQ(shown(), "75% LOADING_MAP");
    // Too much is cut to no more than 95, or the next step would be refused as a way back.
    overlay.set_progress(150);
    overlay.set_passo(95, "LOADING_RACES");
    EXPECT_EQ(shown(), "95% LOADING_RACES");
    EXPECT_FALSE(overlay.esc_aperta());  // between two maps there is no way back

    overlay.hide_loading();
    // Shown again while it is still going away, it must drop the old fade and stay.
    overlay.show_ingresso();
    pass(1);
    EXPECT_TRUE(overlay.visible);
    EXPECT_EQ(overlay.tint->a, 1);
}

TEST_F(LoadingTest, FollowsTheWayIntoTheGame) {
    gc.map_manager.current_map = "map_a2_new";  // of the character before
    overlay.show_ingresso("Ada");
    frame();
    EXPECT_EQ(*overlay.window().title->text, "LOADING_TITLE");
    EXPECT_EQ(shown(), "0% LOADING_CONNECT");
    // Nothing has happened but time: half a second moves it from connecting to the next step.
    pass(0.5);
    EXPECT_EQ(shown(), "10% LOADING_INIT");
    gc.is_in_game = true;
    frame();
    EXPECT_EQ(shown(), "30% LOADING_MAP");

    // The overlay finds the world and the player by these names, and waits for the houses until
    // they report that they are complete.
    Node& world = gc.add<Node>("WorldManager");
    world.add<Node>("Player");
    auto& houses = world.add<BuildingLoader>(gc.map_manager);
    frame();
    EXPECT_EQ(shown(), "56% LOADING_RACES");
    houses.completato = true;
    frame();
    EXPECT_EQ(shown(), "100% LOADING_ENTER");
    pass(0.5);
    EXPECT_EQ(shown(), "100% LOADING_WAIT_SERVER");
    pass(0.5);
    EXPECT_FALSE(overlay.esc_aperta());
    pass(0.75);
    EXPECT_FALSE(overlay.visible);
}

TEST_F(LoadingTest, EndsAfterAMinuteWithEscapeOrWithTheLogin) {
    gc.is_in_game = true;  // in a world that never gets ready
    overlay.show_passaggio();
    the_tree.input.key({.key = Key::escape});
    // Escape had no effect, as he is in the game, and after 60 seconds it still waits; the next
    // second ends it.
    pass(60);
    EXPECT_TRUE(overlay.esc_aperta()) << "who is in the game already doesn't leave it by Escape";
    pass(1);
    EXPECT_FALSE(overlay.visible);
    EXPECT_FALSE(gc.login_ui);

    gc.is_in_game = false;
    overlay.show_ingresso();
    frame();
    the_tree.input.key({.key = Key::escape});
    EXPECT_FALSE(overlay.visible);
    EXPECT_TRUE(gc.login_ui);

    // The login is there now, so there is nothing to wait for and one frame ends it.
    overlay.show_ingresso();
    frame();
    EXPECT_FALSE(overlay.visible);
}

TEST_F(LoadingTest, AFingerLeadsBackToTheLogin) {
    platform.arguments = {"--touch-ui"};
    overlay.show_passaggio();
    EXPECT_FALSE(overlay.window().way_back->visible);
    overlay.show_ingresso();
    frame();
    EXPECT_FALSE(overlay.window().escape_hint->visible) << "a phone has no such key";
    click(*overlay.window().way_back);
    EXPECT_FALSE(overlay.visible);
    EXPECT_TRUE(gc.login_ui);
}

}  // namespace
