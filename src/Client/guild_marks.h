// What one sees of the guilds of others: their names, over the heads of their members and wherever else a packet names
// a guild by its number.
//
//     gc.guild_marks.nome(7)          // "Lupi"; empty: the server hasn't told it yet
//     gc.guild_marks.applica(actor);  // after news of its guild
#pragma once

#include <map>
#include <string>

#include "engine/core/node.h"

class Actor;
class GameClient;

class GuildMarks : public Node {
public:
    explicit GuildMarks(GameClient& game_client) : Node("GuildMarks"), gc(game_client) {}

    void registra_nome(u32 guild_id, const std::string& nome);
    std::string nome(u32 guild_id) const;

    void applica(Actor& actor) const;
    void aggiorna_tutti() const;  // everybody whom one sees, after names have come

private:
    GameClient& gc;
    std::map<u32, std::string> _nomi_gilda;  // by number, for the whole run
};
