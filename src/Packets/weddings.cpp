// Whom the player has married.
#include "src/Chat/chat_codes.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Packets/subjects.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/wedding_ui.h"

// Turns the window's wishes into chat commands and fills it at once from gc.marriage, since the
// news may have come before there was a window.
void WeddingUI::wire(GameClient& gc) {
    // The ceremony is with whom he has targeted.
    wedding_action.connect(this, [this, &gc](const std::string& action) {
        // The action is copied, not referred to, because ask() may run this after the slot has
        // returned. "divorce" is sent as "/divorce".
        const auto act = [&gc, action] { gc.network_manager.send_chat("/" + action); };
        if (action != "divorce") return act();
        ask(*this, translated("WEDDING_DIVORCE", without_codes(gc.marriage.partner)), act);
    });
    set_marriage_info(gc.marriage.partner, gc.marriage.love, !gc.marriage.partner.empty());
}

namespace {

const WindowId WEDDING = {"wedding", Key::l, &Windows::wedding_ui, Key::alt};

struct LoverInfo : Packet<27> {
    std::string name = line(1, 25);  // empty: nobody any more
    u8 love = at(26);
};
// Stored first, so that a window wired later still finds it. An empty name makes the last argument
// false: not married.
void _handle_lover_info(GameClient& gc, const LoverInfo& p) {
    gc.marriage = {p.name, p.love};
    if (gc.wedding_ui) gc.wedding_ui->set_marriage_info(p.name, p.love, !p.name.empty());
}

struct LovePoints : Packet<2> {
    u8 love = at(1);
};
void _handle_love_points(GameClient& gc, const LovePoints& p) {
    gc.marriage.love = p.love;
    if (gc.wedding_ui) gc.wedding_ui->update_love_points(p.love);
}

}  // namespace

const PacketSubject WEDDINGS = {
    {GC_LOVER_INFO, _handle_lover_info},
    {GC_LOVE_POINT_UPDATE, _handle_love_points},
};
