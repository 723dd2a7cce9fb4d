// Texts cut into parts.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The parts between the separators, empty ones too. They belong to `text`.
inline std::vector<std::string_view> split(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> parts;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}
inline std::vector<std::string_view> split(std::string_view text, char separator) {
    return split(text, std::string_view(&separator, 1));
}

// The first word, and what stands behind the blank that ends it.
inline std::pair<std::string, std::string> halves(std::string_view text) {
    const size_t blank = std::min(text.find(' '), text.size());
    return {std::string(text.substr(0, blank)), std::string(text.substr(std::min(blank + 1, text.size())))};
}
