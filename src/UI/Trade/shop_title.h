// What players may write on their shops.
#pragma once

#include <string_view>

inline constexpr int TITOLO_MAX = 35;            // characters
inline constexpr size_t LONGEST_SHOP_SIGN = 45;  // bytes that the server keeps

bool testo_vietato(std::string_view title);
