/*
 * Finds clips by exact name, by lower-case name or by a part of it. The constructor keeps each
 * name twice, as written and in lower case, and the questions all go through first, which gives
 * the earliest fit in the library's order, as written, or an empty text.
 */
#include "src/World/clip_search.h"

#include <boost/algorithm/string/case_conv.hpp>

std::string lower_case(std::string_view text) { return boost::to_lower_copy(std::string(text)); }

ClipSearch::ClipSearch(const ClipLibrary& clips) {
    // Names are copied, so a clip added to the library later is not found by this search.
    for (const ClipLibrary::Entry& entry : clips.entries) _names.push_back({entry.name, lower_case(entry.name)});
}

template <class Fits> std::string ClipSearch::first(Fits fits) const {
    const auto found = std::ranges::find_if(_names, fits);
    return found == _names.end() ? "" : found->own;
}

std::string ClipSearch::exactly(std::string_view name) const {
    return first([&](const Name& clip) { return clip.own == name; });
}
// The caller must pass lower case, here and in the questions below; a capital letter would never
// fit.
std::string ClipSearch::named(std::string_view name) const {
    return first([&](const Name& clip) { return clip.lower == name; });
}
std::string ClipSearch::beginning(std::string_view start) const {
    return first([&](const Name& clip) { return clip.lower.starts_with(start); });
}
std::string ClipSearch::ending(std::string_view end) const {
    return first([&](const Name& clip) { return clip.lower.ends_with(end); });
}
std::string ClipSearch::beginning_with(std::string_view start, std::string_view part) const {
    return first([&](const Name& clip) {
        return clip.lower != ACTION && clip.lower.starts_with(start) && clip.lower.find(part) != clip.lower.npos;
    });
}
std::string ClipSearch::containing(std::string_view part) const {
    const auto contains = [&](const Name& clip) {
        return clip.lower != ACTION && clip.lower.find(part) != clip.lower.npos;
    };
    // Fishing and action clips are the second choice: for "attack", "mob_attack" wins over an
    // earlier "fishing_attack", which is taken only if nothing else fits.
    const std::string usual = first([&](const Name& clip) {
        return contains(clip) && !clip.lower.starts_with("fishing") && !clip.lower.starts_with("action");
    });
    return usual.empty() ? first(contains) : usual;
}
