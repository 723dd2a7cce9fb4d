// The special storages, as the server fills them.
#include "src/UI/Storage/inventario_speciale_ui.h"
#include "tests/kit/told_client_test.h"

namespace {

// Packets fill the storages, and the grid is read as the player sees it: a cell shows what lies in
// the chosen category.
class SpecialStorageTest : public ToldClientTest {
protected:
    SpecialStorageTest() {
        screen.size = {240, 500};
        window.mall_left.connect(&window, [this] { ++left; });
    }
    // An empty cell counts as 0, which stands for no thing here.
    int vnum_at(int cell) const { return cells.at(cell) ? cells.at(cell)->vnum : 0; }
    size_t pages() const { return window.descendant<Tabs>()->titles->size(); }

    InventarioSpecialeUI& window = ::window(gc, gc.special_inventory_ui);
    const ItemGrid& cells = *window.descendant<ItemGrid>();
    int left = 0;
};

TEST_F(SpecialStorageTest, EachKindOfThingHasItsOwn) {
    // 512 and 501 both lie in cell 1, but of different places, so neither may cover the other. 513
    // goes to cell 46, on the second page.
    for (const auto& [place, vnum] : {std::pair{8, 512}, {8, 513}, {6, 501}})
        tell(GC_ITEM_SET, u8(place), u16(vnum == 513 ? 46 : 1), u32(vnum), u32(4), zeros<158>);
    window.show_window();
    EXPECT_EQ(vnum_at(1), 501);
    window.imposta_categoria(ItemPlace::stones);
    EXPECT_EQ(vnum_at(1), 512);
    // There is no such page, so the last one is taken: three pages of 45 cells lie before it.
    window.imposta_pagina(9);
    EXPECT_EQ(cells.first, 3 * 45);
    tell(GC_ITEM_DEL, u8(8), u16(1), zeros<157>);
    EXPECT_EQ(vnum_at(1), 0);

    window.imposta_pagina(1);
    look("special_storage", 1.5f);
}

TEST_F(SpecialStorageTest, TheMallOpensAndClosesByTheServer) {
    // A page has nine rows, so 18 make two. 45 would make five, but there are no more than four.
    const struct {
        u8 rows;
        size_t pages;
    } cases[] = {{3, 1}, {18, 2}, {45, 4}};
    for (const auto& [rows, expected] : cases) {
        tell(GC_MALL_OPEN, rows);
        EXPECT_EQ(pages(), expected);
    }
    tell(GC_MALL_SET, u8(0), u16(2), u32(403), u32(1), zeros<158>);
    EXPECT_EQ(vnum_at(2), 403);
    tell(GC_MALL_DEL, u8(2));
    EXPECT_EQ(vnum_at(2), 0);
    window.esc_premuto();
    EXPECT_FALSE(window.visible);
    EXPECT_EQ(left, 1);
    // The mall is over once it has been left: the window opens with the materials again.
    window.show_window();
    EXPECT_EQ(window.categoria(), ItemPlace::materials);
}

}  // namespace
