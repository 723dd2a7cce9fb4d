// Shows those who live in the world, moment after moment: actors CONTENT MAP WIDTH HEIGHT FOLDER [SCENE]
//
// Each scene becomes a strip of pictures, from the left to the right and downwards, of so many pixels each.
#include <cstdio>

#include "bench/stage.h"
#include "src/World/Actors/emoticon.h"
#include "src/World/Actors/numero_danno.h"
#include "src/World/Objects/unione_mesh.h"

namespace {

// Plays staged scenes and saves them as strips of pictures; the last scene prints text instead.
// main builds one Stage and hands it to the functions in SCENES, which put actors on it by number,
// let time pass, aim the camera and take their strips. In a full run the scenes share the stage,
// the player and the camera, so what one leaves behind is still there for the next. Numbers of
// actors that stay must therefore not be used again by a later scene.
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
    // Everything here is placed relative to the player, who may have been moved by an earlier
    // scene. The wolf starts 8 away and is sent to 1.5 away, so it covers 6.5 along x.
    const Vec2 here = stage.place_of(stage.player());
    stage.put(20, EntityType::MONSTER, 102, here + Vec2(8, 0), "Wolf");
    stage.pass(0.5);
    stage.look_from(7, 0, 10);
    stage.send(20, here + Vec2(1.5f, 0), 1500);
    stage.strip("fight_comes", 4, 8, 0.25);
    stage.player().turn_to({1, 0, 0});
    // The blow starts first and the damage follows 0.3 s later, so the strip shows the player
    // being hit while the attack is under way.
    stage.world().entity_attack(20);
    stage.pass(0.3);
    stage.world().entity_damage(stage.world().player_id, 10, 0);
    stage.strip("fight_hits", 4, 8, 0.12);
    stage.world().entity_damage(20, 30, 0);
    stage.strip("fight_hit", 4, 4, 0.1);
    stage.world().entity_dead(20);
    stage.strip("fight_dies", 4, 8, 0.15);
    // Number 20 has to stay known up to here: attack, damage and death all find the wolf by it.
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
    // Mount 0 ends the ride. The 0.3 s after it keep the picture from being taken at the very
    // moment of the change.
    player.equip_mount(0);
    stage.pass(0.3);
    stage.strip("ride_ends", 1, 1, 0);
}

void hill(const Stage& stage) {
    // The same share of both sides: a size of 500 by 1000 gives the place (60, 120).
    const Vec2 slope = stage.size() * Vec2(0.12f);
    // Cleared before the player is put elsewhere, so that no walk from an earlier scene counts as
    // still going on.
    stage.world().click_moving = false;
    stage.put_player(slope);
    stage.put(30, EntityType::MONSTER, 103, slope + Vec2(2, -6), "Boar");
    stage.put(31, EntityType::PLAYER, 2, slope + Vec2(-2, -6), "Ilva");
    stage.pass(3);
    stage.look_from(9, 60, 15);
    // Both go from 6 before the player to 4 behind, 10 along the slope, and pass at 2 to either
    // side.
    stage.send(30, slope + Vec2(2, 4));
    stage.send(31, slope + Vec2(-2, 4));
    stage.strip("hill", 4, 12, 0.2);
}

// What lasts on people, from the left to the right.
void shine(const Stage& stage) {
    // One figure of a strip. A weapon or armour of 0 is handed to wear() as it is, and affects is
    // a mask with one bit for each lasting effect.
    struct Seen {
        int race, weapon, armour;
        u64 affects;
    };
    // The 1 is widened before the shift, since bits such as 35 and 53 lie beyond a 32-bit int.
    const auto bit = [](int affect) { return u64(1) << affect; };
    // Each row becomes a strip of its own: the first compares equipment without affects, the
    // others compare affects. The loop below reads six entries a row; one left out would be filled
    // with zeros and still be put on the stage.
    const Seen rows[][6] = {
        {{0, 107, 200, 0}, {4, 109, 207, 0}, {1, 68, 228, 0}, {5, 87, 0, 0}, {3, 148, 0, 0}, {7, 129, 269, 0}},
        {{0, 100, 0, bit(15)},
         {4, 10, 0, bit(16)},
         {2, 40, 0, bit(19)},
         {6, 40, 249, bit(21)},
         {3, 120, 0, bit(22)},
         {7, 140, 0, bit(23)}},
        {{1, 60, 0, bit(3)},
         {5, 80, 0, bit(4)},
         {2, 40, 0, bit(5)},
         {3, 120, 0, bit(28)},
         {0, 0, 0, bit(0)},
         {7, 0, 0, bit(29) | bit(30)}},
        {{2, 40, 0, bit(25)},
         {6, 40, 0, bit(26)},
         {2, 10, 0, bit(32)},
         {1, 0, 0, bit(6)},
         {0, 0, 0, bit(35)},
         {4, 0, 0, bit(53)}},
    };
    stage.put_player({0, 12});
    // The player stands in the middle of the row, so he is hidden until the strips are done.
    stage.player().visible = false;
    stage.look_from(7, 0, 14);
    for (size_t row = 0; row < std::size(rows); ++row) {
        for (int i = 0; i < 6; ++i) {
            const auto& [race, weapon, armour, affects] = rows[row][i];
            // Places run from -3.25 to 3.25 in steps of 1.3, centred on x = 0. The numbers 40 to
            // 45 serve every row again.
            Entity& one = stage.put(40 + u32(i), EntityType::PLAYER, race, {float(i) * 1.3f - 3.25f, 12}, "");
            one.wear({.body = armour, .weapon = weapon});
            one.turn_to({0, 0, 1});
            one.affects = affects;
            // Emitted by hand once the mask is assigned, so that whoever listens finds the new
            // affects.
            one.looks_changed.emit();
        }
        stage.pass(2);
        stage.strip("shine_" + std::to_string(row), 1, 3, 0.3);
        // The six must go before the next row takes their numbers; the short pass afterwards runs
        // frames in between.
        for (u32 i = 0; i < 6; ++i) stage.world().remove_entity(40 + i);
        stage.pass(0.1);
    }
    stage.player().visible = true;
}

// Numbers, faces and dust.
void signs(const Stage& stage) {
    stage.put_player({0, 12});
    stage.look_from(9, 20, 14);
    Entity &wolf = stage.put(50, EntityType::MONSTER, 102, {1.5f, 9.5f}, "Wolf"),
           &mirela = stage.put(51, EntityType::PLAYER, 3, {-1.5f, 9}, "Mirela");
    stage.pass(0.5);
    // Amount and kind of each hit. A dodged one carries 0, as no damage is done.
    const std::pair<int, u8> hits[] = {{1305, 0}, {276, DAMAGE_CRITICAL}, {94, DAMAGE_PENETRATE}, {0, DAMAGE_DODGE}};
    for (size_t i = 0; i < std::size(hits); ++i) {
        numero_danno(wolf, hits[i].first, hits[i].second, {.is_target = true});
        // The player gets 18, 19, 20 and 21 in turn, so the numbers of different rounds can be
        // told apart. The emoticons are 0, 3, 6 and 9.
        numero_danno(stage.player(), 18 + int(i), 0, {.is_player = true});
        emoticon(mirela, int(i) * 3);
        stage.strip("signs_" + std::to_string(i), 4, 8, 0.12);
        stage.pass(2);
    }
    stage.send(51, {9, 9});
    stage.strip("dust", 4, 8, 0.2);
}

// Why what some of them consist of is drawn as one, or not.
void meshes(const Stage& stage) {
    for (const int vnum : {102, 105, 112}) {
        // The reference is good only until remove_entity below, so the diagnosis is printed before
        // that. Removing the monster also frees number 60 for the next round.
        const Entity& monster = stage.put(60, EntityType::MONSTER, vnum, {0, -5}, "");
        stage.pass(1);  // its model comes
        std::printf("%d\n", vnum);
        for (const std::string& line : UnioneMesh::diagnosi(monster)) std::printf("  %s\n", line.c_str());
        stage.world().remove_entity(60);
    }
}

// A map goes through its keys in alphabetical order, so the letter in front decides when a scene
// is played. It belongs to the name on the command line too: "c_fight", not "fight".
const std::map<std::string, void (*)(const Stage& stage)> SCENES = {
    {"a_square", square},
    {"b_walk", walk},
    {"c_fight", fight},
    {"d_ride", ride},
    {"e_hill", hill},
    {"f_shine", shine},
    {"g_signs", signs},
    {"h_meshes", meshes},
};

}  // namespace

int main(int count, char** arguments) {
    // The program's own name counts as well, so five arguments make 6 and the optional scene is
    // arguments[6].
    if (count < 6) return std::fprintf(stderr, "actors CONTENT MAP WIDTH HEIGHT FOLDER [SCENE]\n"), 1;
    const Stage stage(arguments[1], arguments[2], {std::atoi(arguments[3]), std::atoi(arguments[4])}, arguments[5]);
    // The count is tested first, so arguments[6] is read only if it was given. A name that matches
    // no key plays nothing.
    for (const auto& [name, play] : SCENES)
        if (count < 7 || name == arguments[6]) play(stage);
}
