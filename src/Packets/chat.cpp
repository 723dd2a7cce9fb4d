// What people and servers say goes into the chat and above the speaker's head. Lines of the kind COMMAND are for the
// client: see server_commands.h.
#include "engine/text/one_line.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/quest_text.h"
#include "src/Client/Entry/automatic_reentry.h"
#include "src/Client/chat_manager.h"
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/Packets/chat_fields.h"
#include "src/Packets/subjects.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/notification_ui.h"
#include "src/World/Actors/emoticon.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/world_manager.h"

namespace {

const std::string LOGGED_IN_ELSEWHERE = "633";  // the number of a text

// Whoever isn't there may be a player who is still to come.
bool is_player(const Entity* speaker) {
    if (!speaker) return true;
    return speaker->char_type_server < 0 ? speaker->entity_type == EntityType::PLAYER
                                         : speaker->char_type_server == RegoleNomi::CT_PC;
}

bool shows_a_face(GameClient& gc, const Chat& p) {
    constexpr u8 SPOKEN[] = {Chat::TALK, Chat::PARTY, Chat::GUILD, Chat::SHOUT, Chat::OTHER_TALK};
    Actor* speaker = gc.actor(p.vid);
    return speaker && std::ranges::find(SPOKEN, p.type) != std::end(SPOKEN) && emoticon_da_chat(*speaker, p.said);
}

bool is_quest_text(const std::string& text) { return text.starts_with('^') && QuestText::ha_chiavi(text); }

// The name before a player's words is left out: they hang above him.
std::string for_bubble(const std::string& line) {
    constexpr size_t COLON_AND_BLANK = 2;
    const size_t colon = line.find(':');
    return colon == line.npos ? line : line.substr(std::min(colon + COLON_AND_BLANK, line.size()));
}

// What only some are meant to hear stays out of the log: that may be sent with a report.
bool is_public(const Chat& p) { return p.type != Chat::PARTY && p.type != Chat::GUILD; }

void _handle_chat(GameClient& gc, const Chat& p) {
    const std::string heard = is_public(p) ? p.said : fill_text("%d bytes", p.said.size());
    log_line("Chat [type=%d] VID=%d: %s", p.type, p.vid, heard);
    if (p.type == Chat::COMMAND) return _esegui_comando_server(gc, p.said);

    const bool from_server = p.vid == 0;
    if (from_server && p.type == Chat::INFORMATION && p.said == LOGGED_IN_ELSEWHERE) gc.reentry.logged_in_elsewhere();
    Entity* speaker = gc.other(p.vid);
    if (gc.world_manager && !from_server && !speaker && !gc.is_own(p.vid)) return;
    if (shows_a_face(gc, p)) return;

    const bool by_player = !from_server && is_player(speaker);
    std::string line = p.said;
    if (from_server && p.type != Chat::SHOUT) line = QuestText::traduci_messaggio(line);
    else if (speaker && !by_player && is_quest_text(line)) line = QuestText::traduci_quest(line);
    if (speaker && !by_player && (line.empty() || is_quest_text(line))) return;
    const bool translated = line != p.said;
    if (translated && is_public(p)) log_line("Chat tradotta [type=%d] %s -> %s", p.type, p.said, line);

    if (gc.game_hud && (from_server || by_player)) gc.game_hud->add_chat_message("", line, p.type);
    if (p.type == Chat::NOTICE || p.type == Chat::BIG_NOTICE)
        window(gc, gc.notification_ui).show_notice(without_codes(line));
    if (speaker && (p.type == Chat::TALK || p.type == Chat::SHOUT))
        speaker->mostra_bolla_chat(in_one_line(without_codes(translated ? line : for_bubble(line))));
}

}  // namespace

const PacketSubject CHAT = {{GC_CHAT, _handle_chat}};
