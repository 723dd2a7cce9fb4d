// Whoever has helped in the village is sent further out. Each letter stays until he has done what it asks for, and then
// the next one comes.
#pragma once

#include "practice/service/story.h"

namespace practice {

class Invitation : public Story {
public:
    struct Kind {
        int number;
        const char *name, *after;  // the story that has to be over
        std::string_view deed;
        u32 grateful = 0;  // who thanks him when they next meet; 0: nobody
    };
    static const std::span<const Kind> ALL;

    Invitation(Player& player, const Kind& kind) : Story(player, kind.number, kind.name), _kind(kind) {}
    bool may_begin() const override { return is_over(_kind.after); }
    Task talk(u32 person) override;
    void done(std::string_view deed) override;

private:
    std::string letter() const override;

    const Kind& _kind;
};

}  // namespace practice
