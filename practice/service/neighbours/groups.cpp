// What neighbours do together with others: they come along with whoever invites them, and marry whoever asks.
#include "practice/service/neighbours/neighbour.h"
#include "src/Packets/group_fields.h"

namespace practice {

namespace {

void join(Neighbour& me, const PartyInvite& p) {
    // The leader is copied out, since the answer goes off later, when the packet may be gone.
    me.soon([&me, leader = p.leader] { me.send_party_invite_answer(true, leader); });
}

void take_in(Neighbour& me, const std::string& vid) {
    me.soon([&me, vid] { me.send_chat("/party_request_accept " + vid); });
}

// He takes himself out, by the id of the character he plays, so the list of characters must have
// arrived.
void leave(Neighbour& me, const std::string&) { me.send_party_remove(me.characters[size_t(me.slot)]->id); }

void marry(Neighbour& me, const QuestConfirm& p) {
    me.soon([&me, from = p.pid] { me.send_quest_confirm(true, from); });
}
void propose(Neighbour& me, u32 to) {
    // The command names nobody; the target chosen just before it says whom he means.
    me.send_target(to);
    me.send_chat("/ceremony");
}

const Manners GROUPS = {{GC_PARTY_INVITE, join}, {GC_QUEST_CONFIRM, marry}};
const ClientCommands GROUP_QUESTIONS = {{"PartyRequest", take_in}};
// Inviting and marrying need the friend near, so with_friend() wraps them; leaving and divorcing
// work from anywhere.
const Wishes GROUP_WISHES = {
    {"party", with_friend([](Neighbour& me, u32 other) { me.send_party_invite(other); })},
    {"leave", leave},
    {"marry", with_friend(propose)},
    {"divorce", [](Neighbour& me, const std::string&) { me.send_chat("/divorce"); }},
};

}  // namespace

}  // namespace practice
