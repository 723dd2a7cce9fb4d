// Packets that are sent, written as they lie on the wire; the type of each value says how many bytes it takes.
//
//     packet_of(CG_ITEM_USE, u8(window), u16(cell))
//     packet_of(CG_CHARACTER_DELETE, u8(slot), fixed_text<8>(private_code))
#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <cstring>
#include <string_view>

#include "engine/core/bytes.h"

// Text in a field of so many bytes: cut to them, and filled up with zeros.
template <size_t size> std::array<u8, size> fixed_text(std::string_view text) {
    std::array<u8, size> field = {};
    std::copy_n(text.begin(), std::min(size, text.size()), field.begin());
    return field;
}

template <size_t size> constexpr std::array<u8, size> zeros = {};

inline void append(Bytes& packet, BytesView bytes) {
    const size_t end = packet.size();  // insert() would do, but g++ 12 then warns of overflows that can't be
    packet.resize(end + bytes.size());
    if (!bytes.empty()) std::memcpy(&packet[end], bytes.data(), bytes.size());
}
inline void append(Bytes& packet, const Bytes& bytes) { append(packet, BytesView(bytes)); }
template <class T> void append(Bytes& packet, const T& value) {
    static_assert(!std::same_as<T, int>, "say how many bytes it takes: u8(...), u16(...), u32(...)");
    static_assert(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>);
    append(packet, BytesView(reinterpret_cast<const u8*>(&value), sizeof value));
}

template <class... Values> Bytes packet_of(const Values&... values) {
    Bytes packet;
    (append(packet, values), ...);
    return packet;
}

// One that says its own size in the two bytes after the opcode.
template <class... Values> Bytes sized_packet(u8 opcode, const Values&... values) {
    const Bytes rest = packet_of(values...);
    return packet_of(opcode, u16(3 + rest.size()), rest);
}
