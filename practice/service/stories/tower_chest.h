// The chest at the end of the Devils' Tower. It opens once for each time that somebody has fought his way there.
#pragma once

#include "practice/service/story.h"

namespace practice {

class TowerChest : public Story {
public:
    explicit TowerChest(Player& player) : Story(player, 9, "CHEST") {}
    bool may_begin() const override { return false; }  // it writes no letters
    Task talk(u32 person) override;
};

}  // namespace practice
