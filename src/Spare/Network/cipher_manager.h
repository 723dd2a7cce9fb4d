// A cipher for the traffic whose keys both sides agree on when they meet. Nothing calls it: the keys can't be agreed on
// (see key_agreement.h), and the traffic is enciphered by tea_encryption.h.
//
//     send(cipher.prepare());
//     if (cipher.activate(true, answer)) cipher.encrypt(packet);
#pragma once

#include <span>

#include "src/Spare/Network/key_agreement.h"

enum class CipherAlgorithm {
    DEFAULT,
    RC6,
    MARS,
    TWOFISH,
    SERPENT,
    CAST256,
    IDEA,
    DES_EDE2,
    CAMELLIA,
    SEED,
    RC5,
    BLOWFISH,
    TEA,
    SHACAL2,
};

class CipherManager {
public:
    Bytes prepare() { return _agreement.prepare(); }
    bool activate(bool polarity, BytesView server_public_keys);  // once; the two sides have different polarities

    // In place. The other side has to decrypt the same runs of bytes, one by one.
    void encrypt(std::span<u8> run) { _encode.change(run); }
    void decrypt(std::span<u8> run) { _decode.change(run); }

    bool is_activated() const { return _activated; }
    CipherAlgorithm get_encode_algorithm() const { return _encode.algorithm; }
    CipherAlgorithm get_decode_algorithm() const { return _decode.algorithm; }

private:
    // Whatever its name, an algorithm only says how long the key and the counter are.
    struct Direction {
        CipherAlgorithm algorithm = CipherAlgorithm::TWOFISH;
        Bytes key = {};
        Bytes counter = {};
        void change(std::span<u8> run);
    };

    DH2KeyAgreement _agreement;
    Direction _encode, _decode;
    bool _activated = false;
};
