#include "practice/maker/grounds.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/core/turn.h"
#include "engine/data/image_files.h"
#include "engine/text/fill.h"
#include "practice/maker/grid.h"
#include "practice/maker/noise.h"

namespace practice {

namespace {

constexpr int SIDE = 512;
constexpr int PERIOD = 8;  // a picture is so many units wide

// Asks `visit` for each cell around `at`, where every cell holds something at a place of its own. The picture is
// `across` cells wide.
template <class Visit> void around(Vec2 at, int reach, int across, u32 seed, const Visit& visit) {
    const glm::ivec2 middle = glm::floor(at);
    for (int y = -reach; y <= reach; ++y)
        for (int x = -reach; x <= reach; ++x) {
            const glm::ivec2 cell = middle + glm::ivec2(x, y);
            const auto draw = [&](u32 what) { return chance(cell, seed + what, across); };
            visit(at - (Vec2(cell) + Vec2(draw(0), draw(1))), draw);
        }
}

// All patterns go from 0, deep and dark, to 1.
float grains(Vec2 at, u32 seed) {
    float ground = 0.42f + 0.35f * layered_noise(at, seed, PERIOD) + 0.3f * noise(at * 16.0f, seed + 9, PERIOD * 16);
    around(at * 5.0f, 1, PERIOD * 5, seed + 10, [&](Vec2 from, const auto& draw) {
        const float size = 0.42f * draw(2) * draw(2);  // few pebbles are large
        const float distance = glm::length(from * Vec2(1, 1 + 0.6f * draw(3)));
        if (distance < size) ground = 0.5f + 0.4f * draw(4) - 0.35f * distance / size + 0.25f * (-from.x - from.y);
        else ground -= 0.3f * smooth_step(size * 1.7f, size, distance);
    });
    around(at * 1.5f, 1, PERIOD * 3 / 2, seed + 20, [&](Vec2 from, const auto& draw) {  // and some as large as a fist
        if (draw(2) > 0.3f) return;
        const float size = 0.07f + 0.1f * draw(3);
        const float distance = glm::length(from * Vec2(1 + 0.5f * draw(4), 1 + 0.5f * draw(5)));
        if (distance < size) ground = 0.8f + 0.3f * draw(6) - 0.3f * distance / size - 1.2f * (from.x + from.y);
        else ground -= 0.35f * smooth_step(size * 1.6f, size, distance);
    });
    return ground;
}

// Leaves that have fallen one on the other: broad, with a rib, and some of them bright.
float leaves(Vec2 at, u32 seed) {
    float seen = 0.15f + 0.15f * layered_noise(at, seed, PERIOD);
    float top = 0;
    for (u32 layer = 0; layer < 2; ++layer)
        around(at * 3.0f, 1, PERIOD * 3, seed + 10 * (layer + 1), [&](Vec2 from, const auto& draw) {
            if (draw(2) < top) return;
            const float turn = 6.28f * draw(3), c = std::cos(turn), s = std::sin(turn);
            const float along = (from.x * c + from.y * s) / (0.3f + 0.15f * draw(4));
            const float aside = std::abs(from.y * c - from.x * s) / (0.12f + 0.08f * draw(5));
            if (std::abs(along) > 1 || aside > 1 - along * along) return;
            top = draw(2);
            seen = 0.25f + 0.6f * draw(6) * draw(6) + 0.12f * aside + (aside < 0.12f ? 0.12f : 0.0f) + 0.08f * along;
        });
    return seen;
}

// Of the blades that cover a place, one sees the topmost. They are dark at the root, and the shorter the more CELLS
// there are in a unit.
template <int CELLS> float blades(Vec2 at, u32 seed) {
    const float patch = layered_noise(at, seed, PERIOD, 3);
    const float clump = smooth_step(-0.35f, 0.4f, layered_noise(at * 1.5f, seed + 5, PERIOD * 3 / 2, 2));
    float seen = 0.1f + 0.15f * patch;
    float top = 0;
    for (u32 layer = 0; layer < 3; ++layer)
        around(at * float(CELLS), 2, PERIOD * CELLS, seed + 10 * (layer + 1), [&](Vec2 from, const auto& draw) {
            if (draw(2) < top) return;
            const Vec2 along = glm::normalize(Vec2(draw(3), draw(7)) - 0.5f);
            const float length = 1.1f + 0.8f * draw(4);
            const float part = glm::dot(from, along) / length;
            const float bend = 0.35f * (draw(5) - 0.5f) * part * part;
            const float aside = std::abs(along.x * from.y - along.y * from.x - bend);
            if (part < 0 || part > 1 || aside > 0.2f * (1 - part * part)) return;
            top = draw(2);
            seen = 0.2f + 0.45f * part + 0.3f * draw(6) * top + 0.15f * patch;
        });
    return seen * (0.72f + 0.5f * clump);
}

// A lawn as one would paint it: soft tufts, each a fan of blades that are combed the same way as their neighbours, and
// hardly any contrast but between clumps.
float lawn(Vec2 at, u32 seed) {
    constexpr int CELLS = 4, BLADES = 7;
    const auto clump = [&](Vec2 there) { return smooth_step(-0.45f, 0.45f, layered_noise(there, seed, PERIOD, 2)); };
    float seen = 0.25f + 0.2f * clump(at);
    float top = 0;
    for (u32 layer = 0; layer < 3; ++layer)
        around(at * float(CELLS), 2, PERIOD * CELLS, seed + 10 * (layer + 1), [&](Vec2 from, const auto& draw) {
            if (draw(2) < top) return;
            const Vec2 root = at - from / float(CELLS);
            const float combed = 4 * noise(root * 0.5f, seed + 5, PERIOD / 2) + 0.9f * (draw(3) - 0.5f);
            const float angle = std::remainder(std::atan2(from.y, from.x) - combed, WHOLE_TURN) / 0.9f;  // in the fan
            if (std::abs(angle) > 1) return;
            const float in_fan = (angle + 1) / 2 * BLADES, blade = std::floor(in_fan);
            const float aside = std::abs(in_fan - blade - 0.5f) * 2;
            const float own = glm::fract(blade * 0.618f + draw(4));
            const float length = (1.1f + 0.7f * own) * (1 - 0.35f * angle * angle);
            const float part = glm::length(from) / length;
            if (part > 1 - 0.75f * aside * aside) return;
            top = draw(2);
            seen = 0.2f + 0.22f * clump(root) + 0.34f * part + 0.12f * own - 0.05f * aside;
        });
    return seen;
}

// Stones with seams between them.
float stones(Vec2 at, u32 seed) {
    constexpr int ACROSS = PERIOD * 3 / 2;
    const Vec2 bent = 0.2f * Vec2(noise(at * 2.0f, seed, PERIOD * 2), noise(at * 2.0f, seed + 1, PERIOD * 2));
    float nearest = 9, second = 9, tone = 0;
    around(at * 1.5f + bent, 2, ACROSS, seed + 2, [&](Vec2 from, const auto& draw) {
        const float distance = glm::length(from);
        if (distance < nearest) second = std::exchange(nearest, distance), tone = draw(2);
        else second = std::min(second, distance);
    });
    const float worn = 0.16f * layered_noise(at * 3.0f, seed + 4, PERIOD * 3);
    return 0.15f + (0.5f + 0.3f * tone) * smooth_step(0.02f, 0.2f, second - nearest) + worn;
}

// Small stones, set in bows by hand and worn round; here and there one has sunk.
float setts(Vec2 at, u32 seed) {
    constexpr int BOWS = 3, ACROSS = PERIOD * 5 / 2;
    const float along = glm::fract(at.x * float(BOWS) / float(PERIOD)) * 2 - 1;
    const Vec2 laid = at * 2.5f + Vec2(0, 0.7f * (1 - along * along)) + 0.2f * noise(at, seed, PERIOD);
    float nearest = 9, second = 9, tone = 0;
    around(laid, 2, ACROSS, seed + 2, [&](Vec2 from, const auto& draw) {
        const Vec2 calmer = from + 0.6f * (Vec2(draw(0), draw(1)) - 0.5f);  // than chance alone would have them
        const float distance = glm::length(calmer);
        if (distance < nearest) second = std::exchange(nearest, distance), tone = draw(2);
        else second = std::min(second, distance);
    });
    const float worn = layered_noise(at, seed + 4, PERIOD);
    const float seam = 1 - smooth_step(0, 0.2f, second - nearest);
    const float filled = 0.45f + 0.4f * smooth_step(-0.25f, 0.3f, worn);  // with what the water has left
    const float top = 0.5f + 0.14f * tone - (tone < 0.05f ? 0.1f : 0.0f) - 0.16f * nearest * nearest;
    const float rough = 0.14f * worn + 0.05f * noise(at * 16.0f, seed + 5, PERIOD * 16);
    return glm::mix(top, 0.06f + 0.5f * filled * top, seam) + rough;
}

// Rough rock with cracks through it.
float crags(Vec2 at, u32 seed) {
    const float bend = layered_noise(at, seed, PERIOD);
    const float crack = std::abs(noise(at + 0.4f * bend, seed + 10, PERIOD) + 0.3f * bend);
    const float rough = layered_noise(at * 3.0f, seed + 20, PERIOD * 3);
    return 0.3f + 0.3f * smooth_step(0, 0.07f, crack) + 0.3f * bend + 0.4f * rough;
}

// What the wind leaves on sand and snow: waves with a long side and a steep one, which end here and there. They are the
// same on all grounds, so that they go on where people have walked.
float ripples(Vec2 at, u32) {
    constexpr u32 WIND = 400;
    const float bend = layered_noise(at, WIND, PERIOD, 3);
    const float wave = glm::fract(at.y * 1.5f + at.x * 0.25f + 0.7f * bend);
    const float height = smooth_step(0, 0.7f, wave) * smooth_step(1, 0.7f, wave);
    const float strength = 0.3f + 0.2f * noise(at, WIND + 10, PERIOD);
    return 0.4f + strength * (height - 0.3f) + 0.1f * bend + 0.14f * noise(at * 24.0f, WIND + 11, PERIOD * 24);
}

// Where somebody has walked: the same ground with flatter waves, and the prints of one foot before the other. He goes
// two steps down for each one to the side, so that his track goes on where the picture repeats. The `light` has to be
// that of the untrodden ground, and the `dark` as much darker than that one's as that is darker than its light.
float footprints(Vec2 at, u32 seed) {
    constexpr int STEPS = 4;
    constexpr float APART = float(PERIOD) / 2.236f;  // so far tracks lie from each other, and from their own repeat
    const Vec2 part = at / float(PERIOD);
    const float from_track = 2 * part.x - part.y, on_track = (part.x + 2 * part.y) * STEPS;
    const float aside = (from_track - std::round(from_track)) * APART + 0.12f * noise(at * 0.5f, seed, PERIOD / 2);
    float print = 0, rim = 0;
    for (const float step : {std::floor(on_track) - 1, std::floor(on_track), std::floor(on_track) + 1}) {
        const float side = int(step) % 2 ? 1.0f : -1.0f;
        const float forth = (on_track - step - 0.5f) * APART / STEPS;
        const float across = aside - side * (0.21f + 0.12f * forth);  // toes point outwards
        const float narrow = 0.12f + 0.03f * smooth_step(0, -0.2f, forth);
        const float far = glm::length(Vec2(across / narrow, forth / 0.3f));
        print = std::max(print, smooth_step(1.15f, 0.55f, far));
        rim = std::max(rim, smooth_step(1.7f, 1.25f, far) * smooth_step(0.95f, 1.2f, far));
    }
    constexpr float USUAL = 0.4f;  // of the ripples
    const float ground = glm::mix(USUAL, ripples(at, seed), 0.7f);
    return 0.5f + 0.5f * ground - 0.42f * print + 0.1f * rim * (1 - print);
}

// Small things that lie on a ground, in patches: 1 where there is one.
float specks(Vec2 at, u32 seed) {
    const float patch = smooth_step(-0.3f, 0.4f, layered_noise(at, seed, PERIOD, 3));
    float seen = 0;
    around(at * 9.0f, 1, PERIOD * 9, seed + 10, [&](Vec2 from, const auto& draw) {
        if (draw(2) > 0.2f + 0.6f * patch) return;
        const float size = 0.25f + 0.3f * draw(3);
        seen = std::max(seen, (0.4f + 0.6f * draw(4)) * smooth_step(size, size * 0.4f, glm::length(from)));
    });
    return seen;
}

// Straw that carts have lost, in patches: 1 where a stalk lies.
float straws(Vec2 at, u32 seed) {
    const float patch = smooth_step(-0.05f, 0.35f, layered_noise(at, seed, PERIOD, 2));
    float seen = 0;
    around(at * 2.5f, 1, PERIOD * 5 / 2, seed + 10, [&](Vec2 from, const auto& draw) {
        if (draw(2) > 0.05f + 0.6f * patch) return;
        const float turn = WHOLE_TURN * draw(3), c = std::cos(turn), s = std::sin(turn);
        const float along = (from.x * c + from.y * s) / (0.22f + 0.28f * draw(4));
        const float aside = std::abs(from.y * c - from.x * s - 0.12f * (draw(5) - 0.5f) * along * along);
        if (std::abs(along) < 1) seen = std::max(seen, (0.55f + 0.45f * draw(6)) * smooth_step(0.06f, 0.025f, aside));
    });
    return seen;
}

using Pattern = float (*)(Vec2 at, u32 seed);
const std::map<std::string, Pattern> PATTERNS = {
    {"grains", grains},
    {"blades", blades<6>},
    {"short blades", blades<11>},
    {"lawn", lawn},
    {"leaves", leaves},
    {"ripples", ripples},
    {"stones", stones},
    {"setts", setts},
    {"crags", crags},
    {"footprints", footprints},
};

std::vector<float> drawn(const std::string& name, u32 seed) {
    const auto pattern = PATTERNS.find(name);
    if (pattern == PATTERNS.end()) throw Mistake("there is no pattern \"" + name + "\" for grounds");
    return grid({SIDE, SIDE}, [&](Vec2 pixel) {
        return glm::clamp(pattern->second(pixel * float(PERIOD) / float(SIDE), seed), 0.0f, 1.0f);
    });
}

Image colored(const std::vector<float>& heights, const Json& ground, u32 seed) {
    const Vec3 dark = ground.get("dark", Vec3()), light = ground.get("light", Vec3(1));
    const Json sprinkled = ground["specks"], strewn = ground["straws"];
    Image image(SIDE, SIDE, Pixels::rgb8);
    for (size_t i = 0; i < heights.size(); ++i) {
        const Vec2 at = Vec2(i % SIDE, i / SIDE) * float(PERIOD) / float(SIDE);
        Vec3 color = glm::mix(dark, light, heights[i]);
        if (!sprinkled.is_null()) color = glm::mix(color, sprinkled.as(Vec3()), specks(at, seed));
        if (!strewn.is_null()) color = glm::mix(color, strewn.as(Vec3()), straws(at, seed));
        image.set_color(int(i) % SIDE, int(i) / SIDE, {color.r, color.g, color.b});
    }
    return image;
}

// The direction in which the surface looks, as a colour.
Image normals(const std::vector<float>& heights, float relief) {
    const auto height = [&](int x, int y) { return heights[size_t((y + SIDE) % SIDE * SIDE + (x + SIDE) % SIDE)]; };
    Image image(SIDE, SIDE, Pixels::rgb8);
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            const float right = height(x - 1, y) - height(x + 1, y);
            const float down = height(x, y - 1) - height(x, y + 1);
            const Vec3 normal = glm::normalize(Vec3(right * relief * 4, down * relief * 4, 1)) * 0.5f + 0.5f;
            image.set_color(x, y, {normal.x, normal.y, normal.z});
        }
    return image;
}

}  // namespace

void Grounds::put_pictures(const ContentFolder& content) const {
    u32 seed = 100;
    for (const auto& [name, ground] : _grounds.entries()) {
        const std::vector<float> heights = drawn(ground.get("pattern", ""), seed += 20);
        const Bytes picture = encode_png(colored(heights, ground, seed));
        content.put(fill_text("Assets/Terrain/_tex/%s.png", name), picture);
        content.put(
            fill_text("Assets/Terrain/_tex/%s_n.png", name),
            encode_png(normals(heights, ground.get("relief", 1.0f)))
        );
        if (const std::string also = ground.get("also", ""); !also.empty()) content.put(also, picture);
    }
}

Json Grounds::layer(const std::string& ground) const {
    const Json found = _grounds[ground];
    if (found.is_null()) throw Mistake("there is no ground \"" + ground + "\"");
    constexpr std::array<std::string_view, 4> ROWS = {"meadow", "heath", "shore", "wood"};  // of the picture of tufts
    const std::string tufts = found.get("tufts", "meadow");
    const auto row = std::ranges::find(ROWS, tufts) - ROWS.begin();
    if (row == std::ssize(ROWS)) throw Mistake("there are no tufts of a \"" + tufts + "\"");
    return {
        {"tex", ground},
        {"nm", ground + "_n"},
        {"speculare", found.get("shine", 0.2)},
        {"rilievo", found.get("reaches", 1.0)},
        {"file", ground + ".png"},
        {"ciuffi", int(row)},
        {"colore_erba", row ? Vec3(1) : color(ground) / color("meadow_grass")},  // which a meadow's are painted for
    };
}

Vec3 Grounds::color(const std::string& ground) const {
    const Json found = _grounds[ground];
    const Vec3 own = glm::mix(found.get("dark", Vec3()), found.get("light", Vec3(1)), 0.55f);
    return glm::mix(own, found.get("specks", own), 0.4f);  // with what stands on it
}

}  // namespace practice
