#include "src/Spare/Network/packet_writer.h"

#include "engine/core/log.h"

PacketWriter& PacketWriter::write_fixed_string(const std::string& text, size_t length) {
    if (length == 0) return *this;
    std::string field = text.substr(0, length - 1);
    field.resize(length);
    return write_bytes(as_bytes(field));
}

PacketWriter& PacketWriter::write_bytes(BytesView data) {
    if (_data.size() + data.size() > MAX_PACKET_SIZE) log_error("PacketWriter: Packet would exceed maximum size");
    else append(_data, data);
    return *this;
}

// A short packet has its length in one byte. A 0 there says that two more hold it.
Bytes PacketWriter::get_packet() const {
    const size_t length = _data.size() + 2;
    if (length <= 255) return packet_of(u8(length), _opcode, BytesView(_data));
    const size_t long_length = _data.size() + 4;
    if (long_length <= MAX_PACKET_SIZE) return packet_of(u8(0), u16(long_length), _opcode, BytesView(_data));
    log_error("PacketWriter: Packet too large: %d bytes", long_length);
    return {};
}
