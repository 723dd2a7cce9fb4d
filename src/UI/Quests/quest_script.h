// The markup in which servers write their stories, one script a page: letters, and commands in square brackets.
//
//     analizza("Hi[ENTER][QUESTION 1;Yes|2;No]")  // LETTER H, LETTER i, ENTER, QUESTION with (1, Yes) and (2, No)
//
// Scripts come from outside, and so does what stands in them. A command's "]" is the first one after its "["; nothing
// says that a bracket is meant as a letter.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct ScriptCommand {
    using Arguments = std::vector<std::pair<std::string, std::string>>;  // names may repeat

    std::string name;
    Arguments arguments = {};

    std::string _arg(std::string_view wanted) const;  // the first of that name; empty: there is none
    int whole(std::string_view wanted) const;         // 0 for what is no number
    float real(std::string_view wanted) const;        // the same, and never anything but a plain number
    float length(std::string_view wanted) const;      // on the screen, in sensible bounds
    friend bool operator==(const ScriptCommand&, const ScriptCommand&) = default;
};
using QuestScript = std::vector<ScriptCommand>;

std::optional<QuestScript> analizza(std::string_view text);  // nothing, when a "[" is never closed
ScriptCommand::Arguments _argomenti(std::string_view list);  // of "1;Yes|2;No"

// The commands that put letters on the player's screen, or take them away. They are taken out of the text; what is left
// is empty when that would be an empty page.
QuestScript _estrai_lettere_quest(std::string& text);
