#include "practice/service/stories/small_talk.h"

namespace practice {

Task SmallTalk::talk(u32 person) {
    constexpr u32 WOODCUTTER = 9012, PORTER = 9014;
    if (person == WOODCUTTER) end(person, "WOODCUTTER_SAYS");
    if (person == PORTER) end(person, "PORTER_SAYS");
    return {};
}

}  // namespace practice
