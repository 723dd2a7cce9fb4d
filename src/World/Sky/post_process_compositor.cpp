/*
 * Turns the name of a map into a preset and writes that into the Environment: grading and sky at
 * once, colours and density of haze and ambient light over a second. Night is a preset too:
 * begin_night remembers the biome of the day, and the signal of the morning applies that again.
 * While AmbienteKalvo is active, neither a new biome nor a slide under way touches the
 * Environment. The red corners are a layer of their own and follow only set_combat_mode.
 */
#include "src/World/Sky/post_process_compositor.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/data/rgb.h"
#include "engine/platform/platform.h"
#include "engine/text/lower_case.h"
#include "engine/ui/boxes.h"
#include "src/Services/asset_io.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/Sky/day_night_cycle.h"
#include "src/World/Sky/weather_system.h"

// One row of the presets. A row with instead_of_sky hides the sky behind a plain colour, and by
// that it also keeps the night away, since begin_night asks whether the sky is shown.
struct Bioma {
    std::string_view name;
    float brightness, contrast, saturation, exposure;
    struct Ambient {
        Color color;
        float energy;
        float from_sky = 1;
    } ambient;
    struct Haze {
        Color color;
        float density;
        float height, height_density;
        std::optional<float> aerial_perspective = {};  // without one it stays
    } fog;
    WeatherType weather = WeatherType::CLEAR;
    float sky_energy = 1;
    std::optional<Color> instead_of_sky = {};
};

namespace {

using enum WeatherType;
// clang-format off
constexpr Bioma BIOMA_PRESETS[] = {
    {"default", 1.00f, 1.05f, 1.05f, 1.00f, {{0.55f, 0.60f, 0.70f}, 1.00f}, {{0.75f, 0.80f, 0.90f}, 0.008f, -5, 0.08f, 0.5f}},
    {"citta",   1.02f, 1.08f, 1.10f, 1.05f, {{0.60f, 0.65f, 0.72f}, 1.00f}, {{0.80f, 0.85f, 0.92f}, 0.006f, -5, 0.08f, 0.5f}},
    {"dungeon", 0.88f, 1.20f, 0.92f, 0.95f, {{0.25f, 0.28f, 0.38f}, 0.30f, 0.4f}, {{0.18f, 0.22f, 0.32f}, 0.025f, -50, 0}, FOGGY, 1, Color{0.04f, 0.04f, 0.06f}},
    {"deserto", 1.08f, 1.05f, 1.15f, 1.12f, {{0.85f, 0.72f, 0.48f}, 1.30f}, {{0.90f, 0.80f, 0.60f}, 0.005f, -8, 0.02f, 0.35f}},
    {"neve",    1.10f, 1.02f, 0.85f, 1.08f, {{0.72f, 0.78f, 0.88f}, 1.15f}, {{0.85f, 0.88f, 0.95f}, 0.012f, -3, 0.08f, 0.6f}, SNOW},
    {"foresta", 0.95f, 1.10f, 1.18f, 0.98f, {{0.42f, 0.55f, 0.42f}, 0.85f}, {{0.55f, 0.65f, 0.55f}, 0.015f, -2, 0.12f, 0.55f}, RAIN},
    {"lava",    1.00f, 1.15f, 1.20f, 1.05f, {{0.85f, 0.45f, 0.25f}, 1.30f}, {{0.90f, 0.35f, 0.15f}, 0.018f, -5, 0.04f, 0.4f}, ASH},
    {"notte",   0.75f, 1.15f, 0.80f, 0.85f, {{0.22f, 0.28f, 0.45f}, 0.50f, 0.4f}, {{0.15f, 0.20f, 0.35f}, 0.020f, -4, 0.1f, 0.5f}, CLEAR, 0.35f},
};
// clang-format on

// The first one that a map's name contains.
constexpr std::pair<std::string_view, const char*> BIOMES_OF_MAPS[] = {
    {"snow", "neve"},
    {"ice", "neve"},
    {"desert", "deserto"},
    {"sand", "deserto"},
    {"egypt", "deserto"},
    {"dungeon", "dungeon"},
    {"cave", "dungeon"},
    {"tower", "dungeon"},
    {"trent", "foresta"},
    {"forest", "foresta"},
    {"dawnmist", "foresta"},
    {"lava", "lava"},
    {"flame", "lava"},
    {"volcano", "lava"},
    {"kalvo2_map", "citta"},
    {"", "default"},
};

// ---- Tables of colours ----

struct ColorTables {
    std::map<std::string, std::shared_ptr<const MaterialTexture>> by_path = {};
};

// Each path is tried once and kept in the notes of the tree's root. A missing file or a picture of
// the wrong shape stays there as null, so later calls neither read the disk nor warn again. Null
// means no table.
std::shared_ptr<const MaterialTexture> color_table(std::string_view bioma) {
    if (platform.has_argument("--no-lut")) return nullptr;
    const std::string path = fill_text("Assets/Textures/LUT/lut_%s.png", bioma);
    auto& known = tree().root().notes.get_or_add<ColorTables>().by_path;
    const auto [table, is_new] = known.try_emplace(path);
    if (!is_new || !AssetIO::exists(path)) return table->second;
    table->second = make_color_table(AssetIO::load_image(path));
    if (!table->second) log_warning("[PostProcessCompositor] LUT non a striscia NxN*N: %s", path);
    return table->second;
}

// ---- The red corners ----

constexpr int ABOVE_WORLD = 10;

Picture vignette() {
    constexpr int SIZE = 64;
    constexpr float INNER = 0.4f, OUTER = 0.9f;  // parts of the screen, from its middle
    Image image(SIZE, SIZE);
    for (int y = 0; y < SIZE; ++y)
        for (int x = 0; x < SIZE; ++x) {
            // Half a pixel is added to measure from the middle of each pixel; otherwise the
            // picture would lean to one side.
            const Vec2 from_middle = (Vec2(x, y) + 0.5f) / float(SIZE) - 0.5f;
            image.set_color(x, y, {0.15f, 0, 0, glm::smoothstep(INNER, OUTER, glm::length(from_middle))});
        }
    return Picture(image);
}

}  // namespace

void PostProcessCompositor::entered() {
    // An environment given by set_environment before this point is kept.
    if (!_environment) _environment = parent()->child<Environment>();
    if (!_environment) log_warning("[PostProcessCompositor] WorldEnvironment non trovato");
    apply_bioma("default");
    auto* cycle = parent()->child<DayNightCycle>();
    if (!cycle) return;
    cycle->notte_iniziata.connect(this, &PostProcessCompositor::begin_night);
    cycle->giorno_iniziato.connect(this, [this] { apply_bioma(_by_day); });
    log_line("[PostProcessCompositor] DayNightCycle collegato");
}

void PostProcessCompositor::begin_night() {
    // Noted before "notte" takes the place of _bioma, and also where no night falls, so that the
    // morning brings back the biome that is already there.
    _by_day = _bioma;
    if (_environment && _environment->shows_sky) apply_bioma("notte");  // no night falls in a dungeon
}

// The order of the table decides when several words fit: "snow_cave" becomes "neve", because
// "snow" stands before "cave". The result is read without a test for the end, so the table needs a
// last rule that fits whatever is left.
std::string PostProcessCompositor::bioma_da_map_name(const std::string& map_name) {
    const std::string name = lower_case(map_name);
    const auto fits = [&](const auto& rule) { return name.find(rule.first) != name.npos; };
    return std::ranges::find_if(BIOMES_OF_MAPS, fits)->second;
}

void PostProcessCompositor::apply_bioma(const std::string& nome) {
    // Not even the name changes here: get_current_bioma goes on giving the biome from before.
    if (AmbienteKalvo::attivo()) return;
    const auto* bioma = std::ranges::find(BIOMA_PRESETS, nome, &Bioma::name);
    if (bioma == std::end(BIOMA_PRESETS)) {
        log_warning("[PostProcessCompositor] Bioma sconosciuto: %s", nome);
        bioma = BIOMA_PRESETS;
    }
    // Kept even without an environment, so that night and morning still know the biome.
    _bioma = bioma->name;
    if (!_environment) return;

    Finish& finish = _environment->finish;
    finish.brightness = bioma->brightness;
    finish.contrast = bioma->contrast;
    finish.saturation = bioma->saturation;
    finish.exposure = bioma->exposure;
    finish.color_table = color_table(bioma->name);
    // Two slides at once would both write haze and ambient light. The new one starts from the
    // values the old one had reached, so a change halfway does not jump.
    _passing.stop();
    _passing = pass_into(*bioma);
    if (auto* weather = parent()->child<WeatherSystem>()) weather->set_weather(bioma->weather);

    Fog& fog = _environment->fog;  // after the weather, which may have ended it
    fog.on = true;
    fog.sun_scatter = 0.2f;
    fog.height = bioma->fog.height;
    fog.height_density = bioma->fog.height_density;
    // The dungeon gives no value of its own and keeps what is there, such as the 0.3 that
    // set_weather writes when it turns to a kind with fog.
    fog.aerial_perspective = bioma->fog.aerial_perspective.value_or(fog.aerial_perspective);
    _environment->ambient_from_sky = bioma->ambient.from_sky;
    _environment->shows_sky = !bioma->instead_of_sky;
    _environment->sky_energy = bioma->sky_energy;
    // Biomes with a sky leave the old background colour alone.
    _environment->background = bioma->instead_of_sky.value_or(_environment->background);
    log_line("[PostProcessCompositor] Bioma: %s", _bioma);
}

Task PostProcessCompositor::pass_into(Bioma bioma) {
    constexpr double DURATION = 1;
    const environment before = *_environment;
    co_await slide(0, 1, DURATION, [=, this](double passed) {
        // Asked at each step, because the environment may go, or a map's own air may begin, within
        // that second.
        if (!_environment || AmbienteKalvo::attivo()) return;
        const float part = float(passed);
        _environment->fog.color = mixed(before.fog.color, bioma.fog.color, part);
        _environment->fog.density = std::lerp(before.fog.density, bioma.fog.density, part);
        _environment->ambient = mixed(before.ambient, bioma.ambient.color, part);
        _environment->ambient_energy = std::lerp(before.ambient_energy, bioma.ambient.energy, part);
    });
}

void PostProcessCompositor::set_combat_mode(bool attivo) {
    constexpr float RED = 0.6f;
    // The layer is made at the first call, fully transparent, and then kept for later fights.
    if (!_vignette)
        _vignette = add<Layer>(ABOVE_WORLD, "CombatVignette")
                        .add(picture_box{.place = fill_parent, .tint = {1, 1, 1, 0}, .picture = vignette()});
    _fading.stop();
    _fading = fade_vignette(attivo ? RED : 0);
}

Task PostProcessCompositor::fade_vignette(float intensity) {
    constexpr double DURATION = 0.4;
    const auto show = [this](double alpha) { _vignette->tint = {1, 1, 1, float(alpha)}; };
    // Starts from the tint as it is now: a fight that ends while the red is at 0.3 fades from 0.3
    // and not from the full 0.6. The fade takes the same time for a shorter way.
    co_await slide(_vignette->tint->a, intensity, DURATION, show);
}
