/*
 * Makes the materials of effects and keeps them in a map, so that equal wishes get the same one.
 * particle_look() and mesh_look() put their wishes into a Wanted, look() searches the map by it,
 * and make_look() loads the pictures when nothing is found. The map holds a share of each
 * material, hence forget_unused_effect_looks() has to let go of those that nobody else holds.
 */
#include "src/World/Effects/effect_looks.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "engine/core/tree.h"
#include "src/Services/asset_io.h"

namespace {

// The key of the map. Whatever make_look() reads has to be a member here, or two different looks
// would share one material.
struct Wanted {
    std::string shader;
    Alpha alpha;
    ColorOperation operation;
    MeshLook::Strength strength;
    std::vector<std::string> textures;
    friend auto operator<=>(const Wanted&, const Wanted&) = default;
};
using KnownLooks = std::map<Wanted, std::shared_ptr<const Material>>;

// One behind the other, as large as the largest. What can't be read is white on meshes, which then have their plain
// colour; of particles nothing is seen.
std::shared_ptr<MaterialTexture> frames_of(const std::vector<std::string>& names, bool on_mesh) {
    constexpr size_t MOST = 8;
    std::vector<Image> frames;
    // Starting from 1, a mesh without any readable picture still gets a texture of one white
    // pixel.
    int width = 1, height = 1;
    for (const std::string& name : std::span(names).first(std::min(names.size(), MOST))) {
        frames.push_back(AssetIO::load_image("Assets/EffettiKalvo/" + name).as(Pixels::rgba8));
        width = std::max(width, frames.back().width);
        height = std::max(height, frames.back().height);
    }
    // This also holds for an empty list of names: particles then get no look, while a mesh goes on
    // with one empty frame.
    if (std::ranges::all_of(frames, &Image::empty) && !on_mesh) return nullptr;
    if (frames.empty()) frames.emplace_back();
    Image missing(width, height);
    if (on_mesh) std::ranges::fill(missing.bytes, 255);
    // All frames of one texture need the same size: 64 x 64 and 128 x 32 both become 128 x 64.
    for (Image& frame : frames) frame = frame.empty() ? missing : frame.resized(width, height, Resize::bilinear);
    return std::make_shared<MaterialTexture>(frames, TextureLook{.srgb = true, .mipmaps = true, .repeats = on_mesh});
}

std::shared_ptr<const Material> make_look(const Wanted& wanted) {
    const auto frames = frames_of(wanted.textures, wanted.shader.starts_with("mesh"));
    if (!frames) return nullptr;
    shader_material look = {.alpha = wanted.alpha, .two_sided = true, .shader = wanted.shader};
    look.parameters["frames"] = frames;
    look.parameters["colorop"] = int(wanted.operation);
    // The shader gets the enum's plain number, so the order of MeshLook::Strength matters to it.
    look.parameters["sorgente"] = int(wanted.strength);
    return make_material(std::move(look));
}

std::shared_ptr<const Material> look(Wanted wanted) {
    auto& known = tree().root().notes.get_or_add<KnownLooks>();
    const auto found = known.find(wanted);
    // A null look is remembered too, so unreadable pictures aren't loaded again for each effect.
    return found != known.end() ? found->second : known[wanted] = make_look(wanted);
}

}  // namespace

std::shared_ptr<const Material> particle_look(const ParticleGroup& group, const std::vector<std::string>& textures) {
    return look({"particella_kalvo", group.alpha, group.color_operation, MeshLook::Strength::alpha, textures});
}

std::shared_ptr<const Material> mesh_look(const MeshLook& own, const std::vector<std::string>& textures) {
    // Colour, opacity and frame times aren't part of the key; meshes that differ in these alone
    // share their material.
    return look({"mesh_effetto_kalvo", own.alpha, own.color_operation, own.strength, textures});
}

void forget_unused_effect_looks() {
    std::erase_if(tree().root().notes.get_or_add<KnownLooks>(), [](const auto& known) {
        // One holder is the map itself. Null looks count 0 and go as well, so their pictures get
        // another try.
        return known.second.use_count() <= 1;
    });
}
