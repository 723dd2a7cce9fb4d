/*
 * Decides which of the frame-by-frame position reports become packets, and sends the packets of a
 * fight. A report stores the place, then compares it with _sent, the place and time of the last
 * movement packet; _send_move_state asks the shared window, updates _sent and sends.
 * _update_move_state has to run once a frame, because a stop is recognised only by the absence of
 * reports. Attacks and shots skip all this and depend on the captcha instead.
 */
#include "src/Network/movement_packets.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/core/tree.h"
#include "engine/net/packet_writer.h"
#include "engine/platform/platform.h"

namespace {

constexpr int MOVE_SYNC_INTERVAL_MS = 150;
constexpr int MOVE_TURN_MIN_GAP_MS = 63;
constexpr int MOVE_TURN_THRESHOLD = 2;  // steps
constexpr int MOVE_IN_PLACE_MS = 1000;  // it pushes against something
constexpr int MOVE_WINDOW_MS = 500;
constexpr int MOVE_WINDOW_MAX = 8;
constexpr int CAPTCHA_NOTICE_MS = 5000;

// Takes the shorter way round the circle: from 70 to 3 the plain difference is 67, so the answer
// is 72 - 67 = 5. A negative b means that no direction was sent yet, and a full turn exceeds any
// threshold.
int _rot_distance(int a, int b) {
    constexpr int FULL_TURN = 72;
    if (b < 0) return FULL_TURN;
    const int distance = std::abs(a - b) % FULL_TURN;
    return std::min(distance, FULL_TURN - distance);
}

}  // namespace

// ---- Movement ----

bool MovementPackets::_can_send_move() const { return in_phase(PHASE_GAME) && !player_dead && _can_send_game_packet(); }

void MovementPackets::update_keepalive_position(int x, int y, int rotation) {
    _mv_x = x;
    _mv_y = y;
    _mv_rot = rotation;
}

void MovementPackets::report_player_position(int x, int y, int rot) {
    update_keepalive_position(x, y, rot);
    _mv_report_frame = tree().frame_number();
    if (!_can_send_move()) {
        // Forgetting the run here makes the first report after the obstacle send a start at once.
        _mv_moving = false;
        return;
    }
    if (!std::exchange(_mv_moving, true)) return _send_move_state(FUNC_MOVE);

    const i64 since = platform.milliseconds() - _sent.time_ms;
    const bool in_place = x == _sent.x && y == _sent.y;
    const bool turned = since >= MOVE_TURN_MIN_GAP_MS && _rot_distance(rot, _sent.rot) >= MOVE_TURN_THRESHOLD;
    // While running, 100 ms after the last packet a turn from 10 to 12 is sent, but one from 10 to
    // 11 waits for the 150 ms. In place only the full second counts, however much the avatar
    // turns.
    if (in_place ? since >= MOVE_IN_PLACE_MS : since >= MOVE_SYNC_INTERVAL_MS || turned) _send_move_state(FUNC_MOVE);
}

// The avatar has stopped once a whole frame went by without a report.
void MovementPackets::_update_move_state() {
    // A difference of 1 is still normal, since this may run before the current frame's report has
    // come in.
    if (!_mv_moving || tree().frame_number() - _mv_report_frame <= 1) return;
    _mv_moving = false;
    if (_can_send_move()) _send_move_state(FUNC_WAIT);
}

void MovementPackets::stand_still() {
    _mv_moving = false;
    _sent.rot = -1;
}

// Movement and combos share one limit. A stop always goes out: without it, the others would see the avatar run on.
bool MovementPackets::counts_in_window(EMoveFunc move_func) {
    const i64 now = platform.milliseconds();
    // The window doesn't slide: it starts with the first request after the old one has run out.
    // Stops are counted too, so seven moves and a stop leave no room for a combo.
    if (now - _mv_window_start_ms > MOVE_WINDOW_MS) {
        _mv_window_start_ms = now;
        _mv_window_count = 0;
    }
    if (move_func != FUNC_WAIT && _mv_window_count >= MOVE_WINDOW_MAX) return false;
    ++_mv_window_count;
    return true;
}

void MovementPackets::_send_move_state(EMoveFunc move_func) {
    // A refused packet leaves _sent untouched, so the time since the last one keeps growing and a
    // later report tries again.
    if (!counts_in_window(move_func)) return;
    _sent = {.time_ms = platform.milliseconds(), .x = _mv_x, .y = _mv_y, .rot = _mv_rot};
    send_move(_mv_x, _mv_y, _mv_rot, move_func);
}

void MovementPackets::send_combo(int x, int y, int rot, int motion) {
    if (motion < 13 || motion > 21 || !_can_send_move()) return;
    // A running avatar is stopped first, at the place of the swing. That stop also takes a place
    // in the window, so the combo after it may be dropped.
    if (std::exchange(_mv_moving, false)) {
        update_keepalive_position(x, y, rot);
        _send_move_state(FUNC_WAIT);
    }
    if (counts_in_window(FUNC_COMBO)) send_move(x, y, rot, FUNC_COMBO, motion);
}

// Checks the phase but not the window; whoever calls it directly has to ask counts_in_window first
// if the limit is to hold.
void MovementPackets::send_move(int x, int y, int rotation, EMoveFunc move_func, int arg) {
    if (!_can_send_move()) return;
    send(packet_of(CG_MOVE, u8(move_func), u8(arg), u8(rotation), u32(x), u32(y), _server_msec()));
}

u32 MovementPackets::_server_msec() const {
    return static_cast<u32>(platform.milliseconds() - _client_start_time + _time_offset);
}

// ---- Fighting ----

bool MovementPackets::_blocked_by_captcha(const char* what) {
    if (!captcha_pending) return false;
    const i64 now = platform.milliseconds();
    // Attacks and shots share this timer, so alternating them doesn't bring more reminders. Its
    // start value of -100000 lets the first one through at once.
    if (now - _captcha_block_notice_ms > CAPTCHA_NOTICE_MS) {
        _captcha_block_notice_ms = now;
        _log("%s non inviato: captcha anti-bot in attesa di risposta", what);
        attack_blocked_by_captcha.emit();
    }
    return true;
}

void MovementPackets::send_attack(u32 target_vid, int attack_type) {
    if (!_blocked_by_captcha("CG_ATTACK")) send(packet_of(CG_ATTACK, u8(attack_type), target_vid, u16(0)));
}

void MovementPackets::send_shoot(int shoot_type) {
    if (!_blocked_by_captcha("CG_SHOOT")) send(packet_of(CG_SHOOT, u8(shoot_type)));
}

void MovementPackets::send_add_fly_targeting(u32 target_vid, int x, int y) {
    send(packet_of(CG_ADD_FLY_TARGETING, target_vid, u32(x), u32(y)));
}

void MovementPackets::send_target(u32 vid) { send(packet_of(CG_TARGET, vid)); }

void MovementPackets::send_captcha(int result) {
    _log("CG_CAPTCHA risposta=%d", result);
    // Clamped because the field has 16 bits: 40000 goes out as 32767, where a plain cast would
    // turn it into -25536.
    _send_encrypted(packet_of(CG_CAPTCHA, i16(std::clamp(result, -32768, 32767))));
}
