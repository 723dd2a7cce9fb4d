/*
 * Finds a clip by a piece of its name: a search walks the library in its order and, but for a
 * preference in containing(), gives the first fitting name as the library spells it, or an empty
 * text. Except in exactly(), capitals in the clip's name don't matter, but the wanted text must
 * come in lower case, since same() lowers only the clip's letter.
 */
#include "src/World/Actors/clip_search.h"

#include <algorithm>

#include "engine/text/lower_case.h"

namespace {

// Clips are looked for whenever somebody begins to walk, so nothing is copied. Their names are plain letters.
bool same(char of_clip, char wanted) { return lower_case(of_clip) == wanted; }

bool is(std::string_view clip, std::string_view name) { return std::ranges::equal(clip, name, same); }
bool begins(std::string_view clip, std::string_view start) {
    return clip.size() >= start.size() && is(clip.substr(0, start.size()), start);
}
bool ends(std::string_view clip, std::string_view end) {
    // The sizes are compared first, because a negative difference would wrap round to a huge start
    // for substr().
    return clip.size() >= end.size() && is(clip.substr(clip.size() - end.size()), end);
}
bool has(std::string_view clip, std::string_view part) { return !std::ranges::search(clip, part, same).empty(); }

}  // namespace

template <class Fits> std::string ClipSearch::first(Fits fits) const {
    const auto found = std::ranges::find_if(_clips.entries, fits, &ClipLibrary::Entry::name);
    return found == _clips.entries.end() ? "" : found->name;
}

std::string ClipSearch::exactly(std::string_view name) const {
    return first([&](const std::string& clip) { return clip == name; });
}
std::string ClipSearch::named(std::string_view name) const {
    return first([&](const std::string& clip) { return is(clip, name); });
}
std::string ClipSearch::beginning(std::string_view start) const {
    return first([&](const std::string& clip) { return begins(clip, start); });
}
std::string ClipSearch::ending(std::string_view end) const {
    return first([&](const std::string& clip) { return ends(clip, end); });
}
std::string ClipSearch::beginning_with(std::string_view start, std::string_view part) const {
    return first([&](const std::string& clip) { return begins(clip, start) && has(clip, part) && !is(clip, ACTION); });
}
std::string ClipSearch::containing(std::string_view part) const {
    const auto contains = [&](const std::string& clip) { return has(clip, part) && !is(clip, ACTION); };
    // A clip that begins with fishing or action is taken only if nothing else fits: for attack,
    // fishing_attack loses to a later horse_attack.
    const std::string usual = first([&](const std::string& clip) {
        return contains(clip) && !begins(clip, "fishing") && !begins(clip, "action");
    });
    return usual.empty() ? first(contains) : usual;
}
