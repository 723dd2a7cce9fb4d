/*
 * Checks the translation of quest texts in three forms: a key with its arguments, a number with
 * its argument, and keys between ^ and *^ within a longer text. The fixture writes small tables of
 * names and texts, to which the arguments refer by a letter and a number. Most tests are lists of
 * inputs and results, and many of these show that a text that can't be resolved comes back as it
 * was.
 */
#include "src/Chat/quest_text.h"

#include "tests/kit/content_test.h"

namespace {

class QuestTextTest : public ContentTest {
protected:
    QuestTextTest() {
        put_texts("item_names.txt", "27001\tPozione rossa\n");
        put_texts("mob_names.txt", "101\tCane\n");
        put_texts("skilldesc.txt", "5\tx\tFendente\n");
        put_texts("locale_game.txt", "PET_SKIL_3\tMorso\nSTRENGTH\tForza +%d\n");
        put("Assets/Data/sistemi_extra.json", R"({"affect": {"7": "STRENGTH"}})");
        put_texts("locale_string.txt", "12\tHai %s!\n13\tpagato %d\n0\tzero\n14\tUn cane\n");
        // The angle brackets show where an argument begins and ends, even an empty one. NESTED
        // leads to another key, and TWICE yields itself two times, so repeated replacement would
        // make it grow.
        put_texts(
            "locale_quest.txt",
            "ONE\t<%s>\n"
            "TWO\t<%s|%s>\n"
            "NUMBER\t<%d>\n"
            "PLAIN\tCiao\n"
            "LONG\tCiao[ENTER]a tutti\n"
            "NESTED\t^PLAIN*^\n"
            "TWICE\t^TWICE*^^TWICE*^\n"
        );
    }
    void put_texts(const std::string& file, std::string_view content) { put("Assets/Locale/it/" + file, content); }

    using Cases = std::vector<std::pair<std::string, std::string>>;
    void expect(std::string (*translate)(const std::string& text), const Cases& cases) {
        for (const auto& [text, translation] : cases) EXPECT_EQ(translate(text), translation) << text;
    }
};

TEST_F(QuestTextTest, ArgumentsStandForThings) {
    // A plain integer keeps its digits, other numbers are rewritten with a fraction, and 1e999,
    // too large for a double, stays as text. An unknown item gives an empty name and an unknown
    // monster None, but a bad P, ' or E leaves the whole text untranslated. Links are hexadecimal:
    // 6979 is 27001.
    const Cases cases = {
        {"5", "<5>"},
        {"5000000000", "<5000000000>"},
        {"-5", "<-5.0>"},
        {"+.5e1", "<5.0>"},
        {"1e999", "<1e999>"},
        {"-Infinity", "<-inf>"},
        {"NaN", "<nan>"},
        {"15%", "<15>"},
        {"x%", "<x%>"},
        {"I27001", "<Pozione rossa>"},
        {"I1", "<>"},
        {"x1I27001", "<Pozione rossa>"},
        {"I", "<I>"},
        {"M101", "<Cane>"},
        {"M1", "<None>"},
        {"P0", "<>"},
        {"P3", "<Morso>"},
        {"P30", "ONE P30"},
        {"S5", "<Fendente>"},
        {"S6", "<NoneSkill>"},
        {"'2", "<Kestiv>"},
        {"'4", "ONE '4"},
        {"Y1234567", "<1.234.567>"},
        {"Y999", "<999>"},
        {"Y0", "<0>"},
        {"E7:20", "<Forza +20>"},
        {"E9:20", "ONE E9:20"},
        {"E7:20:1", "<E7:20:1>"},
        {"Hitem:6979:0", "<|cffffc700|Hitem:6979:0|h[Pozione rossa]|h|r>"},
        {"Hitem:0x6979", "ONE Hitem:0x6979"},
        {"Hitem:", "ONE Hitem:"},
    };
    for (const auto& [argument, text] : cases) EXPECT_EQ(QuestText::traduci_chiave("ONE " + argument), text);
}

TEST_F(QuestTextTest, KeyForm) {
    // An @ with four digits is skipped if a known key follows. Both & and spaces part the
    // arguments, and a wrong count of them leaves the text alone. PLAIN has no place to fill, so
    // even the bad P30 does no harm.
    expect(
        QuestText::traduci_chiave,
        {
            {"TWO  a&b ", "<a|b>"},
            {"@0123TWO a b", "<a|b>"},
            {"@0123", "@0123"},
            {"@0123MISSING a", "@0123MISSING a"},
            {"ONE", "<%s>"},
            {"ONE a b", "ONE a b"},
            {"NUMBER a", "NUMBER a"},
            {"NUMBER -5", "<-5>"},
            {"PLAIN P30", "Ciao"},
            {"", ""},
        }
    );
}

TEST_F(QuestTextTest, NumericForm) {
    // Leading zeros don't count: 0012 is 12. An argument with # fetches another text, whose own %d
    // is then left unfilled. A space before the number or a letter right after it spoils the form.
    expect(
        QuestText::traduci_lc,
        {
            {"0012 vinto", "Hai vinto!"},
            {"12 un cane", "Hai un cane!"},
            {"12 #0013", "Hai pagato %d!"},
            {"12 #99", "Hai #99!"},
            {"13 x", "13 x"},
            {"000", "zero"},
            {"99 x", "99 x"},
            {" 12 x", " 12 x"},
            {"12x y", "12x y"},
            {"12", "Hai %s!"},
        }
    );
}

TEST_F(QuestTextTest, KeysWithinATextAreReplaced) {
    // The keys to replace are those in the original text. NESTED alone therefore leaves ^PLAIN*^
    // behind, but if PLAIN stands there too, its replacement also reaches the one that NESTED
    // brought in.
    expect(
        QuestText::traduci,
        {
            {"a ^ONE 1*^ b ^ONE 1*^ ^PLAIN*^", "a <1> b <1> Ciao"},
            {"^FOO 1 2*^!", "FOO 1 2!"},
            {"^ONE P30*^", "ONE P30"},
            {"*^ then ^PLAIN*^", "*^ then ^PLAIN*^"},
            {"^NESTED*^", "^PLAIN*^"},
            {"^NESTED*^ ^PLAIN*^", "Ciao Ciao"},
            {"^PLAIN", "^PLAIN"},
            {"^*^", ""},
        }
    );
    // This one replaces only the first key, unlike traduci.
    EXPECT_EQ(QuestText::traduci_quest("^ONE 1*^ ^ONE 2*^"), "<1> ^ONE 2*^");
    EXPECT_TRUE(QuestText::ha_chiavi("a ^b*^"));
    EXPECT_FALSE(QuestText::ha_chiavi("*^"));
    // Keys within the message are replaced before the number is looked up, so Ciao becomes the
    // argument of text 12.
    EXPECT_EQ(QuestText::traduci_messaggio("12 ^PLAIN*^"), "Hai Ciao!");
    EXPECT_EQ(QuestText::traduci_messaggio("^LONG*^"), "Ciao a tutti");
}

TEST_F(QuestTextTest, NoTextGrowsWithoutEnd) {
    std::string text;
    // 8,000 characters to begin with. If each pass doubled them, four passes would make 128,000,
    // beyond the limit.
    for (int i = 0; i < 1000; ++i) text += "^TWICE*^";
    EXPECT_LE(QuestText::traduci(text).size(), 100'000u);
}

}  // namespace
