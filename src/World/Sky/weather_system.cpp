/*
 * Runs one kind of weather at a time. set_weather ends the old kind, sets the haze and the goal
 * for the clouds, and starts the falling after a delay; update then follows the player, moves the
 * clouds and counts down to lightning and puddles. The emitters are built once and only switched
 * on and off. What waits or fades is a Task kept in a member, so that a change of weather can stop
 * it. While a map has its own air, haze and clouds are left alone, but drops and lightning go on.
 */
#include "src/World/Sky/weather_system.h"

#include <algorithm>
#include <cmath>

#include "engine/core/turn.h"
#include "engine/platform/chance.h"
#include "engine/platform/platform.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/particle_emitter.h"
#include "engine/text/lower_case.h"
#include "engine/text/trim.h"
#include "src/World/Effects/decal_system.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/Sky/flurry.h"

namespace {

using enum WeatherType;

// With 0 particles nothing falls and begin is not called. With 0 drops the opacity of the material
// is left untouched.
struct Weather {
    float fog;     // its density; 0: none
    float clouds;  // see GradientSky
    double delay = 0;
    int particles = 0;
    float drops = 0;  // how much one sees of a drop
};
// The number of a WeatherType is the index here, so the rows must keep the order of that enum, and
// a new kind needs its row at the same place.
constexpr Weather KINDS[] = {
    {0, 1},                        // clear
    {0, 3.8f, 0.5, 800, 0.6f},     // rain
    {0.01f, 3.6f, 0.5, 400},       // snow
    {0.008f, 4, 0.3, 2000, 0.9f},  // storm
    {0.025f, 2},                   // fog
    {0.018f, 3.7f, 0.5, 600},      // ash
};

// Its shader draws each drop by the corners of the picture.
std::shared_ptr<Mesh> drops() {
    Surface drop = quad_surface({1, 1});
    std::ranges::fill(drop.positions, Vec3(0));
    // One particle shows 28 drops, so the 800 particles of rain look like 22400.
    return make_mesh({flurry(drop, 28, {4, 4, 4})});
}

std::shared_ptr<Material> rain_look() {
    auto look = make_material(shader_material{.alpha = Alpha::blended, .two_sided = true, .shader = "rain"});
    look->parameters["falls"] = Vec3(0.2f, -1, 0.1f);
    return look;
}

// The number of particles here is only a beginning: begin replaces it with the one from KINDS
// before anything is emitted, and does the same for snow and ash.
particle_emitter rain() {
    return {
        .name = "RainParticles",
        .casts_shadow = false,
        .mesh = drops(),
        .material = rain_look(),
        .facing = Facing::own,
        .emitting = false,
        .particles = 1000,
        .lifetime = 1.2,
        .steps_per_second = 30,
        .box = {30, 0.5f, 30},
        .direction = {0.15f, -1, 0},
        .spread = 3,
        .speed = {20, 28},
        .size = {1, 1.7f},
        .gravity = {0, -30, 0},
        .color = {0.7f, 0.75f, 0.85f, 0.6f},
    };
}

particle_emitter snow() {
    return {
        .name = "SnowParticles",
        .casts_shadow = false,
        .mesh = make_mesh({flurry(sphere_surface(0.3f, 5), 14, {25, 20, 25})}),
        .material = make_material(standard_material{
            .alpha = Alpha::blended,
            .color = {1, 1, 1, 0.85f},
            .lit = false,
            .near_fade = {4, 13},
        }),
        .facing = Facing::own,
        .emitting = false,
        .particles = 500,
        .lifetime = 4,
        .steps_per_second = 20,
        .box = {25, 0.5f, 25},
        .direction = {0, -1, 0},
        .spread = 15,
        .speed = {1.5f, 4},
        .size = {0.08f, 0.18f},
        .gravity = {0, -1.5f, 0},
        .turbulence = {.strength = 2, .scale = 0.5f},
        .color = {0.95f, 0.97f, 1, 0.85f},
    };
}

particle_emitter ash() {
    return {
        .name = "AshParticles",
        .casts_shadow = false,
        .mesh = make_mesh({flurry(sphere_surface(0.4f, 4), 14, {25, 25, 25})}),
        .material = make_material(standard_material{
            .alpha = Alpha::blended,
            .color = {0.3f, 0.25f, 0.22f, 0.7f},
            .lit = false,
            .emission = {0.8f, 0.35f, 0.1f},
            .emission_energy = 0.4f,
            .near_fade = {3, 7},
        }),
        .facing = Facing::own,
        .emitting = false,
        .particles = 600,
        .lifetime = 6,
        .steps_per_second = 20,
        .box = {35, 1, 35},
        .direction = {0.2f, -1, 0.1f},
        .spread = 25,
        .speed = {0.8f, 2.5f},
        .size = {0.06f, 0.14f},
        .gravity = {0.5f, -1, 0.3f},
        .turbulence = {.strength = 3, .scale = 0.8f, .speed = {0.5f, 0, 0.4f}},
        .color = {0.25f, 0.22f, 0.2f, 0.75f},
    };
}

}  // namespace

// Emitters and lamp hang below this node, so moving it above the player in update takes them all
// along. The lamp stays in place with energy 0 and is dark between flashes.
WeatherSystem::WeatherSystem() : Node3D(node3d{.name = "WeatherSystem"}) {
    _rain = add(rain());
    _snow = add(snow());
    _ash = add(ash());
    _lightning = add(lamp{.name = "LightningLight", .color = {0.85f, 0.9f, 1}, .energy = 0, .range = 200});
}

void WeatherSystem::set_weather(WeatherType kind) {
    // Asking again for the same weather does not start it anew. A new system is already CLEAR, so
    // setting CLEAR first changes nothing.
    if (kind == _kind) return;
    _kind = kind;
    // A begin that still waits for its delay would otherwise switch on an emitter for weather that
    // is already over.
    _beginning.stop();
    const size_t number = size_t(kind);
    if (number >= std::size(KINDS)) return;
    const Weather& weather = KINDS[number];
    if (Environment* around = air()) {
        around->fog.on = weather.fog > 0;
        if (around->fog.on) {
            around->fog.density = weather.fog;
            around->fog.aerial_perspective = 0.3f;
        }
    }
    cover_sky(weather.clouds);
    for (ParticleEmitter* falling : children<ParticleEmitter>()) falling->emitting = false;
    _flashing.stop();
    // A flash stopped halfway leaves the lamp glowing, so it is put out by hand.
    _lightning->energy = 0;
    if (weather.particles > 0) _beginning = begin();
    // The first flash comes 1.3 to 5.3 seconds after the storm is set, never before its rain has
    // begun.
    if (kind == STORM) _to_flash = weather.delay + random_between(1, 5);
}

// What fell before is left in the air, and falls on.
Task WeatherSystem::begin() {
    const Weather& weather = KINDS[size_t(_kind)];
    co_await seconds(weather.delay);
    // Rain and storm share one emitter, which is why number and opacity are set each time: after a
    // storm with 2000 and 0.9, rain goes back to 800 and 0.6.
    ParticleEmitter& falling = _kind == SNOW ? *_snow : _kind == ASH ? *_ash : *_rain;
    falling.particles = weather.particles;
    falling.emitting = true;
    // The cast holds only for the rain emitter, as snow and ash have a standard material. Their
    // rows in KINDS must therefore keep drops at 0.
    if (weather.drops > 0) static_cast<ShaderMaterial&>(*falling.material).parameters["opacity"] = weather.drops;
}

void WeatherSystem::move_clouds(float seconds) const {
    constexpr float PER_SECOND = 0.8f;
    Environment* around = air();
    auto* sky = around ? std::get_if<GradientSky>(&around->sky) : nullptr;
    // Steps toward the goal without passing it: from 1 to the 3.8 of rain takes 3.5 seconds. A sky
    // of another type has no clouds to move.
    if (sky) sky->clouds += std::clamp(_clouds - sky->clouds, -PER_SECOND * seconds, PER_SECOND * seconds);
}

Environment* WeatherSystem::air() const { return AmbienteKalvo::attivo() ? nullptr : environment_of(shown_in()); }

void WeatherSystem::update(double delta) {
    constexpr float ABOVE_PLAYER = 20;
    constexpr double PUDDLES_EVERY = 8;
    if (_player) position = _player->world_position() + UP * ABOVE_PLAYER;
    move_clouds(float(delta));
    // The countdown stands inside the condition and runs only in a storm. The shortest pause of 3
    // seconds is well above the 0.46 that the longest flash takes, so flashes do not cut each
    // other off.
    if (_kind == STORM && (_to_flash -= delta) <= 0) {
        _to_flash = random_between(3, 12);
        _flashing = flash();
    }
    // Counts only while it rains. The first puddles come after 10 seconds of rain, and a dry spell
    // halts the count without resetting it.
    if ((_kind == RAIN || _kind == STORM) && (_to_puddles -= delta) <= 0) {
        _to_puddles = PUDDLES_EVERY;
        lay_puddles();
    }
}

Task WeatherSystem::flash() {
    co_await shine(random_between(3, 8), 0.05, 0.15);
    // About four flashes in ten flicker a second time, mostly weaker and shorter.
    if (platform.random() >= 0.4) co_return;
    co_await seconds(0.1);
    co_await shine(random_between(2, 5), 0.04, 0.12);
}

Task WeatherSystem::shine(float brightest, double rises, double falls) {
    const auto show = [this](double energy) { _lightning->energy = float(energy); };
    co_await slide(0, brightest, rises, show);
    co_await slide(brightest, 0, falls, show);
}

void WeatherSystem::lay_puddles() {
    constexpr int COUNT = 6;
    auto* decals = parent()->child<DecalSystem>();
    if (!_player || !decals) return;
    for (int i = 0; i < COUNT; ++i) {
        // At least 5 away, so that no puddle appears right under the player.
        const float round = random_between(0, WHOLE_TURN), away = random_between(5, 20);
        const Vec3 place = _player->world_position() + Vec3(std::cos(round), 0, std::sin(round)) * away;
        Decal* puddle = decals->spawn_decal("crack", place, 0.8f);
        if (!puddle) continue;
        puddle->color = {0.2f, 0.35f, 0.55f, 0.75f};
        puddle->emission_energy = 0.4f;
    }
}

// Case and outer blanks do not matter, but the whole word must fit: " Snow " works and "snowy"
// gives the usage line. Ash cannot be asked for here. The answer is the same when that weather
// already reigns.
std::string WeatherSystem::handle_weather_command(const std::string& args) {
    struct Wish {
        std::string_view word;
        WeatherType kind;
        const char* answer;
    };
    constexpr Wish WISHES[] = {
        {"rain", RAIN, "Meteo: pioggia"},
        {"snow", SNOW, "Meteo: neve"},
        {"storm", STORM, "Meteo: temporale"},
        {"clear", CLEAR, "Meteo: sereno"},
        {"foggy", FOGGY, "Meteo: nebbia"},
        {"fog", FOGGY, "Meteo: nebbia"},
    };
    const auto* wish = std::ranges::find(WISHES, lower_case(trimmed(args)), &Wish::word);
    if (wish == std::end(WISHES)) return "Uso: /weather rain|snow|storm|clear|foggy";
    set_weather(wish->kind);
    return wish->answer;
}
