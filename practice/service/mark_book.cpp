/*
 * Keeps one mark for each guild and turns the collection into two packets. list() pairs guilds
 * with mark numbers, and blocks() paints a sheet of marks in that same order and cuts it into
 * compressed blocks. Both rely on the order of the vector, so moving an entry would give guilds
 * each other's marks.
 */
#include "practice/service/mark_book.h"

#include <algorithm>

#include "engine/net/packet_writer.h"
#include "practice/service/lzo1x_packing.h"

namespace practice {

namespace {

constexpr int MARK_W = 16, MARK_H = 12, MARK_COLUMNS = 32, MARKS_OF_A_SHEET = 1280;
constexpr int BLOCK_W = 64, BLOCK_H = 48, BLOCK_COLUMNS = 8, BLOCKS = 80;

}  // namespace

void MarkBook::put(u32 guild, const Image& mark) {
    const auto known = std::ranges::find(_marks, guild, &Mark::guild);
    // New guilds go to the end; a known one keeps its place, and so its number.
    if (known == _marks.end()) _marks.push_back({guild, mark});
    else known->image = mark;
}

Image MarkBook::mark_of(u32 guild) const {
    const auto known = std::ranges::find(_marks, guild, &Mark::guild);
    return known == _marks.end() ? Image() : known->image;
}

Bytes MarkBook::list() const {
    Bytes entries;
    for (size_t number = 0; number < _marks.size(); ++number)
        append(entries, packet_of(u16(_marks[number].guild), u16(number)));
    // 7 is what stands before the entries: 1 byte of kind, 4 of length, 2 of count.
    return packet_of(u8(102), u32(7 + entries.size()), u16(_marks.size()), entries);
}

Bytes MarkBook::blocks(u8 sheet) const {
    Image all(MARK_COLUMNS * MARK_W, BLOCKS / BLOCK_COLUMNS * BLOCK_H);
    for (size_t i = 0; i < MARKS_OF_A_SHEET && i + sheet * MARKS_OF_A_SHEET < _marks.size(); ++i) {
        const Image& mark = _marks[i + sheet * MARKS_OF_A_SHEET].image;
        // Row by row: mark 33 of a sheet lands at column 1, row 1, which is pixel (16, 12).
        all.put(mark, int(i) % MARK_COLUMNS * MARK_W, int(i) / MARK_COLUMNS * MARK_H);
    }
    Bytes blocks;
    u32 count = 0;
    for (int i = 0; i < BLOCKS; ++i) {
        const Image block = all.part(i % BLOCK_COLUMNS * BLOCK_W, i / BLOCK_COLUMNS * BLOCK_H, BLOCK_W, BLOCK_H);
        // Empty blocks are left out, so each one sent carries its own number and the count is
        // taken apart from i.
        if (block.all_transparent()) continue;
        const Bytes packed = packed_as_lzo1x(block.bytes, 4 * BLOCK_W);
        append(blocks, packet_of(u8(i), u32(packed.size()), packed));
        ++count;
    }
    return packet_of(u8(100), u32(10 + blocks.size()), sheet, count, blocks);
}

}  // namespace practice
