// The party in the social scenario.
//
//     gruppo-modo:1  gruppo-tocca:Runa  gruppo-ruolo:Runa:2  gruppo-espelli:Runa  gruppo-esci
#include "engine/core/find.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/social.h"
#include "src/LiveTest/told_players.h"
#include "src/UI/Social/party_ui.h"

namespace {

using Test = LiveTestSociale;
using Step = SocialStep;

// Plays out party steps by calling the party window directly, and logs what came of each. The
// table PARTY ties a step's word to a function; where a member is meant, the function takes the
// name from the step and turns it into a pid by way of the party's records. That pid is what the
// window works with, so such a step needs both a record and a window. tell_of_party changes
// nothing: it only reads the same records and the window.
u32 number_of(const PlayerParty& party, const std::string& name) {  // 0: there is nobody of that name
    const PartyMemberRecord* found = find_in(party.membri(), name, &PartyMemberRecord::name);
    return found ? found->pid : 0;
}

void choose_mode(Test& test, const Step& step) {
    if (test.gc.party_ui) test.gc.party_ui->premi_modo(Json(step.first).as(0));
}

void touch(Test& test, const Step& step) {
    GameClient& gc = test.gc;
    const u32 pid = number_of(gc.party, step.first);
    if (!pid || !gc.party_ui) return;
    gc.party_ui->_tocco_scheda(pid);
    test.log("PASSO bersaglio %d, menu %s", gc._target_entity_id, keys_of(gc.targets.aggiorna_menu_bersaglio()));
}

// The buttons beside a member's card are those of his roles, and at last the one that expels him.
void give_role(Test& test, const Step& step) {
    // The index is the role's number in the step, so the two blanks keep the numbers aligned:
    // gruppo-ruolo:Runa:2 looks for the text of PARTY_SET_ATTACKER. A number of 8 or more is past
    // the end and leaves the wanted text empty.
    constexpr std::string_view ROLES[] = {
        "",
        "",
        "PARTY_SET_ATTACKER",
        "PARTY_SET_TANKER",
        "PARTY_SET_BUFFER",
        "PARTY_SET_SKILL_MASTER",
        "PARTY_SET_BERSERKER",
        "PARTY_SET_DEFENDER",
    };
    PartyUI* party = test.gc.party_ui;
    const u32 pid = number_of(test.gc.party, step.first);
    if (!pid || !party) return;
    // The buttons can be read only from an open row of roles, so the card is tapped first unless a
    // row is open already.
    if (!party->ruoli_aperti()) party->_tocco_scheda(pid);
    test.log("PASSO livello Comando (121): %d", party->livello_comando());
    const auto role = Json(step.second).as<size_t>(0);
    const std::string wanted = role < std::size(ROLES) ? testo(ROLES[role]) : "";
    bool pressed = false;
    if (const Row* roles = party->ruoli_aperti()) {
        std::vector<std::string> tooltips;
        Ref<Button> button;
        for (Button* one : roles->children<Button>()) {
            tooltips.push_back(one->tooltip);
            // The first match wins, but the loop runs on so that the log names the tooltip of each
            // button in the row.
            if (one->tooltip == wanted && !button) button = one;
        }
        test.log("PASSO pulsanti ruolo: %s", Json(tooltips).to_text());
        // Noted before the press, so the last line tells whether a button was found, whatever the
        // press does to the row.
        pressed = button;
        if (button) button->press();
    }
    test.log("PASSO ruolo %s premuto=%s", step.second, pressed);
}

void expel(Test& test, const Step& step) {
    PartyUI* party = test.gc.party_ui;
    const u32 pid = number_of(test.gc.party, step.first);
    // Without a window the && stops before the call and the line says false.
    test.log("PASSO espelli %s (pid %d): %s", step.first, pid, party && party->espelli(pid));
}

void leave(Test& test, const Step&) {
    PartyUI* party = test.gc.party_ui;
    if (!party) return;
    const std::string key = test.gc.party.capo() ? "disband" : "exit";
    test.log("PASSO menu %s: %s", key, party->premi_menu(key));
}

const SocialSteps PARTY = {
    {"gruppo-modo", choose_mode},
    {"gruppo-tocca", touch},
    {"gruppo-ruolo", give_role},
    {"gruppo-espelli", expel},
    {"gruppo-esci", leave},
};

std::string told(const PartyMemberRecord& member) {
    std::string bonuses;
    for (size_t i = 0; i < member.bonuses.size(); ++i)
        bonuses += fill_text("%s%d: %d", i ? ", " : "", i, member.bonuses[i]);
    // Vid 0 counts as out of sight. Bonuses are listed by index, zeros too: {5, 0} for a member
    // far away ends in " lontano bonus {0: 5, 1: 0})".
    return fill_text(
        "%s(pid %d vid %d stato %d hp %d%s%s)",
        member.name,
        member.pid,
        member.vid,
        member.role,
        member.hp_percent,
        member.vid ? " in vista" : " lontano",
        bonuses.empty() ? "" : " bonus {" + bonuses + "}"
    );
}

}  // namespace

void tell_of_party(LiveTestSociale& test) {
    const PartyUI* shown = test.gc.party_ui;
    const PlayerParty& party = test.gc.party;
    // Without the window not even the records are told, since the lines below read its visibility.
    if (!shown) return;
    if (!party.in_gruppo()) return test.log("GRUPPO stato: nessun gruppo (finestra visibile=%s)", *shown->visible);
    std::string members;
    for (const PartyMemberRecord& member : party.membri()) members += (members.empty() ? "" : ", ") + told(member);
    test.log(
        "GRUPPO stato: %s capo=%s modo=%d menu=%s visibile=%s",
        members,
        party.capo(),
        party.modo(),
        Json(shown->menu_visibili()).to_text(),
        *shown->visible
    );
}
