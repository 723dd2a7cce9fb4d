// What the player asks the wiki, and what it shows of the answers.
#include "src/UI/wiki_ui.h"
#include "tests/kit/game_test.h"

namespace {

using Texts = std::vector<std::string>;

// Drives the wiki window by the texts on its buttons and by its one search field. Searches leave
// it as a signal, which the fixture writes down as word and tab; the answers are handed in by the
// tests themselves through set_search_results and read back from the labels that are visible.
class WikiTest : public GameTest {
protected:
    WikiTest() {
        wiki.wiki_search.connect(&wiki, [this](std::string word, int tab) {
            asked.push_back(fill_text("%s %d", word, tab));
        });
        wiki.show_window();
        frame();
    }
    // A hit is a button with a label inside it, which tells it from plain buttons such as the
    // tabs. Hidden rows are left out, so this is what the player sees, in order.
    Texts shown() {  // names of the hits
        Texts names;
        for (const Button* row : wiki.descendants<Button>())
            if (const auto* name = row->descendant<Label>(); name && is_shown(row)) names.push_back(name->text);
        return names;
    }
    bool shows(const std::string& text) {
        const auto labels = wiki.descendants<Label>();
        return std::ranges::any_of(labels, [&](const Label* label) { return label->text == text && is_shown(label); });
    }
    void press(const std::string& text) {
        for (Button* button : wiki.descendants<Button>())
            if (button->text == text) button->press();
    }
    void choose_first() {
        for (Button* button : wiki.descendants<Button>())
            if (button->descendant<Label>()) return button->press();
    }
    // Empties the list as it reads it, so each check sees only the searches since the last one.
    Texts taken() { return std::exchange(asked, {}); }

    Texts asked;
    WikiUI& wiki = root.add<Layer>(1).add<WikiUI>();
    LineEdit& word = *wiki.descendant<LineEdit>();
};

TEST_F(WikiTest, AsksForWordsInTheChosenTab) {
    word.text = "  ";
    press("Cerca");
    EXPECT_EQ(taken(), Texts());
    // Changing the tab searches at once, with the word as it stands: two blanks, the separator and
    // tab 1 give "   1". The search button, by contrast, ignores blanks and trims " cane ".
    press("Mostri");
    word.text = " cane ";
    press("Cerca");
    EXPECT_EQ(taken(), Texts({"   1", "cane 1"}));
    EXPECT_TRUE(shows("Nessun risultato"));
    wiki.clear();
    EXPECT_FALSE(wiki.visible);
    // Closing has put the first tab back, so this word is asked with 0.
    word.text = "spada";
    press("Cerca");
    EXPECT_EQ(taken().back(), "spada 0");
}

TEST_F(WikiTest, HitsScrollByRows) {
    std::vector<WikiEntry> hits;
    for (int i = 1; i <= 9; ++i) hits.push_back({.name = std::to_string(i)});
    wiki.set_search_results(hits);
    // Nine hits in eight rows leave one step to scroll. The two presses too many mustn't be
    // counted, or two steps up wouldn't lead back to the first hit.
    for (int i = 0; i < 3; ++i) press("▼");
    EXPECT_EQ(shown(), Texts({"2", "3", "4", "5", "6", "7", "8", "9"}));
    press("▲");
    press("▲");
    EXPECT_EQ(shown().front(), "1");
    EXPECT_EQ(shown().size(), 8u);
}

TEST_F(WikiTest, TellsWhatIsKnown) {
    wiki.set_search_results({{.name = "Spada", .level = "0", .drops = {{"Cane", "5"}}}});
    EXPECT_TRUE(shows(" - Lv.0"));
    choose_first();
    for (const char* text : {"Oggetto - Livello 0", "Nessuna statistica disponibile", "Cane (5%)\n", "Dove trovarlo"})
        EXPECT_TRUE(shows(text)) << text;
    press("Mostri");
    // What the answer leaves out, here level, defence and experience, is shown as a question mark.
    wiki.set_search_results({{.name = "Cane", .type = "Animale", .hp = "90", .attack = "3"}});
    choose_first();
    for (const char* text : {"Mostro Lv.?", "Drop", "HP: 90\nAttacco: 3\nDifesa: ?\nEsperienza: ?\n"})
        EXPECT_TRUE(shows(text)) << text;
}

}  // namespace
