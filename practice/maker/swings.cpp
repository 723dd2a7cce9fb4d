#include "practice/maker/swings.h"

#include "engine/net/packet_writer.h"
#include "engine/scene/animation.h"
#include "engine/scene/model.h"
#include "engine/text/fill.h"
#include "src/World/Objects/object_frame.h"

namespace practice {

namespace {

constexpr int PICTURES = 8;     // show how the light runs along the way and fades
constexpr double EACH = 0.035;  // seconds
constexpr double CUTS = 0.2;    // seconds for which it gets longer: so far the first six pictures go
constexpr int STEPS = 22;       // of the way

struct Vertex {
    Vec3 place;
    Vec2 uv;
};

// Left the inner end of the light, right the blade's tip; below where it began.
Bytes ribbon(Node3D& figure, AnimationPlayer& player, double from, float blade) {
    const Skeleton& skeleton = *figure.descendant<Skeleton>();
    const int hand = skeleton.bone("equip_right_hand");
    const auto edge = [&](int step) {
        const float part = float(step) / STEPS;
        player.seek(from + CUTS * part);
        const Mat4 hold = skeleton.world_transform() * skeleton.bone_transform(hand);
        const auto at = [&](float along, float u) {
            return Vertex{to_frame(Vec3(hold * Vec4(0, 0, blade * along, 1))), {u, 1 - part}};
        };
        return std::pair(at(0.3f, 0), at(1.04f, 1));
    };
    Bytes triangles;
    for (int step = 0; step < STEPS; ++step) {
        const auto [inner, outer] = edge(step);
        const auto [next_inner, next_outer] = edge(step + 1);
        for (const Vertex& corner : {inner, outer, next_outer, inner, next_outer, next_inner})
            append(triangles, packet_of(corner.place.x, corner.place.y, corner.place.z, corner.uv.x, corner.uv.y));
    }
    return triangles;
}

std::string name_of(const std::string& clip) { return "swing_" + clip; }

}  // namespace

Swings::Swings(const std::filesystem::path& sources)
    : _swings(read_json_file(sources / "effects/swings.json")),
      _moves(sources / "content/Assets/Models/PC/moves_m.glb") {}

std::optional<Swing> Swings::of(const std::string& clip) const {
    if (_swings[clip].is_null()) return {};
    return Swing{_swings[clip][0].as(0.0), fill_text("d:/practice/%s.mse", name_of(clip))};
}

void Swings::put(const ContentFolder& content, Json& index) const {
    const auto model = read_model(read_needed_file(_moves), _moves.string());
    if (!model || !model->clips) throw Mistake(_moves.string() + " has no clips");
    const std::string folder = "Assets/EffettiKalvo/";
    for (const auto& [clip, swing] : _swings.entries()) {
        const auto figure = model->instance();
        AnimationPlayer& player = figure->add<AnimationPlayer>(model->clips);
        if (!player.play(clip)) throw Mistake("there is no clip " + clip);
        const Bytes triangles = ribbon(*figure, player, swing[0].as(0.0), swing[1].as(0.0f));

        const std::string name = name_of(clip);
        Bytes file = packet_of(u32(1), u32(1), u8(PICTURES));
        for (int i = 0; i < PICTURES; ++i) {
            const std::string picture = fill_text("swing_%d.png", i);
            append(file, packet_of(u16(picture.size()), as_bytes(picture)));
        }
        append(file, packet_of(1.0f, u32(6 * STEPS), triangles));
        content.put(folder + name + ".mde", file);

        const Json look = {{"dst", 6}, {"colore", Vec4(1.5f, 1.55f, 1.65f, 1)}, {"tex_ritardo", EACH}, {"tex_loop", 0}};
        const Json mesh = {
            {"file", name + ".mde"},
            {"ritardo", EACH * PICTURES},
            {"elementi", std::vector<Json>{look}}};
        content.put_json(folder + name + ".json", {{"meshe", std::vector<Json>{mesh}}});
        index.set(fill_text("d:/practice/%s.mse", name), name);
    }
}

}  // namespace practice
