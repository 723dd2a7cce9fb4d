/*
 * Compresses with zlib into a buffer of the largest size that could be needed, then cuts it to
 * what was used.
 */
#include "practice/maker/packed.h"

#include <zlib.h>

namespace practice {

Bytes packed(BytesView bytes) {
    uLongf size = compressBound(bytes.size());
    Bytes result(size);
    compress2(result.data(), &size, bytes.data(), bytes.size(), Z_BEST_COMPRESSION);
    result.resize(size);
    return result;
}

}  // namespace practice
