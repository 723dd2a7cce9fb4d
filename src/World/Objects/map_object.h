// One of the things that stand on a map for good, as its objects.json lists them.
#pragma once

#include "engine/files/json.h"

struct MapObjectEntry {
    int vnum = 0;
    Vec3 position = {};  // centimetres from the map's base, in the frame of src/World/Objects/object_frame.h
    Vec3 rotation = {};  // degrees, for rotazione()
    float lift = 0;      // centimetres that it stands higher

    static MapObjectEntry read(const Json& json) {
        const float scale = json.get("scale", 1.0f);  // which never scales anything
        return {
            .vnum = json.get("vnum", 0),
            .position = json.get("position", Vec3(0)),
            .rotation = json.get("rotation", Vec3(0)),
            .lift = std::abs(scale - 1) > 0.01f ? scale : 0,
        };
    }
};
