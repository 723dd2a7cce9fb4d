// The account's storage, which the server opens, fills and closes.
#include "src/Chat/testi_gioco.h"
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/Network/network_manager.h"
#include "src/Packets/item_fields.h"
#include "src/Packets/subjects.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/safebox_ui.h"

void SafeboxUI::wire(GameClient& gc) {
    _cells->follow(gc.items, ItemPlace::storage);
    safebox_close_requested.connect(&gc.network_manager, &ClientPackets::send_chat, "/safebox_close", 0);
}

namespace {

void _handle_safebox_set(GameClient& gc, const ItemSet& p) {
    Logger::item("Safebox set item: cell=%d vnum=%d count=%d name=%s", p.cell, p.vnum, p.count, p.name);
    gc.items.put({ItemPlace::storage, p.cell}, p.item());
}

struct SafeboxDel : Packet<2> {
    u8 cell = at(1);
};
void _handle_safebox_del(GameClient& gc, const SafeboxDel& p) {
    Logger::item("Safebox del: pos=%d", p.cell);
    gc.items.remove({ItemPlace::storage, p.cell});
}

void _handle_safebox_wrong_password(GameClient& gc, const Packet<1>&) {
    Logger::item("Safebox: password errata");
    tell(gc, testo("SAFEBOX_ERROR"));
    if (gc.safebox_ui) gc.safebox_ui->on_wrong_password();
}

struct SafeboxSize : Packet<2> {
    u8 rows = at(1);
};
void _handle_safebox_size(GameClient& gc, const SafeboxSize& p) {
    Logger::item("Safebox size: %d", p.rows);
    gc.items.empty(ItemPlace::storage);  // what lies in it follows
    window(gc, gc.safebox_ui).open_safebox(p.rows);
}

const PacketSubject STORAGE = {
    {85, _handle_safebox_set},
    {86, _handle_safebox_del},
    {87, _handle_safebox_wrong_password},
    {88, _handle_safebox_size},
};

const ServerCommand CLOSE = {"CloseSafebox", 0, [](GameClient& gc, const ServerCommand::Words&) {
                                 if (gc.safebox_ui) gc.safebox_ui->hide_window();
                             }};

}  // namespace
