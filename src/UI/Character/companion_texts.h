// What the companion's windows write alike.
#pragma once

#include "engine/text/numbers.h"
#include "engine/ui/texts.h"
#include "src/Chat/locale_client.h"

inline constexpr float COMPANION_CELL = 46;

// Levels 20 to 29 become M1 to M10 and 30 to 39 become G1 to G10, so 26 gives "M7" and 39 gives
// "G10". Zero and below give an empty text, so an unlearned skill shows no number.
inline std::string level_text(int level) {  // "7", "M3", "G10", "P"
    if (level >= 40) return "P";
    if (level >= 30) return "G" + std::to_string(level - 29);
    if (level >= 20) return "M" + std::to_string(level - 19);
    return level > 0 ? std::to_string(level) : "";
}

template <class... Values> std::string filled(std::string_view key, const Values&... values) {
    return fill_text(LocaleClient::interfaccia(key), values...);
}

inline label number_in_corner() {
    return {.place = pinned({1, 1}, {-3, -1}), .font_size = 12, .outline = 4, .outline_color = {0, 0, 0}};
}
