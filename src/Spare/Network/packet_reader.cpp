#include "src/Spare/Network/packet_reader.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/net/packet.h"
#include "engine/text/utf8.h"
#include "src/Network/network_log.h"

PacketReader::PacketReader(Bytes buffer, i64 offset, i64 length) : _buffer(std::move(buffer)) {
    const i64 size = std::ssize(_buffer);
    _position = std::clamp<i64>(offset, 0, size);
    _end = length < 0 ? size : _position + std::min(length, size - _position);
}

// ---- Position ----

BytesView PacketReader::ahead(i64 count) const {
    if (count >= 0 && count <= get_remaining()) return BytesView(_buffer).subspan(_position, count);
    log_error("PacketReader: Not enough data: need %d bytes, have %d remaining", count, get_remaining());
    return {};
}

BytesView PacketReader::take(i64 count) {
    const BytesView taken = ahead(count);
    _position += std::ssize(taken);
    return taken;
}

void PacketReader::skip(i64 count) {
    ahead(count);
    _position += count;
}

void PacketReader::seek(i64 offset) {
    if (offset < 0 || offset > _end) return log_error("PacketReader.seek: offset out of range");
    _position = offset;
}

// ---- Lists, texts and bytes ----

std::vector<i32> PacketReader::read_int32_array(i64 count) {
    const BytesView taken = take(count * i64(sizeof(i32)));
    return ByteReader(taken).list<i32>(taken.size() / sizeof(i32));
}

Bytes PacketReader::read_bytes(i64 count) {
    const BytesView taken = take(count);
    return Bytes(taken.begin(), taken.end());
}

std::string PacketReader::read_fixed_string(i64 length) {
    const std::string text = field_text(take(length));
    if (to_code_points(text).find(REPLACEMENT) == std::u32string::npos) return text;
    const BytesView letters = as_bytes(text);
    return to_utf8(std::u32string(letters.begin(), letters.end()));
}

std::string PacketReader::read_fixed_string_utf8(i64 length) {
    return to_utf8(to_code_points(field_text(take(length))));
}

std::string PacketReader::read_prefixed_string() { return read_fixed_string(read_uint16()); }

std::string PacketReader::get_hex_dump(i64 max_bytes) const {
    const i64 remaining = std::max<i64>(get_remaining(), 0);
    const i64 shown = std::min(remaining, max_bytes);
    if (shown == 0) return "";
    const std::string more = remaining > shown ? fill_text("... (%d more bytes)", remaining - shown) : "";
    return _bytes_to_hex(BytesView(_buffer).subspan(_position, shown)) + " " + more;
}
