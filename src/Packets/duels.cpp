// Who may fight whom: challenges between players, and the duels and wars that come of them.
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/Packets/subjects.h"
#include "src/Packets/together_fields.h"
#include "src/Player/regole_pvp.h"
#include "src/UI/Social/duel_overlay_ui.h"
#include "src/UI/Social/kingdom_war_ui.h"

namespace {

struct DuelStart : Packet<3> {
    u16 size = at(1);
    // The header takes 3 bytes and each opponent 4, so a size of 11 gives two. Raising the size to
    // at least 3 keeps the unsigned subtraction from wrapping round to a huge count.
    std::vector<u32> opponents = pieces<u32>(3, (std::max<size_t>(size, 3) - 3) / 4);
    bool forbids_fights() const { return size < 7; }  // it names nobody
};
void _handle_duel_start(GameClient& gc, const DuelStart& p) {
    gc._duel_mode = p.forbids_fights() ? RegolePvp::DUEL_CANNOTATTACK : RegolePvp::DUEL_START;
    // Replaces the whole list, so a packet that names nobody also empties it.
    gc._duel_vids = p.opponents;
    Logger::info("Duel start: count=%d vids=%s", p.opponents.size(), Json(p.opponents).to_text());
}

void _handle_pvp(GameClient& gc, const Pvp& p) {
    const std::string pair = RegolePvp::chiave(p.source, p.target);
    // What a challenge and a revenge share; they differ only in the set that remembers who asked.
    // A fight noted for the pair ends. If the player is the one asked, the asker is remembered; if
    // he asked himself, the other joins those he cannot challenge for now.
    const auto wants = [&](std::set<u32>& from_whom) {
        gc._pvp_chiavi.erase(pair);
        if (gc.is_own(p.target)) from_whom.insert(p.source);
        if (gc.is_own(p.source)) gc._pvp_non_sfidabili.insert(p.target);
    };
    switch (p.mode) {
        case Pvp::CHALLENGE: wants(gc._pvp_sfide); break;
        case Pvp::REVENGE: wants(gc._pvp_vendette); break;
        case Pvp::FIGHT:
        case Pvp::END:
            if (p.mode == Pvp::FIGHT) gc._pvp_chiavi.insert(pair);
            else gc._pvp_chiavi.erase(pair);
            // Whether the fight begins or ends, what was asked before is settled. Both ids are
            // erased from all three sets, since either side may have been the one who asked, and
            // erasing an absent id does nothing.
            for (std::set<u32>* asked : {&gc._pvp_sfide, &gc._pvp_vendette, &gc._pvp_non_sfidabili})
                for (const u32 vid : {p.source, p.target}) asked->erase(vid);
            break;
        default: break;
    }
}

// ---- What one sees of a duel ----

using Words = ServerCommand::Words;

// For words that a line may leave out: DuelCountdown asks for one word but reads up to three, and
// the missing ones become empty.
std::string word(const Words& words, size_t place) { return place < words.size() ? words[place] : ""; }

const ServerCommand SIGNS[] = {
    {"DuelCountdown",
     1,
     [](GameClient& gc, const Words& words) {
         window(gc, gc.duel_overlay_ui).avvia_conto(words.number(1), word(words, 2), word(words, 3));
     }},
    {"DuelGo", 0, [](GameClient& gc, const Words&) { window(gc, gc.duel_overlay_ui).via(); }},
    {"DuelResult",
     2,
     [](GameClient& gc, const Words& words) {
         window(gc, gc.duel_overlay_ui).risultato(words[1], words[2], gc.game_manager.player_name);
     }},
};

// ---- The war of the kingdoms ----

struct KingdomsWar : Packet<30> {
    enum Kind : u8 { BEGINS, GOES_ON };
    u8 kind = at(1);
    std::array<i32, 3> slain = at(2);  // by each kingdom
    i32 limit = at(14);
    i32 deaths = at(18);
    i32 most_deaths = at(22);
    u32 minutes = at(26);
};
void _handle_kingdoms_war(GameClient& gc, const KingdomsWar& p) {
    constexpr int ONLY_DEATHS_COUNT = 3;
    // Checked first, because below every kind other than BEGINS is taken for GOES_ON.
    if (p.kind > KingdomsWar::GOES_ON) return Logger::net("KINGDOMSWAR sub=%d sconosciuto", p.kind);
    // A limit on deaths picks the act for scores: with most_deaths at 20 it is 3, with 0 it is
    // KingdomWarUI::SCORES. The beginning of the war goes before both, whatever the limit.
    const int scores = p.most_deaths > 0 ? ONLY_DEATHS_COUNT : KingdomWarUI::SCORES;
    const int act = p.kind == KingdomsWar::BEGINS ? KingdomWarUI::BEGINS : scores;
    const auto& [first, second, third] = p.slain;
    constexpr auto TOLD = "KINGDOMSWAR atto %d: uccisioni %d/%d/%d limite %d morti %d/%d tempo %d";
    Logger::net(TOLD, act, first, second, third, p.limit, p.deaths, p.most_deaths, p.minutes);
    window(gc, gc.kingdom_war_ui).act(act, first, third, p.limit, int(p.minutes));
}

}  // namespace

const PacketSubject DUELS = {
    {GC_DUEL_START, _handle_duel_start},
    {GC_PVP, _handle_pvp},
    {GC_KINGDOMSWAR, _handle_kingdoms_war},
};
