/*
 * Loads trees from binary files that a JSON index lists by source path, and hands out nodes that
 * share their meshes. crea asks model_of, which answers from a cache of weak pointers or lets
 * build read the file: bark, leafy sheets and leaf cards, in that order. build also has a flat
 * picture of the finished tree made for the distance. A failure is remembered in the cache, so a
 * bad or unlisted source isn't tried again until forget_meshes clears it.
 */
#include "src/World/Nature/tree_kalvo.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <span>
#include <stdexcept>

#include "engine/core/log.h"
#include "engine/data/byte_reader.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/view3d.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_materials.h"
#include "src/Services/content_table.h"
#include "src/Services/metre.h"
#include "src/World/Nature/tree_picture.h"
#include "src/World/Objects/object_frame.h"
#include "src/World/materiali_kalvo.h"

namespace {

const std::string CARTELLA = "Assets/Trees/";

struct TreeIndex {
    Json by_source;
};
struct TreeModel {
    std::shared_ptr<const Mesh> mesh = {};
    std::shared_ptr<const Mesh> from_afar = {};
};
// The pointers are weak, so the trees in the world are what keeps a mesh alive. When the last one
// goes, the entry stays behind with expired pointers, and the next request builds the mesh again.
struct TreeMeshes {
    struct Known {
        std::weak_ptr<const Mesh> mesh = {};
        std::weak_ptr<const Mesh> from_afar = {};
        bool failed = false;
    };
    std::map<std::string, Known> by_source = {};
};
TreeMeshes& meshes() { return tree().root().notes.get_or_add<TreeMeshes>(); }

std::string key_of(const std::string& source) { return AssetIO::normal_path(source); }

// An entry without content becomes null as well, so callers need just one test for sources that
// can't be built.
Json entry_of(const std::string& key) {
    const Json entry = content_table<TreeIndex>([] { return TreeIndex{AssetIO::read_json(CARTELLA + "alberi.json")}; }
    ).by_source[key];
    return entry.size() > 0 ? entry : Json();
}

// ---- As they lie in the file ----

struct FileVertex {
    Vec3 position, normal;
    Vec2 uv;
};
struct FileLeaf {
    Vec3 centre, normal;
    struct Corner {
        Vec2 offset, uv;
    } corners[4];
};

// Records of real numbers. No tree has any near MOST, which would be ten kilometres; a damaged file may.
template <class Record> std::vector<Record> read_records(ByteReader& in) {
    constexpr float MOST = 1e6f;
    const std::vector<Record> records = in.list<Record>(in.u32());
    const size_t numbers = records.size() * sizeof(Record) / sizeof(float);
    const std::span all(reinterpret_cast<const float*>(records.data()), numbers);
    // Written as "all are smaller" and not "none is larger", this also turns away NaN, for which
    // each comparison is false. The exception ends up in build, which logs it and returns an empty
    // model.
    if (!std::ranges::all_of(all, [](float number) { return std::abs(number) < MOST; }))
        throw std::invalid_argument("numbers that make no sense");
    return records;
}

std::optional<Surface> read_part(ByteReader& in) {
    const auto vertices = read_records<FileVertex>(in);
    Surface surface;
    // The indices are read even if there are no vertices. Otherwise the reader would stand in the
    // middle of this part when the next one begins.
    surface.indices = in.list<u32>(in.u32());
    if (vertices.empty() || surface.indices.empty()) return {};
    for (const FileVertex& vertex : vertices) {
        surface.positions.push_back(to_scene(vertex.position));
        surface.normals.push_back(to_scene(vertex.normal));
        surface.uv.push_back(vertex.uv);
    }
    return surface;
}

// Without a graphics card every corner costs, so there a third of the leaves is made large enough to hide the branches.
Surface leaves(const std::vector<FileLeaf>& cards) {
    const size_t step = main_view.plain ? 3 : 1;
    // A third of the cards, with sides √3 or about 1.73 times as long, covers the same area as all
    // of them.
    const float size = std::sqrt(float(step));
    Surface surface;
    for (size_t i = 0; i < cards.size(); i += step) {
        const u32 first = u32(surface.positions.size());
        for (const u32 corner : {0, 1, 2, 0, 2, 3}) surface.indices.push_back(first + corner);
        for (const FileLeaf::Corner& corner : cards[i].corners) {
            // All four corners share the leaf's centre, and uv2 holds how far each is to be moved
            // from it. Surfaces with uv2 are taken for leaves when the distant picture is painted,
            // which also counts on two triangles in a row for each card.
            surface.positions.push_back(to_scene(cards[i].centre));
            surface.normals.push_back(to_scene(cards[i].normal));
            surface.uv.push_back(corner.uv);
            surface.uv2.push_back(corner.offset * size);
        }
    }
    return surface;
}

// from_afar and crea read the alpha of the material that comes back from here: opaque means wood,
// anything else leaves.
std::shared_ptr<Material> wood(const std::shared_ptr<MaterialTexture>& picture, Alpha alpha) {
    const auto plain = make_material(
        standard_material{.alpha = alpha, .two_sided = true, .texture = picture, .cut_at = 0.33f}
    );
    AmbienteKalvo::materiale_sfondo(plain);
    const auto shaded = AmbienteKalvo::shader_oggetto(plain);
    if (auto* own = dynamic_cast<ShaderMaterial*>(shaded.get())) own->switches.push_back("PLANT");
    return shaded;
}

using Switches = std::vector<std::string>;

std::shared_ptr<Material> leafy(const std::shared_ptr<MaterialTexture>& picture, Switches switches) {
    const auto material = make_material(shader_material{
        .alpha = Alpha::cut_out,
        .two_sided = true,
        .shader = "foglie_alberi",
        .switches = std::move(switches),
    });
    material->parameters["composita"] = picture;
    AmbienteKalvo::registra_luce_sfondo(material);
    return material;
}

constexpr TextureLook ONCE = {.srgb = true, .mipmaps = true};

// The pictures are loaded once more as plain images, since the distant view is painted from their
// bytes. A cut of 0 keeps every texel of the bark, while leaves lose those below half alpha.
std::shared_ptr<const Mesh> from_afar(const std::vector<Surface>& surfaces, const Json& entry) {
    std::vector<PaintedPart> parts;
    for (const Surface& surface : surfaces) {
        const bool wood = surface.material->alpha == Alpha::opaque;
        const std::string name = entry.get(wood ? "rami" : "composita", "");
        parts.push_back({surface, name.empty() ? Image() : AssetIO::load_image(CARTELLA + name), wood ? 0 : 0.5f});
    }
    auto [picture, card] = tree_from_afar(parts);
    card.material = leafy(std::make_shared<MaterialTexture>(std::move(picture), ONCE), {"WHOLE_TREE"});
    return make_mesh({std::move(card)});
}

TreeModel build(const Json& entry) try {
    const Bytes file = AssetIO::read_bytes(CARTELLA + entry.get("bin", ""));
    ByteReader in(file);
    if (file.size() < 40 || in.text(4) != "QWST") return {};
    in.skip(28);
    in.skip(in.u16());
    in.skip(in.u16());

    const auto texture = [&](std::string_view part, bool repeats) {
        const std::string name = entry.get(part, "");
        return name.empty() ? nullptr : AssetIO::load_texture(CARTELLA + name, repeats);
    };
    const auto bark = texture("rami", true), composite = texture("composita", false);
    std::vector<Surface> surfaces;
    // The file always holds both parts, bark first, even where one is empty. An empty one adds no
    // surface.
    for (const bool sheets : {false, true})
        if (std::optional<Surface> part = read_part(in)) {
            part->material = sheets ? wood(composite, Alpha::cut_out) : wood(bark, Alpha::opaque);
            surfaces.push_back(std::move(*part));
        }
    if (const auto cards = read_records<FileLeaf>(in); !cards.empty()) {
        surfaces.push_back(leaves(cards));
        surfaces.back().material = leafy(composite, {});
    }
    // Whether the reader failed is asked once, after the last list, so no mesh is made from a file
    // that broke off halfway.
    if (in.failed()) return {};
    const auto mesh = make_mesh(std::move(surfaces));
    return {mesh, from_afar(mesh->surfaces, entry)};
} catch (const std::invalid_argument& mistake) {
    log_warning("[TreeKalvo] %s: %s", entry.get("bin", ""), mistake.what());
    return {};
}

// The caller has to hold on to the result, as the cache alone won't keep it. The reference into
// the map stays valid while build runs, because a std::map doesn't move its entries.
TreeModel model_of(const std::string& source) {
    const std::string key = key_of(source);
    TreeMeshes::Known& known = meshes().by_source[key];
    if (auto mesh = known.mesh.lock()) return {mesh, known.from_afar.lock()};
    if (known.failed) return {};
    const Json entry = entry_of(key);
    const TreeModel model = entry.is_null() ? TreeModel() : build(entry);
    known = {model.mesh, model.from_afar, !model.mesh};
    return model;
}

}  // namespace

// True only says that the index lists the source. crea can still return null when the file turns
// out to be bad.
bool TreeKalvo::disponibile(const std::string& source) { return !entry_of(key_of(source)).is_null(); }

std::unique_ptr<Node3D> TreeKalvo::crea(const std::string& source) {
    const auto [mesh, from_afar] = model_of(source);
    if (!mesh) return nullptr;
    auto root = std::make_unique<Node3D>();
    // What has no wood, such as heather and reeds, would only darken itself.
    const bool has_body = std::ranges::any_of(mesh->surfaces, [](const Surface& part) {
        return part.material->alpha == Alpha::opaque;
    });
    // Leaves reach further than their middles, from which the mesh's box was taken.
    const Vec3 size = mesh->box.size();
    // The margin is a quarter of the box's wider side: 600 by 800 centimetres give 200, which
    // METRE then converts.
    root->add(mesh_node{
        .casts_shadow = has_body,
        .cull_margin = std::max(size.x, size.z) / 4 / METRE,
        .mesh = mesh,
        .from_afar = {from_afar, main_view.plain ? 45.0f : 90.0f},
    });
    return root;
}

// Counts the sources asked for, including those that failed or whose mesh is gone by now.
size_t TreeKalvo::known_meshes() { return meshes().by_source.size(); }
void TreeKalvo::forget_meshes() { meshes().by_source.clear(); }
