// Whom the player has targeted, as the server sees it, and small news about actors: their speed, effects on them, and
// the time.
#pragma once

#include <vector>

#include "engine/net/packet.h"

class GameClient;

// ---- The target ----

struct TargetCreate : Packet<43> {  // opcode 125
    std::string name = text(5, 33);
    u32 vid = at(38);
};
void _handle_target_create(GameClient& gc, const TargetCreate& p);

struct TargetDelete : Packet<5> {};  // opcode 124
void _handle_target_delete(GameClient& gc, const TargetDelete& p);

struct TargetHp : Packet<6> {  // opcode 63
    u32 vid = at(1);           // 0: nobody any more
    u8 percent = at(5);
    u32 hp = at(6).from_length(14);
    u32 max_hp = at(10).from_length(14);
};
void _handle_target_hp(GameClient& gc, const TargetHp& p);

struct TargetUpdate : Packet<14> {  // opcode 123: where the target of a quest is
    u32 id = at(1);
    u32 x = at(5);
    u32 y = at(9);
};
void _handle_target_update(GameClient& gc, const TargetUpdate& p);

struct TargetInfo : Packet<17> {  // opcode 58
    u32 vid = at(1);
    u32 race = at(5);
    u32 level = at(9);
    u32 skill_level = at(13);
};
void _handle_target_info(GameClient& gc, const TargetInfo& p);

// ---- Actors ----

struct ChangeSpeed : Packet<7> {  // opcode 18
    u32 vid = at(1);
    u8 move_speed = at(5);
    u8 attack_speed = at(6);
};
void _handle_change_speed(GameClient& gc, const ChangeSpeed& p);

struct SpecialEffect : Packet<6> {  // opcode 114
    u32 vid = at(1);
    u8 number = at(5);
};
void _handle_special_effect(GameClient& gc, const SpecialEffect& p);

struct SupportSkill : Packet<13> {  // opcode 148
    u32 skill = at(1);
    u32 vid = at(5);
    u32 level = at(9);
};
void _handle_support_skill(GameClient& gc, const SupportSkill& p);

// ---- The player, and the time ----

struct KillLog : Packet<37> {  // opcode 68
    std::vector<i32> counters() const {
        std::vector<i32> found;
        for (size_t i = 1; i + sizeof(i32) <= length(); i += sizeof(i32)) found.push_back(at(i));
        return found;
    }
};
void _handle_kill_log(GameClient& gc, const KillLog& p);

struct ServerTime : Packet<5> {  // opcode 106
    u32 seconds = at(1);
};
void _handle_time(GameClient& gc, const ServerTime& p);
