/*
 * Marries two characters by writing each one's name into the other's record, with a count of love,
 * and tells their clients. The names are the only link, so the partner's character is looked up by
 * name whenever it is needed, and both records have to change together.
 */
#include "practice/service/together/marriage.h"

#include <algorithm>

namespace practice {

namespace {

Bytes married_to(const std::string& name, int love) { return packet_of(GC_LOVER_INFO, fixed_text<25>(name), u8(love)); }

}  // namespace

Character* partner_of(const Player& player) {
    Account* account = player.map.service.account_with(player.character.partner);
    return account ? account->character(player.character.partner) : nullptr;
}

void marry(Player& one, Player& other) {
    constexpr int FIRST_LOVE = 10;
    for (const auto& [player, partner] : {std::pair(&one, &other), std::pair(&other, &one)}) {
        player->character.partner = partner->name;
        player->character.love = FIRST_LOVE;
        player->line.send(married_to(partner->name, FIRST_LOVE));
    }
}

void divorce(Player& player) {
    // Fetched before the loop below, because partner_of goes by the very name that it wipes.
    Character* partner = partner_of(player);
    Player* there = player.map.service.find_player(partner->name);
    for (Character* one : {&player.character, partner}) one->partner.clear();
    player.line.send(married_to("", 0));
    if (!there) return;
    there->line.send(married_to("", 0));
    there->hear(player.name + ": ^HAS_DIVORCED*^");
}

// The village's own people forget everything with each start of the service, but not their husbands and wives.
void recall_marriage(Player& player) {
    Character& own = player.character;
    Character* partner = partner_of(player);
    // A divorce clears both names, so an empty one here means that the partner's record was
    // forgotten, and it is written again. If he names somebody else, the player's own entry goes
    // instead.
    if (partner && partner->partner.empty()) partner->partner = own.name;
    if (!partner || partner->partner != own.name) own.partner.clear();
    player.line.send(married_to(own.partner, own.partner.empty() ? 0 : own.love));
}

void grow_fond(Player& player) {
    constexpr int MOST_LOVE = 100;
    constexpr float EARSHOT = 20 * METRE;
    const Player* partner = player.map.service.find_player(player.character.partner);
    const bool near = partner && &partner->map == &player.map && glm::distance(partner->at, player.at) <= EARSHOT;
    // Only this player's love grows, one point a call; at 99 it sends 100, and then no more.
    if (near && player.character.love < MOST_LOVE)
        player.line.send(packet_of(GC_LOVE_POINT_UPDATE, u8(++player.character.love)));
}

}  // namespace practice
