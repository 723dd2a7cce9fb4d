// When each dungeon opens again for the player, as the server tells: "TrackDungeonInfo 1093|3600|0#6091|120|1#". It
// outlives the window that shows it, because he leaves a dungeon by leaving its map.
//
//     gc.dungeons.track_dungeon_info("1093|3600|0#");
//     gc.dungeons.opened.connect(this, [](const TrackedDungeon& dungeon) { ... });
#pragma once

#include <string>
#include <vector>

#include "engine/core/changes.h"

struct TrackedDungeon {
    std::string name;  // the key of its text
    int from_level, to_level;
    bool group;               // it takes a party
    std::string img;          // its portrait
    int bossVnum;             // by which the server knows it
    i64 server_cooldown = 0;  // when it opens again; seconds since 1970
    bool status = true;       // it is open
    int deactiveType = 0;     // why it isn't: 0: it is closed; else he has been there, and may go on later
    bool notified = true;     // false: the player is still to hear of it
};

const std::vector<TrackedDungeon>& all_dungeons();  // all open, as clients believe until they hear otherwise

class DungeonTracker : public Node, public EveryFrame {
public:
    DungeonTracker();
    void wire(class GameClient& gc);

    const std::vector<TrackedDungeon>& all() const { return _dungeons; }
    void track_dungeon_info(const std::string& cmd);
    void forget();  // the next character has been elsewhere

    Changes changed;  // also once a second, because time passes
    Signal<void(const TrackedDungeon& dungeon)> opened;

private:
    void update(double delta) override;

    std::vector<TrackedDungeon> _dungeons;
    i64 _examined = 0;  // the last second
};

std::string formato_tempo(i64 secondi);  // "1h 2m 5s ", or "0s"
