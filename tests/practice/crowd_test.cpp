// A market day: everybody has a place of his own, when he comes and after he has walked about.
#include "practice/service/crowd.h"

#include <algorithm>

#include "practice/service/service.h"
#include "tests/kit/practice_content.h"
#include "tests/kit/practice_test.h"

using namespace practice;

namespace {

TEST_F(PracticeTest, VisitorsOfTheMarketStandNeitherInEachOtherNorInThings) {
    const PracticeContent content;
    service->free();
    service = start_service();
    GameMap& map = service->map("map_a2");
    const Vec2 market = map.kind.place({512, 509});
    const Footprints things(map, market, FARTHEST_VISITOR);
    ASSERT_FALSE(things.things().empty());
    const Crowd& crowd = map.add<Crowd>(map, 300, market);
    ASSERT_EQ(crowd.people().size(), 300u);
    constexpr u64 UNDER_DOME = u64(1) << 22 | u64(1) << 23 | u64(1) << 25;
    EXPECT_LE(std::ranges::count_if(crowd.people(), [](const Passerby& one) { return one.affects & UNDER_DOME; }), 2);

    const auto places = [&] {
        std::vector<Vec2> all;
        for (const Passerby& one : crowd.people()) all.push_back(one.at);
        return all;
    };
    const auto room = [&](size_t one, size_t other) {
        return (crowd.people()[one].outfit.mount || crowd.people()[other].outfit.mount ? 3 : 1.6f) * METRE;
    };
    const std::vector<Vec2> first = places();
    const auto hides_the_market = [&](Vec2 at) {  // from who opened it, and looks north over his own head
        return at.y > market.y && at.y < market.y + 14 * METRE && std::abs(at.x - market.x) < 8 * METRE;
    };
    EXPECT_TRUE(std::ranges::none_of(first, hides_the_market));
    for (const Footprints::Thing& thing : things.things()) {
        const auto buys_there = [&](Vec2 at) { return glm::distance(at, thing.at) < 4 * METRE; };
        if (thing.sells && thing.at.y < market.y) EXPECT_TRUE(std::ranges::any_of(first, buys_there)) << thing.at.x;
    }
    for (const double later : {0, 40}) {
        pass(later);
        const std::vector<Vec2> now = places();
        for (size_t i = 0; i < now.size(); ++i) {
            EXPECT_FALSE(things.cover(now[i], METRE / 4)) << now[i].x << ", " << now[i].y;
            for (size_t k = 0; k < i; ++k) EXPECT_GT(glm::distance(now[i], now[k]), room(i, k));
            for (const auto& [vid, one] : map.merchants())
                if (one.stand->radius == 0) EXPECT_GT(glm::distance(now[i], one.at), 1.5f * METRE) << one.name;
        }
    }
    EXPECT_NE(places(), first) << "nobody goes anywhere";
}

}  // namespace
