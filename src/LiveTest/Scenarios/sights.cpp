// Those of the live test's small checks that tell and photograph what one sees.
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "src/Client/Entry/world_assembly.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/model_dumps.h"
#include "src/LiveTest/one_shot_checks.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Ground/regole_mappe.h"
#include "src/World/Nature/acqua_kalvo.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

// Checks that write to the log, and partly to pictures, what the client shows. Each is a coroutine
// that waits for a time on the clock and then reads the world afresh through gc. The watch_ ones
// repeat at a fixed step without end, the tell_ ones speak once, and turn_around() moves the
// camera between its pictures after calling tell_neighbours(). Most only look, but watch_labels()
// can change the label options. The helpers here turn clips, directions and water into text, with
// "-" for a clip that is not playing.
std::string clip_of(const AnimationPlayer* player) { return player && player->playing() ? player->current() : "-"; }

// Counts from +z towards +x: (1,0,0) gives 90, and (-1,0,0) gives -90, told as 270. A zero vector
// gives 0.
float degrees_of(Vec3 direction) {
    const float degrees = glm::degrees(std::atan2(direction.x, direction.z));
    return degrees < 0 ? degrees + 360 : degrees;
}

// Whether it is lava is asked of the map's name, not of the water node. "0 celle" means that the
// node is there but draws nothing, "nessuna" that there is no node.
std::string water_of(const WorldManager& world, const std::string& map) {
    const auto* water = world.child<AcquaKalvo>();
    if (!water) return "nessuna";
    return fill_text("%d celle %s", water->celle_disegnate, RegoleMappe::acqua_di_lava(map) ? "lava" : "water");
}

}  // namespace

// ---- The world around him ----

Task OneShotChecks::watch_motions(std::string) {
    // Times are reckoned from the clock's zero (3, 6, 9), not from the last line, so small delays
    // do not add up.
    for (double next = 3;; next += 3) {
        co_await at(next);
        const Player* own = gc.player();
        const Mount* mount = own->_mount_node;
        log("ANIM PG: %s cavalcatura: %s velocita' %.2f usando_skill=%s",
            clip_of(own->clip_player()),
            mount ? clip_of(mount->descendant<AnimationPlayer>()) : "-",
            glm::length(own->velocity),
            own->usando_skill);
    }
}

Task OneShotChecks::watch_labels(std::string options) {
    for (double next = 8;; next += 10) {
        co_await at(next);
        // Starts from the options in force, so that "off" and "noNpc" each change one and leave
        // the other as it is.
        RegoleNomi::Opzioni chosen = RegoleNomi::opzioni();
        if (options == "off") chosen.mostra_sempre = false;
        if (options == "noNpc") chosen.nomi_npc = false;
        // Set again in every round: with "off", names switched on in between are off again at the
        // next one. Without options it merely watches.
        if (!options.empty()) RegoleNomi::imposta_opzioni(chosen.mostra_sempre, chosen.nomi_npc);
        const Label3D* own = gc.player()->name_label;
        log("etichette: sempre=%s npc=%s proprio=%s per tipo=%s",
            chosen.mostra_sempre,
            chosen.nomi_npc,
            own ? (own->visible ? "true" : "false") : "-",
            RegoleNomi::conteggio_visibili(gc.world_manager->entities()).to_text());
    }
}

Task OneShotChecks::watch_map(std::string) {
    for (double next = 10;; next += 15) {
        co_await at(next);
        const MapManager& maps = gc.map_manager;
        // This name, not current_map, is the one that the environment and the water are looked up
        // by; both are told so that they can be compared.
        const std::string map = maps.nome_client;
        log("mappa: nome client='%s' velmo='%s' ambiente salvato si ricarica=%s ambiente=%d pioggia=%d acqua=%s piano "
            "inventato=%s",
            map,
            maps.current_map.empty() ? "-" : maps.current_map,
            RegoleMappe::carica_ambiente_salvato(map),
            gc.worlds.air.ambiente_scelto,
            gc.worlds.air.livello_pioggia,
            water_of(*gc.world_manager, map),
            gc.world_manager->child("Acqua") != nullptr);
    }
}

Task OneShotChecks::watch_npcs(std::string) {
    constexpr float NEAR = 40;
    for (double next = 15;; next += 15) {
        co_await at(next);
        for (const Entity* actor : gc.world_manager->get_entities_in_radius(gc.player()->position, NEAR)) {
            if (actor->entity_type != EntityType::NPC) continue;
            // The third column of the transform is the node's own z axis as it lies in the world;
            // unit() takes the scale out.
            const auto front = [](const Node3D& node) { return unit(Vec3(node.world_transform()[2])); };
            // The model can be turned within its actor, so both directions are told. Without a
            // model the line shows (0.00,0.00) and angle 0, whereas a model truly at angle 0 shows
            // (0.00,1.00).
            const Vec3 face = actor->modello_3d ? front(*actor->modello_3d) : Vec3(0);
            const auto [x, y] = place_to_tell(actor->position);
            log("ROT_NPC vnum=%d server=(%d,%d) rot_y=%.0f fronte_modello(X,Z)=(%.2f,%.2f) -> angolo_server=%.0f",
                actor->entity_vnum,
                x,
                y,
                degrees_of(front(*actor)),
                face.x,
                face.z,
                degrees_of(face));
        }
    }
}

// ---- Models ----

Task OneShotChecks::tell_textures(std::string) {
    // Told once: an actor that comes into the world after second 12 is missing from the list.
    co_await at(12);
    for (const std::string& line : LiveTestTextureMob::righe(gc.world_manager->entities())) log("%s", line);
}

Task OneShotChecks::tell_characters(std::string) {
    co_await at(12);
    for (const std::string& line : LiveTestPG::righe(gc)) log("%s", line);
}

// A picture of the character from each of four sides.
Task OneShotChecks::turn_around(std::string when) {
    constexpr float CLOSE = 6;
    // The camera is set first and the picture taken this much later, which leaves it time to get
    // there. With a begin of 20 the pictures come at 21.5, 23, 24.5 and 26, for 0, 90, 180 and 270
    // degrees.
    constexpr double A_SIDE = 1.5;
    constexpr int SIDES = 4;
    const double begin = Json(when).as(0.0);
    co_await at(begin);
    for (const std::string& line : LiveTestPG::righe(gc)) log("%s", line);
    tell_neighbours();
    for (int side = 0; side < SIDES; ++side) {
        // Looked up anew for each side and tested again after the wait, since the camera may go
        // meanwhile. If there is none at the start of a side, the remaining pictures are dropped.
        const Ref<Camera3DController> camera = gc.world_manager->child<Camera3DController>();
        if (!camera) co_return;
        camera->distanza_zoom = CLOSE;
        camera->rotazione_y = 90.0f * float(side);
        co_await at(begin + A_SIDE * (side + 1));
        const std::string file = fill_text("autoshot_giro/giro_%s_%d.png", gc.game_manager.player_name, side + 1);
        log("foto PG: %s (camera %.0f gradi)", take_picture(file), camera ? camera->rotazione_y : 0);
    }
}

void OneShotChecks::tell_neighbours() {
    constexpr float BESIDE = 3, NEAR = 15;
    constexpr int COMPANION = 8;
    for (const Entity* actor : gc.world_manager->get_entities_in_radius(gc.player()->position, NEAR, true)) {
        const int type = actor->char_type_server;
        const bool follows = type == COMPANION || type == RegoleNomi::CT_PET;
        // Companions and pets are told up to 15 away, others up to 3: at a distance of 10 an actor
        // of type 8 is told and one of another type, unless it is CT_PET, is not.
        if (!follows && distance(*actor) > BESIDE) continue;
        // The scale is told a hundredfold, so that small ones keep their digits: 0.01 appears as
        // 1.000. A 0 stands for no model.
        log("vicino al PG: vid=%d nome=%s tipo=%d char_type=%d vnum=%d livello=%d visibile=%s glb=%s scala=%.3f "
            "motion=%s",
            actor->entity_id,
            actor->entity_name,
            int(actor->entity_type),
            type,
            actor->entity_vnum,
            actor->level,
            actor->visible,
            file_name(actor->model_path()),
            actor->modello_3d ? 100 * actor->modello_3d->scale.x : 0,
            clip_of(actor->clip_player()));
    }
}
