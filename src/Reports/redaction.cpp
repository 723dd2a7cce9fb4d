/*
 * Replaces the private parts of a text, mostly with "***". redacted() first has without_secrets
 * take out the secrets known by value, then sends the text through the rules in RULES, each
 * working on the result of the one before. changed() offers a rule one place of the text after
 * another; the rule reads on from there with a Reader and answers with the part to replace, or
 * with nothing.
 */
#include "src/Reports/redaction.h"

#include <algorithm>
#include <array>
#include <optional>
#include <span>
#include <string_view>

#include "engine/core/secrets.h"
#include "engine/text/lower_case.h"

namespace {

using Words = std::span<const std::string_view>;

constexpr std::string_view BLANKS = " \t\r\n\v\f";

bool is_among(char letter, std::string_view letters) { return letters.find(letter) != letters.npos; }
bool is_blank(char letter) { return is_among(letter, BLANKS); }
bool is_gap(char letter) { return is_blank(letter) && letter != '\n'; }  // within a line
bool is_digit(char letter) { return letter >= '0' && letter <= '9'; }
bool is_letter(char letter) { return lower_case(letter) >= 'a' && lower_case(letter) <= 'z'; }
bool is_hex(char letter) { return is_digit(letter) || (lower_case(letter) >= 'a' && lower_case(letter) <= 'f'); }
bool is_of_word(char letter) { return is_digit(letter) || is_letter(letter) || letter == '_'; }

// Reads a text from one place on. What it can't read, it leaves where it is.
class Reader {
public:
    Reader(std::string_view text, size_t start) : _text(text), at(start) {}

    template <class Test> size_t skip(const Test& test) {  // how many letters
        const size_t start = at;
        while (at < _text.size() && test(_text[at])) ++at;
        return at - start;
    }
    bool take(std::string_view expected) {
        const bool there = _text.substr(at).starts_with(expected);
        if (there) at += expected.size();
        return there;
    }
    bool take_word(Words words) {  // in any case; the longest stand first
        const std::string_view rest = _text.substr(at);
        const auto stands_here = [rest](std::string_view word) {
            const auto same = [](char expected, char letter) { return expected == lower_case(letter); };
            return rest.size() >= word.size() && std::equal(word.begin(), word.end(), rest.begin(), same);
        };
        const auto found = std::ranges::find_if(words, stands_here);
        if (found != words.end()) at += found->size();
        return found != words.end();
    }
    char take_quote() {
        const char letter = at < _text.size() ? _text[at] : '\0';
        if (letter != '"' && letter != '\'') return '\0';
        ++at;
        return letter;
    }
    // What divides a key from its value: `=`, `": "` ... The value may stand on the next line only after a colon, or a
    // log's "pass=" would take the beginning of whatever comes next.
    bool take_separator() {
        const size_t start = at;
        take_quote();
        skip(is_gap);
        if (take("=")) return skip(is_gap), true;
        if (take(":")) return skip(is_blank), true;
        // Gives back the quote and the gaps, so that `password` can still accept a plain blank as
        // the divider.
        at = start;
        return false;
    }

private:
    std::string_view _text;

public:
    size_t at;
};

// A part of the text, and what stands there instead.
struct Change {
    size_t begin, end;
    std::string_view with = "***";
};
// What has to be changed in the text that begins at `at`, if anything.
using Rule = std::optional<Change> (*)(std::string_view text, size_t at);

// The order matters: with "pass" ahead, "password=x" would leave "word=x", which has no separator
// in front, and the value would stay. The words are in lower case because take_word lowers only
// the letters of the text.
constexpr std::string_view PASSWORDS[] = {"password", "passwd", "pass", "pwd", "parola chiave", "parolachiave"};
constexpr std::string_view KEYS[] = {"key", "chiave", "token", "secret", "segreto"};
constexpr std::string_view SEALED[] = {"key", "chiave", "token", "secret", "segreto", "payload"};

// Nothing asks what stands before the word, so "db_password=" is found too. An empty value is left
// alone.
std::optional<Change> password(std::string_view text, size_t at) {
    Reader reader(text, at);
    if (!reader.take_word(PASSWORDS)) return {};
    // A blank alone will do, as in "password hunter22"; with neither, as in "passwords", it is
    // just another word.
    if (!reader.take_separator() && !reader.skip(is_gap)) return {};
    const char quote = reader.take_quote();
    const size_t begin = reader.at;
    // Between quotes, blanks belong to the value, which ends at the same quote or with the line.
    // Without quotes it ends at the first blank, comma, semicolon or quote.
    if (quote) reader.skip([quote](char letter) { return letter != quote && letter != '\n'; });
    else reader.skip([](char letter) { return !is_blank(letter) && !is_among(letter, ",;\"'"); });
    if (reader.at == begin) return {};
    return Change{begin, reader.at};
}

// "key is 0x1234abcd"
std::optional<Change> number_of_key(std::string_view text, size_t at) {
    constexpr size_t BETWEEN = 40, SHORTEST = 4;
    Reader word(text, at);
    if (!word.take_word(KEYS)) return {};
    // The number may begin up to 40 letters after the word, on the same line. Numbers that are too
    // short are passed over and the search goes on.
    for (size_t begin = word.at; begin <= word.at + BETWEEN && begin < text.size() && text[begin] != '\n'; ++begin) {
        Reader number(text, begin);
        if (!number.take("0x") && !number.take("0X")) continue;
        // The prefix stays: "key is 0x1234abcd" becomes "key is 0x***".
        if (number.skip(is_hex) >= SHORTEST) return Change{begin + 2, number.at};
    }
    return {};
}

// Asks for at least twelve letters, so that "token: missing" keeps its word. Those allowed are the
// letters of base64, in its usual and its URL form.
std::optional<Change> sealed_value(std::string_view text, size_t at) {
    constexpr size_t SHORTEST = 12;
    Reader reader(text, at);
    if (!reader.take_word(SEALED) || !reader.take_separator()) return {};
    reader.take_quote();
    const size_t begin = reader.at;
    const auto fits = [](char letter) { return is_of_word(letter) || is_among(letter, "+/=-"); };
    if (reader.skip(fits) < SHORTEST) return {};
    return Change{begin, reader.at};
}

// Takes 32 or more hexadecimal digits, 32 being the length of an MD5 digest, if they stand as a
// word of their own. The look at the letter before `at` keeps the tail of a longer word from
// counting as one.
std::optional<Change> digest(std::string_view text, size_t at) {
    constexpr size_t SHORTEST = 32;
    if (at > 0 && is_of_word(text[at - 1])) return {};
    Reader reader(text, at);
    if (reader.skip(is_hex) < SHORTEST || reader.skip(is_of_word) > 0) return {};
    return Change{at, reader.at};
}

// "0x1234abcd, 0x…, 0x…, 0x…"
std::optional<Change> key_of_four_numbers(std::string_view text, size_t at) {
    constexpr size_t SHORTEST = 4;
    Reader reader(text, at);
    for (int i = 0; i < 4; ++i) {
        if ((i > 0 && !reader.take(", ")) || !reader.take("0x")) return {};
        // The sign of a negative number may stand behind the prefix, as in "0x-1234abcd".
        reader.take("-");
        if (reader.skip(is_hex) < SHORTEST) return {};
    }
    return Change{at, reader.at};
}

// A line such as "Client key:", and what stands below it.
std::optional<Change> line_below_label(std::string_view text, size_t at) {
    if (at > 0 && text[at - 1] != '\n') return {};
    const std::string_view line = text.substr(at, text.find('\n', at) - at);
    const size_t last = line.find_last_not_of(BLANKS);
    if (last == line.npos || line[last] != ':' || lower_case(line).find("key") == line.npos) return {};
    Reader reader(text, at + line.size());
    // Empty lines and indentation are passed over and stay; only the rest of the first line with
    // text is replaced.
    reader.skip(is_blank);
    const size_t begin = reader.at;
    if (reader.skip([](char letter) { return letter != '\n'; }) == 0) return {};
    return Change{begin, reader.at};
}

std::optional<Change> source_of_device_id(std::string_view text, size_t at) {
    Reader reader(text, at);
    if (!reader.take("HWID generated: ")) return {};
    const size_t line = std::min(text.find('\n', at), text.size());
    const size_t begin = text.find(" (from: ", reader.at);
    if (begin >= line) return {};
    // Without a closing bracket everything up to the end of the line goes, but the line break
    // stays.
    const size_t end = std::min(text.find(')', begin), line - 1) + 1;
    return Change{begin, end, ""};
}

std::optional<Change> mail_address(std::string_view text, size_t at) {
    const auto is_of_host = [](char letter) { return is_digit(letter) || is_letter(letter) || is_among(letter, ".-"); };
    const auto is_of_name = [=](char letter) { return is_of_host(letter) || is_among(letter, "_%+"); };
    // Reads an address from the first letter of its name; starting further inside would only lead
    // to the same "@".
    if (at > 0 && is_of_name(text[at - 1])) return {};
    Reader reader(text, at);
    if (!reader.skip(is_of_name) || !reader.take("@")) return {};
    const size_t host = reader.at;
    reader.skip(is_of_host);
    // Up to the last ending of letters: "example.org." ends a sentence.
    std::string_view name = text.substr(host, reader.at - host);
    for (size_t dot; (dot = name.rfind('.')) != name.npos && dot > 0; name = name.substr(0, dot)) {
        Reader ending(name, dot + 1);
        if (ending.skip(is_letter) >= 2) return Change{at, host + ending.at, "***@***"};
    }
    return {};
}

// In this order: the first of four numbers must not be taken alone, or the other three would stay.
constexpr std::array<Rule, 8> RULES = {
    password,
    key_of_four_numbers,
    number_of_key,
    sealed_value,
    digest,
    line_below_label,
    source_of_device_id,
    mail_address,
};

std::string changed(std::string_view text, Rule rule) {
    std::string result;
    size_t copied = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        const std::optional<Change> change = rule(text, at);
        if (!change) continue;
        // For "password: hunter22, then" the rule called at 0 answers 10 to 18: ten letters are
        // copied, "***" is added, and the search goes on at 18. A rule must not begin its change
        // before `at`, or this length could wrap around.
        result += text.substr(copied, change->begin - copied);
        result += change->with;
        copied = change->end;
        at = std::max(at, change->end - 1);
    }
    return result += text.substr(copied);
}

}  // namespace

std::string redacted(const std::string& text) {
    // Known secrets go first, while they are whole: once a rule has replaced a part of one, it
    // would no longer match.
    std::string result = without_secrets(text);
    for (const Rule rule : RULES) result = changed(result, rule);
    return result;
}
