/*
 * Puts the marks' large pictures together from unpacked blocks and cuts single marks out of them.
 * A picture comes into being with its first good block; mark_of needs both the guild's entry and
 * that picture, and otherwise gives an empty image.
 */
#include "src/Guilds/mark_atlas.h"

#include <limits>
#include <utility>

#include "engine/core/find.h"
#include "engine/data/lzo1x.h"

namespace {

constexpr int SIZE = 512;  // of a picture; its lowest rows stay empty
constexpr int BLOCK_W = 64, BLOCK_H = 48;
constexpr int BLOCK_COLUMNS = SIZE / BLOCK_W;
constexpr int MARK_COLUMNS = SIZE / MarkAtlas::MARK_W;
constexpr int MARKS_PER_IMAGE = 1280;
// 65535 / 1280 gives 51.
constexpr int LAST_IMAGE = std::numeric_limits<u16>::max() / MARKS_PER_IMAGE;  // no mark lies beyond it

}  // namespace

int MarkAtlas::image_of(u16 mark) { return mark / MARKS_PER_IMAGE; }

Image MarkAtlas::mark_of(u32 guild) const {
    const u16* mark = find_in(marks, guild);
    const Image* image = mark ? find_in(_images, image_of(*mark)) : nullptr;
    if (!image) return {};
    // Mark 1281 is cell 1 of picture 1: column 1, row 0, so it is cut at x 16, y 0.
    const int cell = *mark % MARKS_PER_IMAGE;
    Image picture = image->part(cell % MARK_COLUMNS * MARK_W, cell / MARK_COLUMNS * MARK_H, MARK_W, MARK_H);
    return picture.all_transparent() ? Image() : picture;
}

bool MarkAtlas::put_block(int image, int position, BytesView packed) {
    Image block(BLOCK_W, BLOCK_H);
    Bytes pixels = Lzo1x::decomprimi(packed, block.bytes.size());
    // Checked before try_emplace, so that a bad block doesn't leave an empty picture behind.
    if (image > LAST_IMAGE || position >= BLOCKS || pixels.size() != block.bytes.size()) return false;
    block.bytes = std::move(pixels);
    const auto known = _images.try_emplace(image, SIZE, SIZE).first;
    // There are 8 blocks in a row: position 9 goes to x 64, y 48.
    known->second.put(
        red_and_blue_swapped(std::move(block)),
        position % BLOCK_COLUMNS * BLOCK_W,
        position / BLOCK_COLUMNS * BLOCK_H
    );
    return true;
}

Image red_and_blue_swapped(Image image) {
    for (size_t i = 0; i + 3 < image.bytes.size(); i += 4) std::swap(image.bytes[i], image.bytes[i + 2]);
    return image;
}
