// The practice world's quests, played with mouse, keys and fingers from the letter to the reward; and what is left of a
// page when the player has to go.
#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/targeting.h"
#include "src/LiveTest/hands.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/UI/Quests/quest_letters.h"
#include "src/UI/Quests/quest_log_ui.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"

namespace {

// The whole client plays against the practice service in one process. The helpers act as the
// player does, by clicks, keys and taps, and until lets both sides run until something has
// arrived. The tests look at both ends: the pages on the screen, and the progress and the bag that
// the service keeps.
class QuestPlayTest : public ClientTest {
protected:
    static constexpr u32 KEEPER = 9010, FISHERMAN = 9011, MINSTREL = 9013;

    QuestPlayTest() {
        enter_game();
        // letters follows this pointer without asking, so it has to be there before a test begins.
        until([&] { return gc._lettere_quest; });
    }
    // This is the service's own record, so a test can check a stage and also set one to skip a
    // story.
    practice::QuestProgress& progress(const char* story) { return arvid().character.quests[story]; }
    NPCDialogUI& dialog() { return *gc.npc_dialog_ui; }
    std::vector<Button*> letters() { return gc._lettere_quest->descendants<Button>(); }

    std::string page() {  // the next one
        // The dialog may not exist yet, hence the first half of the condition. Waiting here also
        // keeps a key from being pressed before its page has come.
        until([&] { return gc.npc_dialog_ui && dialog().pagina_pronta(); });
        frame();
        return dialog().testo_pagina();
    }
    std::string meet(u32 person) {
        for (const auto& [vid, merchant] : service->map("map_a2").merchants()) {
            if (merchant.type->vnum != person) continue;
            // The player is set down beside the person, and the click waits until the client knows
            // of that person too.
            arvid().warp("map_a2", merchant.at + Vec2(200, 200));
            until([&, vid = vid] { return gc.other(vid); });
            gc.targets._on_entity_clicked(vid);
        }
        return page();
    }
    void choose_by_mouse(int choice) {
        // The buttons exist only once the question is there; without waiting the index would reach
        // into an empty list.
        until([&] { return !dialog().scelte().empty(); });
        click(*dialog().descendants<Button>()[size_t(choice)]);
    }
    void close() { press_key(Key::enter), frame(); }
};

TEST_F(QuestPlayTest, TheFishermanAnswersBeforeHisStoryBegins) {
    EXPECT_TRUE(meet(FISHERMAN).starts_with("Pescatore:"));
}

TEST_F(QuestPlayTest, TheHenComesHome) {
    ASSERT_EQ(letters().size(), 2u);
    EXPECT_EQ(letters()[0]->tooltip, "Una gallina col piano");
    click(*letters()[0]);
    EXPECT_TRUE(page().starts_with("A chi legge")) << page();
    close();

    EXPECT_TRUE(meet(KEEPER).starts_with("Allevatrice:"));
    // Tab moves from the first choice to the second and Enter takes it. The answer to that asks
    // again, and the mouse then takes the first choice.
    press_key(Key::tab);
    close();
    EXPECT_NE(page().find("Martedì"), std::string::npos);
    choose_by_mouse(0);
    // The text doesn't matter here, but Enter must not come before the page it is meant for.
    page();
    close();
    click(*letters()[0]);
    EXPECT_TRUE(page().starts_with("All'allevatrice manca")) << page();
    close();
    gc.mobile_toggle_window("quests");
    frame();
    EXPECT_TRUE(is_shown(gc.quest_log_ui));
    EXPECT_EQ(gc.quest_log_ui->get_quest_count(), 1);
    const ItemList& errands = *gc.quest_log_ui->descendant<ItemList>();
    EXPECT_EQ(errands.items->front().text, "• Una gallina col piano");
    gc.quest_log_ui->hide_window();

    meet(FISHERMAN);
    tap(*dialog().descendant<Button>());
    EXPECT_NE(page().find("Restano"), std::string::npos) << page();
    // The page can be on the screen before the stage is looked at, so the test waits for the
    // service's own record.
    until([&] { return progress("HEN").stage == 2; });
    page();
    close();

    meet(KEEPER);
    // Brackets begin commands in a script, so a name must not bring any along. The digit goes as
    // well, and the space becomes one at which no line is broken.
    the_tree.input.text("Donna [Rosa]3");
    press_key(Key::enter);
    EXPECT_NE(page().find("Donna\u00a0Rosa. Che bel nome."), std::string::npos) << page();
    close();
    EXPECT_NE(meet(KEEPER).find("Donna\u00a0Rosa ha fatto un uovo"), std::string::npos);
    close();
    const auto& bag = arvid().character.bag.items();
    EXPECT_TRUE(std::ranges::any_of(bag, [](const auto& cell) { return cell.second.kind->vnum == 305; }));
    EXPECT_EQ(letters().size(), 2u) << "the fisherman writes now";
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(QuestPlayTest, TheFishGrowsAndTheSongEnds) {
    // The hen's story is set to its end, so that the fisherman's can begin without playing it
    // again.
    progress("HEN") = {.stage = 100, .count = 0, .word = "Berta"};
    arvid().put_item(20, {&service->world.items.at(502), 1}, practice::Window::materials);
    meet(FISHERMAN);
    choose_by_mouse(0);
    page();
    close();
    // A word, a length that is too small and one that is too large: each is refused and asked for
    // again. Only the first needs a new meeting, the others wait for the next page.
    for (const char* length : {"tanto", "3", "900"}) {
        length == std::string("tanto") ? meet(FISHERMAN) : page();
        the_tree.input.text(length);
        press_key(Key::enter);
    }
    EXPECT_NE(page().find("Non è lungo tanto neanche il lago"), std::string::npos) << page();
    the_tree.input.text("12");
    press_key(Key::enter);
    EXPECT_NE(page().find("lungo 12 palmi"), std::string::npos) << page();
    close();
    page();
    close();
    EXPECT_EQ(progress("FISH").stage, 100);

    meet(MINSTREL);
    choose_by_mouse(0);
    page();
    close();
    for (int i = 0; i < 3; ++i) {
        practice::GameMap& map = service->map("map_a2");
        // The monster appears where the player stands and is hit in his name, three times over,
        // which the song needs to go on.
        map.hit(map.add_monster(101, arvid().at), arvid(), 1000);
    }
    meet(MINSTREL);
    EXPECT_EQ(dialog().scelte().size(), 9u);
    // Nine choices are spread over two pages. The last one is taken by its place, 8, without
    // turning the page.
    dialog().scegli(8);
    EXPECT_TRUE(page().ends_with("Proprio niente")) << page();
    close();
    page();
    close();
    EXPECT_EQ(progress("RHYME").stage, 100);
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(QuestPlayTest, NothingRemainsWhenHeHasToGo) {
    // Both must hold: the display is back, and a click in the middle of the screen reaches the
    // world.
    const auto is_free = [&] { return gc.game_hud->visible && !press({640, 300}) && !release({640, 300}); };
    // The sleep keeps this page from ever being ready, so the test waits for it to open and not
    // for its text.
    arvid().line.send(practice::say::script("[FADE_OUT]A long story ...[SLEEP value;99999]", 1));
    until([&] { return gc.npc_dialog_ui && dialog().esc_aperta(); });
    frame();
    EXPECT_FALSE(is_free());
    // Death puts the page aside and rising brings it back. What is clicked in between must not
    // take its place.
    arvid().kill();
    until([&] { return gc.network_manager.player_dead; });
    frame();
    EXPECT_TRUE(gc.game_hud->visible);
    EXPECT_FALSE(dialog().esc_aperta());
    for (const auto& [vid, merchant] : service->map("map_a2").merchants())
        if (merchant.type->vnum == MINSTREL) gc.targets._on_entity_clicked(vid);  // who doesn't talk to the dead
    pass(0.5);
    arvid().rise(false);
    until([&] { return dialog().esc_aperta(); });
    EXPECT_EQ(mistakes(), std::vector<std::string>());

    warp("map_b2");
    EXPECT_FALSE(gc.npc_dialog_ui);
    EXPECT_TRUE(is_free());

    // A page between these two messages is passed over: the next one to be read is "seen".
    arvid().line.send(practice::say::chat(5, 0, "getinputbegin"));
    arvid().line.send(practice::say::script("unseen[DONE]", 1));
    arvid().line.send(practice::say::chat(5, 0, "getinputend"));
    arvid().line.send(practice::say::script("[WHITE_OUT]seen[INPUT]", 1));
    until([&] { return gc.npc_dialog_ui; });
    EXPECT_EQ(page(), "seen");
    arvid().line.hang_up();
    until([&] { return gc.login_ui; });
    // The client finds its way back into the game alone. The loading overlay has to be gone first,
    // or it would take the click that is_free tries.
    until([&] { return gc.is_in_game && !gc.loading_overlay->visible; });
    EXPECT_FALSE(gc.npc_dialog_ui);
    EXPECT_TRUE(is_free());
}

}  // namespace
