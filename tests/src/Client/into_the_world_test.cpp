// From the selection into the village, and over its hills, with the practice service at the other end. Leaves pictures
// in build/pictures, as world_...
#include <glm/geometric.hpp>

#include "src/Chat/testi_gioco.h"
#include "src/Services/asset_registry.h"
#include "src/UI/loading_overlay.h"
#include "src/World/camera3d_controller.h"
#include "src/World/modelli_client.h"
#include "src/World/player.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"
#include "tests/kit/picture_test.h"

namespace {

class IntoTheWorldTest : public ClientTest {
protected:
    IntoTheWorldTest() {
        the_tree.add_services<AssetRegistry>();
        ::service<AssetRegistry>()->client_model_of_mob = ModelliClient::percorso;
        screen.size = {1280, 720};
    }
    void enter_game() {
        log_in("guest", "guest");
        press_button(interfaccia("AMBRA_START"));
        until([&] { return gc.is_in_game && !gc.loading_overlay->visible; });
    }
    Vec3 place() const { return gc.world_manager->get_player_position(); }
    void show(const std::string& name) {
        drawn_screen();  // asks for the pictures
        wait_for_pictures();
        frame();
        const Image image = drawn_screen();
        EXPECT_FALSE(image.all_transparent());
        keep_picture("world_" + name, image);
    }
};

TEST_F(IntoTheWorldTest, OneArrivesAndWalks) {
    enter_game();
    WorldManager& world = *gc.world_manager;
    const practice::Player& told = *service->player("Arvid");
    EXPECT_NEAR(place().x, told.at.x / 100, 0.01f);
    EXPECT_NEAR(place().z, told.at.y / 100, 0.01f);
    EXPECT_EQ(world.player_id, told.vid);
    EXPECT_EQ(world.player_node->player_name, "Arvid");
    EXPECT_FALSE(world.get_entity(told.vid));
    EXPECT_GT(world.entities().size(), 5u);
    show("arrival");

    // He says where he goes; the service refuses what no walker can do.
    const Vec3 start = place();
    the_tree.input.hold("move_up", true);
    pass(2);
    the_tree.input.hold("move_up", false);
    pass(1);
    EXPECT_GT(glm::distance(start, place()), 3);
    EXPECT_LT(glm::distance(told.at / 100.0f, Vec2(place().x, place().z)), 1);
    EXPECT_EQ(mistakes(), std::vector<std::string>());
    show("walked");
}

}  // namespace
