/*
 * Matches typed text against the names of all items regardless of capitals, sorts the hits and
 * drops those whose label has already been suggested.
 */
#include "src/UI/Trade/item_name_search.h"

#include <algorithm>
#include <set>

#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Chat/locale_client.h"

std::string name_without_grade(const std::string& name) {
    // Only a number after the last plus is a grade: "A+B+3" gives "A+B", while "+9" and "Sword+x"
    // stay whole.
    const size_t plus = name.rfind('+');
    const bool graded = plus != std::string::npos && plus > 0 && read_number<int>(name.substr(plus + 1));
    return graded ? std::string(trimmed(name.substr(0, plus))) : name;
}

std::vector<ItemSuggestion> suggest_items(std::string_view typed, size_t most) {
    const std::string wanted(trimmed(typed)), small = in_small_letters(wanted);
    if (small.empty()) return {};

    // Compared field by field in this order, so moving a field changes the ranking.
    struct Match {
        bool later;  // than at the name's start
        size_t length;
        std::string name;
        int vnum;
        auto operator<=>(const Match&) const = default;
    };
    std::vector<Match> matches;
    for (const auto& [vnum, name] : LocaleClient::nomi_oggetti()) {
        const size_t at = in_small_letters(name).find(small);
        if (at != std::string::npos) matches.push_back({at > 0, length(name), name, vnum});
    }
    std::ranges::sort(matches);

    const bool graded = name_without_grade(wanted) != wanted;
    std::vector<ItemSuggestion> found;
    std::set<std::string> labels;
    for (const Match& match : matches) {
        if (found.size() == most) break;
        const std::string label = graded ? match.name : name_without_grade(match.name);
        // The first of a label wins, so of "Sword+1" and "Sword+2" the sorting leaves the former's
        // vnum.
        if (labels.insert(label).second) found.push_back({match.vnum, label});
    }
    return found;
}
