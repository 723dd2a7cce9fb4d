// A market day: any number of people before whoever opens it, who look and move differently. For tries and pictures.
//
//     map.add<Crowd>(map, 300, player.at);  // or type "/market 300"
#pragma once

#include "practice/service/gathering.h"

namespace practice {

class Crowd : public Node, public EveryFrame {
public:
    Crowd(GameMap& map, int people, Vec2 opened_from);

    void show_to(Line& line) const;
    const std::vector<Passerby>& people() const { return _people; }
    // Somebody stands nearer to it than that; horses need more.
    bool is_in_way(Vec2 from, Vec2 to, float room = 0.8f * METRE, const Passerby* except = nullptr) const;

private:
    void entered() override;
    void leaving() override;
    void update(double delta) override;
    void take_places();
    bool has_dance() const;
    void dance();
    void look_on(Passerby& person);
    Merchant* minstrel() const;  // the village's own, who plays here and goes home with the crowd; null: there is none
    void act(Passerby& person);
    void go_elsewhere(Passerby& person, StandingPlace& from);
    void go(Passerby& person, StandingPlace& from, StandingPlace& to);
    bool is_free_way(const Passerby& person, Vec2 to) const;

    GameMap& _map;
    const Vec2 _dance;  // its middle
    const Footprints _things;
    std::vector<Passerby> _people;
    std::vector<StandingPlace> _places;  // everybody has his own
    int _measures = 0;                   // that they have danced
};

}  // namespace practice
