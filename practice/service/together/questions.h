// What players ask each other: to join a party, to be friends. Nobody has two questions before him, and none comes up
// while he talks or trades: who asks then hears that he has to wait. So does whoever asks again right after a no. When
// there is no answer in time, both hear it.
//
//     if (ask(player, *other, "friendship")) other->tell_client("messenger_auth " + player.name);
//     ...
//     if (Player* asker = answer(player, "friendship", yes)) befriend(*asker, player);
//
// What has no packet of its own is asked in words, and only a yes leads on:
//
//     ask(player, *other, "^WILL_YOU_MARRY*^", marry);  // "Arvid asks you to marry. Will you?"
#pragma once

#include <functional>
#include <string>

namespace practice {

class Player;

bool is_busy(const Player& player);  // he talks, trades or is dead

// False: it isn't asked, and the asker has been told why.
bool ask(Player& asker, Player& asked, const std::string& about);

// Who asked it, wherever he is by now. Null: nobody did, he is gone, or it was too long ago; then a yes hears so.
Player* answer(Player& asked, const std::string& about, bool yes);

using Agreed = std::function<void(Player& asker, Player& asked)>;
void ask(Player& asker, Player& asked, const std::string& words, const Agreed& agreed);
void answer_in_words(Player& asked, bool yes);

}  // namespace practice
