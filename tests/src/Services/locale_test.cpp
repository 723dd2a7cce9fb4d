/*
 * Checks where translated texts come from, which source wins, and how the chosen language is kept.
 * The tests write tables, catalogues or settings first and only then add the Locale, which picks
 * them up at its start. Texts are then asked for through translated(), which answers with the key
 * itself when there is no text. The language lives in locale.cfg, where the tests plant a value
 * and read back what the Locale has made of it.
 */
#include "src/Services/locale.h"

#include "engine/files/settings.h"
#include "tests/kit/content_test.h"

namespace {

class LocaleTest : public ContentTest {
protected:
    Locale& start() { return root.add<Locale>(); }
    // The code goes in as it is, so a string has to bring its own quotes. The other section is
    // there to show that saving the language leaves foreign settings alone.
    void save(const std::string& code) { user_data.write("locale.cfg", "[other]\nkept=1\n[locale]\ncurrent=" + code); }
    std::string saved() { return Settings("locale.cfg").get("locale", "current", ""); }

    static constexpr const char* TABLE = "Assets/Locale/translations.csv";
};

TEST_F(LocaleTest, ReadsTheTable) {
    // The table is untidy on purpose: spaces around a language, a comma within quotes, an empty
    // line, lines with too few or too many cells, and a key that comes twice.
    put(TABLE,
        "keys, it ,ar,en\r\n"
        "PRICE,\"%s, %d pezzi\",,\"a \"\"b\"\"\"\r\n"
        "\r\n"
        "ONLY_A_KEY\n"
        "MORE,uno,due,tre,quattro\n"
        "MORE,nuovo,,\n");
    Locale& locale = start();
    EXPECT_EQ(translated("PRICE", "1.000", 3), "1.000, 3 pezzi");
    EXPECT_EQ(translated("MORE"), "nuovo");
    EXPECT_EQ(translated("ONLY_A_KEY"), "ONLY_A_KEY");
    // ONLY_A_KEY has no text and MORE counts once, which makes two.
    EXPECT_TRUE(logged("[Info] Locale: it (2 chiavi)"));

    // The language "ae" reads the column "ar". The second MORE line has an empty cell there, so
    // the earlier "due" stays, while PRICE has no text at all and gives its key, without the
    // arguments.
    locale.set_locale("ae");
    EXPECT_EQ(translated("MORE"), "due");
    EXPECT_EQ(translated("PRICE", 1, 2), "PRICE");
    locale.set_locale("en");
    EXPECT_EQ(translated("PRICE"), "a b");
}

TEST_F(LocaleTest, SingleCataloguesStandInForTheTable) {
    put("Assets/Locale/translations.ae.translation", "OK\tna'am\\nna'am\n");
    Locale& locale = start();
    locale.set_locale("ae");
    EXPECT_EQ(translated("OK"), "na'am\nna'am");

    put("Assets/Locale/more.translation", "OK\tother\nNO\tla\n");
    // Adding fills gaps only: OK keeps its first text and NO is new. What is added for "ar" shows
    // at once under "ae".
    EXPECT_TRUE(locale.add_translations("ar", "Assets/Locale/more.translation"));
    EXPECT_FALSE(locale.add_translations("ar", "Assets/Locale/missing.translation"));
    EXPECT_EQ(translated("OK") + translated("NO"), "na'am\nna'amla");
    EXPECT_FALSE(logged("impossibile"));
}

TEST_F(LocaleTest, TheContentsWordsGoBeforeTheProgramsOwn) {
    put("Assets/Locale/own.csv", "keys,en,ar\nSEND,Send,x\nCLOSE,Close,x\nPHOTO,Photo,x\n");
    put(TABLE, "keys,en\nCLOSE,Shut\n");
    put("Assets/Locale/segnala.en.translation", "SEND\tOff it goes\nCLOSE\tother\n");
    put("Assets/Locale/segnala.ar.translation", "SEND\tarsil\n");
    Locale& locale = start();
    locale.set_locale("en");
    // Each key shows one step of the order: the table beats the catalogue for CLOSE, the catalogue
    // beats own.csv for SEND, and PHOTO is found in own.csv alone.
    EXPECT_EQ(translated("SEND") + translated("CLOSE") + translated("PHOTO"), "Off it goesShutPhoto");
    locale.set_locale("ae");
    EXPECT_EQ(translated("SEND"), "arsil");
}

TEST_F(LocaleTest, GoesOnWithoutTranslations) {
    EXPECT_EQ(translated("OK"), "OK");
    start();
    EXPECT_EQ(translated("OK"), "OK");
    EXPECT_TRUE(logged("ERROR: Locale: impossibile aprire Assets/Locale/translations.csv"));
}

TEST_F(LocaleTest, RemembersTheLanguage) {
    struct {
        const char* in_file;
        const char* language;
    } const cases[] = {{"\"ae\"", "ae"}, {"\"fr\"", "it"}, {"7", "it"}, {"", "it"}};
    for (const auto& [in_file, language] : cases) {
        save(in_file);
        Locale& locale = start();
        EXPECT_EQ(locale.get_locale(), language) << in_file;
        EXPECT_EQ(saved(), language) << in_file;
        EXPECT_EQ(Settings("locale.cfg").get("other", "kept", 0), 1);
        // The Locale must go before the next round, whose own has to start from the newly saved
        // file.
        locale.free();
    }
    EXPECT_FALSE(logged("non supportato"));
}

TEST_F(LocaleTest, TellsEverybodyWhenTheLanguageChanges) {
    save("\"de\"");
    Locale& locale = start();
    std::vector<std::string> heard;
    locale.language_changed.connect(&locale, [&](const std::string& language) { heard.push_back(language); });
    for (const char* code : {"de", "pl", "xx", "it"}) locale.set_locale(code);
    // Choosing the current language again is silent. "xx" falls back to "it", so the last call
    // changes nothing more.
    EXPECT_EQ(heard, (std::vector<std::string>{"pl", "it"}));
    EXPECT_TRUE(logged("WARNING: Locale non supportato: xx, uso it"));
    EXPECT_EQ(saved(), "it");
}

}  // namespace
