/*
 * Checks that the game has what it needs to run and sums it up in one report: shaders, a few
 * essential assets, the services, a data folder that can be written, and the number of nodes.
 * Missing assets and services count as errors, everything else as warnings. Each check adds to the
 * same HealthReport, and the summary is put together last because it contains the number of both.
 * log_report() then writes a finished report to the log.
 */
#include "src/Reports/health_check.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/render/card.h"
#include "src/Services/asset_io.h"

namespace {

// These lists also give the totals, so a name added here is checked and counted without further
// changes.
constexpr const char* SHADERS[] = {"terreno", "acqua", "sky_kalvo", "personaggio_kalvo", "grass_wind", "oggetto_kalvo"};
constexpr const char* ASSETS[] = {
    "Assets/Data/map_index.json",
    "Assets/Models/Monsters/mob_vnum_to_glb.json",
    "Assets/Models/PC/pc_models.json",
    "Assets/Models/PC/0/body.glb",
    "Assets/Models/PCWeapons/weapon_models.json",
};
constexpr const char* SERVICES[] = {
    "Opcodes",
    "Logger",
    "AssetRegistry",
    "AudioManager",
    "EffectManager",
    "Locale",
    "MotionConstants",
    "TooltipManager",
    "CursorManager",
    "FlyingObjectManager",
};

void check_shaders(HealthReport& report) {
    report.stats.shaders_total = int(std::size(SHADERS));
    for (const char* name : SHADERS) {
        const std::string path = fill_text("Shaders/%s.glsl", name), source = resources.read_text(path);
        // Only the text is searched for this word; nothing is compiled here.
        const bool sound = source.find("shader_type") != source.npos;
        if (source.empty()) report.warnings.push_back("Shader mancante: " + path);
        else if (!sound) report.warnings.push_back("Shader senza shader_type: " + path);
        // A bool adds 0 or 1. A shader that has text but lacks the word counts in the first number
        // only: with one such among six, the summary says "shaders 6/6 (rt 5)".
        report.stats.shaders_ok += !source.empty();
        report.stats.shaders_runtime_ok += sound;
    }
}

void check_assets(HealthReport& report) {
    report.stats.assets_total = int(std::size(ASSETS));
    for (const char* path : ASSETS) {
        if (AssetIO::exists(path)) ++report.stats.assets_ok;
        else report.errors.push_back(fill_text("Asset critico mancante: %s", path));
    }
}

void check_services(HealthReport& report) {
    report.stats.autoloads_total = int(std::size(SERVICES));
    // Only direct children of the root are looked at; a service deeper in the tree would be taken
    // for missing.
    const std::vector<Node*> present = tree().root().children();
    for (const std::string name : SERVICES) {
        const auto is_it = [&name](const Node* node) { return node->kind() == name; };
        if (std::ranges::any_of(present, is_it)) ++report.stats.autoloads_ok;
        else report.errors.push_back(fill_text("Autoload non configurato: %s", name));
    }
}

void check_folder(HealthReport& report) {
    constexpr const char* PROBE = "healthcheck_write_test.tmp";
    // Whether the folder can be written is found out by trying, and the probe is removed again at
    // once.
    if (user_data.write_unsynced(PROBE, "ok")) user_data.remove(PROBE);
    else report.warnings.push_back(user_data.folder + " non scrivibile");
}

void count_things(HealthReport& report) {
    constexpr int MANY = 100;
    HealthReport::Stats& stats = report.stats;
    // The 1 is for the root, which isn't among its own descendants.
    stats.node_count = 1 + int(tree().root().descendants().size());
    // Nodes that exist but don't hang in the tree. With 130 in all and 25 in the tree, 105 are
    // left over and bring the warning below; exactly 100 would not.
    stats.orphan_count = Node::count() - stats.node_count;
    stats.resource_count = card_memory.things;
    stats.process_time_us = long(platform.frame_work * 1e6);
    constexpr auto ORPHANS = "Orphan nodes elevati: %d (leak possibile)";
    if (stats.orphan_count > MANY) report.warnings.push_back(fill_text(ORPHANS, stats.orphan_count));
}

}  // namespace

HealthReport HealthCheck::run() {
    HealthReport report;
    check_shaders(report);
    check_assets(report);
    check_services(report);
    check_folder(report);
    count_things(report);
    const HealthReport::Stats& stats = report.stats;
    constexpr auto SUMMARY =
        "HEALTH: shaders %d/%d (rt %d), assets %d/%d, autoloads %d/%d, nodes=%d orphans=%d res=%d, errors=%d, "
        "warnings=%d";
    // The values are matched to SUMMARY by position alone, so a new one has to be put in the same
    // place in both.
    report.summary = fill_text(
        SUMMARY,
        stats.shaders_ok,
        stats.shaders_total,
        stats.shaders_runtime_ok,
        stats.assets_ok,
        stats.assets_total,
        stats.autoloads_ok,
        stats.autoloads_total,
        stats.node_count,
        stats.orphan_count,
        stats.resource_count,
        report.errors.size(),
        report.warnings.size()
    );
    return report;
}

// Problems are logged twice: once as an error or warning and once as a plain line that keeps the
// printed block whole. The first kind is also heard by the CrashReporter's log watch, so a missing
// asset can end up in an error report; warnings do so only if `avvisi` is on.
void HealthCheck::log_report(const HealthReport& report) {
    const std::string rule(60, '=');
    log_line("%s", rule);
    log_line("  HEALTH CHECK REPORT");
    log_line("%s", rule);
    log_line("  %s", report.summary);
    if (!report.errors.empty()) log_line("  ERRORI CRITICI:");
    for (const std::string& error : report.errors) {
        log_error("[HealthCheck] %s", error);
        log_line("    [ERR] %s", error);
    }
    if (!report.warnings.empty()) log_line("  WARNINGS:");
    for (const std::string& warning : report.warnings) {
        log_warning("[HealthCheck] %s", warning);
        log_line("    [WARN] %s", warning);
    }
    log_line("%s", rule);
}
