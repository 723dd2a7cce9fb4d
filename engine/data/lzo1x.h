// Unpacks LZO1X, the format of pictures that come in small blocks.
//
//     const Bytes pixels = Lzo1x::decomprimi(block, 64 * 48 * 4);
//     if (pixels.size() != 64 * 48 * 4) ...  // damaged
#pragma once

#include "engine/core/bytes.h"

struct Lzo1x {
    // Empty if the bytes are damaged or cut off, go on after their end, or would give more than `max_out`.
    static Bytes decomprimi(BytesView src, size_t max_out);
};
