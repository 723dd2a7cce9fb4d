/*
 * Decides what name an actor starts with and whether its label shows. Names come from the asset
 * registry unless the kind of character or its race number says that a packet will bring them.
 * Visibility combines the player's options, kept in a note on the tree's root and read from the
 * settings at first use, with what the world last wrote into sguardo(). The setters change only
 * that note, not the settings file.
 */
#include "src/World/Actors/regole_nomi.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/core/tree.h"
#include "engine/files/settings.h"
#include "src/Services/asset_registry.h"
#include "src/World/Actors/entity.h"

namespace {

// Both ends belong to the range, so {34001, 34001} is a single race.
struct Range {
    int first, last;
};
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
    // These two races count as named by packets only when the server calls them NPCs; npc_ammesso
    // itself lets them pass.
    const bool companion = race == 10 || race == 11;
    return char_type == CT_PC || char_type == CT_PET || (char_type == CT_NPC && (companion || !npc_ammesso(race)));
}

std::string RegoleNomi::nome_iniziale(int char_type, int race) {
    const auto* table = service<AssetRegistry>();
    if (!table || char_type == CT_GOTO || nome_da_pacchetto(char_type, race)) return "";
    if (char_type == CT_MOSTRO) return table->nome_kalvo_mob(race);
    const std::string name = table->get_nome_mob(race);
    // A warp's name ends before its first space: "Gate 3" gives "Gate". Without a space, find
    // gives npos and the whole name stays.
    return char_type == CT_WARP ? name.substr(0, name.find(' ')) : name;
}

// ---- Who is labelled ----

namespace {

struct Choice {
    RegoleNomi::Opzioni options = read();

    static RegoleNomi::Opzioni read() {
        const Settings settings("settings.cfg");
        // A key that the settings lack counts as switched on.
        const auto wanted = [&](std::string_view key) { return settings.get("gioco", key, true); };
        return {wanted("show_names"), wanted("npc_names"), wanted("show_hp_bars")};
    }
};
RegoleNomi::Opzioni& options() { return tree().root().notes.get_or_add<Choice>().options; }

}  // namespace

const RegoleNomi::Opzioni& RegoleNomi::opzioni() { return options(); }
// Sets two of the three options and carries the third over, so the choice about health bars
// survives.
void RegoleNomi::imposta_opzioni(bool sempre, bool npc) { options() = {sempre, npc, options().barre_hp}; }
void RegoleNomi::mostra_barre_hp(bool su_tutti) { options().barre_hp = su_tutti; }

RegoleNomi::Sguardo& RegoleNomi::sguardo() { return tree().root().notes.get_or_add<Sguardo>(); }

bool RegoleNomi::mostra_tutti() { return opzioni().mostra_sempre || tree().input.held(Key::alt); }

bool RegoleNomi::etichetta_visibile(const Entity& ent, bool bersaglio) {
    constexpr float DISTANZA_MOSTRA_TUTTI = 70;
    constexpr Range ALWAYS_NAMED = {30000, 30020};
    // The order of these tests matters. With NPC names switched off, an NPC outside 30000 to 30020
    // stays unlabelled even as target or under the mouse; anybody else in those two places is
    // labelled at any distance.
    if (!ent.visible_in_tree()) return false;
    const bool usual = ent.entity_vnum < ALWAYS_NAMED.first || ent.entity_vnum > ALWAYS_NAMED.last;
    if (ent.char_type_server == CT_NPC && usual && !opzioni().nomi_npc) return false;
    const Sguardo& look = sguardo();
    if (bersaglio || ent.entity_id == look.vid_sotto_mouse) return true;
    if (!mostra_tutti()) return false;
    // As long as the player's position is unknown, distance can't rule anybody out.
    if (!look.posizione_player) return true;
    const Vec3 way = ent.position - *look.posizione_player;
    return glm::length(from_above(way)) < DISTANZA_MOSTRA_TUTTI;
}

Json RegoleNomi::conteggio_visibili(const std::vector<Entity*>& entita) {
    constexpr size_t EXAMPLES = 4;
    struct Kind {
        int shown = 0, hidden = 0;
        std::vector<std::string> examples;
    };
    std::map<int, Kind> kinds;
    for (const Entity* actor : entita) {
        // Actors without a label count as neither shown nor hidden. The pointers themselves must
        // not be null.
        if (!actor->name_label) continue;
        Kind& kind = kinds[actor->char_type_server];
        ++(actor->name_label->visible ? kind.shown : kind.hidden);
        if (actor->name_label->visible && kind.examples.size() < EXAMPLES)
            kind.examples.push_back(fill_text("%d:%s", actor->entity_vnum, actor->name_label->text));
    }
    // Kinds come in ascending order of their number, under keys such as "ct0". An example joins
    // number and text, as in "101:Wolf", and only labels that show provide one.
    Json counts = Json::object();
    for (const auto& [type, kind] : kinds)
        counts.set(
            fill_text("ct%d", type),
            {{"visibili", kind.shown}, {"nascosti", kind.hidden}, {"esempi", kind.examples}}
        );
    return counts;
}
