// Fights of the whole client against the practice service: what the player does becomes blows, packets and what he
// sees.
#include <glm/geometric.hpp>

#include "src/Chat/testi_gioco.h"
#include "src/Client/attack_control.h"
#include "src/Client/targeting.h"
#include "src/Services/asset_registry.h"
#include "src/Services/locale.h"
#include "src/UI/game_hud.h"
#include "src/UI/loading_overlay.h"
#include "src/World/ground_item.h"
#include "src/World/modelli_client.h"
#include "src/World/player.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"

namespace {

constexpr u32 STRAY_DOG = 101;

class FightTest : public ClientTest {
protected:
    FightTest() {
        the_tree.add_services<Locale, AssetRegistry>();
        ::service<AssetRegistry>()->client_model_of_mob = ModelliClient::percorso;
        screen.size = {1280, 720};
        log_in("guest", "guest");
        press_button(interfaccia("AMBRA_START"));
        until([&] { return gc.is_in_game && !gc.loading_overlay->visible; });
        service->player("Arvid").warp(
            "map_a2",
            service->player("Arvid").map.kind.place({560, 505})
        );  // out of the village
        until([&] { return std::abs(own().position.x - 560) < 1; });
    }
    Player& own() const { return *gc.world_manager->player_node; }
    practice::Player& told() { return service->player("Arvid"); }

    Entity& appears(u32 vnum, Vec2 away) {
        practice::Monster& monster = told().map.add_monster(vnum, told().at + away * 100.0f);
        until([&] { return gc.world_manager->get_entity(monster.vid); });
        return *gc.world_manager->get_entity(monster.vid);
    }
    practice::Monster& told(const Entity& actor) { return *told().map.monster(actor.entity_id); }
};

TEST_F(FightTest, FromTheClickToWhatTheDeadLeaves) {
    Entity& dog = appears(STRAY_DOG, {8, 0});
    const Ref<Entity> seen = dog;
    const u32 vid = dog.entity_id;
    gc.world_manager->entity_clicked.emit(vid);
    EXPECT_TRUE(gc.world_manager->click_moving);
    EXPECT_TRUE(gc.game_hud->target_panel->visible);

    until([&] { return told(dog).hp < told(dog).most_hp; });
    EXPECT_LT(glm::distance(own().position, dog.position), gc.attacks.portata_attacco() + 0.5f);
    EXPECT_GT(glm::dot(own().get_facing_vector(), glm::normalize(dog.position - own().position)), 0.95f);
    until([&] { return dog.hp < dog.max_hp; });
    EXPECT_EQ(dog.hp, told(dog).hp);

    until([&] { return told(dog).dead(); });
    until([&] { return dog.get_state() == EntityState::DEAD; });
    EXPECT_EQ(gc._target_entity_id, -1);
    EXPECT_FALSE(gc.game_hud->target_panel->visible);
    until([&] { return !gc.world_manager->ground_items().empty(); });
    const i64 gold = gc.points[POINT_GOLD];
    the_tree.input.key({.key = Key::z});
    until([&] { return gc.points[POINT_GOLD] > gold; });
    until([&] { return !seen; });  // it has faded away
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
