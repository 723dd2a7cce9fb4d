#include "src/Client/server_commands.h"

#include <algorithm>
#include <boost/algorithm/string/predicate.hpp>

#include "engine/files/json.h"
#include "engine/text/split.h"
#include "src/Client/attack_control.h"
#include "src/Client/automatic_reentry.h"
#include "src/Client/game_client.h"
#include "src/Client/screen_flow.h"
#include "src/Services/audio_manager.h"
#include "src/UI/Display/restart_dialog_ui.h"
#include "src/World/Ground/map_manager.h"

namespace {

using Words = ServerCommand::Words;

int number(const std::string& word) { return Json(word).as(0); }

void quit(GameClient& gc, const Words& words) {
    const bool restarts = words.size() > 1 && boost::istarts_with(words[1], "shutdown");
    if (!restarts || !gc.reentry.comando_quit_shutdown()) gc.screens._on_quit_game();
}

template <class Play> void with_audio(Play play) {
    if (auto* audio = service<AudioManager>()) play(*audio);
}

void song(GameClient&, const Words& words) {
    with_audio([&](AudioManager& audio) { audio.xmas_song(words[1] == "1"); });
}
void boom(GameClient& gc, const Words& words) {
    with_audio([&](AudioManager& audio) { audio.xmas_boom(words[1] == "1", gc.map_manager.current_map); });
}

const ServerCommand COMMANDS[] = {
    {"quit", 0, quit},
    {"combo", 1, [](GameClient& gc, const Words& words) { gc.attacks.imposta_combo(number(words[1]) != 0); }},
    {"CloseRestartWindow",
     0,
     [](GameClient& gc, const Words&) {
         if (gc._riavvio_ui) gc._riavvio_ui->visible = false;
     }},
    {"PlayMusic",
     2,
     [](GameClient&, const Words& words) {
         with_audio([&](AudioManager& audio) { audio.comando_play_music(number(words[1]), words[2]); });
     }},
    {"xmas_song", 1, song},
    {"xmas_snow", 1, song},
    {"xmas_boom", 1, boom},
    {"newyear_boom", 1, boom},
};

}  // namespace

ServerCommand::ServerCommand(std::string_view its_word, size_t words_needed, Follow follow_it)
    : word(its_word), needs(words_needed), follow(follow_it) {
    known().push_back(this);
}

// In a function, because other files' commands come before this file's own objects are there.
std::vector<const ServerCommand*>& ServerCommand::known() {
    static std::vector<const ServerCommand*> commands;
    return commands;
}

void _esegui_comando_server(GameClient& gc, const std::string& comando) {
    Words words;
    for (const std::string_view word : split(comando, ' '))
        if (!word.empty()) words.emplace_back(word);
    if (words.empty()) return;
    for (const ServerCommand* command : ServerCommand::all())
        if (command->word == words[0] && words.size() > command->needs) command->follow(gc, words);
}
