// The pictures of the guilds' request board. They lie beside this file, and the build puts them into the program, so
// that they are there whatever content the player has.
//
//     picture_box{.picture = GuildRequestImmagini::tex("tab_3")}
#pragma once

#include <string>
#include <string_view>

#include "engine/ui/style.h"

namespace GuildRequestImmagini {

Picture tex(std::string_view nome);               // nothing for another name
ButtonStyle looks_of(const std::string& button);  // "refresh" or "search_name"; as wide as its text needs

}  // namespace GuildRequestImmagini
