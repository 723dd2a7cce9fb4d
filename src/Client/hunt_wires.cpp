// The automatic hunt: the player asks the server for it, and the server has the client begin.
#include "src/Client/Play/auto_caccia.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/UI/Events/auto_hunt_ui.h"

namespace {

std::string start_command(const AutoHuntUI::Skills& chosen) {
    std::string skills;
    for (size_t i = 0; i < chosen.size(); ++i)
        if (chosen[i]) skills += (skills.empty() ? "" : "?") + std::to_string(i + 1);
    return fill_text("/auto_hunt start 0?0?0 %s 60 1 0", skills.empty() ? "empty" : skills);
}

}  // namespace

void AutoHuntUI::wire(GameClient& gc) {
    if (!gc.auto_caccia) gc.auto_caccia = gc.add<AutoCaccia>(gc);
    set_active(gc.auto_caccia->attiva);  // the hunt goes on while he changes the map
    autohunt_toggled.connect(this, [this, &gc](bool active) {
        gc.network_manager.send_chat(active ? start_command(get_skill_rotation()) : "/auto_hunt end");
    });
}

namespace {

using Words = ServerCommand::Words;

const WindowId WINDOW = {"autohunt", Key::r, &Windows::auto_hunt_ui};

void follow(GameClient& gc, const Words& words) {
    AutoHuntUI& shown = window(gc, gc.auto_hunt_ui);
    gc.auto_caccia->impostazioni(words);
    shown.set_active(gc.auto_caccia->attiva);
}

const ServerCommand COMMANDS[] = {
    {"auto_hunt", 0, follow},
    {"AutoHuntStatus",
     1,
     [](GameClient& gc, const Words& words) {
         if (gc.auto_hunt_ui) gc.auto_hunt_ui->set_active(words[1] == "1");
     }},
};

}  // namespace
