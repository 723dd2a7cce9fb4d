// Shows those who live in the world, moment after moment: actors CONTENT MAP WIDTH HEIGHT FOLDER [SCENE]
//
// Each scene becomes a strip of pictures, from the left to the right and downwards, of so many pixels each.
#include <cstdio>

#include "bench/stage.h"

namespace {

void square(const Stage& stage) {
    stage.player().set_player_data({.name = "Arvid", .race = 0});
    stage.player().equip_weapon(40);
    stage.put(1, EntityType::NPC, 9001, {-3, -4}, "Herbalist");
    stage.put(2, EntityType::NPC, 9002, {3, -5}, "Smith");
    Entity &mirela = stage.put(3, EntityType::PLAYER, 3, {4, -2}, "Mirela"),
           &wolf = stage.put(5, EntityType::MONSTER, 102, {0, -5}, "Wolf");
    mirela.equip_weapon(120);
    mirela.mostra_bolla_chat("Un lupo!");
    mirela.set_guild(1, "Lupi del Nord");
    stage.put(4, EntityType::PLAYER, 5, {-5, -1}, "Tobin").equip_weapon(60);
    wolf.set_targeted(true);
    wolf.hp = 40;
    stage.pass(1);
    stage.strip("square", 1, 1, 0);
    stage.look_from(7, 30);
    stage.strip("square_near", 2, 4, 0.3);
}

void walk(const Stage& stage) {
    stage.look_from(6, 90, 8);
    stage.walk({0, 6});
    stage.strip("walk", 4, 16, 0.07);
}

void fight(const Stage& stage) {
    const Vec2 here = stage.place_of(stage.player());
    stage.put(20, EntityType::MONSTER, 102, here + Vec2(8, 0), "Wolf");
    stage.pass(0.5);
    stage.look_from(7, 0, 10);
    stage.send(20, here + Vec2(1.5f, 0), 1500);
    stage.strip("fight_comes", 4, 8, 0.25);
    stage.player().turn_to({1, 0, 0});
    stage.world().entity_attack(20);
    stage.pass(0.3);
    stage.world().entity_damage(stage.world().player_id, 10, 0);
    stage.strip("fight_hits", 4, 8, 0.12);
    stage.world().entity_damage(20, 30, 0);
    stage.strip("fight_hit", 4, 4, 0.1);
    stage.world().entity_dead(20);
    stage.strip("fight_dies", 4, 8, 0.15);
    stage.world().remove_entity_fade(20);
    stage.strip("fight_fades", 4, 4, 0.2);
}

void ride(const Stage& stage) {
    Player& player = stage.player();
    player.equip_mount(20030);
    stage.look_from(7, 90, 8);
    stage.strip("ride_waits", 2, 2, 0.4);
    stage.walk({0, -8});
    stage.strip("ride", 4, 8, 0.08);
    player.equip_mount(0);
    stage.pass(0.3);
    stage.strip("ride_ends", 1, 1, 0);
}

void hill(const Stage& stage) {
    const Vec2 slope = stage.size() * Vec2(0.12f);
    stage.world().click_moving = false;
    stage.put_player(slope);
    stage.put(30, EntityType::MONSTER, 103, slope + Vec2(2, -6), "Boar");
    stage.put(31, EntityType::PLAYER, 2, slope + Vec2(-2, -6), "Ilva");
    stage.pass(3);
    stage.look_from(9, 60, 15);
    stage.send(30, slope + Vec2(2, 4));
    stage.send(31, slope + Vec2(-2, 4));
    stage.strip("hill", 4, 12, 0.2);
}

const std::map<std::string, void (*)(const Stage& stage)> SCENES = {
    {"a_square", square},
    {"b_walk", walk},
    {"c_fight", fight},
    {"d_ride", ride},
    {"e_hill", hill},
};

}  // namespace

int main(int count, char** arguments) {
    if (count < 6) return std::fprintf(stderr, "actors CONTENT MAP WIDTH HEIGHT FOLDER [SCENE]\n"), 1;
    const Stage stage(arguments[1], arguments[2], {std::atoi(arguments[3]), std::atoi(arguments[4])}, arguments[5]);
    for (const auto& [name, play] : SCENES)
        if (count < 7 || name == arguments[6]) play(stage);
}
