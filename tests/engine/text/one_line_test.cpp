#include "engine/text/one_line.h"

#include <gtest/gtest.h>

namespace {

using namespace std::string_literals;

TEST(OneLine, HasWhatOneReadsOfIt) {
    const std::pair<std::string, std::string> cases[] = {
        {"  Ciao   a\n\n\tte  ", "Ciao a te "},
        {"a\u00a0\u3000\u2028 \u200b \u200c \u2800b\x7F\0c"s, "a b c"},
        {"a\u202eb\u2069c\u061cd\u00ade", "abcde"},
        {"می\u200cروم \u2764\ufe0f", "می\u200cروم \u2764\ufe0f"},  // these letters need it
        {"\U0001D400\U0001D5BA\U0001D7D7\U0001D6A8", "Aa9\uFFFD"},
        {"שָּׁ a\u0301\u0302\u0303\u0304\u0305b", "שָּׁ a\u0301\u0302\u0303b"},
        {"\xC3(", "\uFFFD("},
    };
    for (const auto& [text, read] : cases) EXPECT_EQ(in_one_line(text), read);
}

TEST(OneLine, NamesLookLikeNoOther) {
    for (const char* name : {"Good swords! Löwe, سيف", "❤\ufe0f Potions"}) EXPECT_EQ(as_seen(name), name);
    EXPECT_EQ(as_seen("Odo\u200b\n\u00a0\ufe0f\ufb37"), "Odo\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD");
}

TEST(OneLine, WordsHaveLettersOfOneAlphabet) {
    for (const char* word : {"Odo", "7", "Löwe7", "Łucja", "Ștefan", "Işıl", "ليلى٣", "דוד7", "Ёжик", "花子"})
        EXPECT_TRUE(is_word(word)) << word;
    for (const char* other : {
             "",
             "O do",
             "Odo\u200b",
             "Odo\u2236",     // a colon for mathematicians
             "Odo\u02d0",     // and one for linguists
             "Odo\u3164",     // a letter that nobody sees
             "Od\u043e",      // the last one is Cyrillic
             "\U0001D40Edo",  // bold
             "Odo\u0323",     // with a dot below
             "Od\xC3",        // half of one
             "<b>Odo",
             "Od\u0e50",  // a Thai zero
             "Od\u1d0f",
             "\uff2fdo",                  // a small capital, a wide one
             "\ua4f3\ua4d3\ua4f3",        // all of the Lisu's alphabet looks so
             "\ufedf\uFEF4\ufee0\ufef0",  // what Arabic letters become when they are joined
         })
        EXPECT_FALSE(is_word(other)) << other;
}

}  // namespace
