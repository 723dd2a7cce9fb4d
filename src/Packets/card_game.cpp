// The game of cards: what its server says, and the window in which it is played.
#include "src/Client/chat_manager.h"
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/Network/network_manager.h"
#include "src/Packets/subjects.h"
#include "src/UI/Events/mini_game_ui.h"

void MiniGameUI::wire(GameClient& gc) {
    catchking_invia.connect(&gc.network_manager, &ClientPackets::send_catch_king);
    chat_info.connect(this, [&gc](const std::string& text) { gc.chat.system_message.emit(text); });
}

namespace {

// Byte 3 holds the kind, so what a packet of this game has to tell starts at byte 4.
struct Event : Packet<5> {
    u8 on = at(4);
};
// The same flag is also set by the chat command MiniGameCatchKing further down; whichever comes
// last counts.
void tell_event(GameClient& gc, const Event& p) {
    gc.ck_evento_attivo = p.on != 0;
    log_line("[SistemiExtra] Zezur Uded: evento attivo=%s", gc.ck_evento_attivo);
}

struct Start : Packet<8> {
    u32 record = at(4);
};
void start(GameClient& gc, const Start& p) {
    log_line("[SistemiExtra] Zezur Uded: partita iniziata, record %d", p.record);
    window(gc, gc.catchking_ui).game_start(p.record);
}

struct HandCard : Packet<5> {
    u8 number = at(4);
};
void deal(GameClient& gc, const HandCard& p) { window(gc, gc.catchking_ui).set_hand_card(p.number); }

// Byte 13 is not read, which is why the last field stands at 14 and not at 13.
struct Played : Packet<15> {
    u32 score = at(4);
    u8 lines = at(8);
    u8 cell = at(9);
    u8 value = at(10);
    u8 stays = at(11);
    u8 hand_used_up = at(12);
    u8 five_nearby = at(14);
};
// Any byte other than 0 counts as true for the three flags. The named fields must stay in the
// order in which the window's struct declares them, or this won't compile.
void show_result(GameClient& gc, const Played& p) {
    window(gc, gc.catchking_ui)
        .result_field({
            .punti = p.score,
            .riga = p.lines,
            .pos = p.cell,
            .valore = p.value,
            .tieni = p.stays != 0,
            .distruggi_mano = p.hand_used_up != 0,
            .cinque = p.five_nearby != 0,
        });
}

struct EndCard : Packet<6> {
    u8 cell = at(4);
    u8 number = at(5);
};
void show_end_card(GameClient& gc, const EndCard& p) { window(gc, gc.catchking_ui).set_end_card(p.cell, p.number); }

struct Reward : Packet<5> {
    u8 code = at(4);
};
void reward(GameClient& gc, const Reward& p) { window(gc, gc.catchking_ui).set_reward(p.code); }

// The byte at 3 picks the handler: a packet with 2 there goes to deal, one with 3 to show_result.
// A new kind needs its own entry here.
const PacketTable<GameClient> CARD_GAME = {
    {.kind_at = 3},
    {{0, tell_event}, {1, start}, {2, deal}, {3, show_result}, {4, show_end_card}, {5, reward}},
};

const PacketSubject CARDS = {{GC_MINI_GAME_CATCH_KING, CARD_GAME}};

// "MiniGameCatchKing 1" turns the event on and "MiniGameCatchKing 0" turns it off. StartCatchKing
// just opens the window; the round itself begins with the packet of kind 1, which calls
// game_start.
const ServerCommand COMMANDS[] = {
    {"MiniGameCatchKing",
     1,
     [](GameClient& gc, const ServerCommand::Words& words) { gc.ck_evento_attivo = words.number(1) != 0; }},
    {"StartCatchKing", 0, [](GameClient& gc, const ServerCommand::Words&) { window(gc, gc.catchking_ui).open(); }},
};

}  // namespace
