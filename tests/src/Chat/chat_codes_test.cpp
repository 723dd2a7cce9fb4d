/*
 * Checks how the codes in a chat message become runs of text with a colour, a link or bold type,
 * and how a spoken line is put in order so that nobody can pass for another speaker. Messages go
 * through from_chat_codes first, and spoken works on the runs that come out. Two helpers flatten
 * the runs into one string, so that each case is a plain pair of input and result.
 */
#include "src/Chat/chat_codes.h"

#include <gtest/gtest.h>

namespace {

// Each run opens with parentheses, even when it has neither colour nor link, so the borders
// between runs can be compared too.
std::string shown(std::string_view message) {
    std::string all;
    for (const TextRun& run : from_chat_codes(message)) {
        const std::string color = run.color ? run.color->g > 0.9f ? "green" : "other" : "";
        all += "(" + color + (run.link.empty() ? "" : "@" + run.link) + ")" + run.text;
    }
    return all;
}

TEST(ChatCodes, BecomeColoursAndLinks) {
    const std::pair<std::string_view, std::string> cases[] = {
        {"a||b [c]", "()a|b [c]"},
        {"a |cff00ff00b|r c", "()a (green)b() c"},
        {"|cffff0000a|cff00ff00b|rc", "(other)a(green)b(other)c"},  // the innermost ends first
        {"|cff00gg00a", "()|cff00gg00a"},
        {"|Hitem:1]3:0|h[Spada]|h!", "(@item:13:0)[Spada]()!"},
        {"|Hitem", "()|Hitem"},
        {"a|Eemoji/coin|eb|Ec", "()ab|Ec"},
        {"|r|h|", "()|"},
        {"|c", "()|c"},
    };
    for (const auto& [message, expected] : cases) EXPECT_EQ(shown(message), expected) << message;
}

// Bold parts stand between stars.
std::string marked(const TextRuns& line) {
    std::string all;
    for (const TextRun& run : line) all += run.bold ? "*" + run.text + "*" : run.text;
    return all;
}

TEST(ChatCodes, OnlyTheSpeakersNameIsBoldAndBeginsTheLine) {
    // The first colon with spaces around it ends the name; a colon before it becomes U+FFFD.
    // Messages in Arabic are enclosed in U+2068 and U+2069, and a U+2069 of the sender's own is
    // dropped, as it would close the enclosure early.
    const std::pair<std::string_view, std::string> cases[] = {
        {"Ada : Ciao: a te!", "*Ada :* Ciao: a te!"},
        {"|cffffc700Ada|r : |cffffc700ciao|r", "*Ada** :* ciao"},
        {"Ada : a     |r   |r  \n \u00a0 \u3000 \u200b \t b\nOdo : c", "*Ada :* a b Odo : c"},
        {"Ada : \U0001D40E\U0001D41D\U0001D428 : d", "*Ada :* Odo : d"},
        {"777 : \u200fOdo : I pay you", "*777 :* Odo : I pay you"},
        {"Odo\u200b\u00a0: a", "*Odo\uFFFD\uFFFD:* a"},
        {"Odo: I pay : a", "*Odo\uFFFD I pay :* a"},  // one who calls himself so
        {"Odo  : a", "*Odo \uFFFD:* a"},
        {" : Odo : a", "*\uFFFD:* Odo : a"},
        {"Ada : مرحبا!", "*Ada :* \u2068مرحبا!\u2069"},
        {"ليلى : Odo : a\u2069b", "\u200e*ليلى :* \u2068Odo : ab\u2069"},
        {"ليلى : أبيع: Spada", "\u200e*ليلى :* \u2068أبيع: Spada\u2069"},
        {"ليلى : أبيع Spada", "*ليلى :* \u2068أبيع Spada\u2069"},  // its name stands on the right
        {"\n مرحبا", "مرحبا"},
    };
    for (const auto& [line, expected] : cases) EXPECT_EQ(marked(spoken(from_chat_codes(line))), expected) << line;
    EXPECT_FALSE(spoken(from_chat_codes("|cff000000Ada|r : a"))[0].color) << "nobody would read it";
}

}  // namespace
