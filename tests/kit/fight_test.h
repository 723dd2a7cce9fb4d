// The whole client on a meadow of the practice world, where a test decides who comes.
//
//     Entity& dog = appears(STRAY_DOG, {4, 0});
//     gc.world_manager->entity_clicked.emit(dog.entity_id);
//     until([&] { return hurt(dog); });
#pragma once

#include <chrono>
#include <glm/geometric.hpp>
#include <limits>
#include <thread>

#include "src/Services/metre.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"

constexpr u32 STRAY_DOG = 101, OLD_GREYBACK = 106;  // the second one lives long

class FightTest : public ClientTest {
protected:
    static constexpr double FRAME = 0.01;

    FightTest() {
        enter_game();
        platform.random = [] { return 0.5; };  // nobody dodges
        stand_at({560, 470});                  // on a meadow outside the village
    }
    Player& own() const { return *gc.world_manager->player_node; }
    practice::Player& told() { return arvid(); }
    void stand_at(Vec2 place) {
        told().warp("map_a2", told().map.kind.place(place));
        until([&] { return glm::distance(Vec2(own().position.x, own().position.z), place) < 1; });
    }

    // One that stays where it is, unless it is told to act.
    Entity& appears(u32 vnum, Vec2 away) {
        practice::Monster& monster = told().map.add_monster(vnum, told().at + away * METRE);
        monster.acts_at = std::numeric_limits<double>::infinity();
        until([&] { return gc.world_manager->get_entity(monster.vid); });
        return *gc.world_manager->get_entity(monster.vid);
    }
    practice::Monster& told(const Entity& actor) { return *told().map.monster(actor.entity_id); }
    bool hurt(const Entity& actor) { return told(actor).hp < told(actor).most_hp; }
    void wear(u32 weapon) {
        told().put_item(practice::Bag::worn(practice::WEAPON), {&service->world.items.at(weapon), 1});
        told().refresh_look();
        until([&] { return own().worn.weapon == int(weapon); });
    }

    void play(double seconds) {
        for (double passed = 0; passed < seconds; passed += FRAME) {
            frame(FRAME);
            std::this_thread::sleep_for(std::chrono::microseconds(200));  // the packets need real time
        }
    }
    void hold_attack_key(double seconds) {
        the_tree.input.hold("attack", true);
        play(seconds);
        the_tree.input.hold("attack", false);
        play(0.5);
    }
};
