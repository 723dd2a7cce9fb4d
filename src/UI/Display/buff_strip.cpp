/*
 * Keeps one square for each type of affect that PlayerAffects holds, and brings it up to date
 * every frame. update() first frees the squares whose affect is gone, then makes squares for new
 * types and rewrites the hover text of all that still have time left. Picture and name come from a
 * JSON table, read through entry_of when a square is made. A type without an entry there is
 * remembered as an empty Square, which has no panel.
 */
#include "src/UI/Display/buff_strip.h"

#include <algorithm>

#include "engine/text/fill.h"
#include "src/Chat/locale_client.h"
#include "src/Player/player_affects.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr float SIDE = 26;
constexpr float ABOVE_CHAT = 188;  // from the lower edge of the screen

struct AffectIconTable {
    Json entries;  // by type: "icon", "voce" (the key of its name) and "name" by language
};
// The keys of a JSON object are strings, so the number is turned into one. A type that is missing
// gives a null entry, which square_of checks for.
Json entry_of(int type) {
    const auto read = [] { return AffectIconTable{AssetIO::read_json("Assets/Data/affect_icons.json")}; };
    return content_table<AffectIconTable>(read).entries[std::to_string(type)];
}

std::string name_of(const Json& entry) {
    // The translated text comes first; if it is empty, the name in the table for the present
    // language is taken, and failing that an empty string.
    const std::string name = LocaleClient::testo(entry.get("voce", ""));
    return name.empty() ? entry["name"].get(LocaleClient::lingua(), "") : name;
}

// 3700 seconds are "1h 1m 40s": after the largest unit follow all smaller ones.
std::string _formato_tempo_affect(int seconds) {
    constexpr std::pair<int, char> UNITS[] = {{86400, 'd'}, {3600, 'h'}, {60, 'm'}, {1, 's'}};
    std::string time;
    for (const auto& [length, letter] : UNITS) {
        const int count = seconds / length;
        seconds %= length;
        if (!time.empty()) time += ' ';
        // A zero is written only after a larger unit: 3600 gives "1h 0m 0s", but 45 gives just
        // "45s". Zero seconds would give an empty string, which hover_text avoids by returning
        // earlier.
        if (count > 0 || !time.empty()) time += std::to_string(count) + letter;
    }
    return time;
}

std::string hover_text(const std::string& name, const LastingAffect& affect) {
    // A duration above FOR_EVER is shown as it stands and does not count down. Otherwise the rest
    // is cut to whole seconds, so during the last fraction of a second only the name is left.
    const int seconds = affect.seconds > PlayerAffects::FOR_EVER ? affect.seconds : int(affect.left());
    if (seconds <= 0) return name;
    return fill_text("%s\n(%s : %s)", name, LocaleClient::testo("LEFT_TIME"), _formato_tempo_affect(seconds));
}

}  // namespace

// Both ends hang on the lower edge of the screen, 8 in from either side. As its own lower edge is
// the fixed one, further rows grow upwards, away from the chat.
BuffStrip::BuffStrip(const PlayerAffects& affects)
    : WrappingRow({
          .name = "BuffContainer",
          .place =
              {
                  .parent_point = {0, 1},
                  .own_point = {0, 1},
                  .offset = {8, -ABOVE_CHAT},
                  .parent_end = {1, 1},
                  .end_offset = {-8, -ABOVE_CHAT},
              },
          .min_size = {0, SIDE},
          .gap = 2,
      }),
      _affects(affects) {}

void BuffStrip::update(double) {
    const auto ended = [this](const auto& entry) {
        if (_affects.has(entry.first)) return false;
        // The panel is a child of this row, so erasing the map entry alone would leave it on the
        // screen. Entries of unknown types have none.
        if (entry.second.panel) entry.second.panel->free();
        return true;
    };
    std::erase_if(_squares, ended);
    for (const LastingAffect& affect : _affects.all()) {
        if (affect.left() <= 0) continue;
        // The entry is made even when square_of returns an empty Square; that keeps the table from
        // being asked again each frame for a type it doesn't know.
        const auto [square, is_new] = _squares.try_emplace(affect.type);
        if (is_new) square->second = square_of(affect.type);
        if (square->second.panel) square->second.panel->tooltip = hover_text(square->second.name, affect);
    }
}

BuffStrip::Square BuffStrip::square_of(int type) {
    constexpr int FIRST_OF_ITEMS = 200;  // below are skills
    constexpr Color RED = {0.5f, 0.1f, 0.1f, 0.85f}, BLUE = {0.1f, 0.2f, 0.4f, 0.85f};
    const Json entry = entry_of(type);
    if (entry.is_null()) return {};
    const BoxStyle colored = {
        .fill = type < FIRST_OF_ITEMS ? BLUE : RED,
        .border = {0.5f, 0.4f, 0.2f},
        .border_width = 1,
        .radius = 2,
    };
    const BoxStyle framed = {.picture = Kalvo2Ui::sub_public("Slot_Base"), .kept = 4};
    const BoxStyle& style = is_touch_ui() ? framed : colored;
    // The picture is inset by 1, so that the border of the same width stays visible around it.
    Panel& panel = add(::panel{.min_size = Vec2(SIDE), .style = style}(picture_box{
        .name = "BuffIcon",
        .place = stretched({0, 0}, {1, 1}, 1),
        .min_size = {1, 1},
        .picture = entry.get("icon", ""),
        .fit = Fit::keep,
    }));
    return {name_of(entry), panel};
}
