// Reads a packet value by value, low byte first. Nothing uses it: the session's packets are structs, see
// engine/net/packet.h.
//
//     PacketReader in(bytes);
//     const i64 vid = in.read_uint32();
//     const std::string name = in.read_fixed_string(25);
//
// What is no longer there reads as 0 or empty, with a line in the log, and the position stays.
#pragma once

#include <string>
#include <vector>

#include "engine/data/byte_reader.h"

class PacketReader {
public:
    explicit PacketReader(Bytes buffer, i64 offset = 0, i64 length = -1);  // -1: up to the buffer's end

    // ---- Position ----
    i64 get_position() const { return _position; }
    i64 get_length() const { return _end; }
    i64 get_remaining() const { return _end - _position; }
    bool has_data() const { return get_remaining() > 0; }
    void skip(i64 count);  // also past the end
    void seek(i64 offset);
    void reset() { _position = 0; }

    // ---- Numbers ----
    i64 peek_byte() const { return number<u8>(); }
    i64 peek_uint16() const { return number<u16>(); }
    i64 read_byte() { return next<u8>(); }
    i64 read_sbyte() { return next<i8>(); }
    bool read_bool() { return next<u8>() != 0; }
    i64 read_uint16() { return next<u16>(); }
    i64 read_int16() { return next<i16>(); }
    i64 read_uint32() { return next<u32>(); }
    i64 read_int32() { return next<i32>(); }
    i64 read_uint64() { return next<i64>(); }  // the upper half comes out negative
    i64 read_int64() { return next<i64>(); }
    double read_float() { return next<f32>(); }
    double read_double() { return next<double>(); }
    std::vector<i32> read_uint32_array(i64 count) { return read_int32_array(count); }
    std::vector<i32> read_int32_array(i64 count);

    // ---- Texts and bytes ----
    std::string read_fixed_string(i64 length);  // up to the first zero; what isn't UTF-8 is taken as Latin-1
    std::string read_fixed_string_utf8(i64 length);
    std::string read_prefixed_string();  // its length stands before it, in two bytes
    Bytes read_bytes(i64 count);

    std::string get_hex_dump(i64 max_bytes = 64) const;  // of what remains: "0A FF "

private:
    BytesView ahead(i64 count) const;  // empty, with a line in the log, if there are fewer
    BytesView take(i64 count);
    template <class T> T number() const { return ByteReader(ahead(sizeof(T))).read<T>(); }
    template <class T> T next() { return ByteReader(take(sizeof(T))).read<T>(); }

    Bytes _buffer;
    i64 _position;
    i64 _end;
};
