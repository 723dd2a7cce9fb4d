// The wars of the player's guild: he declares them and answers those of others by commands in the chat, and each that
// runs has a board with its score. The server starts, counts and ends them.
//
//     gc.guild_wars.apri_dichiara();
//     gc.guild_wars.inizia(own_guild, other_guild);
#pragma once

#include <array>
#include <vector>

#include "engine/core/node.h"
#include "src/UI/Social/guild_war_board.h"

class GameClient;
class GuildWarDialog;

class GuerraGilda : public Node {
public:
    explicit GuerraGilda(GameClient& game_client) : Node("GuerraGilda"), gc(game_client) {}

    // ---- One dialog at a time ----
    void apri_dichiara();
    void apri_accetta(const std::string& nome_gilda, int tipo);
    void chiudi_dialogo();  // without an answer

    // ---- What the server tells. Of a war that isn't there nothing is shown. ----
    void inizia(u32 alleato, u32 nemico);
    void punti(u32 gilda, u32 avversaria, int valore);
    void membri(u32 gilda, int quanti, u32 avversaria, int suoi);
    void fine(u32 alleato, u32 nemico);

    // ---- For tests of the running game ----
    std::string dialogo_aperto() const;  // "AcceptGuildWarDialog Lupi tipo 1"; empty: there is none
    void premi(bool ok, const std::string& nome = "", int tipo = 0);  // to declare a war, first writes on whom
    std::vector<std::string> tabelloni() const;                       // the scores

private:
    struct War {
        std::array<u32, 2> guilds;
        std::array<GuildWarSide, 2> sides;
        Ref<GuildWarBoard> board;
    };
    void open(std::unique_ptr<GuildWarDialog> dialog);
    War* war_between(u32 a, u32 b);
    void show(War& war);
    void forget_lost_boards();

    GameClient& gc;
    Ref<GuildWarDialog> _dialogo;
    std::vector<War> _wars;
};
