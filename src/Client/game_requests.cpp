/*
 * Passes a chat line on to the network session, which sends it to the server; an empty one stops
 * here.
 */
#include "src/Client/game_requests.h"

#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"

void GameRequests::_on_chat_sent(const std::string& message) {
    if (!message.empty()) _send_chat_packet(message);
}
void GameRequests::_send_chat_packet(const std::string& message) { gc.network_manager.send_chat(message); }
