/*
 * Turns lists of kinds, wishes and flights into the client's files. put_effects pairs each wish
 * with its kind and hands both to effect, which makes of each group either a mesh or a set of
 * particles, fitted to the wish. For meshes, light, shape and shaft only lay out Sheets, and
 * mesh_of packs and writes them while its return value describes the file to the client. File
 * names are built from an effect's id, so ids have to be unique before anything of an effect is
 * written. Flights come last and refer to effects by path alone.
 */
#include "practice/maker/effects.h"

#include <array>
#include <cmath>
#include <set>

#include "engine/core/turn.h"
#include "engine/net/packet_writer.h"
#include "engine/text/fill.h"
#include "src/Services/metre.h"

namespace practice {

namespace {

const std::string FOLDER = "Assets/EffettiKalvo/";
constexpr u32 SAME_AS = 0xFFFFFFFF;  // an earlier frame of a mesh

// Its measures are numbers, lists of them, or lists of [time, value ...].
Json scaled(const Json& measure, float size) {
    if (!measure.is_list()) return measure.as(0.0f) * size;
    std::vector<Json> keys;
    for (const Json& key : measure.items()) {
        if (!key.is_list()) {
            keys.emplace_back(key.as(0.0f) * size);
            continue;
        }
        std::vector<float> numbers = key.as(std::vector<float>());
        // Number 0 is the key's time and stays, so the loop starts at 1: [[0, 2], [1, 4]] at size
        // 1.5 becomes [[0, 3], [1, 6]].
        for (size_t i = 1; i < numbers.size(); ++i) numbers[i] *= size;
        keys.emplace_back(numbers);
    }
    return keys;
}

// Shifts each key of a track of [time, x, y, z]; a key has to hold all four numbers. Without a
// track it starts from a single key of zeros, so that the result rests at `by` from time 0 on.
Json moved(const Json& track, Vec3 by) {
    std::vector<Json> keys;
    for (const Json& key : track.is_null() ? std::vector<Json>{std::vector<float>(4)} : track.items()) {
        std::vector<float> numbers = key.as(std::vector<float>());
        for (int i = 0; i < 3; ++i) numbers[size_t(i) + 1] += by[i];
        keys.emplace_back(numbers);
    }
    return keys;
}

// A name stands for the pictures that are called so: "smoke" for smoke_0.png to smoke_3.png.
void choose_pictures(Json& group) {
    constexpr int FRAMES = 4;
    const Json name = group["frames"];
    if (name.is_null()) return;
    std::vector<std::string> pictures;
    for (int frame = 0; frame < FRAMES; ++frame) pictures.push_back(fill_text("%s_%d.png", name.as(""), frame));
    // These take the place of a texture that the group already had. The short form is removed
    // afterwards, so it doesn't end up in the effect's file.
    group.set("texture", pictures);
    group.set("tex_rand", 1);
    group.remove("frames");
}

// A picture on four corners: lower left, lower right, upper right, upper left. Several may share it, from bottom to
// top.
struct Sheet {
    std::array<Vec3, 4> corners;
    float bottom = 0, top = 1;

    Sheet(Vec3 corner, Vec3 right, Vec3 up) : corners{corner, corner + right, corner + right + up, corner + up} {}
    explicit Sheet(std::array<Vec3, 4> at, float from = 0, float to = 1) : corners(at), bottom(from), top(to) {}

    // Two triangles that share the diagonal from corner 0 to corner 2, as six points of five
    // floats each. mesh_of counts on these six when it states the number of points.
    Bytes triangles() const {
        const auto at = [&](size_t corner) {
            const Vec3 place = corners[corner];
            const float u = corner == 1 || corner == 2 ? 1 : 0;
            // The picture's rows count from the top, so heights are turned over: a sheet from 0 to
            // 0.5 has 1 at its lower corners and 0.5 at its upper ones.
            return packet_of(place.x, place.y, place.z, u, 1 - (corner < 2 ? bottom : top));
        };
        return packet_of(at(0), at(1), at(2), at(0), at(2), at(3));
    }
};

// Sheets that are as bright as `pulse` says, from one tenth of a second to the next. `look` says how they are drawn.
Json mesh_of(
    const ContentFolder& content, const std::string& file, const std::vector<Sheet>& sheets, const Json& part,
    const Json& look
) {
    const std::string texture = part["texture"][0].as("");
    const std::vector<float> pulse = part.get("pulse", std::vector<float>{1});
    Bytes triangles;
    for (const Sheet& sheet : sheets) append(triangles, sheet.triangles());
    // Only the first frame carries the points; later ones point back to it and differ in
    // brightness alone. Two sheets with a pulse of [1, 0.5] give the frames 1, 12, points and then
    // 0.5, SAME_AS, 0. A pulse that is given therefore needs at least one value.
    Bytes frames = packet_of(pulse[0], u32(6 * sheets.size()), triangles);
    for (size_t i = 1; i < pulse.size(); ++i) append(frames, packet_of(pulse[i], SAME_AS, u32(0)));
    content.put(
        FOLDER + file,
        packet_of(u32(1), u32(pulse.size()), u8(1), u16(texture.size()), as_bytes(texture), frames)
    );
    return {{"file", file}, {"loop", 1}, {"ritardo", 0.1}, {"elementi", std::vector<Json>{look}}};
}

// Light on the effect's upright axis: [width, low, high]. A strip turns to whoever looks, as long as it stands; two
// that cross are seen whichever way they are held, such as around a blade.
Json light(const ContentFolder& content, const std::string& file, const Json& part, const Json& wish) {
    const bool crossed = part["strip"].is_null();
    // The wish's size scales the width and both heights alike: a strip of [40, 10, 110] at 1.5 is
    // 60 wide and reaches from 15 to 165.
    const Vec3 size = part.get(crossed ? "cross" : "strip", Vec3(0)) * wish.get("size", 1.0f);
    const Vec3 foot = {0, 0, size.y}, up = {0, 0, size.z - size.y}, right = {size.x, 0, 0}, back = {0, size.x, 0};
    std::vector<Sheet> sheets = {{foot - right / 2.0f, right, up}};
    // The second sheet stands at a right angle to the first and has the same axis, since each is
    // moved back by half its own width.
    if (crossed) sheets.push_back({foot - back / 2.0f, back, up});
    const Json color = Vec4(wish.get("color", Vec3(1)), 1);
    return mesh_of(content, file, sheets, part, {{"billboard", crossed ? 0 : 2}, {"colore", color}});
}

// Light that follows something bent and long: {"width": 9, "along": [[back, up], ...]}, such as a limb of a bow.
std::vector<Sheet> bent(const Json& part, float size) {
    const float half = part.get("width", 0.0f) / 2 * size;
    std::vector<Vec3> way;
    for (const Json& point : part["along"].items()) way.push_back(Vec3(0, point.as(Vec2(0))) * size);
    // The number of stretches between points, not of points. Each stretch gets an equal share of
    // the picture whatever its length: with three points the first shows 0 to 0.5 and the second
    // 0.5 to 1.
    const auto count = float(way.size() - 1);
    std::vector<Sheet> sheets;
    // The whole way is laid twice, once widened sideways and once upwards, so that it doesn't
    // vanish when one of the two is seen edge on.
    for (const Vec3& aside : {Vec3(half, 0, 0), Vec3(0, half, 0)})
        for (size_t i = 0; i + 1 < way.size(); ++i) {
            const Vec3 from = way[i], to = way[i + 1];
            const std::array corners = {from - aside, from + aside, to + aside, to - aside};
            sheets.emplace_back(corners, float(i) / count, float(i + 1) / count);
        }
    return sheets;
}

// Panes that stand around somebody: {"panes": 12, "rings": [[radius, height], ...]}, from the lowest ring to the
// highest. "filled" is the part of the way round that they take: the rest lies open between them.
std::vector<Sheet> around(const Json& part, float size) {
    const int panes = part.get("panes", 1);
    // With 12 panes and "filled" at 0.5, a pane's middle comes every 30 degrees and the pane
    // reaches 7.5 degrees to either side of it, which leaves gaps of 15.
    const float each = WHOLE_TURN / float(panes), half = each / 2 * part.get("filled", 1.0f);
    std::vector<Vec2> rings;
    for (const Json& ring : part["rings"].items()) rings.push_back(ring.as(Vec2(0)) * size);
    // Angle 0 lies towards negative y, the direction in which a shaft flies.
    const auto at = [](Vec2 ring, float angle) {
        return Vec3(ring.x * std::sin(angle), -ring.x * std::cos(angle), ring.y);
    };
    std::vector<Sheet> sheets;
    for (size_t i = 0; i + 1 < rings.size(); ++i)
        for (int pane = 0; pane < panes; ++pane) {
            const float left = each * float(pane) - half, right = each * float(pane) + half;
            const Vec2 low = rings[i], high = rings[i + 1];
            sheets.emplace_back(std::array{at(low, left), at(low, right), at(high, right), at(high, left)});
        }
    return sheets;
}

// A group that has both "along" and "rings" follows "along". The size goes into the corners
// themselves, so the entry needs only the colour.
Json shape(const ContentFolder& content, const std::string& file, const Json& part, const Json& wish) {
    const float size = wish.get("size", 1.0f);
    const std::vector<Sheet> sheets = part["along"].is_null() ? around(part, size) : bent(part, size);
    const Json color = Vec4(wish.get("color", Vec3(1)), 1);
    return mesh_of(content, file, sheets, part, {{"colore", color}});
}

// Something long that flies ahead, seen from all sides: [length, width]. Its picture looks to the right.
Json shaft(const ContentFolder& content, const std::string& file, const Json& part) {
    const Vec2 size = part.get("shaft", Vec2(0));
    // The middle of the shaft is at the origin: a length of 80 reaches from y = 40 behind to y =
    // -40 ahead. `ahead` serves as each sheet's way to the right, which puts the right end of the
    // picture in front.
    const Vec3 back = {0, size.x / 2, 0}, ahead = {0, -size.x, 0}, aside = {size.y, 0, 0}, up = {0, 0, size.y};
    const std::vector<Sheet> sheets = {{back - aside / 2.0f, ahead, aside}, {back - up / 2.0f, ahead, up}};
    return mesh_of(content, file, sheets, part, {{"dst", 6}});
}

Json effect(const ContentFolder& content, const std::string& id, const Json& kind, const Json& wish) {
    std::vector<Json> groups, meshes;
    for (Json group : kind.items()) {
        // Counts only the meshes made so far, so groups of particles leave no gaps: the first mesh
        // of "click" is click_0.mde even if particles come before it.
        const std::string mesh_file = fill_text("%s_%d.mde", id, meshes.size());
        // The first key that is found decides: strip or cross, then along or rings, then shaft. A
        // group without any of them is one of particles.
        if (!group["strip"].is_null() || !group["cross"].is_null()) {
            meshes.push_back(light(content, mesh_file, group, wish));
            continue;
        }
        if (!group["along"].is_null() || !group["rings"].is_null()) {
            meshes.push_back(shape(content, mesh_file, group, wish));
            continue;
        }
        if (!group["shaft"].is_null()) {
            meshes.push_back(shaft(content, mesh_file, group));
            continue;
        }
        choose_pictures(group);
        const Vec3 color = wish.get("color", Vec3(1));
        for (int i = 0; i < 3; ++i) {
            const char* part = std::array{"p_r", "p_g", "p_b"}[size_t(i)];
            // A channel that the kind leaves out counts as full from time 0, so that the wish's
            // colour still applies: a green of 0.88 turns a missing p_g into [[0, 0.88]].
            const Json white = std::vector<Json>{std::vector<float>{0, 1}};
            group.set(part, scaled(group[part].is_null() ? white : group[part], color[i]));
        }
        for (const char* measure : {"e_sx", "e_sy", "e_size", "raggio", "posizione", "dimensione"})
            if (!group[measure].is_null()) group.set(measure, scaled(group[measure], wish.get("size", 1.0f)));
        // Comes after the scaling, so "at" is not scaled itself: a height of 10 at size 2, moved
        // up by 5, ends at 25 and not at 30.
        if (const Json at = wish["at"]; !at.is_null())
            group.set("posizione", moved(group["posizione"], at.as(Vec3(0))));
        if (const Json aside = wish["aside"]; !aside.is_null())
            group.set("e_dx", std::vector<Json>{std::vector<float>{0, aside.as(0.0f)}});
        // Has to follow choose_pictures, whose four pictures it replaces. Meshes have left the
        // loop by now and keep the texture of their kind.
        if (const Json texture = wish["texture"]; !texture.is_null()) group.set("texture", std::vector<Json>{texture});
        groups.push_back(group);
    }
    // Meshes are moved here, once for all branches. Their size is already in their points, so "at"
    // stays unscaled for them too.
    if (const Json at = wish["at"]; !at.is_null())
        for (Json& mesh : meshes) mesh.set("posizione", moved(mesh["posizione"], at.as(Vec3(0))));
    return {{"particelle", groups}, {"meshe", meshes}};
}

Json flight(const Json& wish) {
    const auto effect = [](const std::string& name) { return "d:/practice/" + name + ".mse"; };
    // In 64 bits, because the sum doesn't fit a signed 32-bit number: a tail of "ff8000" becomes
    // 0xffff8000, with the topmost byte for full opacity.
    const i64 opaque = 0xff000000;
    const Json carried = {
        {"mse", effect(wish.get("effect", ""))},
        {"coda", 1},
        {"lunghezza", wish.get("seconds", 0.25)},
        {"colore", opaque + std::stoll(wish.get("tail", "ffffff"), nullptr, 16)},
        {"dimensione", wish.get("width", 3.0)},
    };
    return {
        {"velocita", wish.get("speed", 20.0) * METRE},
        {"insegue", int(wish.get("follows", false))},
        {"raggio_arrivo", 40},
        {"effetto_arrivo", effect(wish.get("arrives", ""))},
        {"allegati", std::vector<Json>{carried}},
    };
}

}  // namespace

void put_effects(const ContentFolder& content, const std::filesystem::path& folder, const Swings& swings) {
    const Json kinds = read_json_file(folder / "kinds.json");
    Json index = Json::object();
    Json sounds = Json::object();
    std::set<std::string> ids;
    for (const auto& [path, wish] : read_json_file(folder / "effects.json").entries()) {
        const Json kind = kinds[wish.get("kind", "")];
        // Only the file's name without folder and ending: ".../click/click.mse" gives "click".
        // Paths in different folders can thus clash, and the check below stops that before one
        // effect overwrites the other's files.
        const std::string id = std::filesystem::path(path).stem();
        if (kind.is_null()) throw Mistake(path + " is of no kind that there is");
        if (!ids.insert(id).second) throw Mistake("two effects are called " + id);
        index.set(path, id);
        if (const Json sound = wish["sound"]; !sound.is_null())  // at once
            sounds.set(path, std::vector<Json>{std::vector<Json>{0, sound}});
        content.put_json(FOLDER + id + ".json", effect(content, id, kind, wish));
    }
    swings.put(content, index);
    content.put_json(FOLDER + "effetti.json", index);
    content.put_json("Assets/Audio/suoni_effetti.json", sounds);

    Json by_type = Json::object(), by_file = Json::object();
    for (const auto& [name, wish] : read_json_file(folder / "flights.json").entries()) {
        for (const Json& type : wish["types"].items()) by_type.set(type.as(""), name);
        // Each flight can be found in two ways, by the types that its wish lists and by a file
        // name such as "practice/arrow.msf" for "arrow".
        by_file.set(fill_text("practice/%s.msf", name), name);  // as motions call it
        content.put_json(FOLDER + "volo/" + name + ".json", flight(wish));
    }
    content.put_json(FOLDER + "volo/voli.json", by_type);
    content.put_json(FOLDER + "volo/msf.json", by_file);
}

}  // namespace practice
