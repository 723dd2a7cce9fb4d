// What the account keeps elsewhere: its storage, and what it has bought in the mall. The server opens, fills and closes
// both, and asks for their code.
#include <algorithm>

#include "src/Chat/testi_gioco.h"
#include "src/Client/bag_beside.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/build_settings.h"
#include "src/Network/network_manager.h"
#include "src/Packets/item_fields.h"
#include "src/Packets/subjects.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Storage/inventario_speciale_ui.h"
#include "src/UI/Storage/safebox_ui.h"
#include "src/UI/Storage/storage_passwords.h"

namespace {

// The space at the end parts the command from the code that follows it.
constexpr const char *STORAGE_CODE = "/safebox_password ", *MALL_CODE = "/mall_password ";

// One window asks for both codes. The title says which is meant, and the command decides where the
// answer goes.
void ask_for_code(GameClient& gc, const char* title, const char* command) {
    window(gc, gc.safebox_password_ui).apri(testo(title), command);
}

// The code that every account begins with goes out by itself. If the player has changed it, he is asked.
void open_by_itself(GameClient& gc, const char* title, const char* command) {
    const std::string& usual = build_settings.storage_password;
    // Without a preset code there is nothing to try, so the player is asked at once.
    if (usual.empty()) return ask_for_code(gc, title, command);
    window(gc, gc.safebox_password_ui).send(testo(title), command, usual);
}

}  // namespace

void SafeboxUI::wire(GameClient& gc) {
    _items = &gc.items;
    // The cells follow the storage's items by themselves, so the handlers below need only change
    // gc.items.
    _cells->follow(gc.items, ItemPlace::storage);
    // The command and the 0 are bound here, since the signal itself brings no arguments.
    safebox_close_requested.connect(&gc.network_manager, &ClientPackets::send_chat, "/safebox_close", 0);
    safebox_change_password_requested.connect(this, [&gc](const std::string& old_code, const std::string& new_code) {
        gc.network_manager.send_chat(fill_text("/safebox_change_password %s %s", old_code, new_code));
    });
}

void PasswordMagazzinoDialog::wire(GameClient& gc) {
    // The message is already a whole chat command, so it is sent as it is.
    confirmed.connect(this, [&gc](const std::string& message) { gc.network_manager.send_chat(message); });
}

void InventarioSpecialeUI::wire(GameClient& gc) {
    _items = &gc.items;
    // When the player opens a storage himself, the usual code is tried first. When the server asks
    // for one, further below, he always has to type it.
    storage_wanted.connect(this, [&gc] { open_by_itself(gc, "PASSWORD_TITLE", STORAGE_CODE); });
    mall_wanted.connect(this, [&gc] { open_by_itself(gc, "MALL_PASSWORD_TITLE", MALL_CODE); });
    mall_left.connect(&gc.network_manager, &ClientPackets::send_chat, "/mall_close", 0);
}

namespace {

// ---- The storage ----

int pages_for(int rows) {
    constexpr int MOST = 4;
    return std::clamp(rows / ItemCell::ROWS, 1, MOST);
}

void _handle_safebox_set(GameClient& gc, const ItemSet& p) {
    Logger::item("Safebox set item: cell=%d vnum=%d count=%d name=%s", p.cell, p.vnum, p.count, p.name);
    // Storage and mall use the same packet layouts as each other. Only the ItemPlace keeps their
    // cells apart.
    gc.items.put({ItemPlace::storage, p.cell}, p.item());
}

struct KeptDel : Packet<2> {
    u8 cell = at(1);
};
void _handle_safebox_del(GameClient& gc, const KeptDel& p) {
    Logger::item("Safebox del: pos=%d", p.cell);
    gc.items.remove({ItemPlace::storage, p.cell});
}

void _handle_safebox_wrong_password(GameClient& gc, const Packet<1>&) {
    Logger::item("Safebox: password errata");
    if (gc.safebox_ui) gc.safebox_ui->on_wrong_password();
    // Not before he has read it: what he types would go to the field below.
    tell(gc, testo("SAFEBOX_ERROR"), [&gc] {
        // Checked when the message is closed, not when it appears: if the storage is shown by
        // then, no code is needed any more.
        if (gc.safebox_password_ui && !is_shown(gc.safebox_ui)) gc.safebox_password_ui->ask_again();
    });
}

struct Size : Packet<2> {
    u8 rows = at(1);
};
void _handle_safebox_size(GameClient& gc, const Size& p) {
    Logger::item("Safebox size: %d", p.rows);
    const int pages = pages_for(p.rows);
    // Must come before the items that follow, or cells filled at an earlier opening would remain.
    gc.items.empty(ItemPlace::storage);  // what lies in it follows
    // Rows beyond the last page are not counted. With fewer rows than one page holds, the page is
    // shown but only the cells of those rows count.
    gc.items.storage_cells = std::min<int>(p.rows, pages * ItemCell::ROWS) * ItemCell::COLUMNS;
    window(gc, gc.safebox_ui).open_safebox(pages);
    // Relies on the window() call above, as it dereferences the storage window.
    open_bag_beside(gc, *gc.safebox_ui);
}

// ---- The mall ----

void mall_opens(GameClient& gc, const Size& p) {
    gc.items.empty(ItemPlace::mall);
    // The mall has opened, so its code is no longer wanted.
    if (gc.safebox_password_ui) gc.safebox_password_ui->hide_window();
    window(gc, gc.special_inventory_ui).show_mall(pages_for(p.rows));
    open_bag_beside(gc, *gc.special_inventory_ui);
}
void mall_set(GameClient& gc, const ItemSet& p) { gc.items.put({ItemPlace::mall, p.cell}, p.item()); }
void mall_del(GameClient& gc, const KeptDel& p) { gc.items.remove({ItemPlace::mall, p.cell}); }

const PacketSubject STORAGE = {
    {GC_SAFEBOX_SET, _handle_safebox_set},
    {GC_SAFEBOX_DEL, _handle_safebox_del},
    {GC_SAFEBOX_WRONG_PASSWORD, _handle_safebox_wrong_password},
    {GC_SAFEBOX_SIZE, _handle_safebox_size},
    {GC_MALL_OPEN, mall_opens},
    {GC_MALL_SET, mall_set},
    {GC_MALL_DEL, mall_del},
};

const WindowId SPECIAL_STORAGE = {"special_storage", Key::none, [](GameClient& gc) {
                                      window(gc, gc.special_inventory_ui).toggle_window();
                                      // Asked after toggling: the bag comes along when the window
                                      // has just opened, not when it has just closed.
                                      if (gc.special_inventory_ui->visible)
                                          open_bag_beside(gc, *gc.special_inventory_ui);
                                  }};

// ---- What the server has the client do ----

using Words = ServerCommand::Words;

const ServerCommand STORAGE_ASKS = {"ShowMeSafeboxPassword", 0, [](GameClient& gc, const Words&) {
                                        // A storage that is already shown needs no code, so the
                                        // request is passed over.
                                        if (!is_shown(gc.safebox_ui)) ask_for_code(gc, "PASSWORD_TITLE", STORAGE_CODE);
                                    }};

const ServerCommand MALL_ASKS = {
    "ShowMeMallPassword", 0, [](GameClient& gc, const Words&) {
        // Null unless the window is on screen, so the next line may ask for its category only when
        // there is one to see.
        const InventarioSpecialeUI* shown = is_shown(gc.special_inventory_ui) ? &*gc.special_inventory_ui : nullptr;
        // The same window has other categories too. Unless it shows the mall, the code is still
        // asked for.
        if (!shown || shown->categoria() != ItemPlace::mall) ask_for_code(gc, "MALL_PASSWORD_TITLE", MALL_CODE);
    }};

const ServerCommand CLOSE = {"CloseSafebox", 0, [](GameClient& gc, const Words&) {
                                 // Either window may be missing. The one that asks for the code
                                 // closes too, so no question stays behind.
                                 if (gc.safebox_ui) gc.safebox_ui->hide_window();
                                 if (gc.safebox_password_ui) gc.safebox_password_ui->hide_window();
                             }};

}  // namespace
