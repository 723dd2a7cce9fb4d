// The air of a map, or one that the player chooses: sky, fog and the light of the sun.
//
//     "morning": {"zenith": [0.2, 0.4, 0.8], "middle": ..., "horizon": ..., "below": ...,
//                 "fog": [60, 320], "sun": [1, 0.95, 0.8], "shade": [0.5, 0.5, 0.6], "light": [0.5, 0.4, -0.75]}
//
// A map that names no sky lies under an open one: there the time of day and the weather decide.
//
// The fog begins and ends at so many metres; the light travels towards x, y and up.
#pragma once

#include "practice/maker/content_folder.h"

namespace practice {

class Skies {
public:
    explicit Skies(const Json& description) : _skies(description) {}

    void put_presets(const ContentFolder& content) const;
    Json environment(const std::string& sky) const;

private:
    Json _skies;
};

}  // namespace practice
