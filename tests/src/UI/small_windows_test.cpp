// Windows that only show what they are told, and tell what the player presses.
#include "src/UI/dungeon_info_ui.h"
#include "src/UI/emote_menu_ui.h"
#include "src/UI/event_ui.h"
#include "src/UI/pet_info_ui.h"
#include "tests/kit/game_test.h"

namespace {

using Texts = std::vector<std::string>;

class SmallWindowsTest : public GameTest {
protected:
    template <class Window> Window& open() {
        auto& window = layer.add<Window>();
        window.show_window();
        frame();
        return window;
    }
    static bool shows(const Node& window, const std::string& text) {
        return std::ranges::any_of(window.descendants<Label>(), [&](const Label* label) {
            return label->text == text;
        });
    }
    Layer& layer = root.add<Layer>(1);
    Texts told;
};

TEST_F(SmallWindowsTest, PetIsCalledAndSentHome) {
    auto& pet = open<PetInfoUI>();
    EXPECT_TRUE(shows(pet, "Nessun animale"));
    pet.pet_summon_requested.connect(&pet, [this] { told.push_back("call"); });
    pet.pet_unsummon_requested.connect(&pet, [this] { told.push_back("home"); });
    Button& summon = *pet.descendants<Button>().back();
    click(summon);
    pet.set_pet_summoned(true);
    EXPECT_EQ(*summon.text, "Richiama");
    click(summon);
    EXPECT_EQ(told, Texts({"call", "home"}));

    pet.set_pet_info("Brunello", 24, 150, 100, 0.999);
    pet.set_abilities({"", "Cura", "Scava", "Canta"});
    for (const char* text : {"Brunello", "Lv. 24", "150 / 100", "99%", "-", "Cura", "Scava"})
        EXPECT_TRUE(shows(pet, text)) << text;
    EXPECT_FALSE(shows(pet, "Canta"));
}

TEST_F(SmallWindowsTest, EmotesTellTheirKey) {
    auto& emotes = open<EmoteMenuUI>();
    emotes.emote_selected.connect(&emotes, [this](std::string emote) { told.push_back(emote); });
    click(*emotes.descendant<Button>("Btn_dance16"));
    click(*emotes.descendant<Button>("Btn_joy"));
    EXPECT_EQ(told, Texts({"dance16", "joy"}));
    emotes.esc_premuto();
    EXPECT_FALSE(emotes.visible);
}

TEST_F(SmallWindowsTest, EventsAreMarkedVotedForAndBought) {
    auto& events = open<EventUI>();
    events.event_action.connect(&events, [this](std::string type, std::string action, int data) {
        told.push_back(fill_text("%s %s %d", type, action, data));
    });
    const auto press = [&](std::string_view text) {
        const auto buttons = events.descendants<Button>();
        (*std::ranges::find(buttons, text, [](const Button* button) { return *button->text; }))->press();
    };
    std::vector<bool> days(40, true);
    days[4] = false;
    events.set_events(days);
    const auto plain = std::ranges::count_if(events.descendants<Button>(), [](const Button* button) {
        return button->style == theme.slot;
    });
    EXPECT_EQ(plain, 5);  // the fifth, and four empty cells

    events.add_gem_item("Pozione", 30, 27001);
    events.add_gem_item("Pozione", 30, 27001);
    press("DROP +20%");
    press("Compra");
    EXPECT_EQ(told, Texts({"vote cast 1", "gem buy 27001"}));
    events.set_vote_timer(3725);
    events.set_vote_result("EXP");
    events.set_gem_balance(12);
    for (const char* text : {"Prossimo voto tra: 62:05", "Buff attivo: EXP", "Gemme: 12", "30 Gem"})
        EXPECT_TRUE(shows(events, text)) << text;
}

TEST_F(SmallWindowsTest, DungeonCountsDownEvenWhileItIsHidden) {
    auto& dungeon = open<DungeonInfoUI>();
    dungeon.dungeon_timer_expired.connect(&dungeon, [this] { told.push_back("over"); });
    dungeon.set_dungeon_info("Torre", 62, 3);
    EXPECT_TRUE(shows(dungeon, "01:02") && shows(dungeon, "Piano: 3"));
    frame(2.5);
    EXPECT_TRUE(shows(dungeon, "01:00"));
    frame(0.5);
    EXPECT_TRUE(shows(dungeon, "00:59"));
    dungeon.set_boss_hp(2, 3);
    EXPECT_TRUE(shows(dungeon, "2 / 3 (67%)"));
    dungeon.hide_window();
    for (int i = 0; i < 4; ++i) frame(30);
    EXPECT_EQ(told, Texts({"over"}));
    dungeon.set_dungeon_info("Grotta", 0, 0);
    frame(5);
    EXPECT_EQ(told.size(), 1u);
    EXPECT_FALSE(is_shown(dungeon.descendant<ProgressBar>()));
}

}  // namespace
