// Neighbours take up every challenge, and fight until one of the two lies on the ground.
#include <algorithm>

#include "engine/core/wait.h"
#include "practice/service/neighbours/neighbour.h"
#include "src/Packets/together_fields.h"

namespace practice {

namespace {

// Lives as a child of the neighbour from the start of a duel until fight() frees it. On each beat
// he either strikes or takes one step towards his opponent.
class Fight : public Node {
public:
    Fight(Neighbour& neighbour, u32 opponent) : Node("Fight"), me(neighbour), _opponent(opponent) {}

private:
    void entered() override {
        constexpr double BETWEEN_BLOWS = 0.8;
        every(BETWEEN_BLOWS, [this] { go_on(); });
    }
    void go_on() {
        constexpr float ARM = 2 * METRE, STEP = 4 * METRE;
        constexpr int FIRST_BLOW = 14, BLOWS = 4;
        const auto own = me.people.find(me.vid()), other = me.people.find(_opponent);
        // Skips this beat only: the timer runs on, so he resumes once he is up and both are in
        // sight again.
        if (me.player_dead || own == me.people.end() || other == me.people.end()) return;
        // A reference into the map: a step changes his own entry, from which the next beat
        // measures.
        Vec2& at = own->second.at;
        const Vec2 way = other->second.at - at;
        const float far = glm::length(way);
        // Degrees in steps of 5, from 0 to 71. Adding 360 keeps it positive: -90 gives 270 / 5 =
        // 54, and 90 gives 450 / 5 = 90, which wraps to 18.
        const int direction = (int(glm::degrees(std::atan2(way.x, way.y))) + 360) / 5 % 72;
        if (far <= ARM) {
            me.send_combo(int(at.x), int(at.y), direction, FIRST_BLOW + _blows++ % BLOWS);
            return me.send_attack(_opponent);
        }
        // Aims at half an arm's length, at most 4 m a beat: from 10 m he walks 4, from 3 m he
        // walks 2. `far` is above ARM here, so never zero.
        at += way / far * std::min(far - ARM / 2, STEP);
        me.send_move(int(at.x), int(at.y), direction);
    }

    Neighbour& me;
    const u32 _opponent;
    int _blows = 0;
};

void fight(Neighbour& me, const Pvp& p) {
    if (p.source != me.vid() && p.target != me.vid()) return;
    const u32 other = p.source == me.vid() ? p.target : p.source;
    // Any news of a duel of his ends the running fight first, so there is at most one.
    if (Node* earlier = me.child("Fight")) earlier->free();
    if (p.mode == Pvp::FIGHT) me.add<Fight>(me, other);
    // Only a challenge from the other is taken up, by the same command; his own comes back with
    // him as source and needs no answer.
    if (p.mode == Pvp::CHALLENGE && other == p.source)
        me.soon([&me, other] { me.send_chat(fill_text("/pvp %d", other)); });
}

void challenge(Neighbour& me, const std::string&) {
    const u32 vid = me.friend_vid();
    if (vid) me.send_chat(fill_text("/pvp %d", vid));
    else me.answer("Come to me, and we shall see.");
}

const Manners DUELS = {{GC_PVP, fight}};
const Wishes FIGHTS = {{"duel", challenge}};

}  // namespace

}  // namespace practice
