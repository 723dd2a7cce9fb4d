/*
 * Plays the server's end of a connection in memory. say() queues bytes until read() takes them,
 * and write() keeps the client's packets in plain form for heard(). Both directions share the
 * encryption flag but hold a key each, and connect() sets all of this back through reset().
 */
#include "tests/kit/scripted_server.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "src/Network/build_settings.h"
#include "src/Network/session.h"

bool ScriptedServer::connect(const std::string& host, int port) {
    calls.push_back(host + ":" + std::to_string(port));
    reset();
    _status = reachable ? connecting : error;
    _problem = reachable ? "" : "unreachable";
    return reachable;
}

void ScriptedServer::reset() {
    _outgoing.clear();
    _encrypted = false;
    _client_to_server = _server_to_client = build_settings.default_key;
}

void ScriptedServer::poll() {
    if (_status == connecting && answers) _status = connected;
}

Bytes ScriptedServer::read() {
    // min() keeps the slice inside the queue: at 4 bytes a time with 3 left, 3 are taken.
    const size_t size = bytes_at_a_time ? std::min(bytes_at_a_time, _outgoing.size()) : _outgoing.size();
    const Bytes part(_outgoing.begin(), _outgoing.begin() + size);
    _outgoing.erase(_outgoing.begin(), _outgoing.begin() + size);
    return part;
}

void ScriptedServer::close() { _status = idle; }

void ScriptedServer::say(BytesView packet) {
    append(_outgoing, _encrypted ? BytesView(TeaEncryption::encrypt(packet, _server_to_client)) : packet);
    const bool login = packet[0] == 253 && (packet[1] == PHASE_LOGIN || packet[1] == PHASE_AUTH);
    // Set after the append, so the packet that announces the phase still goes out plain.
    if (login) _encrypted = true;
}

void ScriptedServer::write(BytesView bytes) {
    constexpr u8 CG_LOGIN2 = 109;
    const Bytes packet = _encrypted ? TeaEncryption::decrypt(bytes, _client_to_server)
                                    : Bytes(bytes.begin(), bytes.end());
    _heard.push_back(packet);
    if (packet[0] != CG_LOGIN2) return;
    // The login packet itself was deciphered with the old key; the pair set here counts from the
    // next packet on.
    std::memcpy(_client_to_server.data(), &packet[36], sizeof _client_to_server);
    _server_to_client = TeaEncryption::derive_encryption_key(_client_to_server, build_settings.derivation_key);
}

std::vector<Bytes> ScriptedServer::heard() { return std::exchange(_heard, {}); }
