// What goes along with a motion: steps, blades and voices that are heard, ground that shakes.
// practice/effects/motions.json says for each clip at which second something happens:
//
//     "dead": [[0.02, "monster/wolf/yelp"], [0.68, "common/fight/fall"], [0.68, {"tipo": "scossa", "raggio": 800}]]
//
// A sound is named without its number: those that there are take turns. CLASS in an effect's name stands for the number
// of the character's class. The models say how long their clips are, and the table of blows when each one hits.
// Blades leave their light in the air.
#pragma once

#include "practice/maker/swings.h"

namespace practice {

// `made_by_hand` is the folder with the models and the sounds.
void put_motion_events(
    const ContentFolder& content, const Json& motions, const std::filesystem::path& made_by_hand, const Swings& swings
);

}  // namespace practice
