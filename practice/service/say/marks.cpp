// What the map of the area shows.
#include "engine/net/packet_writer.h"
#include "practice/service/say.h"
#include "practice/service/service.h"
#include "src/Network/opcodes.h"

namespace practice {

namespace say {

namespace {

enum MarkKind : u8 { BOSS = 0, SOMEBODY = 1, GATE = 3 };
constexpr i8 UNKNOWN = -1;

u32 whole(double number) { return u32(i32(number)); }

Bytes mark(
    const GameMap& map, MarkKind kind, u32 vnum, Vec2 at, i8 lives = UNKNOWN, double back_after = 0, double back_in = 0
) {
    const Vec2 from_corner = at - map.kind.area.position;
    return packet_of(kind, vnum, whole(from_corner.x), whole(from_corner.y), whole(back_after), lives, whole(back_in));
}

}  // namespace

Bytes marks(const GameMap& map) {
    std::vector<Bytes> all;
    const auto& monsters = map.service.world.monsters;
    for (const MapKind::Pack& pack : map.kind.packs) {
        if (pack.count > 1) continue;  // only who lives alone is worth a way
        const double back_in = map.back_in(pack), back_after = monsters.at(pack.vnum).back_after;
        all.push_back(mark(map, BOSS, pack.vnum, pack.at, i8(back_in <= 0), back_after, back_in));
    }
    for (const MapKind::Stand& stand : map.kind.stands)
        if (!map.service.world.merchants.at(stand.vnum).animal)
            all.push_back(mark(map, SOMEBODY, stand.vnum, stand.at));
    for (const MapKind::Gate& gate : map.kind.gates) all.push_back(mark(map, GATE, gate.vnum, gate.at));
    Bytes list;
    for (const Bytes& one : all) append(list, one);
    return packet_of(GC_NPC_POSITION, u16(5 + list.size()), u16(all.size()), list);
}

}  // namespace say

}  // namespace practice
