#include "practice/maker/swings.h"

#include <boost/algorithm/string/replace.hpp>

#include "engine/net/packet_writer.h"
#include "engine/scene/animation.h"
#include "engine/scene/model.h"
#include "engine/text/fill.h"
#include "src/World/Objects/object_frame.h"

namespace practice {

namespace {

constexpr int PICTURES = 8;     // show how the light runs along the way and fades
constexpr int LENGTHENING = 6;  // of them: while the blade cuts
constexpr double CUTS = 0.2;    // seconds, if the table doesn't say otherwise
constexpr int STEPS = 22;       // of the way

struct Edge {
    Vec3 inner, outer;
};

// A clip has few poses in so short a time: between them the light bends softly.
std::vector<Edge> smoothed(std::vector<Edge> way) {
    constexpr int TIMES = 14;
    for (int time = 0; time < TIMES; ++time) {
        const std::vector<Edge> before = way;
        for (size_t i = 1; i + 1 < way.size(); ++i) {
            way[i].inner = (before[i - 1].inner + before[i].inner * 2.0f + before[i + 1].inner) / 4.0f;
            way[i].outer = (before[i - 1].outer + before[i].outer * 2.0f + before[i + 1].outer) / 4.0f;
        }
    }
    return way;
}

// Left the inner end of the light, right the blade's tip; below where it began.
Bytes ribbon(Node3D& figure, AnimationPlayer& player, double from, double cuts, float blade) {
    constexpr float INNER = 0.06f, OUTER = 1.12f;  // of the blade
    const Skeleton& skeleton = *figure.descendant<Skeleton>();
    const int hand = skeleton.bone("equip_right_hand");
    std::vector<Edge> way;
    for (int step = 0; step <= STEPS; ++step) {
        player.seek(from + cuts * step / STEPS);
        const Mat4 hold = skeleton.world_transform() * skeleton.bone_transform(hand);
        const auto at = [&](float along) { return to_frame(Vec3(hold * Vec4(0, 0, blade * along, 1))); };
        way.push_back({at(INNER), at(OUTER)});
    }
    way = smoothed(std::move(way));
    Bytes triangles;
    const auto put = [&triangles](Vec3 place, float u, int step) {
        append(triangles, packet_of(place.x, place.y, place.z, u, 1 - float(step) / STEPS));
    };
    for (int step = 0; step < STEPS; ++step) {
        const Edge &one = way[size_t(step)], &next = way[size_t(step) + 1];
        put(one.inner, 0, step), put(one.outer, 1, step), put(next.outer, 1, step + 1);
        put(one.inner, 0, step), put(next.outer, 1, step + 1), put(next.inner, 0, step + 1);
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
        const double cuts = swing[3].as(CUTS), each = cuts / LENGTHENING;
        const Bytes triangles = ribbon(*figure, player, swing[0].as(0.0), cuts, swing[1].as(0.0f));

        const std::string name = name_of(entry);
        Bytes file = packet_of(u32(1), u32(1), u8(PICTURES));
        for (int i = 0; i < PICTURES; ++i) {
            const std::string picture = fill_text("swing_%d.png", i);
            append(file, packet_of(u16(picture.size()), as_bytes(picture)));
        }
        append(file, packet_of(1.0f, u32(6 * STEPS), triangles));
        content.put(folder + name + ".mde", file);

        const Json look = {
            {"dst", 6},
            {"colore", light(swing[2].as("ffffff"))},
            {"tex_ritardo", each},
            {"tex_loop", 0}};
        const Json mesh = {
            {"file", name + ".mde"},
            {"ritardo", each * PICTURES},
            {"elementi", std::vector<Json>{look}}};
        content.put_json(folder + name + ".json", {{"meshe", std::vector<Json>{mesh}}});
        index.set(fill_text("d:/practice/%s.mse", name), name);
    }
}

}  // namespace practice
