/*
 * Writes a small JSON record of the session and, at a later start, reads it back to log what is
 * known of the run before. The saving side gathers map, player and graphics settings from the
 * client, along with whether the shutdown was clean. Both checks go through `load_lastrun_state`,
 * which reads the file afresh, so they have to run before a new save replaces the record.
 */
#include "src/Client/Entry/last_run.h"

#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/scene/node3d.h"
#include "src/Client/game_client.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/render_config.h"

namespace {

constexpr auto FILE_NAME = "lastrun.json";
constexpr auto VERSION = "Velk2027";
constexpr double WORTH_A_LINE_H = 24;

}  // namespace

void _save_lastrun_state(const GameClient& gc, bool clean_shutdown) {
    Json record = {
        {"timestamp", platform.unix_time()},
        {"version", VERSION},
        {"clean_shutdown", clean_shutdown},
        {"last_map", gc.map_manager.current_map},
        {"player_name", gc.game_manager.player_name},
        {"player_level", gc.points.level()},
    };
    // Position and graphics preset depend on nodes that may not exist, for instance before a world
    // is built; their keys are then left out.
    if (const auto* avatar = gc.at<Node3D>("WorldManager/Player")) record.set("player_pos", avatar->world_position());
    if (const auto* render = gc.child<RenderConfig>()) record.set("graphics_preset", int(render->get_current_preset()));
    const bool written = user_data.write_unsynced(FILE_NAME, record.to_text({.indent = 2, .sorted = true}));
    if (written) log_line("[GameClient] Lastrun state saved: %s", user_data.absolute(FILE_NAME));
}

Json load_lastrun_state() {
    const Json record = user_data.read_json(FILE_NAME);
    // An empty object or another kind of value, such as a list, counts as no record, so callers
    // have one case to test.
    return record.is_object() && record.size() > 0 ? record : Json();
}

void _spawn_version_banner() {
    const LocalTime today = platform.local_time(platform.unix_time());
    constexpr auto BANNER = "[A135] QuenmarWorld Velmo Client - build %04d-%02d-%02d";
    log_line(BANNER, today.year, today.month, today.day);
}

void _check_lastrun_prompt() {
    const Json record = load_lastrun_state();
    if (record.is_null()) return;
    // Seconds to hours: 5400 s give 1.5. A record without a timestamp counts from 0, which makes
    // it far older than the limit and keeps it out of the log.
    const double age = (platform.unix_time() - double(record.get("timestamp", i64(0)))) / 3600;
    if (age > WORTH_A_LINE_H) return;
    constexpr auto SUMMARY = "[GameClient] Lastrun state disponibile (%.1fh fa): map=%s level=%d";
    log_line(SUMMARY, age, record.get("last_map", ""), record.get("player_level", 0));
}

void _check_crash_recovery_banner() {
    const Json record = load_lastrun_state();
    // A record that lacks the key passes for a clean end, so the warning needs an explicit false.
    if (record.get("clean_shutdown", true)) return;
    constexpr auto INTERRUPTED = "[A165] CRASH RECOVERY: sessione precedente interrotta (map=%s lv=%d)";
    log_line(INTERRUPTED, record.get("last_map", "?"), record.get("player_level", 0));
}
