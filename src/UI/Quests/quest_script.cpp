/*
 * Turns quest markup into a list of commands and reads numbers out of their arguments. analizza
 * walks the text once: what stands in brackets goes through command(), which splits the name from
 * the list and leaves the list to _argomenti, while a character outside becomes a LETTER command
 * of its own, save for line breaks. _estrai_lettere_quest cuts the quest buttons out with the same
 * command(), then asks analizza whether the remaining text would show anything. Arguments stay
 * text until whole, real or length is asked for one.
 */
#include "src/UI/Quests/quest_script.h"

#include <algorithm>
#include <cmath>

#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"

namespace {

constexpr std::string_view BLANKS = " \t\r\n\v\f";

// For a text of blanks alone find_last_not_of gives npos, and npos + 1 wraps round to 0, so the
// result is empty.
std::string without_last_blanks(const std::string& text) { return text.substr(0, text.find_last_not_of(BLANKS) + 1); }

// Of what stands between the brackets.
ScriptCommand command(std::string_view inside) {
    const std::string plain = trimmed(inside);
    // A command without arguments has no blank, and npos is cut to the size, because substr throws
    // beyond the end. In "QUESTION 1;Yes|2;No" the blank is at 8 and the list begins at 9.
    const size_t blank = std::min(plain.find_first_of(BLANKS), plain.size());
    return {plain.substr(0, blank), _argomenti(std::string_view(plain).substr(std::min(blank + 1, plain.size())))};
}

}  // namespace

// ---- Arguments ----

std::string ScriptCommand::_arg(std::string_view wanted) const {
    const auto found = std::ranges::find(arguments, wanted, [](const auto& pair) {
        return std::string_view(pair.first);
    });
    return found == arguments.end() ? "" : found->second;
}

int ScriptCommand::whole(std::string_view wanted) const { return read_number<int>(trimmed(_arg(wanted))).value_or(0); }

float ScriptCommand::real(std::string_view wanted) const {
    const float number = read_number<float>(trimmed(_arg(wanted))).value_or(0.0f);
    // A NaN would slip through std::clamp, so the bounds in length() hold only because it becomes
    // 0 here.
    return std::isfinite(number) ? number : 0;
}

float ScriptCommand::length(std::string_view wanted) const {
    constexpr float BOUND = 2000;
    return std::clamp(real(wanted), -BOUND, BOUND);
}

ScriptCommand::Arguments _argomenti(std::string_view list) {
    ScriptCommand::Arguments found;
    std::string name, value;
    bool in_value = false;
    const auto end_pair = [&] { found.emplace_back(without_last_blanks(name), without_last_blanks(value)); };
    for (const char letter : list) {
        if (letter == '|') {
            // Before a bar a name is enough: "a|b;c" gives (a, "") and (b, c). The last pair,
            // which no bar closes, needs a value as well, so "1;Yes|2" gives just (1, Yes).
            if (!name.empty()) end_pair();
            name.clear(), value.clear();
            in_value = false;
        } else if (letter == ';') {
            // A further semicolon is dropped from the value: "a;b;c" gives a with "bc".
            in_value = true;
        } else if (letter != '\r' && letter != '\n' && (in_value || letter != ' ' || !name.empty())) {
            (in_value ? value : name) += letter;
        }
    }
    if (!name.empty() && !value.empty()) end_pair();
    return found;
}

// ---- Scripts ----

std::optional<QuestScript> analizza(std::string_view text) {
    QuestScript script;
    for (size_t at = 0; at < text.size();) {
        if (text[at] == '[') {
            const size_t end = text.find(']', at);
            if (end == text.npos) return {};
            script.push_back(command(text.substr(at + 1, end - at - 1)));
            at = end + 1;
        } else if (const char32_t letter = next_code_point(text, at); letter != '\r' && letter != '\n') {
            script.push_back({"LETTER", {{"value", to_utf8(letter)}}});
        }
    }
    return script;
}

QuestScript _estrai_lettere_quest(std::string& text) {
    constexpr std::string_view BEGINNING = "[QUESTBUTTON";
    QuestScript letters;
    std::string rest;
    size_t from = 0;
    // Here at is where the search goes on, and from is where the text not yet copied to rest
    // begins. The beginning also fits longer names, so the whole name is compared once the command
    // is read.
    for (size_t at = 0; (at = text.find(BEGINNING, at)) != text.npos;) {
        const size_t end = text.find(']', at);
        if (end == text.npos) break;
        const ScriptCommand found = command(std::string_view(text).substr(at + 1, end - at - 1));
        const bool is_letter = found.name == "QUESTBUTTON" || found.name == "QUESTBUTTON_CLOSE";
        if (is_letter) {
            letters.push_back(found);
            rest.append(text, from, at - from);
            from = end + 1;
        }
        at = end + 1;
    }
    // Without quest buttons the text stays untouched, even if it shows nothing.
    if (letters.empty()) return letters;
    text = rest.append(text, from);

    const auto shows_nothing = [](const ScriptCommand& command) {
        return command.name == "DONE" || command.name == "ENTER" ||
               (command.name == "LETTER" && trimmed(command._arg("value")).empty());
    };
    // A bracket that is never closed makes analizza return nothing, and the text is then kept.
    // "[ENTER] [DONE]" is emptied, since its one letter is a space.
    if (const auto left = analizza(text); left && std::ranges::all_of(*left, shows_nothing)) text.clear();
    return letters;
}
