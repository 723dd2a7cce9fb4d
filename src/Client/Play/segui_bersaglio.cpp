/*
 * Follows a chosen player by starting a walk to him whenever he gets too far ahead. premi() sets
 * whom and until when, update() steers the walk and looks twice a second whether a new one is
 * needed, and stop() ends it, also when the time is up or he can't be found.
 */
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
    // The same player again within the time means stop; another one takes his place and gets the
    // full time.
    if (vid_seguito == vid && now() < _ends_at) return stop();
    vid_seguito = vid;
    _ends_at = now() + DURATA_S;
    // The next update() looks at once and doesn't wait half a second.
    _next_check = 0;
    gc.chat.system_message.emit(translated("TARGET_FOLLOW_START", nome));
    log_line("[Segui] inizio VID=%d nome=%s", vid, nome);
}

void SeguiBersaglio::stop() {
    // Without anybody to follow there is no message, so stop() may be called twice.
    if (vid_seguito == 0) return;
    log_line("[Segui] fine VID=%d", vid_seguito);
    vid_seguito = 0;
    gc.chat.system_message.emit(translated("TARGET_FOLLOW_STOP"));
}

// Nobody steps on a friend's toes.
void SeguiBersaglio::update(double) {
    constexpr double INTERVALLO_S = 0.5;
    constexpr float DISTANZA_MIN = 2.5f;
    if (vid_seguito == 0) return;
    if (now() >= _ends_at) return stop();
    WorldManager* world = gc.world_manager;
    if (!world || !world->player_node) return;
    const Entity* ahead = world->get_entity(vid_seguito);
    const float distance = ahead ? glm::distance(from_above(gc.player()->position), from_above(ahead->position)) : 0;
    // He halts 1 metre behind one who moves, or 1.8 behind one who stands. A new walk starts only
    // beyond 2.5, so he doesn't start and halt in turns at one distance.
    if (ahead && _walk.follow(*ahead) && distance <= (ahead->is_moving ? 1 : 1.8f)) _walk.stop();
    if (now() < _next_check) return;
    _next_check = now() + INTERVALLO_S;
    if (!ahead) return stop();
    if (_walk.goes_on() || distance <= DISTANZA_MIN) return;
    _walk = world->walk_to(ahead->position);
    log_line("[Segui] muovo verso VID=%d dist=%.0f cm", vid_seguito, distance * METRE);
}
