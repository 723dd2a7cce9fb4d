// How the guild's master gives it a new mark or symbol: from the button in the guild's window to the server.
//
//     choose_guild_picture(gc, GuildPicture::stemma);  // if he may; he picks one of his files
//
// The others give the key of the text that says what is wrong; empty: it is on its way.
#pragma once

#include "src/Guilds/guild_pictures.h"

class GameClient;

void choose_guild_picture(GameClient& gc, GuildPicture tipo);

// With `fit`, any picture will do; otherwise it has to have the right size.
std::string carica_immagine_file(GameClient& gc, GuildPicture tipo, const std::string& percorso, bool fit);
std::string carica(GameClient& gc, GuildPicture tipo, Bytes dati);
