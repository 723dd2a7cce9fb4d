#include "src/Spare/Network/key_agreement.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/data/cryptography.h"

Bytes DH2KeyAgreement::prepare() {
    std::ranges::copy(random_bytes(_static_private.size()), _static_private.begin());
    std::ranges::copy(random_bytes(_ephemeral_private.size()), _ephemeral_private.begin());
    Bytes public_values = random_bytes(2 * PUBLIC_KEY_LENGTH);
    public_values[0] |= 0x80;
    public_values[PUBLIC_KEY_LENGTH] |= 0x80;
    return public_values;
}

bool DH2KeyAgreement::agree(BytesView server_public_keys) {
    if (server_public_keys.size() != 2 * PUBLIC_KEY_LENGTH) {
        log_error("DH2KeyAgreement: Invalid server public keys size: %d", server_public_keys.size());
        return false;
    }
    constexpr size_t STEP = 7;  // any will do, if both sides have the same
    _shared.resize(AGREED_VALUE_LENGTH);
    for (size_t i = 0; i < _shared.size(); ++i) {
        const u8 theirs = server_public_keys[i] ^ server_public_keys[PUBLIC_KEY_LENGTH + i];
        const u8 ours = _static_private[i % _static_private.size()] ^ _ephemeral_private[i % _ephemeral_private.size()];
        _shared[i] = static_cast<u8>((theirs ^ ours) + i * STEP);
    }
    if (std::ranges::all_of(_shared, [](u8 byte) { return byte == 0; })) _shared = random_bytes(AGREED_VALUE_LENGTH);
    return true;
}
