// What players bring the biologist. The bonuses are the client's; here they have no weight.
#include "practice/service/village/biologist.h"

#include "engine/platform/platform.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "practice/service/answers.h"
#include "practice/service/service.h"
#include "src/Rules/biolog_missions.h"

namespace practice {

namespace {

constexpr u32 ELIXIR = 71035, POTION = 30250;
constexpr i64 STUDIES = 30;  // seconds for each thing
const std::string STONE = "stone", GIFT = "gift";

// By character, in seconds since 1970.
struct NextDeliveries {
    std::map<std::string, i64> from;
};
i64& next_delivery(Player& player) { return player.map.service.notes.get_or_add<NextDeliveries>().from[player.name]; }

// Its stage is the number of the mission, its count what he has brought, and its word what is wanted instead.
QuestProgress& research(Player& player) {
    QuestProgress& progress = player.character.quests["BIOLOGIST"];
    progress.stage = std::max(progress.stage, 1);
    return progress;
}

// Null: this world has nothing more for science.
const BiologMission* mission(Player& player) {
    const BiologMission* found = biolog_mission(research(player).stage);
    return found && player.map.service.world.items.contains(u32(found->item)) ? found : nullptr;
}

std::optional<int> cell_with(const Player& player, u32 vnum) {
    return player.character.bag.cell_with(player.map.service.world.items.at(vnum));
}

// False: he has none.
bool add_one(Player& player, u32 vnum) {
    const std::optional<int> cell = cell_with(player, vnum);
    if (cell) player.remove_item(*cell, 1);
    return cell.has_value();
}

void end_mission(Player& player) {
    player.hear("^BIO_DONE*^");
    research(player) = {.stage = research(player).stage + 1};
    next_delivery(player) = 0;
    tell_research(player);
}

void bring_stone(Player& player, const BiologMission& wanted) {
    if (!add_one(player, u32(wanted.stone))) return player.hear("^BIO_NOTHING*^");
    if (!wanted.by_choice) return end_mission(player);
    research(player).word = GIFT;
    tell_research(player);
}

void bring_item(Player& player, const BiologMission& wanted, bool with_elixir, bool with_potion) {
    QuestProgress& progress = research(player);
    const i64 now = i64(platform.unix_time());
    if (!cell_with(player, u32(wanted.item))) return player.hear("^BIO_NOTHING*^");
    if (next_delivery(player) > now && !(with_potion && add_one(player, POTION))) return player.hear("^BIO_EARLY*^");
    add_one(player, u32(wanted.item));
    progress.count += with_elixir && add_one(player, ELIXIR) ? 2 : 1;
    next_delivery(player) = now + STUDIES;
    if (progress.count < wanted.count) return tell_research(player);
    progress.word = STONE;
    player.tell_client(fill_text("biostone %d", progress.stage));
}

void choose_gift(Player& player, const std::string& which) {
    const BiologMission* done = mission(player);
    const auto number = read_number<size_t>(which);
    if (!done || research(player).word != GIFT || !number || *number >= done->bonuses.size())
        return player.line.mistake("wants the biologist's gift \"%s\"", which);
    end_mission(player);
}

// "mission 1 0", with an elixir and without a potion; "gift 2"
void deal(Player& player, const std::string& wish) {
    const auto [what, with] = halves(wish);
    if (what == "gift") return choose_gift(player, std::string(with));
    const BiologMission* wanted = mission(player);
    if (what != "mission" || !wanted || player.level < wanted->level || research(player).word == GIFT)
        return player.line.mistake("wants \"%s\" of the biologist", wish);
    const auto [elixir, potion] = halves(with);
    if (research(player).word == STONE) bring_stone(player, *wanted);
    else bring_item(player, *wanted, elixir == "1", potion == "1");
}

// "/biologist 4", for tries: the fourth mission begins.
void begin_mission(Player& player, const std::string& number) {
    research(player) = {.stage = read_number<int>(number).value_or(1)};
    next_delivery(player) = 0;
    tell_research(player);
}

const answers::Commands COMMANDS = {{"/bio_dra", deal}, {"/biologist", begin_mission}};

}  // namespace

// The stone is only named when its time comes: that opens the window, and he may be on his way to another map.
void tell_research(Player& player) {
    const BiologMission* wanted = mission(player);
    const QuestProgress& progress = research(player);
    if (!wanted) return player.tell_client("bioempty");
    if (progress.word == GIFT) return player.tell_client(fill_text("bioodul %d", progress.stage));
    const bool has_to_wait = progress.word != STONE && next_delivery(player) > i64(platform.unix_time());
    const i64 from = has_to_wait ? next_delivery(player) : 0;  // a time that is past would be announced again
    player.tell_client(fill_text("biodata %d %d %d", progress.stage, std::min(progress.count, wanted->count), from));
}

}  // namespace practice
