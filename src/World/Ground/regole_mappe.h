// What the client knows about maps by their client name, and which of them lies at a place on the server.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/numbers.h"

namespace RegoleMappe {

std::string nome_client(i64 server_x, i64 server_y);        // empty: in none of the atlas
bool carica_ambiente_salvato(std::string_view client_map);  // whether the player's own choice of air may show there
bool acqua_di_lava(std::string_view client_map);

}  // namespace RegoleMappe
