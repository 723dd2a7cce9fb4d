#include "src/Client/diagnostics.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/core/tree.h"
#include "engine/core/wait.h"
#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/ui/controls.h"

namespace {

constexpr double DUMP_EVERY_S = 8;
constexpr double SHORTEST_PAUSE_S = 1;
constexpr Vec2 PROBE = {20, 40};  // on the screen: what lies there?

std::string path_of(const Node& node) {
    const std::string own = node.name.empty() ? node.kind() : node.name;
    return node.parent() && node.parent()->parent() ? path_of(*node.parent()) + "/" + own : own;
}

std::string text_of(Color color) { return fill_text("(%.2f, %.2f, %.2f, %.2f)", color.r, color.g, color.b, color.a); }

std::string line(std::string_view tag, const std::vector<std::string>& entries) {
    std::string all;
    for (const std::string& entry : entries) all += (all.empty() ? "" : " | ") + entry;
    return fill_text("[%s] %s", tag, all);
}

std::string told(const Environment& one) {
    const Fog& fog = one.fog;
    std::string text = fill_text("ENV %s amb=%s/%.2f ", path_of(one), text_of(one.ambient), one.ambient_energy);
    text += fill_text("fog=%s/%.4f depth=%.0f-%.0f ", text_of(fog.color), fog.density, fog.begin, fog.end);
    return text + fill_text("tonemap=%d exp=%.2f", int(one.finish.tones), one.finish.exposure);
}

std::string told(const DirectionalLight& one) {
    constexpr auto LIGHT = "LUCE %s col=%s en=%.2f vis=%s";
    return fill_text(LIGHT, path_of(one), text_of(one.color), one.energy, one.visible_in_tree());
}

bool covers_the_screen(const Panel& box) {
    return is_shown(&box) && box.size().x >= 0.9f * screen.size.x && box.size().y >= 0.9f * screen.size.y &&
           box.style->fill.a > 0.05f;
}

bool lies_at_the_probe(const Control& control) {
    const Rect place = {control.on_screen(), control.size()};
    return is_shown(&control) && place.contains(PROBE) && place.size.x < screen.size.x / 2;
}

void _dump_env() {
    const Node& root = tree().root();
    std::vector<std::string> world, interface;
    for (const auto* one : root.descendants<Environment>()) world.push_back(told(*one));
    for (const auto* one : root.descendants<DirectionalLight>()) world.push_back(told(*one));
    for (const auto* one : root.descendants<Panel>())
        if (covers_the_screen(*one))
            world.push_back(fill_text("OVERLAY %s col=%s", path_of(*one), text_of(one->style->fill)));
    for (const auto* one : root.descendants<Control>())
        if (lies_at_the_probe(*one)) interface.push_back(path_of(*one));
    log_line("%s", line("DUMP-ENV", world));
    log_line("%s", line("DUMP-UI", interface));
}

void save_picture(const std::string& folder, int& count) {
    const Image picture = picture_of_window();
    if (picture.empty()) return;
    const Bytes file = encode_png(picture);
    for (const std::string& name : {fill_text("shot_%03d.png", ++count), std::string("latest.png")})
        user_data.write_unsynced(folder + "/" + name, as_text(file));
}

}  // namespace

void start_diagnostics(Node& game_client) {
    if (platform.has_argument("--dump-env") || user_data.exists("dump_env.flag"))
        game_client.every(DUMP_EVERY_S, _dump_env);

    if (const auto pause = platform.argument("--autoshot")) {
        const auto tag = platform.argument("--autoshot-tag");
        const std::string folder = tag ? "autoshot_" + *tag : "autoshot";
        const auto shoot = [folder, count = 0]() mutable { save_picture(folder, count); };
        game_client.every(std::max(SHORTEST_PAUSE_S, Json(*pause).as(0.0)), shoot);
    }
}
