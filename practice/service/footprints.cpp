/*
 * Reads which objects stand near a place and tests points against their boxes. The constructor
 * joins two content files, one with the objects' positions and one with the box of each vnum, and
 * keeps those within reach of the circle asked for. cover and enclose both go through covers,
 * which brings the point into the object's own unturned frame. Points outside that circle may
 * therefore get a no merely because nothing was loaded there.
 */
#include "practice/service/footprints.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "practice/service/directions.h"
#include "src/Services/asset_io.h"
#include "src/World/Objects/map_object.h"

namespace practice {

namespace {

constexpr float LARGEST = 10 * METRE;  // from a thing's middle to its farthest corner

// The content counts upwards where the service counts downwards.
Vec2 flipped(Vec2 place) { return {place.x, -place.y}; }

}  // namespace

Vec2 Footprints::Thing::placed(Vec2 own) const { return at + flipped(turned(own, turn)); }

Footprints::Footprints(const GameMap& map, Vec2 middle, float radius) {
    const std::string placed = "Assets/Terrain/" + map.kind.name + "/objects.json";
    const std::string shapes = "Assets/Data/collisioni/oggetti.json";
    if (!AssetIO::exists(placed) || !AssetIO::exists(shapes)) return;
    const Json file = AssetIO::read_json(placed), boxes = AssetIO::read_json(shapes)["oggetti"];
    for (const Json& object : file["objects"].items()) {
        const MapObjectEntry entry = MapObjectEntry::read(object);
        const Vec2 at = map.kind.area.position + flipped(Vec2(entry.position));
        // The margin keeps objects whose middle lies outside the circle but whose corner may reach
        // into it.
        if (glm::distance(at, middle) > radius + LARGEST) continue;
        const std::string vnum = std::to_string(entry.vnum);
        const auto box = boxes[vnum]["b"].as(std::vector<float>());
        // Numbers 0 and 1 are the low corner and 3 and 4 the high one; 2 and 5 aren't used, as the
        // ground is seen from above. Objects without a full box take up no ground.
        if (box.size() != 6) continue;
        const bool sells = file["vnum_model_map"].get(vnum, "").ends_with("_stall.gr2");
        const bool passage = boxes[vnum]["c"].size() == 2;  // walls
        _things.push_back({at, {box[0], box[1]}, {box[3], box[4]}, glm::radians(entry.rotation.z), sells, passage});
    }
}

bool Footprints::covers(const Thing& thing, Vec2 at, float room) {
    if (glm::distance(at, thing.at) > room + LARGEST) return false;
    // Undoes what Thing::placed does, in reverse order: away from the middle, flipped, then turned
    // back.
    const Vec2 own = turned(flipped(at - thing.at), -thing.turn);
    // Clamping gives the box's nearest point to this one. Inside the box that is the point itself,
    // so the distance is 0 and it is covered at any room above 0.
    return glm::distance(own, glm::clamp(own, thing.low, thing.high)) < room;
}

bool Footprints::cover(Vec2 at, float room) const {
    return std::ranges::any_of(_things, [&](const Thing& thing) { return covers(thing, at, room); });
}

bool Footprints::enclose(Vec2 at) const {
    constexpr float TOUCHES = METRE / 4;  // nearer than any body gets to a wall from outside
    // Somebody between the walls of a passage can walk out at its ends, so its box doesn't hold
    // him.
    return std::ranges::any_of(_things, [&](const Thing& one) { return !one.passage && covers(one, at, TOUCHES); });
}

}  // namespace practice
