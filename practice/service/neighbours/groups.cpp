// What neighbours do together with others: they come along with whoever invites them, and marry whoever asks.
#include "practice/service/neighbours/neighbour.h"

namespace practice {

namespace {

struct Invitation : Packet<5> {
    u32 leader = at(1);
};
void join(Neighbour& me, const Invitation& p) {
    me.soon([&me, leader = p.leader] { me.send_party_invite_answer(true, leader); });
}

void take_in(Neighbour& me, const std::string& vid) {
    me.soon([&me, vid] { me.send_chat("/party_request_accept " + vid); });
}

void leave(Neighbour& me, const std::string&) { me.send_party_remove(me.characters[size_t(me.slot)]->id); }

struct Proposal : Packet<74> {
    u32 from = at(69);
};
void marry(Neighbour& me, const Proposal& p) {
    me.soon([&me, from = p.from] { me.send_quest_confirm(true, from); });
}
void propose(Neighbour& me, u32 to) {
    me.send_target(to);
    me.send_chat("/ceremony");
}

const Manners GROUPS = {{77, join}, {46, marry}};
const ClientCommands GROUP_QUESTIONS = {{"PartyRequest", take_in}};
const Wishes GROUP_WISHES = {
    {"party", with_friend([](Neighbour& me, u32 other) { me.send_party_invite(other); })},
    {"leave", leave},
    {"marry", with_friend(propose)},
    {"divorce", [](Neighbour& me, const std::string&) { me.send_chat("/divorce"); }},
};

}  // namespace

}  // namespace practice
