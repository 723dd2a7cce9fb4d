// A packet's struct reads like its layout; offsets count from the packet's first byte.
//
//     struct CharacterDel : Packet<5> {  // 5 bytes; shorter ones are ignored
//         u32 vid = at(1);
//     };
//     void _handle_character_del(GameClient& gc, const CharacterDel& p);  // p.vid is a plain number
//
// The field's type says how many bytes are read, low byte first. What lies past the packet's end is 0, and so
// is a real number that is none. Signed numbers of 8 bytes are amounts, and are cut to MOST_AMOUNT.
//
// Equal pieces behind each other are layouts of their own, or numbers:
//
//     struct Goods : Packet<123> {  // offsets count from the piece's first byte
//         u32 vnum = at(0);
//         std::vector<u32> sockets = pieces<u32>(25, 8);
//     };
//     struct ShopStart : Packet<8> {
//         std::vector<Goods> goods = pieces<Goods>(8, 40);  // from byte 8 on; at most 40
//     };
//
// Who receives them has a table. A row of it may be a table itself, when a later byte says what kind of packet it is:
//
//     const PacketTable<GameClient> SHOP_NEWS = {{.kind_at = 3}, {{0, start}, {1, end}, {2, update_item}}};
//     const PacketTable<GameClient> TRADE = {{GC_SHOP, SHOP_NEWS}, {GC_REFINE_INFORMATION, refine}};
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <functional>
#include <initializer_list>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/core/log.h"
#include "engine/text/one_line.h"

static_assert(std::endian::native == std::endian::little, "packets are read as they lie in memory");

template <class T>
concept Number = std::is_arithmetic_v<T> && !std::same_as<T, bool>;

// Of money, say. Hundreds of them can be added up, whatever somebody claims to have.
constexpr i64 MOST_AMOUNT = 10'000'000'000'000'000;
constexpr i64 bounded_amount(i64 told) { return std::clamp(told, -MOST_AMOUNT, MOST_AMOUNT); }

// What stands at an offset; it becomes what the field's type asks for.
struct PacketField {
    BytesView packet;
    size_t offset;

    template <Number T> operator T() const {
        T value = 0;
        if (offset + sizeof value <= packet.size()) std::memcpy(&value, packet.data() + offset, sizeof value);
        if constexpr (std::floating_point<T>) return std::isfinite(value) ? value : 0;
        if constexpr (std::same_as<T, i64>) return bounded_amount(value);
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
    std::string line(size_t offset, size_t size) const { return as_seen(text(offset, size)); }  // what players named

    // As many as lie there whole. When they differ in length, `static size_t next_length(BytesView rest)` of the
    // layout tells that of the piece with which the rest begins.
    template <class Piece> std::vector<Piece> pieces(size_t offset, size_t most = SIZE_MAX) const {
        std::vector<Piece> found;
        BytesView rest = bytes(offset, length());
        while (found.size() < most) {
            size_t size = least_length_of<Piece>();
            if (rest.size() < size) break;
            if constexpr (requires { Piece::next_length(rest); }) size = std::max(size, Piece::next_length(rest));
            if (rest.size() < size) break;
            if constexpr (Number<Piece>) found.push_back(PacketField{rest, 0});
            else found.push_back({{rest.first(size)}});
            rest = rest.subspan(size);
        }
        return found;
    }

private:
    template <class Piece> static constexpr size_t least_length_of() {
        if constexpr (Number<Piece>) return sizeof(Piece);
        else return Piece::LEAST_LENGTH;
    }
};

// Which function receives which packet: `{GC_WARP, _handle_warp}`. Its parameter says which layout it reads.
template <class Receiver> class PacketTable {
public:
    // A function that takes a layout, or the table of the packet's kinds.
    struct Handler {
        Handler() = default;
        template <class Layout> Handler(void (*function)(Receiver&, const Layout&))
            : handle([function](Receiver& receiver, BytesView packet) {
                  if (packet.size() >= Layout::LEAST_LENGTH) function(receiver, Layout{{packet}});
              }) {}
        Handler(const PacketTable& kinds)
            : handle([kinds](Receiver& receiver, BytesView packet) { kinds.receive(receiver, packet); }) {}

        void operator()(Receiver& receiver, BytesView packet) const {
            if (handle) guarded([&] { handle(receiver, packet); });
        }
        std::function<void(Receiver&, BytesView)> handle;
    };
    struct Row {
        u8 number;  // the opcode, or the kind
        Handler handler;
    };
    // How a packet's kinds are told apart, and what they have in common.
    struct Kinds {
        size_t kind_at = 0;
        Handler first = {};      // receives all of them, before the row's handler does
        Handler otherwise = {};  // receives those without a row
    };

    PacketTable(std::initializer_list<Row> rows) : PacketTable(Kinds(), rows) {}
    PacketTable(const Kinds& kinds, std::initializer_list<Row> rows) : _kinds(kinds) {
        for (const Row& row : rows) add(row.number, row.handler);
    }
    // All rows of several tables of opcodes.
    explicit PacketTable(std::initializer_list<const PacketTable*> tables) {
        for (const PacketTable* table : tables)
            for (const auto& [opcode, handler] : table->_rows) add(opcode, handler);
    }

    // False when there is no row for it.
    bool receive(Receiver& receiver, BytesView packet) const {
        if (packet.size() <= _kinds.kind_at) return false;
        const auto row = _rows.find(packet[_kinds.kind_at]);
        _kinds.first(receiver, packet);
        (row == _rows.end() ? _kinds.otherwise : row->second)(receiver, packet);
        return row != _rows.end();
    }

private:
    void add(u8 number, const Handler& handler) {
        if (!_rows.emplace(number, handler).second)
            throw std::logic_error("two handlers for packet " + std::to_string(number));
    }

    Kinds _kinds;
    std::map<u8, Handler> _rows;
};
