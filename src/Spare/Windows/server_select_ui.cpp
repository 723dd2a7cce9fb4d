/*
 * Lists servers as buttons, remembers which one is chosen and hands it over on connecting.
 * set_servers() stores the list and chooses none; a press on a row goes to choose(), which builds
 * the rows anew from _servers. The connect button then hides the window and emits server_selected.
 */
#include "src/Spare/Windows/server_select_ui.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "engine/text/fill.h"
#include "src/Spare/Windows/picker_looks.h"

ServerSelectUI::ServerSelectUI() : Control(control{.name = "ServerSelectUI", .visible = false}) {
    constexpr Color GREEN = {0.7f, 0.9f, 0.5f};
    const ButtonStyle connect = picker_button({0.2f, 0.3f, 0.15f, 0.9f}, {0.4f, 0.55f, 0.25f}, 1, GREEN, 3);
    add(panel{.style = BoxStyle{.fill = {0, 0, 0, 0.7f}}});
    add(panel{.place = centred, .min_size = {320, 360}, .style = picker_window()}(column{.gap = 8}(
        label{.text = "Seleziona Server", .font_size = 16, .color = {0.85f, 0.7f, 0.35f}, .align = Align::centre},
        separator{.color = PICKER_LINE},
        scroll{.min_size = {0, 220}, .share = 1}(_rows = column{.gap = 4}),
        _connect = button{
            .min_size = {0, 32},
            .text = "Connetti",
            .style = connect,
            .disabled = true,
            .pressed = {this, &ServerSelectUI::_on_connect},
        }
    )));
}

void ServerSelectUI::set_servers(std::vector<ServerListEntry> servers) {
    _servers = std::move(servers);
    // _chosen is a place in the list, not a server's id: one kept from the old list could mean
    // another server or lie past the end. The call also fills the rows.
    choose(-1);
}

void ServerSelectUI::choose(int place) {
    _chosen = place;
    // -1 means none. The disabled button keeps _on_connect() from reading _servers at that place.
    _connect->disabled = place < 0;
    for (Node* old : _rows->children()) old->free();
    for (int i = 0; i < int(_servers.size()); ++i) {
        const ServerListEntry& server = _servers[size_t(i)];
        // The comparison is exact, so even "Online" locks the row.
        const bool online = server.status == "online";
        const Color text = online ? Color(0.8f, 0.72f, 0.5f) : Color(0.5f, 0.4f, 0.35f);
        const Color fill = i == place ? Color(0.25f, 0.2f, 0.1f, 0.9f) : Color(0.12f, 0.1f, 0.07f, 0.8f);
        // An entry "Vorhel" with 240 of 1000 players reads "Vorhel  [240/1000]  ONLINE"; a
        // nameless first one is called "Server 1".
        _rows->add(button{
            .min_size = {0, 30},
            .text = fill_text(
                "%s  [%d/%d]  %s",
                server.name.empty() ? fill_text("Server %d", i + 1) : server.name,
                server.players,
                server.max_players,
                boost::to_upper_copy(server.status)
            ),
            .align = Align::left,
            .style = picker_button(fill, {0.35f, 0.28f, 0.12f}, 1, text, 2),
            .disabled = !online,
            .pressed = {this, &ServerSelectUI::choose, i},
        });
    }
}

void ServerSelectUI::_on_connect() {
    // A copy, because a listener may call set_servers() while it still uses the address it got by
    // reference.
    const ServerListEntry chosen = _servers[size_t(_chosen)];
    visible = false;
    server_selected.emit(chosen.id, chosen.address, chosen.port);
}
