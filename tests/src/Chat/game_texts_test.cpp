// The tables of game texts, and what windows read from them.
#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/locale.h"
#include "tests/kit/content_test.h"

namespace {

class GameTextsTest : public ContentTest {
protected:
    // The tests begin in Italian, so put_texts writes where the first lookups read.
    GameTextsTest() { root.add<Locale>(); }
    void put_texts(const std::string& file, std::string_view content) { put("Assets/Locale/it/" + file, content); }
};

TEST_F(GameTextsTest, ItemsMayShareANameInARange) {
    // The number after ~ is a count: 100~5 covers 100 to 104. Where lines overlap here, the later
    // one gives the name, so 104 is an Anello and 103 still a Pozione. The last range starts at
    // the highest int and must not run over.
    put_texts(
        "item_names.txt",
        "100~5\tPozione\n"
        "102\tSpada\n"
        "104~3\tAnello\n"
        "200~3\tVecchio\n"
        "200\tNuovo\n"
        "300\t\n"
        "2147483647~9\tUltimo\n"
    );
    const std::map<int, std::string> expected = {
        {99, ""},
        {100, "Pozione"},
        {101, "Pozione"},
        {102, "Spada"},
        {103, "Pozione"},
        {104, "Anello"},
        {106, "Anello"},
        {107, ""},
        {200, "Nuovo"},
        {201, "Vecchio"},
        {300, ""},
    };
    for (const auto& [vnum, name] : expected) EXPECT_EQ(LocaleClient::nome_oggetto(vnum), name) << vnum;
    EXPECT_TRUE(LocaleClient::esiste_oggetto(103));
    // An empty name is still an entry, so the name alone can't tell whether an item exists.
    EXPECT_TRUE(LocaleClient::esiste_oggetto(300));
    EXPECT_FALSE(LocaleClient::esiste_oggetto(107));
    // Seven lines, but only six different first numbers, as two of them begin at 200.
    EXPECT_EQ(LocaleClient::nomi_oggetti().size(), 6u);
}

TEST_F(GameTextsTest, LinesAreTakenAsTheyStand) {
    // Spaces around a key belong to it, and a carriage return stays in the text. Of two lines with
    // the same key the last one counts. Lines without a tab or with an empty key give no entry,
    // but an empty text does.
    constexpr std::string_view LINES = "no tab\n\tno key\n\n KEY \t one\\ntwo\tthree \r\nKEY\told\nKEY\tnew\nEMPTY\t";
    put_texts("locale_game.txt", LINES);
    put_texts("locale_quest.txt", LINES);
    // Only the game table turns a written \n into a line break; the quest table keeps the two
    // characters. Further tabs stay in the text of both.
    EXPECT_EQ(LocaleClient::testo(" KEY "), " one\ntwo\tthree \r");
    EXPECT_EQ(LocaleClient::quest(" KEY "), " one\\ntwo\tthree \r");
    EXPECT_EQ(LocaleClient::testo("KEY"), "new");
    EXPECT_TRUE(LocaleClient::ha_testo("EMPTY"));
    EXPECT_FALSE(LocaleClient::ha_testo(""));
    EXPECT_FALSE(LocaleClient::ha_testo("no tab"));
}

TEST_F(GameTextsTest, FingersReadNothingOfKeys) {
    for (const char* file : {"locale_game.txt", "locale_quest.txt"})
        put_texts(file, "TIP\tTab fights\nTIP_TOUCH\tThe sword fights\nOTHER\tAll the same\n");
    EXPECT_EQ(LocaleClient::testo("TIP"), "Tab fights");
    // The table has been read by now, so the choice between TIP and TIP_TOUCH has to be made at
    // each lookup. OTHER has no touch form and keeps its one text.
    platform.arguments = {"--touch-ui"};
    EXPECT_EQ(LocaleClient::testo("TIP"), "The sword fights");
    EXPECT_EQ(LocaleClient::quest("TIP"), "The sword fights");
    EXPECT_EQ(LocaleClient::quest("OTHER"), "All the same");
}

TEST_F(GameTextsTest, TextsWithColumns) {
    put_texts("item_desc.txt", "1\tlunga\tbreve\taltro\n2\tsola\n");
    // Three columns for names, the middle one empty, then the description and the conditions.
    // Grade 1 still gets a name, and grades outside the range get the nearest one: -1 the first, 7
    // the last. The empty column among the conditions is left out.
    put_texts("skilldesc.txt", "1\tx\tFendente\t\tFendente M\tTaglia.\tSpada\t\tLivello 5\n2\tx\n");
    EXPECT_EQ(LocaleClient::descrizione_oggetto(1) + LocaleClient::riassunto_oggetto(1), "lungabreve");
    EXPECT_EQ(LocaleClient::descrizione_oggetto(2) + LocaleClient::riassunto_oggetto(2), "sola");

    const std::map<int, std::string> names = {{-1, "Fendente"}, {1, "Fendente"}, {2, "Fendente M"}, {7, "Fendente M"}};
    for (const auto& [grade, name] : names) EXPECT_EQ(LocaleClient::nome_abilita(1, grade), name) << grade;
    EXPECT_EQ(LocaleClient::nome_abilita(2), "");
    EXPECT_EQ(LocaleClient::descrizione_abilita(1), "Taglia.");
    EXPECT_EQ(LocaleClient::condizioni_abilita(1), (std::vector<std::string>{"Spada", "Livello 5"}));
}

TEST_F(GameTextsTest, MoneyHasItsWord) {
    put_texts("locale_game.txt", "MONETARY_UNIT0\tVazo\n");
    // Dots part the thousands, an amount below zero reads as 0, and the largest i64 still comes
    // out whole.
    EXPECT_EQ(vazo(1500), "1.500 Vazo");
    EXPECT_EQ(vazo(-3), "0 Vazo");
    EXPECT_EQ(vazo(std::numeric_limits<i64>::max()), "9.223.372.036.854.775.807 Vazo");
}

TEST_F(GameTextsTest, TextsFollowTheLanguage) {
    put_texts("mob_names.txt", "101\tCane");
    put("Assets/Locale/ae/mob_names.txt", "101\tKalb");
    put("Assets/Locale/ae/rules.txt", "1.\tPlay\\n");
    EXPECT_EQ(LocaleClient::nome_mob(101), "Cane");
    // The Italian table has already been used, so a change of language must not go on answering
    // from it.
    service<Locale>()->set_locale("ae");
    EXPECT_EQ(LocaleClient::nome_mob(101), "Kalb");
    EXPECT_EQ(LocaleClient::codice_server(), 1);
    // A whole file comes back as it stands, with its tab and the written \n.
    EXPECT_EQ(TestiGioco::file_testo("rules"), "1.\tPlay\\n");

    LocaleClient::forza_lingua("ro");
    // Asks twice because a missing table may be reported only once, however often it is needed.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(LocaleClient::nome_mob(101), "");
    EXPECT_EQ(
        std::ranges::count(
            log,
            "WARNING: LocaleClient: manca Assets/Locale/ro/mob_names.txt "
            "(rilanciare Tools/genera_locale_client)"
        ),
        1
    );
    // An empty language lifts the forced one, and the choice made through the service counts
    // again.
    LocaleClient::forza_lingua("");
    EXPECT_EQ(LocaleClient::nome_mob(101), "Kalb");
}

TEST_F(GameTextsTest, WindowsSeeTheKeyOfWhatIsMissing) {
    put_texts("locale_interface.txt", "SHOP_TITLE\tNegozio\nEMPTY\t\n");
    put_texts("locale_game.txt", "CHANCE\t%s: %d%%\nPLAIN\t100%%\n");
    EXPECT_EQ(interfaccia("SHOP_TITLE"), "Negozio");
    EXPECT_EQ(interfaccia("EMPTY"), "");
    // A missing key is shown itself, while a key with an empty text gives that empty text.
    EXPECT_EQ(interfaccia("MISSING"), "MISSING");
    EXPECT_EQ(testo("MISSING"), "MISSING");
    EXPECT_EQ(formatta("MISSING", 1), "MISSING");
    // The fraction is cut off, not rounded: 12.7 gives 12. If arguments are lacking, the whole
    // pattern comes back untouched, %% included.
    EXPECT_EQ(formatta("CHANCE", "Spada", 12.7), "Spada: 12%");
    EXPECT_EQ(formatta("CHANCE", "Spada"), "%s: %d%%");
    EXPECT_EQ(formatta("PLAIN"), "100%%");
}

TEST_F(GameTextsTest, Bonuses) {
    EXPECT_EQ(TestiGioco::bonus(7, 20), "UNKNOWN_TYPE[7] 20");
    put("Assets/Data/sistemi_extra.json", R"({
        "apply": {"APPLY_STR": 7},
        "affect": {"7": "STRENGTH", "8": "TWO", "9": "NONE", "10": "MISSING"},
        "livello": {"27001": 30.0}
    })");
    put_texts("locale_game.txt", "STRENGTH\tForza +%d%%\nTWO\t%d %d\nNONE\tNiente\n");
    EXPECT_EQ(TestiGioco::bonus(0, 20), "");
    EXPECT_EQ(TestiGioco::bonus(7, 20), "Forza +20%");
    // Three ways to have no usable text: 8 wants two values, 9 has no place for one, and the key
    // of 10 isn't in the table.
    for (const int type : {8, 9, 10}) EXPECT_EQ(TestiGioco::bonus(type, 5), fill_text("UNKNOWN_VALUE[%d] 5", type));
    EXPECT_EQ(TestiGioco::apply("APPLY_STR"), 7);
    // An unknown name gives 0, the type for which bonus returns an empty text.
    EXPECT_EQ(TestiGioco::apply("APPLY_INT"), 0);
    EXPECT_EQ(TestiGioco::livello_oggetto(27001), 30);
    EXPECT_EQ(TestiGioco::livello_oggetto(1), 0);
}

}  // namespace
