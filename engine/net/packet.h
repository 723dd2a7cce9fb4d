// A packet's struct reads like its layout; offsets count from the packet's first byte.
//
//     struct CharacterDel : Packet<5> {  // 5 bytes; shorter ones are ignored
//         u32 vid = at(1);
//     };
//     void _handle_character_del(GameClient& gc, const CharacterDel& p);  // p.vid is a plain number
//
// The field's type says how many bytes are read, low byte first. What lies past the packet's end is 0, and so
// is a real number that is none.
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <functional>
#include <initializer_list>
#include <stdexcept>
#include <string>

#include "engine/core/bytes.h"
#include "engine/core/log.h"

static_assert(std::endian::native == std::endian::little, "packets are read as they lie in memory");

template <class T>
concept Number = std::is_arithmetic_v<T> && !std::same_as<T, bool>;

// What stands at an offset; it becomes what the field's type asks for.
struct PacketField {
    BytesView packet;
    size_t offset;

    template <Number T> operator T() const {
        T value = 0;
        if (offset + sizeof value <= packet.size()) std::memcpy(&value, packet.data() + offset, sizeof value);
        if constexpr (std::floating_point<T>) return std::isfinite(value) ? value : 0;
        return value;
    }
    template <Number T, size_t count> operator std::array<T, count>() const {
        std::array<T, count> values;
        for (size_t i = 0; i < count; ++i) values[i] = PacketField{packet, offset + i * sizeof(T)};
        return values;
    }

    // Read only when the packet has at least this length.
    PacketField from_length(size_t least) const { return {packet.size() >= least ? packet : BytesView(), offset}; }
};

// Text in a field of fixed size, up to its first zero.
inline std::string field_text(BytesView field) { return std::string(field.begin(), std::ranges::find(field, 0)); }

template <size_t least_length> struct Packet {
    static constexpr size_t LEAST_LENGTH = least_length;
    const BytesView packet;  // valid while the handler runs

    size_t length() const { return packet.size(); }

protected:
    PacketField at(size_t offset) const { return {packet, offset}; }
    BytesView bytes(size_t offset, size_t size) const {
        const BytesView rest = packet.subspan(std::min(offset, length()));
        return rest.first(std::min(size, rest.size()));
    }
    std::string text(size_t offset, size_t size) const { return field_text(bytes(offset, size)); }
};

// The one table of packets: `{2, _handle_character_del}`. A handler's parameter says which layout it reads.
template <class Receiver> class PacketTable {
public:
    struct Row {
        template <class Layout> Row(u8 packet_opcode, void (*handler)(Receiver&, const Layout&))
            : opcode(packet_opcode), handle([handler](Receiver& receiver, BytesView packet) {
                  if (packet.size() >= Layout::LEAST_LENGTH) handler(receiver, Layout{{packet}});
              }) {}
        u8 opcode;
        std::function<void(Receiver&, BytesView)> handle;
    };

    PacketTable(std::initializer_list<Row> rows) {
        for (const Row& row : rows) {
            if (_handlers[row.opcode]) throw std::logic_error("two handlers for packet " + std::to_string(row.opcode));
            _handlers[row.opcode] = row.handle;
        }
    }

    // False when no row has this packet's opcode.
    bool receive(Receiver& receiver, BytesView packet) const {
        if (packet.empty() || !_handlers[packet[0]]) return false;
        guarded([&] { _handlers[packet[0]](receiver, packet); });
        return true;
    }

private:
    std::array<std::function<void(Receiver&, BytesView)>, 256> _handlers;
};
