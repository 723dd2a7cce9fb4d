// What the player can do with another one whom he has targeted: a row of buttons below the target's panel. Who knows
// the other one's party, guild and fights puts it together.
#pragma once

#include <functional>
#include <string>

struct TargetMenuEntry {
    std::string key;  // of its caption: "TARGET_MENU_TRADE"
    std::function<void()> action;
};
