// A hen has left her yard. The fisherman knows more, and whoever can stand still brings her home.
#pragma once

#include "practice/service/story.h"

namespace practice {

class HenWithAPlan : public Story {
public:
    explicit HenWithAPlan(Player& player);
    Task talk(u32 person) override;

private:
    enum { SEARCHED = 1, FOUND = 2 };
    Task is_missing();
    Task sits_in_the_boat();
    Task counts_to_eight();
    Task comes_home();

    bool _twitched = false;
};

}  // namespace practice
