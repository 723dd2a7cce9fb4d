// Packs pictures of four channels as LZO1X. It only looks for pixels that repeat the one before or the one above, so
// large plain areas become small.
#pragma once

#include "engine/core/bytes.h"

namespace practice {

Bytes packed_as_lzo1x(BytesView pixels, size_t bytes_of_a_row);

}  // namespace practice
