// The wars between guilds. One is declared, answered, and won by whoever first has defeated enough of the others.
//
//     service.guild_wars.declare(wolves, ravens, type);
//     if (service.guild_wars.run_between(player.guild(), other.guild())) ...  // they may fight
//
// Those that run survive the service's end.
#pragma once

#include <array>
#include <set>
#include <vector>

#include "engine/core/bytes.h"

class Json;

namespace practice {

class PracticeService;
class Player;
struct Guild;

struct GuildWar {
    static constexpr u32 POINTS_TO_WIN = 5;
    std::array<u32, 2> guilds;  // the first one has declared it
    int type;
    bool runs = false;  // it has been accepted
    std::array<u32, 2> points = {};
};

class GuildWars {
public:
    explicit GuildWars(PracticeService& service) : _service(service) {}
    void read(const Json& saved);
    Json written() const;

    GuildWar* between(u32 a, u32 b);
    bool run_between(u32 a, u32 b);
    void declare(const Guild& by, const Guild& on, int type);  // in place of one that nobody has answered
    void begin(GuildWar& war);
    void end(const GuildWar& war);
    void end_all_of(u32 guild);  // there is no such guild any more
    void defeated(const Player& loser, const Player& by);
    // Into the game, or into a guild or out of it. His client shows a war until it hears of its end.
    void tell_all(const Player& player);

private:
    void tell_both(const GuildWar& war, const Bytes& packet);
    void tell_state(const GuildWar& war, int state);

    PracticeService& _service;
    std::vector<GuildWar> _wars;
    std::set<std::array<u32, 2>> _ended;  // whoever was on his way to another map has yet to hear of them
};

}  // namespace practice
