/*
 * Turns the words behind a text's key into the values that fill its pattern. Each word is cut at
 * '&', and value_of tries every piece as a whole number, then as a real one, then by the letters
 * in RULES, and otherwise keeps it as text. The values stand in the order of the pieces. A single
 * piece for which a rule gives nothing discards the whole list.
 */
#include "src/Chat/server_arguments.h"

#include <iterator>

#include "engine/core/numbers.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Chat/locale_client.h"
#include "src/Chat/quest_text.h"
#include "src/Chat/testi_gioco.h"

namespace {

using Value = std::optional<FillValue>;  // nothing: there is no such thing

template <class Number> bool is(std::string_view text) { return read_number<Number>(text).has_value(); }
// Dereferences without asking, so the text must have passed is<u32> before; in RULES the fitting
// test stands beside each converter for that reason.
u32 number(std::string_view text) { return *read_number<u32>(text); }

Value item(std::string_view vnum) { return QuestText::_nome_oggetto(number(vnum)); }
Value monster(std::string_view vnum) { return QuestText::_nome_mostro(number(vnum)); }
Value skill(std::string_view skill) { return QuestText::_nome_abilita(number(skill)); }
Value money(std::string_view amount) { return grouped(*read_number<u64>(amount)); }

Value pet_skill(std::string_view skill) {
    constexpr u32 PET_SKILL_MAX = 29;
    if (number(skill) > PET_SKILL_MAX) return {};
    // "P0" gives an empty text, which still counts as a value; "P7" looks up PET_SKIL_7, and "P30"
    // has already been turned down above.
    return number(skill) == 0 ? "" : LocaleClient::testo(fill_text("PET_SKIL_%d", number(skill)));
}

Value kingdom(std::string_view kingdom) {
    constexpr const char* REGNI[] = {"All", "Vorhana", "Kestiv", "Ovrin"};
    // "'2" gives "Kestiv"; from 4 on there is no entry, and the index would leave the array.
    if (number(kingdom) >= std::size(REGNI)) return {};
    return REGNI[number(kingdom)];
}

// "item:6979:0:0", the number in hexadecimal: a name in the chat that can be clicked.
bool is_item_link(std::string_view link) { return link.find("item:") != link.npos; }
Value item_link(std::string_view link) {
    // The second part exists because is_item_link has found "item:", and with it a colon.
    // Hexadecimal 6979 is item 27001.
    const auto vnum = read_number<u32>(split(link, ':')[1], 16);
    if (!vnum) return {};
    return fill_text("|cffffc700|H%s|h[%s]|h|r", link, QuestText::_nome_oggetto(*vnum));
}

// "7:20", its type and its value.
bool is_bonus(std::string_view text) {
    const std::vector<std::string_view> parts = split(text, ':');
    return parts.size() == 2 && is<u32>(parts[0]) && is<u32>(parts[1]);
}
Value bonus(std::string_view text) {
    const std::vector<std::string_view> parts = split(text, ':');
    const std::string bonus = TestiGioco::bonus(number(parts[0]), number(parts[1]));
    // TestiGioco::bonus answers type 0 with an empty text and an unlisted type with UNKNOWN_TYPE;
    // both become nothing here, so neither gets into a sentence.
    if (bonus.empty() || bonus.starts_with("UNKNOWN_TYPE")) return {};
    return bonus;
}

// A letter says what follows it; the first rule that fits counts.
constexpr struct {
    char letter;
    bool (*fits)(std::string_view rest);
    Value (*value)(std::string_view rest);
} RULES[] = {
    {'I', is<u32>, item},
    {'M', is<u32>, monster},
    {'P', is<u32>, pet_skill},
    {'S', is<u32>, skill},
    {'H', is_item_link, item_link},
    {'\'', is<u32>, kingdom},
    {'Y', is<u64>, money},
    {'E', is_bonus, bonus},
};

// "2.5", "-5", "+1e3", "inf", "nan".
std::optional<double> real_number(std::string_view word) {
    if (word.ends_with(')')) return {};  // "nan(1)"
    // One leading plus is cut off. "+-5" keeps its own, or the cut would turn it into -5.
    const bool plus = word.starts_with('+') && !word.starts_with("+-");
    return read_number<double>(word.substr(plus));
}

// Digits only: "-5" counts as a real number.
std::optional<i64> whole_number(std::string_view word) {
    return word.starts_with('-') ? std::nullopt : read_number<i64>(word);
}

Value value_of(std::string_view word) {
    // Numbers go before letters, and whole ones before real ones, so that 12 stays an integer.
    if (const auto whole = whole_number(word)) return fill_value(*whole);
    if (const auto real = real_number(word)) return *real;
    for (const auto& rule : RULES) {
        // The letter may stand anywhere, and what precedes it is dropped. If the rest doesn't fit,
        // the next rule has its turn: "E7:20" reaches the last one and becomes bonus(7, 20).
        const size_t letter = word.find(rule.letter);
        if (letter == word.npos) continue;
        const std::string_view rest = word.substr(letter + 1);
        if (rule.fits(rest)) return rule.value(rest);
    }
    // "15%" gives 15 without its sign. whole_number refuses a minus, so "-5%" stays text.
    const size_t percent = word.find('%');
    if (percent != word.npos)
        if (const auto whole = whole_number(word.substr(0, percent))) return fill_value(*whole);
    return fill_value(word);
}

}  // namespace

std::optional<std::vector<FillValue>> server_arguments(const std::vector<std::string_view>& words) {
    std::vector<FillValue> values;
    for (const std::string_view word : words) {
        for (const std::string_view part : split(word, '&')) {
            // Empty pieces take no place in the pattern: "12&&7" gives two values, not three.
            if (part.empty() || part == " ") continue;
            const Value value = value_of(part);
            if (!value) return {};
            values.push_back(*value);
        }
    }
    return values;
}
