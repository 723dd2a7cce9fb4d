// The light that a blade leaves in the air. practice/effects/swings.json says for each clip of a blow at which second
// the blade begins to cut, for how many seconds it does, how many centimetres of it there are, and its light's colour:
// {"onehand_sword__combo_01": [0.2, 0.23, 84, "c4dcff"]}. Clips with several cuts have several entries: "skill_cuts",
// "skill_cuts 2".
#pragma once

#include "practice/maker/content_folder.h"

namespace practice {

struct Swing {
    double begins;
    std::string effect;  // the client's path of it
};

class Swings {
public:
    explicit Swings(const std::filesystem::path& sources);

    // Effects follow the blade as the man's clips lead it; the woman's differ by a hand's breadth.
    void put(const ContentFolder& content, Json& index) const;
    std::vector<Swing> of(const std::string& clip) const;

private:
    Json _swings;
    std::filesystem::path _moves;
};

}  // namespace practice
