/*
 * Loads models and gives their surfaces the materials of this world, and makes balls and lamps for
 * effects. converted_object() and building() both load a scene and send its meshes through
 * dress(), each with its own function that picks the material; if loading fails they return null.
 * For effects, a path is first turned into a kind by KINDS_OF_PATHS, and the kind then finds its
 * row in PLACEHOLDERS. The ball that replaces an effect and the light that goes with a played one
 * share that row.
 */
#include "src/World/Objects/object_models.h"

#include <algorithm>
#include <optional>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/scene/light.h"
#include "engine/text/lower_case.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_materials.h"
#include "src/Services/content_table.h"
#include "src/Services/metre.h"
#include "src/Services/scene_cache.h"
#include "src/World/Objects/night_light.h"
#include "src/World/Objects/shaft_of_sunlight.h"
#include "src/World/materiali_kalvo.h"
#include "src/World/render_layers.h"

namespace {

constexpr Color BARE = {0.55f, 0.5f, 0.45f};  // of what has neither colour nor picture

// Which materials of a model are seen from behind as well.
struct TwoSided {
    Json of_models;
    bool holds(const std::string& file, const std::string& material) const {
        // With an empty table, everything is two-sided. As soon as it has entries, a material is
        // so only if its name is listed under its file.
        if (of_models.size() == 0) return true;  // nobody has told
        const std::vector<std::string> listed = of_models[file].as(std::vector<std::string>());
        return find_in(listed, material);
    }
};
TwoSided read_two_sided() { return {AssetIO::read_json("Assets/Models/Objects/due_facce.json")}; }

// Calls `look` for every surface below the model that has a material, and gives it what that answers.
template <class Look> void dress(Node3D& model, Look look) {
    for (MeshNode* mesh : meshes_of(model)) {
        mesh->layers = WORLD_BUILDING;
        const int surfaces = mesh->mesh ? static_cast<int>(mesh->mesh->surfaces.size()) : 0;
        for (int surface = 0; surface < surfaces; ++surface) {
            const std::shared_ptr<Material> material = mesh->active_material(surface);
            // The material may be null here, and `look` has to cope with that: as_object() hands
            // the null back, as_building() answers with its bare material.
            const std::shared_ptr<Material> wanted = look(material);
            if (wanted != material) mesh->set_surface_material(surface, wanted);
        }
    }
}

std::shared_ptr<StandardMaterial> configured(
    const std::shared_ptr<Material>& material, const std::string& variant, void (*configure)(StandardMaterial&)
) {
    // This is null if the result is no StandardMaterial. Callers use it unchecked, so they test
    // the type of the material first.
    return std::dynamic_pointer_cast<StandardMaterial>(AssetIO::materiale_configurato(
        material,
        variant,
        [configure](Material& copy) {
            if (auto* standard = dynamic_cast<StandardMaterial*>(&copy)) configure(*standard);
        }
    ));
}

std::shared_ptr<Material> as_object(const std::shared_ptr<Material>& material, bool two_sided) {
    if (!std::dynamic_pointer_cast<StandardMaterial>(material)) return material;
    // configured() takes a plain function pointer, so a lambda given to it can't capture
    // two_sided. Hence one lambda and one variant name for each case.
    const auto copy = two_sided
                          ? configured(material, "oggetto_kalvo", [](StandardMaterial& own) { own.two_sided = true; })
                          : configured(material, "oggetto_kalvo_1f", [](StandardMaterial& own) {
                                own.two_sided = false;
                            });
    if (copy->texture) AmbienteKalvo::materiale_sfondo(copy);
    else AmbienteKalvo::materiale_kalvo(copy);
    return AmbienteKalvo::shader_oggetto(copy, two_sided);
}

void make_building(StandardMaterial& material) {
    material.alpha = Alpha::opaque;
    material.two_sided = true;
    if (material.roughness < 0.5f) material.roughness = 0.7f;
    const Color color = material.color;
    // Without a picture, a colour that is nearly white in all three channels counts as none:
    // {0.95, 0.95, 0.92} becomes BARE, while {1, 1, 0.8} stays, as its blue is below the limit.
    if (material.texture || std::min({color.r, color.g, color.b}) <= 0.9f) return;
    material.color = BARE;
    material.roughness = 0.85f;
}

std::shared_ptr<Material> as_building(const std::shared_ptr<Material>& material) {
    // Made once and shared by all surfaces that come without a material, so it must not be changed
    // for one of them.
    static const auto bare = make_material(standard_material{.two_sided = true, .color = BARE, .roughness = 0.85f});
    if (!material) return bare;
    if (!std::dynamic_pointer_cast<StandardMaterial>(material)) return material;
    const auto copy = configured(material, "building", make_building);
    if (copy->texture) AmbienteKalvo::materiale_sfondo(copy);
    return AmbienteKalvo::shader_oggetto(copy);
}

}  // namespace

ObjectModel converted_object(const std::string& file) {
    std::unique_ptr<Node3D> model = AssetIO::load_scene("Assets/Models/Objects/" + file);
    if (!model) return nullptr;
    const auto& two_sided = content_table<TwoSided>(read_two_sided);
    dress(*model, [&](const std::shared_ptr<Material>& material) {
        // The test for null comes first because the name is read from the material.
        return as_object(material, material && two_sided.holds(file, material->name));
    });
    return model;
}

ObjectModel building(const std::string& path) {
    std::unique_ptr<Node3D> model = AssetIO::load_scene(path);
    if (!model) {
        log_warning("BuildingLoader: Errore caricamento GLB: %s", path);
        return nullptr;
    }
    dress(*model, as_building);
    return model;
}

// ---- Where an effect would be ----

namespace {

struct Placeholder {
    std::string_view kind;
    float radius;
    Color color;
    Color emission;
    float emission_energy;
    Color light = {};
    float light_energy = 0;  // 0: it has no lamp
    float light_range = 0;   // centimetres, as all lengths here
    float light_height = 0;
};
constexpr Placeholder PLACEHOLDERS[] = {
    {"torch", 20, {1, 0.6f, 0.1f, 0.8f}, {1, 0.5f, 0}, 3, {1, 0.65f, 0.25f}, 2.5f, 500, 120},
    {"brazier", 20, {1, 0.6f, 0.1f, 0.8f}, {1, 0.5f, 0}, 3, {1, 0.5f, 0.15f}, 3, 325, 180},  // a circle of orange light
    {"fish", 15, {0.3f, 0.6f, 0.9f, 0.6f}, {0.15f, 0.35f, 0.65f}, 0.8f},
    {"light", 25, {1, 0.95f, 0.8f, 0.4f}, {1, 0.92f, 0.75f}, 2, {1, 0.95f, 0.85f}, 1.8f, 400, 150},
    {"candles", 15, {1, 0.8f, 0.5f, 0.4f}, {1, 0.7f, 0.3f}, 1, {1, 0.5f, 0.15f}, 1.6f, 375, 350},
    {"sunbeam", 25, {1, 0.95f, 0.8f, 0.4f}, {1, 0.92f, 0.75f}, 2, {1, 0.95f, 0.85f}, 1.1f, 400, 450},  // from above
    {"moonbeam", 25, {0.7f, 0.8f, 1, 0.4f}, {0.5f, 0.65f, 1}, 2, {0.45f, 0.62f, 1}, 1.6f, 450, 600},
    {"warp", 60, {0.4f, 0.2f, 0.8f, 0.5f}, {0.3f, 0.15f, 0.65f}, 2.5f, {0.5f, 0.25f, 0.85f}, 2, 600, 80},
    {"generic", 12, {0.8f, 0.8f, 1, 0.5f}, {0.4f, 0.4f, 0.7f}, 1},
};

// The first entry found anywhere in the path wins, so the order counts: "sunbeam" must stand
// before "beam", or it would become a "light". The empty text at the end is part of any path, so
// the search never fails. Each kind on the right needs a row in PLACEHOLDERS.
constexpr std::pair<std::string_view, std::string_view> KINDS_OF_PATHS[] = {
    {"brazier", "brazier"},
    {"candle", "candles"},
    {"sunbeam", "sunbeam"},
    {"moonbeam", "moonbeam"},
    {"torch", "torch"},
    {"fire", "torch"},
    {"fish", "fish"},
    {"light", "light"},
    {"beam", "light"},
    {"warp", "warp"},
    {"gate", "warp"},
    {"", "generic"},
};

const Placeholder& placeholder(const std::string& kind) {
    // The result of the search is used without a check, so the kind must be one from the table, as
    // those from placeholder_kind() are.
    return *std::ranges::find(PLACEHOLDERS, kind, &Placeholder::kind);
}

// Only the range is turned into metres, 500 becoming 5. The height stays in centimetres, like the
// model that the lamp is added to.
lamp lamp_of(const Placeholder& own) {
    return {
        .position = {0, own.light_height, 0},
        .color = own.light,
        .energy = own.light_energy,
        .range = own.light_range / METRE,
    };
}

}  // namespace

std::string placeholder_kind(const std::string& effect_path) {
    // The entries are compared letter by letter, so they have to be written in lower case.
    const std::string path = lower_case(effect_path);
    const auto fits = [&](const auto& entry) { return path.find(entry.first) != path.npos; };
    return std::string(std::ranges::find_if(KINDS_OF_PATHS, fits)->second);
}

ObjectModel effect_placeholder(const std::string& kind) {
    const Placeholder& own = placeholder(kind);
    auto model = std::make_unique<Node3D>();
    model->add(mesh_node{
        .position = {0, 100, 0},
        .layers = WORLD_BUILDING,
        .casts_shadow = false,
        .mesh = make_mesh({sphere_surface(own.radius)}),
        .material = make_material(standard_material{
            .alpha = Alpha::blended,
            .two_sided = true,
            .color = own.color,
            .emission = own.emission,
            .emission_energy = own.emission_energy,
        }),
    });
    // "fish" and "generic" leave their energy at 0 and get the ball alone.
    if (own.light_energy > 0) model->add(lamp_of(own));
    return model;
}

std::unique_ptr<Node3D> effect_light(const std::string& effect_path) {
    constexpr float BRIGHTER = 4, FURTHER = 2;  // than a placeholder, which nobody takes for a fire
    const std::string kind = placeholder_kind(effect_path);
    // It looks for an EffettoKalvo among its ancestors in every frame, so it does nothing unless
    // it is placed below one.
    if (kind == "sunbeam") return std::make_unique<ShaftOfSunlight>();
    lamp by_night = lamp_of(placeholder(kind));
    by_night.energy *= BRIGHTER;
    by_night.range *= FURTHER;
    // A torch gets an energy of 2.5 * 4 = 10 and a range of 5 * 2 = 10 metres. NightLight takes
    // that energy as the one of full night; at half night a quarter is left, 2.5. A kind without a
    // lamp stays at 0 and gives null.
    return by_night.energy > 0 ? std::make_unique<NightLight>(by_night) : nullptr;
}
