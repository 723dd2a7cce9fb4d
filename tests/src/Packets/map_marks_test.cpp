// Whom the area map marks stands there.
#include "tests/kit/fight_test.h"

namespace {

// Marks on the area map are checked by walking to them: whoever is marked must stand there, and a
// marked gate must lead on. The marks come from the service, so each test waits until there are
// some before mark() looks one up. walk_to() then goes there and returns when the walk is over.
class MarksTest : public FightTest {
protected:
    // The result of the search is used unchecked, so the vnum must be among the marks.
    const MapMarkRecord& mark(u32 vnum) { return *std::ranges::find(gc.segni_mappa, vnum, &MapMarkRecord::vnum); }
    void walk_to(const MapMarkRecord& mark) {
        // Marks are in centimetres and their y is the world's z: 51200, 53300 becomes 512, 0, 533.
        const Walk way = gc.world_manager->walk_to(Vec3(mark.x, 0, mark.y) / 100.0f);
        until([&] { return !way.goes_on(); });
    }
};

TEST_F(MarksTest, APlayerFindsWhomHeLooksFor) {
    constexpr u32 SMITH = 9002, STOREKEEPER = 9004, GATE = 9101;
    stand_at({512, 533});
    until([&] { return !gc.segni_mappa.empty(); });
    for (const u32 vnum : {SMITH, STOREKEEPER}) {
        walk_to(mark(vnum));
        const std::vector<Entity*> all = gc.world_manager->entities();
        const auto found = std::ranges::find(all, int(vnum), [](const Entity* one) { return int(one->entity_vnum); });
        ASSERT_NE(found, all.end());
        EXPECT_LT(glm::distance((*found)->position, own().position), 5);
    }
    stand_at({512, 605});
    walk_to(mark(GATE));
    until([&] { return playing() && service->find_player("Arvid") && told().map.kind.name == "map_b2"; });
}

TEST_F(MarksTest, TellWhenABossReturns) {
    until([&] { return !gc.segni_mappa.empty(); });
    EXPECT_EQ(mark(OLD_GREYBACK).vivo, 1);
    for (const auto& [vid, monster] : told().map.monsters())
        if (monster.race == OLD_GREYBACK) {
            // A blow as strong as all its health kills at once. The loop is left right after it,
            // before going on through monsters that the blow may have changed.
            told().map.hit(*told().map.monster(vid), told(), monster.hp);
            break;
        }
    until([&] { return mark(OLD_GREYBACK).vivo == 0; });
    // The mark holds the moment of return and not a span, so the time now is taken off: about 120
    // seconds remain.
    EXPECT_NEAR(mark(OLD_GREYBACK).fine_rinascita - now(), 120, 2);
}

}  // namespace
