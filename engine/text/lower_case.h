// Letters without their capitals, to compare and to look up.
#pragma once

#include <string>
#include <string_view>

// "Bag" is "bag". Only A to Z change, so text in UTF-8 stays whole.
inline char lower_case(char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter + 'a' - 'A') : letter; }
inline std::string lower_case(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower) letter = lower_case(letter);
    return lower;
}
