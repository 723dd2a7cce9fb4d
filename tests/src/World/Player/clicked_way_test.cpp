// Clicks in the practice village: on its ground, and on who is there.
#include <glm/geometric.hpp>

#include "tests/kit/fight_test.h"

namespace {

// INN is a place inside a house, given as x and z. The tests start about 12 m from it, so that a
// straight way through it is blocked.
class ClickedWayTest : public FightTest {
protected:
    static constexpr Vec2 INN = {535, 499};

    ClickedWayTest() {
        stand_at(INN + Vec2(0, 12));
        play(1);  // until its walls are there
    }
    // Does what a click on the ground does. Target and flag must be set before the signal, since
    // whoever hears it may put the first corner of a detour into click_target.
    void click_from(Vec2 start, Vec2 goal) {
        WorldManager& world = *gc.world_manager;
        world.set_player_position(start.x, start.y);
        world.click_target = {goal.x, own().position.y, goal.y};
        world.click_moving = true;
        world.ground_clicked.emit(world.click_target);
    }
    // Seen from above, so a slope doesn't count.
    float way_to(Vec2 place) { return glm::distance(from_above(own().position), place); }
};

TEST_F(ClickedWayTest, LeadsAroundAHouse) {
    // Start and goal lie opposite each other, 23 to 24 m apart with the house between them.
    for (const Vec2& side : {Vec2(12, 0), Vec2(0, 12), Vec2(8, 8), Vec2(8, -8)}) {
        click_from(INN - side, INN + side);
        play(7);
        EXPECT_LT(way_to(INN + side), 0.5f) << side.x << ' ' << side.y;
        EXPECT_FALSE(gc.world_manager->click_moving);
    }
}

TEST_F(ClickedWayTest, LeadsToABeastBehindAHouse) {
    stand_at(INN - Vec2(12, 0));
    // Counted from him, who is 12 m west of the house, this is 12 m east of it.
    Entity& dog = appears(STRAY_DOG, {24, 0});
    gc.world_manager->entity_clicked.emit(dog.entity_id);
    until([&] { return hurt(dog); });
    EXPECT_FALSE(gc.world_manager->click_moving);
}

TEST_F(ClickedWayTest, IsNotSearchedAcrossHalfTheWorld) {
    // Floats of this size are 4 m apart, so small steps would be lost in them.
    constexpr Vec2 AS_FAR_AS_SERVERS_CAN_TELL = {4e7f, 4e7f};
    click_from(AS_FAR_AS_SERVERS_CAN_TELL, INN);  // would take minutes
    EXPECT_FALSE(gc.world_manager->is_free_way(own().position, {INN.x, 0, INN.y}));
}

TEST_F(ClickedWayTest, StopsAtTheWallOfAHouseThatHeClicks) {
    for (int i = 0; i < 2; ++i) {  // the second click on the same place leads no further
        // The goal is inside the house and can't be reached. He must come nearer than 11 m but not
        // to the middle, and then stand still.
        click_from(INN + Vec2(0, 12), INN);
        play(1);
        EXPECT_LT(way_to(INN), 11);
        play(2);
        EXPECT_GT(way_to(INN), 1);
        EXPECT_FALSE(gc.world_manager->click_moving);
        EXPECT_EQ(own().velocity, Vec3(0));
    }
}

TEST_F(ClickedWayTest, EndsWhereHeStopsForSomethingElse) {
    click_from(INN - Vec2(12, 0), INN + Vec2(12, 0));
    // The click has already been turned into a detour, so this is its first corner and not the
    // goal.
    const Vec2 corner = from_above(gc.world_manager->click_target);
    ASSERT_NE(corner, INN + Vec2(12, 0));
    until([&] { return way_to(corner) < 0.95f; });
    // Just before the corner, where the next part of the way would begin. Clearing the flag must
    // drop that part as well.
    gc.world_manager->click_moving = false;  // to strike, say
    const Vec2 stopped = from_above(own().position);
    play(1);
    EXPECT_EQ(from_above(own().position), stopped);
}

}  // namespace
