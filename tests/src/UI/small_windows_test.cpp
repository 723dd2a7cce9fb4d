// Windows that only show what they are told, and tell what the player presses.
#include "src/UI/emote_menu_ui.h"
#include "src/UI/pet_info_ui.h"
#include "tests/kit/game_test.h"

namespace {

using Texts = std::vector<std::string>;

// Opens small windows on their own layer, plays a frame and checks both directions: what the
// setters push in has to turn up as label text, and what is clicked has to come out as a signal.
// The handlers write each signal as a word into one list, so a single comparison covers which
// came, how often and in what order.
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
    // One button serves both wishes: which signal it gives depends on set_pet_summoned, not on the
    // click before.
    Button& summon = *pet.descendants<Button>().back();
    click(summon);
    pet.set_pet_summoned(true);
    EXPECT_EQ(*summon.text, "Richiama");
    click(summon);
    EXPECT_EQ(told, Texts({"call", "home"}));

    // The share is cut, not rounded: 0.999 has to read 99%, so that 100% doesn't show too early.
    pet.set_pet_info("Brunello", 24, 150, 100, 0.999);
    // An empty ability shows as a dash, and a fourth one finds no place.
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

}  // namespace
