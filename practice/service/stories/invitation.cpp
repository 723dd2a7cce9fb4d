/*
 * Holds the letters that send a helper further out, as a table with one class behind it. A letter
 * shows once the story it follows is over, and done() closes it when the deed of its row is
 * reported. Where a row names somebody grateful, talk() lets that person say thanks afterwards.
 */
#include "practice/service/stories/invitation.h"

namespace practice {

constexpr Invitation::Kind KINDS[] = {
    {4, "SMITH", "RHYME", "refined"},
    {5, "ALP", "SMITH", "reached map_c2", HERBALIST},
    {6, "DEEP", "ALP", "opened the chest"},
    {7, "BEAST", "FISH", "slain 106", FISHERMAN},
    {8, "MOOR", "BEAST", "slain 112", PORTER},
};
const std::span<const Invitation::Kind> Invitation::ALL = KINDS;

std::string Invitation::letter() const {
    return progress.stage != OVER && may_begin() ? std::string(_kind.name) + "_DO" : "";
}

void Invitation::done(std::string_view deed) {
    // may_begin() isn't asked here, so a deed done before the letter came closes it as well; the
    // thanks wait until the earlier story is over.
    if (deed != _kind.deed || progress.stage == OVER) return;
    if (_kind.grateful && may_begin()) player.hear(fill_text("^GRATEFUL M%d*^", _kind.grateful));
    reach(OVER);
}

Task Invitation::talk(u32 person) {
    const bool thanks = person == _kind.grateful && progress.stage == OVER && may_begin();
    // The count goes up only when thanks are due, so they are said once, and later talks pass on
    // to the other stories.
    if (thanks && progress.count++ == 0) end(person, std::string(_kind.name) + "_THANKS");
    return {};
}

}  // namespace practice
