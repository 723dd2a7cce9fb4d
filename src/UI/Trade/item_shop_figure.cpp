/*
 * Builds a 3D figure for an article and keeps it turning in front of a glow. show clears the old
 * figure, then either loads the creature's own model or dresses a dummy of the given race, starts
 * an idle clip and places the camera. A text that isn't empty comes back when no model could be
 * made. After that, update turns the figure frame by frame unless a drag, tracked by
 * pointer_input, has taken over; both go through turn, which owns the angle.
 */
#include "src/UI/Trade/item_shop_figure.h"

#include <algorithm>
#include <cmath>

#include "engine/core/find.h"
#include "engine/core/turn.h"
#include "engine/scene/animation.h"
#include "engine/scene/mesh_node.h"
#include "engine/text/lower_case.h"
#include "src/Services/asset_io.h"
#include "src/Services/items.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/pc_models.h"

namespace {

constexpr int CORAZZA_MANICHINO = 11299;  // what the dummy wears with all that isn't a dress itself
constexpr float STANDING = 1.8f;          // metres

bool is_costume(const ItemProtoEntry& item, std::initializer_list<std::string_view> subtypes) {
    return item.type == "ITEM_COSTUME" && find_in(subtypes, item.subtype);
}

// A hair costume goes on shape 0, and whatever isn't a dress goes on the dummy's standard one. For
// a dress, getting the same vnum back from forma_da_vnum is taken as having no shape listed, and
// values[3] of the item gives it instead.
int shape_for(int vnum, const ItemProtoEntry& item) {
    if (is_costume(item, {"COSTUME_HAIR"})) return 0;
    if (!is_costume(item, {"COSTUME_BODY"})) return PCModels::forma_da_vnum(CORAZZA_MANICHINO);
    const int listed = PCModels::forma_da_vnum(vnum);
    return listed == vnum ? item.values[3] : listed;
}

void hold_weapon(Node3D& body, int vnum, int race) {
    std::string path = PCModels::arma_da_vnum(vnum);
    // The registry is asked only when PCModels names no model for this weapon.
    if (const auto* registry = service<AssetRegistry>(); path.empty() && registry)
        path = registry->get_modello_arma(vnum);
    const auto bones = PCModels::ossa_arma(race, PCModels::tipo_arma(vnum));
    if (path.empty() || !PCModels::aggiungi_arma(body, path, bones).empty()) return;
    auto beside = AssetIO::load_scene(path);  // nobody of that race holds one
    if (!beside) return;
    // Lifts or lowers the weapon so that its lowest point is level with the body's origin,
    // whatever origin its model has.
    beside->position.y -= box_of_meshes(*beside).low.y;
    body.add(std::move(beside));
}

// A round, upright glow, a metre around its middle.
mesh_node glow() {
    constexpr int PARTS = 32;
    Surface round = cone_surface(1, 0, 0, PARTS);
    // The alpha falls with the distance from the middle: 1 at the centre, 0.5 halfway, 0 at the
    // rim of radius 1, so that no edge is seen.
    for (const Vec3& corner : round.positions) round.colors.emplace_back(1, 1, 1, 1 - glm::length(corner));
    round.material = make_material(
        standard_material{.alpha = Alpha::blended, .color = {0.6f, 0.42f, 0.24f, 0.5f}, .lit = false}
    );
    return {.rotation = turn_x(WHOLE_TURN / 4), .mesh = make_mesh({std::move(round)})};
}

}  // namespace

ItemShopFigure::ItemShopFigure()
    : FigureView(
          "Vista3D",
          {
              .background = {0.06f, 0.05f, 0.04f},
              .shows_sky = false,
              .ambient = {0.75f, 0.72f, 0.68f},
              .ambient_energy = 0.9f,
          }
      ),
      _glow(_view.add(glow())) {
    add_light(-35, 30, {}, 1.1f);
    frame(STANDING);
}

// ---- The model ----

bool ItemShopFigure::is_creature(const ItemProtoEntry& item) {
    return is_costume(item, {"COSTUME_MOUNT", "COSTUME_PET", "COSTUME_MOUNT_SKIN"});
}

std::string ItemShopFigure::show(int vnum, int race) {
    clear();
    _angle = 0;
    turn(0);
    const ItemProtoEntry item = item_kind(vnum);
    if (is_creature(item)) return show_creature(vnum, item.values[0]);
    auto body = dressed(vnum, item, race);
    if (!body) return "-";
    begin_idle(show_figure(std::move(body)));
    frame(STANDING);
    return "";
}

std::string ItemShopFigure::show_creature(int vnum, int creature) {
    // Smaller creatures are framed as if they were this high: one of 0.2 m gets the distance for
    // 0.5 m and looks small, instead of filling the picture.
    constexpr float LOWEST = 0.5f;
    const auto* registry = service<AssetRegistry>();
    const std::string path = registry ? registry->get_modello_mob(creature) : "";
    auto model = AssetIO::exists(path) ? AssetIO::load_scene(path) : nullptr;
    if (!model) return fill_text("%s (%d)", item_name(vnum), creature);
    begin_idle(show_figure(std::move(model)));
    // Measured after show_figure, with the figure's own transform applied, since the camera and
    // the glow are placed around the figure as it stands.
    const Box around = box_of_meshes(*_figure).moved(_figure->transform());
    frame(std::max(around.size().y, LOWEST), around);
    return "";
}

std::unique_ptr<Node3D> ItemShopFigure::dressed(int vnum, const ItemProtoEntry& item, int race) const {
    constexpr int FIRST_SASH = 85000;
    auto body = PCModels::crea(race, shape_for(vnum, item));
    if (!body) return nullptr;
    PCModels::aggiungi_capelli(*body, race, is_costume(item, {"COSTUME_HAIR"}) ? item.values[3] : 0);
    if (item.type == "ITEM_WEAPON" || is_costume(item, {"COSTUME_WEAPON"})) hold_weapon(*body, vnum, race);
    // The sash is passed as its offset from the first one: vnum 85003 becomes 3.
    if (is_costume(item, {"COSTUME_SASH", "COSTUME_NEW_SASH", "COSTUME_SKIN_SASH"}))
        PCModels::aggiungi_stola(*body, race, u32(vnum - FIRST_SASH));
    return body;
}

// From so far that all of it is seen, also what is wider than high.
void ItemShopFigure::frame(float height, const Box& around) {
    constexpr float AIR = 1.15f, MIDDLE = 0.52f;
    // Half the height over the tangent of half the viewing angle just fits the height; AIR leaves
    // 15 percent more.
    float distance = 0.5f * height / std::tan(FIELD_OF_VIEW / 2 * DEGREE) * AIR;
    const Vec3 point = around.empty() ? Vec3(0, MIDDLE * height, 0) : around.centre();
    // The figure turns about its upright axis, so its depth comes to face the camera as well as
    // its width.
    const float widest = std::max(around.size().x, around.size().z);
    // How many metres fit across at that height. A view of 250 by 300 showing 1.8 m has room for
    // 1.5 m, so a creature 3 m wide doubles the distance. Before the view has a height, it counts
    // as square.
    const float room = size().y > 0 ? height * size().x / size().y : height;
    if (widest > room) distance *= widest / room;
    look_at(point, point + Vec3(0, 0, distance));
    _glow->position = point - Vec3(0, 0, distance);
    // The glow lies as far behind the point as the camera is before it. Scaled by the same
    // distance, it fills the same part of the picture for small and large figures.
    _glow->scale = Vec3(distance);
}

// ---- Its motion ----

void ItemShopFigure::begin_idle(const Node3D& model) {
    _idle.clear();
    _player = model.descendant<AnimationPlayer>();
    if (!_player || _player->clips->entries.empty()) return;
    // The first clip is the fallback. A name ending in "_wait" or "/wait" replaces it, the last
    // such one winning, but a clip called just "wait" ends the search.
    _idle = _player->clips->entries.front().name;
    for (const auto& [name, clip] : _player->clips->entries) {
        const std::string lower = lower_case(name);
        if (lower.ends_with("_wait") || lower.ends_with("/wait") || lower == "wait") _idle = name;
        if (lower == "wait") break;
    }
    const auto again = [this](const std::string&) { _player->play(_idle); };  // not all of them loop
    _player->finished.connect(this, again);
    _player->play(_idle);
}

void ItemShopFigure::turn(float degrees) {
    // Keeps the angle within -180 to 180, so it doesn't grow while the figure turns on and on: 190
    // becomes -170.
    _angle = std::remainder(_angle + degrees, 360.0f);
    turn_to(_angle * DEGREE);
}

void ItemShopFigure::update(double delta) {
    constexpr float DEGREES_A_SECOND = 60;
    const bool shown = visible_in_tree();
    // A hidden figure neither plays its clip nor turns.
    if (_player) _player->updating = shown;
    if (_figure && shown && !_dragging) turn(DEGREES_A_SECOND * float(delta));
}

bool ItemShopFigure::pointer_input(const PointerEvent& event) {
    constexpr float DEGREES_A_UNIT = 0.6f;
    if (event.kind == PointerEvent::wheel || event.button > 2) return false;
    if (event.kind != PointerEvent::motion) _dragging = event.kind == PointerEvent::press;
    else if (_dragging) turn(event.movement.x * DEGREES_A_UNIT);
    // True only while a drag goes on, so hovering and the release itself return false.
    return _dragging;
}
