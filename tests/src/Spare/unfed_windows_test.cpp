// Windows that no server fills yet: whether they are finished, only people see.
#include "src/Spare/Windows/battle_pass_ui.h"
#include "src/Spare/Windows/event_ui.h"
#include "src/Spare/Windows/wiki_ui.h"
#include "tests/kit/told_client_test.h"

namespace {

// Fills three windows with invented content and takes a picture of each state, for people to
// judge. open() replaces the window before it, so each picture shows one window alone. Apart from
// the pictures, one button is checked.
class UnfedWindowsTest : public ToldClientTest {
protected:
    template <class Window> Window& open() {
        // Frees the windows opened before, so a reference from an earlier open() must not be used
        // after the next one.
        for (Control* earlier : gc.ui_container.children<Control>()) earlier->free();
        Window& window = gc.ui_container.add<Window>();
        window.show_window();
        return window;
    }
    void press(const Node& in, const std::string& text) {
        // A frame passes first, so the button is looked for in the window as the last calls left
        // it.
        frame();
        find_button(in, text)->press();
    }
};

TEST_F(UnfedWindowsTest, LookFinished) {
    auto& pass = open<BattlePassUI>();
    const std::string description = "Sconfiggi i lupi del bosco";
    // One mission is under way, 3 of 20, and one is complete, 7 of 7, so the picture shows both
    // states.
    pass.set_missions({
        {.name = "Lupi", .description = description, .current = 3, .total = 20, .reward_name = "Pozione"},
        {.name = "Orsi", .description = description, .current = 7, .total = 7, .reward_name = "Arco"},
    });
    pass.set_rewards({{"Arco", "Colpisce da lontano"}, {"Elmo"}, {"Anello"}, {"Pozione"}});
    pass.set_current_tier(2);
    look("battle_pass_missions");
    press(pass, "Ricompense");
    press(pass, "Arco");
    look("battle_pass_rewards");
    // "Arco" is the first reward and the current tier is 2, so it can be claimed.
    EXPECT_FALSE(find_button(pass, "Riscuoti")->disabled);

    auto& events = open<EventUI>();
    events.set_events({false, true, false, false, true});
    look("events_calendar");
    press(events, "Vote4Buff");
    events.set_vote_timer(754);
    events.set_vote_result("EXP +30%");
    look("events_vote");
    press(events, "Gem Shop");
    events.set_gem_balance(40);
    for (const char* article : {"Pozione rossa", "Mazzo di carte"}) events.add_gem_item(article, 12, 1);
    look("events_gems");

    auto& wiki = open<WikiUI>();
    // Only the first hit has stats and drops, and it is the one opened for the picture.
    wiki.set_search_results({
        {.name = "Spada corta", .type = "Arma", .level = "1", .stats = {{"Attacco", "12"}}, .drops = {{"Lupo", "4"}}},
        {.name = "Spada lunga", .type = "Arma", .level = "12"},
    });
    press(wiki, "Spada corta");
    look("wiki");
}

}  // namespace
