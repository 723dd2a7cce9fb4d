#include "src/World/shader_warmup.h"

#include <algorithm>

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

// Some drivers prepare a shader anew for meshes that know something else of their corners, so each kind of thing has
// one like those of the game.
Surface usual_thing() { return quad_surface({1, 1}); }
Surface figure() {
    Surface surface = usual_thing();
    surface.bones.resize(4 * surface.positions.size());
    surface.weights.resize(4 * surface.positions.size(), 0.25f);
    return surface;
}
Surface house() {
    Surface surface = usual_thing();
    surface.colors.resize(surface.positions.size(), Vec4(1));
    return surface;
}
Surface leaves() {
    Surface surface = usual_thing();
    surface.uv2 = surface.uv;
    return surface;
}
Surface effect() {
    Surface surface = usual_thing();
    surface.normals.clear();
    return surface;
}

struct Kind {
    shader_material look;
    Surface (*mesh)() = usual_thing;
    bool fades = true, casts_shadow = true;
};

// Likewise for pictures whose sides are no powers of two, as of houses and trees from afar, or that don't repeat.
std::vector<Kind> kinds() {
    const auto picture = [](int width, int height, TextureLook look = MaterialTexture::PICTURE) {
        return std::make_shared<MaterialTexture>(Image(width, height), look);
    };
    const auto cut_out = [](std::string shader, std::vector<std::string> switches = {}, ShaderValues own = {}) {
        return shader_material{
            .alpha = Alpha::cut_out,
            .two_sided = true,
            .shader = std::move(shader),
            .switches = std::move(switches),
            .parameters = std::move(own),
        };
    };
    // See GroundLooks; in shadows it is always the whole one.
    const auto ground = [](shader_material whole, std::initializer_list<std::string> own) {
        whole.switches.insert(whole.switches.end(), own);
        return Kind{.look = std::move(whole), .fades = false, .casts_shadow = own.size() == 0};
    };
    const shader_material dry = {.shader = "terreno_kalvo", .switches = {"LAYERS", "NORMALS"}, .when_simple = {"FLAT"}};
    const shader_material wet = {.shader = "terreno_kalvo", .switches = {"LAYERS", "WET", "NORMALS"}};
    const ShaderValues of_house = {{"tex", picture(4, 3)}};
    const ShaderValues of_tree = {{"composita", picture(3, 3, {.srgb = true, .mipmaps = true})}};
    const ShaderValues of_effect = {{"frames", std::make_shared<MaterialTexture>(std::vector{Image(4, 4)})}};
    return {
        ground(dry, {}),
        ground(dry, {"EVEN"}),
        ground(dry, {"NEAR"}),
        ground(dry, {"NEAR", "EVEN"}),
        ground(dry, {"AFAR", "EVEN"}),
        ground(wet, {}),
        ground(wet, {"EVEN"}),
        ground(wet, {"NEAR"}),
        ground(wet, {"NEAR", "EVEN"}),
        {{.alpha = Alpha::blended, .two_sided = true, .shader = "acqua_kalvo"}},
        {{.shader = "personaggio_kalvo"}, figure},
        {cut_out("personaggio_kalvo"), figure},
        {{.shader = "oggetto_kalvo_ombre"}},
        {{.shader = "oggetto_kalvo_ombre", .parameters = of_house}, house},
        {cut_out("oggetto_kalvo_ombre", {}, of_house), house},
        {{.two_sided = true, .shader = "oggetto_kalvo_ombre", .switches = {"PLANT"}}},
        {cut_out("oggetto_kalvo_ombre", {"PLANT"}, of_house)},
        {cut_out("foglie_alberi"), leaves},
        {cut_out("foglie_alberi", {"WHOLE_TREE"}, of_tree), leaves},
        {.look = cut_out("erba_kalvo"), .casts_shadow = false},
        {{.alpha = Alpha::added, .two_sided = true, .shader = "scia_kalvo"}},
        {{.alpha = Alpha::added, .two_sided = true, .shader = "particella_kalvo"}},
        {{.alpha = Alpha::added, .two_sided = true, .shader = "mesh_effetto_kalvo", .parameters = of_effect}, effect},
        {{.alpha = Alpha::blended, .shader = "decal"}},
        {{.alpha = Alpha::blended, .two_sided = true, .shader = "meteo_kalvo"}},
        {{.alpha = Alpha::blended, .two_sided = true, .shader = "rain"}},
        {{.alpha = Alpha::blended, .shader = "night_sky"}},
        {{.alpha = Alpha::blended, .shader = "night_sky", .switches = {"MOON"}}},
    };
}

const standard_material FALLING = {.alpha = Alpha::blended, .lit = false, .near_fade = {0.5f, 1}};  // snow and ashes

// Some cards prepare each shader anew for another number of samples, and for a picture that is finished in another way,
// as it is under an open sky. The presets differ in samples, and in their last steps.
struct Round {
    QualityPreset preset;
    int samples;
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
            all.push_back({QualityPreset(preset), samples, tones, others});
        }
    }
    // First what the player needs who soon enters a world.
    std::ranges::stable_partition(all, [](const Round& one) { return one.samples == main_view.used_samples(); });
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
        {"from_afar", std::make_shared<MaterialTexture>(image, particles)},
        {"strokes", std::make_shared<MaterialTexture>(image, directions)},
        {"normal_tex", std::make_shared<MaterialTexture>(layers, directions)},
        {"tile_map", std::make_shared<MaterialTexture>(Image(4, 4, Pixels::one8), numbers)},
    };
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
    const std::vector<Kind> all_kinds = kinds();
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
        thing.mesh = make_mesh({usual_thing()});
        view.texture();
        co_await next_frame();
        warmed = 0;
        for (const auto& [look, mesh, fades, casts_shadow] : all_kinds) {
            if (!resources.exists("Shaders/" + look.shader + ".glsl")) continue;
            ++warmed;
            thing.mesh = make_mesh({mesh()});
            const auto material = make_material(look);
            material->parameters.insert(pictures.begin(), pictures.end());  // besides its own
            thing.material = material;
            thing.casts_shadow = casts_shadow;
            // Solid things are mixed with what is behind them while they fade.
            for (const float transparency : {0.5f, 0.0f}) {
                if (transparency > 0 && (!fades || look.alpha >= Alpha::blended)) continue;
                thing.transparency = transparency;
                view.texture();
                co_await next_frame();
            }
        }
    }
    log_line("[ShaderWarmup] Pre-compilati %d/%d shader custom", warmed, all_kinds.size());
    view.free();
}
