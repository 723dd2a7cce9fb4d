#include "src/World/Sky/day_night_cycle.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/data/rgb.h"
#include "engine/platform/platform.h"
#include "engine/render/frame_block.h"
#include "engine/scene/camera.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/particle_emitter.h"
#include "engine/text/numbers.h"
#include "src/World/Ground/terreno_kalvo.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/Sky/flurry.h"

namespace {

struct Light {
    float sun_pitch;  // degrees: below 0 it shines down
    float sun_energy;
    Color sun;
    float fill_energy;
    Color sky_top, sky_horizon, fog;
    float glow, ambient_energy;
};

// The phases of the day follow each other, so each begins as the one before has ended.
struct Moment {
    double begins;
    float time_of_day;  // for skies with a shader of their own
    Light light;
};
// clang-format off
constexpr Moment DAY[] = {
    {0.00, -1.0f, {10, 0.15f, {0.90f, 0.50f, 0.30f}, 0.10f, {0.12f, 0.12f, 0.20f}, {0.14f, 0.12f, 0.18f}, {0.18f, 0.15f, 0.22f}, 0.15f, 0.25f}},
    {0.05, -0.5f, {-5, 0.30f, {0.95f, 0.60f, 0.40f}, 0.10f, {0.25f, 0.20f, 0.35f}, {0.65f, 0.40f, 0.35f}, {0.55f, 0.40f, 0.35f}, 0.20f, 0.25f}},
    {0.15, 0.0f, {-30, 1.20f, {1.00f, 0.85f, 0.70f}, 0.25f, {0.35f, 0.50f, 0.78f}, {0.68f, 0.72f, 0.88f}, {0.68f, 0.75f, 0.85f}, 0.30f, 0.45f}},
    {0.40, 1.0f, {-55, 1.50f, {1.00f, 0.96f, 0.90f}, 0.30f, {0.38f, 0.55f, 0.82f}, {0.68f, 0.78f, 0.92f}, {0.70f, 0.78f, 0.88f}, 0.30f, 0.50f}},
    {0.50, 1.0f, {-30, 1.20f, {1.00f, 0.82f, 0.60f}, 0.20f, {0.35f, 0.42f, 0.65f}, {0.75f, 0.60f, 0.50f}, {0.70f, 0.55f, 0.45f}, 0.40f, 0.35f}},
    {0.60, 0.0f, {-5, 0.40f, {0.95f, 0.45f, 0.25f}, 0.08f, {0.20f, 0.15f, 0.35f}, {0.80f, 0.35f, 0.20f}, {0.50f, 0.30f, 0.25f}, 0.50f, 0.20f}},
};
constexpr Light DUSK = {-5, 0.40f, {0.40f, 0.45f, 0.60f}, 0.10f, {0.10f, 0.10f, 0.18f}, {0.12f, 0.10f, 0.16f}, {0.15f, 0.13f, 0.20f}, 0.15f, 0.25f};
constexpr Light LATE = {10, 0.15f, {0.40f, 0.45f, 0.60f}, 0.10f, {0.12f, 0.12f, 0.20f}, {0.14f, 0.12f, 0.18f}, {0.18f, 0.15f, 0.22f}, 0.15f, 0.25f};
// clang-format on
constexpr int NIGHT = int(std::size(DAY)) - 1;

int phase_at(double time) {
    const auto* next = std::ranges::upper_bound(DAY, time, {}, &Moment::begins);
    return std::max(0, int(next - DAY) - 1);
}

struct Progress {
    int phase;
    float part;  // of the phase
};
Progress progress_at(double time) {
    const int phase = phase_at(time);
    const double begin = DAY[phase].begins, end = phase == NIGHT ? 1 : DAY[phase + 1].begins;
    return {phase, float((time - begin) / (end - begin))};
}

Light mix(const Light& a, const Light& b, float part) {
    return {
        .sun_pitch = std::lerp(a.sun_pitch, b.sun_pitch, part),
        .sun_energy = std::lerp(a.sun_energy, b.sun_energy, part),
        .sun = mixed(a.sun, b.sun, part),
        .fill_energy = std::lerp(a.fill_energy, b.fill_energy, part),
        .sky_top = mixed(a.sky_top, b.sky_top, part),
        .sky_horizon = mixed(a.sky_horizon, b.sky_horizon, part),
        .fog = mixed(a.fog, b.fog, part),
        .glow = std::lerp(a.glow, b.glow, part),
        .ambient_energy = std::lerp(a.ambient_energy, b.ambient_energy, part),
    };
}

Light light_at(double time) {
    const auto [phase, part] = progress_at(time);
    if (phase != NIGHT) return mix(DAY[phase].light, DAY[phase + 1].light, part);
    Light light = mix(DUSK, LATE, part);
    light.sun_pitch = std::lerp(DUSK.sun_pitch, LATE.sun_pitch, std::min(2 * part, 1.0f));  // it sets soon
    light.sun_energy = std::lerp(DUSK.sun_energy, LATE.sun_energy, std::min(3 * part, 1.0f));
    return light;
}

// How much one sees of the moon and the stars.
float night_at(double time) {
    if (time > 0.5) return float(std::clamp((time - 0.55) / 0.1, 0.0, 1.0));
    return float(std::clamp(1 - (time - 0.02) / 0.03, 0.0, 1.0));
}

// How much lamps and windows shine: less while the sun does.
float lamps_at(double time) {
    constexpr double AT_DUSK = 0.7;
    const double at_dusk = time > 0.5 ? (time - 0.51) / 0.04 : (0.1 - time) / 0.05;
    return std::max(night_at(time), float(AT_DUSK * std::clamp(at_dusk, 0.0, 1.0)));
}

// Eyes get used to the dark: one sees where one goes. At night the picture is finished darker, which is made up for.
float least_energy(environment around, double time) {
    const float darkest = std::lerp(0.28f - 0.09f * lamps_at(time), 0.31f, night_at(time));
    around.ambient_energy = 1;
    const auto [above, below] = ambient_light(around);
    return darkest / std::max(0.01f, glm::dot((above + below) / 2.0f, Vec3(0.3f, 0.59f, 0.11f)));
}

// A light turns up and down, and keeps the side from which it comes.
void pitch(Node3D& light, float degrees) {
    const Vec3 way = -Vec3(light.transform()[2]);
    light.rotation = turn_y(std::atan2(-way.x, -way.z)) * turn_x(glm::radians(degrees));
}

// Whatever the hour, some cold light falls into a dungeon from high above, and its fires are brighter.
void light_dungeon(DirectionalLight& sun) {
    constexpr float STEEP = -65, LITTLE = 0.55f;
    pitch(sun, STEEP);
    sun.energy = LITTLE;
    sun.color = {0.72f, 0.84f, 1};
    sun.shadow.opacity = 0.6f;
}

std::shared_ptr<ShaderMaterial> shine(Vec3 light, std::vector<std::string> switches = {}) {
    auto made = make_material(shader_material{.alpha = Alpha::blended, .priority = -10, .shader = "night_sky"});
    made->switches = std::move(switches);
    made->parameters["shine"] = light;
    return made;
}

}  // namespace

DayNightCycle::DayNightCycle()
    : Node3D(node3d{.name = "DayNightCycle"}),
      _moonshine(shine({2.5f, 2.35f, 1.9f}, {"MOON"})),
      _starshine(shine({3, 3, 2.5f})) {
    _moon = add(mesh_node{
        .name = "Moon",
        .position = {-56, 24, -64},  // low over the hills, where a player's camera sees it
        .visible = false,
        .casts_shadow = false,
        .mesh = make_mesh({sphere_surface(3)}),
        .material = _moonshine,
    });
    _moonlight = add(directional_light{.name = "Moonlight", .visible = false, .color = {0.62f, 0.72f, 1}});
    _moonlight->rotation = facing({0.5f, -0.75f, 0.57f});  // from above the moon: long shadows are dear, and hide much
    _stars = add(particle_emitter{
        .name = "Stars",
        .position = {0, 50, 0},
        .visible = false,
        .casts_shadow = false,
        .mesh = make_mesh({flurry(sphere_surface(1, 4), 5, {900, 120, 900})}),
        .material = _starshine,
        .facing = Facing::own,
        .at_once = true,
        .in_world = false,
        .particles = 200,
        .lifetime = 100,
        .steps_per_second = 1,
        .box = {80, 10, 80},
        .size = {0.08f, 0.2f},
    });
}

void DayNightCycle::entered() {
    constexpr double SHORTEST = 10;
    if (const auto given = platform.argument("--day-length")) {
        durata_giorno = std::max(SHORTEST, read_number<double>(*given).value_or(durata_giorno));
        ciclo_automatico = true;
    }
    log_line("[DayNight] Ciclo giorno/notte inizializzato (durata: %.0fs)", durata_giorno);
    light_world();
}

void DayNightCycle::leaving() { shader_globals.erase("kalvo_notte"); }

void DayNightCycle::imposta_notte(bool notte) {
    ciclo_automatico = false;
    tempo = notte ? TEMPO_NOTTE : TEMPO_GIORNO_PIENO;
    _since_update = INTERVALLO_AGGIORNAMENTO;
}

void DayNightCycle::reset_time() {
    tempo = TEMPO_GIORNO_PIENO;
    _phase = -1;
    light_world();
    _update_custom_sky_time_of_day();
}

void DayNightCycle::light_again() {
    _lit_for.reset();
    _light_of_things = {};
    _phase = -1;  // so that all who follow the time hear of it, too
    _since_update = INTERVALLO_AGGIORNAMENTO;
}

void DayNightCycle::update(double delta) {
    if (ciclo_automatico) tempo = std::fmod(tempo + delta / std::max(durata_giorno, 1.0), 1);
    if (const Camera* eye = active_camera(shown_in()))
        position = eye->world_position();  // nobody comes closer to a star
    if (ciclo_automatico) light_world();
    light_things();
    _since_update += delta;
    if (_since_update < INTERVALLO_AGGIORNAMENTO) return;
    _since_update = 0;
    light_world();
    _update_custom_sky_time_of_day();

    const int earlier = std::exchange(_phase, phase_at(tempo));
    if (_phase == earlier) return;
    fase_cambiata.emit(earlier, _phase);
    if (_phase == NIGHT) notte_iniziata.emit();
    else if (earlier == NIGHT) giorno_iniziato.emit();
}

// Only for a new time: what others have changed since then, as biomes do, stays.
void DayNightCycle::light_world() {
    constexpr float GLOW = 5;  // each of as many surroundings, from small to large, has a share of it
    if (AmbienteKalvo::attivo() || in_dungeon()) return show_night_sky(0);
    if (std::exchange(_lit_for, tempo) == tempo || !parent()) return;
    const Light light = light_at(tempo);
    if (auto* sun = parent()->child<DirectionalLight>("Sole")) {
        pitch(*sun, light.sun_pitch);
        sun->energy = light.sun_energy;
        sun->color = light.sun;
    }
    if (auto* fill = parent()->child<DirectionalLight>("FillLight")) fill->energy = light.fill_energy;
    if (auto* around = parent()->child<Environment>()) {
        if (auto* sky = std::get_if<GradientSky>(&around->sky)) {
            sky->top = light.sky_top;
            sky->horizon = light.sky_horizon;
            sky->moonlit = mixed({0, 0, 0}, {0.13f, 0.20f, 0.43f}, night_at(tempo));
        }
        around->fog.color = light.fog;
        around->finish.glow.intensity = GLOW * light.glow;
        around->ambient_energy = std::max(light.ambient_energy, least_energy(*around, tempo));
    }
    show_night_sky(night_at(tempo));
}

float DayNightCycle::night_now() {
    const auto* night = find_in(shader_globals, "kalvo_notte");
    return night ? std::get<float>(*night) : 0;
}

bool DayNightCycle::in_dungeon() const {
    const auto* around = parent() ? parent()->child<Environment>() : nullptr;
    return around && !around->shows_sky;
}

void DayNightCycle::show_night_sky(float night) {
    shader_globals["kalvo_notte"] = AmbienteKalvo::attivo() ? 0 : in_dungeon() ? 1 : lamps_at(tempo);
    _moon->visible = _stars->visible = night > 0.01f;
    _moonlight->energy = 0.9f * std::max(0.0f, 2 * night - 1);  // once the sun has set
    _moonlight->visible = _moonlight->energy > 0;
    if (const auto* sun = parent()->child<DirectionalLight>("Sole")) _moonlight->shadow = sun->shadow;
    _moonshine->parameters["opacity"] = 0.9f * night;
    _starshine->parameters["opacity"] = 0.8f * night;
}

// Far hills take the sky's colour towards their tops, unless clouds hide it. Under these lamps burn by day, too.
void DayNightCycle::color_air(Environment& around) const {
    constexpr float COVERED = 3.3f;
    around.fog.above.reset();
    const auto* sky = std::get_if<GradientSky>(&around.sky);
    if (!around.shows_sky || !sky) return;
    shader_globals["kalvo_notte"] = std::max(lamps_at(tempo), sky->clouds - COVERED);
    around.fog.above = mixed(sky->top, around.fog.color, std::clamp(sky->clouds / 4, 0.25f, 1.0f));
}

// Houses, trees and ground have shaders that expect a record of the air.
void DayNightCycle::light_things() {
    auto* around = parent()->child<Environment>();
    auto* sun = parent()->child<DirectionalLight>("Sole");
    if (AmbienteKalvo::attivo() || !around || !sun) return;
    if (!around->shows_sky) {
        light_dungeon(*sun);
        show_night_sky(0);
    }
    if (_moon->visible)  // whatever the biome of the night says
        around->ambient_energy = std::max(around->ambient_energy, least_energy(*around, tempo));
    const Color light = _moonlight->visible ? _moonlight->color : sun->color;
    shader_globals["kalvo_oggetti_diffusa"] = Vec3(light.r, light.g, light.b);
    color_air(*around);
    const AmbientLight ambient = ambient_light(*around);
    const Vec3 mean = (ambient.above + ambient.below) / 2.0f;
    if (std::exchange(_light_of_things, mean) == mean) return;
    AmbienteKalvo::imposta_colore_sfondo(mean);
    const auto* ground = parent()->child<TerrainBody>("Terreno");
    if (ground && ground->materiale) ground->materiale->parameters["ambiente"] = mean;
}

void DayNightCycle::_update_custom_sky_time_of_day() {
    const auto* around = parent() ? parent()->child<Environment>() : nullptr;
    const auto* sky = around ? std::get_if<std::shared_ptr<ShaderMaterial>>(&around->sky) : nullptr;
    if (!sky || !*sky) return;
    const auto [phase, part] = progress_at(tempo);
    const float next = DAY[(phase + 1) % std::size(DAY)].time_of_day;
    (*sky)->parameters["time_of_day"] = std::lerp(DAY[phase].time_of_day, next, part);
    if (const auto* sun = parent()->child<DirectionalLight>("Sole"))
        (*sky)->parameters["sun_direction"] = -Vec3(sun->world_transform()[2]);
}
