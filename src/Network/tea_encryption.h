// The cipher of the game's traffic: XTEA with 32 cycles, each block of 8 bytes by itself.
#pragma once

#include <array>

#include "engine/core/bytes.h"

struct TeaEncryption {
    using Key = std::array<u32, 4>;
    static constexpr size_t BLOCK = 8;

    static Bytes encrypt(BytesView data, const Key& key);  // zeros fill up the last block
    static Bytes decrypt(BytesView data, const Key& key);  // of whole blocks

    // With the client's own keys in force, the server answers with this one.
    static Key derive_encryption_key(const Key& client_keys, const Key& derivation_key);
};
