#include "practice/service/neighbours/neighbour.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/core/wait.h"
#include "engine/text/split.h"
#include "practice/service/together/markets.h"

namespace practice {

namespace {

struct Whisper : Packet<39> {
    u8 kind = at(3);  // 0: somebody says it
    std::string from = text(4, 25);
    std::string said = text(37, length());
};
void do_what_is_asked(Neighbour& me, const Whisper& p) {
    if (p.kind != 0) return;
    me.friend_name = p.from;
    const auto [word, rest] = halves(p.said);
    if (const Wishes::Run wish = Wishes::named(word)) return wish(me, std::string(rest));
    me.soon([&me] { me.answer("Good day! Ask me for: " + Wishes::all_words()); });
}

struct Chat : Packet<10> {
    u8 type = at(3);
    std::string said = text(9, length());
};
void follow_command(Neighbour& me, const Chat& p) {
    const auto [word, rest] = halves(p.said);
    const ClientCommands::Run command = p.type == say::COMMAND ? ClientCommands::named(word) : nullptr;
    if (command) command(me, rest);
}

const Manners TALK = {{34, do_what_is_asked}, {4, follow_command}};

// ---- Whom he sees ----

struct Appears : Packet<36> {
    u32 vid = at(1);
    Vec2 place = {u32(at(9)), u32(at(13))};
    ActorKind kind = ActorKind(u8(at(21)));
    u16 race = at(22);
};
struct Details : Packet<34> {
    u32 vid = at(1);
    std::string name = text(5, 25);
};
struct Moves : Packet<24> {
    u32 vid = at(4);
    Vec2 to = {u32(at(8)), u32(at(12))};
};
struct Disappears : Packet<5> {
    u32 vid = at(1);
};
void see(Neighbour& me, const Appears& p) {
    if (p.kind == ActorKind::PLAYER) me.people[p.vid].at = p.place;
    if (p.kind == ActorKind::MERCHANT && p.race >= ShopLook::FIRST_MODEL) me.shops[p.vid].at = p.place;
}
void learn_name(Neighbour& me, const Details& p) {
    for (auto* seen : {&me.people, &me.shops})
        if (const auto one = seen->find(p.vid); one != seen->end()) one->second.name = p.name;
}
void see_move(Neighbour& me, const Moves& p) {
    const auto one = me.people.find(p.vid);
    if (one != me.people.end()) one->second.at = p.to;
}
const Manners SIGHTS = {
    {1, see},
    {136, learn_name},
    {3, see_move},
    {2, +[](Neighbour& me, const Disappears& p) { me.people.erase(p.vid), me.shops.erase(p.vid); }},
};

}  // namespace

Neighbour::Neighbour(const WorldFile& world, const std::string& its_name)
    : PlayingSession(its_name, world.accounts.at(its_name).password, 0), name(its_name) {
    packet_received.connect(this, [this](int, BytesView packet) { Manners::all().receive(*this, packet); });
    phase_changed.connect(this, [this](int phase) {
        if (phase == PHASE_DEAD) rise_again();
        if (phase == PHASE_LOADING) people.clear(), shops.clear();
    });
}

u32 Neighbour::friend_vid() const {
    const auto friends = std::ranges::find(people, friend_name, [](const auto& one) { return one.second.name; });
    return friends == people.end() ? 0 : friends->first;
}

bool Neighbour::is_near(u32 other) const {
    constexpr float EARSHOT = 50 * METRE;
    const auto own = people.find(vid()), there = people.find(other);
    return own != people.end() && there != people.end() && glm::distance(own->second.at, there->second.at) <= EARSHOT;
}

void Neighbour::answer(const std::string& text) { send_whisper(friend_name, text); }

void Neighbour::soon(std::function<void()> what) {
    constexpr double THINKS = 0.8;
    after(THINKS, std::move(what));
}

void Neighbour::rise_again() {
    constexpr double LIES = 8;
    after(LIES, [this] { send_chat("/restart_here"); });
}

Wishes::Run with_friend(void (*action)(Neighbour& me, u32 friend_vid)) {
    return [action](Neighbour& me, const std::string&) {
        me.soon([&me, action] {
            const u32 vid = me.friend_vid();
            if (vid && me.is_near(vid)) action(me, vid);
            else me.answer("Where are you? Come to me first.");
        });
    };
}

}  // namespace practice
