// Reads a binary file from front to back, low byte first.
//
//     ByteReader in(file);
//     if (in.text(4) != "QWTR") return {};
//     in.skip(28);
//     const std::string name = in.text(in.u16());
//     const std::vector<Vertex> vertices = in.list<Vertex>(in.u32());
//     if (in.failed()) return {};
//
// What lies past the end reads as 0 or empty, takes no memory, and makes the reader `failed()` for good.
#pragma once

#include <bit>
#include <cstring>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/core/bytes.h"

static_assert(std::endian::native == std::endian::little, "numbers are read as they lie in memory");

// Numbers and nothing else. (Vectors aren't trivially copyable by the letter, but are just their numbers too.)
template <class T>
concept Plain = std::is_standard_layout_v<T> && std::is_trivially_destructible_v<T>;

class ByteReader {
public:
    explicit ByteReader(BytesView bytes) : _left(bytes) {}

    ::u8 u8() { return read<::u8>(); }
    ::u16 u16() { return read<::u16>(); }
    ::u32 u32() { return read<::u32>(); }
    ::u64 u64() { return read<::u64>(); }
    ::i8 i8() { return read<::i8>(); }
    ::i16 i16() { return read<::i16>(); }
    ::i32 i32() { return read<::i32>(); }
    ::i64 i64() { return read<::i64>(); }
    ::f32 f32() { return read<::f32>(); }

    // A number, or a struct of numbers that lie in the file as they do in memory: in.read<Vec3>()
    template <Plain T> T read() {
        T value = {};
        copy_to(&value, bytes(sizeof value));
        return value;
    }
    template <Plain T> std::vector<T> list(size_t count) {
        if (count > left() / sizeof(T)) fail();
        if (failed()) return {};
        std::vector<T> values(count);
        copy_to(values.data(), bytes(count * sizeof(T)));
        return values;
    }
    std::string text(size_t size) { return std::string(as_text(bytes(size))); }

    // These stay valid as long as the file's bytes do.
    BytesView bytes(size_t size) {
        if (size > left()) fail();
        if (failed()) return {};
        const BytesView found = _left.first(size);
        _left = _left.subspan(size);
        return found;
    }
    BytesView rest() { return bytes(left()); }

    void skip(size_t size) { bytes(size); }
    size_t left() const { return _left.size(); }
    bool failed() const { return _failed; }

private:
    void fail() { _failed = true, _left = {}; }
    static void copy_to(void* values, BytesView from) {
        if (!from.empty()) std::memcpy(values, from.data(), from.size());
    }

    BytesView _left;
    bool _failed = false;
};
