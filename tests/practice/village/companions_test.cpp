// Shamans who go along with players, and the bonuses of their things: what the service allows, and what it refuses.
#include "engine/net/packet_writer.h"
#include "practice/service/carrying.h"
#include "practice/service/village/companion.h"
#include "practice/service/village/drawing.h"
#include "practice/service/village/workbench.h"
#include "tests/kit/empty_bag_test.h"

using namespace practice;

namespace {

class CompanionsTest : public EmptyBagTest {
protected:
    bool was_told(std::string_view command) const { return arvid.ever_heard(GC_CHAT, command); }
};

TEST_F(CompanionsTest, ShamanComesAndBlesses) {
    Companion& his = player.character.companion;
    arvid.send_chat("/companion");
    until([&] { return !arvid.last(GC_BUFF_NPC_ACTION).empty(); });
    arvid.send_buff_npc_create(1, "Sella", 1);
    until([&] { return was_told("BuffNPCBasicInfo Sella 1"); });
    arvid.send_buff_npc_action(2, 3);
    // The same action calls her and sends her away again, as its second use below shows.
    arvid.send_buff_npc_action(1);
    until([&] { return !arvid.last(GC_BUFF_NPC_USE_SKILL).empty(); });
    const Bytes appeared = arvid.last(GC_CHARACTER_ADD);
    EXPECT_TRUE(appeared.at(21) == 1 && appeared.at(22) == 11) << "clients would take her for a player";
    constexpr int COAT = 200, COMPANION = 13, BODY_CELL = 2;
    // Reads what she wears from the last packet about looks: the coat's number, or 0 without one.
    const auto worn = [&] { return u32(PacketField{arvid.last(GC_CHAR_ADDITIONAL_INFO), 30}); };
    give(0, COAT);
    arvid.send_item_move(0, BODY_CELL, 1, 1, COMPANION);
    until([&] { return worn() == COAT; });
    // Using a thing in her window takes it off.
    arvid.send_item_use(BODY_CELL, COMPANION);
    until([&] { return worn() == 0; });
    EXPECT_EQ(arvid.last(GC_CHAR_ADDITIONAL_INFO)[54], 0) << "strangers would see her kingdom, but not her owner's";
    EXPECT_TRUE(was_told("BuffNPCSkillCooltime 3 "));
    EXPECT_TRUE(player.is_strengthened(109));
    // She comes along to the new place, or the next action would call her instead of sending her
    // away.
    player.warp("map_a2", player.at + Vec2(3000, 0));
    ASSERT_TRUE(walking_companion(player));
    arvid.send_buff_npc_action(1);
    settle();
    EXPECT_FALSE(walking_companion(player));
    EXPECT_EQ(mistakes(), std::vector<std::string>());

    arvid.send_buff_npc_create(2, "Ida", 0);
    // No message is awaited for a refusal, so the service is given time to handle the order before
    // the name is checked.
    settle();
    EXPECT_EQ(his.name, "Sella") << "a new name takes a scroll";
    give(0, 602, 2);
    // Scrolls are taken from her window, not from the bag. Of the two, one goes for the new name
    // and one stays.
    arvid.send_item_move(0, 7, 2, 1, 13);
    arvid.send_buff_npc_create(2, "Ida", 0);
    settle();
    EXPECT_EQ(his.name, "Ida");
    EXPECT_EQ(player.bag(Window::companion)->at(7)->count, 1u);
    arvid.send_item_use(7, 13);
    settle();
    EXPECT_TRUE(player.character.bag.at(0));
}

TEST_F(CompanionsTest, BonusesAreDrawnUntilTheyAreAsWanted) {
    constexpr int STRENGTH = 5;
    constexpr u32 SWORD = 40;
    give(0, SWORD);
    arvid.send_item_move(0, 2, 1, 1, 11);
    settle();
    ASSERT_TRUE(player.bag(Window::switchbot)->at(2));
    const auto start = [&](int type, int value) {
        // A wish takes three bytes, type and value. The list has a fixed length of 30, and what
        // isn't used stays zero.
        Bytes wanted = packet_of(u8(type), i16(value));
        wanted.resize(30);
        arvid.send_switchbot(0, 2, wanted);
        settle();
    };
    // Using the thing in that window asks for it back into the bag. The result is empty if the
    // service has refused.
    const auto take_back = [&] {
        arvid.send_item_use(2, 11);
        settle();
        return player.character.bag.at(0);
    };
    platform.random = [] { return 0.0; };  // always the first bonuses, as low as they can be
    BonusDrawing& drawing = drawing_of(player);
    // With chance fixed at its lowest, strength comes out as 1, so 13 is never reached and the
    // drawing goes on.
    start(STRENGTH, 13);  // more than there is
    // Calls a single draw directly instead of waiting for the service to make it.
    drawing.draw(2);
    EXPECT_TRUE(drawing.cells[2].runs);
    EXPECT_FALSE(take_back()) << "it is being worked on";
    player.put_item(0, {&kind(SWORD)}, Window::switchbot);
    EXPECT_FALSE(carry(player, {Window::switchbot, 0}, {Window::switchbot, 2}, 1)) << "nor does another take its place";
    // A new order replaces the wish while the drawing runs. Now 1 is enough, and the next draw
    // ends it.
    start(STRENGTH, 1);
    drawing.draw(2);
    EXPECT_TRUE(drawing.cells[2].done);
    EXPECT_FALSE(drawing.cells[2].runs);
    ASSERT_TRUE(take_back());
    EXPECT_EQ(player.character.bag.at(0)->bonuses[2], (ItemBonus{STRENGTH, 1}));

    arvid.send_item_move(0, 2, 1, 1, 11);
    start(STRENGTH, 13);
    // The wish can't be met, so the scrolls run out within these draws. That stops the drawing
    // without marking it as done, which tells it from a success.
    for (int scrolls = 0; scrolls < 11; ++scrolls) drawing.draw(2);
    EXPECT_FALSE(drawing.cells[2].runs) << "the scrolls are used up";
    EXPECT_FALSE(drawing.cells[2].done);
}

TEST_F(CompanionsTest, WoodcutterAddsASixthBonus) {
    give(0, 40);
    give(5, 39073, 3);
    give(6, 72068, 1);
    // Counts the places that hold a bonus. Those with type 0 are empty.
    const auto bonuses = [&] {
        return std::ranges::count_if(player.character.bag.at(0)->bonuses, [](const auto& one) {
            return one.type != 0;
        });
    };
    // The order is complete, with enough material in the bag, so being away from the workshop is
    // all that stands against it.
    arvid.send_67_attr(2, 1, 6, 0);
    settle();
    EXPECT_EQ(bonuses(), 5) << "he isn't there";
    // Goes to the merchant with the rune workshop and hands him the sword from cell 0. That opens
    // the page on which the order is accepted.
    for (const auto& [vid, merchant] : player.map.merchants())
        if (merchant.type->workshop == "runes") {
            player.at = merchant.at;
            arvid.send_item_give(vid, 0, 1);
        }
    until([&] { return !arvid.last(GC_OPEN_67_ATTR).empty(); });
    arvid.send_67_attr(2, 1, 6, 0);
    settle();
    EXPECT_EQ(bonuses(), 6);
    // The order took two of the three pieces and the one in cell 6. One piece is left, too few for
    // the same order again.
    EXPECT_EQ(player.character.bag.at(5)->count, 1u);
    EXPECT_FALSE(player.character.bag.at(6));
    arvid.send_67_attr(2, 0, -1, 0);
    settle();
    EXPECT_EQ(bonuses(), 6) << "there is too little material";
}

}  // namespace
