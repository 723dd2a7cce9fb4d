#include "practice/service/say/groups.h"

#include "engine/net/packet_writer.h"

namespace practice {

namespace say {

Bytes party_invitation(u32 leader_vid) { return packet_of(u8(77), leader_vid); }
Bytes party_member(u32 number, const std::string& name) { return packet_of(u8(78), number, fixed_text<25>(name)); }
Bytes party_state(u32 number, int role, int health, const PartyBonuses& bonuses) {
    Bytes packet = packet_of(u8(79), number, u8(role), u8(health));
    for (const i16 bonus : bonuses) append(packet, packet_of(u16(bonus)));
    return packet;
}
Bytes party_member_near(u32 number, u32 vid) { return packet_of(u8(91), number, vid); }
Bytes party_member_away(u32 number, u32 vid) { return packet_of(u8(92), number, vid); }
Bytes party_without(u32 number) { return packet_of(u8(80), number); }
Bytes party_shares(int mode) { return packet_of(u8(83), u8(mode)); }

Bytes pvp(u32 source, u32 target, Pvp what) { return packet_of(u8(41), source, target, u8(what)); }

Bytes question(const std::string& text, int seconds, u32 asker) {
    return packet_of(u8(46), fixed_text<64>(text), u32(seconds), asker, u8(0));
}
Bytes married_to(const std::string& name, int love) { return packet_of(u8(131), fixed_text<25>(name), u8(love)); }
Bytes love(int points) { return packet_of(u8(132), u8(points)); }

}  // namespace say

}  // namespace practice
