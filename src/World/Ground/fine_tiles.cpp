/*
 * Prepares the map of tiles so that borders between layers can be drawn bent. fine_tiles cuts
 * every tile into smaller parts and bends the borders itself, while marked_tiles keeps the size
 * and only marks where a shader has to look closer. Both put the mark into the highest bit of the
 * byte, so tile numbers must stay below 128.
 */
#include "src/World/Ground/fine_tiles.h"

#include <algorithm>
#include <cmath>

#include "engine/core/turn.h"

namespace {

constexpr int PERIOD = 64;  // parts, after which the bends repeat

// How far aside each part looks for its layer, in tiles.
std::vector<Vec2> make_bends() {
    std::vector<Vec2> bends;
    for (int i = 0; i < PERIOD * PERIOD; ++i) {
        // A period is one whole turn, and the waves multiply it by whole numbers only, so part 64
        // goes on smoothly from part 63. The three waves together stay within 0.5 + 0.2 + 0.07 =
        // 0.77 tiles.
        const Vec2 at = Vec2(i % PERIOD, i / PERIOD) * (WHOLE_TURN / PERIOD);
        const auto wave = [](float a, float b, float c) {
            return 0.5f * std::sin(a) + 0.2f * std::sin(b) + 0.07f * std::sin(c);
        };
        bends.emplace_back(
            wave(3 * at.y + at.x, 8 * at.y - 5 * at.x, 19 * at.y + 13 * at.x),
            wave(4 * at.x - at.y, 7 * at.x + 6 * at.y, 17 * at.x - 15 * at.y)
        );
    }
    return bends;
}

}  // namespace

Image fine_tiles(const Image& tiles, int parts) {
    static const std::vector<Vec2> bends = make_bends();
    const auto tile = [&](int x, int y) {
        x = std::clamp(x, 0, tiles.width - 1), y = std::clamp(y, 0, tiles.height - 1);
        return tiles.bytes[size_t(y) * size_t(tiles.width) + size_t(x)];
    };
    // Bends are shorter than a tile, so a part can only land in its own tile or one next to it. If
    // all nine are alike, nothing can change.
    const auto borders = [&](int x, int y) {
        for (int row = y - 1; row <= y + 1; ++row)
            for (int column = x - 1; column <= x + 1; ++column)
                if (tile(column, row) != tile(x, y)) return true;
        return false;
    };
    Image fine(tiles.width * parts, tiles.height * parts, Pixels::one8);
    std::vector<bool> bent(size_t(tiles.width));
    for (int y = 0; y < fine.height; ++y) {
        const int from = y / parts;
        // Worked out on the first row of parts and kept for the tile's other rows.
        if (y % parts == 0)
            for (int x = 0; x < tiles.width; ++x) bent[size_t(x)] = borders(x, from);
        u8* row = &fine.bytes[size_t(y) * size_t(fine.width)];
        for (int x = 0; x < tiles.width; ++x, row += parts) {
            std::fill_n(row, parts, tile(x, from));
            if (!bent[size_t(x)]) continue;
            for (int part = 0; part < parts; ++part) {
                // The middle of the part, in tiles. With 4 parts, part 3 of tile 10 is at 10.875;
                // a bend of 0.5 takes it to 11.375, so it shows tile 11.
                const Vec2 at = (Vec2(x * parts + part, y) + 0.5f) / float(parts);
                const Vec2 bend = bends[size_t(y % PERIOD * PERIOD + (x * parts + part) % PERIOD)];
                row[part] = tile(int(at.x + bend.x), int(at.y + bend.y)) | NEAR_BORDER;
            }
        }
    }
    return fine;
}

Image marked_tiles(Image tiles) {
    constexpr int REACH = 2;
    // Compared instead of the picture being marked: there, a marked tile would differ from an
    // equal one without a mark, and the marks would spread.
    const std::vector<u8> own = tiles.bytes;
    const auto mark = [&](int left, int top, int right, int bottom) {
        for (int y = std::max(top, 0); y <= std::min(bottom, tiles.height - 1); ++y)
            for (int x = std::max(left, 0); x <= std::min(right, tiles.width - 1); ++x)
                tiles.bytes[size_t(y) * size_t(tiles.width) + size_t(x)] |= NEAR_BORDER;
    };
    for (int y = 0; y < tiles.height; ++y)
        for (int x = 0; x < tiles.width; ++x) {
            const size_t here = size_t(y) * size_t(tiles.width) + size_t(x);
            // Two tiles on either side of the border: between columns 10 and 11, columns 9 to 12
            // are marked. Looking only right and down meets each pair of neighbours once.
            if (x + 1 < tiles.width && own[here] != own[here + 1]) mark(x + 1 - REACH, y - REACH, x + REACH, y + REACH);
            if (y + 1 < tiles.height && own[here] != own[here + size_t(tiles.width)])
                mark(x - REACH, y + 1 - REACH, x + REACH, y + REACH);
        }
    return tiles;
}
