// The map of the area, and who is marked on it.
#include "src/UI/Events/mappa_area_ui.h"
#include "src/World/Ground/map_manager.h"
#include "tests/kit/told_client_test.h"

namespace {

class AreaMapTest : public ToldClientTest {
protected:
    // NOBODY is a vnum that gets no mark on the map.
    static constexpr u32 KING = 112, SMITH = 9002, GATE = 9101, NOBODY = 4711;

    AreaMapTest() {
        stop_clock();
        gc.map_manager.current_map = "map_a2";
        gc.map_manager.current_map_data = gc.map_manager.load_terrain_data("map_a2");
    }
    // Positions travel in hundredths of a metre. The packet has respawn before alive and back_in,
    // unlike the parameters here. An alive of -1 means unknown, 0 gone and 1 present; both times
    // are in seconds.
    static Bytes mark(u8 kind, u32 vnum, Vec2 metres, i8 alive = -1, u32 back_in = 0, u32 respawn = 0) {
        return packet_of(kind, vnum, u32(metres.x * 100), u32(metres.y * 100), respawn, alive, back_in);
    }
    void tell_marks(const std::vector<Bytes>& marks, u16 count) {
        Bytes list;
        for (const Bytes& one : marks) append(list, one);
        // The length counts the 5 bytes before the list too: one for the header, two for the
        // length itself and two for the count.
        tell(GC_NPC_POSITION, u16(5 + list.size()), count, list);
    }
    // What shows when the pointer is there, in metres from the map's corner.
    std::string pointed_at(Vec2 metres) {
        Painting& dots = *gc.mappa_ui->descendant<Painting>();
        // The map is 1024 metres wide, so 512 metres fall on the middle of the painting whatever
        // its size on the screen.
        move(dots.on_screen(metres / 1024.0f * dots.size()));
        frame(0);
        std::string shown;
        for (const Label* text : dots.around()->children<Label>())
            if (is_shown(text)) shown += (shown.empty() ? "" : " | ") + *text->text;
        return shown;
    }
};

TEST_F(AreaMapTest, TellsWhoIsWhere) {
    // The count says 9 but only 8 marks follow, and the list must still be read. Six are kept:
    // NOBODY and the mark of kind 2 drop out.
    tell_marks(
        {mark(0, KING, {100, 100}, 0, 3726, 300),
         mark(0, KING, {300, 100}, 1),
         mark(0, KING, {500, 100}, -1),
         mark(0, KING, {700, 100}, -1, 0, 600),
         mark(1, SMITH, {512, 512}),
         mark(1, NOBODY, {600, 600}),
         mark(2, SMITH, {650, 600}),
         mark(3, GATE, {512, 900})},
        9
    );
    EXPECT_EQ(gc.segni_mappa.size(), 6u);
    gc.mobile_toggle_window("map");
    look("area_map");
    const std::pair<Vec2, std::string> cases[] = {
        {{100, 100}, "Torna tra 1:02:05 | Re della brughiera(100, 100)"},
        {{300, 100}, "È qui | Re della brughiera(300, 100)"},
        {{500, 100}, "Re della brughiera(500, 100)"},
        {{700, 100}, "Torna entro dieci minuti | Re della brughiera(700, 100)"},
        {{515, 510}, "Fabbro(512, 512)"},
        {{512, 900}, "Brughiera(512, 900)"},
        {{800, 800}, ""},
    };
    for (const auto& [place, shown] : cases) EXPECT_EQ(pointed_at(place), shown);

    pointed_at({100, 100});
    // 1:02:05 is 3725 seconds, and 3666 later 59 are left.
    frame(3666);
    EXPECT_EQ(pointed_at({100, 100}), "Torna tra 0:59 | Re della brughiera(100, 100)");
    // The time is over, but only the server can say that he is back, so until its next list he is
    // due "soon".
    frame(60);
    EXPECT_EQ(pointed_at({100, 100}), "Torna presto | Re della brughiera(100, 100)");
    tell_marks({mark(0, KING, {100, 100}, 1)}, 1);
    EXPECT_EQ(pointed_at({100, 100}), "È qui | Re della brughiera(100, 100)");
    gc.mappa_ui->esc_premuto();
    EXPECT_FALSE(gc.mappa_ui->visible);
}

TEST_F(AreaMapTest, FitsOnTheScreen) {
    const auto side = [&](float height) {
        screen.size = {1280, height};
        window(gc, gc.mappa_ui).open();
        frame();
        return gc.mappa_ui->descendant<PictureBox>()->size().x;
    };
    // The map has its full 520 at a height of 720, and gives way to 420 when only 500 are there.
    // Without map data it falls back to 256.
    EXPECT_EQ(side(720), 520);
    EXPECT_EQ(side(500), 420);
    gc.map_manager.current_map = "elsewhere";
    gc.map_manager.current_map_data = nullptr;
    EXPECT_EQ(side(720), 256);
}

}  // namespace
