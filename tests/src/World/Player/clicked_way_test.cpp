// Clicks on the ground of the practice village.
#include <glm/geometric.hpp>

#include "tests/kit/fight_test.h"

namespace {

TEST_F(FightTest, AClickBehindAHouseLeadsAroundIt) {
    const Vec2 inn = {535, 499};
    stand_at(inn + Vec2(0, 12));
    play(1);  // until its walls are there
    for (const Vec2& side : {Vec2(12, 0), Vec2(0, 12), Vec2(8, 8), Vec2(8, -8)}) {
        gc.world_manager->set_player_position(inn.x - side.x, inn.y - side.y);
        const Vec2 goal = inn + side;
        gc.world_manager->click_target = {goal.x, own().position.y, goal.y};
        gc.world_manager->click_moving = true;
        gc.world_manager->ground_clicked.emit(gc.world_manager->click_target);
        play(7);
        EXPECT_LT(glm::distance(from_above(own().position), goal), 0.5f) << side.x << ' ' << side.y;
        EXPECT_FALSE(gc.world_manager->click_moving);
    }
}

}  // namespace
