#include "engine/data/packing.h"

#include <zlib.h>

#include <algorithm>
#include <memory>

std::optional<Bytes> unpacked(BytesView packed, size_t most) {
    z_stream stream = {};
    stream.next_in = const_cast<u8*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    constexpr int ZLIB_OR_GZIP = 32 + MAX_WBITS;
    if (inflateInit2(&stream, ZLIB_OR_GZIP) != Z_OK) return {};
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);

    // Memory grows with what really comes out, because the limit is often a mere claim of the same file. One byte
    // of room beyond the limit shows that there would be more.
    Bytes result;
    size_t size = 0;
    int state = Z_OK;
    while (state == Z_OK && size <= most) {
        if (size == result.size()) result.resize(std::min(most + 1, 2 * size + 65536));
        stream.next_out = result.data() + size;
        stream.avail_out = static_cast<uInt>(result.size() - size);
        state = inflate(&stream, Z_NO_FLUSH);
        size = stream.next_out - result.data();
    }
    if (state != Z_STREAM_END || size > most) return {};
    result.resize(size);
    return result;
}
