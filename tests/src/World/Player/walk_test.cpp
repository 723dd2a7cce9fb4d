// The player's character is led through the practice village.
#include <glm/geometric.hpp>

#include "tests/kit/fight_test.h"

namespace {

// Sends the player's character on walks near one house and checks where he ends up. The fixture
// sets him down north or south of INN and lets time run, since walls must exist before a way can
// be sought. walk() puts him at a start and returns the handle whose goes_on() and stop() the
// tests use; way_to() then measures what is left on the ground.
class WalkTest : public FightTest {
protected:
    static constexpr Vec2 INN = {535, 499};

    WalkTest() {
        stand_at(INN + Vec2(0, 12));
        play(1);  // until its walls are there
    }
    Walk walk(Vec2 start, Vec2 goal) {
        gc.world_manager->set_player_position(start.x, start.y);
        return gc.world_manager->walk_to({goal.x, 0, goal.y});
    }
    float way_to(Vec2 place) { return glm::distance(from_above(own().position), place); }
};

TEST_F(WalkTest, LeadsAroundAHouse) {
    for (const Vec2& side : {Vec2(12, 0), Vec2(0, 12), Vec2(8, 8), Vec2(8, -8)}) {
        const Walk way = walk(INN - side, INN + side);
        EXPECT_TRUE(way.goes_on());
        play(7);
        EXPECT_LT(way_to(INN + side), 0.5f) << side.x << ' ' << side.y;
        EXPECT_FALSE(way.goes_on());
    }
}

TEST_F(WalkTest, LeadsToABeastBehindAHouse) {
    stand_at(INN - Vec2(12, 0));
    Entity& dog = appears(STRAY_DOG, {24, 0});
    gc.world_manager->entity_clicked.emit(dog.entity_id);
    until([&] { return hurt(dog); });
    EXPECT_FALSE(gc.world_manager->click_moving);
}

// Floats near 4e7 are 4 apart, so positions out there are coarse as well as distant. The character
// stays there after walk(), which is why the free way is asked from his own position.
TEST_F(WalkTest, IsNotSearchedAcrossHalfTheWorld) {
    constexpr Vec2 AS_FAR_AS_SERVERS_CAN_TELL = {4e7f, 4e7f};
    walk(AS_FAR_AS_SERVERS_CAN_TELL, INN);  // would take minutes
    EXPECT_FALSE(gc.world_manager->is_free_way(own().position, {INN.x, 0, INN.y}));
}

TEST_F(WalkTest, StopsAtTheWallOfAHouseInWhichItEnds) {
    for (int i = 0; i < 2; ++i) {  // the second one leads no further
        // walk() sets him back to 12 from the centre each time, so both rounds must end alike:
        // under 11 shows that he set out, over 1 that the wall held him.
        walk(INN + Vec2(0, 12), INN);
        play(1);
        EXPECT_LT(way_to(INN), 11);
        play(2);
        EXPECT_GT(way_to(INN), 1);
        EXPECT_FALSE(gc.world_manager->click_moving);
        EXPECT_EQ(own().velocity, Vec3(0));
    }
}

TEST_F(WalkTest, GoesOnUntilSomebodyElseLeadsHim) {
    const Vec2 goal = INN + Vec2(12, 0);
    Walk first = walk(INN - Vec2(12, 0), goal);
    play(0.5);
    const Walk second = gc.world_manager->walk_to({goal.x, 0, goal.y + 5});
    EXPECT_FALSE(first.goes_on());
    // A handle whose walk was replaced must not halt its successor.
    first.stop();
    EXPECT_TRUE(second.goes_on());
    gc.world_manager->analog_move = {0, 1};
    play(FRAME);
    EXPECT_FALSE(second.goes_on());
}

}  // namespace
