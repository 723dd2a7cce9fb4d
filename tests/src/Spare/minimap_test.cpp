/*
 * Moves a player and others about in the world and checks which dots the round map shows for them.
 * The fixture runs one frame after building the map, then reads the visible dots from the panels
 * on its disc. One test covers range, repeated additions and removal, the other turns clicks into
 * places in the world and changes the scale by keys.
 */
#include "src/Spare/Windows/minimap_ui.h"
#include "tests/kit/game_test.h"

namespace {

class MinimapTest : public GameTest {
protected:
    MinimapTest() { frame(); }
    std::vector<Panel*> dots() const {  // those of actors and quests that show
        // The first two panels are skipped by position, so they have to be the oldest children of
        // the disc.
        std::vector<Panel*> all = disc.children<Panel>();
        all.erase(all.begin(), all.begin() + 2);  // the ground and the player
        std::erase_if(all, [](const Panel* dot) { return !dot->visible; });
        return all;
    }
    void key(Key key) { the_tree.input.key({.key = key}); }

    MinimapUI& map = root.add<Layer>(1).add<MinimapUI>();
    Control& disc = *map.child<Control>();
};

TEST_F(MinimapTest, ShowsWhoIsNear) {
    map.update_player_position({12.7f, -3.2f});
    EXPECT_EQ(*map.children<Label>().back()->text, "X: 12  Y: -3");
    map.update_player_position({1000, 1000});
    map.add_entity(1, 1, {1000, 1000});
    // A second addition under the same number must not move the dot: it stays at the player's
    // place, (75, 75) on the disc. At this scale 590 units away is still near enough and 600 is
    // not.
    map.add_entity(1, 0, {1590, 1000});  // known already
    map.add_entity(2, 2, {1590, 1000});
    map.add_entity(3, 7, {1600, 1000});  // too far away
    frame();
    ASSERT_EQ(dots().size(), 2u);
    EXPECT_EQ(dots()[0]->position(), Vec2(75, 75));
    // Entity 3 was remembered though out of range, so an update brings it in. Number 4 was never
    // added, and its update makes no dot.
    map.update_entity(3, {1000, 1100});
    map.update_entity(4, {1000, 1000});
    EXPECT_EQ(dots().size(), 3u);
    map.remove_entity(1);
    map.clear_entities();
    EXPECT_EQ(dots().size(), 0u);

    map.add_quest_target({1000, 1000});
    map.add_quest_target({1000, 1000});
    EXPECT_EQ(dots().size(), 1u);
    map.clear_quest_targets();
    // Clearing must also forget the place, or adding it again would be taken for a repeat.
    map.add_quest_target({1000, 1000});
    EXPECT_EQ(dots().size(), 1u);
}

TEST_F(MinimapTest, ZoomsAndTellsWhereThePlayerClicks) {
    std::vector<Vec2> clicked;
    map.minimap_clicked.connect(&map, [&](Vec2 place) { clicked.push_back(place); });
    map.update_player_position({100, 100});
    // This is 30 pixels right of (75, 75) and answers to 250 units right of the player, so one
    // unit takes 0.12 pixels.
    press(map.on_screen({105, 75}));
    press(map.on_screen({3, 3}));  // beside the disc
    ASSERT_EQ(clicked.size(), 1u);
    EXPECT_NEAR(clicked[0].x, 350, 0.1);
    EXPECT_NEAR(clicked[0].y, 100, 0.1);
    // Key x lowers the scale to 0.05, and z then raises it to 0.3.
    for (int i = 0; i < 5; ++i) key(Key::x);
    EXPECT_FLOAT_EQ(map.MINIMAP_SCALE, 0.05f);
    for (int i = 0; i < 13; ++i) key(Key::z);
    EXPECT_FLOAT_EQ(map.MINIMAP_SCALE, 0.3f);
}

}  // namespace
