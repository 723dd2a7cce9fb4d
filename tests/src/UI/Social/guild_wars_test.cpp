/*
 * Guild packets are written by hand and told to the client, and the test then reads the scores as
 * lines of text or looks at the boards themselves. A war puts up a board for a pair of guilds,
 * points change the number beside the guild that earned them, and the end of the war takes the
 * board away. The dialogs for declaring and accepting a war are driven through their buttons, and
 * what they agree on is read from a signal or from a description of the open dialog.
 */
#include "src/Guilds/guerra_gilda.h"
#include "src/Guilds/guild_marks.h"
#include "src/Network/network_manager.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Social/guild_war_dialog.h"
#include "tests/kit/told_client_test.h"

namespace {

class GuildWarsTest : public ToldClientTest {
protected:
    GuildWarsTest() {
        // Guild 7 gets no name here, so that a test can start a war with it first and name it
        // later.
        gc.guild_marks.registra_nome(5, "Lupi");
        gc.guild_marks.registra_nome(9, "Corvi del Nord");
    }
    // The length covers the whole packet: 1 for the header, 2 for the length, 1 for the kind, 4 +
    // 4 for the guilds and 1 + 1 at the end make 14.
    void war(u32 own, u32 other, u8 type, u8 state) { tell(GC_GUILD, u16(14), u8(15), own, other, type, state); }
    void points(u32 guild, u32 of, u32 count) { tell(GC_GUILD, u16(16), u8(19), guild, of, count); }
    std::vector<std::string> scores() { return gc.guild_wars.tabelloni(); }
    using Scores = std::vector<std::string>;
};

TEST_F(GuildWarsTest, TheScoreFollowsTheServer) {
    war(5, 9, 0, 6);
    war(9, 5, 0, 6);  // the same one
    points(9, 5, 120);
    points(9, 7, 3);  // nobody knows of this one
    EXPECT_EQ(scores(), Scores{"Lupi 0 / Corvi del Nord 120"});
    gc.guild_wars.membri(9, 10, 5, 12);
    EXPECT_EQ(scores(), Scores{"Lupi(12) 0 / Corvi del Nord(10) 120"});

    // The board stands before the name is known and takes it over afterwards.
    war(5, 7, 0, 6);
    gc.guild_marks.registra_nome(7, "Volpi");
    points(7, 5, 1);
    EXPECT_EQ(scores(), (Scores{"Lupi(12) 0 / Corvi del Nord(10) 120", "Lupi 0 / Volpi 1"}));
    const GameHUD& hud = gc.ui_container.add<GameHUD>(gc);
    look("guild_war_scores");
    const std::vector<GuildWarBoard*> boards = gc.ui_container.children<GuildWarBoard>();
    EXPECT_LE(boards[0]->on_screen(boards[0]->size()).y, hud.chat->on_screen({}).y) << "he can still read the chat";
    EXPECT_LE(boards[1]->on_screen(boards[1]->size()).y, boards[0]->on_screen({}).y);  // one above the other

    // The guilds come in the other order than at the beginning, and still it is the same war that
    // ends.
    war(9, 5, 0, 7);
    EXPECT_EQ(scores(), Scores{"Lupi 0 / Volpi 1"});
    for (GuildWarBoard* board : gc.ui_container.children<GuildWarBoard>()) board->free();  // he has left the game
    EXPECT_EQ(scores(), Scores());
    // A new war between the same two begins at 0, though Volpi had a point before.
    war(5, 7, 0, 6);
    EXPECT_EQ(scores(), Scores{"Lupi 0 / Volpi 0"});
}

TEST_F(GuildWarsTest, WhoIsAskedCantChooseHowItIsFought) {
    gc.guild_wars.apri_accetta("", 1);
    gc.guild_wars.apri_accetta("Noname", 1);
    EXPECT_EQ(gc.guild_wars.dialogo_aperto(), "");
    gc.guild_wars.apri_accetta("Lupi", 1);
    look("guild_war_answer");
    find_button(gc.ui_container, "Tipo0")->press();
    EXPECT_EQ(gc.guild_wars.dialogo_aperto(), "AcceptGuildWarDialog Lupi tipo 1");
    gc.guild_wars.apri_dichiara();
    frame();
    EXPECT_EQ(gc.ui_container.children<GuildWarDialog>().size(), 1u);

    gc.guild_wars.apri_accetta("Corvi del Nord", 1);
    // The beginning of the war closes the question about it.
    war(5, 9, 0, 6);  // his own declaration was a yes
    EXPECT_EQ(gc.guild_wars.dialogo_aperto(), "");
}

TEST_F(GuildWarsTest, AWarNeedsAName) {
    std::string declared;
    auto& dialog = gc.ui_container.add<GuildWarDialog>();
    dialog.agreed.connect(&gc, [&](const std::string& guild, int type) { declared = fill_text("%s %d", guild, type); });
    frame();
    dialog.field->text = "  ";
    dialog.ok->press();
    EXPECT_EQ(declared, "");
    // The text arrives without a click on the field, so the dialog must have given it the focus.
    // The blanks around the name are cut off before it is told.
    the_tree.input.text(" Beta ");
    find_button(dialog, "Tipo2")->press();
    look("guild_war_declaration");
    dialog.ok->press();
    EXPECT_EQ(declared, "Beta 2");
}

}  // namespace
