// Bytes written as text.
//
//     to_hex(bytes)                // "00ff1c"
//     to_base64(as_bytes("Hi!"))   // "SGkh"
//
// Text that isn't of the form gives nothing.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/bytes.h"

std::string to_hex(BytesView bytes);
std::optional<Bytes> from_hex(std::string_view text);  // upper case too

std::string to_base64(BytesView bytes);  // padded, in one line
std::optional<Bytes> from_base64(std::string_view text);
