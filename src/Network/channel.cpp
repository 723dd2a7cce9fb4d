/*
 * Arriving bytes gather in `_plain`, by way of `_cipher` once encryption is on, and are cut into
 * packets from `_read` onwards. `start_encryption` belongs in the handling of its announcement,
 * while `_read` stands right behind it. From then on both directions share one key, until the
 * client's keys give each its own.
 */
#include "src/Network/channel.h"

#include <algorithm>
#include <utility>

#include "engine/text/fill.h"
#include "src/Network/build_settings.h"
#include "src/Network/opcodes.h"

void Channel::reset() {
    // Assigning a fresh channel restores keys, buffers and the sequence index. It would replace
    // `log` too, so that is carried across.
    auto kept_log = std::move(log);
    *this = Channel(_size_of);
    log = std::move(kept_log);
}

// ---- Receiving ----

void Channel::receive(BytesView arrived) {
    Bytes& buffer = _encrypted ? _cipher : _plain;
    buffer.insert(buffer.end(), arrived.begin(), arrived.end());
    if (_encrypted) decipher();
}

void Channel::decipher() {
    // With blocks of 8 bytes, 21 waiting ones give 16 to decipher; the other 5 stay until their
    // block is full.
    const size_t whole = _cipher.size() / TeaEncryption::BLOCK * TeaEncryption::BLOCK;
    const Bytes plain = TeaEncryption::decrypt(BytesView(_cipher).first(whole), _receive_key);
    _plain.insert(_plain.end(), plain.begin(), plain.end());
    _cipher.erase(_cipher.begin(), _cipher.begin() + whole);
}

bool Channel::next_packet(Bytes& packet) {
    for (; waiting() > 0; ++_read) {
        const u8 opcode = _plain[_read];
        if (opcode == 0 && _encrypted) continue;  // fills up the block of the packet before

        const PacketSize size = _size_of(rest(_read));
        // An opcode without a size costs one byte at a time. The flag keeps this to one log line
        // until the buffer has been worked through.
        if (size.answer == PacketSize::invalid) {
            // The bytes themselves may be secrets, so the line only says where they are.
            if (!std::exchange(_resyncing, true))
                log(fill_text("Resync: opcode 0x%02X non dimensionabile a offset %d, skip byte", opcode, _read));
            continue;
        }
        if (size.answer == PacketSize::needs_more) break;
        if (size.size > waiting()) {
            if (_read == 0) log(fill_text("Incomplete packet: need %d bytes, have %d", size.size, waiting()));
            break;
        }
        if (size.guessed) log(fill_text("Guessing packet size: %d for opcode 0x%02X", size.size, opcode));

        const BytesView whole = rest(_read).first(size.size);
        packet.assign(whole.begin(), whole.end());
        _read += size.size;
        return true;
    }
    // Consumed bytes go only now, in one erase: with 34 bytes and `_read` at 30, the last 4 move
    // to the front.
    _plain.erase(_plain.begin(), _plain.begin() + _read);
    _read = 0;
    _resyncing = false;
    return false;
}

bool Channel::next_urgent(Bytes& packet, std::initializer_list<u8> opcodes) {
    for (size_t at = _read; at < _plain.size();) {
        const u8 opcode = _plain[at];
        if (opcode == 0 && _encrypted) {
            ++at;
            continue;
        }
        const PacketSize size = _size_of(rest(at));
        const bool whole = size.answer == PacketSize::known && size.size <= _plain.size() - at;
        // Without a certain, whole size the next boundary can't be found. Asking for GC_PHASE
        // itself finds nothing, as this comes before the search.
        if (opcode == GC_PHASE || size.guessed || !whole) return false;
        if (std::ranges::find(opcodes, opcode) == opcodes.end()) {
            at += size.size;
            continue;
        }
        const auto begin = _plain.begin() + at;
        packet.assign(begin, begin + size.size);
        _plain.erase(begin, begin + size.size);
        return true;
    }
    return false;
}

// ---- Sending ----

Bytes Channel::seal(BytesView packet) const {
    return _encrypted ? TeaEncryption::encrypt(packet, _send_key) : Bytes(packet.begin(), packet.end());
}

u8 Channel::next_sequence_byte() {
    const Bytes& table = build_settings.sequence_table;
    const u8 byte = table[_sequence_index];
    _sequence_index = (_sequence_index + 1) % table.size();
    return byte;
}

// ---- Encryption ----

// The server enciphers from the packet after this announcement on, and part of that may have come along with it.
void Channel::start_encryption() {
    // A second announcement must not put the default key back or decipher the same bytes twice.
    if (std::exchange(_encrypted, true)) return;
    _send_key = _receive_key = build_settings.default_key;
    // With 20 bytes received and `_read` at 4, the 16 behind the announcement are still enciphered
    // and move over.
    _cipher.assign(_plain.begin() + _read, _plain.end());
    _plain.resize(_read);
    decipher();
}

void Channel::use_client_keys(const TeaEncryption::Key& client_keys) {
    _uses_client_keys = true;
    _send_key = client_keys;
    _receive_key = TeaEncryption::derive_encryption_key(client_keys, build_settings.derivation_key);
}

void Channel::answer_client_keys(const TeaEncryption::Key& client_keys) {
    use_client_keys(client_keys);
    // What the client sends with, the server receives with.
    std::swap(_send_key, _receive_key);
}
