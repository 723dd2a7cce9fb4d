/*
 * Unpacks arbitrary bytes and traps if a result is larger than 100,000 bytes; no result is fine
 * too.
 */
#include "engine/data/packing.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    constexpr size_t LIMIT = 100'000;
    const std::optional<Bytes> result = unpacked({data, size}, LIMIT);
    if (result && result->size() > LIMIT) __builtin_trap();
    return 0;
}
