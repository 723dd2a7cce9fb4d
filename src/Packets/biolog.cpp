// The biologist: what his server says, and the window that shows it. All of it comes as lines for the client to follow,
// in which a "$" stands for a blank.
#include <algorithm>
#include <array>

#include "src/Chat/testi_gioco.h"
#include "src/Client/chat_manager.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Services/items.h"
#include "src/UI/Events/biolog_ui.h"
#include "src/UI/Kit/questions.h"

// The window is given functions instead of values, so the clock, level and name are read afresh
// each time it asks. read_checks is different: it gets the name as it stands at the moment of
// wiring.
void BiologUI::wire(GameClient& gc) {
    _ora_server = [&gc] { return gc.server_clock.ora_server(); };
    _livello_pg = [&gc] { return gc.points[POINT_LEVEL]; };
    _player_name = [&gc] { return gc.game_manager.player_name; };
    command.connect(this, [&gc](const std::string& line) { gc.network_manager.send_chat(line); });
    chat_info.connect(this, [&gc](const std::string& text) { gc.chat.system_message.emit(text); });
    read_checks(gc.game_manager.player_name);
}

namespace {

using Words = ServerCommand::Words;

const WindowId BIOLOG = {"biolog", Key::f7, &Windows::biolog_ui};

BiologUI& biolog(GameClient& gc) { return window(gc, gc.biolog_ui); }

// The number after a command's name matches the highest word its handler reads, here and in
// REWARDS. A handler that comes to read a further word needs a higher number.
const ServerCommand MISSIONS[] = {
    {"biodata",
     3,
     [](GameClient& gc, const Words& words) {
         biolog(gc).load_data(words.number(1), words.number(2), words.amount(3));
     }},
    {"biostone", 1, [](GameClient& gc, const Words& words) { biolog(gc).load_stone(words.number(1)); }},
    {"bioodul", 1, [](GameClient& gc, const Words& words) { biolog(gc).load_gift(words.number(1)); }},
    {"bioempty", 0, [](GameClient& gc, const Words&) { biolog(gc).load_empty(); }},
};

// ---- What he says apart from that ----

std::string with_blanks(std::string text) {
    std::ranges::replace(text, '$', ' ');
    return text;
}

void tell_message(GameClient& gc, const Words& words) { tell(gc, with_blanks(words.from(1))); }

// Word 1 is the text, word 2 an item, words 3 and 4 the first bonus, words 5 and 6 the second. An
// item number of 0 or less adds no line.
void tell_reward(GameClient& gc, const Words& words) {
    // Takes the place of a bonus's name; its value is the word after. "Max$HP" followed by "10"
    // gives a line that begins with "Max HP + 10".
    const auto bonus = [&](size_t name) {
        return "\n" + fill_text("%s + %s [%%]", with_blanks(words[name]), with_blanks(words[name + 1]));
    };
    std::string text = with_blanks(words[1]);
    if (words.number(2) > 0) text += "\n" + item_name(words.number(2));
    text += bonus(3);
    // The first bonus is always written, the second only if its value is at least 1.
    if (words.number(6) >= 1) text += bonus(5);
    tell(gc, text);
}

// Two questions follow each other, and the command is sent only from the callback of the second.
// Both callbacks outlive this call, so they hold mission and chosen as copies.
void choose_reward(GameClient& gc, const Words& words) {
    const int mission = words.number(1) == 1 ? 92 : 94;
    std::vector<Choice> choices;
    // Each number is the place of a name, with its value right after it: 3 and 4, 5 and 6, 7 and
    // 8.
    for (const size_t name : {3, 5, 7})
        choices.push_back({with_blanks(words[name]) + " + " + with_blanks(words[name + 1])});
    choose(gc, with_blanks(words[2]), choices, [&gc, mission](int chosen) {
        ask(gc, "[i] Are you sure you want to accept this reward?", [&gc, mission, chosen] {
            // With 1 as word 1 and chosen at 1, the line is "/biolog 92_reward_2".
            gc.network_manager.send_chat(fill_text("/biolog %d_reward_%d", mission, chosen + 1));
        });
    });
}

// The first entry has an empty handler: the line is recognised and nothing happens.
const ServerCommand REWARDS[] = {
    {"BINARY_Biolog_Update", 0, [](GameClient&, const Words&) {}},
    {"BINARY_Biolog_SendMessage", 1, tell_message},
    {"BINARY_Biolog_PopUp", 6, tell_reward},
    {"BINARY_Biolog_SelectReward", 8, choose_reward},
};

}  // namespace
