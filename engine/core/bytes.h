// Bytes as they come from files and from the wire.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/core/numbers.h"

using Bytes = std::vector<u8>;
using BytesView = std::span<const u8>;  // somebody else's bytes

inline BytesView as_bytes(std::string_view text) { return {reinterpret_cast<const u8*>(text.data()), text.size()}; }
inline std::string_view as_text(BytesView bytes) { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
