#include "src/UI/Trade/shop_title.h"

#include <algorithm>

// The server refuses titles that look like commands to its database.
bool testo_vietato(std::string_view title) {
    constexpr std::string_view PAROLE_VIETATE[] =
        {"SELECT", "TRUNCATE", "INSERT", "REPLACE", "DELETE", "ALTER", "DROP", ";", ":", "*", "'", "\"", "="};
    return std::ranges::any_of(PAROLE_VIETATE, [title](std::string_view piece) {
        return title.find(piece) != title.npos;
    });
}
