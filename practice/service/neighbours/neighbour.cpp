/*
 * Runs a neighbour on what his session hears. Each packet goes through the tables of Manners;
 * whispers and commands are looked up again by their first word. Other packets keep `people` and
 * `shops` up to date, from which friend_vid() and is_near() tell whether his friend is within
 * reach. Most reactions wait a moment through soon(), so they must look up afresh whatever may
 * change meanwhile.
 */
#include "practice/service/neighbours/neighbour.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/core/wait.h"
#include "engine/text/split.h"
#include "practice/service/together/markets.h"
#include "src/Packets/actor_fields.h"
#include "src/Packets/chat_fields.h"

namespace practice {

namespace {

void do_what_is_asked(Neighbour& me, const Whisper& p) {
    if (p.type != Whisper::ORDINARY) return;
    // Set before any wish runs, since answer() and friend_vid() go by it. A later whisper from
    // somebody else redirects answers still waiting.
    me.friend_name = p.name;
    const auto [word, rest] = halves(p.said);
    if (const Wishes::Run wish = Wishes::named(word)) return wish(me, std::string(rest));
    me.soon([&me] { me.answer("Good day! Ask me for: " + Wishes::all_words()); });
}

void follow_command(Neighbour& me, const Chat& p) {
    const auto [word, rest] = halves(p.said);
    // Ordinary chat never counts as a command, even if it begins with the same word.
    const ClientCommands::Run command = p.type == Chat::COMMAND ? ClientCommands::named(word) : nullptr;
    if (command) command(me, rest);
}

const Manners TALK = {{GC_WHISPER, do_what_is_asked}, {GC_CHAT, follow_command}};

// ---- Whom he sees ----

void see(Neighbour& me, const CharacterAdd& p) {
    const Vec2 place = {p.x, p.y};
    const auto kind = ActorKind(p.char_type);
    // Only the place is written: the name comes in a packet of its own, and one known already is
    // kept.
    if (kind == ActorKind::PLAYER) me.people[p.vid].at = place;
    if (kind == ActorKind::MERCHANT && p.race >= ShopLook::FIRST_MODEL) me.shops[p.vid].at = place;
}
void learn_name(Neighbour& me, const CharAdditionalInfo& p) {
    // A VID in neither map is passed over, so the name has to come after the character.
    for (auto* seen : {&me.people, &me.shops})
        if (const auto one = seen->find(p.vid); one != seen->end()) one->second.name = p.name;
}
void see_move(Neighbour& me, const Move& p) {
    const auto one = me.people.find(p.vid);
    if (one != me.people.end()) one->second.at = {p.x, p.y};
}
const Manners SIGHTS = {
    {GC_CHARACTER_ADD, see},
    {GC_CHAR_ADDITIONAL_INFO, learn_name},
    {GC_MOVE, see_move},
    {GC_CHARACTER_DEL, +[](Neighbour& me, const CharacterDel& p) { me.people.erase(p.vid), me.shops.erase(p.vid); }},
};

}  // namespace

// The base is built before `name`, so it gets `its_name`. A name without an account in the world
// file throws here.
Neighbour::Neighbour(const WorldFile& world, const std::string& its_name)
    : PlayingSession(its_name, world.accounts.at(its_name).password, 0), name(its_name) {
    packet_received.connect(this, [this](int, BytesView packet) { Manners::all().receive(*this, packet); });
    phase_changed.connect(this, [this](int phase) {
        if (phase == PHASE_DEAD) rise_again();
        // What he saw belongs to the map he leaves; the new one tells him afresh who is there.
        if (phase == PHASE_LOADING) people.clear(), shops.clear();
    });
}

u32 Neighbour::friend_vid() const {
    const auto friends = std::ranges::find(people, friend_name, [](const auto& one) { return one.second.name; });
    return friends == people.end() ? 0 : friends->first;
}

// False as well while either is unknown, he himself included, as just after a change of map.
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

// The friend is looked up when the delay is over, not when he whispers: he may have come closer or
// left by then. Only the plain function pointer is kept, so the action can hold no state.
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
