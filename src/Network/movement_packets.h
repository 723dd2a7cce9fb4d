// Tells the server where the avatar is and what it does in a fight. The controller reports the avatar's place in
// every frame in which it moves; out of that comes a thin stream: a start, a packet every 150 ms, an earlier one at a
// sharp turn, and a stop once the reports stay away.
//
// Places are in server units (100 a metre), directions in steps of 5 degrees (0 to 71).
#pragma once

#include "src/Network/client_packets.h"

enum EMoveFunc : u8 { FUNC_WAIT = 0, FUNC_MOVE = 1, FUNC_ATTACK = 2, FUNC_COMBO = 3 };

class MovementPackets : public ClientPackets {
public:
    using ClientPackets::ClientPackets;

    void report_player_position(int x, int y, int rot);
    void update_keepalive_position(int x, int y, int rotation);  // for the next packet; sends nothing
    bool is_moving() const { return _mv_moving; }                // as far as the server knows
    void send_combo(int x, int y, int rot, int motion);          // one swing; motions are 13 to 21
    void send_move(int x, int y, int rotation, EMoveFunc move_func = FUNC_MOVE, int arg = 0);

    void send_attack(u32 target_vid, int attack_type = 0);
    void send_shoot(int shoot_type = 0);
    void send_add_fly_targeting(u32 target_vid, int x, int y);
    void send_target(u32 vid);  // 0: nobody any more
    void send_captcha(int result);

    bool player_dead = false;            // then it can't move
    bool captcha_pending = false;        // until the player has answered it, attacks are held back ...
    Signal<> attack_blocked_by_captcha;  // ... and this reminds him, every 5 seconds at most

protected:
    void _update_move_state();
    void stand_still();  // as far as the server knows, the avatar doesn't move
    u32 _server_msec() const;

    u32 _main_vid = 0;  // of the player's own character
    int _mv_x = 0, _mv_y = 0, _mv_rot = 0;

    // The server's clock is the time on this channel plus an offset that every handshake sets anew.
    i64 _client_start_time = 0;
    i64 _time_offset = 0;

private:
    bool _can_send_move() const;
    bool counts_in_window(EMoveFunc move_func);
    void _send_move_state(EMoveFunc move_func);
    bool _blocked_by_captcha(const char* what);

    struct Sent {
        i64 time_ms = 0;
        int x = 0, y = 0;
        int rot = -1;  // -1: none yet
    } _sent;           // with the last packet
    bool _mv_moving = false;
    i64 _mv_report_frame = -1;
    i64 _mv_window_start_ms = 0;
    int _mv_window_count = 0;
    i64 _captcha_block_notice_ms = -100000;
};
