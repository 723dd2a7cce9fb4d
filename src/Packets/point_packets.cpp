/*
 * Takes in what the server tells of points: a full list replaces all that are stored, while a
 * single change may show an effect on its actor.
 */
#include "src/Packets/point_packets.h"

#include "src/Client/game_client.h"

void _handle_character_points(GameClient& gc, const CharacterPoints& p) { gc.points.set_all(p.values()); }

void _handle_point_change(GameClient& gc, const PointChange& p) {
    if (p.point == POINT_LEVEL) gc.effect_on_actor.emit(p.vid, effects::LEVEL_UP);
    if (p.point == POINT_LEVEL_STEP) gc.effect_on_actor.emit(p.vid, effects::LEVEL_STEP);
    const u32 own_vid = gc.game_manager.player_id;
    // Other actors' changes stop at the effects above. The test for 0 keeps a packet with vid 0
    // from matching while no own id is known.
    if (own_vid != 0 && p.vid == own_vid) gc.points.set(p.point, p.value);
}
