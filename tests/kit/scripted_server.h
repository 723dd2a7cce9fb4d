// The server's side of a game session, played by a test: it says what it is told to, and reads what the client sent.
//
//     server.phase(PHASE_AUTH);
//     session.send_login("ada", "secret");
//     EXPECT_EQ(server.heard().back().opcode(), 111);
#pragma once

#include <vector>

#include "engine/net/connection.h"
#include "engine/net/packet_writer.h"
#include "src/Network/opcodes.h"
#include "src/Network/tea_encryption.h"

class ScriptedServer : public Connection {
public:
    // ---- What the session sees ----
    bool connect(const std::string& host, int port) override;
    void poll() override;
    Bytes read() override;
    void write(BytesView bytes) override;
    size_t unsent() const override { return takes_all ? 0 : 1; }
    void close() override;

    // ---- What the test does ----
    bool reachable = true;           // false: connect() fails at once
    bool answers = true;             // false: a connection stays on its way
    bool takes_all = true;           // false: the line is slow, and what the client writes waits
    size_t bytes_at_a_time = 0;      // 0: everything at once
    std::vector<std::string> calls;  // "game.example:14002"

    void say(BytesView packet);  // enciphered once a login phase has been announced
    template <class... Values> void say(u8 opcode, const Values&... values) { say(packet_of(opcode, values...)); }
    void phase(int number) { say(GC_PHASE, u8(number)); }
    void hang_up() { _status = idle; }

    std::vector<Bytes> heard();  // packets as the client built them, each once; takes them away

private:
    void reset();

    Bytes _outgoing;
    std::vector<Bytes> _heard;
    bool _encrypted = false;
    TeaEncryption::Key _client_to_server = {};
    TeaEncryption::Key _server_to_client = {};
};
