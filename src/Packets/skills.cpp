// Skills, and the quickslots that hold them.
#include "src/Client/game_client.h"
#include "src/Client/quickslots.h"
#include "src/Packets/subjects.h"

namespace {

struct SupportSkill : Packet<13> {
    u32 skill = at(1);
    u32 vid = at(5);
    u32 level = at(9);
};
void _handle_support_skill(GameClient&, const SupportSkill& p) {
    log_line("[Skill] support skill %d of VID=%d, level %d", p.skill, p.vid, p.level);
}

// ---- Quickslots ----

struct QuickslotAdd : Packet<5> {
    u8 slot = at(1);
    u8 type = at(2);  // of a QuickslotEntry
    u16 value = at(3);
};
void _handle_quickslot_add(GameClient& gc, const QuickslotAdd& p) { gc.quickslots.set(p.slot, {p.type, p.value}); }

struct QuickslotDel : Packet<2> {
    u8 slot = at(1);
};
void _handle_quickslot_del(GameClient& gc, const QuickslotDel& p) { gc.quickslots.set(p.slot, {}); }

struct QuickslotSwap : Packet<3> {
    u8 a = at(1);
    u8 b = at(2);
};
void _handle_quickslot_swap(GameClient& gc, const QuickslotSwap& p) { gc.quickslots.swap(p.a, p.b); }

}  // namespace

const PacketSubject SKILLS = {
    {28, _handle_quickslot_add},
    {29, _handle_quickslot_del},
    {30, _handle_quickslot_swap},
    {148, _handle_support_skill},
};
