// Smith, herbalist and weaver: what they make of a player's things, and that nothing is lost or doubled when they
// don't.
#include "practice/service/village/workbench.h"
#include "tests/kit/empty_bag_test.h"

using namespace practice;

namespace {

class WorkshopsTest : public EmptyBagTest {
protected:
    WorkshopsTest() {
        // A chance of 0 counts as good luck and 0.999 as bad. The lambda reads lucky at each call,
        // so a test can turn its luck midway.
        platform.random = [this] { return lucky ? 0 : 0.999; };
        player.character.gold = 100'000;
    }

    // An empty cell gives 0, so a test that expects 0 says that nothing lies there.
    u32 vnum_at(int cell) const {
        const Item* item = player.character.bag.at(cell);
        return item ? item->kind->vnum : 0;
    }
    // To whoever works there; the player stands before him.
    void hand_to(const std::string& workshop, int cell) {
        for (const auto& [vid, merchant] : player.map.merchants())
            if (merchant.type->workshop == workshop) {
                player.at = merchant.at;
                arvid.send_item_give(vid, cell, 1);
            }
        settle();
    }
    bool was_told(std::string_view text) {  // since it was last asked
        const bool told = arvid.ever_heard(GC_CHAT, text);
        // Throws away all that was heard, not just the chat. Packets have to be looked at before
        // this is called, and one message can't answer for two steps.
        arvid.heard.clear();
        return told;
    }

    bool lucky = true;
};

TEST_F(WorkshopsTest, SmithRefinesForMaterialsAndMoney) {
    give(0, 16);
    hand_to("refine", 0);
    // Has to come before the first was_told, which would clear these packets. The projection takes
    // the first byte of a packet, its kind.
    EXPECT_EQ(
        std::ranges::count(arvid.heard, GC_REFINE_INFORMATION_NEW, [](const Bytes& packet) { return packet[0]; }),
        4
    );
    arvid.send_refine(0, 0, 1, 0);
    settle();
    EXPECT_TRUE(was_told("MISSING_ITEM I503"));
    EXPECT_EQ(vnum_at(0), 16u);

    // Three of 510 and one of 503 leave two and none, so this grade takes one of each. The gold
    // below is reckoned from the full 100,000, which shows that the refused attempt above cost
    // nothing.
    give(5, 510, 3);
    give(6, 503, 1);
    arvid.send_refine(0, 0, 1, 0);
    settle();
    EXPECT_TRUE(was_told("RefineSuceeded"));
    EXPECT_EQ(vnum_at(0), 17u);
    EXPECT_EQ(owned(player, 510), 2u);
    EXPECT_EQ(owned(player, 503), 0u);
    EXPECT_EQ(player.character.gold, 100'000 - service->world.grades[6].cost);

    arvid.send_refine(0, 0, 1, 0);  // a double click
    settle();
    EXPECT_FALSE(was_told("NO_LONGER_THERE"));
    EXPECT_EQ(vnum_at(0), 17u);
}

TEST_F(WorkshopsTest, FailuresCostAGradeOrTheThingUnlessOneIsCareful) {
    lucky = false;
    // With offer 0 a failure turns 14 into 13 and destroys 17, for which 0 stands. With offer 1
    // both stay as they were.
    const struct {
        u32 before;
        int offer;
        u32 after;
    } cases[] = {{14, 0, 13}, {14, 1, 14}, {17, 0, 0}, {17, 1, 17}};
    for (const auto& [before, offer, after] : cases) {
        give(0, before);
        // More than enough of both materials in each round, so that a refusal for want of them
        // can't pass for bad luck.
        give(5, 510, 5);
        give(6, 511, 5);
        hand_to("refine", 0);
        arvid.send_refine(0, 0, 1, offer);
        settle();
        EXPECT_EQ(vnum_at(0), after) << before << ", offer " << offer;
        EXPECT_TRUE(was_told("RefineFailed"));
    }
}

TEST_F(WorkshopsTest, WhatHasBeenCarriedAwayStaysAsItIs) {
    give(0, 10);
    give(3, 501, 5);
    hand_to("refine", 0);
    arvid.send_item_move(0, 20);
    settle();
    // Another thing now lies in the cell that the smith was shown. He has to notice the exchange,
    // or 100 would be refined in place of 10.
    give(0, 100);
    arvid.send_refine(0, 0, 1, 0);
    settle();
    EXPECT_TRUE(was_told("NO_LONGER_THERE"));
    EXPECT_EQ(vnum_at(0), 100u);
    EXPECT_EQ(vnum_at(20), 10u);
    EXPECT_EQ(owned(player, 501), 5u);

    hand_to("refine", 3);
    EXPECT_TRUE(was_told("NO_BETTER"));
}

TEST_F(WorkshopsTest, CauldronNeedsRoomAndTakesWhatItSpoils) {
    constexpr int CRAFT = 3, DRAUGHT = 1;
    // Enough for exactly two brews: the one that succeeds and the one that spoils leave nothing,
    // so the third is refused.
    give(0, 505, 4);
    give(1, 401, 2);
    hand_to("brew", 0);
    EXPECT_EQ(arvid.last(GC_CUBE_RENEWAL).size(), 183u);
    arvid.send_cube(CRAFT, DRAUGHT, 1);
    settle();
    EXPECT_TRUE(was_told("BREW_DONE I405"));
    EXPECT_EQ(owned(player, 405), 1u);

    lucky = false;
    arvid.send_cube(CRAFT, DRAUGHT, 1);
    settle();
    EXPECT_TRUE(was_told("BREW_SPOILT"));
    EXPECT_EQ(owned(player, 405), 1u);
    EXPECT_EQ(owned(player, 505) + owned(player, 401), 0u);
    arvid.send_cube(CRAFT, DRAUGHT, 1);
    settle();
    EXPECT_TRUE(was_told("MISSING_ITEM"));
}

TEST_F(WorkshopsTest, WeaverJoinsTwoThings) {
    constexpr int ADD = 2, JOIN = 4, COMBINE = 0, ABSORB = 1;
    give(0, 85001);
    give(1, 85002);
    hand_to("sashes", 0);
    arvid.send_sash(ADD, 1, 1, 0);  // the same once more
    settle();
    EXPECT_TRUE(was_told("NOT_FOR_ME"));
    // Only one thing was accepted, so there is nothing to join it with, and 85001 stays in its
    // cell.
    arvid.send_sash(JOIN, COMBINE);
    settle();
    EXPECT_TRUE(was_told("NO_LONGER_THERE"));
    EXPECT_EQ(vnum_at(0), 85001u);

    // Both things are laid down anew after the failed join. The refused ABSORB leaves them there,
    // since COMBINE then succeeds without another ADD; its result takes cell 0 and the second
    // thing is used up.
    arvid.send_sash(ADD, 0, 1, 0);
    arvid.send_sash(ADD, 1, 1, 1);
    arvid.send_sash(JOIN, ABSORB);
    settle();
    EXPECT_TRUE(was_told("NOT_FOR_ME"));
    arvid.send_sash(JOIN, COMBINE);
    settle();
    EXPECT_TRUE(was_told("RefineSuceeded"));
    EXPECT_EQ(vnum_at(0), 85011u);
    EXPECT_EQ(vnum_at(1), 0u);
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(WorkshopsTest, DragonSoulsLieByTheirGradeAndLendTheirStrength) {
    constexpr int WAKE = 0, CALL = 1, SOULS = int(Window::dragon_souls);
    const auto soul_at = [&](int cell) { return player.bag(Window::dragon_souls)->at(cell); };
    player.take({&kind(520)});
    arvid.send_dragon_soul_refine(WAKE, {{SOULS, 5}});
    settle();
    EXPECT_TRUE(was_told("SOUL_FIRST")) << "none is there";
    arvid.send_dragon_soul_refine(WAKE, {{SOULS, 0}});
    settle();
    EXPECT_TRUE(was_told("RefineSuceeded"));
    EXPECT_FALSE(soul_at(0));
    // The grade decides the cell: 520 in cell 0 becomes 521 in cell 36, and the failure at the end
    // brings a soul back to cell 0.
    ASSERT_TRUE(soul_at(36));
    EXPECT_EQ(soul_at(36)->kind->vnum, 521u);
    arvid.send_dragon_soul_refine(CALL, {{SOULS, 36}, {SOULS, 36}});
    settle();
    EXPECT_FALSE(arvid.last(GC_AFFECT_ADD).empty());
    EXPECT_EQ(player.strength(), 2 * 2) << "one soul counts once";
    lucky = false;
    arvid.send_dragon_soul_refine(WAKE, {{SOULS, 36}});
    settle();
    EXPECT_TRUE(soul_at(0));
    EXPECT_FALSE(soul_at(36));
}

TEST_F(WorkshopsTest, ChestsGiveOneThingEachAsLongAsThereIsRoom) {
    give(0, 630, 5);
    arvid.send_chat("/chest_drop 1 0 3");
    arvid.send_item_use(0);
    settle();
    // Three are opened by the command and one by use, which leaves 5 - 4 = 1.
    EXPECT_EQ(owned(player, 630), 1u);
    u32 prizes = 0;
    for (const auto& [cell, item] : player.character.bag.items()) prizes += item.kind->vnum != 630;
    EXPECT_GT(prizes, 0u);

    // Fills what room is left, so that a prize has nowhere to go. The chest must then stay closed:
    // its count is still 1 after the refusal.
    for (int cell = 0; cell < Bag::CELLS; ++cell)
        if (!player.character.bag.at(cell) && player.character.bag.fits(kind(304), cell)) give(cell, 304);
    arvid.send_chat("/chest_drop 1 0 1");
    settle();
    EXPECT_TRUE(was_told("BAG_FULL"));
    EXPECT_EQ(owned(player, 630), 1u);
}

}  // namespace
