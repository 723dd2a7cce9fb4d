// Finds items by a part of their names, as one types it.
//
//     for (const ItemSuggestion& one : suggest_items("sword", 8)) ...  // "Sword", "Long Sword"
//
// Names that begin with it come first, then the shorter ones. All grades of an item are one suggestion, which stands
// for the lowest; unless a grade was typed, as in "sword+3".
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct ItemSuggestion {
    int vnum = 0;
    std::string label;
    friend bool operator==(const ItemSuggestion&, const ItemSuggestion&) = default;
};
std::vector<ItemSuggestion> suggest_items(std::string_view typed, size_t most);

std::string name_without_grade(const std::string& name);  // "Sword+9" and "Sword +9" give "Sword"
