// The game's session with a scripted server at the other end, and the road from the login into the game.
#pragma once

#include "src/Network/build_settings.h"
#include "src/Network/network_manager.h"
#include "tests/kit/scripted_server.h"
#include "tests/kit/user_data_test.h"

// The stages build on each other: enter_game() runs reach_selection(), that runs authenticate(),
// and that runs reach_authentication(). A test calls the furthest one it needs. Signals of the
// session are noted in the lists at the end on the way, so these may hold entries before the
// test's own steps begin.
class SessionTest : public UserDataTest {
protected:
    static constexpr u32 LOGIN_KEY = 0xFEEDBEEF;
    static constexpr auto PASSWORD = "geheim123";

    SessionTest() {
        platform.arguments = {"--no-whitelist", "--net-verbose"};
        stop_clock();
        // The settings are global: whatever an earlier test changed is wiped before the session is
        // made.
        build_settings = {};
        build_settings.server_produzione = "game.example";
        session = root.add(std::make_unique<NetworkManager>());
        auto scripted = std::make_unique<ScriptedServer>();
        // Ownership moves to the session two lines down; this pointer is valid only as long as the
        // session keeps that socket.
        server = scripted.get();
        session->_socket = std::move(scripted);

        session->phase_changed.connect(session, [this](int phase) { phases.push_back(phase); });
        session->packet_received.connect(session, [this](int opcode, BytesView) { passed_on.push_back(opcode); });
        session->login_failed.connect(session, [this](const std::string& reason) {
            events.push_back("refused " + reason);
        });
        session->disconnected.connect(session, [this](const std::string& reason) { events.push_back(reason); });
        session->warp_failed.connect(session, [this](const std::string& reason) { events.push_back(reason); });
        session->reconnect_attempt.connect(session, [this](int attempt) {
            events.push_back("again " + std::to_string(attempt));
        });
        session->reconnect_failed.connect(session, [this] { events.push_back("given up"); });
        session->login_success.connect(session, [this](const CharacterList& list) { characters = list; });
    }

    void step() { frame(0.05); }
    void pass(double seconds) {
        // Counts in frames of 0.05 seconds: pass(0.1) makes two of them.
        for (double passed = 0; passed < seconds; passed += 0.05) step();
    }
    // Until everything that the server has said has arrived, also byte by byte.
    void listen() {
        // 600 frames of 0.05 seconds are 30 seconds of frame time.
        for (int i = 0; i < 600; ++i) step();
    }

    void reach_authentication() {
        session->connect_to_server();
        pass(0.1);
        server->phase(PHASE_HANDSHAKE);
        server->say(GC_HANDSHAKE, u32(7), u32(1000), u32(0));
        server->phase(PHASE_AUTH);
        listen();
    }
    void authenticate() {
        reach_authentication();
        session->send_login("ada", PASSWORD);
        server->say(GC_AUTH_SUCCESS, LOGIN_KEY, u8(1));
        listen();
    }
    void reach_selection() {
        authenticate();
        session->connect_to_game_server();
        // Connecting empties the server's queue, so the server may speak only once the new
        // connection has been made.
        pass(0.2);
        log_in_by_key();
    }
    void log_in_by_key() {
        server->phase(PHASE_HANDSHAKE);
        server->phase(PHASE_LOGIN);
        listen();
        // The client must have heard of the login phase before this. When a login packet with
        // opcode 109 reaches the server, its keys change, so what it says next has to come after
        // the login.
        session->send_login("ada", PASSWORD);
        server->say(GC_EMPIRE, u8(2));
        server->phase(PHASE_SELECT);
        server->say(character_list());
        listen();
    }
    void enter_game() {
        reach_selection();
        session->send_character_select(1);
        server->phase(PHASE_LOADING);
        server->say(GC_MAIN_CHARACTER, u32(55), u16(4), fixed_text<25>("Ada"), u32(100), u32(200), zeros<6>);
        server->phase(PHASE_GAME);
        listen();
    }

    // Slot 1 plays on the present core, slot 2 on another.
    static Bytes character_list() {
        Bytes packet = packet_of(GC_LOGIN_SUCCESS_NEWSLOT);
        // Port 0 marks an empty slot, which also gets the id 0. Slots count from 0, so 14002
        // belongs to slot 1.
        for (const u16 port : {0, 14002, 14003, 0, 0}) {
            append(packet, u32(port ? 9 : 0));
            append(packet, fixed_text<56>("Ada"));
            append(packet, std::array<u8, 4>{10, 0, 0, 1});
            append(packet, port);
            append(packet, zeros<6>);
        }
        // The slots don't fill the packet; the rest up to 454 bytes becomes zeros.
        packet.resize(454);
        return packet;
    }

    std::vector<int> opcodes_heard() {
        std::vector<int> opcodes;
        // heard() empties the server's list, so a second call gives only what was sent since.
        for (const Bytes& packet : server->heard()) opcodes.push_back(packet[0]);
        return opcodes;
    }

    Ref<NetworkManager> session;
    ScriptedServer* server = nullptr;
    std::vector<int> phases, passed_on;
    std::vector<std::string> events;
    CharacterList characters;
};
