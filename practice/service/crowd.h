// A market day: any number of people around a place, who look and move differently. For tries and pictures.
//
//     map.add<Crowd>(map, 300, player.at);  // or type "/market 300"
#pragma once

#include "practice/service/game_map.h"

namespace practice {

class Crowd : public Node, public EveryFrame {
public:
    Crowd(GameMap& map, int people, Vec2 middle);

    void show_to(Line& line) const;
    const std::vector<Passerby>& people() const { return _people; }

private:
    void entered() override;
    void leaving() override;
    void update(double delta) override;
    void act(Passerby& person);
    Vec2 somewhere() const;

    GameMap& _map;
    const Vec2 _middle;
    std::vector<Passerby> _people;
};

}  // namespace practice
