// Which models, parts and pictures the actors in view really have: a line for each, to be read by people.
//
//     for (const std::string& line : LiveTestPG::righe(gc)) log_line("%s", line);
#pragma once

#include <string>
#include <vector>

class Entity;
class GameClient;

namespace LiveTestPG {
std::vector<std::string> righe(const GameClient& gc);  // of the players' characters, the own one first
}

namespace LiveTestTextureMob {
std::vector<std::string> righe(const std::vector<Entity*>& actors);  // of monsters and merchants
}

std::string file_name(const std::string& path);
