// What the player asks the wiki, and what it shows of the answers.
#include "src/Spare/Windows/wiki_ui.h"
#include "tests/kit/window_test.h"

namespace {

// Types into the wiki's search field, switches tabs and hands it results. Each search is recorded
// as the words and the number of the tab, so the tests can tell what was asked and where. Results
// are then read from the texts shown.
class WikiTest : public WindowTest<WikiUI> {
protected:
    WikiTest() { hear(window.wiki_search, "%s %d"); }
};

TEST_F(WikiTest, AsksForWordsInTheChosenTab) {
    write("Cerca...", "  ");
    // The button ignores two blanks. Changing the tab asks with the field as it stands, so blanks
    // and tab 1 become "   1", while the button trims " cane ".
    press("Cerca");
    EXPECT_EQ(heard(), Texts());
    press("Mostri");
    write("Cerca...", " cane ");
    press("Cerca");
    EXPECT_EQ(heard(), Texts({"   1", "cane 1"}));
    EXPECT_TRUE(shows("Nessun risultato"));

    // Clearing also hides the window and returns to tab 0, as the next search shows.
    window.clear();
    EXPECT_FALSE(window.visible);
    window.show_window();
    write("Cerca...", "spada");
    press("Cerca");
    EXPECT_EQ(heard().back(), "spada 0");
}

TEST_F(WikiTest, HitsScrollByRows) {
    std::vector<WikiEntry> hits;
    for (int i = 1; i <= 9; ++i) hits.push_back({.name = std::to_string(i)});
    window.set_search_results(hits);
    EXPECT_TRUE(shows("1") && shows("8") && !shows("9"));
    // Eight of nine hits fit, so the list can move by one only, and the further presses change
    // nothing.
    for (int i = 0; i < 3; ++i) press("▼");
    EXPECT_TRUE(!shows("1") && shows("2") && shows("9"));
    press("▲");
    press("▲");
    EXPECT_TRUE(shows("1") && shows("8"));
}

TEST_F(WikiTest, TellsWhatIsKnown) {
    window.set_search_results({{.name = "Spada", .level = "0", .drops = {{"Cane", "5"}}}});
    EXPECT_TRUE(shows(" - Lv.0"));
    press("Spada");
    // Without a type the hit is called "Oggetto".
    for (const char* text : {"Oggetto - Livello 0", "Nessuna statistica disponibile", "Cane (5%)\n", "Dove trovarlo"})
        EXPECT_TRUE(shows(text)) << text;
    press("Mostri");
    window.set_search_results({{.name = "Cane", .type = "Animale", .hp = "90", .attack = "3"}});
    press("Cane");
    // Values that were not given show as "?".
    for (const char* text : {"Mostro Lv.?", "Drop", "HP: 90\nAttacco: 3\nDifesa: ?\nEsperienza: ?\n"})
        EXPECT_TRUE(shows(text)) << text;
}

}  // namespace
