// The storage, as the server opens, fills and closes it.
#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Packets/packet_handler.h"
#include "src/Services/asset_registry.h"
#include "src/Services/locale.h"
#include "src/UI/Trade/safebox_ui.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/practice_content.h"

namespace {

class SafeboxTest : public PictureTest {
    PracticeContent _content;

protected:
    SafeboxTest() {
        the_tree.add_services<Locale, AssetRegistry>();
        screen.size = {300, 520};
        gc.safebox_ui = window;
        window.wire(gc);
    }
    template <class... Values> void tell(u8 opcode, Values... values) {
        const Bytes packet = packet_of(opcode, values...);
        handler._handle_game_packet(opcode, packet);
        frame();
    }
    void open(u8 rows) { tell(88, rows); }
    void keep(u16 cell, u32 vnum, u32 count = 1) { tell(85, u8(0), cell, vnum, count, zeros<158>); }
    void press(const std::string& caption) {
        for (Button* button : window.descendants<Button>())
            if (button->text == caption && !button->disabled) button->press();
    }
    int vnum_at(int cell) const { return cells.at(cell) ? cells.at(cell)->vnum : 0; }

    GameClient gc;
    PacketHandler handler{gc};
    SafeboxUI& window = layer.add<SafeboxUI>();
    const ItemGrid& cells = *window.descendant<ItemGrid>();
};

TEST_F(SafeboxTest, TurnsWholePagesOnly) {
    constexpr int PAGE = 45;
    const struct {
        u8 rows;
        int last_page;
    } cases[] = {{0, 0}, {9, 0}, {20, 1}, {36, 3}, {255, 3}};
    for (const auto& [rows, last_page] : cases) {
        open(rows);
        EXPECT_EQ(cells.first, 0);
        for (int i = 0; i < 5; ++i) press(">");
        EXPECT_EQ(cells.first, last_page * PAGE) << int(rows) << " rows";
    }
}

TEST_F(SafeboxTest, ShowsWhatTheServerTells) {
    keep(3, 10);
    EXPECT_FALSE(window.visible_in_tree());
    open(36);
    EXPECT_TRUE(window.visible_in_tree());
    EXPECT_EQ(vnum_at(3), 0) << "an opening empties it";

    keep(45, 10);
    keep(46, 401, 8);
    keep(52, 402, 3);
    keep(88, 200);
    keep(60, 401);
    tell(86, u8(60));
    EXPECT_EQ(vnum_at(60), 0);
    press(">");
    tell(87);
    draw();
    wait_for_pictures();
    keep_picture("storage", draw(1.5f));

    window.esc_premuto();
    EXPECT_FALSE(window.visible_in_tree());
    EXPECT_TRUE(logged("/safebox_close"));

    open(36);
    log.clear();
    tell(4, u16(21), u8(5), u32(0), u8(0), fixed_text<12>("CloseSafebox"));
    EXPECT_FALSE(window.visible_in_tree());
    EXPECT_FALSE(logged("/safebox_close"));
}

}  // namespace
