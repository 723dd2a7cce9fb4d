/*
 * Turns a member's guild actions into requests: the arguments are packed, sent through the given
 * ClientPackets under the matching GuildOrder, and then logged. Raising a skill is the exception,
 * as it travels as a chat command. The functions keep no state and return nothing, so a caller
 * learns the outcome only from what the server sends later.
 */
#include "src/Network/guild_comandi.h"

#include "engine/net/packet_writer.h"
#include "engine/text/utf8.h"
#include "src/Network/client_packets.h"

namespace {

// The pattern is filled first and its result passed on as an argument, so a percent sign in a
// grade's name isn't taken for a format by log_line.
template <class... Values> void tell(std::string_view pattern, const Values&... values) {
    log_line("[Gilda] %s", fill_text(pattern, values...));
}

}  // namespace

namespace GuildComandi {

void invita(ClientPackets& nm, u32 vid) {
    nm.send_guild_command(GuildOrder::INVITE, packet_of(vid));
    tell("CG_GUILD ADD_MEMBER vid=%d", vid);
}
void espelli(ClientPackets& nm, u32 pid) {
    nm.send_guild_command(GuildOrder::REMOVE, packet_of(pid));
    tell("CG_GUILD REMOVE_MEMBER pid=%d", pid);
}
void cambia_nome_grado(ClientPackets& nm, int grado, const std::string& nome) {
    // The limit counts bytes, not letters: in UTF-8 an accented letter uses up two of the eight.
    // The field has nine, which leaves one for a closing zero. The log line below shows the name
    // uncut.
    const std::string fitting = cut_to_bytes(nome, GUILD_GRADE_NAME_MAX_LEN);
    const auto field = fixed_text<GUILD_GRADE_NAME_MAX_LEN + 1>(fitting);
    nm.send_guild_command(GuildOrder::RENAME_GRADE, packet_of(u8(grado), field));
    tell("CG_GUILD CHANGE_GRADE_NAME grado=%d nome=%s", grado, nome);
}
// The rights are a sum of Auth bits: 5 allows inviting and the notice (1 + 4), and a bit left out
// is a right withdrawn.
void cambia_permessi_grado(ClientPackets& nm, int grado, int permessi) {
    nm.send_guild_command(GuildOrder::CHANGE_RIGHTS, packet_of(u8(grado), u8(permessi)));
    tell("CG_GUILD CHANGE_GRADE_AUTHORITY grado=%d permessi=%d", grado, permessi);
}
void cambia_grado_membro(ClientPackets& nm, u32 pid, int grado) {
    nm.send_guild_command(GuildOrder::GIVE_GRADE, packet_of(pid, u8(grado)));
    tell("CG_GUILD CHANGE_MEMBER_GRADE pid=%d grado=%d", pid, grado);
}
void cambia_generale(ClientPackets& nm, u32 pid, bool generale) {
    nm.send_guild_command(GuildOrder::MAKE_GENERAL, packet_of(pid, u8(generale)));
    tell("CG_GUILD CHANGE_MEMBER_GENERAL pid=%d generale=%s", pid, generale);
}
void rispondi_invito(ClientPackets& nm, u32 guild_id, bool accetta) {
    nm.send_guild_command(GuildOrder::ANSWER_INVITATION, packet_of(guild_id, u8(accetta)));
    tell("CG_GUILD GUILD_INVITE_ANSWER guild=%d accetta=%s", guild_id, accetta);
}
void offri_exp(ClientPackets& nm, u32 esperienza) {
    nm.send_guild_command(GuildOrder::OFFER_EXPERIENCE, packet_of(esperienza));
    tell("CG_GUILD OFFER exp=%d", esperienza);
}
void ricarica_energia(ClientPackets& nm, u32 punti) {
    nm.send_guild_command(GuildOrder::REFILL_POWER, packet_of(punti));
    tell("CG_GUILD CHARGE_GSP punti=%d", punti);
}
void alza_skill(ClientPackets& nm, int skill_vnum) {
    const std::string command = fill_text("/gskillup %d", skill_vnum);
    nm.send_chat(command);
    tell("%s", command);
}

}  // namespace GuildComandi
