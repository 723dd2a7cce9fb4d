// What players ask each other: to join a party, to be friends. Nobody has two questions before him: who comes second
// hears that he has to wait. So does whoever asks the same one again right after a no.
//
//     if (ask(player, *other, "friendship")) other->tell_client("messenger_auth " + player.name);
//     ...
//     if (Player* asker = answer(player, "friendship", yes)) befriend(*asker, player);
#pragma once

#include <string>

namespace practice {

class Player;

// False: it isn't asked, and the asker has been told why.
bool ask(Player& asker, Player& asked, const std::string& about);

// Who asked it, wherever he is by now. Null: nobody did, he is gone, or it was too long ago; then a yes hears so.
Player* answer(Player& asked, const std::string& about, bool yes);

}  // namespace practice
