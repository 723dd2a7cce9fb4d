// Neighbours come along with whoever invites them.
#include "practice/service/neighbours/neighbour.h"
#include "src/Packets/together_fields.h"

namespace practice {

namespace {

void join(Neighbour& me, const PartyInvite& p) {
    // Copies the leader, as the packet needn't last until the delayed answer.
    me.soon([&me, leader = p.leader] { me.send_party_invite_answer(true, leader); });
}

void take_in(Neighbour& me, const std::string& vid) {
    // The vid stays text, just as the command brought it, and goes back unchanged.
    me.soon([&me, vid] { me.send_chat("/party_request_accept " + vid); });
}

// The party is told his character's id, not his VID; `slot` must point into a list already
// received.
void leave(Neighbour& me, const std::string&) { me.send_party_remove(me.characters[size_t(me.slot)]->id); }

const Manners PARTIES = {{GC_PARTY_INVITE, join}};
const ClientCommands PARTY_QUESTIONS = {{"PartyRequest", take_in}};
const Wishes PARTY_WISHES = {
    {"party", with_friend([](Neighbour& me, u32 other) { me.send_party_invite(other); })},
    {"leave", leave},
};

}  // namespace

}  // namespace practice
