/*
 * Unpacks arbitrary bytes and traps if more than 12,288 come out.
 */
#include "engine/data/lzo1x.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    constexpr size_t LIMIT = 12'288;
    if (Lzo1x::decomprimi({data, size}, LIMIT).size() > LIMIT) __builtin_trap();
    return 0;
}
