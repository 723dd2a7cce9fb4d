/*
 * Makes the character walk after a chosen actor by setting the world's click target to the place
 * where that actor stands. update() repeats this every half second, as long as the distance is
 * above 2.5. It ends when premi() names the same actor again, after 300 seconds, or when the actor
 * is gone; a vid_seguito of 0 means nobody is followed.
 */
#include "src/Client/segui_bersaglio.h"

#include <glm/geometric.hpp>

#include "src/Client/chat_manager.h"
#include "src/Client/game_client.h"
#include "src/Services/locale.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

void SeguiBersaglio::premi(u32 vid, const std::string& nome) {
    constexpr double DURATA_S = 300;
    if (vid_seguito == vid && now() < _ends_at) return stop();
    vid_seguito = vid;
    _ends_at = now() + DURATA_S;
    // With 0 the next update() acts at once, instead of waiting out the interval of the actor
    // followed before.
    _next_check = 0;
    gc.chat.system_message.emit(translated("TARGET_FOLLOW_START", nome));
    log_line("[Segui] inizio VID=%d nome=%s", vid, nome);
}

void SeguiBersaglio::stop() {
    if (vid_seguito == 0) return;
    log_line("[Segui] fine VID=%d", vid_seguito);
    vid_seguito = 0;
    gc.chat.system_message.emit(translated("TARGET_FOLLOW_STOP"));
}

void SeguiBersaglio::update(double) {
    constexpr double INTERVALLO_S = 0.5;
    constexpr float DISTANZA_MIN = 2.5f;
    if (vid_seguito == 0) return;
    if (now() >= _ends_at) return stop();
    if (now() < _next_check) return;
    _next_check = now() + INTERVALLO_S;

    WorldManager* world = gc.world_manager;
    // While world or character is missing the following only pauses; a missing target ends it.
    if (!world || !world->player_node) return;
    const Entity* ahead = world->get_entity(vid_seguito);
    if (!ahead) return stop();
    const Vec3 way = ahead->position - world->player_node->position;
    const float distance = glm::length(from_above(way));
    if (distance <= DISTANZA_MIN) return;
    world->click_target = {
        ahead->position.x,
        world->calcola_altezza_terreno(ahead->position.x, ahead->position.z),
        ahead->position.z,
    };
    world->click_moving = true;
    log_line("[Segui] muovo verso VID=%d dist=%.0f cm", vid_seguito, distance * 100);
}
