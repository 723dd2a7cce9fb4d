// UTF-8 that may come from anywhere: what is broken reads as the replacement character, and breaks nothing.
#pragma once

#include <string>
#include <string_view>

inline constexpr char32_t REPLACEMENT = 0xFFFD;

char32_t next_code_point(std::string_view text, size_t& at);  // reads the one at `at`, and steps over it
std::u32string to_code_points(std::string_view text);
std::string to_utf8(char32_t code_point);
std::string to_utf8(std::u32string_view code_points);
std::string in_small_letters(std::string_view text);  // of all alphabets, to search in it
size_t length(std::string_view text);                 // in characters
std::string cut_to_length(std::string_view text, size_t most);
std::string cut_to_bytes(std::string_view text, size_t most);  // ends before a character that wouldn't fit
