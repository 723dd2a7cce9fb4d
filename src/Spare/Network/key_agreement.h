// Makes a value that two sides share out of what they tell each other. It never could: the public values aren't made
// from the private keys, so no peer arrives at the same value. Nothing calls this, and nothing should.
#pragma once

#include <array>

#include "engine/core/bytes.h"

class DH2KeyAgreement {
public:
    static constexpr size_t PUBLIC_KEY_LENGTH = 128;
    static constexpr size_t AGREED_VALUE_LENGTH = 128;

    Bytes prepare();  // new keys; gives the public values that the server gets: a static and an ephemeral one
    bool agree(BytesView server_public_keys);  // the server's two; false if they aren't
    const Bytes& get_shared_secret() const { return _shared; }

private:
    std::array<u8, 20> _static_private = {};
    std::array<u8, 20> _ephemeral_private = {};
    Bytes _shared;
};
