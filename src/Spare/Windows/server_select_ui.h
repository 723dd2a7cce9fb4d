// A list of game servers to choose from.
//
//     servers.set_servers({{.id = 1, .name = "Vorhel", .address = "game.example", .port = 13001, .players = 240}});
#pragma once

#include <string>
#include <vector>

#include "engine/ui/controls.h"

struct ServerListEntry {
    int id = 0;
    std::string name = {};  // empty: "Server" and its place in the list
    std::string address = {};
    int port = 13000;
    int players = 0;
    int max_players = 1000;
    std::string status = "online";  // with any other one it can't be chosen
};

class ServerSelectUI : public Control {
public:
    ServerSelectUI();
    void set_servers(std::vector<ServerListEntry> servers);
    Signal<void(int server_id, const std::string& address, int port)> server_selected;

private:
    void choose(int place);
    void _on_connect();

    std::vector<ServerListEntry> _servers;
    int _chosen = -1;
    Ref<Column> _rows;
    Ref<Button> _connect;
};
