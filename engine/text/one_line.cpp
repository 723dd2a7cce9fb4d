/*
 * Filters and judges text code point by code point, by Unicode categories and fixed ranges.
 * in_one_line() drops what can't be seen and folds blanks; as_seen() puts REPLACEMENT there
 * instead, so that a name with something hidden in it looks different. Both accept at most
 * MOST_MARKS marks in a row. The version for runs carries one OneLine through all of them, so
 * blanks and marks are counted across their borders. is_word() and directions_of() change nothing
 * and only answer questions.
 */
#include "engine/text/one_line.h"

#include <fribidi.h>

#include <algorithm>
#include <utility>

#include "engine/text/letter_kinds.h"
#include "engine/text/utf8.h"

namespace {

bool is_blank(char32_t letter) {
    switch (category(letter)) {
        case HB_UNICODE_GENERAL_CATEGORY_CONTROL:
        case HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR:
        case HB_UNICODE_GENERAL_CATEGORY_PARAGRAPH_SEPARATOR:
        case HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR: return true;
        default: return false;
    }
}

using Range = std::pair<char32_t, char32_t>;
bool is_in(std::initializer_list<Range> ranges, char32_t letter) {
    return std::ranges::any_of(ranges, [&](Range range) { return letter >= range.first && letter <= range.second; });
}

bool is_unseen(char32_t letter) {
    if (category(letter) == HB_UNICODE_GENERAL_CATEGORY_UNASSIGNED) return true;  // some fonts keep room for them
    return is_in(
        {
            {0xAD, 0xAD},       {0x34F, 0x34F},     {0x61C, 0x61C},     {0x115F, 0x1160},   {0x17B4, 0x17B5},
            {0x180B, 0x180F},   {0x200B, 0x200F},   {0x202A, 0x202E},   {0x2060, 0x206F},   {0x2800, 0x2800},
            {0x3164, 0x3164},   {0xFE00, 0xFE0F},   {0xFEFF, 0xFEFF},   {0xFFA0, 0xFFA0},   {0xFFF0, 0xFFF8},
            {0x11D45, 0x11D45}, {0x11D97, 0x11D97}, {0x1BCA0, 0x1BCA3}, {0x1D159, 0x1D159}, {0x1D173, 0x1D17A},
            {0xE0000, 0xE0FFF},
        },
        letter
    );
}

constexpr int MOST_MARKS = 3;  // upon one letter; towers of them would hide the lines above
bool is_mark(char32_t letter) { return category(letter) == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK; }

// They choose the form of the letter before them, as Persian and some signs need.
bool is_joiner(char32_t letter) { return is_in({{0x200C, 0x200D}, {0xFE0E, 0xFE0F}}, letter); }

// Mathematicians have letters of their own, which look bold in any font. Alphabet follows alphabet, then the digits.
constexpr Range MATHEMATICAL = {0x1D400, 0x1D7FF};
// Counts places from the start of the block. U+1D41A is at place 26, so it becomes 'a'; the digit
// U+1D7D8 is 10 behind DIGITS, and 10 % 10 makes it '0'. What lies between letters and digits,
// mostly Greek, becomes REPLACEMENT.
char32_t without_weight(char32_t letter) {
    constexpr char32_t GREEK = 0x1D6A4, DIGITS = 0x1D7CE, LETTERS = 26;
    if (!is_in({MATHEMATICAL}, letter)) return letter;
    if (letter >= DIGITS) return U'0' + (letter - DIGITS) % 10;
    if (letter >= GREEK) return REPLACEMENT;
    const char32_t place = (letter - MATHEMATICAL.first) % (2 * LETTERS);
    return place < LETTERS ? U'A' + place : U'a' + place - LETTERS;
}

// Without the letters in each that are only drawn differently, or as two others.
using Alphabet = std::initializer_list<Range>;
constexpr Alphabet ALPHABETS[] = {
    {{'A', 'Z'},
     {'a', 'z'},
     {0xC0, 0xD6},
     {0xD8, 0xF6},
     {0xF8, 0x131},
     {0x134, 0x137},
     {0x139, 0x148},
     {0x14A, 0x17E},
     {0x218, 0x21B}},
    {{0x386, 0x386}, {0x388, 0x3CE}},                                                  // Greek
    {{0x400, 0x45F}, {0x490, 0x52F}},                                                  // Cyrillic
    {{0x5D0, 0x5EA}},                                                                  // Hebrew
    {{0x620, 0x63A}, {0x641, 0x64A}, {0x660, 0x669}, {0x671, 0x6D3}, {0x6F0, 0x6F9}},  // Arabic, and its digits
    {{0x3041, 0x3096}, {0x30A1, 0x30FA}, {0x3400, 0x9FFF}},                            // Japanese, Chinese
    {{0xAC00, 0xD7A3}},                                                                // Korean
};

// Goes on where another text has ended.
class OneLine {
public:
    std::string add(std::string_view text) {
        std::string line;
        for (size_t at = 0; at < text.size();) {
            const char32_t letter = next_code_point(text, at);
            // Joiners are also in the ranges of is_unseen(), so they have to be asked about first.
            // They stay unless they follow a blank or stand at the beginning, where there is no
            // letter to form.
            if (is_joiner(letter) ? _behind_blank : is_unseen(letter)) continue;
            _marks = is_mark(letter) ? _marks + 1 : 0;
            if (_marks > MOST_MARKS) continue;
            const bool blank = is_blank(letter);
            // Of the blanks in "a \n b" only the first is written, and as a plain one.
            if (!blank || !_behind_blank) line += to_utf8(blank ? U' ' : without_weight(letter));
            _behind_blank = blank;
        }
        return line;
    }

private:
    // True at first, so that a blank at the beginning is dropped.
    bool _behind_blank = true;
    int _marks = 0;
};

}  // namespace

std::string in_one_line(std::string_view text) { return OneLine().add(text); }

TextRuns in_one_line(TextRuns runs) {
    OneLine line;
    for (TextRun& run : runs) run.text = line.add(run.text);
    return runs;
}

std::string as_seen(std::string_view name) {
    std::u32string letters = to_code_points(name);
    int marks = 0;
    char32_t before = U' ';
    for (char32_t& letter : letters) {
        // A joiner may stay directly behind a sign, whose form it can choose; behind a letter or
        // another joiner it is replaced.
        const bool forms_sign = is_joiner(letter) && category(before) == HB_UNICODE_GENERAL_CATEGORY_OTHER_SYMBOL;
        const bool unseen = letter != U' ' && (is_blank(letter) || is_unseen(letter)) && !forms_sign;
        marks = is_mark(letter) ? marks + 1 : 0;
        // Taken before the replacement below, so that the next letter is judged by what really
        // stood here.
        before = letter;
        if (unseen || marks > MOST_MARKS) letter = REPLACEMENT;
    }
    return to_utf8(letters);
}

bool is_word(std::string_view text) {
    const std::u32string letters = to_code_points(text);
    const auto stands_in = [](const Alphabet& alphabet) {
        return [&alphabet](char32_t letter) { return is_in({{'0', '9'}}, letter) || is_in(alphabet, letter); };
    };
    const auto fits = [&](const Alphabet& alphabet) { return std::ranges::all_of(letters, stands_in(alphabet)); };
    // The text has to fit one alphabet as a whole: "Odo7" does, but not with a Cyrillic letter in
    // it. Comparing it with the letters encoded again turns away text that decoding had to change.
    return !letters.empty() && to_utf8(letters) == text && std::ranges::any_of(ALPHABETS, fits);
}

Directions directions_of(std::string_view text) {
    Directions found;
    for (const char32_t letter : to_code_points(text)) {
        const FriBidiCharType type = fribidi_get_bidi_type(letter);
        // Digits are no letters to FriBidi, so "123" leaves both false; a text with Latin and
        // Hebrew letters sets both.
        if (FRIBIDI_IS_LETTER(type)) (FRIBIDI_IS_RTL(type) ? found.from_right : found.from_left) = true;
    }
    return found;
}
