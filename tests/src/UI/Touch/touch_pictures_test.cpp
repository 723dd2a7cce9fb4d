// How the display and its windows look on screens for fingers.
#include "src/UI/Display/buff_strip.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/World/Ground/map_manager.h"
#include "tests/kit/told_client_test.h"

namespace {

// Prepares the player and the map but no display, because the screen must have its size before one
// is built.
class TouchPictures : public ToldClientTest {
protected:
    TouchPictures() {
        platform.arguments = {"--touch-ui"};
        const BoxStyle meadow = {.fill = {0.55f, 0.68f, 0.8f}, .fill_below = Color(0.28f, 0.4f, 0.16f)};
        gc.ui_container.add(panel{.pointer = Pointer::ignore, .style = meadow});
        gc.game_manager.player_name = "Aldermar";
        gc.points.set_all({0, 47, 0, 6000, 10000, 2460, 3000, 448, 800, 0, 0, 1284500});
        gc.map_manager._maps = {{.name = "map_a2", .size_x = 4, .size_y = 4}};
        gc.map_manager.current_map = "map_a2";
        gc.map_manager.current_map_data = std::make_shared<TerrainData>(TerrainData{
            .terrain_folder = "Assets/Terrain/map_a2"});
    }
    // Builds a display and fills it with a target, two lines of chat and seven affects. It can be
    // called again for the next size, provided the display before it was freed.
    void show_display() {
        gc.game_hud = gc.ui_container.add<GameHUD>(gc);
        gc.game_hud->show_target("Lupo grigio", 64, 12);
        gc.game_hud->add_chat_message("", "Lucia : la strada del lago è di nuovo aperta");
        gc.game_hud->add_chat_message("Şirin", "arrivo", 3);
        for (const int type : {1, 2, 3, 4, 5, 6, 7}) gc.affects.add(type, 600);
    }
};

TEST_F(TouchPictures, Display) {
    for (const Vec2& size : {Vec2(1600, 720), Vec2(1280, 720), Vec2(1280, 960)}) {
        screen.size = size;
        show_display();
        // The size is part of the picture's name, so each screen is compared with a picture of its
        // own.
        look("touch_" + std::to_string(int(size.x)) + "x" + std::to_string(int(size.y)));
        // Without this the old display would stay in the container and show up in the next
        // picture.
        gc.game_hud->free();
    }
}

}  // namespace
