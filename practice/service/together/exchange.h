// A trade between two players. Each lays down what he offers, and when both have agreed it changes hands: all of it, or
// nothing.
//
//     player.map.add<Exchange>(player, partner);
//     player.exchange->lay_down(player, 3, 0);  // from that cell of his bag to that position
//     player.exchange->accept(player);
//
// Whoever agrees, agrees to what he has seen: any change takes back what both have said, and he who hasn't had the time
// to see the last one isn't taken at his word. What somebody no longer has is no longer on offer.
#pragma once

#include <array>

#include "practice/service/actors.h"

namespace practice {

class Exchange : public Node {
public:
    static constexpr int COLUMNS = 6, ROWS = 4;

    Exchange(Player& asker, Player& partner);

    void lay_down(Player& player, int cell, int position);
    void take_back(Player& player, int position);
    void lay_down_gold(Player& player, i64 amount);  // in place of what he has laid down
    void accept(Player& player);
    bool is_offered(const Player& player, int cell);  // of his bag: he can't use it up meanwhile
    void follow_bags();                               // after any change in one of them, or in a purse
    void leave(const Player& who);                    // both hear who it was

private:
    struct Offered {
        int cell = 0;
        Item item;
    };
    struct Side {
        Player* player = nullptr;
        std::map<int, Offered> items = {};  // by position
        i64 gold = 0;
        bool accepts = false;
        double changed_at = -1e9;
    };
    using Received = std::map<int, Item>;  // what lies in these cells of the bag then

    Side& side(const Player& player) { return _sides[_sides[1].player == &player]; }
    Side& other(const Side& one) { return _sides[&one == &_sides[0]]; }
    void changed(Side& side);
    void set_accepts(Side& side, bool accepts);
    void hand_over();
    void end(const std::string& why);
    static bool has_room(const Side& side, int position, const ItemKind& kind);
    static std::optional<Received> room_for(const Side& side, const Side& giver);

    std::array<Side, 2> _sides;
};

}  // namespace practice
