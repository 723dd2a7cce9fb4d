// One player follows another through the practice village.
#include "src/Client/Play/segui_bersaglio.h"

#include "src/Client/Play/targeting.h"
#include "tests/kit/fight_test.h"

namespace {

class FollowTest : public FightTest {
protected:
    static constexpr Vec2 SHE_BEGINS = {512, 533};

    // The order matters: she must be known to the service before her number can be read, and be
    // seen by his client before he can follow her or distance() can look her up.
    void follow_selma_from(Vec2 place) {
        stand_at(place);
        selma.connect_to_server();
        until([&] { return selma.in_game() && service->find_player("Selma"); });
        vid = service->player("Selma").vid;
        until([&] { return gc.world_manager->get_entity(vid); });
        gc.targets.segui_giocatore(vid, "Selma");
    }
    float distance() const { return glm::distance(gc.world_manager->get_entity(vid)->position, own().position); }

    Client& selma = root.add<Client>("guest2", "guest", 0);
    u32 vid = 0;
};

TEST_F(FollowTest, StaysWithHerOnTheWayThroughTheVillage) {
    constexpr Vec2 HER_WAY[] = {{508, 533}, {500, 530}, {492, 524}, {494, 513}, {512, 514}, {522, 511}, {534, 508}};
    constexpr float SPEED = 8;
    follow_selma_from({512, 531});
    Vec2 at = SHE_BEGINS;
    double stands = 0, longest = 0;
    float farthest = 0, nearest = 10;
    for (const Vec2& next : HER_WAY) {
        while (at != next) {
            const Vec2 way = next - at;
            const float step = SPEED * float(FRAME);
            // A step is SPEED times the frame's length. The last one lands exactly on the corner,
            // without which the comparison in the loop might never come true.
            at = glm::length(way) <= step ? next : at + glm::normalize(way) * step;
            // The packet counts in hundredths: 512 is sent as 51200.
            selma.report_player_position(int(at.x * 100), int(at.y * 100), 0);
            const Vec3 before = own().position;
            play(FRAME);
            // Only frames in a row count, so short halts on the way don't add up.
            stands = own().position == before ? stands + FRAME : 0;
            longest = std::max(longest, stands);
            farthest = std::max(farthest, distance());
            nearest = std::min(nearest, distance());
        }
    }
    EXPECT_LT(longest, 0.8);  // until he sees that she has left; then he keeps running
    EXPECT_LT(farthest, 8);
    EXPECT_GT(nearest, 0.9f);
    // Once she stands still he must close up, but keep a little room between them.
    play(2);
    EXPECT_GT(distance(), 1.2f);
    EXPECT_LT(distance(), 2.5f);

    // The same call for the same player ends the following; 0 means nobody.
    gc.targets.segui_giocatore(vid, "Selma");  // no longer
    EXPECT_EQ(gc.segui_bersaglio->vid_seguito, 0u);
}

TEST_F(FollowTest, WalksAroundHouses) {
    follow_selma_from({537, 511});  // behind the smithy
    // First makes sure that the straight way is blocked, or the test would prove nothing about
    // going around.
    EXPECT_FALSE(gc.world_manager->is_free_way(own().position, {SHE_BEGINS.x, 0, SHE_BEGINS.y}));
    play(8);
    EXPECT_LT(distance(), 2.5f);
    // He isn't told to stop: her leaving must end it.
    selma.disconnect_from_server();
    until([&] { return gc.segui_bersaglio->vid_seguito == 0; });
}

}  // namespace
