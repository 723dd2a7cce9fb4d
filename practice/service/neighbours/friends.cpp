// Neighbours like company: they agree to be friends, and ask for it if one whispers so. They also go away and come
// back.
#include "practice/service/neighbours/neighbour.h"

namespace practice {

namespace {

void agree(Neighbour& me, const std::string& who) {
    me.soon([&me, who] { me.send_chat("/messenger_auth y " + who); });
}

void ask_for_friendship(Neighbour& me, const std::string&) { me.send_messenger_add_by_name(me.friend_name); }

void end_friendship(Neighbour& me, const std::string&) {
    me.send_messenger_remove(me.friend_name);
    me.answer("As you like. It was nice while it lasted.");
}

void go_away(Neighbour& me, const std::string&) {
    constexpr double STAYS_AWAY = 20;
    me.answer("I have bread in the oven. See you in a moment!");
    me.soon([&me] {
        if (!me.in_game()) return;  // he was asked twice
        me.disconnect_from_server();
        me.after(STAYS_AWAY, [&me] { me.connect_to_server(); });
    });
}

const ClientCommands FRIENDSHIP = {{"messenger_auth", agree}};
const Wishes COMPANY = {{"befriend", ask_for_friendship}, {"forget", end_friendship}, {"go", go_away}};

}  // namespace

}  // namespace practice
