/*
 * Turns what the server sends in place of texts into sentences: numbers of its own texts, quest
 * keys at the start, and calls such as "^KEY 1 2*^" anywhere. traduci_messaggio applies these
 * steps one after the other, each to the result of the one before. Patterns come from LocaleClient
 * and their values from server_arguments; where a step finds no pattern, or mostly when the values
 * don't fit, it hands back what it was given.
 */
#include "src/Chat/quest_text.h"

#include <algorithm>
#include <utility>

#include "engine/text/split.h"
#include "src/Chat/locale_client.h"
#include "src/Chat/server_arguments.h"

namespace {

// Patterns may bring further keys, which bring further ones. No text of the game comes near these.
constexpr size_t MOST_KEYS = 1000;
// In bytes; with_all_replaced keeps to it.
constexpr size_t LONGEST = 100'000;

using Words = std::vector<std::string_view>;

// Nothing if the words can't be made into values or these don't fill the pattern; each caller has
// its own way out.
std::optional<std::string> filled(const std::string& pattern, const Words& words) {
    const auto values = server_arguments(words);
    return values ? try_fill(pattern, *values) : std::nullopt;
}

// There must be a first word; callers come here only with two or more.
Words after_first(Words words) {
    words.erase(words.begin());
    return words;
}

bool is_number(std::string_view text) { return !text.empty() && text.find_first_not_of("0123456789") == text.npos; }

// The server's text with that number; zeros may stand before it.
std::optional<std::string> numbered_text(std::string_view number) {
    if (!is_number(number)) return {};
    // The last digit always stays: "007" becomes "7", and "000" becomes "0".
    number.remove_prefix(std::min(number.find_first_not_of('0'), number.size() - 1));
    return LocaleClient::ha_lc(number) ? std::optional(LocaleClient::lc(number)) : std::nullopt;
}

// "#12" stands for another text.
std::string resolved(std::string_view word) {
    // A number without a text stays as it was written, with its "#".
    return word.starts_with('#') ? numbered_text(word.substr(1)).value_or(std::string(word)) : std::string(word);
}

// Of "KEY 1 2".
std::string quest_text(const std::string& call) {
    const Words words = split(call, ' ');
    // An unknown key leaves the call itself, without the marks around it.
    if (!LocaleClient::ha_quest(words[0])) return call;
    const std::string pattern = LocaleClient::quest(words[0]);
    return words.size() == 1 ? pattern : filled(pattern, after_first(words)).value_or(call);
}

// Leaves the text as it is when it would get too long.
std::string with_all_replaced(const std::string& text, std::string_view old, std::string_view by) {
    // What is put in goes straight to the result and isn't searched again, so a replacement that
    // contains the old text can't go round for ever. The old text mustn't be empty, or the rest
    // would never get shorter.
    std::string result;
    std::string_view rest = text;
    for (size_t at; (at = rest.find(old)) != rest.npos;) {
        result.append(rest.substr(0, at)).append(by);
        rest.remove_prefix(at + old.size());
        if (result.size() + rest.size() > LONGEST) return text;
    }
    return result.append(rest);
}

}  // namespace

namespace QuestText {

std::string traduci_messaggio(const std::string& text) {
    // Breaks go last, because the patterns put in before may bring some.
    return without_breaks(traduci(traduci_chiave(traduci_lc(text))));
}

std::string without_breaks(const std::string& text) { return with_all_replaced(text, "[ENTER]", " "); }

std::string traduci_lc(const std::string& text) {
    const Words words = split(text, ' ');
    const std::optional<std::string> pattern = numbered_text(words[0]);
    if (!pattern) return text;
    if (words.size() == 1) return *pattern;

    // Holds the resolved words, as Words only points at text. The pointers are taken once the list
    // is full, since its growth would move the strings.
    std::vector<std::string> arguments;
    for (const std::string_view word : after_first(words)) arguments.push_back(resolved(word));
    if (const auto result = filled(*pattern, Words(arguments.begin(), arguments.end()))) return *result;
    // A name may have blanks.
    return try_fill(*pattern, {resolved(text.substr(words[0].size() + 1))}).value_or(text);
}

std::string traduci_chiave(const std::string& text) {
    // A mark is "@" and four digits: of "@0012KEY 3" the key is "KEY".
    const bool has_mark = text.size() > 5 && text[0] == '@' && is_number(text.substr(1, 4));
    const Words words = split(std::string_view(text).substr(has_mark ? 5 : 0), ' ');
    if (!LocaleClient::ha_quest(words[0])) return text;
    const std::string pattern = LocaleClient::quest(words[0]);
    if (words.size() == 1) return pattern;
    // If filling fails, a pattern without places for values can still be shown as it is.
    return filled(pattern, after_first(words)).value_or(pattern.find('%') == pattern.npos ? pattern : text);
}

std::string traduci(const std::string& text) {
    // The number of passes is settled beforehand, so a pattern that brings its own key again can't
    // keep this going.
    size_t keys = 0;
    for (size_t at = 0; (at = text.find("*^", at)) != text.npos; at += 2) ++keys;
    std::string result = text;
    for (size_t i = 0; i < std::min(keys, MOST_KEYS); ++i) {
        const std::string before = std::exchange(result, traduci_quest(result));
        // Nothing changed, so further passes wouldn't change anything either.
        if (result == before) break;
    }
    return result;
}

std::string traduci_quest(const std::string& text) {
    const size_t start = text.find('^');
    const size_t end = text.find("*^");
    if (start == text.npos || end == text.npos || end < start) return text;
    const std::string call = text.substr(start + 1, end - start - 1);
    // Replaces every call that reads the same, not just the first: for "^KILL 101 3*^" the call is
    // "KILL 101 3".
    return with_all_replaced(text, "^" + call + "*^", quest_text(call));
}

// Looks for the marks alone; whether the key between them is known doesn't matter.
bool ha_chiavi(const std::string& text) {
    const size_t start = text.find('^');
    return start != text.npos && text.find("*^", start) != text.npos;
}

std::string _nome_oggetto(int vnum) { return LocaleClient::nome_oggetto(vnum); }
std::string _nome_mostro(int vnum) {
    const std::string name = LocaleClient::nome_mob(vnum);
    // Unlike an item's name, this one and that of a skill are never empty.
    return name.empty() ? "None" : name;
}
std::string _nome_abilita(int skill) {
    const std::string name = LocaleClient::nome_abilita(skill);
    return name.empty() ? "NoneSkill" : name;
}

}  // namespace QuestText
