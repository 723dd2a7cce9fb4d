// One account's character leads a guild, the other one's joins it.
//
//     --live-test-gilda-invita=NAME
//     --live-test-gilda-accetta             the invitation; with "=rifiuta" it says no
//     --live-test-gilda-grado=NAME:GRADE
//     --live-test-gilda-espelli=NAME
#include "engine/text/numbers.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/guilds_and_shops.h"
#include "src/LiveTest/told_players.h"
#include "src/Network/guild_comandi.h"
#include "src/Network/network_manager.h"
#include "src/Packets/guild_fields.h"
#include "src/UI/Kit/questions.h"

namespace {

// Invites by way of the target's menu, as a player would, so it also tests whether the menu offers
// the entry. It returns false when the player is not in sight or the entry is missing.
bool invite(LiveTestGilda& test, const std::string& name) {
    GameClient& gc = test.gc;
    const std::vector<Entity*> found = test.actors_named(name);
    if (found.empty()) return test.log("GILDA invito: %s non e' in vista", name), false;
    const u32 vid = found.front()->entity_id;
    // The target has to be selected first, since the menu is built for whoever is selected.
    gc.targets.select(vid);
    const std::vector<TargetMenuEntry> menu = gc.targets.aggiorna_menu_bersaglio();
    test.log("GILDA menu bersaglio %s: %s", name, keys_of(menu));
    const auto entry = std::ranges::find(menu, "TARGET_MENU_INVITE_GUILD", &TargetMenuEntry::key);
    if (entry == menu.end()) {
        // Tells what may have kept the entry out of the menu: no guild of one's own, no right to
        // invite, or a player who already is a member or has another guild. "?" means that his
        // guild is unknown, which differs from 0.
        constexpr auto WHY =
            "GILDA niente invito: finestra gilda=%s permesso invito=%s gia' membro=%s gilda del "
            "bersaglio=%s";
        const std::optional<int> his = found.front()->stato_pc.guild;
        const bool may = gc.guild.ho_permesso(GuildComandi::AUTH_ADD_MEMBER), is_one = gc.guild->member(name);
        test.log(WHY, gc.guild.ha_gilda(), may, is_one, his ? std::to_string(*his) : "?");
        return false;
    }
    test.log("GILDA premo TARGET_MENU_INVITE_GUILD su %s (vid %d)", name, vid);
    entry->action();
    return true;
}

// Returns false as long as no question is open. Answer 0 accepts and 1 refuses; anything but
// "rifiuta" accepts, so the option without a value does too.
bool answer(LiveTestGilda& test, const std::string& how) {
    auto* question = test.gc.ui_container.child<Question>();
    if (!question) return false;
    const bool refuses = how == "rifiuta";
    test.log("GILDA invito aperto: premo %s", refuses ? "Rifiuta" : "Accetta");
    question->answer(refuses ? 1 : 0);
    return true;
}

// "NAME:3" is split into the name and the grade 3. Without a guild or without the second piece
// nothing is sent.
bool give_grade(LiveTestGilda& test, const std::string& value) {
    const std::vector<std::string> parts = pieces(value, ':');
    if (!test.gc.guild.ha_gilda() || parts.size() < 2) return false;
    // The command wants the pid, so the name is looked up in the member list; someone who is not
    // in it cannot be given a grade.
    const GuildMemberRecord* member = test.gc.guild->member(parts[0]);
    if (!member) return test.log("GILDA grado: %s non e' fra i membri", parts[0]), false;
    test.log("GILDA cambio grado di %s (pid %d): %d -> %s", member->name, member->pid, member->grade, parts[1]);
    // A grade that is no number is sent as 0.
    GuildComandi::cambia_grado_membro(test.gc.network_manager, member->pid, read_number<int>(parts[1]).value_or(0));
    return true;
}

// Works like give_grade(): the member list turns the name into the pid that the command needs, and
// an unknown name sends nothing.
bool expel(LiveTestGilda& test, const std::string& name) {
    if (!test.gc.guild.ha_gilda()) return false;
    const GuildMemberRecord* member = test.gc.guild->member(name);
    if (!member) return test.log("GILDA espelli: %s non e' fra i membri", name), false;
    test.log("GILDA espello %s (pid %d)", name, member->pid);
    GuildComandi::espelli(test.gc.network_manager, member->pid);
    return true;
}

const GuildTestSteps MEMBERS = {
    {"--live-test-gilda-invita=", 10, 5, invite},
    {"--live-test-gilda-accetta", 1, 0.5, answer},
    {"--live-test-gilda-grado=", 12, 5, give_grade},
    {"--live-test-gilda-espelli=", 12, 5, expel},
};

// ---- What the server says ----

struct ToldNews : Packet<4> {
    u8 kind = at(3);
    // This and the next field begin at the same byte; the kind decides which of the two readings
    // holds.
    u16 members = at(4);
    u32 who = at(4);  // the one whom it is about, or the guild that invites
    u8 value = at(8);
    std::string name = text(21, 13);

    // Each case tests the length before it tells a field, so a packet that is too short adds
    // nothing to the log. The field at 4 takes four bytes and needs a length of 8; the value at
    // byte 8 needs 9.
    std::string remark() const {
        switch (kind) {
            // The length without the first four bytes: a packet of 104 bytes is told as 100.
            case GuildNews::MEMBERS: return fill_text(" (lista/aggiornamento membri, %d byte)", length() - 4);
            case GuildNews::MEMBER_REMOVED: return length() < 8 ? "" : fill_text(" (rimosso pid %d)", who);
            case GuildNews::GUILD_INFORMATION:
                return length() < 39 ? "" : fill_text(" (info: gilda '%s' membri %d)", name, members);
            case GuildNews::MEMBER_GRADE:
            case GuildNews::MEMBER_GENERAL: return length() < 9 ? "" : fill_text(" (pid %d valore %d)", who, value);
            case GuildNews::INVITATION: return length() < 8 ? "" : fill_text(" (invito dalla gilda %d)", who);
            default: return "";
        }
    }
};
// The kind is told for each packet, also for kinds that remark() does not know.
void tell_of_guild(LiveTestGilda& test, const ToldNews& p) {
    test.log("GILDA server GC_GUILD sub=%d%s", p.kind, p.remark());
}

const GuildTestNews NEWS = {{GC_GUILD, tell_of_guild}};

}  // namespace
