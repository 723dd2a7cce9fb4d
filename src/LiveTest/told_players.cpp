/*
 * Puts a player's state and the keys of his target menu into short texts for the log.
 */
#include "src/LiveTest/told_players.h"

#include "engine/files/json.h"
#include "engine/text/fill.h"
#include "src/UI/Display/target_menu.h"
#include "src/World/Actors/pc_state.h"

std::string text_of(const PcStateRecord& state) {
    std::string text;
    const auto tell = [&text](const char* name, const auto& value) {
        // Asks whether the value is there, not whether it is zero: a known 0 is told as "party=0",
        // and only an unknown one is left out.
        if (value) text += fill_text("%s%s=%d", text.empty() ? "" : " ", name, *value);
    };
    tell("killer", state.killer);
    tell("party", state.party);
    tell("guild", state.guild);
    tell("alignment", state.alignment);
    tell("pk", state.pk);
    tell("empire", state.empire);
    return "{" + text + "}";
}

std::string keys_of(const std::vector<TargetMenuEntry>& menu) {
    std::vector<std::string> keys;
    for (const TargetMenuEntry& entry : menu) keys.push_back(entry.key);
    return Json(keys).to_text();
}
