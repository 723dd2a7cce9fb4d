// What the player's items are and where they lie.
#include "src/Services/items.h"

#include "src/Services/item_cell.h"
#include "src/Services/item_room.h"
#include "tests/kit/content_test.h"

namespace {

TEST(ItemCells, AreNumberedAsTheServerDoes) {
    struct Known {
        ItemCell cell;
        int window, number;
    };
    // Each pair is checked in both directions. Worn cells share window 1 with the bag and follow
    // its last cell, 359, so worn 4 is 360 + 4 = 364.
    for (const auto& [cell, window, number] : std::initializer_list<Known>{
             {{ItemPlace::bag, 359}, 1, 359},
             {{ItemPlace::worn, 4}, 1, 364},
             {{ItemPlace::storage, 50}, 4, 50},
             {{ItemPlace::materials, 0}, 6, 0},
             {{ItemPlace::stones, 3}, 8, 3},
             {{ItemPlace::costumes, 3}, 10, 3},
             {{ItemPlace::companion, 2}, 13, 2},
         }) {
        EXPECT_EQ(cell_at(window, number), cell);
        const WirePlace told = wire_place(cell);
        EXPECT_EQ(std::pair(told.window, told.cell), std::pair(window, number));
    }
    // Belt and companion share window 13, and number 2 there reads back as the companion's, so the
    // belt can't stand in the table above.
    EXPECT_EQ(wire_place({ItemPlace::belt, 2}).window, 13);
    EXPECT_EQ(cell_at(3, 0), std::nullopt);
}

TEST(ItemRooms, AreFilledRowByRow) {
    // Six columns and four rows, numbered along the rows: the cell below 0 is 6. An item takes its
    // height in cells downwards, so a height of 5 never fits.
    ItemRoom room(6, 4);
    EXPECT_EQ(room.place_for(3), 0);
    EXPECT_EQ(room.place_for(5), std::nullopt);
    room.put(0, 1);
    EXPECT_EQ(room.place_for(3), 1);
    // Columns 1 to 5 are now taken in rows 0 and 1, column 0 only in row 0. Three free cells in a
    // column are left only at 6, 12 and 18.
    for (int cell = 1; cell < 6; ++cell) room.put(cell, 2);
    EXPECT_EQ(room.place_for(3), 6) << "below the low one";
    room.put(6, 1);
    EXPECT_EQ(room.place_for(3), std::nullopt);
    EXPECT_EQ(room.place_for(2), 12);
    // Cell 23 is the last one, so two of the three cells lie outside the room; this must do no
    // harm to the others.
    room.put(23, 3);  // sticks out
    EXPECT_EQ(room.place_for(1), 12);

    // One column of six rows in pages of three. Cells 2 and 3 are both free but lie on different
    // pages, so the item goes to 3.
    ItemRoom pages(1, 6, 3);
    pages.put(0, 2);
    EXPECT_EQ(pages.place_for(2), 3) << "not from one page to the next";
}

class ItemsTest : public ContentTest {};

TEST_F(ItemsTest, AreKnownByTheirNumber) {
    put("Assets/Locale/it/item_names.txt", "19\tSpada+9\n");
    put("Assets/Data/item_proto.json", R"({"19": {"type": "ITEM_WEAPON", "size": 2}})");
    put("Assets/Data/item_commercio.json",
        R"({"19": [3, 0, 0, 0, 0, ""], "20": [3, 1, 0, 1, 7, "ITEM_DS"], "21": [2]})");
    EXPECT_EQ(item_name(ItemRecord{.vnum = 19, .name = "Lama"}), "Spada+9");
    EXPECT_EQ(item_name(ItemRecord{.vnum = 20, .name = "Lama"}), "Lama");

    // Without the AssetRegistry the height comes from the first number of the trade list; once the
    // service is there, item_proto.json goes first. Number 20 is missing from it and keeps its 3,
    // and the list of 21 is too short to count, which leaves 1.
    EXPECT_EQ(item_height(19), 3) << "merchants know it too";
    the_tree.add_services<AssetRegistry>();
    EXPECT_EQ(item_height(19), 2);
    EXPECT_EQ(item_height(20), 3);
    EXPECT_EQ(item_height(21), 1);
    EXPECT_EQ(item_kind(20).type, "");
    EXPECT_TRUE(item_trade(20).not_sellable && item_trade(20).count_per_gold && !item_trade(20).not_storable);
    EXPECT_EQ(item_trade(20).price, 7);
}

TEST_F(ItemsTest, GradesShareAPictureAndSomeAreGivenAnother) {
    const std::string icons = "Assets/Textures/UI/icon/item/";
    put("Assets/Data/icone_item.json", R"({"31": "Assets/own.png", "19": "Assets/missing.png"})");
    for (const std::string file : {"Assets/own.png", "10.png", "200.png"})
        put(file.starts_with("Assets") ? file : icons + file, "picture");
    EXPECT_EQ(item_icon(31), Picture("Assets/own.png"));
    // The picture named for 19 doesn't exist, so the grade falls back to that of its ten, 10.png.
    // For 219 there is no 210.png either, and the search ends at 200.png.
    EXPECT_EQ(item_icon(19), Picture(icons + "10.png"));
    EXPECT_EQ(item_icon(219), Picture(icons + "200.png"));
    EXPECT_FALSE(item_icon(5000));
    EXPECT_FALSE(item_icon(0));
}

}  // namespace
