// Where the name above an actor comes from: from the table of monsters, or from the server's packets.
#pragma once

#include <string>

namespace RegoleNomi {

enum CharType { CT_MOSTRO = 0, CT_NPC = 1, CT_WARP = 3, CT_PC = 6, CT_GOTO = 9, CT_PET = 10 };

bool npc_ammesso(int race);  // false: a merchant or statue that others have named
bool nome_da_pacchetto(int char_type, int race);
std::string nome_iniziale(int char_type, int race);  // empty: a packet will tell

}  // namespace RegoleNomi
