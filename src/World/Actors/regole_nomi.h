// Where the name above an actor comes from, from the table of monsters or from the server's packets, and when it shows.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/files/json.h"

class Entity;

namespace RegoleNomi {

enum CharType { CT_MOSTRO = 0, CT_NPC = 1, CT_WARP = 3, CT_PC = 6, CT_GOTO = 9, CT_PET = 10 };

// ---- Names ----

bool npc_ammesso(int race);  // false: a merchant or statue that others have named
bool nome_da_pacchetto(int char_type, int race);
std::string nome_iniziale(int char_type, int race);  // empty: a packet will tell

// ---- Who is labelled ----

struct Opzioni {  // the player's choice
    bool mostra_sempre = true;
    bool nomi_npc = true;
    bool barre_hp = true;  // over everybody, rather than only over his target
};
const Opzioni& opzioni();  // from his settings, unless they were set
void imposta_opzioni(bool sempre, bool npc);
void mostra_barre_hp(bool su_tutti);

struct Sguardo {  // what the world tells the rules
    std::optional<Vec3> posizione_player = {};
    std::optional<u32> vid_sotto_mouse = {};
};
Sguardo& sguardo();

bool mostra_tutti();  // now; holding Alt shows them too
bool etichetta_visibile(const Entity& ent, bool bersaglio);

// For tests of the running game: how many labels of each kind of character show, and some of those.
Json conteggio_visibili(const std::vector<Entity*>& entita);

}  // namespace RegoleNomi
