// Dungeons: the way there, what the player hears of them, and the time that he has left in one.
#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Events/timer_dungeon.h"
#include "src/UI/Events/track_ui.h"
#include "src/UI/Social/whisper_ui.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/World/Ground/map_manager.h"

// The window never talks to the network itself: its signals become chat commands here, so
// teleport_wanted with 35 sends "/track_window teleport 35".
void TrackUI::wire(GameClient& gc) {
    const auto ask = [&gc](const std::string& command) { gc.network_manager.send_chat(command); };
    first_opened.connect(this, [ask] { ask("/track_window load 0 1 2 3 4"); });  // and which bosses he wants to know of
    teleport_wanted.connect(this, [ask](int vnum) { ask(fill_text("/track_window teleport %d", vnum)); });
    shop_wanted.connect(this, [ask] { ask("/open_shop 12"); });
    follow(gc.dungeons);
}

void TimerDungeon::wire(GameClient& gc) {
    // Asked through a function and not copied here, so the timer gets the map that is current when
    // it asks.
    _present_map = [&gc] { return gc.map_manager.current_map; };
    _takes_place = [this, &gc] {
        if (gc.game_hud) gc.game_hud->minimap->visible = false;
        if (!gc.mobile_hud) return;
        const Rect map = MobileHUD::rect_minimappa();
        // The place is counted from the upper right corner: on a screen 1280 wide, a map that ends
        // at 1270 gives an x of -10.
        place = pinned({1, 0}, {map.end().x - screen.size.x, map.position.y});
        // The same corner is the pivot, so the scaling below doesn't move it away from the map's
        // edge.
        pivot = Vec2(1, 0);
        // Makes the timer as wide as the map: 150 over a minimum width of 300 gives 0.5. min_size
        // must hold a value by now.
        scale = map.size.x / min_size->x;
    };
    load_pictures();
}

namespace {

using Words = ServerCommand::Words;

const WindowId TRACKER = {"track", Key::f5, &Windows::track_ui};

void tell_that_it_opens(GameClient& gc, const TrackedDungeon& dungeon) {
    if (!TrackUI::notifies()) return;
    std::string message = formatta("TRACK_DUNGEON_READY", testo(dungeon.name));
    // Done after the name is filled in, so that a '$' from the name is replaced as well as one
    // from the sentence.
    std::ranges::replace(message, '$', ' ');
    log_line("[Track] sussurro di sistema: %s", message);
    window(gc, gc.whisper_ui).receive_message(testo("SYSTEM_WHISPER"), message);
}

// words[1] is the first word behind the command, and no handler here reads further than the number
// in its row.
const ServerCommand COMMANDS[] = {
    {"TrackDungeonInfo", 1, [](GameClient& gc, const Words& words) { gc.dungeons.track_dungeon_info(words[1]); }},
    {"TrackBossInfo", 3, [](GameClient&, const Words&) {}},  // when single bosses return; nobody shows it
    {"RefreshDungeonTimer",
     2,
     [](GameClient& gc, const Words& words) {
         // Seconds that can't be read count as 0.
         window(gc, gc.timer_dungeon).aggiorna_timer(words.number(1), read_number<double>(words[2]).value_or(0));
     }},
    {"RefreshDungeonFloor",
     1,
     [](GameClient& gc, const Words& words) { window(gc, gc.timer_dungeon).aggiorna_piano(words.number(1)); }},
};

}  // namespace

void DungeonTracker::wire(GameClient& gc) {
    opened.connect(this, [&gc](const TrackedDungeon& dungeon) { tell_that_it_opens(gc, dungeon); });
    // leave_game emits this signal, so the next character doesn't start with the dungeons of the
    // last.
    gc.character_left.connect(this, &DungeonTracker::forget);
}
