#include "practice/service/say/groups.h"

#include "engine/net/packet_writer.h"
#include "src/Network/opcodes.h"

namespace practice {

namespace say {

Bytes party_invitation(u32 leader_vid) { return packet_of(GC_PARTY_INVITE, leader_vid); }
Bytes party_member(u32 number, const std::string& name) {
    return packet_of(GC_PARTY_ADD, number, fixed_text<25>(name));
}
Bytes party_state(u32 number, int role, int health, const PartyBonuses& bonuses) {
    Bytes packet = packet_of(GC_PARTY_UPDATE, number, u8(role), u8(health));
    for (const i16 bonus : bonuses) append(packet, packet_of(u16(bonus)));
    return packet;
}
Bytes party_member_near(u32 number, u32 vid) { return packet_of(GC_PARTY_LINK, number, vid); }
Bytes party_member_away(u32 number, u32 vid) { return packet_of(GC_PARTY_UNLINK, number, vid); }
Bytes party_without(u32 number) { return packet_of(GC_PARTY_REMOVE, number); }
Bytes party_shares(int mode) { return packet_of(GC_PARTY_PARAMETER, u8(mode)); }

Bytes pvp(u32 source, u32 target, Pvp what) { return packet_of(GC_PVP, source, target, u8(what)); }

Bytes question(const std::string& text, int seconds, u32 asker) {
    return packet_of(GC_QUEST_CONFIRM, fixed_text<64>(text), u32(seconds), asker, u8(0));
}
Bytes married_to(const std::string& name, int love) { return packet_of(GC_LOVER_INFO, fixed_text<25>(name), u8(love)); }
Bytes love(int points) { return packet_of(GC_LOVE_POINT_UPDATE, u8(points)); }

}  // namespace say

}  // namespace practice
