// What may be in a chest, and opening several at once. Using one opens it: see answers/items.cpp.
#include "practice/service/chests.h"

#include "engine/platform/platform.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "practice/service/answers.h"
#include "practice/service/service.h"

namespace practice {

void open_chests(Player& player, int cell, u32 count) {
    const Item chests = *player.character.bag.at(cell);
    const std::map<u32, u32>& holds = chests.kind->holds;
    for (u32 i = 0; i < std::min(count, chests.count); ++i) {
        const auto found = std::next(holds.begin(), platform.random_whole(0, int(holds.size()) - 1));
        const u32 pieces = u32(platform.random_whole(1, int(found->second)));
        const Item prize = {&player.map.service.world.items.at(found->first), pieces};
        if (!player.take(prize)) return player.hear("^BAG_FULL*^");
        player.remove_item(cell, 1);
    }
}

namespace answers {

namespace {

void tell_drops(Player& player, const std::string& vnum) {
    const auto& kinds = player.map.service.world.items;
    const auto chest = kinds.find(read_number<u32>(vnum).value_or(0));
    if (chest != kinds.end() && !chest->second.holds.empty()) player.line.send(say::chest(chest->second));
    else player.line.mistake("asks what is in \"%s\"", vnum);
}

// "1 23 5": five of those in cell 23 of the bag.
void open_several(Player& player, const std::string& which) {
    constexpr int BAG = 1;
    std::vector<int> numbers;
    for (const std::string_view word : split(which, ' ')) numbers.push_back(read_number<int>(word).value_or(-1));
    const bool whole = numbers.size() == 3 && numbers[0] == BAG && numbers[2] > 0;
    const Item* chests = whole && numbers[1] < Bag::CELLS ? player.character.bag.at(numbers[1]) : nullptr;
    if (!chests || chests->kind->holds.empty()) return player.line.mistake("opens no chest: \"%s\"", which);
    open_chests(player, numbers[1], u32(numbers[2]));
}

const Commands CHESTS = {{"/chestdrop", tell_drops}, {"/chest_drop", open_several}};

}  // namespace

}  // namespace answers

}  // namespace practice
