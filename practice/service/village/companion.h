// The shaman who goes along with a player: what he has learned, and what he does for him on the map.
//
//     call_companion(player, true);
//     walking_companion(player)->bless();  // he does so by himself, now and then
#pragma once

#include "practice/service/service.h"

namespace practice {

inline constexpr std::array<int, 6> COMPANION_SKILLS = {94, 95, 96, 109, 110, 111};

void tell_companion(Player& player);    // to its client, all of it
void recall_companion(Player& player);  // when the player comes to a map

// As long as he walks there.
class WalkingCompanion : public Node {
public:
    WalkingCompanion(GameMap& map, Player& owner);

    void dress(Character& his_owner);  // in what he has been given
    void show_to(Line& line) const;
    void bless();
    const u32 owner;  // by VID

private:
    void entered() override;
    void leaving() override;
    void act();

    GameMap& _map;
    Passerby _self;
    std::array<double, COMPANION_SKILLS.size()> _ready_at = {};
};
WalkingCompanion* walking_companion(Player& player);  // null: he isn't called
void call_companion(Player& player, bool comes);

}  // namespace practice
