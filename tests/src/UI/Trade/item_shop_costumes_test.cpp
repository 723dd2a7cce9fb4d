/*
 * Writes a small costume table and checks which vnums are variants of one another and which races
 * may wear them.
 */
#include "src/UI/Trade/item_shop_costumes.h"

#include "tests/kit/content_test.h"

namespace {

class ItemShopCostumesTest : public ContentTest {};

TEST_F(ItemShopCostumesTest, SuitSomeRaces) {
    // The last column is a mask of races: 17 has bits 0 and 4, so race 4 fits and race 1 doesn't,
    // and 0 suits everybody. The short row of 44 is dropped, or 43 would be its variant.
    put("Assets/Data/itemshop_costumi.txt",
        "# vnum\tgroup\n41\t7\t17\t0\n42\t7\t34\t0\n43\t8\t0\t0\nx\t1\t1\t1\n44\t8\n");
    EXPECT_EQ(ItemShopCostumes::varianti(42), std::vector({41, 42}));
    EXPECT_EQ(ItemShopCostumes::varianti(44), std::vector({44}));
    for (const auto& [vnum, race, fits] :
         {std::tuple{41, 4, true}, {41, 1, false}, {42, 1, true}, {43, 1, true}, {44, 6, true}})
        EXPECT_EQ(ItemShopCostumes::fits(vnum, race), fits) << vnum;
}

}  // namespace
