// Numbers as bytes, in the order of the client's files: the lowest byte first.
#pragma once

#include <vector>

#include "engine/core/bytes.h"

namespace practice {

// A number, or a vector of them.
template <class Number> void add_number(Bytes& file, Number number) {
    const auto* bytes = reinterpret_cast<const u8*>(&number);
    file.insert(file.end(), bytes, bytes + sizeof number);
}

template <class Number> BytesView bytes_of(const std::vector<Number>& numbers) {
    return {reinterpret_cast<const u8*>(numbers.data()), numbers.size() * sizeof(Number)};
}

Bytes packed(BytesView bytes);  // as a zlib stream

}  // namespace practice
