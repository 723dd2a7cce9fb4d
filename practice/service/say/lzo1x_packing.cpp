#include "practice/service/say/lzo1x_packing.h"

#include "engine/net/packet_writer.h"

namespace practice {

namespace {

constexpr size_t PIXEL = 4;

// A count that doesn't fit goes on in bytes of its own: a zero for each 255, and then the rest.
void put_count(Bytes& packed, u8 instruction, size_t count, size_t fits) {
    if (count <= fits) return packed.push_back(u8(instruction | count));
    packed.push_back(instruction);
    for (count -= fits; count > 255; count -= 255) packed.push_back(0);
    packed.push_back(u8(count));
}

void put_literals(Bytes& packed, BytesView literals) {
    if (literals.empty()) return;
    put_count(packed, 0, literals.size() - 3, 15);
    append(packed, literals);
}

void put_match(Bytes& packed, size_t distance, size_t length) {
    put_count(packed, 32, length - 2, 31);
    append(packed, u16((distance - 1) << 2));
}

size_t repeated(BytesView pixels, size_t from, size_t distance) {
    size_t length = 0;
    if (distance <= from)
        while (from + length < pixels.size() && pixels[from + length] == pixels[from + length - distance]) ++length;
    return length / PIXEL * PIXEL;
}

}  // namespace

Bytes packed_as_lzo1x(BytesView pixels, size_t bytes_of_a_row) {
    Bytes packed;
    size_t literals = 0;  // right before `at`
    for (size_t at = 0; at < pixels.size();) {
        const size_t before = repeated(pixels, at, PIXEL), above = repeated(pixels, at, bytes_of_a_row);
        const size_t length = std::max(before, above);
        if (length <= PIXEL) {
            at += PIXEL, literals += PIXEL;
            continue;
        }
        put_literals(packed, pixels.subspan(at - literals, literals));
        put_match(packed, before >= above ? PIXEL : bytes_of_a_row, length);
        at += length, literals = 0;
    }
    put_literals(packed, pixels.last(literals));
    append(packed, std::array<u8, 3>{17, 0, 0});
    return packed;
}

}  // namespace practice
