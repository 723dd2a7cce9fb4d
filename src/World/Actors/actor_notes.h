// What later packets and the rules of fights need to know about an actor, as notes on it:
//
//     if (actor.notes.get<BuffCompanion>()) ...
#pragma once

#include <string>

struct AppearedWithEffect {};  // and disappears with one
struct BuffCompanion {};       // belongs to a player, and looks like one

struct ShopSign {   // above a player's shop
    int style = 0;  // 0 to 9
    std::string text;

    // As servers write it: the style's digit may stand before the text.
    static ShopSign read(const std::string& sign) {
        const bool styled = !sign.empty() && sign[0] >= '0' && sign[0] <= '9';
        return {.style = styled ? sign[0] - '0' : 0, .text = sign.substr(styled)};
    }
};
