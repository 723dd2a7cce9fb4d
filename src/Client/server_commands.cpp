/*
 * Follows the commands that the server sends as lines of text. _esegui_comando_server() splits a
 * line into words and compares the first with the ServerCommand objects, which enter themselves in
 * a shared list as they are constructed; so a table of commands needs no further registration,
 * here or in another file. The tables below cover leaving the game, sounds, refining, questions
 * from other players and dungeons. Answers to such questions go back as chat lines that begin with
 * a slash.
 */
#include "src/Client/server_commands.h"

#include <boost/algorithm/string/join.hpp>
#include <boost/algorithm/string/predicate.hpp>

#include "engine/net/packet.h"
#include "engine/text/numbers.h"
#include "engine/text/one_line.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Entry/automatic_reentry.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/audio_manager.h"
#include "src/Services/logger.h"
#include "src/UI/Display/restart_dialog_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/World/Actors/entity.h"
#include "src/World/Ground/map_manager.h"

using Words = ServerCommand::Words;

// ---- Following them ----

int Words::number(size_t place) const { return read_number<int>((*this)[place]).value_or(0); }
// A word that is no number counts as 0, as in number() and vid().
i64 Words::amount(size_t place) const { return bounded_amount(read_number<i64>((*this)[place]).value_or(0)); }
u32 Words::vid(size_t place) const { return read_number<u32>((*this)[place]).value_or(0); }

// Joins the words again with single spaces: for "a b c", from(1) gives "b c", and from(3) is
// empty.
std::string Words::from(size_t place) const {
    return place < size() ? boost::join(std::vector(begin() + ptrdiff_t(place), end()), " ") : "";
}

ServerCommand::ServerCommand(std::string_view its_word, size_t words_needed, Follow follow_it)
    : word(its_word), needs(words_needed), follow(std::move(follow_it)) {
    // The list keeps the address, so a command has to stay where it was constructed for as long as
    // lines are followed; the constant arrays do.
    known().push_back(this);
}

// In a function, because other files' commands come before this file's own objects are there.
std::vector<const ServerCommand*>& ServerCommand::known() {
    static std::vector<const ServerCommand*> commands;
    return commands;
}

void _esegui_comando_server(GameClient& gc, const std::string& comando) {
    const std::string line = trimmed(comando);
    Words words;
    // Several spaces in a row give empty pieces, which are left out so that the places of the
    // words stay right.
    for (const std::string_view word : split(line, ' '))
        if (!word.empty()) words.emplace_back(word);
    if (words.empty()) return;
    bool known = false;
    // The loop doesn't stop at a match: several commands may share a word, and each of them is
    // followed.
    for (const ServerCommand* command : ServerCommand::all()) {
        if (command->word != words[0]) continue;
        known = true;
        // The command's own word is counted too. With needs 1, "combo" alone is 1 word and is
        // ignored, while "combo 1" has 2 and is followed.
        if (words.size() > command->needs) command->follow(gc, words);
    }
    // A known command with too few words isn't logged, because known was set before the words were
    // counted.
    if (!known) log_once(Logger::chat, fill_text("Nobody follows the server's command \"%s\" yet", words[0]));
}

// ---- Those of the game itself ----

namespace {

void quit(GameClient& gc, const Words& words) {
    // The second word is optional, since the table asks for none; its beginning is compared
    // without regard to case.
    const bool restarts = words.size() > 1 && boost::istarts_with(words[1], "shutdown");
    // On a shutdown the reentry is asked first, and the game is left only if it returns false.
    if (!restarts || !gc.reentry.comando_quit_shutdown()) gc.screens._on_quit_game();
}

const ServerCommand GAME[] = {
    {"quit", 0, quit},
    {"combo", 1, [](GameClient& gc, const Words& words) { gc.attacks.imposta_combo(words.number(1) != 0); }},
    {"CloseRestartWindow",
     0,
     [](GameClient& gc, const Words&) {
         if (gc._riavvio_ui) gc._riavvio_ui->visible = false;
     }},
};

// ---- Music and sounds ----

template <class Play> void with_audio(Play play) {
    // Without an audio service the command passes without effect.
    if (auto* audio = service<AudioManager>()) play(*audio);
}

void music(GameClient&, const Words& words) {
    // Reading words[2] is covered by the 2 in the table below.
    with_audio([&](AudioManager& audio) { audio.comando_play_music(words.number(1), words[2]); });
}
void song(GameClient&, const Words& words) {
    // Serves xmas_song and xmas_snow alike; any word but "1" passes false.
    with_audio([&](AudioManager& audio) { audio.xmas_song(words[1] == "1"); });
}
void boom(GameClient& gc, const Words& words) {
    with_audio([&](AudioManager& audio) { audio.xmas_boom(words[1] == "1", gc.map_manager.current_map); });
}

const ServerCommand SOUNDS[] = {
    {"PlayMusic", 2, music},
    {"xmas_song", 1, song},
    {"xmas_snow", 1, song},
    {"xmas_boom", 1, boom},
    {"newyear_boom", 1, boom},
};

// ---- How refining went ----

void refined(GameClient& gc, const char* sound, const char* reason, const char* text) {
    // The sound needs the audio service, but the message is told in any case.
    with_audio([&](AudioManager& audio) { audio.suona_2d(sound, reason); });
    tell(gc, testo(text));
}

const ServerCommand REFINING[] = {
    {"RefineSuceeded",
     0,
     [](GameClient& gc, const Words&) { refined(gc, "sound/ui/make_soket.wav", "raffinamento_ok", "REFINE_SUCCESS"); }},
    {"RefineFailed",
     0,
     [](GameClient& gc, const Words&) {
         refined(gc, "sound/ui/jaeryun_fail.wav", "raffinamento_fallito", "REFINE_FAILURE");
     }},
};

// ---- What other players ask ----

void friendship(GameClient& gc, const Words& words) {
    constexpr size_t LONGEST_NAME = 24;
    // The shortened name is used for the question and for the answer to the server alike.
    const std::string who = cut_to_length(as_seen(words[1]), LONGEST_NAME);
    const std::string wish = formatta("MESSENGER_DO_YOU_ACCEPT_ADD_FRIEND_1", without_codes(who));
    const std::string question = wish + "\n" + testo("MESSENGER_DO_YOU_ACCEPT_ADD_FRIEND_2");
    // The name is captured by value, so the answer doesn't depend on words, which belongs to the
    // line being followed.
    ask_meanwhile(gc, "Friend " + who, question, [&gc, who](bool yes) {
        gc.network_manager.send_chat(fill_text("/messenger_auth %s %s", yes ? "y" : "n", who));
    });
}

void joining_party(GameClient& gc, const Words& words) {
    const u32 vid = words.vid(1);
    // Whoever asks may not be in sight; the question then shows without a name. The answer needs
    // the VID alone, so no pointer to the entity is kept for it.
    const Entity* who = gc.other(vid);
    const std::string question = (who ? without_codes(who->entity_name) : "") + testo("PARTY_DO_YOU_ACCEPT");
    ask_meanwhile(gc, fill_text("PartyRequest %d", vid), question, [&gc, vid](bool yes) {
        gc.network_manager.send_chat(fill_text("/party_request_%s %d", yes ? "accept" : "deny", vid));
    });
}

const ServerCommand PLAYERS[] = {
    {"messenger_auth", 1, friendship},
    {"PartyRequest", 1, joining_party},
    {"PartyRequestDenied", 0, [](GameClient& gc, const Words&) { tell(gc, testo("PARTY_REQUEST_DENIED")); }},
};

// ---- Dungeons ----

// "5|60#7|120#": dungeon 5 in 60 seconds, dungeon 7 in 120.
void note_dungeon_times(GameClient& gc, const Words& words, const char* what) {
    for (const std::string_view dungeon : split(words[1], '#')) {
        const std::vector<std::string_view> parts = split(dungeon, '|');
        // Also skips the empty piece after a closing '#'.
        if (parts.size() != 2) continue;
        const auto id = read_number<int>(parts[0]), seconds = read_number<int>(parts[1]);
        // The seconds become a point in the server's time: if that is 1000, "5|60" with
        // "_cooldown" sets dungeon_flag["5_cooldown"] to 1060. A pair in which either part is no
        // number is left out, and the others still count.
        if (id && seconds) gc.dungeon_flag[std::to_string(*id) + what] = gc.server_clock.ora_server() + *seconds;
    }
}

// The two kinds of times share one table and differ by the ending of the key, so DungeonDataClear
// empties both.
const ServerCommand DUNGEONS[] = {
    {"get_index", 0, [](GameClient& gc, const Words&) { gc.network_manager.send_quest_input_string(""); }},
    {"dungeon_index", 1, [](GameClient& gc, const Words& words) { gc.dungeon_qf_index = words.number(1); }},
    {"DungeonDataClear", 0, [](GameClient& gc, const Words&) { gc.dungeon_flag.clear(); }},
    {"DungeonInfoData", 1, [](GameClient& gc, const Words& w) { note_dungeon_times(gc, w, "_cooldown"); }},
    {"DungeonBackData", 1, [](GameClient& gc, const Words& w) { note_dungeon_times(gc, w, "_back"); }},
};

}  // namespace
