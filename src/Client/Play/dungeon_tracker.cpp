/*
 * Keeps a list of dungeons with the second at which each opens again, and tells listeners when
 * that second comes. track_dungeon_info() turns the server's waiting times into such seconds and
 * clears the notified flag; update() looks once per second of the server's clock for those whose
 * time has come, sets the flag again and emits opened. A dungeon is therefore announced once for
 * each message about it. All times come from that one clock, so they can be compared.
 */
#include "src/Client/Play/dungeon_tracker.h"

#include "engine/text/fill.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Client/game_client.h"

namespace {

const std::vector<TrackedDungeon> DUNGEON = {
    {"DEVILTOWER", 40, 165, false, "demon_tower", 1093},
    {"SPIDERBARONESA", 70, 165, false, "baroness", 2092},
    {"BERANSETAOU", 75, 165, false, "beran", 2493},
    {"CATACUMB", 80, 165, false, "azrael", 2598},
    {"FLAMEDUNGEON", 90, 165, false, "razador", 6091},
    {"SNOWDUNGEON", 90, 165, false, "nemere", 6191},
    {"HYDRADUNGEON", 105, 165, false, "hidra", 9018},
    {"MELEYDUNGEON", 110, 165, true, "meley", 20442},
    {"CRIPTA_RE_SCIMMIE", 125, 165, false, "wukongdg", 4624},
    {"PIRAMIDE", 160, 165, false, "piramide", 4138},
};

i64 present_second() { return service<GameClient>()->server_clock.ora_server(); }

}  // namespace

const std::vector<TrackedDungeon>& all_dungeons() { return DUNGEON; }

DungeonTracker::DungeonTracker() : Node("DungeonTracker"), _dungeons(DUNGEON) {}

// The fresh copies have notified set, so update() announces none of them as opened.
void DungeonTracker::forget() {
    _dungeons = DUNGEON;
    changed.emit();
}

void DungeonTracker::track_dungeon_info(const std::string& cmd) {
    for (const std::string_view part : split(cmd, '#')) {
        const std::vector<std::string_view> fields = split(part, '|');
        // The text after the last # gives a piece without three fields, which is skipped here like
        // a malformed one.
        if (fields.size() != 3) continue;
        const auto number = [&](size_t field) { return read_number<int>(fields[field]).value_or(0); };
        for (TrackedDungeon& dungeon : _dungeons) {
            if (dungeon.bossVnum != number(0)) continue;
            // The message tells how long to wait, the list holds a moment: 120 seconds told at
            // 5000 become 5120.
            dungeon.server_cooldown = present_second() + number(1);
            dungeon.deactiveType = number(2);
            dungeon.status = dungeon.notified = false;
        }
    }
    changed.emit();
}

void DungeonTracker::update(double) {
    constexpr i64 EARLIER = 1;  // than the server has said
    const i64 second = present_second();
    // Frames within a second already examined end here, so changed goes out once a second and not
    // with each frame.
    if (std::exchange(_examined, second) == second) return;
    for (TrackedDungeon& dungeon : _dungeons) {
        // With 5120 stored, the dungeon counts as open from 5119 on.
        if (dungeon.notified || dungeon.server_cooldown - second > EARLIER) continue;
        // Both flags are set before the signal, so listeners get a dungeon that is open already.
        dungeon.status = dungeon.notified = true;
        dungeon.deactiveType = 0;
        opened.emit(dungeon);
    }
    changed.emit();
}

std::string formato_tempo(i64 secondi) {
    constexpr struct {
        i64 length;
        const char* letter;
    } UNITS[] = {{86400, "d"}, {3600, "h"}, {60, "m"}, {1, "s"}};
    if (secondi <= 0) return "0s";
    std::string text;
    for (const auto& [length, letter] : UNITS) {
        // Units with a count of zero are left out: 90000 gives "1d 1h ", with the space at its
        // end.
        if (const i64 count = secondi / length; count > 0) text += fill_text("%d%s ", count, letter);
        secondi %= length;
    }
    return text;
}
