// The storage, as the server opens, fills and closes it.
#include "src/Chat/testi_gioco.h"
#include "src/Network/network_manager.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Storage/safebox_ui.h"
#include "src/UI/Storage/storage_passwords.h"
#include "tests/kit/client_test.h"
#include "tests/kit/told_client_test.h"

namespace {

// The server's packets are told directly here, so the window can be checked without a service that
// keeps the things.
class SafeboxTest : public ToldClientTest {
protected:
    SafeboxTest() { screen.size = {300, 520}; }
    void open(u8 rows) { tell(GC_SAFEBOX_SIZE, rows); }
    void keep(u16 cell, u32 vnum, u32 count = 1) { tell(GC_SAFEBOX_SET, u8(0), cell, vnum, count, zeros<158>); }
    void turn_page() { find_button(window, ">")->press(); }
    int vnum_at(int cell) const { return cells.at(cell) ? cells.at(cell)->vnum : 0; }

    SafeboxUI& window = ::window(gc, gc.safebox_ui);
    const ItemGrid& cells = *window.descendant<ItemGrid>();
};

TEST_F(SafeboxTest, TurnsWholePagesOnly) {
    // Nine rows of five cells.
    constexpr int PAGE = 45;
    // Twenty rows make two whole pages, and the two rows beyond them can't be reached. No rows
    // still leave the first page, and 255 end at the fourth.
    const struct {
        u8 rows;
        int last_page;
    } cases[] = {{0, 0}, {9, 0}, {20, 1}, {36, 3}, {255, 3}};
    for (const auto& [rows, last_page] : cases) {
        open(rows);
        EXPECT_EQ(cells.first, 0);
        // Five turns are more than there are pages, so the grid must stop at the last one. An
        // opening goes back to the first, which the check before the loop relies on.
        for (int i = 0; i < 5; ++i) turn_page();
        EXPECT_EQ(cells.first, last_page * PAGE) << int(rows) << " rows";
    }
}

TEST_F(SafeboxTest, ShowsWhatTheServerTells) {
    // Things may be told before the storage is open. They don't make it visible.
    keep(3, 10);
    EXPECT_FALSE(window.visible_in_tree());
    open(36);
    EXPECT_TRUE(window.visible_in_tree());
    EXPECT_EQ(vnum_at(3), 0) << "an opening empties it";

    // These cells lie on the second page, which goes from 45 to 89, hence the turn before the
    // picture.
    keep(45, 10);
    keep(46, 401, 8);
    keep(52, 402, 3);
    keep(88, 200);
    keep(60, 401);
    tell(GC_SAFEBOX_DEL, u8(60));
    EXPECT_EQ(vnum_at(60), 0);
    turn_page();
    tell(GC_SAFEBOX_WRONG_PASSWORD);
    look("storage", 1.5f);

    // A thing from the storage is still in his hand when it closes. The next frame takes it away.
    gc.items.in_hand = CarriedItem{{ItemPlace::storage, 45}};
    window.esc_premuto();
    EXPECT_FALSE(window.visible_in_tree());
    EXPECT_TRUE(logged("/safebox_close"));
    frame();
    EXPECT_FALSE(gc.items.in_hand) << "it is out of reach";

    open(36);
    // The earlier command would otherwise be found again. When the server itself closes the
    // storage, none may be sent back to it.
    log.clear();
    tell(GC_CHAT, u16(21), u8(5), u32(0), u8(0), fixed_text<12>("CloseSafebox"));
    EXPECT_FALSE(window.visible_in_tree());
    EXPECT_FALSE(logged("/safebox_close"));
}

// ---- With the practice service at the other end ----

class StorageTrip : public ClientTest {
protected:
    StorageTrip() { enter_game(); }
    void give(const std::string& code) {
        // The password window opens when the service's command has arrived, so typing has to wait
        // for it.
        until([&] { return is_shown(gc.safebox_password_ui); });
        gc.safebox_password_ui->campo->text = code;
        gc.safebox_password_ui->accetta();
    }
    void click(ItemGrid& cells, int cell) {
        cells.click(cell);
        frame();
    }
};

TEST_F(StorageTrip, KeepsThingsBehindACodeThatCanBeChanged) {
    constexpr ItemPlace BAG = ItemPlace::bag, STORAGE = ItemPlace::storage;
    // The service gives the same command here as when the keeper is spoken to, without a walk to
    // him.
    const auto ask_keeper = [&] { arvid().tell_client("ShowMeSafeboxPassword"); };
    ask_keeper();
    give("wrong");
    until([&] { return gc.child<Question>(); });
    EXPECT_EQ(gc.child<Question>()->text(), testo("SAFEBOX_ERROR"));
    EXPECT_FALSE(is_shown(gc.safebox_password_ui)) << "one thing after the other";
    // Answering the message brings the password window back, so the right code can be given
    // without asking the keeper again.
    gc.child<Question>()->answer(0);
    give("731956");
    until([&] { return is_shown(gc.safebox_ui); });
    EXPECT_TRUE(is_shown(gc.inventory_ui)) << "the bag opens beside it";

    const int potion = gc.items.vnum_at({BAG, 0});
    // While Ctrl is held a click sends a thing to the other side, first into the storage and then
    // back. It must be let go before text is typed.
    the_tree.input.key({.key = Key::ctrl});
    click(*gc.inventory_ui->cells, 0);
    until([&] { return gc.items.vnum_at({STORAGE, 0}) == potion; });
    EXPECT_FALSE(gc.items.at({BAG, 0}));
    click(*gc.safebox_ui->descendant<ItemGrid>(), 0);
    until([&] { return gc.items.vnum_at({BAG, 0}) == potion; });
    the_tree.input.key({.key = Key::ctrl, .pressed = false});

    press_button(interfaccia("SAFE_CHANGE_PASSWORD"));
    frame();
    const std::vector<LineEdit*> fields = gc.ui_container.child<CambioPassword>()->descendants<LineEdit>();
    // The fields begin with the present code. The second one is then selected and typed over, so
    // it alone holds the new code.
    for (LineEdit* field : fields) field->text = "731956";
    screen.focus = *fields[1];
    fields[1]->select_all();
    // The code with a blank is refused on the client's side: the dialog stays open and can be
    // corrected.
    the_tree.input.text("12 45");
    the_tree.input.key({.key = Key::enter});
    EXPECT_TRUE(is_shown(fields[1])) << "a blank would end the code";
    fields[1]->select_all();
    the_tree.input.text("2468");
    the_tree.input.key({.key = Key::enter});
    until([&] { return service->account("guest")->storage_code == "2468"; });

    // The storage is closed and opened again to prove that the new code is really asked for.
    gc.safebox_ui->esc_premuto();
    ask_keeper();
    give("2468");
    until([&] { return is_shown(gc.safebox_ui); });
    EXPECT_FALSE(logged("2468")) << "nobody reads the code";
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
