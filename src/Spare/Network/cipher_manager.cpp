/*
 * Derives two directions, one for encoding and one for decoding, from the secret that the key
 * agreement yields, and changes bytes in place with them. activate() picks an algorithm for each
 * direction, which fixes the lengths of key and counter, and cuts these out of the secret. Until
 * then both directions leave bytes as they are.
 */
#include "src/Spare/Network/cipher_manager.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"

namespace {

struct Algorithm {
    const char* name;
    size_t key_size;
    size_t counter_size;
};
// In the order of CipherAlgorithm, whose values are the indices here.
constexpr Algorithm ALGORITHMS[] = {
    {"Default", 32, 16},
    {"RC6", 32, 16},
    {"MARS", 32, 16},
    {"Twofish", 32, 16},
    {"Serpent", 32, 16},
    {"CAST256", 32, 16},
    {"IDEA", 16, 8},
    {"3DES", 16, 8},
    {"Camellia", 16, 16},
    {"SEED", 16, 16},
    {"RC5", 16, 8},
    {"Blowfish", 16, 8},
    {"TEA", 16, 8},
    {"SHACAL2", 64, 32},
};
const Algorithm& traits(CipherAlgorithm algorithm) { return ALGORITHMS[static_cast<size_t>(algorithm)]; }

// The shared value's byte at `hint` points at the one that chooses.
CipherAlgorithm chosen(const Bytes& shared, size_t hint) {
    // If the byte at `hint` is 5 and the byte at 5 is 20, then 20 % 14 = 6 chooses IDEA. A 0 would
    // be DEFAULT, which Twofish replaces.
    const size_t number = shared[shared[hint] % shared.size()] % std::size(ALGORITHMS);
    return number == 0 ? CipherAlgorithm::TWOFISH : static_cast<CipherAlgorithm>(number);
}

Bytes slice(const Bytes& shared, size_t from, size_t size) {
    return Bytes(shared.begin() + from, shared.begin() + from + size);
}

}  // namespace

bool CipherManager::activate(bool polarity, BytesView server_public_keys) {
    if (_activated || !_agreement.agree(server_public_keys)) return false;
    const Bytes& shared = _agreement.get_shared_secret();
    _decode.algorithm = chosen(shared, 0);
    _encode.algorithm = chosen(shared, 1);
    if (!polarity) std::swap(_decode.algorithm, _encode.algorithm);

    // Keys from the front, counters from the back: the decoding ones outermost.
    const Algorithm& decode = traits(_decode.algorithm);
    const Algorithm& encode = traits(_encode.algorithm);
    // With two of 32 and 16, the keys take bytes 0 to 31 and 32 to 63, the counters the last 16
    // and the 16 before them.
    const size_t counters = shared.size() - decode.counter_size;
    _decode.key = slice(shared, 0, decode.key_size);
    _encode.key = slice(shared, decode.key_size, encode.key_size);
    _decode.counter = slice(shared, counters, decode.counter_size);
    _encode.counter = slice(shared, counters - encode.counter_size, encode.counter_size);
    _activated = true;
    log_line("[Cipher] Activated - Encode: %s, Decode: %s", encode.name, decode.name);
    return true;
}

void CipherManager::Direction::change(std::span<u8> run) {
    if (key.empty()) return;  // not activated
    // XOR undoes itself, so one method serves both ways. The counter moves on once for a run, not
    // for a byte: an ending of 01 FF becomes 02 00.
    for (size_t i = 0; i < run.size(); ++i) run[i] ^= key[i % key.size()] ^ counter[i % counter.size()];
    // One more, as a number whose last byte counts least.
    for (auto byte = counter.rbegin(); byte != counter.rend() && ++*byte == 0;) ++byte;
}
