/*
 * Decides for each chat packet whether it is a command, a line for the chat, a bubble above the
 * speaker, or nothing. _handle_chat hands commands on first, then looks for the speaker, then
 * translates, and shows the line last, since who spoke settles both the translation and the place.
 */
#include "src/Packets/chat_packet.h"

#include "src/Chat/chat_codes.h"
#include "src/Chat/quest_text.h"
#include "src/Client/automatic_reentry.h"
#include "src/Client/game_client.h"
#include "src/Client/server_commands.h"
#include "src/UI/Display/game_hud.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/world_manager.h"

namespace {

const std::string LOGGED_IN_ELSEWHERE = "633";  // the number of a text

// Whoever isn't there may be a player who is still to come.
bool is_player(const Entity* speaker) {
    if (!speaker) return true;
    // A negative char_type_server settles nothing, so the entity's own type decides.
    return speaker->char_type_server < 0 ? speaker->entity_type == EntityType::PLAYER
                                         : speaker->char_type_server == RegoleNomi::CT_PC;
}

bool is_quest_text(const std::string& text) { return text.starts_with('^') && QuestText::ha_chiavi(text); }

std::string without_codes(const std::string& text) {
    std::string visible;
    for (const TextRun& run : from_chat_codes(text)) visible += run.text;
    return visible;
}

// The name before a player's words is left out: they hang above him.
std::string for_bubble(const std::string& line) {
    constexpr size_t COLON_AND_BLANK = 2;
    const size_t colon = line.find(':');
    // In "Ada : Ciao" the colon is at 4, so the bubble starts at 6 with "Ciao". For "Ada:" the sum
    // of 5 would lie past the end and substr would throw; min makes it 4, which gives an empty
    // text.
    return colon == line.npos ? line : line.substr(std::min(colon + COLON_AND_BLANK, line.size()));
}

}  // namespace

void _handle_chat(GameClient& gc, const Chat& p) {
    log_line("Chat [type=%d] VID=%d: %s", p.type, p.vid, p.said);
    if (p.type == Chat::COMMAND) return _esegui_comando_server(gc, p.said);

    const bool from_server = p.vid == 0;
    if (from_server && p.type == Chat::INFORMATION && p.said == LOGGED_IN_ELSEWHERE)
        gc.reentry.disarma_rientro("doppio login");
    WorldManager* world = gc.world_manager;
    Entity* speaker = world && !from_server ? world->get_entity(p.vid) : nullptr;
    // Once there is a world, words from somebody who is neither in it nor the player himself are
    // dropped.
    if (world && !from_server && !speaker && p.vid != world->player_id) return;

    const bool by_player = !from_server && is_player(speaker);
    std::string line = p.said;
    if (from_server && p.type != Chat::SHOUT) line = QuestText::traduci_messaggio(line);
    else if (speaker && !by_player && is_quest_text(line)) line = QuestText::traduci_quest(line);
    // A quest text that is still a bare key after translation is not shown.
    if (speaker && !by_player && (line.empty() || is_quest_text(line))) return;
    const bool translated = line != p.said;
    if (translated) log_line("Chat tradotta [type=%d] %s -> %s", p.type, p.said, line);

    // What other characters than players say appears only in the bubble.
    if (gc.game_hud && (from_server || by_player)) gc.game_hud->add_chat_message("", line, p.type);
    // A translated line is kept whole, as a colon in it needn't follow a name.
    if (speaker && (p.type == Chat::TALK || p.type == Chat::SHOUT))
        speaker->mostra_bolla_chat(without_codes(translated ? line : for_bubble(line)));
}
