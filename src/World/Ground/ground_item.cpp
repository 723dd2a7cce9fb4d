/*
 * Builds one dropped item out of scene nodes: a sphere that can be clicked, a visual with model
 * and glow, and a label coloured after the name. The constructor looks up the model by vnum and
 * sets it down at height zero of the visual. Once the item is in the tree, entered() takes the
 * ground's height and slope from an ancestor and fits the model to them. An item without a model
 * still has its body and label.
 */
#include "src/World/Ground/ground_item.h"

#include <numbers>

#include "engine/platform/platform.h"
#include "engine/scene/label3d.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/static_body.h"
#include "engine/text/numbers.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"
#include "src/Services/metre.h"
#include "src/Services/scene_cache.h"
#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Effects/known_effects.h"
#include "src/World/Ground/ground_heights.h"
#include "src/World/materiali_kalvo.h"

namespace {

struct DropModels {
    Json by_vnum;
};

// A vnum that the table doesn't list gives an empty path, and show_model then returns null without
// loading.
std::string model_of(int vnum) {
    const auto read = [] { return DropModels{AssetIO::read_json("Assets/Data/drop_modelli.json")}; };
    return content_table<DropModels>(read).by_vnum.get(std::to_string(vnum), "");
}

// Its lowest point is where the visual stands.
Node3D* show_model(Node3D& visual, int vnum) {
    const std::string path = model_of(vnum);
    auto model = path.empty() ? nullptr : AssetIO::load_scene(path);
    if (!model) return nullptr;
    Node3D& holder = visual.add(node3d{.scale = Vec3(CENTIMETRE)});
    holder.add(std::move(model));
    for (MeshNode* mesh : holder.descendants<MeshNode>())
        for (int surface = 0; mesh->mesh && surface < int(mesh->mesh->surfaces.size()); ++surface) {
            const auto material = mesh->active_material(surface);
            const auto own = AmbienteKalvo::shader_oggetto(material);
            if (own != material) mesh->set_surface_material(surface, own);
        }
    const Box box = box_of_meshes(holder);
    if (box.empty()) return nullptr;
    const Vec3 size = box.size();
    // A model that is taller than it is wide and deep, say 0.2 x 1 x 0.1, is tipped a quarter turn
    // so that it lies. The right factor acts first, so the random turn about y then spins the
    // lying model.
    const bool stands = size.y > size.x && size.y > size.z;
    constexpr float PI = std::numbers::pi_v<float>;
    holder.rotation = turn_y(float(platform.random()) * 2 * PI) * (stands ? turn_x(PI / 2) : Quat());
    // Measured anew after the turn, because tipping changes which point is lowest.
    holder.position.y = -box_of_meshes(visual).low.y;
    return &holder;
}

}  // namespace

Color GroundItem::colore_nome(std::string_view item_name) {
    int improved = 0;
    for (size_t plus = item_name.find('+'); plus != item_name.npos; plus = item_name.find('+', plus + 1)) {
        const size_t begin = plus + 1,
                     end = std::min(item_name.find_first_not_of("0123456789", begin), item_name.size());
        // A plus without digits behind it is passed over, and the first with digits decides: "A+
        // Ring+7" gives 7. Digits that don't fit an int count as 9.
        if (end == begin) continue;
        improved = read_number<int>(item_name.substr(begin, end - begin)).value_or(9);
        break;
    }
    if (improved >= 9) return {1, 0.2f, 0.2f};
    if (improved >= 7) return {1, 0.6f, 0.1f};
    if (improved >= 4) return {0.3f, 0.5f, 1};
    if (improved >= 1) return {0.3f, 1, 0.3f};
    return {1, 1, 1};
}

GroundItem::GroundItem(u32 item_vid, int item_vnum, const std::string& item_name)
    : Node3D(node3d{.name = "GroundItem_" + std::to_string(item_vid)}), vid(item_vid), vnum(item_vnum) {
    add(static_body{.layers = LAYER, .shape = SolidSphere{0.4f}});
    Node3D& visual = add(node3d{.name = "ItemVisual"});
    _model = show_model(visual, vnum);
    if (auto glow = EffettoKalvo::crea(effects::DROPPED)) {
        glow->scale = Vec3(CENTIMETRE);
        visual.add(std::move(glow));
    }
    add(label3d{
        .position = {0, 0.6f, 0},
        .text = item_name,
        .font = {.size = 32},
        .look = {.color = colore_nome(item_name), .outline = 4, .outline_color = {0, 0, 0, 0.8f}},
        .sign = {.reads_depth = false},
    });
}

void GroundItem::entered() {
    constexpr float AROUND = 0.3f;  // metres
    const auto* ground = ancestor<GroundHeights>();
    if (!ground || !_model) return;
    const Vec3 place = world_position();
    const Quat slope = slope_at(*ground, place, AROUND);
    const float down = ground->calcola_altezza_terreno(place.x, place.z) - place.y;
    // The position is turned too, so that the model tilts about the item's place and not about its
    // own origin. With ground at 12 and the item at 12.5, down is -0.5.
    _model->position = slope * _model->position + UP * down;
    _model->rotation = slope * _model->rotation;
}
