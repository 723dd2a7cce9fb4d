/*
 * Judges and tidies names. To compare two of them, look_of() reduces each to a skeleton: accents
 * go, Arabic, Cyrillic and Greek letters become their doubles, capitals become small, and the last
 * lookalikes merge. Names with equal skeletons count as alike; the skeleton serves for comparing
 * only and is never handed out.
 */
#include "practice/service/naming.h"

#include <hb.h>

#include <algorithm>

#include "engine/text/letter_kinds.h"
#include "engine/text/one_line.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"

namespace practice {

namespace {

// Each letter of the first as the one below it.
void replace(std::u32string& text, std::u32string_view letters, std::u32string_view by) {
    // Both strings run in parallel, so `by` needs at least as many letters as `letters`.
    for (char32_t& letter : text)
        if (const size_t place = letters.find(letter); place != letters.npos) letter = by[place];
}

// In small letters, an accent is soon overlooked.
char32_t without_accents(char32_t letter) {
    const auto is_accent = [](hb_codepoint_t mark) { return mark >= 0x300 && mark < 0x700; };
    // Takes off one accent a round, as a letter may carry several. What decomposes into something
    // other than an accent stays whole.
    hb_codepoint_t bare, mark;
    while (hb_unicode_decompose(hb_unicode_funcs_get_default(), letter, &bare, &mark) && is_accent(mark)) letter = bare;
    return letter;
}

std::string look_of(const std::string& name) {
    std::u32string letters = to_code_points(name);
    std::ranges::transform(letters, letters.begin(), without_accents);
    replace(letters, U"ىیکہھە", U"ييكههه");  // Arabic, and its neighbours
    replace(letters, U"АВЕЅІЈКМНОРСТУХԌԚԜаеѕіјкорсухһԁԛԝӏ", U"ABESIJKMHOPCTYXGQWaesijkopcyxhdqwl");  // Cyrillic
    replace(letters, U"ΑΒΕΖΗΙΚΜΝΟΡΤΥΧαικνορυχ", U"ABEZHIKMNOPTYXaikvopux");                          // Greek
    // Only after the tables, which tell capitals apart: Greek Η looks like H, but its small η is
    // in no table.
    letters = to_code_points(in_small_letters(to_utf8(letters)));
    // Needs small letters: "SeIma" is "seima" by now and becomes "selma", just as "Selma" does.
    replace(letters, U"iı10", U"lllo");
    return to_utf8(letters);
}

}  // namespace

std::string letters_of(const std::string& name) {
    std::u32string letters = to_code_points(name);
    const auto is_sign = [](char32_t letter) {
        // Relies on the order of HarfBuzz's categories: punctuation, symbols and spaces come last,
        // while letters, accents and digits come before them and stay.
        return category(letter) >= HB_UNICODE_GENERAL_CATEGORY_CONNECT_PUNCTUATION;  // so are all kinds behind it
    };
    std::erase_if(letters, is_sign);
    return to_utf8(letters);
}

bool fits_somebody(const std::string& name) { return is_word(name); }

std::string what_it_is_called(const std::string& wanted) {
    // A name that as_seen() would change is refused, not mended; only spacing and line breaks are
    // put right.
    return wanted == as_seen(wanted) ? trimmed(in_one_line(wanted)) : "";
}

bool look_alike(const std::string& one, const std::string& other) { return look_of(one) == look_of(other); }

}  // namespace practice
