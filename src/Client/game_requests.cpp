#include "src/Client/game_requests.h"

#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/system_menu.h"

// ---- Chat ----

void GameRequests::_on_chat_sent(const std::string& message) {
    if (!message.empty()) _send_chat_packet(message);
}
void GameRequests::_send_chat_packet(const std::string& message) { gc.network_manager.send_chat(message); }

// ---- Buttons ----

void GameRequests::_on_menu_opened() {
    if (gc.system_menu) gc.system_menu->toggle_visibility();
}

void GameRequests::_on_btn_inv() {
    log_line("[BTN] INV premuto!");
    if (gc.inventory_ui) gc.inventory_ui->toggle_visibility();
}
void GameRequests::_on_btn_pg() { log_line("[BTN] PG premuto!"); }
void GameRequests::_on_btn_sk() { log_line("[BTN] SK premuto!"); }

// The log of quests comes with the first of them.
void GameRequests::_on_quest_toggle() {
    if (auto* quests = dynamic_cast<DraggableWindow*>(gc.ui_container.child("QuestLogUI"))) quests->toggle_window();
}
