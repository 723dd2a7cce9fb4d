// A market day: everybody has a place of his own, when he comes and after he has walked about.
#include "practice/service/crowd.h"

#include <algorithm>

#include "engine/text/fill.h"
#include "practice/service/service.h"
#include "practice/service/story.h"
#include "tests/kit/practice_content.h"
#include "tests/kit/practice_test.h"

using namespace practice;

namespace {

// Measures how a crowd of visitors spreads around a market and what becomes of it as time passes.
// The fixture starts the service anew, which works because its content member is made before the
// constructor's body runs. Each test then adds a Crowd around a place on a map and measures
// distances between people, things and the dance floor at market + DANCE. Visitors move with pass,
// so what is to be compared later is copied first.
class MarketTest : public PracticeTest {
protected:
    MarketTest() {
        service->free();
        service = start_service();  // with the land's things
    }

private:
    const PracticeContent _content;
};

TEST_F(MarketTest, VisitorsOfTheMarketStandNeitherInEachOtherNorInThings) {
    GameMap& map = service->map("map_a2");
    const Vec2 market = map.kind.place({512, 509});
    const Footprints things(map, market, FARTHEST_VISITOR);
    ASSERT_FALSE(things.things().empty());
    const Crowd& crowd = map.add<Crowd>(map, 300, market);
    ASSERT_EQ(crowd.people().size(), 300u);
    // A mask of three bits: a visitor counts if he has at least one of them, and no more than two
    // may.
    constexpr u64 UNDER_DOME = u64(1) << 22 | u64(1) << 23 | u64(1) << 25;
    EXPECT_LE(std::ranges::count_if(crowd.people(), [](const Passerby& one) { return one.affects & UNDER_DOME; }), 2);

    const auto places = [&] {
        std::vector<Vec2> all;
        for (const Passerby& one : crowd.people()) all.push_back(one.at);
        return all;
    };
    // The room that two visitors need, judged by where they are now: 0.9 metres if both are on the
    // dance floor, 3 if either is mounted, otherwise 1.6.
    const auto room = [&](size_t one, size_t other) {
        const auto dances = [&](size_t who) {
            return glm::distance(crowd.people()[who].at, market + DANCE) < DANCE_FLOOR;
        };
        if (dances(one) && dances(other)) return 0.9f * METRE;  // hand in hand
        return (crowd.people()[one].outfit.mount || crowd.people()[other].outfit.mount ? 3 : 1.6f) * METRE;
    };
    const std::vector<Vec2> first = places();
    // The strip to keep free reaches 14 metres north of the market and 8 to each side.
    const auto hides_the_market = [&](Vec2 at) {  // from who opened it, and looks north over his own head
        return at.y > market.y && at.y < market.y + 14 * METRE && std::abs(at.x - market.x) < 8 * METRE;
    };
    EXPECT_TRUE(std::ranges::none_of(first, hides_the_market));
    for (const Footprints::Thing& thing : things.things()) {
        const auto buys_there = [&](Vec2 at) { return glm::distance(at, thing.at) < 4 * METRE; };
        // Only sellers south of the market's middle must have a visitor within 4 metres, and only
        // at the start.
        if (thing.sells && thing.at.y < market.y) EXPECT_TRUE(std::ranges::any_of(first, buys_there)) << thing.at.x;
    }
    for (const double later : {0, 40}) {
        pass(later);
        const std::vector<Vec2> now = places();
        for (size_t i = 0; i < now.size(); ++i) {
            EXPECT_FALSE(things.cover(now[i], METRE / 4)) << now[i].x << ", " << now[i].y;
            // With k below i each pair is measured once, and nobody against himself.
            for (size_t k = 0; k < i; ++k) EXPECT_GT(glm::distance(now[i], now[k]), room(i, k));
            // Only merchants whose stand has no radius are measured.
            for (const auto& [vid, one] : map.merchants())
                if (one.stand->radius == 0) EXPECT_GT(glm::distance(now[i], one.at), 1.5f * METRE) << one.name;
        }
    }
    EXPECT_NE(places(), first) << "nobody goes anywhere";
}

// So it is for whoever comes to a village on a market day: he sees the dance first, and nobody runs into it.
TEST_F(MarketTest, VisitorsDanceBeforeWhoOpensTheMarket) {
    Client& client = log_in("guest", 0);
    Player& player = service->player("Arvid");
    GameMap& map = player.map;
    player.at = map.kind.place({512, 509});
    const Vec2 middle = player.at + DANCE;
    const auto is_minstrel = [](const auto& one) { return one.second.race == MINSTREL; };
    const Merchant& minstrel = std::ranges::find_if(map.merchants(), is_minstrel)->second;
    // The crowd brings the minstrel to the dance floor. His place is kept here to show at the end
    // that he is back exactly there once the crowd is freed.
    const Vec2 home = minstrel.at;

    Crowd& crowd = map.add<Crowd>(map, 60, player.at);
    ASSERT_EQ(crowd.people().size(), 60u);
    std::vector<const Passerby*> dancers;  // pair by pair
    for (const Passerby& one : crowd.people())
        if (glm::distance(one.at, middle) < DANCE_FLOOR) dancers.push_back(&one);
    ASSERT_EQ(dancers.size(), 6u);
    // A dance reaches the client as a chat line with the dancer's vid.
    const auto dances = [&](const Passerby& one) {
        return client.ever_heard(GC_CHAT, fill_text("dance3 %d", one.vid));
    };
    pass(40);
    for (const Passerby& one : crowd.people()) {
        const bool is_dancer = std::ranges::count(dancers, &one);
        // Both ways: each dancer was heard to dance and is still on the floor, and no other
        // visitor is either.
        EXPECT_EQ(dances(one), is_dancer) << one.name;
        EXPECT_EQ(glm::distance(one.at, middle) < DANCE_FLOOR, is_dancer) << one.name;
        if (is_dancer) EXPECT_EQ(one.outfit.weapon, 0u);
    }
    EXPECT_LT(glm::distance(minstrel.at, middle), DANCE_FLOOR);

    player.at = (dancers[0]->at + dancers[1]->at) / 2.0f;
    // Cleared after he has stepped between the first pair, so that dances heard earlier don't
    // count. The second pair shows that the dance as such goes on.
    client.heard.clear();
    pass(10);
    EXPECT_FALSE(dances(*dancers[0]) || dances(*dancers[1])) << "into him who walks through";
    EXPECT_TRUE(dances(*dancers[2]) && dances(*dancers[3]));

    crowd.free();
    EXPECT_EQ(minstrel.at, home);
}

TEST_F(MarketTest, WhereNoMinstrelLivesNobodyStandsAmongTheDancers) {
    GameMap& map = service->map("map_c2");
    const Vec2 market = map.kind.place({256, 256});
    const Crowd& crowd = map.add<Crowd>(map, 60, market);
    const auto is_there = [&](const Passerby& one) { return glm::distance(one.at, market + DANCE) < DANCE_FLOOR; };
    // Six, as many as dance in the test above: nobody else of the crowd is on the floor.
    EXPECT_EQ(std::ranges::count_if(crowd.people(), is_there), 6);
}

}  // namespace
