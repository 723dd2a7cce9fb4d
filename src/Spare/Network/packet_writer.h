// Collects values, low byte first, and puts their length and an opcode before them. Nothing uses it: the session's
// packets have no such head, see engine/net/packet_writer.h.
//
//     PacketWriter(7).write_uint32(vid).write_fixed_string(name, 25).get_packet()
#pragma once

#include <string>

#include "engine/net/packet_writer.h"

class PacketWriter {
public:
    static constexpr size_t MAX_PACKET_SIZE = 65535;

    explicit PacketWriter(u8 opcode) : _opcode(opcode) {}

    PacketWriter& write_byte(i64 v) { return write(static_cast<u8>(v)); }
    PacketWriter& write_sbyte(i64 v) { return write_byte(v); }
    PacketWriter& write_bool(bool b) { return write_byte(b); }
    PacketWriter& write_uint16(i64 v) { return write(static_cast<u16>(v)); }
    PacketWriter& write_int16(i64 v) { return write_uint16(v); }
    PacketWriter& write_uint32(i64 v) { return write(static_cast<u32>(v)); }
    PacketWriter& write_int32(i64 v) { return write_uint32(v); }
    PacketWriter& write_uint64(i64 v) { return write(v); }
    PacketWriter& write_int64(i64 v) { return write(v); }
    PacketWriter& write_float(double v) { return write(static_cast<f32>(v)); }
    PacketWriter& write_double(double v) { return write(v); }
    PacketWriter& write_fixed_string(const std::string& text, size_t length);  // always ends with a zero
    PacketWriter& write_fixed_string_utf8(const std::string& text, size_t length) {
        return write_fixed_string(text, length);
    }
    PacketWriter& write_bytes(BytesView data);  // nothing, with a line in the log, if the packet would get too long
    PacketWriter& write_zeros(size_t count) { return write_bytes(Bytes(count)); }

    Bytes get_packet() const;  // empty, with a line in the log, if it is too long
    const Bytes& get_data_only() const { return _data; }
    size_t get_data_length() const { return _data.size(); }
    void reset() { _data.clear(); }

private:
    template <class T> PacketWriter& write(T value) { return write_bytes(packet_of(value)); }

    u8 _opcode;
    Bytes _data;
};
