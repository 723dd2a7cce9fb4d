/*
 * Shows a short text above the player's head for a few seconds.
 */
#include "src/World/Ground/coda_info.h"

#include "src/Chat/testi_gioco.h"
#include "src/Services/touch_ui.h"
#include "src/World/Actors/etichetta_nome.h"
#include "src/World/Player/player.h"

void _coda_info(Player& player, std::string_view chiave) {
    constexpr float ABOVE_FEET = 2.8f, METRES_A_PIXEL = 0.004f;
    constexpr double READING_TIME = 5;
    const std::string NAME = "CodaInfo";
    // A new notice replaces the one still showing, so two never overlap.
    if (Node* last = player.child(NAME)) last->free();
    Label3D& notice = player.add(label3d{
        .name = NAME,
        .position = {0, ABOVE_FEET, 0},
        .text = testo(chiave),
        .font = {.size = 22},
        .look = {.color = {1, 0.785f, 0.785f}, .outline = 5, .outline_color = {0.1f, 0, 0}},
        .sign = {.pixel_size = METRES_A_PIXEL, .reads_depth = false},
    });
    if (is_touch_ui() && player.name_label) stile_detto_touch(notice, *player.name_label);
    // The wait hangs on the notice itself, since the callback refers to it and a newer notice may
    // free it sooner.
    notice.after(READING_TIME, [&notice] { notice.free(); });
}
