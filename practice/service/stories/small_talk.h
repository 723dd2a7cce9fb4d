// Those who have a place in the village, but no quest for anybody.
#pragma once

#include "practice/service/story.h"

namespace practice {

class SmallTalk : public Story {
public:
    explicit SmallTalk(Player& player) : Story(player, 0, "TALK") {}
    bool may_begin() const override { return false; }
    Task talk(u32 person) override;

private:
    Task plays_cards();
};

}  // namespace practice
