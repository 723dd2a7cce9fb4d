// Lines that the server sends for the client to follow: "combo 1", "PlayMusic 1 village.mp3". One that lacks a word
// does nothing, and one that nobody knows is named once in the log. A new one stands beside what it belongs to, and
// there is nothing else to do:
//
//     using Words = ServerCommand::Words;
//
//     const ServerCommand FLOOR = {"RefreshDungeonFloor", 1, [](GameClient& gc, const Words& words) {
//         window(gc, gc.timer_dungeon).aggiorna_piano(words.number(1));
//     }};
//
// Several may follow the same line: each window closes itself.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/numbers.h"

class GameClient;

void _esegui_comando_server(GameClient& gc, const std::string& comando);

class ServerCommand {
public:
    struct Words : std::vector<std::string> {  // the first one is the command
        int number(size_t place) const;        // 0: it isn't one
        i64 amount(size_t place) const;
        u32 vid(size_t place) const;
        std::string from(size_t place) const;  // that word and all that follow it
    };
    using Follow = std::function<void(GameClient& gc, const Words& words)>;

    ServerCommand(std::string_view word, size_t needs, Follow follow);  // so many words after it
    ServerCommand(const ServerCommand&) = delete;

    const std::string_view word;
    const size_t needs;
    const Follow follow;

    static const std::vector<const ServerCommand*>& all() { return known(); }

private:
    static std::vector<const ServerCommand*>& known();
};
