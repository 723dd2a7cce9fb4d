#include "practice/maker/swings.h"

#include <boost/algorithm/string/replace.hpp>

#include "engine/net/packet_writer.h"
#include "engine/scene/animation.h"
#include "engine/scene/model.h"
#include "engine/text/fill.h"
#include "practice/maker/packed.h"
#include "src/World/Objects/object_frame.h"

namespace practice {

namespace {

constexpr double FADES = 0.16;  // so long ago the blade was where its light ends
constexpr double STEP = 1 / 60.0;
constexpr size_t VERTEX = 5 * sizeof(float);
constexpr int BENDS = 2;  // of the light's edge in each step

struct Edge {
    Vec3 inner, outer;
};

// A clip has few poses in so short a time: between them the light bends softly.
std::vector<Edge> smoothed(std::vector<Edge> way) {
    constexpr int TIMES = 6;
    for (int time = 0; time < TIMES; ++time) {
        const std::vector<Edge> before = way;
        for (size_t i = 1; i + 1 < way.size(); ++i) {
            way[i].inner = (before[i - 1].inner + before[i].inner * 2.0f + before[i + 1].inner) / 4.0f;
            way[i].outer = (before[i - 1].outer + before[i].outer * 2.0f + before[i + 1].outer) / 4.0f;
        }
    }
    return way;
}

// Where the blade is while it cuts, from bend to bend.
std::vector<Edge> way_of(Node3D& figure, AnimationPlayer& player, double from, double cuts, float blade) {
    constexpr float INNER = 0.08f, OUTER = 1.04f;  // of the blade
    const Skeleton& skeleton = *figure.descendant<Skeleton>();
    const int hand = skeleton.bone("equip_right_hand");
    std::vector<Edge> way;
    for (double time = 0; time <= cuts; time += STEP / BENDS) {
        player.seek(from + time);
        const Mat4 hold = skeleton.world_transform() * skeleton.bone_transform(hand);
        const auto at = [&](float along) { return to_frame(Vec3(hold * Vec4(0, 0, blade * along, 1))); };
        way.push_back({at(INNER), at(OUTER)});
    }
    return smoothed(std::move(way));
}

// The light at that bend of the way, or after it. Its picture has the hilt on the left and the blade's tip on the
// right; at the top is the blade, and at the bottom the light's end.
Bytes light_behind(const std::vector<Edge>& way, int blade) {
    constexpr int LENGTH = int(FADES / STEP * BENDS);
    Bytes triangles;
    const auto put = [&](Vec3 place, float u, int bend) {
        append(triangles, packet_of(place.x, place.y, place.z, u, float(blade - bend) / LENGTH));
    };
    const int ends = std::min(blade, int(way.size()) - 1);
    for (int bend = std::max(blade - LENGTH, 0); bend < ends; ++bend) {
        const Edge &one = way[size_t(bend)], &next = way[size_t(bend) + 1];
        put(one.inner, 0, bend), put(one.outer, 1, bend), put(next.outer, 1, bend + 1);
        put(one.inner, 0, bend), put(next.outer, 1, bend + 1), put(next.inner, 0, bend + 1);
    }
    return triangles;
}

// Brighter than white, so that the edge shines and only what fades shows its colour.
Vec4 light(const std::string& hex) {
    constexpr float BRIGHT = 1.45f / 255;
    const unsigned long color = std::stoul(hex, nullptr, 16);
    return {float(color >> 16) * BRIGHT, float(color >> 8 & 255) * BRIGHT, float(color & 255) * BRIGHT, 1};
}

std::string clip_of(const std::string& entry) { return entry.substr(0, entry.find(' ')); }
std::string name_of(const std::string& entry) { return "swing_" + boost::replace_all_copy(entry, " ", "_"); }

}  // namespace

Swings::Swings(const std::filesystem::path& sources)
    : _swings(read_json_file(sources / "effects/swings.json")),
      _moves(sources / "content/Assets/Models/PC/moves_m.glb") {}

std::vector<Swing> Swings::of(const std::string& clip) const {
    std::vector<Swing> found;
    for (const auto& [entry, swing] : _swings.entries())
        if (clip_of(entry) == clip)
            found.push_back({swing[0].as(0.0), fill_text("d:/practice/%s.mse", name_of(entry))});
    return found;
}

void Swings::put(const ContentFolder& content, Json& index) const {
    const auto model = read_model(read_needed_file(_moves), _moves.string());
    if (!model || !model->clips) throw Mistake(_moves.string() + " has no clips");
    const std::string folder = "Assets/EffettiKalvo/";
    for (const auto& [entry, swing] : _swings.entries()) {
        const auto figure = model->instance();
        AnimationPlayer& player = figure->add<AnimationPlayer>(model->clips);
        if (!player.play(clip_of(entry))) throw Mistake("there is no clip " + clip_of(entry));
        const double begins = swing[0].as(0.0), cuts = swing[1].as(0.0);
        const std::vector<Edge> way = way_of(*figure, player, begins, cuts, swing[2].as(0.0f));

        const std::string name = name_of(entry), picture = "swing.png";
        const int steps = int((cuts + FADES) / STEP);
        Bytes file = packet_of(u32(1), u32(steps), u8(1), u16(picture.size()), as_bytes(picture));
        for (int step = 0; step < steps; ++step) {
            const Bytes triangles = light_behind(way, step * BENDS + 1);
            append(file, packet_of(1.0f, u32(triangles.size() / VERTEX), triangles));
        }
        content.put(folder + name + ".mde", packet_of(as_bytes("QWMZ"), u32(file.size()), packed(file)));

        const Json look = {{"colore", light(swing[3].as("ffffff"))}};
        const Json mesh = {{"file", name + ".mde"}, {"ritardo", STEP}, {"elementi", std::vector<Json>{look}}};
        content.put_json(folder + name + ".json", {{"meshe", std::vector<Json>{mesh}}});
        index.set(fill_text("d:/practice/%s.mse", name), name);
    }
}

}  // namespace practice
