/*
 * Builds a small village as a scene for pictures: land, houses, trees, grass, walking figures,
 * light and a camera. Textures and meshes are computed from chance(), which keeps no state, so
 * each build comes out the same. Two functions tie the parts together: height_at() shapes the land
 * and sets things down on it, and path_at() colours the paths and keeps plants off them.
 * build_village() picks the light first, because the glow of the window panes goes into the
 * material of the houses.
 */
#include "tests/kit/village.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <numbers>

#include "engine/scene/model.h"
#include "tests/kit/figure_file.h"

namespace {

constexpr float PI = std::numbers::pi_v<float>;

// ---- Chance that is the same each time ----

float chance(int a, int b = 0) {
    // A hash instead of a generator: the result depends on the arguments alone, not on the order
    // of calls. The products may overflow, which wraps around for unsigned numbers. The low 16
    // bits are spread over 0 to 1, both ends included; chance(0, 0) is exactly 0.
    u32 mixed = u32(a) * 374761393u + u32(b) * 668265263u;
    mixed = (mixed ^ (mixed >> 13)) * 1274126177u;
    return float((mixed ^ (mixed >> 16)) & 0xffff) / 65535.0f;
}

float clouds(float x, float y) {  // from 0 to 1, without steps
    // floor() instead of a cast keeps the cells even below zero: -0.5 lies in cell -1, halfway
    // across.
    const float left = std::floor(x), top = std::floor(y);
    const auto at = [&](int i, int j) { return chance(int(left) + i, int(top) + j); };
    // Each whole-numbered corner has its own chance, and the place between is blended from four of
    // them. At x = 2.5 and a whole y, the result is the mean of the corners 2 and 3. smoothstep
    // flattens the blend at the corners, so no crease shows where cells meet.
    const float u = glm::smoothstep(0.0f, 1.0f, x - left), v = glm::smoothstep(0.0f, 1.0f, y - top);
    return glm::mix(glm::mix(at(0, 0), at(1, 0), u), glm::mix(at(0, 1), at(1, 1), u), v);
}

// ---- Textures ----

template <class Paint> std::shared_ptr<MaterialTexture> painted(int size, Paint paint) {
    // Row 0 is the top of the picture; quad() gives its upper edge the matching texture coordinate
    // 0.
    Image image(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) image.set_color(x, y, paint(x, y));
    return std::make_shared<MaterialTexture>(std::move(image));
}

// Alpha stays as it is, so shading never changes what is cut out.
Color shade(Color color, float light) { return {color.r * light, color.g * light, color.b * light, color.a}; }

// Rows of tiles, planks or stones: each has its own shade, and a dark gap below and beside it.
std::shared_ptr<MaterialTexture> rows(Color color, int rows, int columns, float variety) {
    return painted(128, [=](int x, int y) {
        // Whole pixels, so both counts must lie between 1 and 128. With 10 columns a tile is 12
        // pixels wide, and the 8 pixels left over form a narrow eleventh.
        const int height = 128 / rows, width = 128 / columns;
        // Odd rows are shifted by half a tile and wrap at the edge. With 4 columns a tile has 32
        // pixels: x = 120 in row 1 becomes 136, wraps to 8 and falls into column 0.
        const int row = y / height, moved = (x + row % 2 * width / 2) % 128, column = moved / width;
        const bool gap = y % height < 2 || moved % width < 1;
        const float grain = 0.93f + 0.07f * chance(x / 2, y);
        const float round = 0.85f + 0.15f * float(y % height) / float(height);
        // Variety is the most a tile can darken: 0.2 gives shades from 0.8 to 1. The gaps get one
        // fixed shade instead.
        return shade(color, (gap ? 0.55f : 1 - variety * chance(row, column)) * grain * round);
    });
}

std::shared_ptr<MaterialTexture> leaves() {
    return painted(128, [](int x, int y) {
        // Transparent, but green all the same: when the texture is filtered, the edges of the
        // leaves mix with green and get no dark rim.
        Color color = {0.3f, 0.45f, 0.12f, 0};
        for (int leaf = 0; leaf < 60; ++leaf) {
            // The root spreads the leaves evenly over the disc; without it they would crowd in the
            // middle.
            const float angle = chance(leaf, 3) * PI * 2, reach = std::sqrt(chance(leaf, 1)) * 50;
            const Vec2 from = Vec2(x, y) - Vec2(64 + std::cos(angle) * reach, 64 + std::sin(angle) * reach);
            const float turn = chance(leaf, 5) * PI;
            const float along = from.x * std::cos(turn) + from.y * std::sin(turn);
            const float across = from.y * std::cos(turn) - from.x * std::sin(turn);
            // An ellipse about 11 pixels long and 5.5 wide, each measured from its centre. Centres
            // lie at most 50 pixels from the middle, so leaves end at about 61 of 64 and are not
            // cut off at the edge of the sheet.
            if (along * along / 120 + across * across / 30 > 1) continue;
            // No break here: a later leaf covers an earlier one.
            color = shade({0.36f, 0.52f, 0.14f}, 0.75f + 0.4f * chance(leaf, 7) - std::abs(across) * 0.03f);
        }
        return color;
    });
}

std::shared_ptr<MaterialTexture> blades() {
    return painted(128, [](int x, int y) {
        Color color = {0.3f, 0.42f, 0.12f, 0};
        for (int blade = 0; blade < 16; ++blade) {
            const float up = float(127 - y) / 127, height = 0.5f + 0.5f * chance(blade, 1);
            // The feet stand 7 pixels apart, from 12 to 117. The lean grows with the square of the
            // height, up to 20 pixels to either side, so a blade starts upright and bends towards
            // its tip.
            const float middle = 12 + blade * 7 + (chance(blade, 2) - 0.5f) * 40 * up * up;
            // Half the width shrinks from 4.5 pixels at the foot to nothing at the tip.
            if (up < height && std::abs(float(x) - middle) < 4.5f * (1 - up / height))
                color = shade({0.42f, 0.56f, 0.18f}, 0.55f + 0.5f * up + 0.1f * chance(blade, 4));
        }
        return color;
    });
}

// ---- Shapes ----

struct Shape {
    Surface surface = {};

    // Four corners, counter-clockwise. A texture covers `size` times its own.
    void quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Vec2 size, Vec4 color = Vec4(1)) {
        // Corners are never shared between quads, so each keeps its own normal and edges stay
        // sharp.
        const u32 first = u32(surface.positions.size());
        // Taken from a, b and d only, which must not lie on one line. c may equal d: the second
        // triangle then has no area, and the quad is a plain triangle, as gables and pines use it.
        const Vec3 normal = glm::normalize(glm::cross(b - a, d - a));
        surface.positions.insert(surface.positions.end(), {a, b, c, d});
        surface.normals.insert(surface.normals.end(), 4, normal);
        surface.uv.insert(surface.uv.end(), {{0, size.y}, size, {size.x, 0}, {0, 0}});
        surface.colors.insert(surface.colors.end(), 4, color);
        for (const u32 corner : {0, 1, 2, 0, 2, 3}) surface.indices.push_back(first + corner);
    }
    // Five faces; the underside is left out. Low must be the smaller corner on each axis, or the
    // faces would point inwards. Texture sizes are in metres, so a texture repeats once a metre.
    void box(Vec3 low, Vec3 high) {
        const Vec3 size = high - low;
        const auto at = [&](int x, int y, int z) { return low + size * Vec3(x, y, z); };
        quad(at(0, 0, 1), at(1, 0, 1), at(1, 1, 1), at(0, 1, 1), {size.x, size.y});
        quad(at(1, 0, 0), at(0, 0, 0), at(0, 1, 0), at(1, 1, 0), {size.x, size.y});
        quad(at(1, 0, 1), at(1, 0, 0), at(1, 1, 0), at(1, 1, 1), {size.z, size.y});
        quad(at(0, 0, 0), at(0, 0, 1), at(0, 1, 1), at(0, 1, 0), {size.z, size.y});
        quad(at(0, 1, 1), at(1, 1, 1), at(1, 1, 0), at(0, 1, 0), {size.x, size.z});
    }
    // Moves the surface out, so it comes last and once for each shape.
    Surface with(standard_material look) {
        surface.material = make_material(std::move(look));
        return std::move(surface);
    }
};

// 8 m wide, 5 m deep, its door towards +z.
std::shared_ptr<Mesh> house(Color roof_color, Color pane_glow) {
    // One shape for each material, as a surface carries only one.
    Shape plaster, beams, stone, roof, panes;
    // The base reaches 2 m below the origin: the house stands level at the height of its centre,
    // and the ground may fall away beneath its corners.
    stone.box({-4.1f, -2, -2.6f}, {4.1f, 0.5f, 2.6f});
    stone.box({1.6f, 3, -0.5f}, {2.5f, 6.6f, 0.4f});
    plaster.box({-4, 0.5f, -2.5f}, {4, 3, 2.5f});
    for (const float side : {-1.0f, 1.0f}) {  // gables
        // The side also swaps front and back, which keeps the corners counter-clockwise seen from
        // outside at both ends.
        const Vec3 a = {side * 4, 3, side * 2.5f}, b = {side * 4, 3, side * -2.5f}, top = {side * 4, 5.6f, 0};
        plaster.quad(a, b, top, top, {5, 2.6f});
    }
    // The layers end at different depths so that no two faces flicker in the same plane: the wall
    // at 2.5, panes at 2.57, crossbeams at 2.59, posts at 2.6, and the door further down at 2.62.
    for (const float z : {-2.52f, 2.52f}) {
        for (const float x : {-4.0f, -2.0f, -0.75f, 0.75f, 2.0f, 4.0f})
            beams.box({x - 0.1f, 0.5f, z - 0.08f}, {x + 0.1f, 3, z + 0.08f});
        for (const float y : {0.5f, 1.2f, 2.85f}) beams.box({-4.1f, y, z - 0.07f}, {4.1f, y + 0.16f, z + 0.07f});
        for (const float x : {-3.0f, -1.4f, 1.4f, 3.0f})
            panes.box({x - 0.35f, 1.55f, z - 0.05f}, {x + 0.35f, 2.4f, z + 0.05f});
    }
    beams.box({-0.65f, 0.1f, 2.4f}, {0.65f, 2.5f, 2.62f});
    for (const float x : {-4.0f, 4.0f})
        for (const float z : {-2.5f, 0.0f, 2.5f}) beams.box({x - 0.1f, 0.5f, z - 0.1f}, {x + 0.1f, 3, z + 0.1f});
    for (const float side : {-1.0f, 1.0f}) {
        // The side flips x and z together, which is half a turn and no mirroring, so both halves
        // of the roof face outwards with the same order of corners.
        const Vec3 a = {-4.7f * side, 2.5f, 3.2f * side}, b = {4.7f * side, 2.5f, 3.2f * side};
        const Vec3 c = {4.7f * side, 5.8f, 0}, d = {-4.7f * side, 5.8f, 0};
        roof.quad(a, b, c, d, {4, 2});
        const Vec3 thick = {0, -0.18f, 0};
        // The underside has its corners in reverse to face down, and a dark colour in place of the
        // missing light.
        roof.quad(b + thick, a + thick, d + thick, c + thick, {4, 2}, {0.3f, 0.3f, 0.3f, 1});
        roof.quad(a + thick, b + thick, b, a, {4, 0.1f});
        roof.quad(b + thick, c + thick, c, b, {2, 0.1f});
        roof.quad(d + thick, a + thick, a, d, {2, 0.1f});
    }
    return make_mesh({
        plaster.with({.color = {0.86f, 0.8f, 0.68f}}),
        beams.with({.texture = rows({0.42f, 0.27f, 0.16f}, 4, 1, 0.2f)}),
        stone.with({.texture = rows({0.6f, 0.58f, 0.55f}, 6, 4, 0.35f)}),
        roof.with({.texture = rows(roof_color, 8, 10, 0.4f)}),
        panes.with({.color = {0.35f, 0.28f, 0.2f}, .emission = pane_glow}),
    });
}

// Cards all over a ball of leaves; they are lit as if the ball were round.
std::shared_ptr<Mesh> tree(int seed) {
    Shape trunk, crown;
    for (int side = 0; side < 7; ++side) {
        const auto at = [side](int step, float radius, float y) {
            const float angle = float(side + step) * 2 * PI / 7;
            return Vec3(std::cos(angle) * radius, y, -std::sin(angle) * radius);
        };
        // The trunk starts half a metre below the origin, so that no gap opens on a slope.
        trunk.quad(at(0, 0.36f, -0.5f), at(1, 0.36f, -0.5f), at(1, 0.2f, 3.6f), at(0, 0.2f, 3.6f), {0.4f, 2});
    }
    for (int card = 0; card < 230; ++card) {
        const float height = chance(card, seed) * 2 - 1, turn = chance(card, seed + 1) * 2 * PI;
        // A height drawn evenly from -1 to 1, with the radius that fits it, spreads the cards
        // evenly over the ball instead of crowding them at its poles. Reach runs from 0.6 to 1, so
        // the core stays empty.
        const float flat = std::sqrt(1 - height * height), reach = 0.6f + 0.4f * std::sqrt(chance(card, seed + 2));
        const Vec3 outwards = {std::cos(turn) * flat, height, std::sin(turn) * flat};
        // Read from the direction, so neighbouring cards move in or out together and the crown
        // gets lumps instead of noise.
        const float lumpy = 0.85f + 0.4f * clouds(outwards.x * 2 + 9, outwards.y * 2 + outwards.z * 2 + float(seed));
        const Vec3 middle = Vec3(0, 4.8f, 0) + outwards * Vec3(2.3f, 1.9f, 2.3f) * reach * lumpy;
        const Vec3 tilted = glm::normalize(outwards + Vec3(chance(card, 5), chance(card, 6), chance(card, 7)) - 0.5f);
        const Quat turned = facing(tilted) * turn_z(chance(card, 8) * PI);
        const Vec3 right = turned * Vec3(0.8f, 0, 0), up = turned * Vec3(0, 0.8f, 0);
        // Shade painted into the corners: a card at the very top and outside gets 1, one at the
        // bottom with a reach of 0.6 about 0.47.
        const float inner = 0.35f + 0.65f * reach * reach * (0.75f + 0.25f * height);
        const Vec4 color = Vec4(Vec3(inner), 1);
        crown.quad(middle - right - up, middle + right - up, middle + right + up, middle - right + up, {1, 1}, color);
        // Replaces the flat normals that quad() has just added; this must follow each quad
        // directly, since it takes the last four.
        std::fill_n(crown.surface.normals.end() - 4, 4, glm::normalize(outwards + Vec3(0, 0.3f, 0)));
    }
    // Both faces are seen, and both lit alike: the same cards once more from behind, with the same normals.
    Surface& cards = crown.surface;
    // The count is taken before the loop: the list grows inside it, and a live size would never be
    // reached.
    for (size_t i = 0, count = cards.indices.size(); i < count; i += 3)
        cards.indices.insert(cards.indices.end(), {cards.indices[i], cards.indices[i + 2], cards.indices[i + 1]});
    // Painted once and shared by later trees, as it doesn't depend on the seed.
    static const auto sheet = leaves();
    return make_mesh({
        trunk.with({.texture = rows({0.4f, 0.3f, 0.2f}, 2, 10, 0.4f)}),
        crown.with({.alpha = Alpha::cut_out, .texture = sheet}),
    });
}

std::shared_ptr<Mesh> pine() {
    Shape shape;
    for (int tier = 0; tier < 8; ++tier)
        for (int side = 0; side < 14; ++side) {
            const auto at = [&](int step) {
                const float angle = float(side + step) * 2 * PI / 14 + float(tier);
                // Odd corners reach out fully and hang 0.4 m lower, even ones stop at 0.62 of
                // that, which makes a jagged skirt. The number of sides must stay even, or the
                // last corner wouldn't meet the first. The reach shrinks from 2.2 m to 0.38 m at
                // the eighth tier.
                const float reach = (2.2f - 0.26f * float(tier)) * ((side + step) % 2 ? 1 : 0.62f);
                const float y = 1 + 0.95f * float(tier) - ((side + step) % 2 ? 0.4f : 0);
                return Vec3(std::cos(angle) * reach, y, -std::sin(angle) * reach);
            };
            // The first tier peaks at 3.1 m while the second starts at about 1.95 m, so they
            // overlap and need no trunk between them.
            const Vec3 top = {0, 3.1f + 0.98f * float(tier), 0};
            shape.quad(at(0), at(1), top, top, {1, 1}, Vec4(Vec3(0.6f + 0.05f * float(tier)), 1));
        }
    return make_mesh({shape.with({.two_sided = true, .color = {0.2f, 0.33f, 0.2f}})});
}

std::shared_ptr<Mesh> tufts() {  // on a square of 6 m
    Shape shape;
    for (int tuft = 0; tuft < 150; ++tuft) {
        // The foot sits 6 cm below the origin, so the cards don't hover on uneven ground.
        const Vec3 foot = {chance(tuft, 31) * 6 - 3, -0.06f, chance(tuft, 32) * 6 - 3};
        const float size = 0.22f + 0.14f * chance(tuft, 33);
        for (int card = 0; card < 2; ++card) {
            // Two cards crossed at a right angle, so a tuft never vanishes when seen edge-on.
            const float turn = chance(tuft, 34) * PI + float(card) * PI / 2;
            const Vec3 right = Vec3(std::cos(turn), 0, std::sin(turn)) * size * 1.3f, up = {0, size * 1.5f, 0};
            shape.quad(foot - right, foot + right, foot + right + up, foot - right + up, {1, 1});
            std::fill_n(shape.surface.normals.end() - 4, 4, UP);  // lit like the ground
        }
    }
    Surface& cards = shape.surface;
    // Both faces are needed here too, as with the crown of a tree.
    for (size_t i = 0, count = cards.indices.size(); i < count; i += 3)
        cards.indices.insert(cards.indices.end(), {cards.indices[i], cards.indices[i + 2], cards.indices[i + 1]});
    return make_mesh({shape.with({.alpha = Alpha::cut_out, .texture = blades()})});
}

// ---- The land ----

float path_at(Vec2 place) {  // 1 where people walk
    // A round place about (0, -2): full within 6 m, gone at 9 m. The clouds add up to 3 m to the
    // distance, which frays its edge.
    const float square = 1 -
                         glm::smoothstep(6.0f, 9.0f, glm::length(place - Vec2(0, -2)) + 3 * clouds(place.x, place.y));
    // The distance from a winding line along z, which swings 3 m to either side. The road is full
    // below 1.8 and gone from 3.2.
    const float road = std::abs(place.x - 3 * std::sin(place.y * 0.12f)) +
                       1.5f * clouds(place.x * 0.7f, place.y * 0.7f);
    return std::max(square, 1 - glm::smoothstep(1.8f, 3.2f, road));
}

float height_at(Vec2 place) {
    // Keeps the village nearly flat: within 35 m of the middle only the small bumps of up to 0.5 m
    // remain, and from 95 m the hills have their full height, at most 26 times 1.35, about 35 m.
    const float far = glm::smoothstep(35.0f, 95.0f, glm::length(place));
    const float hills = clouds(place.x * 0.035f + 7, place.y * 0.035f) +
                        0.35f * clouds(place.x * 0.11f, place.y * 0.11f);
    return far * hills * 26 + 0.5f * clouds(place.x * 0.1f, place.y * 0.1f);
}

std::shared_ptr<Mesh> land() {
    constexpr int POINTS = 161;
    constexpr float STEP = 1.5f;
    Surface ground;
    for (int i = 0; i < POINTS * POINTS; ++i) {
        // 161 points at 1.5 m make a square of 240 m, from -120 to 120, with point 80 at the
        // middle. An odd number of points is what puts one there.
        const Vec2 place = (Vec2(i % POINTS, i / POINTS) - float(POINTS / 2)) * STEP;
        // The two places lie 1 m apart, so the difference is the fall per metre and fits the 1 of
        // the normal's height. It comes from height_at() and not from the triangles, so light runs
        // smoothly across them.
        const auto slope = [&](Vec2 way) { return height_at(place - way) - height_at(place + way); };
        const Vec3 normal = glm::normalize(Vec3(slope({0.5f, 0}), 1, slope({0, 0.5f})));
        const float dry = clouds(place.x * 0.15f, place.y * 0.15f);
        const Vec3 grass = glm::mix(Vec3(0.12f, 0.22f, 0.035f), Vec3(0.2f, 0.27f, 0.06f), dry);
        Vec3 color = glm::mix(grass, Vec3(0.36f, 0.25f, 0.15f), path_at(place));
        // Rock is full from a slope of about 44 degrees and gone below about 31. It is mixed in
        // last, so it also covers paths.
        color = glm::mix(Vec3(0.3f, 0.29f, 0.27f), color, glm::smoothstep(0.72f, 0.86f, normal.y));  // steep: rock
        ground.positions.push_back({place.x, height_at(place), place.y});
        ground.normals.push_back(normal);
        ground.uv.push_back(place / 3.0f);
        ground.colors.push_back(Vec4(color, 1));
    }
    for (u32 i = 0; i < POINTS * (POINTS - 1); ++i) {
        // The last point of a row has no neighbour to its right; without this, triangles would
        // stretch back across the whole land. The loop leaves out the last row for the same
        // reason.
        if (i % POINTS == POINTS - 1) continue;
        const u32 below = i + POINTS;
        ground.indices.insert(ground.indices.end(), {i, below, i + 1, i + 1, below, below + 1});
    }
    // Grey only, between 0.75 and 1, so the hue is left to the colours of the corners.
    const auto grain = painted(128, [](int x, int y) {
        return shade({1, 1, 1}, 0.75f + 0.13f * chance(x, y) + 0.12f * chance(x / 3, y / 3));
    });
    ground.material = make_material(standard_material{.texture = grain});
    return make_mesh({std::move(ground)});
}

// Sets a mesh down with its origin at the height of the ground there. Only the turn about the
// upright axis is given, so things stay level on slopes.
MeshNode& stand(Node& world, const std::shared_ptr<Mesh>& mesh, Vec2 place, float turn = 0, float size = 1) {
    return world.add(mesh_node{
        .position = {place.x, height_at(place), place.y},
        .rotation = turn_y(turn),
        .scale = Vec3(size),
        .mesh = mesh,
    });
}

void build_things(Node& world, Color pane_glow) {
    world.add(mesh_node{.casts_shadow = false, .mesh = land()});
    // Ten houses share these two meshes; only their places and turns differ.
    const auto red = house({0.66f, 0.3f, 0.2f}, pane_glow), slate = house({0.42f, 0.47f, 0.52f}, pane_glow);
    struct Home {
        Vec2 place;
        float turn;
    };
    const Home homes[] = {
        {{-11, -9}, 0.45f},
        {{4, -17}, -0.1f},
        {{15, -9}, -0.8f},
        {{-15, 5}, 1.4f},
        {{17, 6}, -1.6f},
        {{-9, -26}, 0.2f},
        {{16, -28}, -0.4f},
        {{-26, -16}, 0.7f},
        {{29, -14}, -0.9f},
        {{-27, 2}, 1.5f},
    };
    for (size_t i = 0; i < std::size(homes); ++i) stand(world, i % 3 == 1 ? slate : red, homes[i].place, homes[i].turn);
    // Checks the distance to the centres of the houses, not to their walls, so the room must
    // include half a house.
    const auto clear = [&](Vec2 place, float room) {
        for (const Home& home : homes)
            if (glm::distance(place, home.place) < room) return false;
        return path_at(place) < 0.1f;
    };

    const std::shared_ptr<Mesh> trees[] = {tree(3), tree(11)}, needles = pine(), grass = tufts();
    // Placed by hand and not checked, unlike the scattered ones below.
    stand(world, trees[0], {-4.5f, -13.5f}, 0, 1.1f);
    stand(world, trees[1], {10.5f, -14}, 0, 1.2f);
    for (int i = 0; i < 260; ++i) {
        // From -105 to 105, which stays 15 m inside the edge of the land.
        const Vec2 place = Vec2(chance(i, 21), chance(i, 22)) * 210.0f - 105.0f;
        const float away = glm::length(place), size = 0.8f + 0.6f * chance(i, 23);
        // Skipped places aren't drawn again, so fewer than 260 trees stand in the end.
        if (away < 18 || !clear(place, 8)) continue;
        stand(world, away > 45 ? needles : trees[i % 2], place, float(i), size);
    }
    for (int i = 0; i < 15 * 15; ++i) {
        // A grid from -35 to 35 m in steps of 5. The patches are 6 m wide, so they overlap and
        // hide the grid.
        const Vec2 place = (Vec2(i % 15, i / 15) - 7.0f) * 5.0f;
        if (clear(place, 6)) stand(world, grass, place, float(i)).casts_shadow = false;
    }
}

void add_people(Node& world) {
    const auto model = read_model(figure_file(), "figure.glb");
    // Set before the figures are made from the model, so that they walk on instead of stopping
    // after one round.
    model->clips->find("walk")->loops = true;
    for (int i = 0; i < 9; ++i) {
        // A spiral about the middle of the square: the first figure stands at (0, -2), and each
        // next one is 2.4 radians further round and further out, which keeps them apart without a
        // check.
        const Vec2 place = {
            std::sin(float(i) * 2.4f) * (1.5f + 0.6f * float(i)),
            -2 - std::cos(float(i) * 2.4f) * 0.6f * float(i)};
        Node3D& figure = world.add(model->instance());
        figure.position = {place.x, height_at(place), place.y};
        figure.rotation = turn_y(float(i) * 1.7f);
        figure.descendant<AnimationPlayer>()->play("walk");
        // Sought after the start, each to its own place in the first second, so the figures don't
        // walk in step.
        figure.descendant<AnimationPlayer>()->seek(chance(i, 9));
    }
}

// ---- The light ----

struct Light {
    environment around;
    directional_light sun;
    float pitch;  // degrees; below 0 the sun is up
    Color panes;
};

Light light_of(Daytime daytime) {
    constexpr SunShadow SHADOW = {.on = true, .distance = 120, .splits = {0.1f, 0.3f, 0.6f}, .blended = true};
    const Finish film =
        {.tones = Finish::Tones::filmic, .exposure = 1.15f, .white = 6, .contrast = 1.05f, .saturation = 1.1f};
    const Color haze = {0.7f, 0.78f, 0.88f};
    const Fog air = {.on = true, .color = haze, .density = 0.0012f, .aerial_perspective = 0.4f, .sky_affect = 0.5f};
    // The clear day is the base. Dusk and night change parts of it, and a daytime without a branch
    // below keeps it whole.
    Light light = {
        .around = {.sky = GradientSky(), .ambient_energy = 0.6f, .ambient_from_sky = 1, .fog = air, .finish = film},
        .sun = {.color = {1, 0.96f, 0.9f}, .energy = 1.5f, .shadow = SHADOW},
        .pitch = -42,
        .panes = {0.1f, 0.07f, 0.03f},
    };
    // Refers into the environment, so it is only good while that still holds this sky: the fog
    // branch replaces the environment and must not use it.
    GradientSky& sky = std::get<GradientSky>(light.around.sky);
    if (daytime == Daytime::dusk) {
        sky = {.top = {0.24f, 0.22f, 0.42f}, .horizon = {0.88f, 0.48f, 0.3f}, .ground_horizon = {0.4f, 0.27f, 0.25f}};
        light.around.fog.color = {0.6f, 0.4f, 0.34f};
        light.around.fog.sun_scatter = 0.3f;
        light.around.finish.glow = {.on = true, .intensity = 0.5f};
        light.sun.color = {1, 0.62f, 0.36f};
        light.pitch = -12;
        light.panes = {1, 0.68f, 0.3f};
    } else if (daytime == Daytime::night) {
        sky = {.top = {0.07f, 0.08f, 0.17f}, .horizon = {0.14f, 0.15f, 0.25f}, .ground_horizon = {0.1f, 0.1f, 0.14f}};
        // Has to follow the line above, which replaces the whole sky.
        sky.glow_angle = 4;
        light.around.fog.color = {0.12f, 0.13f, 0.22f};
        light.around.finish.glow = {.on = true, .intensity = 0.6f, .threshold = 0.7f};
        light.around.finish.exposure = 1.6f;
        light.sun.color = {0.4f, 0.48f, 0.7f};
        light.sun.energy = 0.35f;
        light.pitch = -35;
        light.panes = {1, 0.68f, 0.3f};
    } else if (daytime == Daytime::fog) {
        // A fresh environment: the sky and the film finish of the day are gone with it, and a
        // plain background in the colour of the fog lets distant things fade out without an
        // outline.
        light.around = {
            .background = {0.74f, 0.76f, 0.77f},
            .ambient = {0.62f, 0.65f, 0.68f},
            .fog = {.on = true, .color = {0.74f, 0.76f, 0.77f}, .begin = 4, .end = 48},
        };
        light.sun.energy = 0.5f;
        light.sun.shadow.opacity = 0.5f;
    }
    return light;
}

void light_lamps(Node& world) {
    // Each lamp hangs 2.2 m above the ground at its own place.
    for (const Vec2& place : {Vec2(-7.6f, -5.6f), Vec2(3.6f, -13), Vec2(11.4f, -5.8f), Vec2(-1, -3)})
        world.add(lamp{
            .position = {place.x, height_at(place) + 2.2f, place.y},
            .color = {1, 0.66f, 0.35f},
            .energy = 2.5f,
            .range = 9,
        });
}

}  // namespace

Village build_village(Node& world, Daytime daytime) {
    const Light light = light_of(daytime);
    // Needs the light's pane colour, so it can't come before light_of().
    build_things(world, light.panes);
    add_people(world);
    if (daytime == Daytime::night || daytime == Daytime::dusk) light_lamps(world);
    Environment& around = world.add<Environment>(light.around);
    DirectionalLight& sun = world.add<DirectionalLight>(light.sun);
    // The pitch is applied first and the turn about the upright axis second; the other way round,
    // the turn would tilt the sun sideways. At dusk it stands low, at 12 degrees, and shines from
    // another side.
    sun.rotation = turn_y(glm::radians(daytime == Daytime::dusk ? 200.0f : 40.0f)) * turn_x(glm::radians(light.pitch));
    Camera& eye = world.add(camera{.position = {-1, 3.4f, 10}, .field_of_view = 55, .near = 0.2f, .far = 400});
    // Turns the camera from where it stands, so its position has to be set before. Its height of
    // 3.4 m is absolute, which works because the ground here rises to at most 0.5 m.
    eye.look_at({1, 1.9f, -6});
    return {around, sun, eye};
}
