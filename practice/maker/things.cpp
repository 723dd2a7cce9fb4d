#include "practice/maker/things.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/scene/model.h"
#include "engine/text/fill.h"
#include "practice/maker/noise.h"
#include "practice/maker/trees.h"
#include "src/Services/metre.h"

namespace practice {

namespace {

constexpr int FIRST_VNUM = 1001;
constexpr float TRUNK_HEIGHT = 4;  // nobody walks above it
constexpr float STEP = 0.42f;      // so high are those of a path

// Where the flowers of a bed stand around its first one, and how each is turned.
struct InBed {
    Vec2 aside;
    float turn;
};
constexpr InBed BED[] = {{{}, 10}, {{1.1f, 0.5f}, 70}, {{-0.8f, 0.9f}, 130}, {{0.3f, -1}, 200}, {{1.9f, -0.6f}, 260}};

// Where steps lie across a path that climbs, and how they are turned: with their backs to the hill.
template <class Place> void climb(const Land& land, const std::vector<Vec2>& through, const Place& place) {
    constexpr float FORTH = 0.1f;
    float last = land.height(through.front());
    for (size_t i = 1; i < through.size(); ++i) {
        const Vec2 way = through[i] - through[i - 1];
        const Vec2 ahead = glm::normalize(way);
        for (float gone = 0; gone < glm::length(way); gone += FORTH) {
            const Vec2 at = through[i - 1] + ahead * gone;
            const float height = land.height(at);
            if (std::abs(height - last) < STEP) continue;
            const Vec2 uphill = height > last ? ahead : -ahead;
            const float askew = 14 * (chance(glm::ivec2(at * 10.0f), 900) - 0.5f);  // nobody measured them
            place(at, std::round(glm::degrees(std::atan2(-uphill.x, -uphill.y)) + askew));
            last = height;
        }
    }
}

// A shape that stops walkers: its kind, place, measures and turn. The client wants centimetres, with z up.
Json shape(int kind, Vec3 at, Vec3 measures, Quat turn = {}) {
    at *= METRE, measures *= METRE;
    return std::vector<
        float>{float(kind), at.x, at.y, at.z, measures.x, measures.y, measures.z, turn.x, turn.y, turn.z, turn.w};
}

// Four upright rectangles. One slides along them, and boxes would only stop. They end before the corners, where walkers
// would get caught between two. But the gap has to be so small that nobody comes nearer to a wall there than half of a
// step: his next one would lead him inside, and never out again. A passage is open at both its ends (x).
std::vector<Json> walls(Vec3 size, float aside = 0, bool passage = false) {
    constexpr float FREE = 0.2f, HIP = 1.5f;  // metres; what is lower would be walked over
    const float height = std::max(size.z, HIP);
    const Vec3 wall = glm::max(size - 2 * FREE, 0.1f);
    const Quat facing_y = glm::angleAxis(glm::half_pi<float>(), Vec3(1, 0, 0));
    const Quat facing_x = Quat(0.5f, 0.5f, 0.5f, 0.5f);
    std::vector<Json> sides;
    for (const float side : {-0.5f, 0.5f}) {
        sides.push_back(shape(0, {aside, size.y * side, height / 2}, {wall.x, height, 0}, facing_y));
        if (passage) continue;
        sides.push_back(shape(0, {aside + size.x * side, 0, height / 2}, {wall.y, height, 0}, facing_x));
    }
    return sides;
}

std::vector<Json> walls_beside(float doorway, Vec3 size) {
    const float wide = (size.x - doorway) / 2, aside = (size.x + doorway) / 4;
    std::vector<Json> sides = walls({wide, size.y, size.z}, -aside);
    std::ranges::move(walls({wide, size.y, size.z}, aside), std::back_inserter(sides));
    return sides;
}

// Who touches a cylinder stops unless he turns away. Nobody minds that at a tree, but at a haystack he would run on the
// spot with open grass before him. So eight upright rectangles stand around what is wide; they end before the corners,
// as walls() tells, and these are so blunt that the gaps may be larger.
std::vector<Json> round_thing(float radius) {
    constexpr float WIDE = 1, FREE = 0.3f;  // metres
    constexpr int SIDES = 8;
    if (radius < WIDE) return {shape(3, {}, {radius, TRUNK_HEIGHT, 0})};
    const float from_middle = 0.97f * radius;  // as the corners stand out
    const float wide = 2 * from_middle * std::tan(glm::pi<float>() / SIDES) - 2 * FREE;
    const Quat upright = glm::angleAxis(glm::half_pi<float>(), Vec3(1, 0, 0));
    std::vector<Json> sides;
    for (int i = 0; i < SIDES; ++i) {
        const Quat around = glm::angleAxis(glm::two_pi<float>() * float(i) / SIDES, Vec3(0, 0, 1));
        const Vec3 at = around * Vec3(0, from_middle, 0) + Vec3(0, 0, TRUNK_HEIGHT / 2);
        sides.push_back(shape(0, at, {wide, TRUNK_HEIGHT, 0}, around * upright));
    }
    return sides;
}

std::vector<Json> shapes_of(const Things::Kind& kind) {
    if (kind.trunk) return round_thing(kind.trunk);
    return kind.doorway ? walls_beside(kind.doorway, kind.size) : walls(kind.size, 0, kind.passage);
}

constexpr float MAN_HIGH = 1.8f;  // metres; what is no higher leans with the ground

// None for what hangs above the ground.
Foot foot_of_model(const std::filesystem::path& file) {
    constexpr float TOUCHES = 0.1f, ROOTED = 0.2f;  // metres; what reaches so far into the earth doesn't lean
    constexpr float ROUND = 0.7f;                   // few things fill the corners of the box around them
    const auto model = read_model(read_needed_file(file), file.filename());
    if (!model) throw Mistake(file.string() + " can't be read");
    Box box;
    for (const auto& mesh : model->meshes) box.add(mesh->box);
    const Vec3 low = box.low / METRE, high = box.high / METRE;
    if (low.y > TOUCHES) return {};
    const bool leans = high.y < MAN_HIGH && low.y > -ROOTED;
    return {ROUND * Vec2(low.x, low.z), ROUND * Vec2(high.x, high.z), -low.y, leans};
}

// As trees.cpp grows them. None for what blooms above a pot.
Foot foot_of_plant(const Json& plant) {
    constexpr float ROOTS = 1.3f, WOOD_IN_EARTH = 0.2f;
    const float trunk = plant.get("trunk", 0.0f) * ROOTS, sunk = plant.get("sunk", 0.0f);
    const Vec2 arch = plant.get("arch", Vec2());
    if (sunk < 0) return {};
    if (trunk > 0 || arch.x > 0) {
        const Vec2 half = trunk > 0 ? Vec2(trunk) : Vec2(arch.x / 2, 0.4f);
        return {-half, half, WOOD_IN_EARTH};
    }
    const float width = plant.get("width", 1.0f), height = plant.get("height", 0.0f);
    const Vec2 half = Vec2(width / 4);  // most stalks grow in the middle
    return {-half, half, sunk, height < width * 0.75f};
}

}  // namespace

Things::Things(const Json& list, const std::filesystem::path& models, const Json& trees) {
    int vnum = FIRST_VNUM;
    for (const auto& [name, thing] : list.entries()) {
        std::string source;
        Foot foot;
        const std::filesystem::path model = models / (name + ".glb");
        if (thing.get("effect", false)) source = "d:/practice/" + name + ".mse";
        else if (!trees[name].is_null()) source = fill_text(TREE_PATH, name), foot = foot_of_plant(trees[name]);
        else if (std::filesystem::exists(model)) source = "practice/" + name + ".gr2", foot = foot_of_model(model);
        const Vec3 size = thing.get("size", Vec3());
        if (size.x > 0) foot.low = Vec2(size) / -2.0f, foot.high = -foot.low;  // without its eaves
        if (thing.get("upright", false)) foot.leans = false;
        if (thing.get("passage", false)) foot = {};  // it mustn't sink into the land that rises with its deck
        _kinds[name] = {
            .vnum = vnum++,
            .size = size,
            .trunk = thing.get("trunk", 0.0f),
            .doorway = thing.get("doorway", 0.0f),
            .reach = thing.get("reach", 0.0f),
            .color = thing.get("color", Vec3()),
            .floats = thing.get("floats", false),
            .passage = thing.get("passage", false),
            .foot = foot,
            .source = source,
        };
    }
}

const Things::Kind& Things::find(const std::string& name) const {
    const auto found = _kinds.find(name);
    if (found == _kinds.end()) throw Mistake("there is no thing \"" + name + "\"");
    return found->second;
}

void Things::put_tables(const ContentFolder& content) const {
    Json models = Json::object();
    Json obstacles = Json::object();
    for (const auto& [name, kind] : _kinds) {
        if (kind.source.ends_with(".gr2")) models.set(kind.source, name + ".glb");
        if (!kind.trunk && kind.size == Vec3()) continue;
        const Vec3 size = METRE * (kind.trunk ? Vec3(kind.trunk * 2, kind.trunk * 2, TRUNK_HEIGHT) : kind.size);
        obstacles.set(
            std::to_string(kind.vnum),
            {
                {"t", kind.trunk ? "T" : "B"},
                {"c", shapes_of(kind)},
                {"b", std::vector<float>{-size.x / 2, -size.y / 2, 0, size.x / 2, size.y / 2, size.z}},
            }
        );
    }
    content.put_json("Assets/Models/Objects/oggetti.json", models);
    content.put_json("Assets/Models/Objects/due_facce.json", Json::object());
    content.put_json("Assets/Data/collisioni/oggetti.json", Json({{"oggetti", obstacles}}));
}

std::vector<Things::Placed> Things::place_on(const Land& land, const Json& map) const {
    std::vector<Placed> placed;
    const auto add = [&](const std::string& name, Vec2 at, float turn) {
        if (const Kind& kind = find(name); !kind.source.empty()) placed.push_back({&kind, at, turn});
    };

    struct Taken {
        Vec2 at = {};
        float radius = 0;
    };
    std::vector<Taken> taken;
    const auto put = [&](const Json& thing, Vec2 aside, float turn) {
        const std::string name = thing[0].as("");
        const Vec2 at = Vec2(thing[1].as(0.0f), thing[2].as(0.0f)) + aside;
        taken.push_back({at, glm::length(Vec2(find(name).size)) / 2});
        add(name, at, turn);
    };
    for (const Json& thing : map["things"].items()) put(thing, {}, thing[3].as(0.0f));
    for (const Json& bed : map["beds"].items())
        for (const auto& [aside, turn] : BED) put(bed, aside, turn);
    for (const Json& path : map["paths"].items())
        if (const std::string step = path.get("steps", ""); !step.empty()) {
            auto through = path.get("through", std::vector<Vec2>());
            through.erase(through.begin(), through.begin() + path.get("steps_from", 0));  // this corner on
            climb(land, through, [&](Vec2 at, float turn) { add(step, at, turn); });
        }
    const float from_edge = land.size.x / 17;  // what grows behind the mountains is never seen
    struct Room {                              // in metres
        float from_things = 5, from_paths = 2, to_paths = 1e9;
        float above_water = 0.3f, not_above = 1e9;
    };
    constexpr Room WAYSIDE = {.from_things = 0.6f, .from_paths = 0, .to_paths = 1.1f};
    constexpr Room WATERSIDE = {.from_things = 0.5f, .from_paths = 0.4f, .above_water = -0.3f, .not_above = 0.15f};
    const auto can_grow = [&](Vec2 at, const std::vector<std::string>& on, float steepest, const Room& room) {
        const float to_path = land.to_path(at), above = -land.depth(at);
        return to_path > room.from_paths && to_path < room.to_paths &&
               std::ranges::count(on, COVER_NAMES[land.cover(at)]) && land.slope(at) < steepest &&
               above > room.above_water && above < room.not_above && land.to_edge(at) > from_edge &&
               std::ranges::all_of(taken, [&](const Taken& thing) {
                   return glm::distance(thing.at, at) > thing.radius + room.from_things;
               });
    };

    u32 seed = 1000;
    for (const Json& growing : map["growing"].items()) {
        const auto names = growing.get("things", std::vector<std::string>());
        const auto on = growing.get("on", std::vector<std::string>());
        const float every = growing.get("every", 10.0f);
        const float groves = growing.get("groves", 0.0f);
        const float steepest = growing.get("steepest", 0.7f);
        const Room room = growing.get("wayside", false)     ? WAYSIDE
                          : growing.get("waterside", false) ? WATERSIDE
                                                            : Room();
        seed += 100;
        const glm::ivec2 cells = land.size / every;
        for (int y = 0; y < cells.y; ++y)
            for (int x = 0; x < cells.x; ++x) {
                const auto draw = [&](u32 what) { return chance({x, y}, seed + what); };
                const Vec2 at = (Vec2(x, y) + Vec2(draw(0), draw(1))) * every;
                if (layered_noise(at / 70.0f, seed + 10) + 0.2f * draw(2) < groves) continue;
                if (can_grow(at, on, steepest, room))
                    add(names[size_t(draw(3) * float(names.size()))], at, std::round(draw(4) * 360));
            }
    }
    return placed;
}

void put_objects(
    const ContentFolder& content, const std::string& path, const std::vector<Things::Placed>& things, const Land& land,
    const TerrainData& ground, Vec2 base
) {
    std::map<std::pair<float, float>, const Things::Placed*> widest;  // by place
    for (const Things::Placed& thing : things) {
        const Things::Placed*& there = widest[{thing.at.x, thing.at.y}];
        if (!there || thing.kind->foot.width() > there->kind->foot.width()) there = &thing;
    }
    std::vector<Json> objects;
    Json models = Json::object();
    for (const Things::Placed& thing : things) {
        models.set(std::to_string(thing.kind->vnum), thing.kind->source);
        const Things::Placed& below = *widest[{thing.at.x, thing.at.y}];
        Footing footing = {land.height(thing.at)};
        if (thing.kind->floats) footing.height = std::max(footing.height, land.water_level(thing.at));
        else if (below.kind->foot.width() > 0) footing = footing_on(ground, below.kind->foot, thing.at, below.turn);
        const Vec3 at = {thing.at.x, -thing.at.y, footing.height};  // the client's y goes north
        objects.push_back({
            {"vnum", thing.kind->vnum},
            {"position", glm::round(at * METRE)},
            {"rotation", Vec3(footing.tilt, thing.turn)},
        });
    }
    content.put_json(path, {{"objects", objects}, {"base_position", base}, {"vnum_model_map", models}});
}

}  // namespace practice
