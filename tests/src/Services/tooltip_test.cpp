// What the panel beside the pointer tells about items and skills.
#include "engine/ui/texts.h"
#include "src/Services/asset_registry.h"
#include "src/Services/tooltip_manager.h"
#include "tests/kit/content_test.h"

namespace {

using Lines = std::vector<std::string>;

// The members at the bottom are initialised before the constructor body runs, so the manager is
// already in the tree when these files are written. Item 19 has a name, a description and a type,
// 28030 has just a name, and affect 5 leads to the text STR.
class TooltipTest : public ContentTest {
protected:
    TooltipTest() {
        put("Assets/Locale/it/item_names.txt", "19\tSpada+9\n28030\tPietra del Fuoco\n");
        put("Assets/Locale/it/item_desc.txt", "19\tUna lama antica.\tPer guerrieri\n");
        put("Assets/Locale/it/locale_game.txt",
            "TOOLTIP_SOCKET_EMPTY\tNessuna pietra\nSTR\tForza +%d\nTOOLTIP_SKILL_LEVEL_WITH_MAX\tLivello %d di %d\n");
        put("Assets/Data/item_proto.json", R"({"19": {"type": "ITEM_WEAPON"}})");
        put("Assets/Data/sistemi_extra.json", R"({"affect": {"5": "STR"}})");
    }
    // Runs a frame before reading, then gathers the plain text of each RichText below the manager
    // in tree order, so the comparisons also check the order of the lines.
    Lines lines() {
        frame();
        Lines texts;
        for (const RichText* line : tooltip.descendants<RichText>()) texts.push_back(line->plain());
        return texts;
    }
    bool shown() { return is_shown(panel); }

    TooltipManager& tooltip = root.add<TooltipManager>();
    Control* panel = tooltip.child<Control>("TooltipPanel");
};

TEST_F(TooltipTest, TellsAllAboutAnItem) {
    // The table's name wins over the record's own. Attribute 5 goes through sistemi_extra.json to
    // STR and its pattern, giving "Forza +12"; type 0 gives no line, and the unlisted 6 is still
    // told by its number.
    ItemRecord sword = {
        .vnum = 19,
        .name = "[b]mine[/b]",
        .sockets = {1, 0, 28030, 1},
        .attrs = {{5, 12}, {0, 3}, {6, 1}}};
    tooltip.show_item_tooltip(sword);
    EXPECT_EQ(lines(), Lines({"Spada+9", "Una lama antica.", "Per guerrieri", "Forza +12", "UNKNOWN_TYPE[6] 1"}));
    // The sockets gave no lines above; once the registry is there, the same four values give two.
    the_tree.add_services<AssetRegistry>();
    sword.attrs.clear();
    tooltip.show_item_tooltip(sword);
    EXPECT_EQ(lines(), Lines({"Spada+9", "Una lama antica.", "Per guerrieri", "Nessuna pietra", "Pietra del Fuoco"}));
    // An empty record leaves the sword's five lines standing.
    tooltip.show_item_tooltip({});
    EXPECT_EQ(lines().size(), 5u);
    // Item 4 is in no table, so the record's own name is used, with its tags as plain letters.
    tooltip.show_item_tooltip({.vnum = 4, .count = 5, .name = "[b]mine[/b]"});
    EXPECT_EQ(lines(), Lines({"[b]mine[/b] x5"}));
}

TEST_F(TooltipTest, TellsAboutASkill) {
    tooltip.show_skill_tooltip({"Taglio", 3, 20, "Colpisce [b]tutti[/b]."});
    EXPECT_EQ(lines(), Lines({"Taglio", "Livello 3 di 20", "Colpisce tutti."}));
}

TEST_F(TooltipTest, FollowsThePointerOnTheScreenAndFades) {
    tooltip.show_tooltip("Qui");
    move({100, 100});
    pass(0.5);
    // The panel keeps 14 away from the pointer: 100 + 14 = 114.
    EXPECT_EQ(panel->position(), Vec2(114, 114));
    EXPECT_EQ(panel->size().x, 260);
    move({1270, 710});
    frame();
    // Near the far corner it changes sides, so its end lies 14 before the pointer: 1270 - 14 =
    // 1256 and 710 - 14 = 696.
    EXPECT_EQ(panel->position() + panel->size(), Vec2(1256, 696));

    tooltip.hide_tooltip();
    move({100, 100});
    // Showing again must call off the fade just begun, or the panel would be gone after the half
    // second.
    tooltip.show_tooltip("E qui");
    pass(0.5);
    EXPECT_TRUE(shown());
    tooltip.hide_tooltip();
    frame(0.05);
    EXPECT_LT(panel->tint->a, 1);
    EXPECT_TRUE(shown());
    frame();
    EXPECT_FALSE(shown());
}

TEST_F(TooltipTest, ATappedItemIsShownForAMomentWhereItWasTapped) {
    move({100, 100});
    tooltip.show_tapped_item({.vnum = 19});
    // The pointer leaves at once, yet the panel must stay by the place of the tap until its time
    // is over.
    move({600, 500});
    pass(1);
    EXPECT_TRUE(shown());
    EXPECT_EQ(panel->position(), Vec2(114, 114));
    pass(3);
    EXPECT_FALSE(shown());

    tooltip.show_tapped_item({.vnum = 19});
    // A usual tooltip takes over from the tapped one and must end both its time limit and its
    // fixed place.
    tooltip.show_tooltip("Qui");
    move({100, 100});
    pass(4);
    EXPECT_TRUE(shown());
    EXPECT_EQ(panel->position(), Vec2(114, 114)) << "it follows the pointer again";
}

}  // namespace
