// Friends: one asks somebody by a click or by his name, and he agrees or doesn't.
#include "practice/service/together/friends.h"

#include <algorithm>
#include <set>

#include "engine/core/wait.h"
#include "engine/text/split.h"
#include "practice/service/answers.h"
#include "practice/service/service.h"
#include "practice/service/together/questions.h"
#include "src/Network/client_orders.h"
#include "src/Packets/together_fields.h"

namespace practice {

namespace {

// Keeps lists of friends by name and tells players when their friends come and go. A request goes
// from ask_for_friendship() through a question to answer_friendship(), where befriend() enters
// each in the other's list. meet_friends() and leave_friends() announce arrivals and departures,
// sharing the set in Around to tell a real one from a change of maps.
bool has(const Player& player, const std::string& name) {
    return std::ranges::count(player.character.friends, name) > 0;
}

// Searches the lists of everybody who plays, on all maps, rather than the list of the one named.
void tell_those_who_have(PracticeService& service, const std::string& name, const Bytes& news) {
    for (const GameMap* map : service.maps())
        for (const Player* other : map->players())
            if (has(*other, name)) other->line.send(news);
}

// One byte holds the length, so the text may have at most 255 bytes.
Bytes short_text(const std::string& text) { return packet_of(u8(text.size()), as_bytes(text)); }
Bytes news_of(const std::string& name, ContactNews::Kind news) {
    return sized_packet(GC_MESSENGER, news, short_text(name));
}

// Whom others know to play. Whoever only goes to another map has never left.
struct Around {
    std::set<std::string> names;
};
std::set<std::string>& around(PracticeService& service) { return service.notes.get_or_add<Around>().names; }

// A client only ever adds to its list.
void tell_list(Player& player) {
    Bytes list;
    // Each entry is a byte for whether he plays now, then his name.
    for (const std::string& name : player.character.friends)
        append(list, packet_of(u8(player.map.service.find_player(name) != nullptr), short_text(name)));
    player.tell_client("MessengerClear");
    player.line.send(sized_packet(GC_MESSENGER, ContactNews::FRIENDS, list));
}

}  // namespace

void meet_friends(Player& player) {
    PracticeService& service = player.map.service;
    // Names without an account any more are dropped before the list goes out.
    std::erase_if(player.character.friends, [&](const std::string& name) { return !service.account_with(name); });
    tell_list(player);
    tell_those_who_have(service, player.name, news_of(player.name, ContactNews::COMES));
    // insert() reports true only for a name that wasn't there, so the chat line comes at a real
    // arrival, while the news above goes out at each call.
    if (around(service).insert(player.name).second)
        tell_those_who_have(service, player.name, say::chat(say::INFORMATION, 0, player.name + " ^FRIEND_COMES*^"));
}

void leave_friends(PracticeService& service, const std::string& name) {
    constexpr double COMES_BACK = 5;
    // The name is copied, as the player may no longer exist when this runs.
    service.after(COMES_BACK, [&service, name] {
        // Whoever plays again within the five seconds hasn't left. If he left twice in that time,
        // two of these run, but the second finds the name erased and stays silent.
        if (service.find_player(name) || !around(service).erase(name)) return;
        tell_those_who_have(service, name, news_of(name, ContactNews::GOES));
        tell_those_who_have(service, name, say::chat(say::INFORMATION, 0, name + " ^FRIEND_GOES*^"));
    });
}

namespace answers {

namespace {

constexpr const char* FRIENDSHIP = "friendship";

void ask_for_friendship(Player& player, Player* other, const std::string& name) {
    if (!other) return player.hear(name + ": ^NOT_PLAYING*^");
    if (other == &player) return player.line.mistake("wants to be a friend of himself");
    // He is in the list already: the client is merely told so again, and nobody is asked.
    if (has(player, other->name)) return player.line.send(news_of(other->name, ContactNews::COMES));
    // The client gets its question only if ask() has accepted the request.
    if (ask(player, *other, FRIENDSHIP)) other->tell_client("messenger_auth " + player.name);
}

struct AddByClick : Packet<6> {
    u32 vid = at(2);
};
void add_by_click(Player& player, const AddByClick& p) {
    // A click reaches only players on the same map, whereas add_by_name() searches the whole
    // service.
    if (Player* other = player.map.player(p.vid)) ask_for_friendship(player, other, other->name);
    else player.line.mistake("wants a friend %d, who isn't here", p.vid);
}

struct ByName : Packet<26> {
    std::string name = text(2, 24);
};
void add_by_name(Player& player, const ByName& p) {
    PracticeService& service = player.map.service;
    const std::string name = service.called(p.name);
    ask_for_friendship(player, service.find_player(name), name);
}
void remove(Player& player, const ByName& p) {
    PracticeService& service = player.map.service;
    if (!std::erase(player.character.friends, p.name)) return player.line.mistake("has no friend %s to remove", p.name);
    Account* account = service.account_with(p.name);
    // Friendship ends on both sides. The other's list is changed through his account, so he
    // needn't be playing; if he is, he gets the new list.
    if (account && std::erase(account->character(p.name)->friends, player.name))
        if (Player* other = service.find_player(p.name)) tell_list(*other);
}

// Enters one side only, so answer_friendship() calls it both ways round. A name already there
// isn't entered twice.
void befriend(Player& one, const Player& other) {
    if (!has(one, other.name)) one.character.friends.push_back(other.name);
    one.line.send(news_of(other.name, ContactNews::COMES));
    one.hear(other.name + " ^IS_FRIEND_NOW*^");
}

// "/messenger_auth y Arvid"
void answer_friendship(Player& player, const std::string& said) {
    // The name behind the "y" isn't used: the asker comes from the open question.
    const bool yes = halves(said).first == "y";
    Player* asker = answer(player, FRIENDSHIP, yes);
    if (!asker) return;
    if (!yes) return asker->hear(player.name + ": ^NO_FRIENDSHIP*^");
    befriend(player, *asker);
    befriend(*asker, player);
}

const PacketTable<Player> ORDERS = {
    {.kind_at = 1},
    {
        {ContactOrder::ADD_BY_CLICK, add_by_click},
        {ContactOrder::ADD_BY_NAME, add_by_name},
        {ContactOrder::REMOVE, remove},
    },
};
const Answers FRIENDS = {{CG_MESSENGER, ORDERS}};
const Commands FRIEND_COMMANDS = {{"/messenger_auth", answer_friendship}};

}  // namespace

}  // namespace answers

}  // namespace practice
