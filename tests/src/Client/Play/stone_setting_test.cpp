// Which stone goes into which item.
#include "src/Client/Play/stone_setting.h"

#include "src/Chat/testi_gioco.h"
#include "src/Client/chat_manager.h"
#include "src/Client/game_client.h"
#include "src/Services/asset_registry.h"
#include "src/Services/items.h"
#include "src/UI/Kit/questions.h"
#include "tests/kit/content_test.h"

namespace {

constexpr int RUBY = 1, GOLDEN = 2, GRAVEL = 3, SWORD = 10, HAT = 11, ROD = 12, POTION = 13;
// The tests take the stone from its own window and set it into whatever lies in cell 5 of the bag.
constexpr ItemCell STONE = {ItemPlace::stones, 0}, ITEM = {ItemPlace::bag, 5};

class StoneSettingTest : public ContentTest {
protected:
    StoneSettingTest() {
        // Three kinds of stones, and things that differ in one respect: the hat is worn elsewhere,
        // the rod goes where a sword does but has another type, and the potion isn't worn.
        put("Assets/Data/item_proto.json", R"({
            "1": {"type": "ITEM_KALVO", "subtype": "KALVO_NORMAL", "wear": "WEAR_WEAPON|WEAR_BODY"},
            "2": {"type": "ITEM_KALVO", "subtype": "KALVO_GOLD", "wear": "WEAR_WEAPON"},
            "3": {"type": "ITEM_KALVO", "subtype": "", "wear": "WEAR_WEAPON"},
            "10": {"type": "ITEM_WEAPON", "wear": "WEAR_WEAPON"},
            "11": {"type": "ITEM_ARMOR", "wear": "WEAR_HEAD"},
            "12": {"type": "ITEM_ROD", "wear": "WEAR_WEAPON"},
            "13": {"type": "ITEM_USE"}
        })");
        the_tree.add_services<AssetRegistry>();
    }
    GameClient gc;
};

TEST_F(StoneSettingTest, NeedsAFreeSocketOfItsKind) {
    // In the sockets 0 means none, 1 a free common one, 2 a free golden one, and other numbers
    // such as 7 are taken. A common stone also fits a golden socket, but a golden stone needs a 2.
    // Gravel has no subtype and fits neither. Item 99 isn't in the table at all.
    const struct {
        int stone, item;
        std::vector<u32> sockets;
        std::string answer;
    } cases[] = {
        {RUBY, SWORD, {1, 0, 0}, "OK"},
        {RUBY, SWORD, {7, 2, 0}, "OK"},
        {RUBY, SWORD, {7, 0, 8}, "NO_MATCHABLE_SOCKET"},
        {RUBY, SWORD, {7, 0, 0, 1}, "NO_MATCHABLE_SOCKET"},  // the fourth takes no stones
        {GOLDEN, SWORD, {1, 1, 0}, "NOT_EXIST_GOLD_SOCKET"},
        {GOLDEN, SWORD, {1, 2, 0}, "OK"},
        {GRAVEL, SWORD, {1, 2, 0}, "NO_MATCHABLE_SOCKET"},
        {RUBY, HAT, {1}, "NOT_MATCHABLE_ITEM"},
        {RUBY, ROD, {1}, "CANT"},
        {RUBY, 99, {1}, "CANT"},
    };
    for (const auto& [stone, item, sockets, answer] : cases) {
        gc.items.put(ITEM, {.vnum = item, .sockets = sockets});
        EXPECT_EQ(puo_incastonare(gc.items, stone, ITEM), answer) << stone << " into " << item;
    }
    // The same sword with a free socket is refused as soon as it is worn.
    gc.items.put({ItemPlace::worn, 4}, {.vnum = SWORD, .sockets = {1}});
    EXPECT_EQ(puo_incastonare(gc.items, RUBY, {ItemPlace::worn, 4}), "CANT_ATTACH_TO_EQUIPMENT");
}

TEST_F(StoneSettingTest, AsksFirstAndOnlyForWhatStillLiesThere) {
    gc.items.put(STONE, {.vnum = GOLDEN});
    gc.items.put(ITEM, {.vnum = SWORD, .sockets = {1, 2, 0}});
    // Drags the stone onto the item, lets something happen while the question is open, and then
    // gives the first answer. The result tells whether the packet went out; the log is emptied
    // first, so an earlier one can't count.
    const auto asked = [&](auto meanwhile) {
        log.clear();
        gc.items.move_wanted.emit({STONE}, ITEM);
        meanwhile();
        gc.child<Question>()->answer(0);
        return logged("scarto header 60");
    };
    EXPECT_TRUE(asked([] {}));
    // The sword has become a hat while he was thinking, so his yes must come to nothing.
    EXPECT_FALSE(asked([&] { gc.items.put(ITEM, {.vnum = HAT}); }));
}

TEST_F(StoneSettingTest, WhatTakesNoneSaysSo) {
    std::string said;
    gc.chat.system_message.connect(&gc, [&](const std::string& message) { said = message; });
    gc.items.put(STONE, {.vnum = RUBY});
    gc.items.put({ItemPlace::worn, 4}, {.vnum = SWORD, .sockets = {1}});
    gc.items.move_wanted.emit({STONE}, {ItemPlace::worn, 4});
    EXPECT_EQ(said, testo("REFINE_FAILURE_EQUIP_ITEM"));

    // True means that no packet was sent. Message and log are emptied first, since both are looked
    // at after each call.
    const auto put_onto = [&](int vnum, ItemCell stone) {
        said.clear(), log.clear();
        gc.items.put(stone, {.vnum = RUBY});
        gc.items.put(ITEM, {.vnum = vnum});
        gc.items.move_wanted.emit({stone}, ITEM);
        return !logged("scarto header");  // nothing was asked of the server
    };
    EXPECT_TRUE(put_onto(POTION, STONE));
    // The message names the stone, not the thing that refused it.
    EXPECT_EQ(said, formatta("REFINE_FAILURE_CAN_NOT_ATTACH0", item_name(RUBY)));
    // Here the stone is simply moved, without a word: onto its own kind, into an empty cell, or
    // out of the bag onto a potion. With the potion it depends on where the stone comes from: from
    // the stones' window it was refused above, from the bag they change places.
    for (const auto& [there, stone] : {std::pair(RUBY, STONE), {0, STONE}, {POTION, ItemCell{ItemPlace::bag, 1}}}) {
        EXPECT_FALSE(put_onto(there, stone)) << "it moves there, joins the others, or changes places";
        EXPECT_EQ(said, "");
    }
}

}  // namespace
