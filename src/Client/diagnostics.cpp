/*
 * Describes the scene in the log and saves screenshots, each on its own timer, which
 * start_diagnostics sets on the game client when asked to. A dump walks the tree from the root,
 * has the told overloads turn environments, lights and the meshes of a few actors into text, and
 * adds the panels that cover the screen. These entries are joined into one log line, and the
 * controls found at a fixed point into a second. Pictures go another way, from the window through
 * PNG into a folder of the user data. The picture counter is all that is kept from one run of a
 * timer to the next.
 */
#include "src/Client/diagnostics.h"

#include <algorithm>
#include <boost/algorithm/string/join.hpp>

#include "engine/application.h"
#include "engine/core/tree.h"
#include "engine/core/wait.h"
#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/view3d.h"
#include "engine/ui/controls.h"
#include "src/Client/game_client.h"
#include "src/World/world_manager.h"

namespace {

constexpr double DUMP_EVERY_S = 8;
constexpr double SHORTEST_PAUSE_S = 1;
constexpr Vec2 PROBE = {20, 40};  // on the screen: what lies there?

// Climbs to the root by recursion but leaves the root's own name out: a Sky below World below the
// root gives "World/Sky". A nameless node is given by its kind.
std::string path_of(const Node& node) {
    const std::string own = node.name.empty() ? node.kind() : node.name;
    return node.parent() && node.parent()->parent() ? path_of(*node.parent()) + "/" + own : own;
}

std::string text_of(Color color) { return fill_text("(%.2f, %.2f, %.2f, %.2f)", color.r, color.g, color.b, color.a); }

std::string text_of(const Rect& place) {
    return fill_text("[%.0f, %.0f, %.0f x %.0f]", place.position.x, place.position.y, place.size.x, place.size.y);
}

std::string line(std::string_view tag, const std::vector<std::string>& entries) {
    return fill_text("[%s] %s", tag, boost::join(entries, " | "));
}

std::string told(const Environment& one) {
    const Fog& fog = one.fog;
    const Finish& finish = one.finish;
    // A density of exactly 0 is logged as mode=1, where the begin and end of the fog are what
    // describes it; another density is logged as mode=0.
    const bool fog_ends = fog.density == 0;
    const bool adjusted = finish.brightness != 1 || finish.contrast != 1 || finish.saturation != 1;
    std::string text = fill_text("ENV %s amb=%s/%.2f ", path_of(one), text_of(one.ambient), one.ambient_energy);
    text += fill_text("fog=%s/%.4f mode=%d ", text_of(fog.color), fog.density, fog_ends);
    text += fill_text("depth=%.0f-%.0f tonemap=%d exp=%.2f ", fog.begin, fog.end, int(finish.tones), finish.exposure);
    return text + fill_text("adj=%s cc=%s scala3d=%.2f", adjusted, bool(finish.color_table), main_view.resolution);
}

std::string told(const DirectionalLight& one) {
    constexpr auto LIGHT = "LUCE %s col=%s en=%.2f vis=%s";
    return fill_text(LIGHT, path_of(one), text_of(one.color), one.energy, one.visible_in_tree());
}

std::string told(const Material& one) {
    if (const auto* shader = dynamic_cast<const ShaderMaterial*>(&one)) return "shader " + shader->shader;
    const auto* standard = dynamic_cast<const StandardMaterial*>(&one);
    // Neither a shader nor a standard material: its name is all that can be told.
    if (!standard) return one.name;
    const std::string texture = standard->texture ? standard->texture->path : "NULL";
    const bool shines = standard->emission != Color(0, 0, 0);
    constexpr auto STANDARD = "std tex=%s col=%s emis=%s trasp=%d unsh=%d";
    return fill_text(STANDARD, texture, text_of(standard->color), shines, int(one.alpha), !standard->lit);
}

std::string told(const Entity& actor, const MeshNode& mesh) {
    // Only the first slot is described, and a mesh with nothing in it is told as the plain
    // material.
    const auto material = mesh.active_material(0);
    constexpr auto MESH = "ENT %s %s ovl=%s: %s";
    return fill_text(
        MESH,
        actor.entity_name,
        mesh.name,
        bool(mesh.overlay),
        told(material ? *material : plain_material())
    );
}

// A few tell enough of how all are drawn.
std::vector<Entity*> first_actors(const WorldManager* world) {
    constexpr size_t MOST = 3;
    std::vector<Entity*> actors = world ? world->entities() : std::vector<Entity*>();
    // Goes before the cut, so that actors without a model don't use up the three places. _dump_env
    // also relies on it, since it follows modello_3d without a test.
    std::erase_if(actors, [](const Entity* actor) { return !actor->modello_3d; });
    // The minimum keeps resize from growing the list with null pointers: five actors are cut to
    // three, two stay two.
    actors.resize(std::min(actors.size(), MOST));
    return actors;
}

// Nine tenths in both directions are enough: on a 1920 x 1080 screen that is 1728 x 972. A panel
// with a fill of alpha 0.05 or less counts only if it has a picture.
bool covers_the_screen(const Panel& box) {
    return is_shown(&box) && box.size().x >= 0.9f * screen.size.x && box.size().y >= 0.9f * screen.size.y &&
           (box.style->fill.a > 0.05f || box.style->picture);
}

Rect place_of(const Control& control) { return {control.on_screen(), control.size()}; }

// Controls of half the screen's width or more are left out, as the wide containers around
// everything would otherwise be listed at each dump.
bool lies_at_the_probe(const Control& control) {
    const Rect place = place_of(control);
    return is_shown(&control) && place.contains(PROBE) && place.size.x < screen.size.x / 2;
}

void _dump_env(const GameClient& gc) {
    const Node& root = tree().root();
    std::vector<std::string> world, interface;
    for (const auto* one : root.descendants<Environment>()) world.push_back(told(*one));
    for (const auto* one : root.descendants<DirectionalLight>()) world.push_back(told(*one));
    for (const Entity* actor : first_actors(gc.world_manager))
        for (const auto* mesh : actor->modello_3d->descendants<MeshNode>()) world.push_back(told(*actor, *mesh));
    for (const auto* one : root.descendants<Panel>()) {
        const BoxStyle& look = one->style;
        constexpr auto OVERLAY = "OVERLAY %s col=%s mat=%s";
        if (covers_the_screen(*one))
            world.push_back(fill_text(OVERLAY, path_of(*one), text_of(look.fill), bool(look.picture)));
    }
    for (const auto* one : root.descendants<Control>())
        if (lies_at_the_probe(*one)) interface.push_back(path_of(*one) + " " + text_of(place_of(*one)));
    log_line("%s", line("DUMP-ENV", world));
    log_line("%s", line("DUMP-UI", interface));
}

void save_picture(const std::string& folder, int& count) {
    const Image picture = picture_of_window();
    // Leaves before the counter moves, so an empty picture makes no gap in the numbers.
    if (picture.empty()) return;
    const Bytes file = encode_png(picture);
    // The list is built once, so the counter rises by one for both files: the first picture
    // becomes shot_001.png and latest.png, from the same bytes.
    for (const std::string& name : {fill_text("shot_%03d.png", ++count), std::string("latest.png")})
        user_data.write_unsynced(folder + "/" + name, as_text(file));
}

}  // namespace

void start_diagnostics(GameClient& game_client) {
    if (platform.has_argument("--dump-env") || user_data.exists("dump_env.flag"))
        game_client.every(DUMP_EVERY_S, [&game_client] { _dump_env(game_client); });

    if (const auto pause = platform.argument("--autoshot")) {
        const auto tag = platform.argument("--autoshot-tag");
        const std::string folder = tag ? "autoshot_" + *tag : "autoshot";
        // The closure owns the counter and is mutable so that it can raise it. It begins at 0 with
        // each start, so numbering begins at 001 again, and a tag keeps a run's pictures in a
        // folder of their own.
        const auto shoot = [folder, count = 0]() mutable { save_picture(folder, count); };
        // A pause below one second is raised to one: 0.2 becomes 1, while 5 stays 5.
        game_client.every(std::max(SHORTEST_PAUSE_S, Json(*pause).as(0.0)), shoot);
    }
}
