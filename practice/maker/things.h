// What stands on the land: houses, trees, fences. practice/land/things.json lists them with what stops a walker;
// metres:
//
//     "cottage": {"size": [9, 7, 6]},                   as wide, deep and high
//     "oak": {"trunk": 0.5}                             only its radius
//     "reeds": {}                                       nothing
//
// The model of "cottage" is Assets/Models/Objects/cottage.glb, in centimetres, with its front to the south (+z). A
// thing without a model isn't there yet. A map names each where it stands, turned counter-clockwise by degrees, and
// what grows:
//
//     "things": [["cottage", 530, 498, 90]],
//     "growing": [{"things": ["oak", "birch"], "on": ["wild"], "every": 12, "groves": 0.1}]
//
// Of two things that grow, most are `every` metres apart. The higher `groves`, up to 1, the fewer and denser they
// stand.
#pragma once

#include "practice/maker/content_folder.h"
#include "practice/maker/land.h"

class Things {
public:
    Things(const Json& list, const std::filesystem::path& models);

    void put_tables(const ContentFolder& content) const;
    Json objects_on(const Land& land, const Json& map, Vec2 base) const;  // the file with the objects of a map

private:
    struct Thing {
        int vnum = 0;
        Vec3 size = {};
        float trunk = 0;
        bool has_model = false;
    };
    const Thing& find(const std::string& name) const;

    std::map<std::string, Thing> _things;
};
