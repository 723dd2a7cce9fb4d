// Finds a model's clips by what they are called, in whatever case. Every step gives the first clip that fits, in the
// order of the file, or an empty name.
//
//     const ClipSearch clips(*player.clips);
//     std::string clip = clips.named("wait");
//     if (clip.empty()) clip = clips.beginning("wait");
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/animation.h"

class ClipSearch {
public:
    explicit ClipSearch(const ClipLibrary& clips) : _clips(clips) {}

    // All texts in lower case, except for the first.
    std::string exactly(std::string_view name) const;
    std::string named(std::string_view name) const;
    std::string beginning(std::string_view start) const;
    std::string ending(std::string_view end) const;
    std::string beginning_with(std::string_view start, std::string_view part) const;  // which it also contains
    std::string containing(std::string_view part) const;  // one of fishing or of another action only if it must be

    // A clip for everything, which isn't found by a part of its name.
    static constexpr std::string_view ACTION = "bip01action";

private:
    template <class Fits> std::string first(Fits fits) const;
    const ClipLibrary& _clips;
};
