#include "engine/data/lzo1x.h"

#include <algorithm>

#include "engine/data/byte_reader.h"

namespace {

// The stream is a row of instructions: bytes to be taken as they are, or a match, which repeats what is there already.
class Unpacking {
public:
    Unpacking(BytesView packed, size_t most) : _in(packed), _out(most) {}

    Bytes all() {
        if (!instructions() || _in.left() > 0) return {};
        _out.resize(_size);
        return std::move(_out);
    }

private:
    bool instructions() {
        constexpr u8 BEGINS_WITH_LITERALS = 17;  // a first byte above it says how many
        u8 code = _in.u8();
        if (code > BEGINS_WITH_LITERALS) {
            if (!take(code - BEGINS_WITH_LITERALS)) return false;
            code = _in.u8();
        }
        for (; !_in.failed(); code = _in.u8()) {
            if (code < 16 && _literals == 0) {
                if (!take(long_count(code, 15) + 3)) return false;
                continue;
            }
            const Match match = match_of(code);
            if (match.distance == 0) return !_in.failed();
            if (!repeat(match) || !take(match.literals)) return false;
        }
        return false;
    }

    struct Match {
        size_t distance;  // 0: the stream ends
        size_t length;
        size_t literals;  // that follow it
    };

    Match match_of(u8 code) {
        const auto near = [&](size_t base, size_t low, size_t length) -> Match {
            return {base + low + (size_t(_in.u8()) << (code < 16 ? 2 : 3)), length, size_t(code & 3)};
        };
        if (code >= 64) return near(1, code >> 2 & 7, (code >> 5) + 1);
        // Below 16 it depends on how many literals came before.
        if (code < 16) return _literals > 3 ? near(2049, code >> 2, 3) : near(1, code >> 2, 2);

        const bool far = code < 32;
        const size_t length = (far ? long_count(code & 7, 7) : long_count(code & 31, 31)) + 2;
        const u16 way = _in.u16();
        const Match match = {size_t(way >> 2), length, size_t(way & 3)};
        if (!far) return {match.distance + 1, length, match.literals};
        const size_t distance = match.distance + (code & 8 ? 0x4000 : 0);
        return {distance ? distance + 0x4000 : 0, length, match.literals};
    }

    // A count of 0 is too large for its bits: zero bytes, 255 each, and a last one go on top of what fits there.
    size_t long_count(size_t count, size_t fits) {
        if (count > 0) return count;
        count = fits;
        u8 more = _in.u8();
        for (; more == 0 && !_in.failed(); more = _in.u8()) count += 255;
        return count + more;
    }

    bool take(size_t count) {
        _literals = count;
        const BytesView literals = _in.bytes(count);
        if (_in.failed() || count > _out.size() - _size) return false;
        std::ranges::copy(literals, _out.begin() + _size);
        _size += count;
        return true;
    }

    bool repeat(const Match& match) {
        if (match.distance > _size || match.length > _out.size() - _size) return false;
        u8* to = _out.data() + _size;
        for (size_t i = 0; i < match.length; ++i) to[i] = (to - match.distance)[i];  // it may repeat what it has made
        _size += match.length;
        return true;
    }

    ByteReader _in;
    Bytes _out;
    size_t _size = 0;
    size_t _literals = 0;  // since the last match
};

}  // namespace

Bytes Lzo1x::decomprimi(BytesView src, size_t max_out) { return Unpacking(src, max_out).all(); }
