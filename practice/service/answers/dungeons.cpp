// The window of all dungeons: which are closed, and the way there.
#include <algorithm>

#include "engine/text/fill.h"
#include "engine/text/split.h"
#include "practice/service/answers.h"
#include "practice/service/service.h"
#include "practice/service/village/dungeon_run.h"
#include "src/Client/Play/dungeon_tracker.h"

namespace practice {

namespace answers {

namespace {

// Answers the window of all dungeons: it lists those that are closed, sends the player to the one
// that exists here, and opens a shop. The list and travel() both rely on closed_for(), which reads
// the service's notes by the player's name and gives 0 once the time has passed.
double closed_for(const Player& player) {  // seconds
    const auto& closed = player.map.service.notes.get_or_add<ClosedDungeons>().until;
    const auto until = closed.find(player.name);
    return until == closed.end() ? 0 : std::max(until->second - now(), 0.0);
}

// Clients list more dungeons than this world has.
std::string closed_ones(const Player& player) {
    constexpr int A_YEAR = 365 * 24 * 60 * 60;
    std::string closed;
    for (const TrackedDungeon& dungeon : all_dungeons()) {
        const int left = dungeon.bossVnum == DungeonRun::DEVIL_TOWER ? int(closed_for(player)) : A_YEAR;
        // Only closed ones are listed, as vnum, seconds and 0: one with vnum 5 and a minute left
        // would be "5|60|0#".
        if (left > 0) closed += fill_text("%d|%d|0#", dungeon.bossVnum, left);
    }
    return closed;
}

void travel(Player& player, const std::string& where) {
    if (where != std::to_string(DungeonRun::DEVIL_TOWER) || player.dead()) return player.hear("^NO_WAY_THERE*^");
    // Whoever is in a run already can't begin another.
    if (closed_for(player) > 0 || DungeonRun::of(player)) return player.hear("^DUNGEON_RESTS*^");
    DungeonRun::go(player);
}

void use_track_window(Player& player, const std::string& wish) {
    // The first word is the wish; the rest matters only for "teleport", as the dungeon's vnum.
    const auto [what, rest] = halves(wish);
    if (what == "teleport") return travel(player, rest);
    if (what != "load") return player.line.mistake("wants \"%s\" of the dungeons", wish);
    player.tell_client("TrackDungeonInfo " + closed_ones(player));
}

// The dungeons' own merchant has nothing here that the herbalist hasn't.
void open_shop(Player& player, const std::string&) {
    for (const auto& [vid, merchant] : player.map.merchants()) {
        if (merchant.type->sells.empty()) continue;
        // Remembered as the merchant he deals with. The first one who sells anything is taken;
        // without any, nothing happens.
        player.merchant = &merchant;
        return player.line.send(say::shop(merchant));
    }
}

const Commands COMMANDS = {{"/track_window", use_track_window}, {"/open_shop", open_shop}};

}  // namespace

}  // namespace answers

}  // namespace practice
