// Who the player is in the game, his points, and what works on him.
#include <limits>

#include "src/Client/Play/quickslots.h"
#include "src/Client/game_client.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Packets/subjects.h"
#include "src/Services/audio_manager.h"
#include "src/Services/metre.h"
#include "src/UI/Character/character_status_ui.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

// The server raises what he spends a point on, and tells the new values.
void CharacterStatusUI::wire(GameClient& gc) {
    stat_point_allocated.connect(this, [&gc](int stat_type) {
        const std::map<int, std::string> names = {
            {POINT_ST, "st"},
            {POINT_DX, "dx"},
            {POINT_HT, "ht"},
            {POINT_IQ, "iq"}};
        gc.network_manager.send_chat("/stat " + names.at(stat_type));
    });
    const auto show = [this, &gc] { update_data(gc.points.status()); };
    gc.points.status_changed.connect(this, show);
    show();
}

namespace {

const WindowId CHARACTER_WINDOW = {"character", Key::c, &Windows::character_status_ui};

// Comes before the first map, and again before each other one.
struct MainCharacter : Packet<46> {  // opcodes 113, 137 and 138; how long it is, says what it tells
    u32 vid = at(1);
    u16 race = at(5);
    std::string name = text(7, 25);
    bool has_music() const { return length() >= 71; }
    std::string music = has_music() ? text(32, 25) : "";
    f32 volume = length() >= 75 ? f32(at(57)) : -1;

    size_t rest = length() >= 75 ? 61 : has_music() ? 57 : 32;
    i32 x = at(rest);
    i32 y = at(rest + 4);
    u8 empire = at(rest + 12);
    u8 skill_group = at(rest + 13);
};

// Whoever comes back still waits for his skills, and nobody waits for another's.
void end_waits_of_others(GameClient& gc, const std::string& name) {
    if (name == gc.game_manager.player_name) return;
    for (const int skill : gc.skills.cooling()) gc.skills.start_cooldown(skill, 0);
}

void _handle_main_character(GameClient& gc, const MainCharacter& p) {
    const std::string name = p.name.empty() ? "Player" : p.name;
    end_waits_of_others(gc, name);
    gc.items.empty(ItemPlace::bag);  // the server tells what it holds after this,
    gc.segni_mappa.clear();          // and who is on the map
    if (auto* audio = service<AudioManager>()) {
        if (p.has_music()) audio->imposta_musica_campo(p.music, p.volume);
        if (gc.is_in_game) audio->entra_in_gioco();
    }
    if (!gc.is_own(p.vid)) {
        gc.forget_vids();
        gc.party.unlink_all();
    }
    gc.game_manager.set_player_data(name, p.vid);
    gc.game_manager.update_position(p.x / double(METRE), p.y / double(METRE));
    gc._player_race = p.race;
    gc._skill_group = p.skill_group;
    if (gc.world_manager)  // a warp tells the new place while the last map is still there
        gc.world_manager->spawn_player(p.vid, float(p.x) / METRE, float(p.y) / METRE, {.name = name, .race = p.race});
    gc.quickslots.show_all();  // which skill stands at which place is known only now
    gc.points.player_changed.emit(name, std::max(1, gc.points.level()));
}

// ---- His points ----

struct CharacterPoints : Packet<73> {  // shorter ones hold only the first points
    std::vector<i64> values = pieces<i64>(1);
};
void _handle_character_points(GameClient& gc, const CharacterPoints& p) { gc.points.set_all(p.values); }

struct PointChange : Packet<25> {
    u32 vid = at(4);  // also of others, whose level rises
    u8 point = at(8);
    i64 value = at(17);
};
void _handle_point_change(GameClient& gc, const PointChange& p) {
    if (p.point == POINT_LEVEL) gc.effect_on_actor.emit(p.vid, effects::LEVEL_UP);
    if (p.point == POINT_LEVEL_STEP) gc.effect_on_actor.emit(p.vid, effects::LEVEL_STEP);
    if (gc.is_own(p.vid)) gc.points.set(p.point, p.value);
}

struct KillLog : Packet<37> {
    std::vector<i32> counters = pieces<i32>(1);
};
void _handle_kill_log(GameClient& gc, const KillLog& p) { gc._kill_log = p.counters; }

// ---- What works on him for a while ----

struct AffectAdd : Packet<22> {
    u32 type = at(1);
    u32 seconds = at(14);
};
void _handle_affect_add(GameClient& gc, const AffectAdd& p) {
    constexpr u32 MOST = std::numeric_limits<int>::max();
    gc.affects.add(int(p.type), int(std::min(p.seconds, MOST)));
}

struct AffectRemove : Packet<6> {
    u32 type = at(1);
};
void _handle_affect_remove(GameClient& gc, const AffectRemove& p) { gc.affects.remove(int(p.type)); }

}  // namespace

const PacketSubject CHARACTER = {
    {GC_CHARACTER_POINTS, _handle_character_points},
    {GC_CHARACTER_POINT_CHANGE, _handle_point_change},
    {GC_KILL_LOG, _handle_kill_log},
    {GC_MAIN_CHARACTER, _handle_main_character},
    {GC_AFFECT_ADD, _handle_affect_add},
    {GC_AFFECT_REMOVE, _handle_affect_remove},
    {GC_MAIN_CHARACTER3_BGM, _handle_main_character},
    {GC_MAIN_CHARACTER4_BGM_VOL, _handle_main_character},
};
