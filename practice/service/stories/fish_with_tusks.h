// The fisherman has told a lie at the well. It needs a tusk, and a length.
#pragma once

#include "practice/service/story.h"

namespace practice {

class FishWithTusks : public Story {
public:
    explicit FishWithTusks(Player& player) : Story(player, 2, "FISH") {}
    bool may_begin() const override;  // once the hen has left his boat
    Task talk(u32 person) override;

private:
    enum { LOOKING = 1 };
    Task was_a_lie();
    Task grows();
};

}  // namespace practice
