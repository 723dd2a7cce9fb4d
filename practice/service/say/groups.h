// What the service says about people who belong together, or fight each other. Each of these is one packet.
#pragma once

#include <array>

#include "engine/core/bytes.h"
#include "practice/service/actors.h"

namespace practice {

namespace say {

// ---- Parties: members are told by the numbers of their characters ----
Bytes party_invitation(u32 leader_vid);
Bytes party_member(u32 number, const std::string& name);  // without a name: he isn't in the game
using PartyBonuses = std::array<i16, 7>;                  // exp first, then by role
Bytes party_state(u32 number, int role, int health, const PartyBonuses& bonuses);  // in percent
Bytes party_member_near(u32 number, u32 vid);
Bytes party_member_away(u32 number, u32 vid);
Bytes party_without(u32 number);
Bytes party_shares(int mode);

// ---- Duels ----
enum Pvp : u8 { END, CHALLENGE, FIGHT, REVENGE };
Bytes pvp(u32 source, u32 target, Pvp what);

// ---- Marriages ----
Bytes question(const std::string& text, int seconds, u32 asker);
Bytes married_to(const std::string& name, int love);
Bytes love(int points);

}  // namespace say

}  // namespace practice
