/*
 * Plays one client's connection from the handshake to the end. Each frame reads what has come,
 * cuts it into packets and hands each to the answers that fit the current phase; replies go out
 * through send(), and enter_phase() moves both sides on. A packet that nobody answers is merely
 * logged, while an unknown opcode or a wrong sequence byte ends the line.
 */
#include "practice/service/line.h"

#include "engine/core/wait.h"
#include "engine/platform/platform.h"
#include "practice/service/answers.h"
#include "practice/service/request_sizes.h"
#include "practice/service/service.h"
#include "practice/service/story.h"
#include "practice/service/together/friends.h"
#include "practice/service/village/drawing.h"
#include "src/Guilds/mark_download.h"
#include "src/Network/network_log.h"

namespace practice {

namespace {

u32 milliseconds() { return static_cast<u32>(platform.milliseconds()); }

bool answer_before_game(Line& line, BytesView packet) {
    using namespace answers;
    // This goes before the phases: a line for marks has one set of answers, whatever its phase.
    if (line.for_marks) return MARKS.receive(line, packet);
    switch (line.phase()) {
        case PHASE_HANDSHAKE: return HANDSHAKE.receive(line, packet);
        case PHASE_AUTH: return AUTHENTICATION.receive(line, packet);
        case PHASE_LOGIN: return LOGIN.receive(line, packet);
        case PHASE_SELECT: return SELECTION.receive(line, packet);
        case PHASE_LOADING: return LOADING.receive(line, packet);
        default: return false;
    }
}

}  // namespace

Line::Line(PracticeService& its_service, std::unique_ptr<Connection> connection, GameMap* its_map)
    : service(its_service), map(its_map), _connection(std::move(connection)), _channel(request_size) {}

void Line::entered() {
    enter_phase(PHASE_HANDSHAKE);
    shake_hands();
    constexpr double BETWEEN_PINGS = 30;
    every(BETWEEN_PINGS, [this] {
        // Before the encryption nobody is pinged. Then the first ping raises the count to 1 and
        // pong() sets it back to 0; if it is still 1 after 30 seconds, that is logged, but the
        // line stays.
        if (!_channel.encrypted()) return;
        if (_pings++ > 0) mistake("hasn't answered the last ping");
        send(packet_of(GC_PING));
    });
}

void Line::leaving() {
    leave_game();
    _connection->close();
}

void Line::show_characters() {
    say::Cores cores;
    for (size_t slot = 0; slot < cores.size(); ++slot)
        if (const auto& character = account->characters[slot]) cores[slot] = service.core_of(*character);
    send(say::kingdom(account->kingdom));
    enter_phase(PHASE_SELECT);
    send(say::characters(*account, cores));
}

// Does nothing without a player, so leaving() may call it again. The player goes only after the
// guilds, the map and the friends were told, for they need him or his name.
void Line::leave_game() {
    if (!player) return;
    // Both refer to the player, and the next one may come on the same line.
    if (auto* stories = child<Stories>()) stories->free();
    if (auto* drawing = child<BonusDrawing>()) drawing->free();
    service.guilds.went(*player);
    player->remember();
    map->leave(*player);
    leave_friends(service, player->name);
    player.reset();
    service.save();
    _phase = PHASE_CLOSE;
}

void Line::hang_up() { free(); }

std::string Line::who() const {
    if (player) return player->name;
    return account ? account->name : "somebody";
}

// ---- Sending ----

void Line::send(const Bytes& packet) {
    const PacketSize size = for_marks ? mark_download_size(packet) : packet_size(packet);
    // A wrong size is only logged; the packet goes out all the same.
    if (size.guessed || size.size != packet.size())
        log_error("[practice] packet %d has %d bytes, not the client's %d", packet[0], packet.size(), size.size);
    _connection->write(_channel.seal(packet));
}

void Line::enter_phase(int phase) {
    _phase = phase;
    send(packet_of(GC_PHASE, u8(phase)));
    // Comes after send(), so the phase packet itself is sealed before the encryption starts.
    if (phase == PHASE_AUTH || phase == PHASE_LOGIN) _channel.start_encryption();
}

// ---- Receiving ----

void Line::update(double) {
    _connection->poll();
    if (_connection->status() != Connection::connected) return hang_up();
    constexpr size_t MOST_UNREAD = 4 << 20;
    if (_connection->unsent() > MOST_UNREAD) {
        mistake("reads nothing of what it is told");
        return hang_up();
    }
    _channel.receive(_connection->read());
    // One read may bring several packets. If one of them frees the line, the rest are left alone.
    for (Bytes packet; !freed() && _channel.next_packet(packet);) handle(packet);
}

void Line::handle(BytesView packet) {
    if (_phase == PHASE_CLOSE) return;  // said before the client knew that it plays elsewhere now
    const u8 opcode = packet[0];
    if (request_size(packet).guessed) {
        mistake("no packet begins with 0x%02X in phase %s", opcode, phase_name(_phase));
        return hang_up();
    }
    // Before the encryption, there are none.
    if (_channel.encrypted() && ends_with_sequence_byte(opcode)) {
        const u8 expected = _channel.next_sequence_byte();
        if (packet.back() != expected) {
            mistake("packet %d ends with sequence byte 0x%02X, not 0x%02X", opcode, packet.back(), expected);
            return hang_up();
        }
        // The sequence byte is cut off, so the answers never see it.
        packet = packet.first(packet.size() - 1);
    }
    if (answers::ANY_PHASE.receive(*this, packet)) return;
    const bool in_game = _phase == PHASE_GAME || _phase == PHASE_DEAD;
    // The game's answers get the player, the others the line. In the game without a player, the
    // latter return false and the packet is logged.
    const bool answered = in_game && player ? answers::Answers::all().receive(*player, packet)
                                            : answer_before_game(*this, packet);
    if (!answered) mistake("packet %d has no answer in phase %s", opcode, phase_name(_phase));
}

// ---- The client's clock ----

void Line::shake_hands(i32 delta) {
    ++_handshakes;
    _handshake = static_cast<u32>(platform.random_whole(1, 1 << 30));
    _handshake_sent = milliseconds();
    send(packet_of(GC_HANDSHAKE, _handshake, _handshake_sent, u32(delta)));
}

// Until the client's idea of the time is close enough. A slow line never gets there; it may play all the same.
void Line::hand_shaken(u32 value, u32 client_time) {
    constexpr i32 CLOSE = 50;
    constexpr int MOST_HANDSHAKES = 8;
    if (value != _handshake) mistake("repeats the handshake %d as %d", _handshake, value);
    // As signed differences, both stay right when the 32-bit clock wraps. If the client's clock is
    // 80 ms behind and the reply took 120 ms, the next handshake carries 60. The one from
    // entered() counts too, so after the eighth the line goes on regardless.
    const i32 late = i32(milliseconds() - client_time);
    const i32 there_and_back = i32(milliseconds() - _handshake_sent);
    if (std::abs(late) > CLOSE && _handshakes < MOST_HANDSHAKES) return shake_hands(there_and_back / 2);
    send(packet_of(GC_TIME_SYNC));
    enter_phase(map ? PHASE_LOGIN : PHASE_AUTH);
}

void Line::pong() {
    if (_pings == 0) mistake("answers a ping that nobody sent");
    _pings = 0;
}

}  // namespace practice
