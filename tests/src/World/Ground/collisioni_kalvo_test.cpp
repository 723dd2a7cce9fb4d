// Walking into things, and along them.
#include "src/World/Ground/collisioni_kalvo.h"

#include <numbers>

#include "src/World/Objects/object_frame.h"
#include "tests/kit/content_test.h"

namespace {

// These are the keys of the objects in the table below.
constexpr int BALL = 1, POST = 2, WALL = 3, CRATE = 4, TURNED_CRATE = 5, TREE = 6, STRANGE = 7, ENDLESS = 8;

// Fills the table with one object for each kind of shape and sends steps against them. Places in
// the table and of objects are in centimetres with z up, while steps are in metres with y up; the
// helpers below bridge the two.
class CollisioniTest : public ContentTest {
protected:
    CollisioniTest() {
        // A shape is its kind, its centre, three sizes and a quaternion. Balls and posts give a
        // radius first. The wall gives whole sides, so its 400 reach from 8 to 12 m, but crates
        // give half sides, so 100 reach from 9 to 11 m. The wall's quaternion is a quarter turn
        // about x, which stands it upright.
        put("Assets/Data/collisioni/oggetti.json", R"({"oggetti": {
            "1": {"c": [[2, 0,0,100, 50,0,0, 0,0,0,1]]},
            "2": {"c": [[3, 0,0,0, 50,200,0, 0,0,0,1]]},
            "3": {"c": [[0, 0,0,100, 400,400,0, 0.7071068,0,0,0.7071068]]},
            "4": {"c": [[4, 0,0,100, 100,100,100, 0,0,0,1]]},
            "5": {"c": [[5, 0,0,100, 200,20,100, 0,0,0,1]]},
            "6": {"t": "T", "c": [[3, 100,0,0, 20,300,0, 0,0,0,1]], "b": [0, 0, 0, 200, 200, 1000]},
            "7": {"c": [[9, 0,0,0, 1,1,1, 0,0,0,1]]},
            "8": {"c": [[3, 0,0,0, 50,200,0, 0,0,0,1]], "b": [-2e6, -2e6, 0, 2e6, 2e6, 10]}}})");
    }

    // Ten metres along x and z from the corner of the world.
    int put_object(int vnum, Vec3 rotation = {}) {
        // Goes to the same area each time, and a new filling replaces the old one. The loop over
        // cases below relies on that to have one object at a time.
        return objects
            .aggiungi_area({0, 0}, {{.vnum = vnum, .position = {1000, -1000, 0}, .rotation = rotation}}, 0, 0);
    }
    CollisionMove walk(Vec2 from, Vec2 step, double delta = 1.0 / 60) {
        return objects.avanza({from.x, 0, from.y}, {step.x, 0, step.y}, nullptr, 0, delta);
    }

    CollisioniKalvo objects;
};

TEST_F(CollisioniTest, ObjectsStandWhereTheyArePlaced) {
    const MapObjectEntry tree = {.vnum = TREE, .position = {50, -70, 30}, .rotation = {0, 0, 90}, .lift = 150};
    // Just the tree counts: one of the others has a shape of unknown kind and the last isn't in
    // the table.
    EXPECT_EQ(objects.aggiungi_area({1, 2}, {tree, {.vnum = STRANGE}, {.vnum = 99}}, 1000, 2000), 1);
    const CollisioniKalvo::Placed& placed = *objects.oggetti()[0];
    // The corner of the area is added to x and taken from y, and the lift goes on top: 50 + 1000,
    // -70 - 2000, 30 + 150.
    EXPECT_EQ(placed.origin, Vec3(1050, -2070, 180));
    // Half the height of the box, 500, above the origin, but not moved sideways to the box's
    // middle.
    EXPECT_EQ(placed.centre, Vec3(1050, -2070, 680));
    // 0.45 of the box's diagonal, with 200² + 200² + 1000² = 1080000.
    EXPECT_NEAR(placed.radius, 0.45f * std::sqrt(1080000.0f), 0.01f);
    EXPECT_EQ(std::get<PlacedCylinder>(placed.shapes[0]).foot, Vec3(1150, -2070, 180));  // trees aren't turned
    objects.togli_area({1, 2});
    // Taking away an area that is already gone must do no harm.
    objects.togli_area({1, 2});
    EXPECT_EQ(objects.numero_oggetti(), 0);
}

// Each way of meeting a thing at (10, 10), and what becomes of the step.
TEST_F(CollisioniTest, ThingsStopOrTurnAside) {
    struct Case {
        std::string_view what;
        int vnum;
        Vec2 from, step;
        std::string_view outcome;
    };
    const Case cases[] = {
        {"far away", BALL, {7, 10}, {0.1f, 0}, ""},
        {"straight into a ball", BALL, {9.05f, 10}, {0.1f, 0}, "oggetto"},
        {"past a ball", BALL, {9.2f, 9.45f}, {0.09f, 0}, "scivola"},
        {"away from a ball", BALL, {9.2f, 10}, {-0.1f, 0}, ""},
        {"straight into a post", POST, {9.05f, 10}, {0.1f, 0}, "oggetto"},
        {"through a post at once", POST, {8.5f, 10}, {1.4f, 0}, "oggetto"},
        {"along a wall and into it", WALL, {9.5f, 9.55f}, {0.05f, 0.05f}, "scivola"},
        {"along a wall and away from it", WALL, {9.5f, 9.65f}, {0.05f, -0.05f}, ""},
        {"beside a wall", WALL, {13, 9.65f}, {0.05f, 0.05f}, ""},
        {"into a crate", CRATE, {8.55f, 10}, {0.1f, 0}, "oggetto"},
        {"away from a crate that one touches", CRATE, {8.7f, 10}, {-0.05f, 0}, "oggetto"},
        {"beside a long crate", TURNED_CRATE, {10, 9.3f}, {0.05f, 0}, ""},
        {"into its end", TURNED_CRATE, {7.55f, 10}, {0.1f, 0}, "oggetto"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        ASSERT_EQ(put_object(one.vnum), 1);
        const CollisionMove move = walk(one.from, one.step);
        EXPECT_EQ(objects.ultimo_esito, one.outcome);
        EXPECT_EQ(move.bloccato, one.outcome == "oggetto");
        EXPECT_EQ(move.scivolato, one.outcome == "scivola");
        // How far a slide goes depends on the surface; its limits have a test of their own below.
        if (move.scivolato) continue;
        // A blocked step is dropped as a whole and not shortened, and a free one comes back
        // unchanged.
        EXPECT_EQ(move.mov, move.bloccato ? Vec3(0) : Vec3(one.step.x, 0, one.step.y));
    }
}

// Damaged files make nobody wait, whatever sizes and places they tell.
TEST_F(CollisioniTest, NothingIsLargerThanAMap) {
    put_object(ENDLESS);
    // The box is 40 km wide. Entering it in each cell it covers would take huge lists, so the
    // number of cells is limited, and the object must still stop a step nearby.
    EXPECT_LT(objects.oggetti()[0]->cells.size(), 10);
    EXPECT_TRUE(walk({9.05f, 10}, {0.1f, 0}).bloccato);
    // A place this far out doesn't fit an int, so it has to be limited before it becomes a cell
    // number.
    objects.aggiungi_area({0, 0}, {{.vnum = POST, .position = {1e30f, -1e30f, 0}}}, 0, 0);
    EXPECT_LT(objects.oggetti()[0]->cells.size(), 10);
}

TEST_F(CollisioniTest, SlidesSoFarInAFrame) {
    put_object(WALL);
    for (const double delta : {1.0 / 60, 1.0 / 30}) {
        const CollisionMove move = walk({9, 9.5f}, {0.3f, 0.1f}, delta);
        ASSERT_TRUE(move.scivolato);
        // Three metres a second at most: 0.05 m in a sixtieth and 0.1 m in a thirtieth, though the
        // step asks for more than 0.3 m.
        EXPECT_LE(glm::length(move.mov), delta * 3 + 1e-4);
        EXPECT_GT(move.mov.x, 0);
        EXPECT_LE(move.mov.z, 0.1f);
    }
}

TEST_F(CollisioniTest, BodiesHaveOtherShapes) {
    put_object(BALL);  // from half a metre above the ground to one and a half
    const Vec3 feet = {9.05f, 0, 10}, step = {0.1f, 0, 0};
    const auto with_body = [&](float height) {
        // The body is one ball of 40 cm at the given height. After the step its middle is 85 cm
        // beside the middle of the object, less than the 50 + 40 at which they touch, so at height
        // 100 it is stopped. At 250 its lowest point is at 210, above the object's top at 150.
        return objects.avanza(feet, step, nullptr, 0, 0.02, {{a_kalvo(feet) + Vec3(0, 0, height), 40}}).bloccato;
    };
    EXPECT_TRUE(with_body(100));
    EXPECT_FALSE(with_body(250));
    EXPECT_TRUE(objects.avanza(feet, step, nullptr, 12, 0.02).bloccato);
    EXPECT_GT(objects.forme_provate, 0);
    objects.svuota();
    EXPECT_FALSE(objects.avanza(feet, step, nullptr, -1, 0.02).bloccato);
}

TEST(ObjectFrame, TurnsIntoTheWorld) {
    // Metres become centimetres, y and z change places and the new y is negated. to_world() must
    // undo exactly this.
    EXPECT_EQ(a_kalvo({1, 2, 3}), Vec3(100, -300, 200));
    EXPECT_EQ(to_world({100, -300, 200}), Vec3(1, 2, 3));
    const Vec3 point = {1, 2, 3};
    // Turning a point in the files' axes and then converting it must give the same as converting
    // it first and turning it with base_kalvo(). The last angles mix all three axes, so a wrong
    // order shows as well.
    for (const Vec3& angles : {Vec3(90, 0, 0), Vec3(0, 90, 0), Vec3(0, 0, 90), Vec3(20, -50, 130)}) {
        const Vec3 turned = rotazione(angles.x, angles.y, angles.z) * point;
        const Vec3 seen = base_kalvo(angles.x, angles.y, angles.z) * to_scene(point);
        EXPECT_LT(glm::distance(seen, to_scene(turned)), 1e-5f);
    }
    EXPECT_LT(glm::distance(rotazione(0, 0, 90) * Vec3(1, 0, 0), Vec3(0, 1, 0)), 1e-6f);
    // The first turn takes x to y and the second takes y to z. The other way round, the point
    // would end at y.
    EXPECT_LT(glm::distance(rotazione(0, 90, 90) * Vec3(1, 0, 0), Vec3(0, 0, 1)), 1e-6f);  // z first, then x
}

}  // namespace
