// The player's character on horseback, in the practice village.
#include <glm/geometric.hpp>

#include "tests/kit/fight_test.h"

namespace {

// The horse's body swings into a wall when it turns beside it. He gets away again, whichever way he came.
TEST_F(FightTest, RidersComeAwayFromWalls) {
    const Vec2 inn = {535, 499};
    stand_at(inn + Vec2(0, 12));
    play(1);  // until its walls are there
    own().equip_mount(practice::HORSE);
    ASSERT_FALSE(own().sfere_corpo_cavalcatura().empty());
    const auto distance = [&] { return glm::distance(from_above(own().position), inn); };
    for (int direction = 0; direction < 8; ++direction) {
        const float angle = glm::radians(45.0f * float(direction));
        const Vec2 way = {std::cos(angle), std::sin(angle)};
        gc.world_manager->set_player_position(inn.x - 12 * way.x, inn.y - 12 * way.y);
        const auto ride = [&](Vec2 goal, double seconds) {
            gc.world_manager->walk_to({goal.x, 0, goal.y});
            play(seconds);
        };
        ride(inn, 2.5);
        EXPECT_GT(distance(), 2) << "he rides into the inn from " << direction;
        const float before = distance();
        ride(inn - way * 20.0f, 1);
        EXPECT_GT(distance(), before + 3) << "he is stuck at the inn, come from " << direction;
    }
}

}  // namespace
