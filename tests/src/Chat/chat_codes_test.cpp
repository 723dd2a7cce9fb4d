#include "src/Chat/chat_codes.h"

#include <gtest/gtest.h>

namespace {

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

TEST(ChatCodes, WhatIsSaidKeepsItsDirectionBehindAnyName) {
    EXPECT_EQ(in_own_direction("Ada : Ciao: a te!"), "Ada : Ciao: a te!");
    EXPECT_EQ(in_own_direction("Ada : مرحبا!"), "Ada : \u2068مرحبا!\u2069");
    EXPECT_EQ(in_own_direction("ليلى : Ciao!"), "ليلى : \u2068Ciao!\u2069");
    EXPECT_EQ(in_own_direction("مرحبا"), "مرحبا");
}

}  // namespace
