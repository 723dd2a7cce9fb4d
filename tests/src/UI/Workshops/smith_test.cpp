// A sword on its way from the bag to the village's smith, and back with a better edge. Leaves pictures in
// build/pictures, as smith_...
#include "engine/scene/camera.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Workshops/refine_ui.h"
#include "src/World/Actors/entity.h"
#include "tests/kit/client_test.h"

namespace {

// Plays one refinement through the whole client against the practice server, with real pointer
// moves. The test gives the player a sword and gold, warps him next to the smith, drags the sword
// from the inventory onto the smith and accepts the offer. Server and client need several frames
// to agree, so each step waits for its result before the next begins.
class SmithTest : public ClientTest {
protected:
    SmithTest() { enter_game(); }
};

TEST_F(SmithTest, TakesWhatOneDragsOntoHim) {
    platform.random = [] { return 0.0; };  // it succeeds
    arvid().character.gold = 1000;
    for (const u32 vnum : {10u, 501u}) arvid().take({&service->world.items.at(vnum), 1});
    const ItemCell sword = {ItemPlace::bag, *arvid().character.bag.cell_with(service->world.items.at(10))};
    const auto& people = arvid().map.merchants();
    const auto smith = std::ranges::find(people, "refine", [](const auto& one) { return one.second.type->workshop; });
    arvid().warp("map_a2", smith->second.at + Vec2(-300, 60));
    until([&] { return gc.other(smith->first) && !gc.loading_overlay->visible; });
    gc.mobile_toggle_window("inventory");
    for (int i = 0; i < 20; ++i) frame(0.1);

    const ItemGrid& cells = *gc.inventory_ui->cells;
    // The bag is five cells wide with 42 pixels from one to the next, and 20 more lands inside the
    // cell. Cell 7 is column 2, row 1, so (104, 62).
    const Vec2 from = cells.on_screen(Vec2(sword.number % 5, sword.number / 5) * 42.0f + Vec2(20, 20));
    const Vec3 chest = gc.other(smith->first)->position + Vec3(0, 1.1f, 0);
    const Vec2 to = active_camera()->on_picture(chest).value();
    press(from);
    move(from + Vec2(-30, 0));
    move(to);
    look("smith_gets_a_sword");
    release(to);
    // The window may not exist before the first offer, so the pointer is tested before visible.
    until([&] { return gc.refine_ui && gc.refine_ui->visible; });
    look("smith_offers");
    press_button(interfaccia("OK"));
    until([&] { return gc.items.vnum_at(sword) == 11; });
    until([&] { return gc.child<Question>() != nullptr; });
    EXPECT_FALSE(gc.refine_ui->visible);
    look("smith_is_done");
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
