// Parties: who is invited, who asks to join, and what their leader decides.
#include "engine/text/numbers.h"
#include "practice/service/answers.h"
#include "practice/service/together/party.h"
#include "practice/service/together/questions.h"

namespace practice {

namespace answers {

namespace {

// ---- Joining one ----

// Much may have changed between the question and its answer. False: the asker has been told why.
bool can_unite(Player& asker, const Player& leader, const Player& newcomer) {
    // Null is fine here: the leader has no party yet, and then there is nothing to lead and
    // nothing that could be full. If he is in one, he must be the one who leads it. The newcomer
    // must be in none at all.
    const Party* party = Party::of(leader);
    if (Party::of(newcomer) || (party && !party->leads(leader))) asker.hear("^IN_A_PARTY*^");
    else if (party && party->full()) asker.hear("^PARTY_IS_FULL*^");
    else return true;
    return false;
}

struct Invite : Packet<5> {
    u32 vid = at(1);
};
void invite(Player& player, const Invite& p) {
    Player* other = player.map.player(p.vid);
    const Party* party = Party::of(player);
    // This has to come before the other tests, which read the name and the party of the one
    // invited.
    if (!other || other == &player) return player.line.mistake("invites %d, who isn't here", p.vid);
    if (party && !party->leads(player)) return player.line.mistake("invites %s, but leads no party", other->name);
    // The one who invites is asker and leader at once, so he hears why it can't be. The question
    // is put last, and only if the two could unite now; without it no invitation is sent.
    if (!can_unite(player, player, *other) || !ask(player, *other, "party")) return;
    other->line.send(packet_of(GC_PARTY_INVITE, player.vid));
}

struct InviteAnswer : Packet<6> {
    // The VID isn't read: who leads is known from the question that was put.
    u8 accepts = at(5);  // after the VID of who leads
};
void answer_invitation(Player& player, const InviteAnswer& p) {
    // Gives back the one who asked, for a refusal as well, so that he can be told of it. Null:
    // there is nobody to answer, and nothing happens.
    Player* leader = answer(player, "party", p.accepts);
    if (!leader) return;
    if (!p.accepts) return leader->hear(player.name + ": ^NO_THANKS*^");
    // Now the invited one is the asker, and hears it if the party has filled up in the meantime.
    if (can_unite(player, *leader, player)) Party::unite(*leader, player);
}

// "/party_request 1007": that one is in a party, and its leader decides.
void ask_to_join(Player& player, const std::string& whom) {
    // What can't be read as a number becomes 0.
    const u32 vid = read_number<u32>(whom).value_or(0);
    const Player* other = player.map.player(vid);
    const Party* party = other ? Party::of(*other) : nullptr;
    if (!party) return player.line.mistake("asks %d for a party, who is in none", vid);
    Player* leader = party->leader();
    // Compared by address: the leader must be on the very same map, as his VID is of use only
    // there.
    if (!leader || &leader->map != &player.map) return player.hear("^PARTY_LEADER_AWAY*^");
    if (!can_unite(player, *leader, player) || !ask(player, *leader, "joining")) return;
    leader->tell_client(fill_text("PartyRequest %d", player.vid));
}

// The text after the command isn't used. Who is let in follows from the question that was put to
// the leader, and it is the leader who hears if it no longer works.
void accept(Player& leader, const std::string&) {
    Player* newcomer = answer(leader, "joining", true);
    if (newcomer && can_unite(leader, leader, *newcomer)) Party::unite(leader, *newcomer);
}
void deny(Player& leader, const std::string&) {
    if (Player* newcomer = answer(leader, "joining", false)) newcomer->tell_client("PartyRequestDenied");
}

const Commands JOINING = {
    {"/party_request", ask_to_join},
    {"/party_request_accept", accept},
    {"/party_request_deny", deny},
};

// ---- Being in one ----

// Null, with a line in the log: he is in none, or isn't its leader.
Party* led_by(Player& player, const char* what) {
    Party* party = Party::of(player);
    if (party && party->leads(player)) return party;
    player.line.mistake("%s, but leads no party", what);
    return nullptr;
}

// The number is that of the character, not a VID. Leaving needs only a party, while sending
// another away needs to lead it.
void send_away(Player& player, u32 number) {  // or he leaves himself
    const bool himself = number == player.character.id;
    Party* party = himself ? Party::of(player) : led_by(player, "sends somebody away");
    if (!party) return;
    // Negative for whoever isn't a member.
    if (party->role_of(number) < 0) return player.line.mistake("sends %d away, who isn't in the party", number);
    // The second argument tells the two apart: true if he was sent away, false if he went himself.
    party->leave(number, !himself);
}

struct Remove : Packet<5> {
    u32 number = at(1);
};
void remove(Player& player, const Remove& p) { send_away(player, p.number); }

// "/party_remove 1007": the same by a VID.
void remove_by_vid(Player& player, const std::string& vid) {
    // Looked up on the player's own map. If nobody there has this VID, nothing happens, and
    // nothing is logged.
    const Player* other = player.map.player(read_number<u32>(vid).value_or(0));
    if (other) send_away(player, other->character.id);
}
const Commands LEAVING = {{"/party_remove", remove_by_vid}};

struct SetRole : Packet<7> {
    u32 number = at(1);
    u8 role = at(5);
    u8 gives = at(6);
};
void set_role(Player& player, const SetRole& p) {
    Party* party = led_by(player, "gives a role");
    if (!party) return;
    // The leader's own role can't be changed this way, not even by himself.
    const bool can = party->role_of(p.number) >= 0 && party->role_of(p.number) != Party::LEADER;
    if (!can || p.role < Party::ATTACKER || p.role > Party::LAST_ROLE)
        return player.line.mistake("gives %d the role %d", p.number, p.role);
    // Taking a role away gives NORMAL, whichever role the packet names. Even so, that role had to
    // pass the test of the range above.
    party->give_role(p.number, p.gives ? Party::Role(p.role) : Party::NORMAL);
}

struct UseSkill : Packet<6> {
    u8 skill = at(1);
};
void use_skill(Player& player, const UseSkill& p) {
    constexpr int HEAL = 1;
    Party* party = Party::of(player);
    // A player without a party and a skill other than HEAL end in the same line of the log.
    if (!party || p.skill != HEAL) return player.line.mistake("uses the skill %d of a party", p.skill);
    if (!party->heal()) player.hear("^NOT_NOW*^");
}

struct Parameter : Packet<2> {
    u8 shares = at(1);
};
void set_shares(Player& player, const Parameter& p) {
    Party* party = led_by(player, "says how to share");
    // Whatever isn't BY_LEVEL counts as EQUALLY, so no unknown value gets into the party.
    if (party) party->shares = p.shares == Party::BY_LEVEL ? Party::BY_LEVEL : Party::EQUALLY;
}

}  // namespace

const Answers PARTIES = {
    {CG_PARTY_INVITE, invite},
    {CG_PARTY_INVITE_ANSWER, answer_invitation},
    {CG_PARTY_REMOVE, remove},
    {CG_PARTY_SET_STATE, set_role},
    {CG_PARTY_USE_SKILL, use_skill},
    {CG_PARTY_PARAMETER, set_shares},
};

}  // namespace answers

}  // namespace practice
