// Who has whom among his friends. Each has a list of his own, and whoever takes somebody off it goes from the other's.
#pragma once

#include <string>

namespace practice {

class Player;
class PracticeService;

// Into the game, to whichever map: he hears who plays, and those who have him on their list hear of him.
void meet_friends(Player& player);
// Out of it, unless he is back at once: whoever goes to another map is.
void leave_friends(PracticeService& service, const std::string& name);

}  // namespace practice
