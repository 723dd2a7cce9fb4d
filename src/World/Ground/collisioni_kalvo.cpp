/*
 * Holds the objects that can be walked into and decides how far a step of the character gets.
 * aggiungi_area places an area's objects and enters them in a grid of cells; avanza looks up those
 * nearby, lets them push the step aside, and stops it if something is still in the way. Blocked
 * cells of the map are tested before and after that. _areas owns the objects while _grid only
 * points to them, so both must change together.
 */
#include "src/World/Ground/collisioni_kalvo.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/text/numbers.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"
#include "src/Services/metre.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Objects/object_frame.h"

namespace {

constexpr float LATO_CELLA = 1600;  // centimetres, of the grid
constexpr float SCORRIMENTO = 5;    // centimetres that one slides in a frame,
constexpr float FPS_CLIENT = 60;    // of which there are so many a second
constexpr float RAGGIO_CORPO = 40;
constexpr std::array<float, 9> ALTEZZA_CORPO = {100, 90, 90, 90, 100, 90, 90, 90, 100};  // of its middle, by job

// ---- The shapes of all objects, read once ----

struct ObjectShapes {
    std::string kind = {};
    std::vector<ShapeEntry> shapes = {};
    std::optional<Box> box = {};  // around the object, in its own frame
};

// A shape is a row of 11 numbers: type, position, size and turn. Shorter rows are skipped. The
// file has the turn's w last, but Quat takes it first, hence n[10] in front.
ObjectShapes read_shapes(const Json& entry) {
    constexpr float LARGEST = 100'000;  // centimetres; a box beyond that is damage
    ObjectShapes object = {.kind = entry.get("t", "")};
    for (const Json& shape : entry["c"].items()) {
        const std::vector<float> n = shape.as(std::vector<float>());
        if (n.size() < 11) continue;
        object.shapes.push_back({
            .type = shape[size_t(0)].as(-1),
            .position = {n[1], n[2], n[3]},
            .size = {n[4], n[5], n[6]},
            .turn = Quat(n[10], n[7], n[8], n[9]),
        });
    }
    const std::vector<float> b = entry["b"].as(std::vector<float>());
    // This holds for an empty list as well, so the count of six is checked apart. A side that is
    // not a number fails the comparison, and the box is dropped.
    const bool possible = std::ranges::all_of(b, [](float side) { return std::abs(side) <= LARGEST; });
    if (b.size() == 6 && possible) object.box = Box{{b[0], b[1], b[2]}, {b[3], b[4], b[5]}};
    return object;
}

using ShapeTable = std::unordered_map<int, ObjectShapes>;  // by vnum

ShapeTable read_all_shapes() {
    const std::string path = "Assets/Data/collisioni/oggetti.json";
    ShapeTable table;
    // Keys that are not numbers are passed over.
    for (const auto& [key, entry] : AssetIO::read_json(path)["oggetti"].entries())
        if (const auto vnum = read_number<int>(key)) table[*vnum] = read_shapes(entry);
    if (table.empty()) log_line("[Collisioni] %s assente: oggetti senza collisione", path);
    return table;
}

// ---- The grid ----

int cell_of(float place) {
    constexpr float FARTHEST = 1e6f;
    // Rounds down, not towards zero, so that both sides of zero get cells of their own: -100 is in
    // cell -1, 100 in cell 0.
    const float cell = std::floor(place / LATO_CELLA);
    // Turning a float too large for an int into one is undefined, so such places go to cell 0. So
    // does NaN, which fails the comparison.
    return std::abs(cell) < FARTHEST ? static_cast<int>(cell) : 0;  // nobody gets where damaged files put things
}
// The row goes through u32 first: a negative one would otherwise fill the upper half with ones and
// wipe out the column.
u64 key_of(int column, int row) { return u64(u32(column)) << 32 | u32(row); }

// Calls `visit` with the key of each cell around the point, row by row.
template <class Visit> void visit_cells(Vec3 centre, float radius, Visit visit) {
    // Both ends count. Around x 1500 with radius 150, the columns are 0 and 1.
    for (int row = cell_of(centre.y - radius); row <= cell_of(centre.y + radius); ++row)
        for (int column = cell_of(centre.x - radius); column <= cell_of(centre.x + radius); ++column)
            visit(key_of(column, row));
}

// This sphere only serves to find the object: near passes over whatever lies outside it, however
// its shapes reach. A box of 300 by 400 by 1200 has a diagonal of 1300, so a tree gets a radius of
// 585 and anything else 700. An object without a box keeps the radius of 1000 around its origin.
void put_sphere_around(CollisioniKalvo::Placed& object, const Box& box, bool tree, Quat turn) {
    const Vec3 size = box.high - box.low;
    object.centre = object.origin + (tree ? Vec3(0, 0, size.z / 2) : turn * box.centre());
    object.radius = glm::length(size) / 2 * (tree ? 0.9f : 1.0f) + (tree ? 0 : 50);
}

// Who stands in a blocked cell may go anywhere, or he would never get out.
bool blocked_on_way(MapManager& maps, Vec3 from, Vec3 step) {
    if (maps.is_blocked(from.x, from.z)) return false;
    // One point for about every 10 centimetres, so that no narrow blocked cell is stepped over:
    // 0.35 metres give 3. Shorter steps give none, and the last line tests their end alone.
    const int points = static_cast<int>(glm::length(from_above(step)) * METRE / 10);
    for (int i = 1; i <= points; ++i) {
        const Vec3 at = from + step * (float(i) / float(points));
        if (maps.is_blocked(at.x, at.z)) return true;
    }
    return maps.is_blocked(from.x + step.x, from.z + step.z);
}

}  // namespace

// ---- Which objects there are ----

int CollisioniKalvo::aggiungi_area(Area area, const std::vector<MapObjectEntry>& objects, i64 base_x, i64 base_y) {
    // Adding an area again replaces its objects instead of doubling them.
    togli_area(area);
    auto& placed = _areas[area];
    const auto& table = content_table<ShapeTable>(read_all_shapes);
    for (const MapObjectEntry& entry : objects) {
        const ObjectShapes* known = find_in(table, entry.vnum);
        if (!known) continue;
        const bool tree = known->kind == "T";  // trees are never turned
        // The y of this frame runs against that of the server, hence the minus.
        const Vec3 base = {base_x, -base_y, entry.lift};
        const Standing standing = {
            .origin = base + entry.position,
            .turn = tree ? Quat(1, 0, 0, 0) : rotazione(entry.rotation.x, entry.rotation.y, entry.rotation.z),
        };
        auto object = std::make_unique<Placed>();
        for (const ShapeEntry& shape : known->shapes)
            if (const auto one = place_shape(shape, standing)) object->shapes.push_back(*one);
        // With no shape of a known type there is nothing to walk into, so the object is neither
        // kept nor counted.
        if (object->shapes.empty()) continue;
        object->kind = known->kind;
        object->vnum = entry.vnum;
        object->centre = object->origin = standing.origin;
        // Has to come before enter_cells, which picks the cells by this sphere.
        if (known->box) put_sphere_around(*object, *known->box, tree, standing.turn);
        enter_cells(*object);
        // Only the pointer moves, not the object, so what the grid points to stays valid.
        placed.push_back(std::move(object));
    }
    return static_cast<int>(placed.size());
}

void CollisioniKalvo::enter_cells(Placed& object) {
    visit_cells(object.centre, object.radius, [&](u64 cell) {
        _grid[cell].push_back(&object);
        // Remembered so that togli_area finds the same cells again without searching the grid.
        object.cells.push_back(cell);
    });
}

void CollisioniKalvo::togli_area(Area area) {
    const auto known = _areas.find(area);
    if (known == _areas.end()) return;
    for (const auto& object : known->second)
        for (const u64 cell : object->cells) {
            // The grid lets go of the object before _areas frees it below; the other way round,
            // its pointers would dangle. Cells left empty are removed too.
            auto& inside = _grid[cell];
            std::erase(inside, object.get());
            if (inside.empty()) _grid.erase(cell);
        }
    _areas.erase(known);
}

void CollisioniKalvo::svuota() {
    _areas.clear();
    _grid.clear();
}

std::vector<const CollisioniKalvo::Placed*> CollisioniKalvo::oggetti() const {
    std::vector<const Placed*> all;
    for (const auto& [area, objects] : _areas)
        for (const auto& object : objects) all.push_back(object.get());
    return all;
}

int CollisioniKalvo::numero_oggetti() const { return static_cast<int>(oggetti().size()); }

std::vector<const CollisioniKalvo::Placed*> CollisioniKalvo::near(Vec3 centre, float radius) {
    std::vector<const Placed*> found;
    ++_queries;
    visit_cells(centre, radius, [&](u64 cell) {
        const auto inside = _grid.find(cell);
        if (inside == _grid.end()) return;
        for (Placed* object : inside->second) {
            // An object may lie in several of the cells visited. It carries the number of the last
            // query that met it, so each query looks at it once. Numbers begin at 1, and a new
            // object has -1.
            if (std::exchange(object->last_query, _queries) == _queries) continue;
            if (glm::distance(object->centre, centre) <= object->radius + radius) found.push_back(object);
        }
    });
    return found;
}

// ---- One step ----

bool CollisioniKalvo::touches(const BallMove& move, const Placed& object) {
    return std::ranges::any_of(object.shapes, [&](const PlacedShape& shape) {
        ++forme_provate;
        return hits(move, shape);
    });
}

// Only the first shape that is hit pushes, even if its push is zero; later shapes of the object
// are not asked.
Vec3 CollisioniKalvo::way_aside_of(const BallMove& move, const Placed& object) {
    for (const PlacedShape& shape : object.shapes) {
        ++forme_provate;
        if (hits(move, shape)) return way_aside(move, shape);
    }
    return {};
}

// The step comes and goes in metres along the world's axes, while the shapes are tested in
// centimetres in the objects' frame. One round over the nearby objects pushes the way aside, and a
// second one checks the result. A step that touches nothing is given back unchanged, with its
// height; one that slides loses its height.
CollisionMove CollisioniKalvo::avanza(
    Vec3 feet, Vec3 step, MapManager* maps, int job, double delta, const std::vector<BodySphere>& body
) {
    ultimo_esito.clear();
    forme_provate = 0;
    // Without a level part there is nothing to stop, and rising or falling passes freely.
    if (step.x == 0 && step.z == 0) return {.mov = step};
    const auto stopped_by = [&](const char* what) {
        ultimo_esito = what;
        return CollisionMove{.bloccato = true};
    };
    if (maps && blocked_on_way(*maps, feet, step)) return stopped_by("attr");

    // The world's z runs against this frame's y: a step of (0.1, 0, 0.2) becomes (10, -20, 0).
    Vec3 way = Vec3(step.x, -step.z, 0) * METRE;
    const Vec3 stands = a_kalvo(feet);
    const size_t known_job = size_t(std::clamp(job, 0, int(ALTEZZA_CORPO.size()) - 1));
    std::vector<BallMove> balls;
    for (const BodySphere& ball : body) balls.push_back({ball.centre, ball.centre + way, ball.radius});
    if (body.empty()) {
        const Vec3 middle = stands + Vec3(0, 0, ALTEZZA_CORPO[known_job]);
        balls.push_back({middle, middle + way, RAGGIO_CORPO});
    }

    const std::vector<const Placed*> around = near(stands + Vec3(0, 0, 90), 150);
    // The slide depends on time, not on the frame rate: 5 centimetres in a sixtieth of a second,
    // 10 in a thirtieth. The lower bound keeps it above zero when delta is 0.
    const float most = SCORRIMENTO * std::max(float(delta) * FPS_CLIENT, 0.01f);
    const auto shorten = [&] {
        const float length = glm::length(way);
        if (length > most) way *= most / length;
        return length > most;
    };
    const auto any_touches = [&](const Placed& object) {
        return std::ranges::any_of(balls, [&](const BallMove& ball) { return touches(ball, object); });
    };

    bool touched = false;
    for (const Placed* object : around) {
        if (way == Vec3(0)) break;
        if (!any_touches(*object)) continue;
        touched = true;
        shorten();
        // All balls share one way, since the body moves as a whole, and each push is added to it.
        // If that makes it too long, it is cut and the ball's end is set from it again. With most
        // at 5, a way of (5, 0, 0) pushed by (0, 12, 0) is 13 long and becomes about (1.92, 4.62,
        // 0).
        for (BallMove& ball : balls) {
            const Vec3 aside = way_aside_of(ball, *object);
            way += aside;
            ball.to += aside;
            if (aside != Vec3(0) && shorten()) ball.to = ball.from + way;
        }
    }
    if (!touched) return {.mov = step};
    // A push away from one object may lead into another, and boxes do not push at all. Whatever
    // still touches now stops the whole step.
    for (const Placed* object : around) {
        if (way == Vec3(0)) break;
        if (any_touches(*object)) return stopped_by("oggetto");
    }
    const Vec3 aside = Vec3(way.x, 0, -way.y) / METRE;
    // The first test followed the step as it was wanted; the slide leads elsewhere and could enter
    // a blocked cell.
    if (maps && blocked_on_way(*maps, feet, aside)) return stopped_by("attr");
    ultimo_esito = "scivola";
    return {.mov = aside, .scivolato = true};
}
