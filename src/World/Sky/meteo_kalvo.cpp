/*
 * Keeps a list of falling drops around the player and copies it into the instances of one mesh,
 * frame by frame. imposta stores level and kind, picks the picture and starts or ends the music;
 * update then moves the old drops, adds new ones and shows them. Level 0 only stops the supply:
 * what is in the air falls on until it is erased, and then the instances are cleared. The level is
 * also the index of the table of amounts, which is why imposta clamps it.
 */
#include "src/World/Sky/meteo_kalvo.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

#include "engine/core/turn.h"
#include "engine/platform/chance.h"
#include "engine/platform/platform.h"
#include "engine/render/card.h"
#include "engine/scene/camera.h"
#include "src/Services/asset_materials.h"
#include "src/Services/audio_manager.h"
#include "src/World/Player/player.h"
#include "src/World/Sky/flurry.h"
#include "src/World/world_manager.h"

namespace {

constexpr int MOST = 3;  // a higher level is like this one
const std::string SOUNDS = "data/sound/";

// Its shader draws it by the corners of the picture.
Surface one_drop() {
    Surface drop = quad_surface({2, 2});
    std::ranges::fill(drop.positions, Vec3(0));
    return drop;
}

}  // namespace

MeteoKalvo::MeteoKalvo()
    : InstancedMesh({
          .name = "MeteoKalvo",
          .casts_shadow = false,
          .mesh = make_mesh({flurry(one_drop(), 6, {2.5f, 3, 2.5f})}),
          .material = make_material(shader_material{.alpha = Alpha::blended, .two_sided = true, .shader = "meteo_kalvo"}
          ),
      }) {
    // Drops are reckoned in places of the world, so the parent must not shift them a second time.
    follows_parent = false;
}

// The first drop is seen in the middle of the game, and no frame shall wait for it.
void MeteoKalvo::entered() {
    for (const auto& [picture, file] : {std::pair(&_rain, "rain"), std::pair(&_flakes, "snow")}) {
        *picture = AssetIO::load_texture(fill_text("Assets/Textures/Meteo/%s.png", file));
        if (*picture && card_there()) (*picture)->on_card();
    }
}

// To be called after entered has loaded the pictures, since it hands over whichever pointer is
// there at that moment. Music starts only in the tree.
void MeteoKalvo::imposta(int livello, bool neve) {
    _level = std::clamp(livello, 0, MOST);
    _snow = neve;
    auto& look = static_cast<ShaderMaterial&>(*material);
    look.parameters["tex"] = neve ? _flakes : _rain;
    look.parameters["streaks"] = neve ? 0.0f : 1.0f;
    if (in_tree()) play_music();
}

void MeteoKalvo::play_music() {
    auto* audio = service<AudioManager>();
    if (!audio) return;
    if (_level > 0) {
        if (_snow) _track = _level == MOST ? "blizzard.mp3" : "snow.mp3";
        else _track = _level == 1 ? "rain_light.mp3" : "rain.mp3";
        // The call that ends the weather may name the other kind: after snow, imposta(0, false)
        // still has to fade out the tracks of snow.
        _track_of_snow = _snow;
        audio->set_music_volume(audio->opzione_musica);
        audio->fade_in_music(SOUNDS + _track);
    } else if (!_track.empty()) {
        _track.clear();
        // Both tracks of the kind are faded, not only the last one started, as the level may have
        // changed in between.
        for (const char* track :
             {_track_of_snow ? "blizzard.mp3" : "rain.mp3", _track_of_snow ? "snow.mp3" : "rain_light.mp3"})
            audio->fade_out_music(SOUNDS + track);
    }
}

void MeteoKalvo::update(double delta) {
    thunder();
    // Without a camera nothing is shown or moved, but the list of drops stays and goes on when
    // there is a camera again.
    if (!active_camera() || (_level == 0 && _drops.empty())) return instances.clear();
    const Vec3 around = seen_from() + ahead();
    move_drops(around, float(delta));
    add_drops(around, delta);
    show_drops();
}

// Falls back on the camera without testing it, so callers make sure first that there is an active
// one.
Vec3 MeteoKalvo::seen_from() const {
    const auto* world = dynamic_cast<const WorldManager*>(parent());
    return world && world->player_node ? world->player_node->world_position() : active_camera()->world_position();
}

// Where the player looks it rains most.
Vec3 MeteoKalvo::ahead() {
    constexpr float FAR = 35;
    // The third column of the transform points backwards, hence the minus. Whoever looks straight
    // up or down has no level direction left, and the rain is then centred on him instead of
    // dividing by a length near zero.
    const Vec3 way = levelled(-Vec3(active_camera()->world_transform()[2]));
    return glm::length(way) > 0.01f ? unit(way) * FAR : Vec3(0);
}

void MeteoKalvo::move_drops(Vec3 middle, float seconds) {
    constexpr float BELOW = 5, FAR = 700;
    for (Drop& drop : _drops) drop.place += drop.velocity * seconds;
    // No limit is needed upwards, because rain and snow both get a downward speed and come to the
    // lower limit in time.
    std::erase_if(_drops, [&](const Drop& drop) {
        const Vec3 way = glm::abs(drop.place - middle);
        return drop.place.y < middle.y - BELOW || std::max(way.x, way.z) > FAR;
    });
}

// As many at any number of frames a second.
void MeteoKalvo::add_drops(Vec3 middle, double seconds) {
    constexpr double A_SIXTIETH[] = {0, 8, 16, 25}, LONGEST = 0.1;
    // Fractions are carried over: level 1 at 144 frames a second gives 3.33 drops a frame, so 3
    // are born and 0.33 waits. After a frame of a whole second level 2 adds 96 drops, not 960,
    // because of LONGEST.
    _unborn += A_SIXTIETH[_level] * 60 * std::min(seconds, LONGEST);
    // The count goes down even when the air is full, or the drops held back would all burst out
    // later.
    for (; _unborn >= 1; --_unborn)
        if (_drops.size() < MAX) _drops.push_back(new_drop(middle));
}

// Most fall close to the player.
MeteoKalvo::Drop MeteoKalvo::new_drop(Vec3 middle) const {
    constexpr float REACH = 70;
    // The distance is even along the radius and not over the area: half of the drops land within
    // 35, which is a quarter of the circle.
    const float round = random_between(0, WHOLE_TURN), away = random_between(0, REACH);
    const Vec3 aside = {std::sin(round) * away, 0, -std::cos(round) * away};
    const Vec3 place = middle + aside + UP * random_between(15, 20);
    const float size = random_between(0.25f, 0.4f);
    if (!_snow) return {place, {10, random_between(-65, -50), 0}, size};
    // Flakes sink 1.5 to 7.5 a second, and 3.5 to 17.5 at the highest level, while rain falls at
    // 50 to 65. They stay in the air far longer, so snow comes up against MAX much sooner.
    const float wild = _level == MOST ? 1.75f : 0.75f;
    // The drift depends on where the flake begins: 50 to the side along x gives 0.5 along z,
    // before wild scales it.
    const Vec3 drift = Vec3(aside.z, 0, aside.x) * 0.01f +
                       Vec3(random_between(-0.01f, 0.01f), 0, random_between(-0.01f, 0.01f));
    return {place, wild * (drift + UP * random_between(-10, -2)), size * random_between(0.2f, 0.4f)};
}

void MeteoKalvo::show_drops() {
    instances.resize(_drops.size());
    for (size_t i = 0; i < _drops.size(); ++i) {
        const Drop& drop = _drops[i];
        Mat4& place = instances[i].place;
        place = Mat4(drop.size);
        // Mat4(size) has the size in its last corner as well; this column replaces it with the 1
        // that a place needs.
        place[3] = Vec4(drop.place, 1);
        instances[i].custom = Vec4(drop.velocity, 0);
    }
}

void MeteoKalvo::thunder() {
    constexpr int AT_ONCE = 5;  // it is to be loud
    if (_level < 2 || _snow) return;
    const int second = platform.local_time(platform.unix_time()).second;
    // Thunder comes at the seconds 10, 30 and 50 of the clock. The first frame of second 10
    // changes -1 to 10 and plays; the next ones find 10 already there and stay quiet; second 11
    // sets -1 again.
    const int earlier = std::exchange(_thundered, second % 20 == 10 ? second : -1);
    auto* audio = service<AudioManager>();
    if (_thundered < 0 || _thundered == earlier || !audio || !active_camera()) return;
    const Vec3 place = seen_from() + Vec3(random_between(-1, 0), random_between(-1, 0), random_between(-1, 0));
    for (int i = 0; i < AT_ONCE; ++i) audio->suona_musica_3d(SOUNDS + "thunder1.mp3", place, "tuono");
}
