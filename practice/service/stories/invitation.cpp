#include "practice/service/stories/invitation.h"

namespace practice {

constexpr Invitation::Kind KINDS[] = {
    {4, "SMITH", "RHYME", "refined"},
    {5, "ALP", "SMITH", "reached map_c2"},
    {6, "DEEP", "ALP", "opened the chest"},
    {7, "BEAST", "FISH", "slain 106"},
    {8, "MOOR", "BEAST", "slain 112"},
};
const std::span<const Invitation::Kind> Invitation::ALL = KINDS;

std::string Invitation::letter() const {
    return progress.stage != OVER && may_begin() ? std::string(_kind.name) + "_DO" : "";
}

void Invitation::done(std::string_view deed) {
    if (deed == _kind.deed && progress.stage != OVER) reach(OVER);
}

}  // namespace practice
