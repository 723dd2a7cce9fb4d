// Digests, chance that nobody can foresee, and sealed messages.
//
//     if (sha256(file) != entry.sha256) ...
//     const Bytes sealed = seal_aes_256_gcm(key, random_bytes(12), as_bytes(message));
#pragma once

#include <memory>
#include <string>

#include "engine/core/bytes.h"

std::string sha256(BytesView bytes);  // as hexadecimal text in lower case

// The digest of what comes piece by piece.
class Sha256 {
public:
    Sha256();
    void add(BytesView piece);
    std::string hex() const;  // of all pieces so far

private:
    using State = struct evp_md_ctx_st;
    std::unique_ptr<State, void (*)(State*)> _state;
};

Bytes random_bytes(size_t count);

// The enciphered text, followed by the 16 bytes that prove it genuine. The key has 32 bytes, the nonce 12; with the
// same key, no nonce may come twice.
Bytes seal_aes_256_gcm(BytesView key, BytesView nonce, BytesView text);
