#include "src/World/shader_warmup.h"

#include "engine/core/log.h"
#include "engine/files/resources.h"
#include "engine/render/card.h"
#include "engine/render/scene.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/view3d.h"
#include "src/World/render_config.h"

namespace {

const std::vector<shader_material> SHADERS = {
    {.shader = "terreno_kalvo", .switches = {"LAYERS", "NORMALS"}},
    {.alpha = Alpha::blended, .two_sided = true, .shader = "acqua_kalvo"},
    {.shader = "personaggio_kalvo"},
    {.alpha = Alpha::cut_out, .two_sided = true, .shader = "personaggio_kalvo"},
    {.shader = "oggetto_kalvo_ombre"},
    {.alpha = Alpha::cut_out, .two_sided = true, .shader = "oggetto_kalvo_ombre"},
    {.two_sided = true, .shader = "oggetto_kalvo_ombre", .switches = {"STEPS_ASIDE"}},
    {.alpha = Alpha::cut_out, .two_sided = true, .shader = "foglie_alberi"},
    {.alpha = Alpha::cut_out, .two_sided = true, .shader = "foglie_alberi", .switches = {"WHOLE_TREE"}},
    {.alpha = Alpha::cut_out, .two_sided = true, .shader = "erba_kalvo"},
    {.alpha = Alpha::added, .two_sided = true, .shader = "scia_kalvo"},
    {.alpha = Alpha::added, .two_sided = true, .shader = "particella_kalvo"},
    {.alpha = Alpha::blended, .shader = "decal"},
    {.alpha = Alpha::blended, .two_sided = true, .shader = "meteo_kalvo"},
    {.alpha = Alpha::blended, .shader = "night_sky"},
};

const standard_material FALLING = {.alpha = Alpha::blended, .lit = false, .near_fade = {0.5f, 1}};  // rain and snow

// Some cards prepare each shader anew for another number of samples, and for a picture that is finished in another way,
// as it is under an open sky. The presets differ in samples, and in their last steps.
struct Round {
    QualityPreset preset;
    Finish::Tones tones;
    bool with_things;
};
std::vector<Round> rounds() {
    std::vector<Round> all;
    for (const auto tones : {Finish::Tones::linear, Finish::Tones::filmic}) {
        int samples = 0;
        for (int preset = 0; preset <= int(QualityPreset::ULTRA); ++preset) {
            ViewSettings settings = {.plain = main_view.plain};
            RenderConfig::put(QualityPreset(preset), settings);
            const bool others = std::exchange(samples, settings.used_samples()) != settings.used_samples();
            all.push_back({QualityPreset(preset), tones, others});
        }
    }
    return all;
}

// One of each kind, under all names that the shaders have for it: a driver may make a shader for the kind, too.
ShaderValues small_pictures() {
    const Image image(4, 4);
    const auto picture = std::make_shared<MaterialTexture>(image);
    const std::vector layers = {image, image};
    const TextureLook directions = {.mipmaps = true, .repeats = true}, numbers = {.smooth = false};
    const TextureLook particles = {.srgb = true, .mipmaps = true};
    return {
        {"tex", picture},
        {"erba", picture},
        {"composita", picture},
        {"frames", std::make_shared<MaterialTexture>(layers, particles)},
        {"layer_tex", std::make_shared<MaterialTexture>(layers)},
        {"normal_tex", std::make_shared<MaterialTexture>(layers, directions)},
        {"tile_map", std::make_shared<MaterialTexture>(Image(4, 4, Pixels::one8), numbers)},
    };
}

// Figures have bones, everything else has none.
std::shared_ptr<const Mesh> small_thing(bool with_bones) {
    Surface surface = quad_surface({1, 1});
    if (with_bones) {
        surface.bones.resize(4 * surface.positions.size());
        surface.weights.resize(4 * surface.positions.size(), 0.25f);
    }
    return make_mesh({std::move(surface)});
}

}  // namespace

void ShaderWarmup::entered() {
    if (card_there()) warm_up();
}

Task ShaderWarmup::warm_up() {
    // A driver may make a shader for each kind of size: no preset makes a power of two of this one.
    View3D& view = add(view3d{.settings = {.size = {22, 14}, .plain = main_view.plain}}(
        camera{.position = {0, 0, 2}},
        directional_light{.rotation = turn_x(-0.8f), .shadow = {.on = true}}  // from above, or it throws none
    ));
    Environment& around = view.add(environment{.finish = {.color_table = make_color_table(Image(16, 4))}});
    MeshNode& thing = view.add(mesh_node{});
    const ShaderValues pictures = small_pictures();
    warm_up_last_steps();
    int warmed = 0;
    for (const Round& round : rounds()) {
        RenderConfig::put(round.preset, view.settings);
        view.settings.shadow_pixels = main_view.shadow_pixels;  // they have one place for all views
        around.finish.tones = round.tones;
        if (round.tones == Finish::Tones::filmic) around.sky = GradientSky{.clouds = 1};
        else around.sky = {};
        thing.mesh = nullptr;
        view.texture();
        co_await next_frame();
        if (!round.with_things) continue;
        thing.material = make_material(FALLING);
        for (const Surface& drops : {quad_surface({1, 1}), sphere_surface(0.1f, 32)}) {
            thing.mesh = make_mesh({drops});
            view.texture();
            co_await next_frame();
        }
        warmed = 0;
        for (const shader_material& one : SHADERS) {
            if (!resources.exists("Shaders/" + one.shader + ".glsl")) continue;
            ++warmed;
            thing.mesh = small_thing(one.shader == "personaggio_kalvo");
            const auto material = make_material(one);
            material->parameters = pictures;
            thing.material = material;
            // Solid things are mixed with what is behind them while they fade.
            for (const float transparency : {0.5f, 0.0f}) {
                if (transparency > 0 && one.alpha >= Alpha::blended) continue;
                thing.transparency = transparency;
                view.texture();
                co_await next_frame();
            }
        }
    }
    log_line("[ShaderWarmup] Pre-compilati %d/%d shader custom", warmed, SHADERS.size());
    view.free();
}
