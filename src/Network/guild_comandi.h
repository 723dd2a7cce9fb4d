// What a member asks of his guild, each in its own order of the guild's packet.
//
//     GuildComandi::espelli(gc.network_manager, member.pid);
//
// Nothing changes here: the server answers with the guild's news. What he writes on the board, and his use of its
// skills, ClientPackets sends itself.
#pragma once

#include <string>

#include "engine/core/numbers.h"

class ClientPackets;

namespace GuildComandi {

// What a grade allows, by bits. Everything else only the master may do.
enum Auth : u8 { AUTH_ADD_MEMBER = 1, AUTH_REMOVE_MEMBER = 2, AUTH_NOTICE = 4, AUTH_SKILL = 8 };
inline constexpr int GUILD_GRADE_NAME_MAX_LEN = 8;

void invita(ClientPackets& nm, u32 vid);
void espelli(ClientPackets& nm, u32 pid);
void cambia_nome_grado(ClientPackets& nm, int grado, const std::string& nome);
void cambia_permessi_grado(ClientPackets& nm, int grado, int permessi);  // all that it allows from now on
void cambia_grado_membro(ClientPackets& nm, u32 pid, int grado);
void cambia_generale(ClientPackets& nm, u32 pid, bool generale);
void rispondi_invito(ClientPackets& nm, u32 guild_id, bool accetta);
void offri_exp(ClientPackets& nm, u32 esperienza);
void ricarica_energia(ClientPackets& nm, u32 punti);
void alza_skill(ClientPackets& nm, int skill_vnum);

}  // namespace GuildComandi
