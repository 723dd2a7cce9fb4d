// The languages that the player can choose from.
#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

struct Language {
    std::string_view code;          // in settings, and as the name of the folder with its texts
    std::string_view translations;  // as the tables of translations call it
    int server;                     // as the server counts them
};

inline constexpr Language LANGUAGES[] = {
    {"it", "it", 9},
    {"en", "en", 1},
    {"de", "de", 2},
    {"es", "es", 5},
    {"pl", "pl", 8},
    {"pt", "pt", 4},
    {"ro", "ro", 7},
    {"tr", "tr", 3},
    {"ae", "ar", 1},  // Arabic; the server has none and writes English
};
inline constexpr const Language& DEFAULT_LANGUAGE = LANGUAGES[0];

inline const Language* find_language(std::string_view code) {  // null: we don't have it
    const auto* found = std::ranges::find(LANGUAGES, code, &Language::code);
    return found == std::end(LANGUAGES) ? nullptr : found;
}
