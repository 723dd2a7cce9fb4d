// Lines that the server sends for the client to follow: "combo 1", "PlayMusic 1 village.mp3". An unknown one, or one
// that lacks a word, does nothing. A new one stands beside what it belongs to, and there is nothing else to do:
//
//     const ServerCommand COMBO = {"combo", 1, [](GameClient& gc, const ServerCommand::Words& words) { ... }};
#pragma once

#include <string>
#include <vector>

class GameClient;

void _esegui_comando_server(GameClient& gc, const std::string& comando);

class ServerCommand {
public:
    using Words = std::vector<std::string>;  // the first one is the command
    using Follow = void (*)(GameClient& gc, const Words& words);

    ServerCommand(std::string_view word, size_t needs, Follow follow);  // so many words after it
    ServerCommand(const ServerCommand&) = delete;

    const std::string_view word;
    const size_t needs;
    const Follow follow;

    static const std::vector<const ServerCommand*>& all() { return known(); }

private:
    static std::vector<const ServerCommand*>& known();
};
