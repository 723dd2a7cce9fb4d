/*
 * Enciphers and deciphers bytes with XTEA, working on a copy and leaving the input as it is. Both
 * directions share one walk over the blocks, and a derived key is simply one key enciphered under
 * another.
 */
#include "src/Network/tea_encryption.h"

#include <cstring>

#include "engine/core/log.h"

namespace {

constexpr int TEA_ROUNDS = 32;
constexpr u32 DELTA = 0x9E3779B9;

u32 mixed(u32 word) { return ((word << 4) ^ (word >> 5)) + word; }

struct Block {
    u32 y, z;
};

void encipher(Block& block, const TeaEncryption::Key& key) {
    u32 sum = 0;
    for (int round = 0; round < TEA_ROUNDS; ++round) {
        block.y += mixed(block.z) ^ (sum + key[sum & 3]);
        sum += DELTA;
        block.z += mixed(block.y) ^ (sum + key[sum >> 11 & 3]);
    }
}

void decipher(Block& block, const TeaEncryption::Key& key) {
    // The sum that enciphering ends with, 0xC6EF3720 after wrapping at 32 bits; from here its
    // steps are undone in the opposite order.
    u32 sum = DELTA * TEA_ROUNDS;
    for (int round = 0; round < TEA_ROUNDS; ++round) {
        block.z -= mixed(block.y) ^ (sum + key[sum >> 11 & 3]);
        sum -= DELTA;
        block.y -= mixed(block.z) ^ (sum + key[sum & 3]);
    }
}

// Needs a whole number of blocks, or the last copy would run past the end.
template <class Change> void change_blocks(Bytes& bytes, const TeaEncryption::Key& key, Change change) {
    for (size_t at = 0; at < bytes.size(); at += sizeof(Block)) {
        Block block;
        std::memcpy(&block, &bytes[at], sizeof block);
        change(block, key);
        std::memcpy(&bytes[at], &block, sizeof block);
    }
}

}  // namespace

Bytes TeaEncryption::encrypt(BytesView data, const Key& key) {
    Bytes bytes(data.begin(), data.end());
    // Rounds up: 13 bytes become 16, 16 stay 16. The true length isn't kept.
    bytes.resize((bytes.size() + BLOCK - 1) / BLOCK * BLOCK);
    change_blocks(bytes, key, encipher);
    return bytes;
}

Bytes TeaEncryption::decrypt(BytesView data, const Key& key) {
    Bytes bytes(data.begin(), data.end());
    // Any other length is only logged, and the bytes come back unchanged.
    if (data.size() % BLOCK == 0) change_blocks(bytes, key, decipher);
    else log_error("TeaEncryption: Data length must be multiple of 8 for decryption");
    return bytes;
}

TeaEncryption::Key TeaEncryption::derive_encryption_key(const Key& client_keys, const Key& derivation_key) {
    Key derived;
    const auto* words = reinterpret_cast<const u8*>(client_keys.data());
    // 16 bytes are two whole blocks, so the result fills the key exactly.
    const Bytes enciphered = encrypt({words, sizeof client_keys}, derivation_key);
    std::memcpy(derived.data(), enciphered.data(), sizeof derived);
    return derived;
}
