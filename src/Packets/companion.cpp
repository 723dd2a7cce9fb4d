// The companion who goes along with a player and blesses him.
#include "src/Client/game_client.h"
#include "src/Packets/subjects.h"
#include "src/World/Actors/entity.h"
#include "src/World/Actors/skill_motions.h"
#include "src/World/Player/player.h"

namespace {

struct CompanionAction : Packet<2> {
    u8 action = at(1);  // 0: he may be made now
};
void _handle_buff_npc_action(GameClient&, const CompanionAction& p) {
    log_line("[Shamano] GC_BUFF_NPC_ACTION azione %d", p.action);
}

struct CompanionUsesSkill : Packet<13> {
    u32 skill = at(1);
    u32 vid = at(5);
    u32 level = at(9);
};
void _handle_buff_npc_use_skill(GameClient& gc, const CompanionUsesSkill& p) {
    Player* own = gc.player();
    if (own && gc.is_own(p.vid)) own->play_skill_animation(int(p.skill));
    if (Entity* companion = gc.other(p.vid)) companion->play_skill(int(p.skill), grade_of(int(p.level)));
}

}  // namespace

const PacketSubject COMPANION = {
    {164, _handle_buff_npc_action},
    {165, _handle_buff_npc_use_skill},
};
