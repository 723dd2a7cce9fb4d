// What stands on the land: houses, trees, fences. practice/land/things.json lists them, in metres:
//
//     "cottage": {"size": [9, 7, 6], "color": [0.5, 0.3, 0.2]},   stops walkers; its roof on the minimap
//     "oak": {"trunk": 0.5, "reach": 4.5, "color": ...},          stops them by its trunk; its crown
//     "ruin": {"size": [5, 1, 4], "doorway": 1.9},                one walks through its middle
//     "reeds": {},                                                stops nobody, and isn't on the minimap
//     "boat": {"floats": true},                                   stands on the water
//     "candles": {"upright": true},                               never leans with the ground, as other small things do
//     "bridge": {"size": [9, 3, 1], "passage": true},             only its long sides stop walkers
//     "portal": {"effect": true}
//
// The model of "cottage" is Assets/Models/Objects/cottage.glb, in centimetres, with its front to the south (+z); that
// of "oak" grows from trees.json; "portal" is an effect. A thing without any of these isn't there yet. A map names each
// where it stands, turned counter-clockwise by degrees, and what grows:
//
//     "things": [["cottage", 530, 498, 90]],
//     "beds": [["poppies", 514, 526]],                            five of them, close together
//     "growing": [{"things": ["oak", "birch"], "on": ["wild"], "every": 12, "groves": 0.1}]
//
// Of two things that grow, most are `every` metres apart. The higher `groves`, up to 1, the fewer and denser they
// stand. With "steepest": 1.6 they also climb mountains, where land rises by more than 0.7 metres a metre.
// What grows by the "wayside": true stands at the edges of paths, and only there; by the "waterside", at those of
// brooks. A path with "steps": "log_step" has one wherever it has climbed by the height of a step.
// With "steps_from": 4 they begin at its fifth point.
#pragma once

#include <map>
#include <string>

#include "practice/maker/content_folder.h"
#include "practice/maker/footing.h"
#include "practice/maker/land.h"

namespace practice {

class Things {
public:
    struct Kind {
        int vnum = 0;
        Vec3 size = {};
        float trunk = 0;
        float doorway = 0;
        float reach = 0;
        Vec3 color = {};
        bool floats = false;
        bool passage = false;
        Foot foot = {};           // of what stands on the ground; effects have none
        std::string source = {};  // as the client names its model; empty: it has none
    };
    struct Placed {
        const Kind* kind = nullptr;
        Vec2 at = {};
        float turn = 0;
    };

    Things(const Json& list, const std::filesystem::path& models, const Json& trees);

    void put_tables(const ContentFolder& content) const;
    std::vector<Placed> place_on(const Land& land, const Json& map) const;

private:
    const Kind& find(const std::string& name) const;

    std::map<std::string, Kind> _kinds;
};

// `ground` is that of the land, as the client reads it. Things at the very same place stand as the widest of them does,
// such as a fire on its brazier.
void put_objects(
    const ContentFolder& content, const std::string& path, const std::vector<Things::Placed>& things, const Land& land,
    const TerrainData& ground, Vec2 base
);

}  // namespace practice
