#include "practice/service/say/guild_marks.h"

#include "engine/net/packet_writer.h"
#include "practice/service/say/lzo1x_packing.h"
#include "src/Network/opcodes.h"

namespace practice {

namespace say {

namespace {

constexpr int MARK_W = 16, MARK_H = 12, MARK_COLUMNS = 32, MARKS_OF_A_SHEET = 1280;
constexpr int BLOCK_W = 64, BLOCK_H = 48, BLOCK_COLUMNS = 8, BLOCKS = 80;

}  // namespace

Bytes mark_list(const std::vector<Guild*>& guilds) {
    Bytes entries;
    u16 count = 0;
    for (const Guild* guild : guilds) {
        if (guild->mark.empty()) continue;
        append(entries, packet_of(u16(guild->id), u16(guild->id)));
        ++count;
    }
    return packet_of(GC_MARK_IDXLIST, u32(7 + entries.size()), count, entries);
}

Bytes mark_blocks(const std::vector<Guild*>& guilds, u8 sheet) {
    Image all(MARK_COLUMNS * MARK_W, BLOCKS / BLOCK_COLUMNS * BLOCK_H);
    for (const Guild* guild : guilds) {
        const int cell = int(guild->id) - sheet * MARKS_OF_A_SHEET;
        if (cell >= 0 && cell < MARKS_OF_A_SHEET)
            all.put(guild->mark, cell % MARK_COLUMNS * MARK_W, cell / MARK_COLUMNS * MARK_H);
    }
    Bytes blocks;
    u32 count = 0;
    for (int i = 0; i < BLOCKS; ++i) {
        const Image block = all.part(i % BLOCK_COLUMNS * BLOCK_W, i / BLOCK_COLUMNS * BLOCK_H, BLOCK_W, BLOCK_H);
        if (block.all_transparent()) continue;
        const Bytes packed = packed_as_lzo1x(block.bytes, 4 * BLOCK_W);
        append(blocks, packet_of(u8(i), u32(packed.size()), packed));
        ++count;
    }
    return packet_of(GC_MARK_BLOCK, u32(10 + blocks.size()), sheet, count, blocks);
}

}  // namespace say

}  // namespace practice
