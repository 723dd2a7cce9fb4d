// How conversations look over the world, and on a phone.
#include "src/Chat/locale_client.h"
#include "src/Chat/quest_text.h"
#include "src/Services/locale.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/UI/Quests/quest_letters.h"
#include "src/UI/Quests/quest_log_ui.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/practice_content.h"

namespace {

// Every conversation is drawn over a plain meadow in place of the world and compared with a stored
// picture. show does the drawing and waiting for a script, so a test sets the screen size, the
// language and the arguments before it and only compares afterwards.
class QuestPictures : public PictureTest {
    // As a member it is ready before the constructor's body adds the services that may need it.
    PracticeContent _content;

protected:
    QuestPictures() {
        root.add<Locale>();
        const BoxStyle meadow = {.fill = {0.55f, 0.68f, 0.8f}, .fill_below = Color(0.28f, 0.4f, 0.16f)};
        layer.add(panel{.pointer = Pointer::ignore, .style = meadow});
    }
    // Pages as the practice service sends them.
    void show(const std::string& script, int skin = 1) {
        auto& dialog = layer.add<NPCDialogUI>();
        // The texts between ^ marks are filled in before the dialog sees the script, so the
        // language has to be chosen by then.
        dialog.show_script(QuestText::traduci("[DELAY value;0]" + script), skin);
        // The page gets time to open. Drawing then asks for its pictures, and one more frame lets
        // the page take them in.
        pass(1.5);
        draw();
        wait_for_pictures();
        frame();
    }
    // The head of a page: the portrait, the name that belongs to the number, a coloured colon and
    // an empty line.
    static constexpr const char*
        KEEPER = "[LEFTIMAGE src;hen_keeper][MOB value;9010][COLOR r;0.97|g;0.87|b;0.6]:[/COLOR][ENTER][ENTER]";
};

TEST_F(QuestPictures, Choices) {
    screen.size = {800, 600};
    show(std::string(KEEPER) + "^HEN_LOST*^[ENTER][ENTER][QUESTION 1;^HEN_YES*^|2;^HEN_WHAT*^|3;^HEN_NO*^|]");
    expect_picture("quest_choices");
}

TEST_F(QuestPictures, Letter) {
    screen.size = {640, 400};
    auto& letters = layer.add<QuestLetters>();
    letters.aggiungi(1, "Una gallina col piano");
    show("[BGIMAGE src;letter][COLOR r;0.23|g;0.14|b;0.07]^HEN_LETTER*^[ENTER][ENTER][DONE]", NPCDialogUI::SKIN_LETTER);
    expect_picture("quest_letter");
}

TEST_F(QuestPictures, Reward) {
    platform.arguments = {"--touch-ui"};
    screen.size = {800, 450};
    LocaleClient::forza_lingua("ae");
    show(
        std::string(KEEPER) +
        "^HEN_NAMED Berta*^[ENTER][ENTER][INSERT_IMAGE index;0|total;1|image_type;item|idx;305][ENTER][DONE]"
    );
    expect_picture("quest_reward");
}

TEST_F(QuestPictures, Log) {
    screen.size = {640, 500};
    auto& log = layer.add<QuestLogUI>();
    log.update_quest(1, 0, 2, "Una gallina col piano");
    log.update_quest(2, 0, 2, "Il pesce con le zanne");
    log.show_window();
    // The second quest is chosen in the list first; the button is then found by its place, so a
    // new button before it would change what is pressed.
    log.descendant<ItemList>()->press(1);
    log.descendants<Button>()[1]->press();
    pass(1);
    draw();
    wait_for_pictures();
    expect_picture("quest_log");
}

}  // namespace
