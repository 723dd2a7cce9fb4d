// The minstrel can't finish his song: first for the dogs, and then for want of a word.
#pragma once

#include "practice/service/story.h"

namespace practice {

class SongWithoutAnEnd : public Story {
public:
    explicit SongWithoutAnEnd(Player& player) : Story(player, 3, "RHYME") {}
    Task talk(u32 person) override;
    void done(std::string_view deed) override;

private:
    std::string letter() const override;  // counts
    enum { DOGS_HOWL = 1, SILENCE = 2 };
    Task is_howled_down();
    Task is_sung();
};

}  // namespace practice
