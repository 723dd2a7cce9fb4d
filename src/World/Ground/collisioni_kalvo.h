// What stops the player's own character: the things around it, and the cells of the map.
//
//     const CollisionMove step = objects.avanza(feet, wanted, &maps, job, delta);
//     velocity = step.mov / delta;
#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "src/World/Ground/collision_shapes.h"
#include "src/World/Objects/map_object.h"

class MapManager;

struct CollisionMove {
    Vec3 mov = {};           // that is possible, in metres
    bool bloccato = false;   // not at all
    bool scivolato = false;  // along something
};

struct BodySphere {
    Vec3 centre = {};  // in the frame of src/World/Objects/object_frame.h
    float radius = 0;  // centimetres
};

class CollisioniKalvo {
public:
    using Area = std::pair<int, int>;
    struct Placed {
        Vec3 centre = {};  // of a sphere around it
        float radius = 1000;
        std::vector<PlacedShape> shapes = {};
        std::string kind = {};  // "T" is a tree
        int vnum = 0;
        Vec3 origin = {};
        i64 last_query = -1;  // that came upon it
        std::vector<u64> cells = {};
    };

    // The base is that of the map, in server units. Gives how many of them can be walked into.
    int aggiungi_area(Area area, const std::vector<MapObjectEntry>& objects, i64 base_x, i64 base_y);
    void togli_area(Area area);
    void svuota();

    std::vector<const Placed*> oggetti() const;  // area by area, until one is removed
    int numero_oggetti() const;

    // One step of the character. On a mount it has other spheres than its own.
    CollisionMove avanza(
        Vec3 feet, Vec3 step, MapManager* maps, int job, double delta, const std::vector<BodySphere>& body = {}
    );

    // Of the last step:
    std::string ultimo_esito;  // "", "attr": a blocked cell, "oggetto": something stopped it, "scivola": it slid along
    int forme_provate = 0;

private:
    void enter_cells(Placed& object);
    std::vector<const Placed*> near(Vec3 centre, float radius);
    bool touches(const BallMove& move, const Placed& object);
    Vec3 way_aside_of(const BallMove& move, const Placed& object);

    std::map<Area, std::vector<std::unique_ptr<Placed>>> _areas;
    std::unordered_map<u64, std::vector<Placed*>> _grid;
    i64 _queries = 0;
};
