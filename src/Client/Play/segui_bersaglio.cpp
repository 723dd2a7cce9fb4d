#include "src/Client/Play/segui_bersaglio.h"

#include <glm/geometric.hpp>

#include "src/Client/chat_manager.h"
#include "src/Client/game_client.h"
#include "src/Services/locale.h"
#include "src/Services/metre.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

void SeguiBersaglio::premi(u32 vid, const std::string& nome) {
    constexpr double DURATA_S = 300;
    if (vid_seguito == vid && now() < _ends_at) return stop();
    vid_seguito = vid;
    _ends_at = now() + DURATA_S;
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
    if (vid_seguito == 0) return;
    if (now() >= _ends_at) return stop();
    WorldManager* world = gc.world_manager;
    const bool there = world && world->player_node;
    const Entity* ahead = there ? world->get_entity(vid_seguito) : nullptr;
    _walks &= there && world->click_moving;
    if (_walks && ahead) stop_beside(*ahead);
    if (now() < _next_check || !there) return;
    if (ahead) go_after(*ahead);
    else stop();
}

// Nobody steps on a friend's toes, and who is about to reach the place where that one was looks up earlier.
void SeguiBersaglio::stop_beside(const Entity& ahead) {
    constexpr float SOON = 1;
    const float beside = ahead.is_moving ? 1 : 1.8f;
    WorldManager& world = *gc.world_manager;
    const Vec2 own = from_above(world.player_node->position);
    if (glm::distance(own, from_above(ahead.position)) <= beside) world.click_moving = _walks = false;
    else if (glm::distance(own, from_above(world.click_target)) <= SOON) _next_check = 0;
}

void SeguiBersaglio::go_after(const Entity& ahead) {
    constexpr double INTERVALLO_S = 0.5;
    constexpr float DISTANZA_MIN = 2.5f;
    _next_check = now() + INTERVALLO_S;
    const float distance = glm::distance(from_above(gc.player()->position), from_above(ahead.position));
    if (!_walks && distance <= DISTANZA_MIN) return;
    _way.walk_to(*gc.world_manager, ahead.position);
    _walks = true;
    log_line("[Segui] muovo verso VID=%d dist=%.0f cm", vid_seguito, distance * METRE);
}
