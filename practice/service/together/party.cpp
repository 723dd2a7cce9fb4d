/*
 * Keeps each party as a node of the service, with its members by character number, and shares out
 * experience among them. Joining and leaving change the member list; most of what the clients see
 * follows from update, which compares each member's present state with what each client was last
 * told and sends the difference. A client's record therefore has to be emptied whenever that
 * client may have forgotten something.
 */
#include "practice/service/together/party.h"

#include <algorithm>
#include <tuple>

namespace practice {

namespace {

constexpr size_t MOST_MEMBERS = 8;
constexpr int LEADS_WELL = 30;  // whoever leads one can give every role
constexpr int MORE_EXP = 10;    // percent, for each who is near
constexpr int ATTACKERS_STRENGTH = 10;

}  // namespace

Party* Party::of(const Player& player) {
    for (Party* party : player.map.service.children<Party>())
        if (party->_members.contains(player.character.id)) return party;
    return nullptr;
}

void Party::unite(Player& leader, Player& newcomer) {
    PracticeService& service = leader.map.service;
    Party* party = of(leader);
    if (!party) {
        party = &service.add<Party>(service);
        party->_members[leader.character.id] = {.name = leader.name, .role = LEADER};
    }
    // Neither full() nor another party of the newcomer is looked at here. The members' clients get
    // his name with the next update.
    party->_members[newcomer.character.id] = {.name = newcomer.name};
    for (const auto& [number, member] : party->_members) {  // they may have seemed to be enemies until now
        const Player* one = party->player(member);
        if (!one || &one->map != &newcomer.map) continue;
        newcomer.line.send(say::details(*one, newcomer));
        one->line.send(say::details(newcomer, *one));
    }
}

int Party::role_of(u32 number) const {
    const auto member = _members.find(number);
    return member == _members.end() ? -1 : member->second.role;
}

void Party::give_role(u32 number, Role role) { _members.at(number).role = role; }

bool Party::full() const { return _members.size() >= MOST_MEMBERS; }

// Counts on there being a leader among the members: the search result is used without a look at
// the end of the map. Leaving keeps to this by ending the party with its leader.
Player* Party::leader() const {
    const auto leads = [](const auto& member) { return member.second.role == LEADER; };
    return player(std::ranges::find_if(_members, leads)->second);
}

void Party::tell(const Bytes& packet) const {
    for (const auto& [number, member] : _members)
        if (const Player* there = player(member)) there->line.send(packet);
}

// ---- They leave ----

void Party::leave(u32 number, bool was_sent_away) {
    // Said while he is still a member, so that he hears it too.
    hear(_members.at(number).name + (was_sent_away ? " ^SENT_FROM_PARTY*^" : " ^LEAVES_PARTY*^"));
    if (role_of(number) == LEADER || _members.size() <= 2) {
        hear("^PARTY_IS_OVER*^");
        for (auto& [each, member] : _members) let_go(each, member);
        return free();
    }
    // Before the erase, as it needs his entry. The packet after it reaches only those who stay;
    // let_go has already sent him his own.
    let_go(number, _members.at(number));
    _members.erase(number);
    tell(packet_of(GC_PARTY_REMOVE, number));
    for (auto& [each, member] : _members) member.client.told.erase(number);  // he may come back
}

void Party::let_go(u32 number, Member& member) {
    Player* gone = player(member);
    if (!gone) return;
    gone->line.send(packet_of(GC_PARTY_REMOVE, number));
    gone->party_role = -1;
    // Only somebody who had the skill, as leaders do, gets the new list of skills.
    if (gone->character.skills.erase(LEADERSHIP)) gone->line.send(say::skills(gone->character));
    gone->refresh_look();
}

// ---- What they hear of each other ----

void Party::update(double) {
    // Whoever is away longer than this is put out. The loop ends at once then, since leave changes
    // or ends the very list it walks through; the other members have their turn in the next frame.
    constexpr double LONGEST_ABSENCE = 60;
    for (auto& [number, member] : _members) {
        Player* there = player(member);
        if (there) member.seen_at = now();
        else if (now() - member.seen_at > LONGEST_ABSENCE) return leave(number);
        else continue;
        // Another vid means that he has come in anew, so his client is told everything from the
        // start.
        if (member.client.vid != there->vid) welcome(member, *there);
        if (std::exchange(there->party_role, member.role) != member.role) there->refresh_look();
        tell_news(member.client, *there);
    }
}

// He comes from somewhere else, and his client may know nothing.
void Party::welcome(Member& member, Player& player) {
    // With nothing told, shares at -1 and healing at false, each comparison in tell_news finds a
    // difference again.
    member.client = {.vid = player.vid};
    if (member.role != LEADER) return;
    player.character.skills[LEADERSHIP] = LEADS_WELL;
    player.line.send(say::skills(player.character));
}

Party::News Party::news_of(const Member& member, const Player& to) const {
    News news = {.role = member.role, .health = 0};
    // Counted around the receiver, not the member: near includes himself, so three together make
    // 10 * (3 - 1) = 20 percent.
    news.bonuses[0] = i16(MORE_EXP * int(near(to).size() - 1));
    if (member.role == ATTACKER) news.bonuses[1] = ATTACKERS_STRENGTH;
    constexpr double ON_THE_WAY = 5;  // to another map
    const Player* there = player(member);
    // The name stays for five seconds after he was last seen, so a change of map doesn't blank it.
    // Later it is empty, which tell_news sends as a changed name.
    if (there || now() - member.seen_at < ON_THE_WAY) news.name = member.name;
    if (!there) return news;
    news.health = 100 * there->hp / there->most_hp;
    if (&there->map == &to.map) news.vid = there->vid;
    return news;
}

void Party::tell_news(Client& client, Player& player) {
    for (const auto& [number, member] : _members) {
        const News news = news_of(member, player);
        const auto [entry, is_new] = client.told.try_emplace(number);
        News& known = entry->second;
        if (is_new || known.name != news.name) {
            player.line.send(packet_of(GC_PARTY_ADD, number, fixed_text<25>(news.name)));
            // Role and health fall back to -1, so the update below is sent as well.
            known = {};  // the client forgets the rest with it
        }
        // A new vid simply replaces the old one. Only when there is none now, as on another map,
        // is the old one unlinked.
        if (news.vid != known.vid && news.vid) player.line.send(packet_of(GC_PARTY_LINK, number, news.vid));
        else if (news.vid != known.vid) player.line.send(packet_of(GC_PARTY_UNLINK, number, known.vid));
        if (std::tie(known.role, known.health, known.bonuses) != std::tie(news.role, news.health, news.bonuses))
            player.line.send(packet_of(GC_PARTY_UPDATE, number, u8(news.role), u8(news.health), news.bonuses));
        known = news;
    }
    if (std::exchange(client.told_shares, shares) != shares)
        player.line.send(packet_of(GC_PARTY_PARAMETER, u8(shares)));
    const bool can_heal = now() >= _heals_at;
    // Becoming unready is noted but not sent, so that the next time it is ready counts as a
    // change.
    if (std::exchange(client.told_heal, can_heal) != can_heal && can_heal) player.tell_client("PartyHealReady");
}

// ---- What they do for each other ----

std::vector<Player*> Party::near(const Player& player) const {
    constexpr float EARSHOT = 50 * METRE;
    std::vector<Player*> found;
    for (const auto& [number, member] : _members) {
        Player* other = this->player(member);
        if (other && &other->map == &player.map && glm::distance(other->at, player.at) <= EARSHOT)
            found.push_back(other);
    }
    return found;
}

bool Party::heal() {
    if (now() < _heals_at) return false;
    // Heals members on every map, not just those near, and then starts the wait anew.
    _heals_at = now() + BEFORE_HEALING;
    for (const auto& [number, member] : _members)
        if (Player* there = player(member)) there->heal(there->most_hp);
    return true;
}

void gain_together(Player& player, i64 exp) {
    const Party* party = Party::of(player);
    const std::vector<Player*> all = party ? party->near(player) : std::vector<Player*>{&player};
    // With 1000 and three near, 1000 * 10 * 2 / 100 = 200 is added, making 1200. By level, members
    // of 10, 20 and 30 get 200, 400 and 600; equally, each gets 400. Without a party he is alone
    // in the list and gets it all.
    exp += exp * MORE_EXP * i64(all.size() - 1) / 100;
    const auto weight = [&](const Player* one) { return party && party->shares == Party::BY_LEVEL ? one->level : 1; };
    i64 weights = 0;
    for (const Player* one : all) weights += weight(one);
    for (Player* one : all) one->gain_exp(exp * weight(one) / weights);
}

// The role is copied to the player by update, so a new one counts from then on.
int strength_in_party(const Player& player) { return player.party_role == Party::ATTACKER ? ATTACKERS_STRENGTH : 0; }

}  // namespace practice
