// What later packets and the rules of fights need to know about an actor, as notes on it:
//
//     if (actor.notes.get<BuffCompanion>()) ...
#pragma once

#include <string>

struct AppearedWithEffect {};  // and disappears with one
struct BuffCompanion {};       // belongs to a player, and looks like one
struct HealthTold {};          // its hit points are no guess any more

struct ShopSign {   // above whoever keeps a shop
    int style = 0;  // 0 to 9
    std::string text;
};
