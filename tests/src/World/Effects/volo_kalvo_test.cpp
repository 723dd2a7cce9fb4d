/*
 * Shoots projectiles described in JSON at a target and checks where they are, whether they arrive
 * and when they vanish. The fixture writes the flight's file anew for each shot, with the keys
 * under test added to a fixed part. The flight carries one effect as its child, which shows its
 * place, and an arrival adds another effect to the root, which the tests count. After the carried
 * effect has gone, the flight stays until its trail has faded.
 */
#include "src/World/Effects/volo_kalvo.h"

#include <glm/geometric.hpp>

#include "tests/kit/content_test.h"

namespace {

constexpr double FRAME = 1.0 / 60;

// What flies carries an effect, so a test sees where it is. Another one shows where it arrives.
class FlightTest : public ContentTest {
protected:
    FlightTest() {
        put("Assets/EffettiKalvo/effetti.json", R"({"d:/fx/shaft.mse": "shaft", "d:/fx/bang.mse": "bang"})");
        // A cycle of 99 s makes sure that neither effect ends by itself during a test, so an
        // effect that disappears was removed by the flight.
        for (const char* effect : {"shaft", "bang"})
            put(fill_text("Assets/EffettiKalvo/%s.json", effect),
                R"({"particelle": [{"texture": [""], "ciclo": 99}]})");
        // Type 16 has a complete flight, 17 a file without content and 18 a name without a file.
        put("Assets/EffettiKalvo/volo/voli.json", R"({"16": "arrow", "17": "empty", "18": "lost"})");
        put("Assets/EffettiKalvo/volo/msf.json", R"({"fx/arrow.msf": "arrow"})");
        put("Assets/EffettiKalvo/volo/empty.json", "{}");
    }
    // 20 metres along x, unless the test says otherwise.
    void shoot(const std::string& how, const std::optional<FlightTarget>& at = {}) {
        put("Assets/EffettiKalvo/volo/arrow.json",
            R"({"effetto_arrivo": "fx/bang.mse",
            "allegati": [{"mse": "fx/shaft.mse", "coda": 1, "lunghezza": 0.25}], )" +
                how + "}");
        flight = root.add(VoloKalvo::crea_da_msf("FX\\Arrow.msf", {0, 1, 0}, at.value_or(Ref<Node3D>(target))));
        shaft = flight->child<EffettoKalvo>();
    }
    void pass(double seconds) {
        // Half a frame of tolerance, because the sum of many sixtieths is not exact: for 0.5 s a
        // plain comparison might run a 31st frame.
        for (double passed = 0; passed < seconds - FRAME / 2; passed += FRAME) frame(FRAME);
    }
    // Counts direct children of the root. The carried effect hangs below the flight and isn't
    // among them.
    int arrivals() { return int(root.children<EffettoKalvo>().size()); }

    Node3D& target = root.add(node3d{.position = {20, 0, 0}});  // it is aimed at a metre above
    Ref<VoloKalvo> flight;
    Ref<EffettoKalvo> shaft;
};

TEST_F(FlightTest, OnlyWhatTheContentKnowsFlies) {
    put("Assets/EffettiKalvo/volo/arrow.json", R"({"velocita": 1})");
    EXPECT_TRUE(VoloKalvo::crea(16, &root.add<Node3D>(), &target));
    // A start, a known type with a usable file and a target are all needed; if one is missing
    // there is no flight.
    EXPECT_FALSE(VoloKalvo::crea(16, nullptr, &target));
    for (const int type : {1, 17, 18}) EXPECT_FALSE(VoloKalvo::crea(type, &target, &target)) << type;
    EXPECT_FALSE(VoloKalvo::crea_da_msf("fx/arrow.msf", {}, {}));
}

TEST_F(FlightTest, ItArrivesAndItsTrailFades) {
    // 2000 cm/s are 20 m/s, so it is halfway after 0.5 s and arrives after 1 s. At 1.1 s the
    // carried effect is gone but the flight is still there for its trail, which lasts 0.25 s.
    shoot(R"("velocita": 2000)");
    pass(0.5);
    EXPECT_LT(glm::distance(shaft->world_position(), Vec3(10, 1, 0)), 0.05f);
    EXPECT_LT(glm::distance(Vec3(shaft->transform()[2]), Vec3(0.01f, 0, 0)), 1e-4f);  // its -y looks ahead
    pass(0.6);
    EXPECT_FALSE(shaft);
    EXPECT_TRUE(flight);
    ASSERT_EQ(arrivals(), 1);
    EXPECT_NEAR(root.child<EffettoKalvo>()->position.x, 20, 0.4f);
    pass(0.3);
    EXPECT_FALSE(flight);
}

TEST_F(FlightTest, SomeNeverArrive) {
    // The times are those at which each flight gives up; 0.3 s more let the trail fade. A reach of
    // 1000 is 10 m, covered in 0.5 s, half the way. The one that goes aside meets nothing and ends
    // after about five seconds.
    const struct {
        const char* how;
        double seconds;
    } cases[] = {
        {R"("velocita": 2000, "portata": 1000)", 0.55},  // too short
        {R"("velocita": 2000, "cono": 45)", 5.1},        // aside
        {R"("velocita": 0)", 0.05},                      // to a place, without moving
    };
    for (const auto& [how, seconds] : cases) {
        shoot(how, Vec3(20, 1, 0));
        pass(seconds + 0.3);
        EXPECT_FALSE(flight) << how;
        EXPECT_EQ(arrivals(), 0) << how;
        root.notes = {};  // the next file has the same name
    }
    shoot(R"("velocita": 2000)");
    // Losing its target in the air ends the flight too, without waiting for the second it would
    // have taken.
    target.free();
    pass(0.3);
    EXPECT_FALSE(flight);
}

TEST_F(FlightTest, ItPierces) {
    // It passes the target after 1 s and flies on to its reach of 30 m at 1.5 s. The end of the
    // reach sets off no second arrival.
    shoot(R"("velocita": 2000, "perfora": 1, "portata": 3000)");
    pass(1.2);
    EXPECT_TRUE(shaft);
    EXPECT_EQ(arrivals(), 1);
    pass(0.6);
    EXPECT_FALSE(shaft);
    EXPECT_EQ(arrivals(), 1);
}

TEST_F(FlightTest, ItFollowsAsFastAsItMayTurn) {
    shoot(R"("velocita": 1000, "insegue": 1, "angolo_max": 1)");
    target.position = {0, 0, 50};  // a quarter turn to the right
    frame(FRAME);
    const Vec3 before = shaft->world_position();
    frame(FRAME);
    const Vec3 way = glm::normalize(shaft->world_position() - before);
    EXPECT_NEAR(glm::degrees(std::atan2(way.z, way.x)), 4, 0.1f);  // two degrees in each step
    // 50 m at 10 m/s take 5 s, and the rest is for the curve at the start.
    pass(5.4);
    EXPECT_EQ(arrivals(), 1);
}

TEST_F(FlightTest, ItFallsAndIsThrownFaster) {
    // Gravity pulls it down by half of 9.8, which is 4.9 m in the first second. The acceleration
    // has its -y ahead, so it adds half of 10 to the 10 m of its speed and makes 15 m.
    shoot(R"("velocita": 1000, "gravita": -980, "accelerazione": [0, -1000, 0])");
    pass(1);
    EXPECT_NEAR(shaft->world_position().y, 1 - 4.9f, 0.15f);
    EXPECT_NEAR(shaft->world_position().x, 15, 0.15f);
}

}  // namespace
