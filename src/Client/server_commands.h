// Lines that the server sends for the client to follow: "combo 1", "PlayMusic 1 village.mp3". An unknown one, or one
// that lacks a word, does nothing.
#pragma once

#include <string>

class GameClient;

void _esegui_comando_server(GameClient& gc, const std::string& comando);
