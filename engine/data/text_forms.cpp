/*
 * Converts bytes to hexadecimal or base64 text and back. The way back gives nothing unless the
 * whole text is sound, which from_base64 proves by encoding its result again.
 */
#include "engine/data/text_forms.h"

#include <openssl/evp.h>

#include <charconv>

std::string to_hex(BytesView bytes) {
    constexpr std::string_view DIGITS = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const u8 byte : bytes) {
        text += DIGITS[byte >> 4];
        text += DIGITS[byte & 15];
    }
    return text;
}

std::optional<Bytes> from_hex(std::string_view text) {
    if (text.size() % 2 != 0) return {};
    Bytes bytes(text.size() / 2);
    const char* pair = text.data();
    for (u8& byte : bytes) {
        // Both digits must be used up: "1g" stops after the 1 and is refused.
        if (std::from_chars(pair, pair + 2, byte, 16).ptr != pair + 2) return {};
        pair += 2;
    }
    return bytes;
}

std::string to_base64(BytesView bytes) {
    // Rounds up to whole groups: 4 bytes take 6 / 3 * 4 = 8 characters. The encoder's closing zero
    // falls on the string's own terminator.
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<u8*>(text.data()), bytes.data(), static_cast<int>(bytes.size()));
    return text;
}

std::optional<Bytes> from_base64(std::string_view text) {
    Bytes bytes(text.size() / 4 * 3);
    const int size = EVP_DecodeBlock(bytes.data(), as_bytes(text).data(), static_cast<int>(text.size()));
    if (size < 0) return {};
    const size_t padding = text.size() - (text.find_last_not_of('=') + 1);
    if (padding > 2) return {};
    // Padding was decoded as zero bytes: "SGk=" gives 3, of which 2 are real.
    bytes.resize(size - padding);
    // The decoder lets much pass, such as padding in the middle. Only what reads back the same is right.
    if (to_base64(bytes) != text) return {};
    return bytes;
}
