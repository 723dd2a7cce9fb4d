/*
 * Shows a countdown beside a boss's picture, as a text and as a clock that turns back.
 * aggiorna_timer starts the count afresh and, when the map has changed, picks the pictures by its
 * name; aggiorna_piano changes the floor and leaves the count running. Both end in show_floor,
 * which makes the control visible and has update write the time at once. update derives what is
 * left from _start and _duration, so slow frames add no error.
 */
#include "src/UI/Events/timer_dungeon.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/asset_io.h"

namespace {

constexpr Vec2 BACK = {150, 161}, CLOCK = {130, 124};  // as large as the pictures are
// 136 / 150 is about 0.907, so the height of 161 becomes about 146. Places and sizes in the
// constructor are in the pictures' own pixels until multiplied by this.
constexpr float WIDTH = 136, SHRUNK = WIDTH / BACK.x;

const std::string DEVIL = "devil_", FENRIR = "fenrir_", PREFIX = "kalvo2_";

// Which boss waits at the end, by the map's name.
const std::map<std::string, std::string> MOB = {
    {"kalvo2_map_n_flame_dungeon_01", "razador_"},
    {"kalvo2_map_n_snow_dungeon_01", "nemere_"},
    {"defensawe_hydra", "hydra_"},
    {"crystal_dungeon", "crystal_"},
    {"magic_cave_dungeon", "vespik_"},
    {"kalvo2_map_orclabyrinth", "orc_"},
    {"sahmeran_boss", "sahmeran_"},
    {"water_dungeon", "basilisk_"},
    {"kalvo2_map_spiderdungeon_03", "barones_"},
    {"kalvo2_map_dawnmist_dungeon_01", "jotun_"},
    {"kalvo2_map_skipia_dungeon_boss", "beran_"},
    {"kalvo2_map_mushroom_dungeon", "mushroom_"},
    {"kalvo2_map_demon_dungeon", "demon_"},
    {"tazmi_greendragon_map", "trex_"},
    {"kalvo2_map_nephrite_cave", "green_lion_"},
    {"kalvo2_map_n_flame_dragon", "meley_"},
    {"kalvo2_map_n_ice_dragon", "viserion_"},
    {"kalvo2_map_devilsCatacomb", "orc_"},
    {"moon_cave", FENRIR},
};

// Where each boss has his pictures in timer.png.
struct Corners {
    Vec2 back, clock;
};
// load_pictures reads this with at(), which throws on a missing key: a boss added to MOB needs a
// row here too, unless he has files of his own as FENRIR does.
const std::map<std::string, Corners> SUB = {
    {"barones_", {{450, 694}, {130, 248}}},
    {"basilisk_", {{600, 533}, {260, 248}}},
    {"beran_", {{750, 533}, {520, 124}}},
    {"crystal_", {{450, 533}, {390, 248}}},
    {"demon_", {{150, 533}, {520, 248}}},
    {DEVIL, {{0, 694}, {0, 0}}},
    {"green_lion_", {{300, 694}, {390, 0}}},
    {"hydra_", {{600, 694}, {130, 0}}},
    {"jotun_", {{750, 694}, {650, 0}}},
    {"meley_", {{0, 533}, {130, 124}}},
    {"mushroom_", {{150, 694}, {0, 124}}},
    {"nemere_", {{300, 533}, {260, 0}}},
    {"orc_", {{0, 372}, {260, 124}}},
    {"razador_", {{600, 372}, {520, 0}}},
    {"sahmeran_", {{300, 372}, {390, 124}}},
    {"trex_", {{750, 372}, {650, 248}}},
    {"vespik_", {{450, 372}, {650, 124}}},
    {"viserion_", {{150, 372}, {0, 248}}},
};

std::string boss_of(const std::string& map) {
    // The name is tried as it stands, then with the prefix: "map_n_snow_dungeon_01" becomes
    // "kalvo2_map_n_snow_dungeon_01" and finds "nemere_".
    for (const std::string& name : {map, PREFIX + map})
        if (const auto* boss = find_in(MOB, name)) return *boss;
    return DEVIL;
}

}  // namespace

TimerDungeon::TimerDungeon()
    : Control(space{
          .name = "TimerDungeon",
          .place = pinned({1, 0}),
          .min_size = BACK * SHRUNK,
          .visible = false,
      }) {
    constexpr Vec2 RING = {10, 4}, PLATE = {18, 112}, PLATE_SIZE = {114, 44};
    const auto text = [](float size, Color color) {
        return label{.font_size = size, .color = color, .align = Align::centre, .outline = 1.5f};
    };
    add(_back = picture_box{.min_size = BACK * SHRUNK});
    add(_clock = picture_box{.place = top_left(RING * SHRUNK), .min_size = CLOCK * SHRUNK, .turn = 0});
    const BoxStyle plate = {.fill = {0.09f, 0.07f, 0.06f}, .radius = 3};  // the clock's rim would cross the texts
    add(panel{
        .place = top_left((PLATE + 1.0f) * SHRUNK),
        .min_size = (PLATE_SIZE - 2.0f) * SHRUNK,
        .pointer = Pointer::ignore,
        .style = plate,
    }(column{.gap = 0}(_floor = text(14, {1, 0.831f, 0.043f}), _time = text(12, {}))));
}

void TimerDungeon::load_pictures() {
    const std::string folder = "Assets/Textures/UI/", atlas = folder + "timer.png";
    _map = _present_map();
    const std::string boss = boss_of(_map);
    if (boss == FENRIR) {
        _back->picture = folder + "game/dungeontimer/fenrir_back.png";
        _clock->picture = folder + "game/dungeontimer/fenrir_timer.png";
    } else if (AssetIO::exists(atlas)) {
        const auto& [back, clock] = SUB.at(boss);
        _back->picture = Picture(atlas, {back, BACK});
        _clock->picture = Picture(atlas, {clock, CLOCK});
    }
}

void TimerDungeon::aggiorna_timer(int piano, double secondi) {
    constexpr double LONGEST = 86'400;  // a day: the server may say "inf"
    // This comes before show_floor, which reads _map to choose between wave and floor.
    if (_present_map() != _map) load_pictures();
    // An infinite time becomes 86400 here, which keeps the conversions to int in update within
    // range.
    _duration = std::min(secondi, LONGEST);
    _start = now();
    show_floor(piano);
}

void TimerDungeon::aggiorna_piano(int piano) { show_floor(piano); }

void TimerDungeon::show_floor(int floor) {
    _floor->text = formatta(_map == "defensawe_hydra" ? "DUNGEONTIMER_WAVE" : "DUNGEONTIMER_FLOOR", floor);
    _takes_place();
    visible = true;
    // visible must be set before this, because update returns at once while the control is hidden.
    update(0);
}

void TimerDungeon::update(double) {
    if (!visible) return;
    // The extra second rounds the text up: 30.5 seconds into 90, 60.5 are left and show as 01:00,
    // and 00:00 appears once the 90 are over. Both fields are 0 if a floor is told before any
    // time, and then nothing is left.
    const double left = _duration > 0 || _start > 0 ? std::max(0.0, _duration + 1 - (now() - _start)) : 0;
    _time->text = fill_text("%02d:%02d", int(left / 60), int(std::fmod(left, 60)));
    // Within the first second more than _duration is left, 91 / 90 at the start, hence the clamp.
    // The test keeps a _duration of 0 from being divided by.
    _clock->turn = _duration > 0 ? std::clamp(float(left / _duration), 0.0f, 1.0f) : 0;
}

std::string TimerDungeon::stato() const { return fill_text("%s | %s | %s", _map, *_floor->text, *_time->text); }
