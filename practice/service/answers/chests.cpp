// What may be in a chest, and opening several at once. Using one opens it: see answers/items.cpp.
#include "practice/service/village/chests.h"

#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "practice/service/answers.h"
#include "practice/service/service.h"

namespace practice {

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
