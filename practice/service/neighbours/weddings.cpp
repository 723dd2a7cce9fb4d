// Neighbours marry whoever asks.
#include "practice/service/neighbours/neighbour.h"
#include "src/Packets/together_fields.h"

namespace practice {

namespace {

// The pid is copied into the lambda, so what soon runs doesn't rest on p, which is only a
// reference.
void marry(Neighbour& me, const QuestConfirm& p) {
    me.soon([&me, from = p.pid] { me.send_quest_confirm(true, from); });
}
// The target goes out before the command, since the command itself names nobody.
void propose(Neighbour& me, u32 to) {
    me.send_target(to);
    me.send_chat("/ceremony");
}

const Manners WEDDINGS = {{GC_QUEST_CONFIRM, marry}};
const Wishes WEDDING_WISHES = {
    {"marry", with_friend(propose)},
    {"divorce", [](Neighbour& me, const std::string&) { me.send_chat("/divorce"); }},
};

}  // namespace

}  // namespace practice
