// One map with everybody on it, and the core that plays it: each map has a port of its own.
//
// Everybody sees everybody on the same map.
#pragma once

#include <map>

#include "engine/core/node.h"
#include "engine/net/tcp.h"
#include "practice/service/actors.h"
#include "practice/service/say.h"
#include "src/World/Ground/attribute_grid.h"

namespace practice {

class PracticeService;

class GameMap : public Node, public EveryFrame {
public:
    GameMap(PracticeService& its_service, const MapKind& its_kind, int port);

    PracticeService& service;
    const MapKind& kind;
    TcpDoor door;

    void tell_all(const Bytes& packet, const Player* except = nullptr);

    // ---- The land ----
    bool is_wall(Vec2 at) const;      // never without the world's content
    bool is_peaceful(Vec2 at) const;  // players don't fight each other there
    bool kingdoms_fight() const;      // neither in the village nor in the tower, where all are companions
    Vec2 free_place(Vec2 middle, float radius) const;
    bool has_player_near(Vec2 at, float room) const;   // or a visitor, nearer than that
    bool has_anybody_near(Vec2 at, float room) const;  // they, or somebody of the village
    Vec2 place_beside_others(Vec2 place) const;        // or that one, if no player stands there
    Vec2 straight_on(Vec2 from, Vec2 way) const;       // up to the first thing that stands in it

    // ---- Players ----
    void join(Player& player);
    void leave(Player& player);
    void part(Player& player);  // he is too far away to be anybody's target, or to have one
    Player* player(u32 vid);
    const std::vector<Player*>& players() const { return _players; }

    // ---- Monsters and merchants ----
    Monster& add_monster(u32 vnum, Vec2 at);                 // one that doesn't come back
    Monster& add_monster(const MonsterKind& type, Vec2 at);  // the kind has to outlive it
    void remove_monster(u32 vid);                            // as if it had never been there
    Monster* monster(u32 vid);
    const std::map<u32, Monster>& monsters() const { return _monsters; }  // by VID
    void hit(Monster& monster, Player& by, int damage, say::DamageFlag how = say::PLAIN);
    Merchant* merchant(u32 vid);
    const std::map<u32, Merchant>& merchants() const { return _merchants; }

    const Actor* fighter(u32 vid);                    // a player or a monster
    void tell_health(const Actor& fighter) const;     // whoever has targeted it
    double back_in(const MapKind::Pack& pack) const;  // seconds until one that was slain returns; 0: all are there

    // ---- What lies on the ground ----
    void drop(Vec2 at, const Item& item, i64 gold = 0);
    const GroundItem* ground_item(u32 vid);
    const std::map<u32, GroundItem>& ground() const { return _ground; }  // by VID
    void take_away(u32 vid);

    void update(double delta) override;

private:
    void entered() override;
    void settle(const MapKind::Pack& pack);
    void die(Monster& monster, Player& killer);
    void recover(Monster& monster);  // a little, when nobody fights it
    void act(Monster& monster);
    void attack(Monster& monster, Player& prey);
    void await_turn(Monster& monster, const Player& prey);
    bool walk(Monster& monster, Vec2 to);  // false: it stays where it is
    void open_stand(const MapKind::Stand& stand);
    Vec2 free_stand(const MapKind::Stand& stand) const;  // so that no hen stands in another
    void stroll(Merchant& merchant);
    Player* prey_of(Monster& monster);

    AttributeGrid _walls;
    std::map<const MapKind::Pack*, double> _back_at;

    std::vector<Player*> _players;
    std::map<u32, Monster> _monsters;
    std::map<u32, Merchant> _merchants;
    std::map<u32, GroundItem> _ground;
};

}  // namespace practice
