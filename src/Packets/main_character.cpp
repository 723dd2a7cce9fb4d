/*
 * Takes in who the player is and where he stands, and spreads it over the game state, the audio
 * and the world. The bag is emptied first, then identity and place are stored, the world is told,
 * and the skills of the quickslots are worked out again. Listeners hear of the player last, when
 * all of this is in place.
 */
#include "src/Packets/main_character.h"

#include "src/Client/game_client.h"
#include "src/Client/skill_positions.h"
#include "src/Services/audio_manager.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

// A warp tells the new place while the last map is still there.
void tell_world(GameClient& gc, const MainCharacter& p, const std::string& name) {
    WorldManager* world = gc.world_manager;
    if (!world) return;
    world->player_id = p.vid;
    // Packets count in hundredths: an x of 12345 becomes 123.45.
    world->set_player_position(float(p.x) / 100, float(p.y) / 100);
    if (world->player_node) world->player_node->set_player_data({.name = name, .race = p.race});
}

}  // namespace

void _handle_main_character(GameClient& gc, const MainCharacter& p) {
    const std::string name = p.name.empty() ? "Player" : p.name;
    gc.items.empty(ItemPlace::bag);  // the server tells what it holds after this
    if (auto* audio = service<AudioManager>()) {
        // A packet of 71 to 74 bytes names music but has no volume, and then -1 is passed.
        if (p.has_music()) audio->imposta_musica_campo(p.music, p.volume);
        if (gc.is_in_game) audio->entra_in_gioco();
    }
    gc.game_manager.set_player_data({.name = name, .id = p.vid});
    gc.game_manager.update_position(p.x / 100.0, p.y / 100.0);
    gc._player_race = p.race;
    gc._skill_group = p.skill_group;
    tell_world(gc, p, name);

    gc._quickslot_skill.clear();
    for (const QuickslotEntry& slot : gc._quickslot_data) {
        const bool skill = slot.type == QuickslotEntry::skill;
        // Slots without a skill get 0, so both lists keep the same indices.
        gc._quickslot_skill.push_back(skill ? id_skill_da_posizione(gc, slot.value) : 0);
    }
    gc.points.player_changed.emit(name, std::max(1, gc.game_manager.player_level));
}
