#include "practice/maker/things.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/text/fill.h"
#include "practice/maker/noise.h"

namespace {

constexpr int FIRST_VNUM = 1001;
constexpr float TRUNK_HEIGHT = 400;  // centimetres; nobody walks above it

std::string source_path(const std::string& name) { return "practice/" + name + ".gr2"; }

// A shape that stops walkers: its kind, place, measures and turn, in centimetres with z up.
Json shape(int kind, Vec3 at, Vec3 measures) {
    return std::vector<float>{float(kind), at.x, at.y, at.z, measures.x, measures.y, measures.z, 0, 0, 0, 1};
}
Json box(Vec3 size) { return shape(5, {0, 0, size.z / 2}, size / 2.0f); }
Json cylinder(float radius) { return shape(3, {}, {radius, TRUNK_HEIGHT, 0}); }

}  // namespace

Things::Things(const Json& list, const std::filesystem::path& models) {
    int vnum = FIRST_VNUM;
    for (const auto& [name, thing] : list.entries())
        _things[name] = {
            .vnum = vnum++,
            .size = thing.get("size", Vec3()) * 100.0f,
            .trunk = thing.get("trunk", 0.0f) * 100,
            .has_model = std::filesystem::exists(models / (name + ".glb")),
        };
}

const Things::Thing& Things::find(const std::string& name) const {
    const auto found = _things.find(name);
    if (found == _things.end()) throw Mistake("there is no thing \"" + name + "\"");
    return found->second;
}

void Things::put_tables(const ContentFolder& content) const {
    Json models = Json::object();
    Json obstacles = Json::object();
    for (const auto& [name, thing] : _things) {
        if (thing.has_model) models.set(source_path(name), name + ".glb");
        if (!thing.trunk && thing.size == Vec3()) continue;
        const Vec3 size = thing.trunk ? Vec3(thing.trunk * 2, thing.trunk * 2, TRUNK_HEIGHT) : thing.size;
        obstacles.set(
            std::to_string(thing.vnum),
            {
                {"t", thing.trunk ? "T" : "B"},
                {"c", std::vector<Json>{thing.trunk ? cylinder(thing.trunk) : box(size)}},
                {"b", std::vector<float>{-size.x / 2, -size.y / 2, 0, size.x / 2, size.y / 2, size.z}},
            }
        );
    }
    content.put_json("Assets/Models/Objects/oggetti.json", models);
    content.put_json("Assets/Models/Objects/due_facce.json", Json::object());
    content.put_json("Assets/Data/collisioni/oggetti.json", Json({{"oggetti", obstacles}}));
}

Json Things::objects_on(const Land& land, const Json& map, Vec2 base) const {
    std::vector<Json> objects;
    Json models = Json::object();
    const auto add = [&](const std::string& name, Vec2 at, float turn) {
        const Thing& thing = find(name);
        if (!thing.has_model) return;
        models.set(std::to_string(thing.vnum), source_path(name));
        objects.push_back({
            {"vnum", thing.vnum},
            {"position", glm::round(Vec3(at.x, -at.y, land.height(at)) * 100.0f)},
            {"rotation", Vec3(0, 0, turn)},
        });
    };

    std::vector<Vec2> taken;
    for (const Json& thing : map["things"].items()) {
        taken.emplace_back(thing[1].as(0.0f), thing[2].as(0.0f));
        add(thing[0].as(""), taken.back(), thing[3].as(0.0f));
    }
    const auto can_grow = [&](Vec2 at, const std::vector<std::string>& on) {
        constexpr float FROM_THINGS = 7, FROM_PATHS = 2, STEEPEST = 0.7f, FROM_WATER = 0.3f;  // metres
        return std::ranges::count(on, COVER_NAMES[land.cover(at)]) && land.slope(at) < STEEPEST &&
               land.depth(at) < -FROM_WATER && land.to_path(at) > FROM_PATHS &&
               std::ranges::all_of(taken, [at](Vec2 thing) { return glm::distance(thing, at) > FROM_THINGS; });
    };

    u32 seed = 1000;
    for (const Json& growing : map["growing"].items()) {
        const auto names = growing.get("things", std::vector<std::string>());
        const auto on = growing.get("on", std::vector<std::string>());
        const float every = growing.get("every", 10.0f);
        const float groves = growing.get("groves", 0.0f);
        seed += 100;
        const glm::ivec2 cells = land.size / every;
        for (int y = 0; y < cells.y; ++y)
            for (int x = 0; x < cells.x; ++x) {
                const auto draw = [&](u32 what) { return chance({x, y}, seed + what); };
                const Vec2 at = (Vec2(x, y) + Vec2(draw(0), draw(1))) * every;
                if (layered_noise(at / 70.0f, seed + 10) + 0.2f * draw(2) < groves) continue;
                if (can_grow(at, on)) add(names[size_t(draw(3) * float(names.size()))], at, std::round(draw(4) * 360));
            }
    }
    return {{"objects", objects}, {"base_position", base}, {"vnum_model_map", models}};
}
