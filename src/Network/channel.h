// The conversation on one connection: what arrives becomes whole packets, what is sent is enciphered. The game's
// session speaks through it, and so do the short ones for guild marks. It knows nothing of sockets and clocks.
//
//     channel.receive(socket.read());
//     while (channel.next_packet(packet)) handle(packet);
//
// The practice service speaks through the same class from the other end: it cuts by the sizes of the client's packets.
//
// A handler may do anything to the channel, also reset it: nothing here is held while a packet is handled.
#pragma once

#include <functional>
#include <initializer_list>
#include <string>

#include "src/Network/packet_sizes.h"
#include "src/Network/tea_encryption.h"

class Channel {
public:
    using Sizes = PacketSize (*)(BytesView rest);
    explicit Channel(Sizes sizes_of_what_arrives = packet_size) : _size_of(sizes_of_what_arrives) {}
    void reset();  // a new connection begins

    // ---- Receiving ----
    void receive(BytesView arrived);
    bool next_packet(Bytes& packet);  // the next whole one, opcode first; false: the rest has to wait for more bytes
    // The next one with such an opcode, out of its turn. It never overtakes a phase packet.
    bool next_urgent(Bytes& packet, std::initializer_list<u8> opcodes);
    size_t waiting() const { return _plain.size() - _read; }  // bytes

    // ---- Sending ----
    Bytes seal(BytesView packet) const;  // as it goes out; every packet by itself
    u8 next_sequence_byte();             // almost every packet ends with one
    size_t sequence_index() const { return _sequence_index; }

    // ---- Encryption ----
    void start_encryption();  // with the default key, for everything from here on in both directions
    void use_client_keys(const TeaEncryption::Key& client_keys);     // at the client's end ...
    void answer_client_keys(const TeaEncryption::Key& client_keys);  // ... and at the server's
    bool encrypted() const { return _encrypted; }
    bool uses_client_keys() const { return _uses_client_keys; }

    std::function<void(const std::string& line)> log = [](const std::string&) {};

private:
    void decipher();
    BytesView rest(size_t from) const { return BytesView(_plain).subspan(from); }

    Sizes _size_of;
    Bytes _plain;  // what is before `_read` has been handed out
    size_t _read = 0;
    Bytes _cipher;  // less than a whole block
    bool _resyncing = false;

    bool _encrypted = false;
    bool _uses_client_keys = false;
    TeaEncryption::Key _send_key = {};
    TeaEncryption::Key _receive_key = {};
    size_t _sequence_index = 0;
};
