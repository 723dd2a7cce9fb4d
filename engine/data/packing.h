// Unpacks what zlib or gzip has packed.
//
//     const std::optional<Bytes> cells = unpacked(file, columns * rows);
#pragma once

#include <optional>

#include "engine/core/bytes.h"

// Nothing if the bytes are damaged or cut off, or would give more than `most` bytes.
std::optional<Bytes> unpacked(BytesView packed, size_t most);
