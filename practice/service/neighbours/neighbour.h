// One of the village's own people, who plays as everybody does: he has a client's session, hears the same packets and
// sends the same ones. So whatever two players can do together, one can try with him.
//
// What he does about a packet stands in tables, a file for each subject in this folder, and so does what one can ask
// him to do by a whisper:
//
//     void join(Neighbour& me, const PartyInvite& p) { me.soon([&me, leader = p.leader] { ... }); }
//     void leave(Neighbour& me, const std::string&) { me.send_party_remove(...); }
//
//     const Manners PARTIES = {{GC_PARTY_INVITE, join}, ...};
//     const Wishes PARTY_WISHES = {{"leave", leave}, ...};
//
// Some questions reach a client as a command that it is to follow, "PartyRequest 1007". They have a table too:
//
//     const ClientCommands PARTY_QUESTIONS = {{"PartyRequest", accept}, ...};
//
// Who lives there, `neighbours` in practice/world.json says. With each start of the service they begin with what they
// have there, whatever became of it the last time. Tests bring them in by name:
//
//     root.add<Neighbour>(service->world, "Odo").connect_to_server();
#pragma once

#include "engine/net/heard_packets.h"
#include "practice/service/neighbours/playing_session.h"
#include "practice/service/told_words.h"
#include "practice/service/world_file.h"

namespace practice {

class Neighbour : public PlayingSession {
public:
    Neighbour(const WorldFile& world, const std::string& its_name);

    const std::string name;
    u32 vid() const { return _main_vid; }

    struct Person {
        std::string name = {};
        Vec2 at = {};
    };
    std::map<u32, Person> people;  // who is on the same map, by VID; he himself, too
    std::map<u32, Person> shops;   // that stand there, with their owners' names

    std::string friend_name;                // who whispered to him last
    u32 friend_vid() const;                 // 0: that one isn't here
    bool is_near(u32 other) const;          // enough to accept what one offers the other
    void answer(const std::string& text);   // to that one
    void soon(std::function<void()> what);  // nobody answers at once

private:
    void rise_again();
};

using Manners = HeardPackets<Neighbour>;
using Wishes = ToldWords<Neighbour>;
using ClientCommands = ToldWords<Neighbour, struct ToldByTheServer>;

// A wish that needs who whispers it to be near: {"marry", with_friend(propose)}
Wishes::Run with_friend(void (*action)(Neighbour& me, u32 friend_vid));

}  // namespace practice
