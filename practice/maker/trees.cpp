/*
 * Grows the client's plants from a list and writes for each a tree file, plus one index that names
 * its file and pictures. put_trees() chooses a builder by the keys a kind has; the builder fills a
 * Tree with wood, sheets and bunches of leaves, and Tree::file() puts these into bytes. The list
 * is in metres and the builders multiply by METRE, while plain lengths in the code are
 * centimetres. Variety comes from chance(), asked with a running number or the index of the piece.
 */
#include "practice/maker/trees.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/core/turn.h"
#include "engine/data/image_files.h"
#include "engine/data/rgb.h"
#include "engine/text/fill.h"
#include "practice/maker/noise.h"
#include "practice/maker/packed.h"
#include "src/Services/metre.h"

namespace practice {

namespace {

// In radians, so about 137.5 degrees. Together with a distance that grows with the square root of
// the index, it spreads bunches evenly over a disc.
constexpr float GOLDEN = 2.4f;  // a turn that never comes back to where it was

// Shares of the whole picture, counted from its upper left corner: from {0.5, 0} with size {0.5,
// 1} is the right half.
struct InPicture {
    Vec2 from = {0, 0}, size = {1, 1};
};

// A tree file: wood, upright sheets and bunches of leaves. Centimetres, z is up.
class Tree {
public:
    struct Point {
        Vec3 at = {};
        float radius = 0;
    };

    // A bent tube through these points, which ends in a tip.
    void add_wood(const std::vector<Point>& points, int sides) {
        // Each point gets a ring of corners, and neighbouring rings are joined by squares. It
        // needs at least two points, and neighbours must not lie at the same place, or normalize()
        // divides by zero. The radii are taken as given and the ends get no lids.
        constexpr float BARK_HEIGHT = 220;  // of the picture
        const u32 first = _wood.count();
        float along = 0;
        for (size_t i = 0; i < points.size(); ++i) {
            // From the point before to the one after, so that a ring at a bend stands halfway
            // between both directions. The first and the last point have only one neighbour and
            // use themselves as the other.
            const Vec3 way = points[std::min(i + 1, points.size() - 1)].at - points[i ? i - 1 : 0].at;
            const Vec3 forward = glm::normalize(way);
            // Any direction across will do, but the cross product with an axis along the tube
            // would vanish. So wood that is nearly upright is crossed with y instead of z.
            const Vec3 aside = glm::normalize(
                glm::cross(forward, std::abs(forward.z) > 0.9f ? Vec3(0, 1, 0) : Vec3(0, 0, 1))
            );
            const Vec3 across = glm::cross(forward, aside);
            // Adds up from ring to ring and is never set back, so bark runs on without a seam:
            // after 330 cm it is 1.5 pictures along.
            if (i) along += glm::distance(points[i].at, points[i - 1].at) / BARK_HEIGHT;
            // One more corner than sides: the last lies on the first but has 1 instead of 0 in the
            // picture. If they were shared, the last square would show the whole bark backwards.
            for (int side = 0; side <= sides; ++side) {
                const float part = float(side) / float(sides);
                const Vec3 out = std::cos(part * WHOLE_TURN) * aside + std::sin(part * WHOLE_TURN) * across;
                _wood.add(points[i].at + out * points[i].radius, out, {part, along});
            }
        }
        const u32 ring = u32(sides) + 1;
        for (u32 i = 0; i + 1 < points.size(); ++i)
            for (u32 side = 0; side < u32(sides); ++side) {
                // With 8 sides a ring has 9 corners. For i = 1 and side = 1, in the first tube,
                // that is 10, and the square is 10, 11, 20, 19.
                const u32 corner = first + i * ring + side;
                _wood.add_square(corner, corner + 1, corner + ring + 1, corner + ring);
            }
    }

    // `leans` says how far its upper edge lies beside the lower one.
    void add_sheet(float turn, float width, float height, float sunk, float leans, InPicture part = {}) {
        // The sheet turns about the middle of its lower edge. `up` leans at a right angle to the
        // width and keeps the full height, so a leaning sheet is longer than an upright one.
        const Vec3 half = Vec3(std::cos(turn), std::sin(turn), 0) * (width / 2);
        const Vec3 up = Vec3(-std::sin(turn) * leans, std::cos(turn) * leans, height);
        const u32 first = _sheets.count();
        // Pictures count downwards, so y = 1 is the lower edge. The normals point straight up,
        // whichever way the sheet is turned, so its turn makes no difference to the light.
        for (const Vec2& corner : {Vec2(0, 1), Vec2(1, 1), Vec2(1, 0), Vec2(0, 0)})
            _sheets.add(
                half * (corner.x * 2 - 1) + up * (1 - corner.y) - Vec3(0, 0, sunk),
                {0, 0, 1},
                part.from + corner * part.size
            );
        _sheets.add_square(first, first + 1, first + 2, first + 3);
    }

    // A long leaf that bows over; from its middle rib both halves hang down like a roof.
    void add_frond(Vec3 at, Vec3 way, float length) {
        constexpr int STEPS = 6;
        constexpr float WIDTH = 0.2f, HANGS = 0.09f, BOWS = 0.3f;
        // Worked out once, as the leaf only bows downwards and `way` stays in the same upright
        // plane. `way` must not be vertical, or this has no direction; grown() stays below 80
        // degrees.
        const Vec3 aside = glm::normalize(glm::cross(way, Vec3(0, 0, 1)));
        const u32 first = _sheets.count();
        for (int i = 0; i <= STEPS; ++i) {
            // Left edge, rib and right edge, so seven rows of three points. The leaf begins at the
            // bottom of its picture and ends at the top.
            for (const float side : {-1.0f, 0.0f, 1.0f}) {
                const Vec3 edge = aside * side * WIDTH - Vec3(0, 0, std::abs(side) * HANGS);
                const Vec3 light = glm::normalize(Vec3(way.x, way.y, 1.2f) + aside * side * 0.4f);
                _sheets.add(at + edge * length, light, {0.5f + side / 2, 1 - float(i) / STEPS});
            }
            at += way * length / float(STEPS);
            // Taking a fixed amount from z bends it further with each step, and normalizing keeps
            // the steps equally long.
            way = glm::normalize(way - Vec3(0, 0, BOWS));
        }
        for (u32 i = 0; i < STEPS; ++i)
            for (const u32 half : {0u, 1u}) {
                // Rows are three apart. The right half of the first step is 1, 2, 5, 4.
                const u32 corner = first + i * 3 + half;
                _sheets.add_square(corner, corner + 1, corner + 4, corner + 3);
            }
    }

    // It always faces the player, and a little outwards; the light falls on it as on the crown around it.
    void add_leaves(Vec3 at, Vec3 outwards, float size, float turn, InPicture part = {}) {
        // `size` is half an edge: the corners lie at plus and minus `size`. `outwards` needn't
        // have the length 1; bunches() and climbing() shorten it where little light gets in.
        put(_leaves, at, outwards);
        for (const Vec2& corner : {Vec2(0, 1), Vec2(1, 1), Vec2(1, 0), Vec2(0, 0)}) {
            const Vec2 from = Vec2(corner.x * 2 - 1, 1 - corner.y * 2) * size;  // pictures count downwards
            const Vec2 turned = {
                from.x * std::cos(turn) - from.y * std::sin(turn),
                from.x * std::sin(turn) + from.y * std::cos(turn)};
            put(_leaves, turned, part.from + corner * part.size);
        }
        ++_leaf_count;
    }

    Bytes file() const {
        Bytes file = {'Q', 'W', 'S', 'T'};
        // The resize fills up with zeros behind the four letters. What follows has to keep its
        // order: wood, sheets, the number of bunches, then the bunches.
        file.resize(32 + 2 + 2);  // nobody reads these, and two names without letters
        _wood.write_to(file);
        _sheets.write_to(file);
        put(file, _leaf_count);
        file.insert(file.end(), _leaves.begin(), _leaves.end());
        return file;
    }

private:
    // The comma keeps the order of the values, and with it the layout in the file.
    template <class... Values> static void put(Bytes& to, const Values&... values) { (add_number(to, values), ...); }

    // A mesh in the making: points with their normals and places in the picture, and the numbers
    // of those points, three to a triangle. Builders ask count() before they add points, to know
    // the number of the first.
    class Part {
    public:
        u32 count() const { return _count; }
        void add(Vec3 at, Vec3 normal, Vec2 in_picture) {
            put(_points, at, normal, in_picture);
            ++_count;
        }
        void add_square(u32 a, u32 b, u32 c, u32 d) {
            // Two triangles that share the diagonal from a to c. The corners have to be given in
            // order around the square, or the triangles would cross.
            for (const u32 corner : {a, b, c, a, c, d}) put(_corners, corner), ++_corner_count;
        }
        void write_to(Bytes& file) const {
            // Each count goes before its bytes. Both count entries, not bytes: a single sheet has
            // 4 points and 6 corner numbers.
            put(file, _count);
            file.insert(file.end(), _points.begin(), _points.end());
            put(file, _corner_count);
            file.insert(file.end(), _corners.begin(), _corners.end());
        }

    private:
        Bytes _points, _corners;
        u32 _count = 0, _corner_count = 0;
    };

    Part _wood, _sheets;
    Bytes _leaves;
    u32 _leaf_count = 0;
};

// They cross, or lean outwards to all sides: then one sees a tuft, and no star of sheets.
Tree sheets(const Json& kind) {
    Tree tree;
    const int count = kind.get("sheets", 2);
    const float leans = kind.get("leans", 0.0f) * METRE;
    // An upright sheet turned by half a circle would cover itself, so these share half a turn: two
    // stand at 0 and 90 degrees. Leaning ones differ on each side and share the whole: 0 and 180.
    for (int i = 0; i < count; ++i)
        tree.add_sheet(
            float(i) / float(count) * WHOLE_TURN / (leans > 0 ? 1 : 2),
            kind.get("width", 1.0f) * METRE,
            kind.get("height", 1.0f) * METRE,
            kind.get("sunk", 0.0f) * METRE,
            leans
        );
    return tree;
}

// Blossoms over a few leaves that lean outwards. One sees them round from wherever one looks, each tilted another way;
// those in the middle stand highest, so that from the side they are a bunch.
Tree blooming(const Json& kind) {
    constexpr int LEAVES = 5;
    constexpr float LEAF_WIDTH = 0.75f, LEAF_HEIGHT = 0.68f, LEANS = 0.35f;  // of the plant's
    Tree tree;
    const int count = kind.get("blossoms", 1);
    const float width = kind.get("width", 1.0f) * METRE, height = kind.get("height", 0.5f) * METRE;
    const float size = kind.get("size", 0.15f) * METRE, sunk = kind.get("sunk", 0.0f) * METRE;
    for (int i = 0; i < LEAVES; ++i) {
        const float turn = float(i) / LEAVES * WHOLE_TURN;
        // The picture is divided: leaves on the left, four blossoms on the right.
        const InPicture left_half = {.size = {0.5f, 1}};
        tree.add_sheet(turn, width * LEAF_WIDTH, height * LEAF_HEIGHT, sunk, width * LEANS, left_half);
    }
    for (int i = 0; i < count; ++i) {
        const auto draw = [&](u32 what) { return chance({i, int(what)}, 77); };
        // The 0.3 keeps the first blossom off the very middle, and `out` stays below 1.
        const float out = std::sqrt((float(i) + 0.3f) / float(count)), around = float(i) * GOLDEN;
        const Vec3 aside = Vec3(std::cos(around), std::sin(around), 0) * out;
        // At the rim a blossom stands up to 28 percent of the height lower, and chance takes up to
        // 12 more.
        const float high = height * (1 - 0.28f * out * out - 0.12f * draw(0)) - sunk;
        const Vec3 at = aside * (width - size) / 2.0f + Vec3(0, 0, high);
        // Blossoms take the quarters of the right half in turn: (0.5, 0), (0.75, 0), (0.5, 0.5),
        // (0.75, 0.5), and the fifth begins again.
        const Vec2 quarter = {0.5f + 0.25f * float(i % 2), 0.5f * float(i / 2 % 2)};
        const float own_size = size / 2 * (0.8f + 0.35f * draw(1));
        tree.add_leaves(at, glm::normalize(aside + Vec3(0, 0, 1)), own_size, 0, {quarter, {0.25f, 0.5f}});
    }
    return tree;
}

// A low bush without wood: bunches that turn to the player, the higher the nearer they are to its middle.
Tree bunches(const Json& kind) {
    Tree tree;
    const int count = kind.get("bunches", 1);
    const float reach = kind.get("width", 1.0f) * METRE / 2, height = kind.get("height", 1.0f) * METRE;
    const float size = kind.get("card", 0.5f) * METRE;
    for (int i = 0; i < count; ++i) {
        const float out = std::sqrt(float(i) / float(count)), around = float(i) * GOLDEN;
        const Vec3 aside = Vec3(std::cos(around), std::sin(around), 0) * out;
        const float high = 1 - 0.3f * out * out;
        const float open = 0.4f + 0.25f * high;  // to the light: they stand close together
        // As `size` is half an edge, taking it off keeps the outermost bunches within the width
        // and lets the middle one end just at the height.
        const Vec3 at = aside * (reach - size) + Vec3(0, 0, height * high - size);
        tree.add_leaves(at, glm::normalize(aside + Vec3(0, 0, 1)) * open, size, 0);
    }
    return tree;
}

// An arch of two bows with rungs between them, [width, height], and what climbs on it. Its posts are bare at the feet.
Tree climbing(const Json& kind) {
    Tree tree;
    const Vec2 arch = kind.get("arch", Vec2(1)) * METRE;
    const float size = kind.get("card", 0.5f) * METRE, radius = arch.x / 2, springs = arch.y - radius;
    const int count = kind.get("bunches", 1);
    const float bow = WHOLE_TURN / 2 * radius, whole = 2 * springs + bow;
    constexpr float OPEN = 0.72f;  // to the light
    // Goes along the arch from the left foot over the top to the right one. For [2, 3] the radius
    // is 100, the bow begins at 200 and the whole is 714 long; 357 is the middle and gives x = 0,
    // z = 300. Below 0 and beyond the whole it goes on straight down, which the posts use to reach
    // into the earth.
    const auto on_arch = [&](float along) {
        const float around = (along - springs) / radius;
        if (along < springs) return Vec3(-radius, 0, along);
        if (whole - along < springs) return Vec3(radius, 0, whole - along);
        return Vec3(-radius * std::cos(around), 0, springs + radius * std::sin(around));
    };
    constexpr float APART = 38, POST = 7, RUNG = 3.5f, IN_EARTH = 30;  // centimetres
    constexpr int PIECES = 20;
    for (const float side : {-APART, APART}) {
        std::vector<Tree::Point> post;
        for (int i = 0; i <= PIECES; ++i)
            post.push_back({on_arch(glm::mix(-IN_EARTH, whole + IN_EARTH, float(i) / PIECES)) + Vec3(0, side, 0), POST}
            );
        tree.add_wood(post, 6);
    }
    // Only odd places, so ten rungs, and none at the feet. They are as long as the posts are
    // apart, with the wood of both.
    for (int i = 1; i < PIECES; i += 2) {
        const Vec3 at = on_arch(whole * float(i) / PIECES), half = {0, APART + POST, 0};
        tree.add_wood({{at - half, RUNG}, {at + half, RUNG}}, 4);
    }
    for (int i = 0; i < count; ++i) {
        const auto draw = [i](u32 what) { return chance({i, 0}, what) * 2 - 1; };
        const Vec3 at = on_arch((float(i) + 0.5f) / float(count) * whole);
        // The limit lies anywhere up to twice `size`, so the leaves end raggedly above the feet.
        // What falls below is dropped, and fewer bunches than asked for remain.
        if (at.z < size * (1.0f + draw(1))) continue;
        const Vec3 aside = Vec3(draw(2), draw(3) * 1.6f, draw(4)) * size * 0.35f;
        const Vec3 outwards = glm::normalize(aside + Vec3(at.x, 0, at.z - springs) * 0.2f + Vec3(0, 0, size * 0.5f));
        tree.add_leaves(at + aside, outwards * OPEN, size * (0.95f + 0.2f * draw(5)), draw(6) * WHOLE_TURN / 2);
    }
    return tree;
}

// A tree with a trunk: first the trunk, then limbs that spring from it, then twigs from the limbs,
// and leaves along each. Fronds come last, at the top. Each draw takes the next number, so one
// more or one less gives all later draws of the tree other numbers.
Tree grown(const Json& kind, u32 seed) {
    u32 asked = 0;
    const auto draw = [&](float from, float to) { return glm::mix(from, to, chance({int(asked++), 0}, seed)); };
    const float height = kind.get("height", 8.0f) * METRE;
    const float thickness = kind.get("trunk", 0.3f) * METRE;
    const float bare = kind.get("bare", 0.3f);
    const float widest = kind.get("widest", 0.5f);
    const float droops = kind.get("droops", 0.0f) * METRE;
    const float card = kind.get("card", 1.0f) * METRE;
    const int branches = kind.get("branches", 10);
    const int twigs = kind.get("twigs", 3);
    Tree tree;

    constexpr int JOINTS = 6;
    std::vector<Tree::Point> trunk;
    Vec3 lean = {};
    for (int i = 0; i <= JOINTS; ++i) {
        const float part = float(i) / JOINTS;
        const float root = i == 0 ? 1.3f : 1;
        // The foot is 20 cm under the ground and a third thicker, so that no gap shows on a slope.
        // The tip keeps 7 percent of the thickness.
        trunk.push_back({Vec3(lean.x, lean.y, part * height * 0.96f - 20), thickness * root * (1 - part * 0.93f)});
        // Added after the point is placed, so the foot stays where the tree stands. The lean grows
        // with the height: over six joints the parts add up to 2.5, so "leans": 0.4 moves the top
        // aside by a metre, besides what chance does.
        lean += Vec3(draw(-1, 1), draw(-1, 1), 0) * height * 0.018f +
                Vec3(kind.get("leans", 0.0f) * METRE, 0, 0) * part;
    }
    const auto on_trunk = [&trunk](float part) {
        // For part = 1 the joint would be 6, with none after it. Held at 5, the rest becomes 1 and
        // gives the last point.
        const size_t joint = std::min(size_t(part * JOINTS), size_t(JOINTS - 1));
        const float rest = part * JOINTS - float(joint);
        const Tree::Point &from = trunk[joint], &to = trunk[joint + 1];
        return Tree::Point{glm::mix(from.at, to.at, rest), glm::mix(from.radius, to.radius, rest)};
    };
    tree.add_wood(trunk, 8);

    // Light falls on the crown as on a body with round ends.
    const float round = std::min(kind.get("crown", 3.0f) * METRE, (1 - bare) * height / 2);
    const auto outwards = [&](Vec3 at) {
        // The nearest point on the crown's axis, between the middles of its round ends. `round` is
        // at most half the crown's height, so the lower bound never lies above the upper one,
        // which clamp() needs.
        const Vec3 heart = {0, 0, glm::clamp(at.z, bare * height + round, height - round)};
        return glm::normalize(at - heart + Vec3(0, 0, card));
    };

    // A bent limb; the leaves sit on its outer half.
    const auto limb = [&](Tree::Point from, Vec3 way, float length, int sides) {
        // Always four points, as leaves() reads the second and the fourth. Each is measured from
        // the start, along a way that has turned a little since the last.
        std::vector<Tree::Point> points = {from};
        for (int i = 1; i <= 3; ++i) {
            const float part = float(i) / 3;
            // Grows with the square of the part, so the limb bows. With "droops": 1, one of 400 cm
            // hangs a metre lower at its end.
            const Vec3 hanging = {0, 0, -droops * part * part * (length / 400)};
            points.push_back({from.at + way * length * part + hanging, from.radius * (1 - part * 0.9f)});
            way = glm::normalize(way + Vec3(draw(-0.2f, 0.2f), draw(-0.2f, 0.2f), draw(-0.1f, 0.25f)));
        }
        // Without sides there is no wood to see, but the leaves still need the points.
        if (sides) tree.add_wood(points, sides);
        return points;
    };
    const auto leaves = [&](const std::vector<Tree::Point>& on) {
        for (int i = 0; i < kind.get("cards", 3); ++i) {
            const Vec3 at = glm::mix(on[1].at, on[3].at, draw(0.1f, 1.1f)) +
                            Vec3(draw(-1, 1), draw(-1, 1), draw(-1, 1)) * card * 0.4f;
            tree.add_leaves(
                at,
                outwards(at),
                card * draw(0.75f, 1.15f),
                kind.get("hangs", false) ? draw(-0.25f, 0.25f) : draw(0, WHOLE_TURN)
            );
        }
    };
    const int twig_sides = kind.get("cards", 3) ? 0 : 3;  // nobody sees the wood for the leaves
    for (int i = 0; i < branches; ++i) {
        const float in_crown = (float(i) + draw(0.2f, 0.8f)) / float(branches);
        // Longest at `widest`, shorter towards both ends. With 0.5, a branch a quarter up has
        // 0.775 of the length, one at the middle all of it, and one near the top about a tenth.
        // in_crown stays between 0 and 1, so neither a `widest` of 0 nor one of 1 leads to a
        // division by zero.
        const float fullness = in_crown < widest ? 0.55f + 0.45f * in_crown / widest
                                                 : (1 - in_crown) / (1 - widest) * 0.9f + 0.1f;
        const float length = kind.get("crown", 3.0f) * METRE * fullness * draw(0.85f, 1.1f);
        const float around = float(i) * 2.4f + draw(-0.3f, 0.3f);
        const float rise = glm::radians(kind.get("rises", 30.0f) + 25 * in_crown + draw(-8, 8));
        const Vec3 way = {std::cos(around) * std::cos(rise), std::sin(around) * std::cos(rise), std::sin(rise)};
        Tree::Point from = on_trunk(glm::mix(bare, 0.95f, in_crown));
        from.radius = std::max(from.radius * kind.get("limbs", 0.5f), 1.5f);
        const std::vector<Tree::Point> branch = limb(from, way, length, 4);
        leaves(branch);
        for (int twig = 0; twig < twigs; ++twig) {
            // Twigs take turns between the first and the second third of the branch.
            const Tree::Point fork = branch[size_t(1 + twig % 2)];
            const Vec3 aside = glm::normalize(way + Vec3(draw(-0.9f, 0.9f), draw(-0.9f, 0.9f), draw(-0.2f, 0.6f)));
            leaves(limb({fork.at, fork.radius * 0.6f}, aside, length * draw(0.35f, 0.55f), twig_sides));
        }
    }
    // The last four points of the trunk, as many as a limb has.
    if (bare < 0.9f) leaves({trunk.end() - 4, trunk.end()});  // a palm has none below its top
    const int fronds = kind.get("fronds", 0);
    for (int i = 0; i < fronds; ++i) {  // the young ones stand upright
        const float around = float(i) * 2.4f + draw(-0.2f, 0.2f);
        // From 70 degrees down towards -15; of ten, the last is at -6.5, give or take 8.
        const float rise = glm::radians(glm::mix(70.0f, -15.0f, float(i) / float(fronds)) + draw(-8, 8));
        const Vec3 way = {std::cos(around) * std::cos(rise), std::sin(around) * std::cos(rise), std::sin(rise)};
        tree.add_frond(trunk.back().at, way, kind.get("crown", 3.0f) * METRE * draw(0.85f, 1.1f));
    }
    return tree;
}

// It stays on what is bright, as that looks up, and more of it on the upper twigs.
Image with_snow(Image leaves) {
    for (int y = 0; y < leaves.height; ++y)
        for (int x = 0; x < leaves.width; ++x) {
            const Color leaf = leaves.color(x, y);
            const float lower = float(y) / float(leaves.height);
            // Snow needs more brightness the lower it lies. In the top row it begins at a green of
            // 0.18 and is full at 0.34; near the bottom it begins only at about 0.38.
            const float white = smooth_step(0.18f + 0.2f * lower, 0.34f + 0.2f * lower, leaf.g);
            // The leaf's own alpha is kept, so its outline doesn't change.
            leaves.set_color(x, y, mixed(leaf, {0.9f, 0.94f, 1, leaf.a}, white * 0.9f));
        }
    return leaves;
}

}  // namespace

void put_trees(const ContentFolder& content, const Json& trees, const std::filesystem::path& pictures) {
    Json index = Json::object();
    u32 seed = 1;
    for (const auto& [name, kind] : trees.entries()) {
        const auto has = [&kind](std::string_view what) { return !kind[what].is_null(); };
        const bool wooden = has("arch") || (!has("sheets") && !has("bunches") && !has("blossoms"));
        // Only the chosen builder runs, so `seed` moves on for grown trees alone. A new one in the
        // list changes the seed of those behind it, while new flowers change none.
        const Tree tree = has("sheets")     ? sheets(kind)
                          : has("arch")     ? climbing(kind)
                          : has("bunches")  ? bunches(kind)
                          : has("blossoms") ? blooming(kind)
                                            : grown(kind, ++seed);
        std::string leaves = kind.get("leaves", name) + "_leaves.png";
        // Bark falls back to the name of the leaves, and that to the plant's own. A plant without
        // wood names its leaf picture here too.
        const std::string wood = wooden ? kind.get("bark", kind.get("leaves", name)) + "_bark.png" : leaves;
        if (kind.get("snow", false)) {
            // Read by the old name before `leaves` gets the new one. The snowy picture is stored
            // under the plant's own name, so that others which share the leaves stay green.
            const Image bare = decode_image(read_needed_file(pictures / leaves));
            leaves = name + "_leaves.png";
            content.put("Assets/Trees/" + leaves, encode_png(with_snow(bare)));
        }
        content.put("Assets/Trees/" + name + ".tree", tree.file());
        // The key is the path by which Things names the plant as its source, so both have to fill
        // TREE_PATH alike.
        index.set(fill_text(TREE_PATH, name), {{"bin", name + ".tree"}, {"rami", wood}, {"composita", leaves}});
    }
    content.put_json("Assets/Trees/alberi.json", index);
}

}  // namespace practice
