// The pictures that cover the ground: drawn from a few colours and a pattern, and fitting to themselves on all sides.
//
//     "meadow_grass": {"pattern": "blades", "dark": [0.2, 0.3, 0.1], "light": [0.5, 0.6, 0.3], "relief": 1,
//                      "tufts": "meadow"}    or of a heath, a shore or a wood: what grows there, if its name says grass
//
// Some have "specks" of another colour, such as bells that have fallen, or "straws" of one. Where two meet, bright
// parts lie on top; of a calm picture such as a lawn's they do so only if it "reaches" further than 1.
#pragma once

#include "engine/core/geometry.h"
#include "practice/maker/content_folder.h"

namespace practice {

class Grounds {
public:
    explicit Grounds(const Json& description) : _grounds(description) {}

    void put_pictures(const ContentFolder& content) const;
    Json layer(const std::string& ground) const;  // for the list of a map
    Vec3 color(const std::string& ground) const;  // from far away

private:
    Json _grounds;
};

}  // namespace practice
