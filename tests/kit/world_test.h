// A piece of the game's world: a slope that rises by half a metre with each metre of x, the player's character on it at
// (10, 10), and a camera behind him. Models come from the test.
//
//     wolf = &put(5, {14, 10}, {.type = EntityType::MONSTER, .vnum = 101});
#pragma once

#include "src/World/Ground/map_manager.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"
#include "tests/kit/content_test.h"
#include "tests/kit/figure_file.h"

// Sets up a small world for tests that need a player on known ground, and moves it on in frames of
// fixed length. The constructor writes the models first, hangs the entities' node, player and
// camera under the manager before it joins the tree, and then gives it the ground and a place. A
// test spawns entities with put, gives their clips known lengths and lets time run with play.
class WorldTest : public ContentTest {
protected:
    static constexpr double FRAME = 1.0 / 60;
    static constexpr float SLOPE = 0.5f;

    WorldTest() {
        put_models();
        auto made = std::make_unique<WorldManager>(maps, own_vid);
        made->add(node3d{.name = "Entities"});
        made->add<Player>();
        made->add<Camera3DController>();
        world = root.add(std::move(made));
        player = world->player_node;

        auto ground = std::make_shared<TerrainData>();
        ground->heightmap_img = Image(2, 2, Pixels::one_float);
        const std::span<f32> points = ground->heightmap_img.numbers();
        // Points 1 and 3 are the column at x = 200 of a picture of 2 by 2: they rise to 200 * 0.5
        // = 100, so the ground is 5 high at x = 10.
        points[1] = points[3] = 200 * SLOPE;
        ground->width = ground->depth = 200;
        world->configurare_terreno(ground);
        world->set_player_position(10, 10);
    }

    using ContentTest::put;
    Entity& put(u32 vid, Vec2 place, const EntitySpawnRecord& record = {}) {
        world->spawn_entity(vid, place.x, place.y, record);
        return *world->get_entity(vid);
    }
    static void play(
        double seconds, const std::function<void()>& each_frame = [] {}
    ) {
        // Half a frame less, so that rounding in the sum adds no frame: one second takes 60
        // frames, as 59/60 lies below 1 - 1/120 and 60/60 above it.
        for (double passed = 0; passed < seconds - FRAME / 2; passed += FRAME) {
            tree().frame(FRAME);
            each_frame();
        }
    }
    static void give_clips(const Actor& actor, const std::map<std::string, double>& lengths) {
        ClipLibrary& clips = *actor.clip_player()->clips;
        clips.entries.clear();
        for (const auto& [name, length] : lengths) clips.add(name, std::make_shared<AnimationClip>(length));
    }

    MapManager& maps = root.add<MapManager>();
    u32 own_vid = 0;
    Ref<WorldManager> world;
    Ref<Player> player;

private:
    void put_models() {
        put("Assets/Models/Characters/warrior_m_body.glb", as_text(figure_file()));
        put("Assets/Models/Monsters/wolf.glb", as_text(figure_file()));
        put("Assets/Models/modelli_client.json", R"({"101": {"glb": "Assets/Models/Monsters/wolf.glb"}})");
    }
};
