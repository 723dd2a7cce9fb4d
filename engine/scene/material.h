// Materials: how surfaces look. Many surfaces share one; whoever wants to change it for himself takes a copy.
//
//     auto gold = make_material(standard_material{.color = {1, 0.8f, 0.2f}, .emission = {0.2f, 0.1f, 0}});
//     auto water = make_material(shader_material{.alpha = Alpha::blended, .shader = "acqua_kalvo"});
//     water->parameters["tex"] = waves;
//
//     if (auto* standard = dynamic_cast<StandardMaterial*>(mesh.active_material(0).get())) standard->two_sided = true;
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/find.h"
#include "engine/core/geometry.h"
#include "engine/core/notes.h"
#include "engine/scene/material_texture.h"

enum class Alpha {
    opaque,
    cut_out,  // a point is there or not
    blended,
    added,  // brightens what is behind
};

// What every material's options begin with. A macro, because C++20's named options don't reach into base classes.
#define MATERIAL_OPTIONS(Class)                                                          \
    using Made = class Class;                                                            \
    Alpha alpha = Alpha::opaque;                                                         \
    bool two_sided = false;                                                              \
    bool reads_depth = true;  /* false: shines through what stands before it */          \
    bool depth_first = false; /* of blended ones: only the foremost surface is seen */   \
    bool thin = false;        /* too thin to be dark where it meets others, as grass */  \
    int priority = 0;         /* of blended ones: higher ones are drawn over the rest */ \
    bool on_top = false;      /* drawn onto the finished picture, as sharp as the screen */

class Material {
public:
    template <class Options> explicit Material(const Options& options)
        : alpha(options.alpha),
          two_sided(options.two_sided),
          reads_depth(options.reads_depth),
          depth_first(options.depth_first),
          thin(options.thin),
          priority(options.priority),
          on_top(options.on_top) {}
    virtual ~Material() = default;
    virtual std::shared_ptr<Material> copy() const = 0;  // belongs to whoever made it, so it has no path
    virtual const class ShaderMaterial* with_shader() const { return nullptr; }  // itself, if it is one

    std::string name = {};  // as its file calls it
    std::string path = {};  // where it comes from: "pony.glb::material/3"; only what a file gave has one
    Notes notes;

    Alpha alpha;
    bool two_sided;
    bool reads_depth;
    bool depth_first;
    bool thin;
    int priority;
    bool on_top;
};

// A material with options of its own. What the options say, the material has under the same name.
template <class Options> class LiveMaterial : public Material, public Options {
public:
    explicit LiveMaterial(Options options = {}) : Material(options), Options(std::move(options)) {}
    std::shared_ptr<Material> copy() const override {
        auto made = std::make_shared<typename Options::Made>(static_cast<const typename Options::Made&>(*this));
        made->path.clear();
        return made;
    }
    // Material has taken over the common options; those in `Options` are of no more use.
    using Material::alpha, Material::two_sided, Material::reads_depth, Material::depth_first, Material::thin,
        Material::priority, Material::on_top;
};

template <class Options> auto make_material(Options options) {
    return std::make_shared<typename Options::Made>(std::move(options));
}

// For what would hide the things one looks at: closer to the eye than `begin` metres it is gone, from `end` on it is
// whole. In between, leaves lack some of their points, and what is blended fades.
struct NearFade {
    float begin = 0;
    float end = 0;
    friend bool operator==(const NearFade&, const NearFade&) = default;
};

struct standard_material {
    MATERIAL_OPTIONS(StandardMaterial)
    Color color = {};
    std::shared_ptr<MaterialTexture> texture = {};
    float cut_at = 0.5f;  // of Alpha::cut_out: less opaque points are left out
    bool lit = true;      // false: shows its colour whatever the light is, though fog still covers it
    Color emission = {0, 0, 0};
    float emission_energy = 1;
    NearFade near_fade = {};
    // Stored and read back; every surface is drawn as if it were dull.
    float roughness = 1;
    float metallic = 0;
};
class StandardMaterial : public LiveMaterial<standard_material> {
    using LiveMaterial::LiveMaterial;
};

using ShaderValue = std::variant<
    int, float, Vec2, Vec3, Vec4, Mat4, std::vector<float>, std::vector<Vec4>, std::shared_ptr<MaterialTexture>>;
using ShaderValues = std::map<std::string, ShaderValue, std::less<>>;  // under the names that the shader reads

// Drawn by a shader of the resources, see engine/render/shader.h and Shaders/scene_mesh.glsl.
struct shader_material {
    MATERIAL_OPTIONS(ShaderMaterial)
    std::string shader = {};
    std::vector<std::string> switches = {};
    std::vector<std::string> when_simple = {};  // and these, where the view's settings ask for it
    bool throws_its_shape = false;  // it moves no vertex and leaves out no point, so all such shadows are drawn alike
    ShaderValues parameters = {};
    // Has those that are missing here. So several looks of one thing change together.
    std::shared_ptr<const class ShaderMaterial> others_from = {};
};
class ShaderMaterial : public LiveMaterial<shader_material> {
public:
    using LiveMaterial::LiveMaterial;
    const ShaderMaterial* with_shader() const override { return this; }
    template <class T> T get(std::string_view parameter, T otherwise) const {  // if it isn't set, or of another type
        const T* value = std::get_if<T>(find_in(parameters, parameter));
        return value ? *value : otherwise;
    }
};

// Whether one can't tell them apart. Two of a file that was made carelessly may well be the same.
bool look_alike(const Material& a, const Material& b);

// What surfaces without a material are drawn with: `material ? *material : plain_material()`.
const Material& plain_material();

// Read by every shader that has a uniform of that name: shader_globals["kalvo_luce_dir"] = Vec3(...)
inline ShaderValues shader_globals;
