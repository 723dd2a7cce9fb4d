// Who fishes and who digs, and what the player has caught.
#include "src/Chat/testi_gioco.h"
#include "src/Client/chat_manager.h"
#include "src/Client/game_client.h"
#include "src/Packets/subjects.h"
#include "src/Services/items.h"
#include "src/Services/logger.h"
#include "src/World/Actors/entity.h"
#include "src/World/Player/player.h"

namespace {

constexpr double TO_PULL_IT_OUT = 2;

// The text is captured by copy, because the caller's string is gone by the time the two seconds
// are over.
void tell_later(GameClient& gc, const std::string& text) {
    gc.after(TO_PULL_IT_OUT, [&gc, text] { gc.chat.system_message.emit(text); });
}

struct Fishing : Packet<3> {
    enum { START, STOP, REACT, SUCCESS, FAIL, CATCH };
    u8 moment = at(1);
    // The field ends at byte 6 (2 + 4), beyond the 3 bytes that the packet must have, so it is
    // read only from a packet long enough.
    u32 info = at(2).from_length(6);  // who fishes; of a catch, the item
};

struct Moment {
    const char* name;
    const char* clip;
    EntityState state;
};
// Indexed by Fishing::moment, so the rows must keep the order of its enum. CATCH, number 5, has no
// row and so finds no Moment.
constexpr Moment MOMENTS[] = {
    {"START", "fishing_wait", EntityState::FISHING},
    {"STOP", "wait", EntityState::WAITING},
    {"REACT", "fishing_react", EntityState::FISHING},
    {"SUCCESS", "fishing_catch", EntityState::WAITING},
    {"FAIL", "fishing_fail", EntityState::WAITING},
};

void tell_catch(GameClient& gc, int vnum) {
    if (vnum == 0) return gc.chat.system_message.emit(testo("FISHING_UNKNOWN"));
    const std::string name = item_name(vnum);
    if (name.empty()) return;
    // The kind becomes the last digit of the text's key: a fish gives "FISHING_NOTIFY1", anything
    // else "FISHING_NOTIFY2".
    const int kind = item_kind(vnum).type == "ITEM_FISH" ? 1 : 2;
    const Player* own = gc.player();
    // While he is still in the fishing motion he is told at once; otherwise the success text waits
    // for TO_PULL_IT_OUT.
    if (own && own->_motion_mode == FISHING)
        gc.chat.system_message.emit(formatta(fill_text("FISHING_NOTIFY%d", kind), name));
    else tell_later(gc, formatta(fill_text("FISHING_SUCCESS%d", kind), name));
}

void _handle_fishing(GameClient& gc, const Fishing& p) {
    const Moment* moment = p.moment < std::size(MOMENTS) ? &MOMENTS[p.moment] : nullptr;
    Logger::net("Fishing: %s (info=%d)", moment ? moment->name : std::to_string(p.moment), p.info);
    // Must come before the check of moment, which is null for a catch. It also keeps the item's
    // number in info from being taken for an actor's id below.
    if (p.moment == Fishing::CATCH) return tell_catch(gc, int(p.info));
    if (!moment) return;
    if (gc.is_own(p.info)) {
        if (Player* own = gc.player()) {
            // START and REACT keep him fishing; STOP, SUCCESS and FAIL end it.
            own->set_fishing(moment->state == EntityState::FISHING);
            if (p.moment >= Fishing::REACT) own->play_emote(moment->clip);  // the bite is what he waits for
        }
        // Outside the check for the player node, so the failure is told even if his character is
        // not there.
        if (p.moment == Fishing::FAIL) tell_later(gc, testo("FISHING_FAILURE"));
    } else if (Entity* fisher = gc.other(p.info)) {
        fisher->set_state(moment->state);
        fisher->_riproduci_animazione(moment->clip);
    }
}

struct Digging : Packet<10> {
    u32 vid = at(1);
    u32 target = at(5);
    u8 count = at(9);
};
void _handle_dig_motion(GameClient& gc, const Digging& p) {
    Logger::info("Dig motion: vid=%d target=%d count=%d", p.vid, p.target, p.count);
    Entity* digger = gc.other(p.vid);
    if (!digger) return;
    // Without a target he digs all the same, facing as he did.
    if (const Actor* target = gc.actor(p.target)) digger->face(*target);
    digger->_riproduci_animazione("dig");
}

}  // namespace

const PacketSubject FISHING_AND_DIGGING = {{GC_FISHING, _handle_fishing}, {GC_DIG_MOTION, _handle_dig_motion}};
