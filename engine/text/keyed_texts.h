// Files of texts. Each line holds a key, a TAB and the text, exactly as they are meant: nothing is trimmed.
//
//     OK<TAB>Va bene
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

using TextsByKey = std::map<std::string, std::string, std::less<>>;

struct KeyedText {
    std::string_view key;
    std::string_view text;
};
std::vector<KeyedText> keyed_texts(std::string_view content);  // they belong to `content`; other lines are left out

std::string with_line_breaks(std::string_view text);  // where the two characters \n stand
