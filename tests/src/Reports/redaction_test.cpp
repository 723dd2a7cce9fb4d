// What may not leave the machine in a log.
#include "src/Reports/redaction.h"

#include <gtest/gtest.h>

#include <chrono>

#include "engine/core/secrets.h"

namespace {

TEST(RedactionTest, TakesOutWhatIsNobodysBusiness) {
    const std::string digest(64, 'a'), numbers = "0x63617250, 0x65636974, 0x726F7720, 0x3120646C";
    // Each text stands with what must become of it. Many pairs show a border: "password:" reaches
    // over a line break but "pass=" doesn't, a short token stays, 64 hex digits count only as a
    // whole word, and an address needs a dot after the @.
    const std::pair<std::string, std::string> cases[] = {
        {"my password: hunter2 and more", "my password: *** and more"},
        {"PASSWORD = 'two words' x", "PASSWORD = '***' x"},
        {R"({"password":"x","user":"a"})", R"({"password":"***","user":"a"})"},
        {"la parola chiave gatto, dico", "la parola chiave ***, dico"},
        {"pass=\ncrashed with signal 11", "pass=\ncrashed with signal 11"},
        {"password:\nhunter2", "password:\n***"},
        {"the passage is long", "the passage is long"},
        {"the key is 0x12ABcd now", "the key is 0x*** now"},
        {"Client key: " + numbers + " set", "Client key: *** set"},  // not just the first of them
        {"values " + numbers, "values ***"},
        {"token=abcdefghij+/12== end", "token=*** end"},
        {"token=short", "token=short"},
        {"sha " + digest + ".", "sha ***."},
        {"sha " + digest + "_x", "sha " + digest + "_x"},
        {"The Key:  \n\n  one two\nthree", "The Key:  \n\n  ***\nthree"},
        {"HWID generated: 12AB (from: disk 7)\nx", "HWID generated: 12AB\nx"},
        {"HWID generated: 12AB (from: disk 7\nx", "HWID generated: 12AB\nx"},
        {"write to a.b+c@mail.example.org. Thanks", "write to ***@***. Thanks"},
        {"nobody@home", "nobody@home"},
        {"", ""},
    };
    for (const auto& [text, clean] : cases) EXPECT_EQ(redacted(text), clean) << text;
}

// The log of the last run is redacted before the first picture.
TEST(RedactionTest, TakesNoLongerForStrangeTexts) {
    // Two hundred thousand characters without a break, none of them to be taken out, are the worst
    // case for a search that tries again from every position.
    std::string host;
    while (host.size() < 200'000) host += "g1";
    const auto start = std::chrono::steady_clock::now();
    // The address ends at b.com, and the long rest has to come back unchanged.
    EXPECT_EQ(redacted("a@b.com." + host), "***@***." + host);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
}

TEST(RedactionTest, KnowsTheGamesSecretsWhereverTheyStand) {
    // One secret begins another, so the longer must go first, or "22" would be left standing.
    // Three letters are too few to be taken out, as "abc" shows.
    for (const char* secret : {"hunter", "hunter22", "abc"}) keep_secret(secret);
    EXPECT_EQ(redacted("xhunter22yhunter abc"), "x***y*** abc");
}

}  // namespace
