/*
 * Reads and writes UTF-8 one code point at a time. All reading goes through next_code_point(),
 * which moves on by at least one byte whatever it finds, so the loops over a text come to an end.
 * Only cut_to_bytes() looks at the bytes itself, and leaves broken ones as they are.
 */
#include "engine/text/utf8.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>

// `at` must lie inside the text.
char32_t next_code_point(std::string_view text, size_t& at) {
    const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(at++);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    // Bytes below 0xC2 are stray followers or begin a form that is too long; those above 0xF4 lead
    // beyond the last code point. Only this one byte is skipped.
    if (first < 0xC2 || first > 0xF4) return REPLACEMENT;
    // The euro sign, E2 82 AC: the first byte leaves 2, the second makes it 0x82, the third
    // 0x20AC.
    char32_t code = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        // The byte that doesn't fit isn't consumed: E2 followed by "A" reads as a replacement and
        // then "A".
        if (at == text.size() || (byte(at) & 0xC0) != 0x80) return REPLACEMENT;
        code = code << 6 | (byte(at++) & 0x3F);
    }
    constexpr char32_t LEAST[] = {0, 0x80, 0x800, 0x10000};  // a longer form than needed is broken
    const bool no_letter = (code >= 0xD800 && code < 0xE000) || code == 0xFFFF;  // some libraries take that for the end
    return code < LEAST[more] || no_letter || code > 0x10FFFF ? REPLACEMENT : code;
}

std::u32string to_code_points(std::string_view text) {
    std::u32string code_points;
    for (size_t at = 0; at < text.size();) code_points += next_code_point(text, at);
    return code_points;
}

std::string to_utf8(char32_t code_point) {
    const auto tail = [code_point](int shift) { return static_cast<char>(0x80 | (code_point >> shift & 0x3F)); };
    if (code_point < 0x80) return {static_cast<char>(code_point)};
    if (code_point < 0x800) return {static_cast<char>(0xC0 | code_point >> 6), tail(0)};
    if (code_point < 0x10000) return {static_cast<char>(0xE0 | code_point >> 12), tail(6), tail(0)};
    return {static_cast<char>(0xF0 | code_point >> 18), tail(12), tail(6), tail(0)};
}

std::string to_utf8(std::u32string_view code_points) {
    std::string text;
    for (const char32_t code_point : code_points) text += to_utf8(code_point);
    return text;
}

std::string in_small_letters(std::string_view text) {
    // Made once and kept; it doesn't depend on the locale of the program. If it can't be had, the
    // letters keep their case.
    static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::u32string small = to_code_points(text);
    if (letters)
        for (char32_t& letter : small) letter = char32_t(towlower_l(wint_t(letter), letters));
    return to_utf8(small);
}

size_t length(std::string_view text) {
    size_t count = 0;
    for (size_t at = 0; at < text.size(); ++count) next_code_point(text, at);
    return count;
}

std::string cut_to_length(std::string_view text, size_t most) {
    return to_utf8(std::u32string_view(to_code_points(text)).substr(0, most));
}

std::string cut_to_bytes(std::string_view text, size_t most) {
    if (text.size() <= most) return std::string(text);
    while (most > 0 && (text[most] & 0xC0) == 0x80) --most;
    return std::string(text.substr(0, most));
}
