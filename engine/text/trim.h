// Texts without what stands around them.
#pragma once

#include <string>
#include <string_view>

// Without the blanks, tabs and line ends around it.
inline std::string trimmed(std::string_view text) {
    constexpr std::string_view BLANKS = " \t\r\n\v\f";
    const size_t first = text.find_first_not_of(BLANKS);
    if (first == text.npos) return "";
    return std::string(text.substr(first, text.find_last_not_of(BLANKS) + 1 - first));
}
