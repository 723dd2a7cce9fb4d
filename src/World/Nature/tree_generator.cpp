#include "src/World/Nature/tree_generator.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/scene/mesh_node.h"
#include "engine/text/lower_case.h"

namespace {

// ---- Species ----

enum Look { TRUNK, DARK_TRUNK, GREEN, DARK, AUTUMN, MAGIC, BAMBOO, BUSH, FLOWER };
enum Shape { CYLINDER, CONE, BALL };

// Sizes are in centimetres, and the foot of the tree is at 0. For a ball, height is its full
// height, whatever the radius, so crowns can be flat. The bush reaches from -40 to 200, since its
// middle is at 80, and so stands a little in the ground.
struct Part {
    Shape shape;
    float radius;
    float height;
    float at;  // how high its middle is
    Look look;
    Vec2 aside = {};
};
struct Species {
    std::string_view name;
    std::vector<Part> parts;
};

std::vector<Part> canes() {
    std::vector<Part> parts;
    constexpr std::pair<Vec2, float> CANES[] =
        {{{0, 0}, 800}, {{15, 10}, 750}, {{-12, 8}, 700}, {{8, -14}, 820}, {{-10, -6}, 680}};
    for (const auto& [aside, height] : CANES) {
        // The cane's middle is at half its height, so it starts at the ground. Its tuft is centred
        // 20 above the tip: for a cane of 800 it spans 780 to 860 and hides the end.
        parts.push_back({CYLINDER, 6, height, height / 2, BAMBOO, aside});
        parts.push_back({BALL, 40, 80, height + 20, GREEN, aside});
    }
    return parts;
}

// Beech has to stay first, because genera_albero takes the front of the list for names it doesn't
// find. The names are also what the right side of WORDS must hold.
const std::vector<Species>& all_species() {
    static const std::vector<Species> species = {
        {"beech", {{CYLINDER, 35, 700, 350, TRUNK}, {BALL, 380, 760, 850, GREEN}}},
        {"cypress", {{CYLINDER, 22, 1000, 500, TRUNK}, {CONE, 200, 800, 650, DARK}}},
        {"pagoda",
         {{CYLINDER, 28, 600, 300, TRUNK},
          {BALL, 280, 80, 450, GREEN},
          {BALL, 220, 80, 600, GREEN},
          {BALL, 160, 80, 750, GREEN}}},
        {"bamboo", canes()},
        {"magic_tree",
         {{CYLINDER, 55, 900, 450, DARK_TRUNK}, {BALL, 500, 1000, 1000, MAGIC}, {BALL, 300, 600, 1350, MAGIC}}},
        {"sassafras", {{CYLINDER, 28, 550, 275, TRUNK}, {BALL, 300, 600, 650, AUTUMN}}},
        {"bush", {{BALL, 120, 240, 80, BUSH}}},
        {"baobab", {{CYLINDER, 100, 600, 300, DARK_TRUNK}, {BALL, 500, 150, 650, GREEN}}},
        {"columnar", {{CYLINDER, 15, 1200, 600, TRUNK}, {CONE, 60, 900, 800, DARK}}},
        {"oak", {{CYLINDER, 45, 700, 350, TRUNK}, {BALL, 450, 900, 850, GREEN}}},
        {"flower", {{CYLINDER, 3, 50, 25, GREEN}, {BALL, 15, 30, 55, FLOWER}}},
    };
    return species;
}

// The first word that a path holds decides.
constexpr std::pair<std::string_view, std::string_view> WORDS[] = {
    {"bamboo", "bamboo"},
    {"beech", "beech"},
    {"pagoda", "pagoda"},
    {"cypress", "cypress"},
    {"baobab", "baobab"},
    {"sassafras", "sassafras"},
    {"oak", "oak"},
    {"bush", "bush"},
    {"flower", "flower"},
    {"columnar", "columnar"},
    {"tree_normal", "magic_tree"},
    {"magic", "magic_tree"},
    {"", "beech"},
};

// ---- Materials ----

std::shared_ptr<Material> solid(Color color, float roughness, Color emission = {0, 0, 0}) {
    return make_material(standard_material{
        .two_sided = true,
        .color = color,
        .emission = emission,
        .emission_energy = 0.5f,
        .roughness = roughness,
    });
}

// The tint reaches the shader as a parameter, not as the colour of the material, so changing a
// crown's colour means changing "albedo_tint".
std::shared_ptr<Material> swaying(Color tint) {
    const auto crown = make_material(shader_material{.two_sided = true, .shader = "grass_wind"});
    crown->parameters = {
        {"albedo_tint", Vec4(tint.r, tint.g, tint.b, tint.a)},
        {"alpha_scissor", 0.3f},
        {"wind_strength", 0.45f},
        {"wind_speed", 1.2f},
        {"wind_direction", Vec3(1, 0, 0.3f)},
        {"wind_gust_frequency", 0.6f},
        {"wind_gust_strength", 0.35f},
        {"height_fade_exponent", 1.5f},
        {"per_instance_offset", 3.0f},
    };
    return crown;
}

// The array is indexed by Look, so its order must follow the enum, and a new look needs its
// material at the same place. Since the materials are shared, altering one alters each tree that
// uses it.
const std::shared_ptr<Material>& material(Look look) {
    static const std::array<std::shared_ptr<Material>, 9> materials = {
        solid({0.45f, 0.3f, 0.15f}, 0.9f),
        solid({0.3f, 0.2f, 0.1f}, 0.95f),
        swaying({0.18f, 0.52f, 0.14f}),
        swaying({0.08f, 0.38f, 0.1f}),
        swaying({0.78f, 0.48f, 0.12f}),
        solid({0.12f, 0.38f, 0.52f}, 0.65f, {0.06f, 0.18f, 0.28f}),
        swaying({0.35f, 0.6f, 0.2f}),
        swaying({0.18f, 0.5f, 0.12f}),
        solid({0.85f, 0.3f, 0.4f}, 0.6f),
    };
    return materials[look];
}

// A cylinder is a cone whose second radius is 0.7 of the first: 35 goes with 24.5. Balls are made
// round and then scaled in y; the baobab's crown, with radius 500 and height 150, gets 150 / 1000
// = 0.15.
std::unique_ptr<Node3D> made(const Part& part) {
    const float radius = part.radius;
    const Surface surface = part.shape == BALL   ? sphere_surface(radius, 12)
                            : part.shape == CONE ? cone_surface(radius, 0.05f * radius, part.height, 10)
                                                 : cone_surface(radius, 0.7f * radius, part.height, 8);
    return mesh_node{
        .position = {part.aside.x, part.at, part.aside.y},
        .scale = {1, part.shape == BALL ? part.height / (2 * radius) : 1, 1},
        .mesh = make_mesh({surface}),
        .material = material(part.look),
    }();
}

}  // namespace

// The whole path is searched, folders included, and the order of WORDS settles ties:
// "bush/oak_01.spt" is an oak, because oak comes before bush. The empty last word fits any path,
// so there is always a result.
std::string TreeGenerator::tipo_da_percorso(const std::string& source) {
    const std::string path = lower_case(source);
    const auto fits = [&](const auto& entry) { return path.find(entry.first) != path.npos; };
    return std::string(std::ranges::find_if(WORDS, fits)->second);
}

// The name must match exactly, capitals too. An unknown one gives a beech and not null, so the
// caller always gets a tree.
std::unique_ptr<Node3D> TreeGenerator::genera_albero(const std::string& species) {
    const auto& all = all_species();
    const auto known = std::ranges::find(all, species, &Species::name);
    auto tree = std::make_unique<Node3D>();
    for (const Part& part : (known == all.end() ? all.front() : *known).parts) tree->add(made(part));
    return tree;
}
