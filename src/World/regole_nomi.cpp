/*
 * Decides whether an actor's name is looked up in the asset registry or left empty for a packet to
 * fill, judging by its type and race.
 */
#include "src/World/regole_nomi.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "src/Services/asset_registry.h"

namespace {

struct Range {
    int first, last;
};
// Both ends belong to a range, so a single race is written twice.
constexpr Range NAMED_BY_PACKETS[] = {
    {0, 9},
    {20101, 20109},
    {30000, 30020},
    {34001, 34001},
    {34003, 34003},
    {34005, 34012},
    {34015, 34016},
    {34021, 34028},
    {34041, 34054},
};

}  // namespace

bool RegoleNomi::npc_ammesso(int race) {
    return std::ranges::none_of(NAMED_BY_PACKETS, [race](Range r) { return r.first <= race && race <= r.last; });
}

bool RegoleNomi::nome_da_pacchetto(int char_type, int race) {
    // These two lie just outside the first range, 0 to 9, and so need their own test.
    const bool companion = race == 10 || race == 11;
    return char_type == CT_PC || char_type == CT_PET || (char_type == CT_NPC && (companion || !npc_ammesso(race)));
}

std::string RegoleNomi::nome_iniziale(int char_type, int race) {
    const auto* table = service<AssetRegistry>();
    if (!table || char_type == CT_GOTO || nome_da_pacchetto(char_type, race)) return "";
    if (char_type == CT_MOSTRO) return table->nome_kalvo_mob(race);
    const std::string name = table->get_nome_mob(race);
    // A warp keeps only the first word; without a space, find gives npos and the whole name stays.
    return char_type == CT_WARP ? name.substr(0, name.find(' ')) : name;
}
