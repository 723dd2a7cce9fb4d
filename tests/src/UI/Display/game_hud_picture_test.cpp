// How the display looks over the world, on a desktop and on a phone.
#include "src/Client/game_client.h"
#include "src/Services/locale.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/World/Ground/map_manager.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/practice_content.h"

namespace {

class GameHudPictures : public PictureTest {
    // Declared before the client, so the content is there when the client is built and goes only
    // after it.
    PracticeContent _content;

protected:
    GameHudPictures() {
        root.add<Locale>();
        // Texts must be readable over a bright sky as over a dark meadow.
        const BoxStyle meadow = {.fill = {0.55f, 0.68f, 0.8f}, .fill_below = Color(0.28f, 0.4f, 0.16f)};
        layer.add(panel{.pointer = Pointer::ignore, .style = meadow});
        gc.game_manager.player_name = "Aldermar";
        // The places matter: level, then experience and what the next level needs, health and its
        // maximum, mana and its maximum, and the gold at the end.
        gc.points.set_all({0, 47, 0, 8300, 10000, 2460, 3000, 448, 800, 0, 0, 1284500});
        // No world is loaded here, so the map's name, size and data are put in by hand before the
        // HUD asks for them.
        gc.map_manager._maps = {{.name = "map_a2", .size_x = 4, .size_y = 4}};
        gc.map_manager.current_map = "map_a2";
        gc.map_manager.current_map_data = std::make_shared<TerrainData>(TerrainData{
            .terrain_folder = "Assets/Terrain/map_a2"});
        hud = layer.add<GameHUD>(gc);
        hud->update_minimap_coords(51200, 51200);
        gc._aggiorna_minimap(51200, 51200);
        hud->show_target("Lupo grigio", 64, 12);
        hud->add_chat_message("", "Lucia : la strada del lago è di nuovo aperta");
        // A colour and an item link in one line, to see that the marks themselves aren't drawn.
        hud->add_chat_message("", "Ricevi |cffffc700|Hitem:13:0|h[Pozione rossa]|h|r x5", 1);
        hud->add_chat_message("Şirin", "arrivo", 3);
        hud->quickslots->set_quickslot_label(5, "145");
        hud->quickslots->set_quickslot_cooldown(2, true);
    }

    GameClient gc;
    Ref<GameHUD> hud;
};

TEST_F(GameHudPictures, Desktop) {
    auto& bag = layer.add<InventoryUI>(gc.items);
    bag.set_gold(1284500);
    bag.show_window();
    // Drawing is what asks for the pictures. They come later, so the comparison has to wait for
    // them.
    draw();
    wait_for_pictures();
    expect_picture("game_hud");
}

TEST_F(GameHudPictures, Phone) {
    // The display was built for another size and must arrange itself anew.
    screen.size = {1560, 720};
    draw();
    wait_for_pictures();
    expect_picture("game_hud_phone");
}

}  // namespace
